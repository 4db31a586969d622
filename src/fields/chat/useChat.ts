import { computed, effectScope, onBeforeUnmount, type Ref, reactive, ref, watch } from 'vue'
import { application } from '@/app/application'
import { baseImgUrl } from '@/common/config'
import { pageEvents } from '@/common/events'
import { toast } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { topPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { toDate } from '@/common/period'
import {
  isUnanswered,
  memberService,
  REPEATED,
  readWhole,
  refusalOf,
  tell,
} from '@/common/requests'
import { silently } from '@/components/unasked'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import { type ChatMessage, isOfSystem, isOwn } from './records'

const FIRST_PAGE = 50
const PAGE = 40
/** How long a message may take to come back from the service. */
const PATIENCE = 5000

/** A message on its way: it joins the others once the service sends it back. */
interface Outgoing {
  id: number
  frame: Record<string, unknown>
  /** The newest message of the chat when this one left: it can't be an older one. */
  after: number
  /** When it was written. */
  at: number
  /** It has reached an open socket: only then may it be among what comes back. */
  left: boolean
  failed: boolean
  /** Uploads what it consists of, and answers what its frame lacks until then. */
  prepare?: () => Promise<Payload>
}

/** A picture or voice that was not uploaded before the app was closed: files don't outlive it. */
export const isLost = ({ frame, prepare }: Pick<Outgoing, 'frame' | 'prepare'>) =>
  !prepare && ['image', 'voice'].includes(String(frame.msgType)) && !frame.picUrl && !frame.voiceUrl

export type Payload = Record<string, unknown>
/** Hands a message to the chat, also once its page is closed. */
export type Send = (payload: Payload, prepare?: Outgoing['prepare']) => Promise<void>

/** What a message is about: services may send a card back with fields added or written otherwise. */
const contentOf = (message: Record<string, unknown> | ChatMessage) => {
  const { msgType, content, picUrl, voiceUrl, product, order } = message as ChatMessage
  const card = product ? [product.mcid] : order && [order.orderId, order.shouhouid]
  return JSON.stringify([
    msgType,
    card?.map(id => String(id ?? '')) ?? content ?? picUrl ?? voiceUrl,
  ])
}

const HOUR = 3_600_000
/** Whether it was said before this one was written, by clocks that may differ. */
const isEarlier = ({ msgId, time }: ChatMessage, { after, at }: Pick<Outgoing, 'after' | 'at'>) =>
  Number(msgId) <= after || (!after && at - toDate(time || '').getTime() > HOUR)

/** Messages that have not come back from the service, by chat: leaving it doesn't lose them. */
const unsent = keptRecords<{ messages: Pick<Outgoing, 'frame' | 'after' | 'at' | 'left'>[] }>(
  'unsentMessages',
)

/** What was typed and not sent waits in its chat. */
export const typedMessages = keptRecords<{ text: string }>('typedMessages')

const chats = new Map<string, Ref<Outgoing[]>>()
let sent = 0

/** It outlives the page of its chat: a picture may still be uploading. */
function outgoingOf(groupId: string) {
  // Until it is known who has signed in, their messages are put aside.
  const idNow = () => `${session.visit} ${session.info.ccno} ${groupId}`
  const id = idNow()
  const known = chats.get(id)
  if (known) return known
  const left = unsent.of(groupId)?.messages ?? []
  const outgoing = ref<Outgoing[]>(left.map(one => ({ ...one, id: ++sent, failed: true })))
  chats.set(id, outgoing)
  const keep = (open: Outgoing[]) => {
    // Somebody else has signed in since.
    if (idNow() !== id) return
    const messages = open.map(({ frame, after, at, left }) => ({ frame, after, at, left }))
    if (messages.length) unsent.keep(groupId, { messages })
    else unsent.forget(groupId)
  }
  effectScope(true).run(() => watch(outgoing, keep, { deep: true }))
  return outgoing
}

/** For what stays open while its user signs in again: then the same messages wait in a new visit. */
export const useOutgoing = (groupId: string) =>
  computed({
    get: () => outgoingOf(groupId).value,
    set(open) {
      outgoingOf(groupId).value = open
    },
  })

const arrived = new Set<string>()
/** One of the user's own messages has come back from the service; read again, it stands for no other one. */
function settle(groupId: unknown, message: ChatMessage) {
  const id = `${session.visit} ${message.msgId}`
  if (arrived.has(id)) return
  arrived.add(id)
  const outgoing = outgoingOf(String(groupId))
  const back = outgoing.value.find(
    one => one.left && !isEarlier(message, one) && contentOf(one.frame) === contentOf(message),
  )
  if (back) outgoing.value = outgoing.value.filter(one => one !== back)
}
/** The message of a chat frame, and the chat that it belongs to. */
function heard(data: string): { group?: string; message: ChatMessage } {
  const { type, messageGroupId, message } = readWhole(data)
  return { group: Number(type) === 2003 ? String(messageGroupId) : undefined, message }
}
let stop = () => {}
/** From the first chat on: whoever has sent a message may have left its chat when it comes back. */
function followArrivals() {
  stop()
  stop = pageEvents.on('liaotiandata', ({ data }: { data: string }) => {
    const { group, message } = heard(data)
    if (group && isOwn(message)) settle(group, message)
  })
}

let uploads: { visit: number; last: Promise<unknown> } | undefined
/** One after the other: pictures arrive in the order in which they were chosen. Nobody waits for a former user's. */
function inTurn<Answer>(work: () => Promise<Answer>) {
  const { visit } = session
  const before = uploads?.visit === visit ? uploads.last : Promise.resolve()
  const answer = before.then(work)
  uploads = { visit, last: answer.catch(() => {}) }
  return answer
}

const waits = new Map<number, ReturnType<typeof setTimeout>>()

/** It has not come back, and nobody else has signed in since. */
const isOpen = ({ id, frame }: Outgoing) =>
  outgoingOf(String(frame.groupId)).value.some(one => one.id === id)

function fail(message: Outgoing) {
  message.failed = true
  // Whoever has left the chat takes it for sent.
  if (isOpen(message) && topPage.value?.query.groupId !== message.frame.groupId)
    toast('刚才的消息可能没有发出，请回到聊天中查看', 4000)
}

/** Hands a message to the socket; it stays marked as unsent if the service does not send it back. */
async function resend(message: Outgoing) {
  const { left } = message
  const expire = () => {
    if (!isOpen(message)) return
    fail(message)
    application.renewliaotian()
  }
  message.failed = false
  clearTimeout(waits.get(message.id))
  try {
    if (message.prepare) {
      const uploaded = await inTurn(message.prepare)
      if (!isOpen(message)) return
      Object.assign(message.frame, uploaded)
      message.prepare = undefined
    }
    waits.set(message.id, setTimeout(expire, PATIENCE))
    message.left = true
    await application.sendliaotian(JSON.stringify(message.frame))
  } catch (problem) {
    tell(problem)
    message.left = left
    fail(message)
  }
}

export function sendTo(
  groupId: string | undefined,
  payload: Payload,
  prepare?: Outgoing['prepare'],
  after = 0,
) {
  const message = reactive<Outgoing>({
    id: ++sent,
    frame: { type: 1001, groupId: String(groupId), ...payload },
    after,
    at: Date.now(),
    left: false,
    failed: false,
    prepare,
  })
  outgoingOf(groupId ?? '').value.push(message)
  return resend(message)
}

const quiet = { refused: false, offline: false } as const

/** One chat: its history, what arrives live, and what the user sends. */
export function useChat(groupId: () => string | undefined) {
  followArrivals()
  const messages = ref<ChatMessage[]>([])
  const outgoing = useOutgoing(groupId() ?? '')
  const state = ref<'loading' | 'here' | 'failed'>('loading')
  /** What the service said when it refused: whoever was taken out of a chat need not look for a signal. */
  const problem = ref('')
  const more = ref(true)
  const pulling = ref(false)
  let page = 1

  /** History and live messages overlap: each message is kept once, in the order of its number. */
  function merge(fresh: ChatMessage[], earlier = false) {
    const known = new Set(messages.value.map(({ msgId }) => String(msgId)))
    const added = fresh.filter(({ msgId }) => !known.has(String(msgId)))
    if (!added.length) return added
    const all = earlier ? [...added, ...messages.value] : [...messages.value, ...added]
    // Ids that are no numbers leave them as they came.
    messages.value = all.sort((one, other) => Number(one.msgId) - Number(other.msgId) || 0)
    if (added.some(message => !isOwn(message))) see()
    return added
  }

  async function pull(pageNum: number, pageSize: number, settings: object = quiet) {
    const { data } = await patiently(() =>
      memberService.post<ChatMessage[] | null>(
        'message/pullGroupMessageDetail',
        { groupId: groupId(), pageSize, pageNum },
        settings,
      ),
    )
    return data ?? []
  }

  /** Tells the service that the chat has been looked at: what it holds no longer waits. Messages may come by twos. */
  const readMessage = () =>
    patiently(() => memberService.post('message/groupInfo', { groupId: groupId() }))
      .then(application.getNoReadMessage)
      .catch(() => undefined)

  const { listen, onShow, onHide, onReturn, onAppShown } = useScreen()
  let shown = false
  onShow(() => {
    shown = true
  })
  const hide = () => {
    shown = false
  }
  onHide(hide)
  onBeforeUnmount(hide)
  const isShown = () => shown && !document.hidden
  let unseen = false
  /** What comes beneath another page, or in the dark, waits until somebody looks at it. */
  function see() {
    unseen = !isShown()
    if (!unseen) readMessage()
  }

  /** The newest page, joined with what is shown already. */
  async function catchUp(settings?: object) {
    const known = new Set(messages.value.map(({ msgId }) => String(msgId)))
    const isKnown = ({ msgId }: ChatMessage) => known.has(String(msgId))
    const newest = await pull(1, FIRST_PAGE, settings)
    // More than a page was said meanwhile: what is between comes with the earlier messages.
    if (newest.length >= FIRST_PAGE && !newest.some(isKnown)) {
      // What has just arrived may be newer than the answer.
      messages.value = messages.value.filter(message => !isKnown(message))
      page = 1
      more.value = true
    }
    for (const message of merge(newest).filter(isOwn)) settle(groupId(), message)
    state.value = 'here'
  }
  let again: ReturnType<typeof setTimeout>
  async function load() {
    clearTimeout(again)
    if (!groupId()) {
      state.value = 'here'
      more.value = false
      return
    }
    // The text of an empty chat stays, too.
    const isKnown = () => state.value === 'here' || messages.value.length > 0
    if (!isKnown()) state.value = 'loading'
    try {
      await catchUp()
    } catch (reason) {
      problem.value = refusalOf(reason)
      if (!isKnown()) state.value = 'failed'
      // What was said while the socket was closed comes by no other way.
      else if (isUnanswered(reason)) again = setTimeout(follow, PATIENCE)
      throw reason
    }
  }

  const follow = () => isShown() && silently(load)

  async function loadHistory() {
    if (pulling.value || !messages.value.length) return
    pulling.value = true
    const oldest = () => messages.value[0]?.msgId
    const before = oldest()
    try {
      // What was said since has moved what is shown onto further pages.
      do {
        const earlier = await pull(page + 1, PAGE)
        if (earlier.length) page++
        more.value = earlier.length > 0
        merge(earlier, true)
      } while (more.value && oldest() === before && page * PAGE <= messages.value.length)
    } catch (problem) {
      // Whoever scrolls on asks again.
      tell(problem)
    } finally {
      pulling.value = false
    }
  }

  const send: Send = (payload, prepare) =>
    sendTo(groupId(), payload, prepare, Number(messages.value.at(-1)?.msgId ?? 0))

  /** It may have arrived although it did not come back: "10 more" that is read twice is delivered twice. */
  async function sendAgain(message: Outgoing) {
    message.failed = false
    try {
      if (message.left) await catchUp({ timeout: 2 * PATIENCE, unsaid: REPEATED })
    } catch (problem) {
      tell(problem)
      return fail(message)
    }
    if (isOpen(message)) await resend(message)
  }

  listen(pageEvents, 'liaotiandata', ({ data }: { data: string }) => {
    const { group, message } = heard(data)
    if (!group || group !== groupId()) return
    const isNew = merge([message]).length > 0
    if (isNew && !isOwn(message) && !isOfSystem(message) && isShown()) navigator.vibrate?.(400)
  })
  // What was said while the socket was closed.
  listen(pageEvents, 'memberSocketOpened', follow)
  function comeBack() {
    if (unseen) see()
    silently(load)
  }
  onReturn(comeBack)
  onAppShown(comeBack)
  load()

  return reactive({
    messages,
    outgoing,
    state,
    problem,
    more,
    pulling,
    /** Full addresses of the chat's pictures, for the preview. */
    pictures: computed(() =>
      messages.value
        .filter(({ msgType }) => msgType === 'image')
        .map(({ picUrl }) => baseImgUrl + picUrl),
    ),
    load,
    loadHistory,
    send,
    sendAgain,
  })
}
