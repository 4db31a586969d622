import { round, sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { findSpec, isSold as isOnSale, priceOf, yuan } from './cart'
import { timeText } from './orders'

/** What an invited merchant has said to a goods of a package. */
export const ASKED = 30134
export const AGREED = 30135
export const TAKEN_OUT = 30136

export interface PackageGoods {
  cphtid: number
  shid: number
  /** Yuan for one spec in the package. */
  price: number
  /** Of another merchant, who has to agree. */
  status?: typeof ASKED | typeof AGREED | typeof TAKEN_OUT
  /** 30142 at that price, 30143 at the usual one, 30144 at a price of their own. */
  answer?: number
}

interface Sent {
  name: string
  merchantId: number
  parts: PackageGoods[]
  startTime: string
  endTime: string
  /** How many each member may take. */
  most?: number
}

export interface PackageOffer extends Required<Sent> {
  activityId: number
  /** The specs that buyers get. */
  readonly goods: number[]
  /** Yuan, in the package and at original prices. */
  readonly price: number
  readonly original: number
}

/** Goods that are sold together, and who has put how many of them into the cart. */
export function packages({ shop }: Platform) {
  const offers: PackageOffer[] = []
  let lastId = 5500
  const isSold = ({ status }: PackageGoods) => !status || status === AGREED

  function add({ most = 10, ...sent }: Sent) {
    const offer: PackageOffer = {
      ...sent,
      most,
      activityId: ++lastId,
      get goods() {
        return this.parts.filter(isSold).map(({ cphtid }) => cphtid)
      },
      get price() {
        return round(sum(this.parts.filter(isSold).map(({ price }) => price)))
      },
      get original() {
        const prices = this.goods.map(cphtid =>
          yuan(priceOf(findSpec(shop, cphtid)!.spec, 'original')),
        )
        return round(sum(prices))
      },
    }
    offers.push(offer)
    return offer
  }

  /** The first spec of some goods of a merchant, a tenth below the members' price. */
  const parts = (shid: number, from: number, count: number, status?: PackageGoods['status']) =>
    shop.fresh
      .filter(({ shid: seller, specs: [spec] }) => seller === shid && spec!.buhuo)
      .slice(from, from + count)
      .map(({ specs: [spec] }) => ({
        cphtid: spec!.cphtid,
        shid,
        status,
        price: round((priceOf(spec!, 'member') * 0.9) / 1000, 4),
      }))
  const demo = (name: string, merchantId: number, goods: PackageGoods[], days: number, most = 10) =>
    add({
      name,
      merchantId,
      parts: goods,
      most,
      startTime: `${shiftDays(today(), -3)} 00:00:00`,
      endTime: `${shiftDays(today(), days)} 23:59:59`,
    })
  demo('家常小炒套餐', 2001, parts(2001, 0, 4), 5)
  demo('火锅食材套餐', 2001, parts(2001, 8, 4), 9, 2)
  demo('周末煲汤套餐', 2001, parts(2001, 16, 4), -1)
  demo('荤素搭配套餐', 2002, [...parts(2002, 0, 2), ...parts(2001, 20, 2, ASKED)], 12)
  demo('豆腐时蔬套餐', 2001, [...parts(2001, 4, 2), ...parts(2003, 0, 2, AGREED)], 12)

  const find = (id: unknown) =>
    offers.find(({ activityId }) => activityId === Number(id)) ?? refuse('套餐已下架')
  const held = {
    offers,
    add,
    find,
    /** Without one of its goods there is no package. */
    isOffered: ({ goods }: PackageOffer) =>
      goods.length > 0 && goods.every(cphtid => isOnSale(shop, findSpec(shop, cphtid)!)),
    isOver: ({ endTime }: PackageOffer) => endTime < timeText(Date.now()),
    cart: [5501, 5503].map(activityId => ({ memberId: 1002, activityId, num: 1 })),
    /** Adds so many to a member's cart, up to what each may take. */
    put(memberId: number, { activityId, most }: PackageOffer, more: number) {
      const line = held.cart.find(one => one.memberId === memberId && one.activityId === activityId)
      if (line) line.num = Math.min(line.num + more, most)
      else held.cart.push({ memberId, activityId, num: Math.min(more, most) })
    },
    priceOf: (lines: { activityId: number; num: number }[]) =>
      round(sum(lines.map(({ activityId, num }) => find(activityId).price * num))),
  }
  return held
}
