import { websocket1 } from '@/common/config'
import { SocketClient } from '@/common/websocket'
import { session } from '@/state/session'

const NO_HEARTBEAT = 86_400_000

/** Hears what happens to a till order: each frame is a change, "支付成功&18.50" its payment. */
export function followTillOrder(address: string | number, hear: (paid?: string) => unknown) {
  const socket = new SocketClient({
    wsurl: `${websocket1}websocket/${address}`,
    wstoken: session.token,
    wshearttime: NO_HEARTBEAT,
    wscallback({ data }) {
      const [text, amount] = String(data).split('&')
      hear(text === '支付成功' ? (amount ?? '') : undefined)
    },
  })
  socket.connectSocket()
  return () => socket.closeSocket()
}
