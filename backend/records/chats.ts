import type { Platform } from '../platform'
import type { Member } from './accounts'
import { actedFor, timeText } from './orders'
import type { Shop } from './shop'

export interface ChatMessage {
  msgId: number
  fromUser: string
  /** 1 a user, 2 service staff, 3 the system. */
  fromUserType: 1 | 2 | 3
  fromUserOrangeName: string
  msgType: string
  time: string
  [payload: string]: unknown
}

/** The chat of one customer with one shop. */
export interface Chat {
  groupId: number
  shop: Shop
  customer: Member
  messages: ChatMessage[]
  /** The newest message that each member has seen. */
  seen: Map<number, number>
}

/** A family account of a member. */
interface FamilyTie {
  familyId: number
  owner: number
  member: Member
  identity: string
}

const HOUR = 3_600_000
/** In place of a merchant: the platform's own service. */
export const PLATFORM = 0

/** What customers and shops write to each other: `platform.keep(makeChats)`. */
export function makeChats(platform: Platform) {
  const { members, shop } = platform
  const chats: Chat[] = []
  let lastMessage = 50_000

  /** Who was told to answer customers, and nobody else, by merchant; `PLATFORM` for all of them. */
  const chosen = new Map<number, Member[]>()
  /** Managers may act for merchants, but don't talk for them unless they are told to. */
  const agentsOf = (merchant: number) =>
    chosen.get(merchant) ??
    members.filter(member =>
      merchant === PLATFORM
        ? member.account === 'service'
        : member.account !== 'manager' &&
          actedFor(shop, member).some(({ shid }) => shid === merchant),
    )
  const staffOf = (chat: Chat) => agentsOf(chat.shop.shid)

  const records = {
    chats,
    family: [] as FamilyTie[],
    /** The customer, and the accounts that share the customer's orders. */
    buyersOf: ({ customer }: Chat) => [
      customer,
      ...records.family
        .filter(({ owner }) => owner === customer.memberId)
        .map(({ member }) => member),
    ],
    agentsOf,
    /** From now on they answer customers, or no longer do. */
    setAgents(merchant: number, ids: string[], on: boolean) {
      const others = agentsOf(merchant).filter(({ ccno }) => !ids.includes(ccno))
      const added = on ? members.filter(({ ccno }) => ids.includes(ccno)) : []
      chosen.set(merchant, [...others, ...added])
    },

    /** Which side of the chat a member stands on: 1 serves the customer, 2 is the customer. */
    sideOf(chat: Chat, { memberId }: Member): 1 | 2 | 3 | undefined {
      if (records.buyersOf(chat).some(one => one.memberId === memberId)) return 2
      if (staffOf(chat).some(one => one.memberId === memberId)) return 1
      return agentsOf(PLATFORM).some(one => one.memberId === memberId) ? 3 : undefined
    },
    /** Somebody may answer for both the shop and the platform. */
    membersOf: (chat: Chat) => [
      ...new Set([...records.buyersOf(chat), ...staffOf(chat), ...agentsOf(PLATFORM)]),
    ],

    /** Opened with the customer's first question. */
    open(customer: Member, shid: number) {
      const known = chats.find(
        chat => chat.customer.memberId === customer.memberId && chat.shop.shid === shid,
      )
      if (known) return known
      const front = shop.shops.find(one => one.shid === shid)
      if (!front) return undefined
      const chat: Chat = {
        groupId: shid * 10_000 + customer.memberId,
        shop: front,
        customer,
        messages: [],
        seen: new Map(),
      }
      chats.push(chat)
      return chat
    },

    add(chat: Chat, sender: Member, payload: Record<string, unknown>, at = Date.now()) {
      const staff = records.sideOf(chat, sender) !== 2
      const message = {
        ...payload,
        msgId: ++lastMessage,
        fromUser: sender.ccno,
        fromUserType: staff ? 2 : 1,
        fromUserOrangeName: sender.uname,
        time: timeText(at),
      } as ChatMessage
      chat.messages.push(message)
      chat.seen.set(sender.memberId, message.msgId)
      return message
    },

    unread: (chat: Chat, { memberId }: Member) =>
      chat.messages.filter(({ msgId }) => msgId > (chat.seen.get(memberId) ?? 0)).length,
  }

  const say = (chat: Chat, who: Member, hoursAgo: number, content: string) =>
    records.add(chat, who, { msgType: 'text', content }, Date.now() - hoursAgo * HOUR)
  const restaurant = platform.member('restaurant')
  const supplier = platform.member('supplier')
  const withSupplier = records.open(restaurant, supplier.gysId)!
  say(withSupplier, restaurant, 26, '今晚还能改单吗？')
  say(withSupplier, supplier, 25.9, '21:00 前都可以[微笑]')
  records.add(withSupplier, supplier, { msgType: 'image', picUrl: '🥦' }, Date.now() - 25.8 * HOUR)
  say(withSupplier, supplier, 3, '西兰花刚到，很新鲜')
  const service = platform.member('service')
  for (const account of ['member', 'driver'] as const) {
    const chat = records.open(platform.member(account), 2002)!
    say(chat, service, 5, '您好，有什么可以帮您？')
    say(chat, service, 4.9, '五花肉今天做活动，会员每斤减 1 元')
  }
  return records
}
