import { dateText, lastTime, type Moment } from '@/common/period'
import { moments } from '@/components/useFresh'
import { isSelf } from '@/state/session'

export interface ChatMessage {
  msgId: string | number
  /** The member number of whoever wrote it. */
  fromUser?: string
  /** 1 a user, 2 service staff, 3 the system. */
  fromUserType?: string | number
  fromUserOrangeName?: string
  msgType: string
  time?: string
  content?: unknown
  picUrl?: string
  /** The stored name, "?" and the length as mm:ss. */
  voiceUrl?: string
  product?: GoodsCard
  order?: OrderCard
}

/** Goods and orders travel whole, as the service sent them; these fields are shown. */
export interface GoodsCard {
  mcid?: string | number
  mcname?: string
  img?: string
  gg?: string
  price?: string | number
  hyid?: string | number
}

export interface OrderCard {
  orderId?: string | number
  /** An after-sales case of the order, and how far it has come: 101 in handling, 100 handled. */
  shouhouid?: string | number
  state?: string | number
  xdsj?: string
  status?: string | number
  num?: string | number
  totalAmount?: string | number
}

export interface ChatGroup {
  groupId: string | number
  groupName: string
  /** 1 serves the customer, 2 is the shop's customer, 3 looks on. */
  groupMemberType: string | number
  groupMemberNum?: string | number
  merchantId: string | number
  merchantTel?: string
  merchantAvatarUrl?: string
  customerName?: string
  customerCcno?: string | null
  customerAvatarUrls?: { avatarUrl: string }[] | null
  shhyid?: string | number
  unReadNum?: string | number
  lastMessageContext?: string
  lastMessageSender?: string
  lastMessageTime?: string
}

export interface ChatPerson {
  ccno: string
  name?: string
  avatarUrl?: string
  /** What the person is to the member, and how far the invitation has come. */
  detail?: string
}

export interface ChatGroupInfo {
  groupName?: string
  /** The buyer's side; the first one may add and remove the others. */
  demander?: ChatPerson[] | null
  /** The shop's staff; the first one is in charge. */
  supplier?: ChatPerson[] | null
  servicer?: ChatPerson[] | null
  disturbFlag?: string | number
  blacklistFlag?: string | number
}

export const isOwn = ({ fromUser }: ChatMessage) => isSelf(fromUser)
export const isOfSystem = ({ fromUserType }: ChatMessage) => Number(fromUserType) === 3

export const SERVES = 1
export const LOOKS_ON = 3

export const customerOf = ({ customerName, customerCcno }: ChatGroup) =>
  customerName || `用户${customerCcno ?? ''}`

/** A family account asks one shop for itself and for others: this is the chat of another one. */
export const isForOther = ({ customerCcno }: Pick<ChatGroup, 'customerCcno'>) =>
  Boolean(customerCcno) && !isSelf(customerCcno)

/** Whom a chat is with, from where the user stands. */
export function partnerOf(group: ChatGroup) {
  const kind = Number(group.groupMemberType)
  if (kind === SERVES) return { name: customerOf(group), tag: '客户' }
  if (kind === LOOKS_ON) return { name: `${group.groupName} • ${customerOf(group)}`, tag: '' }
  return { name: group.groupName, tag: '店铺' }
}

const HOUR = 3_600_000

/** Some services send milliseconds. */
export const timeText = (time?: Moment | null) =>
  typeof time === 'string' ? time : dateText(time, 'yyyy-MM-dd HH:mm:ss')

/** The clock time of today's messages; older ones get their day, then their month. */
export function timeLabel(time: Moment, now = Date.now()) {
  // Written anew when the app is shown again: in a chat left open overnight, yesterday's would pass for today's.
  void moments.value
  const text = timeText(time)
  const [date = '', clock = ''] = text.replace('T', ' ').split(' ')
  const hours = Math.floor((now - new Date(`${date}T${clock}`).getTime()) / HOUR)
  const [, month, day] = date.split('-')
  if (hours <= 1) return clock
  if (hours <= 720) return `${day}日${clock}`
  return hours <= 8640 ? `${month}月${day}日${clock}` : text
}

/** When something was written, unless that was today. */
export function pastDay(time: Moment) {
  void moments.value
  return lastTime(time, '')
}
