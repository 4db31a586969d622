import { openSocket, type Socket } from '@/platform/socket'

interface SocketOptions {
  wsurl: string
  wstoken: string
  /** Hears every frame: the text stands in `data`. */
  wscallback: (frame: MessageEvent) => void
  wshearttime?: number
  /** Each time the connection stands, the first time and after every reconnect. */
  opened?: () => void
  /** Each time the connection has ended unasked, or could not be had. */
  lost?: () => void
}

const FIRST_PAUSE = 5000
const LONGEST_PAUSE = 60_000
const HEARTBEAT = JSON.stringify({ type: 1000 })

/**
 * The connection to one of the platform's sockets, for one login: the next login needs a new
 * client. A browser can send no header with it, so the address names the login.
 */
export class SocketClient {
  readonly url: string
  readonly token: string
  readonly cb: SocketOptions['wscallback']
  readonly heartTime: number
  readonly opened: SocketOptions['opened']
  readonly lost: SocketOptions['lost']
  socketTask?: Socket
  heartBeatTask?: ReturnType<typeof setInterval>
  retryTask?: ReturnType<typeof setTimeout>
  /** Reconnects since the connection last stood. */
  cishu = 0
  private closed = false

  constructor({ wsurl, wstoken, wscallback, wshearttime = 30_000, opened, lost }: SocketOptions) {
    this.url = wsurl
    this.token = wstoken
    this.cb = wscallback
    this.heartTime = wshearttime
    this.opened = opened
    this.lost = lost
  }

  connectSocket() {
    if (!this.url || !this.token) return
    this.socketTask?.close()
    const socket = openSocket(this.url, this.token)
    this.socketTask = socket
    socket.onopen = () => {
      console.log('成功')
      this.cishu = 0
      this.heart()
      this.opened?.()
    }
    socket.onerror = () => console.log('报错')
    socket.onclose = () => {
      // A socket that closes late leaves its successor alone.
      if (socket !== this.socketTask) return
      clearInterval(this.heartBeatTask)
      if (this.closed) return
      console.log('重连')
      this.retryConnect()
      this.lost?.()
    }
    socket.onmessage = frame => this.cb(frame)
  }

  /** For good: no reconnect follows, not even one that was pending. */
  closeSocket() {
    this.closed = true
    clearInterval(this.heartBeatTask)
    clearTimeout(this.retryTask)
    this.retryTask = undefined
    this.socketTask?.close()
  }

  /**
   * Tries until the connection stands, after longer and longer pauses. A close and a failed heartbeat may both ask
   * for it: one reconnect is pending at a time.
   */
  retryConnect() {
    const pause = Math.min(FIRST_PAUSE * 2 ** this.cishu, LONGEST_PAUSE)
    this.retryTask ??= setTimeout(() => this.wake(), pause)
  }

  /** Brings a pending reconnect at once. */
  wake() {
    if (!this.retryTask) return
    clearTimeout(this.retryTask)
    this.retryTask = undefined
    this.cishu++
    this.connectSocket()
  }

  /** Rejects unless the socket is open; the browser itself would drop the text without a word. */
  async sendSocketMessage(text: string) {
    if (this.socketTask?.readyState !== WebSocket.OPEN) throw new Error('the socket is not open')
    this.socketTask.send(text)
  }

  heart() {
    clearInterval(this.heartBeatTask)
    this.heartBeatTask = setInterval(() => {
      this.sendSocketMessage(HEARTBEAT).catch(() => {
        if (this.socketTask!.readyState >= WebSocket.CLOSING) this.retryConnect()
      })
    }, this.heartTime)
  }

  reset() {
    this.heart()
  }
}
