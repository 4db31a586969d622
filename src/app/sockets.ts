import { dachewebsocket, websocket, websocket1, websocket2 } from '@/common/config'
import { pageEvents } from '@/common/events'
import { SocketClient } from '@/common/websocket'
import { newMoment } from '@/components/useFresh'
import { session } from '@/state/session'
import { getNoReadMessage } from './member'

const kinds = {
  store: (token: string) => `${websocket1}websocket/${token}`,
  member: (token: string) => `${websocket}/vlm-ecology-member/websocket/${token}`,
  ride: (_token: string, order?: string) => `${dachewebsocket}/websocket/${order}`,
  notice: (_token: string, member?: string) => `${websocket2}wsnotifmemebersocket/${member}`,
}
type Kind = keyof typeof kinds

const open = new Map<Kind, SocketClient>()
/** Connects each open kind anew, once its login is over. */
const renewals = new Map<Kind, () => void>()
/** Connections that were lost and have not come back yet. */
const lost = new Set<Kind>()

/** Services may answer each heartbeat with a word: only records are news. */
function isNews(text: string) {
  try {
    return JSON.parse(text)?.constructor === Object
  } catch {
    return false
  }
}

/** Never two clients of one kind; one whose address and login still hold is left alone. */
function connect(kind: Kind, hear: (frame: MessageEvent) => void, whose?: string) {
  const { token } = session
  const wsurl = kinds[kind](token, whose)
  const current = open.get(kind)
  if (current?.url === wsurl && current.token === token) return current.wake()
  close(kind)
  if (!token) return
  const client = new SocketClient({
    wsurl,
    wstoken: token,
    // Nobody has said what a notice looks like.
    wscallback: frame => (kind === 'notice' || isNews(frame.data)) && hear(frame),
    wshearttime: 20_000,
    // Whatever was sent meanwhile never comes again.
    opened() {
      // Not when the app has just started.
      const again = lost.delete(kind)
      if (again) newMoment()
      pageEvents.emit(`${kind}SocketOpened`, again)
    },
    lost() {
      lost.add(kind)
      // Any call renews a login that has run out, which then brings sockets of its own.
      if (!session.holds) getNoReadMessage()
    },
  })
  open.set(kind, client)
  renewals.set(kind, () => connect(kind, hear, whose))
  client.connectSocket()
}

function close(kind: Kind) {
  open.get(kind)?.closeSocket()
  open.delete(kind)
  renewals.delete(kind)
}

export const connectall = (hear: (frame: MessageEvent) => void) => connect('store', hear)

/** Chat frames go to the screens as they came: the text in `data`. */
export const connectliaotian = () =>
  connect('member', frame => pageEvents.emit('liaotiandata', frame))

export const connectdache = (order: string) =>
  connect('ride', frame => pageEvents.emit('dachedata', frame), order)

/** Notices of a member's membership, for the home page and the member centre. */
export const connectnotice = (member: string) =>
  connect('notice', frame => pageEvents.emit('membernotice', frame), member)

export const closedache = () => close('ride')

/** A new login leaves no connection with the former one. */
export function renewSockets() {
  for (const renew of [...renewals.values()]) renew()
}

/** Whoever has slept or was without a network need not wait for the next reconnect. */
export function wakeSockets() {
  for (const client of open.values()) client.wake()
}

export function closeSockets() {
  for (const kind of [...open.keys()]) close(kind)
  lost.clear()
}

/** For a message that does not come back: a connection may be dead for minutes before the phone notices. */
export function renewliaotian() {
  const client = open.get('member')
  if (client?.socketTask?.readyState !== WebSocket.OPEN) return
  lost.add('member')
  client.connectSocket()
}

/** Sends one chat frame, the JSON text of a `SocketMessage`; rejects while the socket is closed. */
export async function sendliaotian(frame: string) {
  const client = open.get('member')
  if (!client) throw new Error('the member socket is closed')
  client.wake()
  return client.sendSocketMessage(frame)
}
