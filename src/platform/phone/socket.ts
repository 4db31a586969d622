/*
 * Gives the phone's native sockets the shape of a browser's WebSocket. One listener serves them
 * all: it looks up the socket by id in `open` and passes the event to `hear`, which moves
 * `readyState` and calls the matching handler. An id stays in `open` from construction until the
 * first close, and events for an id that is not there are dropped.
 */
import type { Socket } from '../socket'
import { sockets } from './ownPlugins'

export type { Socket } from '../socket'

const open = new Map<string, PhoneSocket>()
let listening: Promise<unknown> | undefined
/** Never a number of the page before a reload, whose sockets may still be open. */
let opened = Date.now()

class PhoneSocket implements Socket {
  readyState: number = WebSocket.CONNECTING
  onopen: Socket['onopen'] = null
  onmessage: Socket['onmessage'] = null
  onerror: Socket['onerror'] = null
  onclose: Socket['onclose'] = null

  constructor(
    private readonly id: string,
    url: string,
    authorization: string,
  ) {
    open.set(id, this)
    listening ??= sockets.addListener('socket', ({ id, type, text }) =>
      open.get(id)?.hear(type, text),
    )
    // Opening waits for the listener, so no early event is lost. When either step fails, error
    // comes before close, as with a browser's WebSocket; close must be last because it removes the
    // id.
    listening
      .then(() => sockets.open({ id, url, authorization }))
      .catch(() => {
        this.hear('error')
        this.hear('close')
      })
  }

  send(text: string) {
    sockets.send({ id: this.id, text }).catch(() => this.hear('close'))
  }

  close() {
    if (this.readyState >= WebSocket.CLOSING) return
    this.readyState = WebSocket.CLOSING
    sockets.close({ id: this.id }).catch(() => this.hear('close'))
  }

  private hear(type: 'open' | 'message' | 'close' | 'error', data = '') {
    if (!open.has(this.id)) return
    if (type === 'message') return this.onmessage?.(new MessageEvent('message', { data }))
    if (type === 'error') return this.onerror?.(new Event(type))
    if (type === 'open') {
      this.readyState = WebSocket.OPEN
      return this.onopen?.(new Event(type))
    }
    // Removed before `onclose` runs, so a failed send followed by a native close reports only one
    // close.
    open.delete(this.id)
    this.readyState = WebSocket.CLOSED
    this.onclose?.(new CloseEvent(type))
  }
}

/** The login travels as a header. */
export const openSocket = (url: string, login: string): Socket =>
  new PhoneSocket(String(++opened), url, login)
