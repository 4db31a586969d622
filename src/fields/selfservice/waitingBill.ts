import { watch } from 'vue'
import { websocket1 } from '@/common/config'
import { patiently } from '@/common/patiently'
import { isExpired, isRefusal, storeCalls } from '@/common/requests'
import { SocketClient } from '@/common/websocket'
import { moments } from '@/components/useFresh'
import { session } from '@/state/session'

/** What a cashier is ringing up for the user, and where. */
export interface Waiting {
  n000079id: number | string
  shopname: string
  shopid: number | string
  dizhi: string
  shid?: number | string
}
/** Refused while nothing waits. */
export async function findWaiting() {
  try {
    const { data } = await patiently(() =>
      storeCalls.post<Waiting | null>('/cashdesk/vipwaitorder', {}, { refused: false }),
    )
    return data ?? undefined
  } catch (problem) {
    if (isRefusal(problem) && !isExpired(problem.reply!)) return undefined
    throw problem
  }
}

const NO_HEARTBEAT = 86_400_000

/**
 * Hears what happens to a till order: each frame is a change, "支付成功&18.50" its payment. What was told while
 * the connection was lost never comes again: `missed` looks for it.
 */
export function followTillOrder(
  address: string | number,
  { hear, missed }: { hear(paid?: string): unknown; missed(): unknown },
) {
  let wasLost = false
  const socket = new SocketClient({
    wsurl: `${websocket1}websocket/${address}`,
    wstoken: session.token,
    wshearttime: NO_HEARTBEAT,
    wscallback({ data }) {
      const [text, amount] = String(data).split('&')
      hear(text === '支付成功' ? (amount ?? '') : undefined)
    },
    opened() {
      if (wasLost) missed()
      wasLost = false
    },
    lost() {
      wasLost = true
    },
  })
  socket.connectSocket()
  // Whoever was without a network need not wait for the next reconnect.
  const stop = watch(moments, () => socket.wake())
  return () => {
    stop()
    socket.closeSocket()
  }
}
