import type { Platform } from '../platform'
import type { Member } from './accounts'
import { buyerOf } from './buyers'
import { timeText } from './orders'

/** What a member of the self-service stores has beside the membership itself. */
export interface Membership {
  /** Where it was opened: a store, and the community around it. */
  storeId: number
  /** The merchant to whom the member's code leads. */
  shid: number
}

export const membershipCards = [
  { cardId: 1, cardName: '月卡', price: 9.9, duration: '30天', remark: '会员价购买全部商品' },
  { cardId: 2, cardName: '年卡', price: 99, duration: '365天', remark: '会员价购买' },
]
export const cardOf = (id: unknown) => membershipCards.find(({ cardId }) => cardId === Number(id))

/** Everybody has one but the driver, who can buy it. */
function makeMemberships({ members, shop }: Platform) {
  const held = new Map<number, Membership>(
    members
      .filter(({ account }) => account !== 'driver')
      .map(({ memberId }) => [memberId, { storeId: 6001, shid: 2101 }]),
  )
  /** Who has become a member since this backend has started, by member id. */
  const enrolled = new Map<
    number,
    { n15052: number; member: Member; storeId: number; time: string; fee: number; renewed: boolean }
  >()

  const codeOf = ({ memberId }: Member) => `VC${memberId}X7`
  return {
    of: ({ memberId }: Member) => held.get(memberId),
    codeOf,
    enrolled,
    /** Where cards are sold. */
    stores: new Set<number>([6001, 6002]),

    /** Whom a text names: a member link, the code in it, a member number, a phone number; nobody who has left. */
    read(text: unknown) {
      const known = String(text)
      const [, code = known] = /[?&]jiamibianma=([^&#]+)/.exec(known) ?? []
      return members.find(
        member =>
          member.phone &&
          [codeOf(member), String(member.memberId), member.ccno, member.phone].includes(code),
      )
    },

    /** Opens a membership, or makes it last longer. */
    open(member: Member, storeId: number, { duration, price }: (typeof membershipCards)[number]) {
      const { memberId, dpVipId: n15052 } = member
      const known = enrolled.get(memberId)
      if (known) known.renewed = true
      else if (!held.has(memberId)) {
        const time = timeText(Date.now())
        enrolled.set(memberId, { n15052, member, storeId, time, fee: price, renewed: false })
      }
      held.set(member.memberId, { shid: 2101, ...held.get(member.memberId), storeId })
      const buyer = buyerOf(shop, member.memberId)
      buyer.vipFlag = 100
      buyer.days += Number.parseInt(duration, 10)
    },
  }
}

/** Who is a member of the self-service stores. */
export const membershipsOf = (platform: Platform) => platform.keep(makeMemberships)
