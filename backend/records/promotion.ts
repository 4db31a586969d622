import { divide, minus, round, sum, times } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { buyerOf, moveBalance } from './buyers'
import { SELF_SERVICE } from './fronts'
import { move, paidFor, timeText } from './orders'
import type { Buyer, Order } from './shop'

/** Somebody whom a promoter may have brought in, or who brings in others. */
export interface Person {
  id: number
  /** Their member number. */
  code: string
  name: string
  phone: string
  province: number
  joined: string
  /** Who has brought them in. */
  promoter?: number
}

/** What somebody has paid for: an order, or an older one that is only kept as figures. */
export interface Purchase {
  ddid?: number
  buyer: number
  shid: number
  hyid: number
  time: string
  price: number
  done: boolean
  lines: { cphtid: number; quantity: number; price: number; promotion?: number }[]
}

/** What one purchase earns one promoter. */
export interface Share {
  promoter: Person
  buyer: Person
  /** 1 for whom the promoter has brought in, 2 for whom those have. */
  level: 1 | 2
  money: number
  fishEgg: number
  purchase: Purchase
}

/** The rows that share a key, in the order in which the keys come. */
export function grouped<Row, Key>(rows: readonly Row[], keyOf: (row: Row) => Key) {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) {
    const group = groups.get(keyOf(row))
    if (group) group.push(row)
    else groups.set(keyOf(row), [row])
  }
  return [...groups]
}

/** Orders moments as text: thousands of them, for which `localeCompare` takes long. */
export const latestFirst = (one: string, other: string) => (one > other ? -1 : Number(one < other))

/** What promoters earn of a price unless its goods say otherwise, and what part of that whoever has recruited them. */
export const FEE = 0.03
export const SECOND = 0.4

const names =
  '谭志强 李桂芳 黄建国 肖美玲 何小军 罗春燕 邓志明 曾丽华 彭家辉 周雅琴 刘大勇 易红霞 龙建平 贺秀英 文国庆 向晓梅 欧阳杰 蒋玉兰 廖文斌 赵小莉 袁立新 钟淑芬 姚志刚 毛海燕'.split(
    ' ',
  )
/** By whom the accounts were brought in. */
const broughtIn: Record<number, number> = { 1001: 1002, 1002: 1007, 1003: 1007, 1005: 1008 }

function demoPeople({ members }: Platform): Person[] {
  const provinces = [430000, 430000, 430000, 420000, 440000]
  const accounts = members.map(({ memberId, ccno, uname, phone }) => ({
    id: memberId,
    code: ccno,
    name: uname,
    phone,
    province: 430000,
    joined: shiftDays(today(), -351),
    promoter: broughtIn[memberId],
  }))
  const others = names.map((name, place) => ({
    id: 1101 + place,
    code: `VM${100101 + place}`,
    name,
    phone: `139000${40101 + place}`,
    province: provinces[place % provinces.length]!,
    joined: shiftDays(today(), -((23 - place) ** 2 % 340)),
    promoter: place < 9 ? [1007, 1002, 1008][place % 3]! : 1101 + (place % 9),
  }))
  return [...accounts, ...others]
}

/** The fee of an order: still to come, paid out, or taken back. */
interface Fee {
  referrer?: number
  state: 'waiting' | 'issued' | 'withdrawn'
}

/** Earlier earnings, the newest first, and their payouts, with the balance after each. */
export function keepEarned(
  buyer: Buyer,
  kind: string,
  earned: { money: number; purchase: Purchase }[],
  isPaidOut: (month: string) => boolean,
) {
  const months = grouped([...earned].reverse(), ({ purchase }) => purchase.time.slice(0, 7))
  const past = months.flatMap(([month, rows]) => [
    ...rows.map(({ money, purchase: { time, ddid } }) => ({
      time,
      amount: money,
      text: [kind, ddid].filter(Boolean).join(' '),
    })),
    ...(isPaidOut(month)
      ? [
          {
            time: rows.at(-1)!.purchase.time,
            text: '提现到银行卡',
            amount: -sum(rows.map(({ money }) => money)),
          },
        ]
      : []),
  ])
  const all = [...[...buyer.movements].reverse(), ...past].sort((a, b) =>
    a.time < b.time ? -1 : Number(a.time > b.time),
  )
  let balance = minus(buyer.balance, ...all.map(({ amount }) => amount))
  buyer.movements = all
    .map(({ time, text, amount }) => {
      balance = round(sum([balance, amount]))
      return { time, text, amount, balance }
    })
    .reverse()
}

function makePromotion(platform: Platform) {
  const { shop } = platform
  const people = demoPeople(platform)
  const fees = new Map<number, Fee>()
  /** Whom later orders count for, by a shared link or the staff's choice: "spec:buyer" to the promoter. */
  const attributed = new Map<string, number>()
  const aliases = new Map<string, string>()
  const find = (id: unknown) => people.find(person => person.id === Number(id))

  /** What people outside the accounts have bought in the past year. */
  const sellers = shop.shops
    .filter(({ hyid }) => hyid !== SELF_SERVICE)
    .map(({ shid, hyid }) => ({
      shid,
      hyid,
      goods: shop.firstGoods.filter(goods => goods.shid === shid).slice(0, 3),
    }))
    // Whoever has just joined sells nothing yet.
    .filter(({ goods }) => goods.length)
  const daysAgo = Array.from({ length: 360 }, (_, ago) => shiftDays(today(), -ago))
  const older: Purchase[] = people
    .filter(({ id }) => id > 1100)
    .flatMap((person, place) => {
      const every = 5 + (place % 8)
      return Array.from({ length: Math.floor(350 / every) }, (_, turn): Purchase => {
        const seller = sellers[(place + turn) % sellers.length]!
        const { specs } = seller.goods[(turn + place) % seller.goods.length]!
        const line = { cphtid: specs[0]!.cphtid, shuliang: 1 + (turn % 3) }
        const price = round((specs[0]!.prices.member * specs[0]!.units * line.shuliang) / 1000)
        return {
          buyer: person.id,
          shid: seller.shid,
          hyid: seller.hyid,
          time: `${daysAgo[turn * every + (place % every) + 1]} ${String(8 + (turn % 12)).padStart(2, '0')}:${10 + place}:00`,
          price,
          done: true,
          lines: [{ cphtid: line.cphtid, quantity: line.shuliang, price }],
        }
      }).filter(({ time }) => time.slice(0, 10) >= person.joined)
    })

  const isPaid = ({ state }: Order) => !['unpaid', 'cancelled', 'refunded'].includes(state)
  const purchaseOf = (order: Order): Purchase => ({
    ddid: order.ddid,
    buyer: order.memberId,
    shid: order.shid,
    hyid: order.hyid,
    time: order.placed,
    price: order.goodsTotal,
    done: order.state === 'done',
    lines: order.lines.map(line => ({
      cphtid: line.cphtid,
      quantity: line.shuliang,
      price: paidFor(line),
      promotion: line.promotion,
    })),
  })
  /** What the lines of a purchase say together. */
  function feeRate({ lines }: Purchase) {
    const fees = lines.map(({ price, promotion = FEE }) => times(price, promotion))
    return round(divide(sum(fees), sum(lines.map(({ price }) => price))), 6)
  }

  function feeOf(order: Order) {
    const { ddid, memberId, lines } = order
    if (!fees.has(ddid)) {
      const known = lines.map(({ cphtid }) => attributed.get(`${cphtid}:${memberId}`))
      const referrer = known.find(Boolean) ?? find(memberId)?.promoter
      fees.set(ddid, { referrer, state: 'waiting' })
    }
    return fees.get(ddid)!
  }

  function sharesOf(purchase: Purchase, referrer = find(purchase.buyer)?.promoter): Share[] {
    const buyer = find(purchase.buyer)!
    const first = find(referrer)
    const second = find(first?.promoter)
    return ([first, second] as const).flatMap((promoter, place) => {
      const level = (place + 1) as 1 | 2
      if (!promoter || promoter === buyer) return []
      const money = round(times(purchase.price, feeRate(purchase), level === 2 ? SECOND : 1))
      return { promoter, buyer, level, money, fishEgg: Math.floor(money * 10), purchase }
    })
  }
  const feeShares = (order: Order) => sharesOf(purchaseOf(order), feeOf(order).referrer)

  function pay(order: Order, sign: 1 | -1, text: string) {
    for (const { promoter, money } of feeShares(order)) {
      const buyer = buyerOf(shop, promoter.id)
      if (buyer) moveBalance(buyer, money * sign, `${text} ${order.ddid}`)
    }
  }

  /** What was earned until today, and paid out at the end of each month. */
  function keepHistory() {
    for (const order of shop.orders) if (order.state === 'done') feeOf(order).state = 'issued'
    const earned = records.shares().filter(({ purchase }) => purchase.done)
    for (const buyer of shop.buyers) {
      const own = earned.filter(({ promoter }) => promoter.id === buyer.memberId)
      keepEarned(buyer, '推广收益', own, () => true)
    }
  }

  /** Orders that were received meanwhile have earned their fee; those paid back have lost it. */
  function settle() {
    for (const order of shop.orders) {
      const { state, referrer } = feeOf(order)
      if (order.state === 'done' && state === 'waiting' && referrer) records.issue(order)
      if (order.state === 'refunded' && state === 'issued') records.withdraw(order)
    }
  }

  const records = {
    people,
    find,
    attributed,
    aliases,
    settle,
    feeOf,
    feeShares,
    orders: () => shop.orders.filter(isPaid),
    purchases: () =>
      [...records.orders().map(purchaseOf), ...older].sort((a, b) => latestFirst(a.time, b.time)),

    /** All that promoters earn, the newest first; fees that were taken back are none. */
    shares(): Share[] {
      const orders = new Map(records.orders().map(order => [order.ddid, order]))
      return records.purchases().flatMap(purchase => {
        const order = orders.get(purchase.ddid!)
        if (!order) return sharesOf(purchase)
        return feeOf(order).state === 'withdrawn' ? [] : sharesOf(purchase, feeOf(order).referrer)
      })
    },

    issue(order: Order) {
      const fee = feeOf(order)
      if (fee.state === 'issued') refuse('该订单的推广费已发放')
      if (!fee.referrer) refuse('该订单没有推荐人')
      fee.state = 'issued'
      pay(order, 1, '推广收益')
    },
    withdraw(order: Order) {
      const fee = feeOf(order)
      if (fee.state !== 'issued') refuse('该订单的推广费未发放')
      pay(order, -1, '撤回推广收益')
      fee.state = 'withdrawn'
    },
    refer(order: Order, code: string) {
      const person =
        people.find(one => one.code === code.trim().toUpperCase()) ?? refuse('没有这个会员号')
      if (person.id === order.memberId) refuse('推荐人不能是下单人')
      const fee = feeOf(order)
      if (fee.state === 'issued') records.withdraw(order)
      fee.referrer = person.id
    },
    /** What a buyer has ordered of a spec counts for somebody else, but for fees that are paid. */
    attribute(cphtid: number, memberId: number, { id }: Person) {
      attributed.set(`${cphtid}:${memberId}`, id)
      for (const order of shop.orders) {
        const isMeant =
          order.memberId === memberId && order.lines.some(line => line.cphtid === cphtid)
        if (isMeant && feeOf(order).state !== 'issued') feeOf(order).referrer = id
      }
    },
    /** Whom a purchase of a spec counts for; where its fee is paid, whom later ones will. */
    referrerOf({ ddid, buyer }: Purchase, cphtid: unknown) {
      const later = attributed.get(`${cphtid}:${buyer}`)
      const order = shop.orders.find(one => one.ddid === ddid)
      if (!order) return find(later ?? find(buyer)?.promoter)
      const { state, referrer } = feeOf(order)
      return find((state === 'issued' && later) || referrer)
    },
    /** The buyer has the goods: whoever has brought them in has earned the fee. */
    receive(order: Order, text: string) {
      move(order, 'done', text)
      settle()
    },
    promoterOf: (memberId: number) => find(find(memberId)?.promoter),
    /** Adds a member to a promoter's team. */
    bring(memberId: number, promoter: Person) {
      const person = find(memberId) ?? refuse('没有这个会员')
      if (person === promoter) refuse('不能绑定自己')
      person.promoter = promoter.id
      person.joined = timeText(Date.now()).slice(0, 10)
    },
  }
  keepHistory()
  return records
}

/** Who has brought in whom, and what that earns: every figure of the promotion programme. */
export const promotionOf = (platform: Platform) => platform.later(makePromotion)
