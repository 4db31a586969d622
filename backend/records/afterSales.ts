import { minus, round, sum, times } from '@/common/amount'
import { shiftDays } from '@/common/period'
import { type Platform, refuse } from '../platform'
import type { Member } from './accounts'
import { buyerOf, moveBalance } from './buyers'
import { type FullLine, fullLines } from './cart'
import { customerShopsOf } from './customerShops'
import { gradeOf } from './exclusions'
import { bigClasses } from './goods'
import { arrivalOf, paidEach, paidFor, timeText } from './orders'
import type { Order, OrderLine } from './shop'

/** What was wrong with a line of an order, and what was done about it. */
export interface AfterSalesCase {
  shouhouid: number
  shouhoumxid: number
  ddid: number
  /** The order's line; each has at most one open or passed case. */
  ddmxid: number
  /** That line as it was then: it may have been cancelled since. */
  line: OrderLine
  htid: number
  memberId: number
  wtlx: number
  bili: number
  /** The latest that was noted about it; and what the buyer wrote, "" where staff have recorded it. */
  remark: string
  said: string
  tp: string
  tkje: number
  /** 101 waits, 100 passed, 102 rejected. */
  chulistate: 100 | 101 | 102
  submitted: string
  handled: string
  handler: string
  /** The number under which the refund is paid, -1 before there is one. */
  lsh: number
  paid: boolean
  /** Why the goods are fetched back, empty where they aren't; and whether a driver has. */
  back: string
  retrieved: boolean
  /** Who bears the cost: the post, the person, yuan. */
  party: number
  shares: { post: number; person: string; amount: number }[]
}

const numbers = ['shouhouid', 'shouhoumxid', 'ddid', 'ddmxid', 'htid'] as const

const problems: [ID: number, TEXT: string, doubled?: 'doubled'][] = [
  [2189, '缺货', 'doubled'],
  [2190, '延误'],
  [2191, '质量问题', 'doubled'],
  [2192, '错货', 'doubled'],
  [2213, '破损（按件补偿）'],
  [2218, '不想要了'],
]

/** Who may be at fault. */
export const parties = ['商户', '公司', '司机', '仓库', '客户'].map((text, place) => ({
  id: 1861 + place,
  text,
}))
/** Who of the staff can be made to pay. */
export const postPeople = [
  { gw: '配送', name: '罗师傅', ccno: 'VM100005' },
  { gw: '分拣', name: '老谭', ccno: 'VM100006' },
  { gw: '分拣', name: '小贺', ccno: 'VM100106' },
]

/** Canteen goods are never compensated double. */
const canteen: Record<string, { xlid?: number; pinji?: number }> = {
  基围虾: { xlid: 279 },
  香菇: { pinji: 2461 },
}
/** It bears its share as a whole, as the company does. */
const MERCHANT = 20017
const FRESH = 1
const PIECES = 2213

type Demo = [
  goods: string,
  state: AfterSalesCase['chulistate'],
  wtlx: number,
  bili: number,
  tkje: number,
  remark: string,
  tp: string,
]
/** Some that wait, and what was settled over the last months. */
const demos: Demo[] = [
  ['五花肉', 100, 2189, 20, 29, '少送了一斤', '🥓,📦'],
  ['排骨', 102, 2190, 10, 8.8, '晚到一个半小时', '🍖'],
  ['莲藕', 100, 2191, 50, 6, '有两节发黑', '🪷'],
  ['草鱼', 101, 2191, 50, 22.8, '两条死鱼', '🐟'],
  ['土鸡蛋', 101, 2213, 2, 6, '碎了两个', '🥚'],
]

function makeAfterSales(platform: Platform) {
  const { shop } = platform
  /** The newest first. */
  const cases: AfterSalesCase[] = []
  /** What is never compensated double. */
  const excluded = {
    types: new Set(problems.filter(([, , doubled]) => !doubled).map(([id]) => id)),
    small: new Set<number>([279]),
    grades: new Set<number>([2461]),
    goods: new Set<number>(),
  }
  /** Shops that may not apply any more. */
  const blocked = new Set<number>()

  const htidOf = (order: Order) => customerShopsOf(platform).placedFor(order)?.htid ?? 0

  /** The newest case of a line; a rejected one makes room for another. */
  const caseOf = (ddmxid: unknown) => cases.find(one => one.ddmxid === Number(ddmxid))
  const isClaimed = (ddmxid: unknown) => (caseOf(ddmxid)?.chulistate ?? 102) !== 102

  function lineOf(ddmxid: unknown, ddid?: unknown) {
    const isLine = ({ gwcid }: { gwcid: number }) => gwcid === Number(ddmxid)
    const known = caseOf(ddmxid)
    const order =
      shop.orders.find(one => one.ddid === known?.ddid || one.lines.some(isLine)) ??
      refuse('没有这个订单商品')
    if (ddid !== undefined && order.ddid !== Number(ddid)) refuse('没有这个订单商品')
    return factsOf(order, fullLines(shop, [order.lines.find(isLine) ?? known!.line])[0]!)
  }

  function factsOf(order: Order, full: FullLine<OrderLine>) {
    const { goods, spec, line } = full
    const whole = paidFor(line)
    const coupons = sum(order.coupons.map(({ amount }) => amount))
    const coupon = order.goodsTotal ? round((coupons * whole) / order.goodsTotal) : 0
    const known = canteen[goods.name]
    const xlid = known?.xlid ?? goods.smallClass
    const pinji = known?.pinji ?? gradeOf(goods).id
    const single =
      excluded.small.has(xlid) || excluded.grades.has(pinji) || excluded.goods.has(spec.cphtid)
    return {
      order,
      goods,
      line,
      ddid: order.ddid,
      ddmxid: line.gwcid,
      htid: htidOf(order),
      name: goods.name,
      size: `${spec.smsl}${spec.smdw}`,
      price: paidEach(line),
      portions: line.shuliang,
      quantity: round(times(line.shuliang, spec.units)),
      unit: spec.zxdw,
      paid: round(whole - coupon),
      coupon,
      dlid: goods.bigClass,
      xlid,
      pinji,
      isShuangbu: single ? 101 : 100,
    }
  }

  const linesOf = (order: Order) => fullLines(shop, order.lines).map(full => factsOf(order, full))

  /** Fresh produce that has arrived. */
  const arrivedOrders = (htid?: number) =>
    shop.orders
      .filter(order => order.hyid === FRESH && (!htid || htidOf(order) === htid))
      .filter(({ state }) => ['delivered', 'done'].includes(state))
      .sort((one, other) => other.placed.localeCompare(one.placed))

  function open(given: Partial<AfterSalesCase> & Pick<AfterSalesCase, 'ddmxid'>) {
    const { order, htid, line } = lineOf(given.ddmxid)
    if (!order.lines.includes(line)) refuse('该商品已取消')
    if (isClaimed(given.ddmxid)) refuse('该商品已有售后，请勿重复提交')
    const one: AfterSalesCase = {
      shouhouid: 880_001 + cases.length,
      shouhoumxid: 890_001 + cases.length,
      ddid: order.ddid,
      line,
      memberId: order.memberId,
      htid,
      wtlx: 0,
      bili: 0,
      remark: '',
      said: given.remark ?? '',
      tp: '',
      tkje: 0,
      chulistate: 101,
      submitted: timeText(Date.now()),
      handled: '',
      handler: '',
      lsh: -1,
      paid: false,
      back: '',
      retrieved: false,
      party: -1,
      shares: [],
      ...given,
    }
    cases.unshift(one)
    return one
  }

  function close(one: AfterSalesCase, chulistate: 100 | 102, { uname }: Member) {
    Object.assign(one, { chulistate, handler: uname, handled: timeText(Date.now()) })
    if (chulistate === 100) one.lsh = 660_000 + one.shouhouid
    return one
  }

  /** Each refund is paid once, however often that is asked for. */
  function pay(lsh: unknown) {
    const one = cases.find(entry => entry.lsh === Number(lsh)) ?? refuse('没有这笔售后退款')
    if (one.paid) return
    one.paid = true
    moveBalance(buyerOf(shop, one.memberId), one.tkje, `售后退款：${lineOf(one.ddmxid).name}`)
  }

  const linesOfAll = arrivedOrders().flatMap(({ lines }) => fullLines(shop, lines))
  for (const [name, state, wtlx, bili, tkje, remark, tp] of demos) {
    const { line } = linesOfAll.find(({ goods }) => goods.name === name)!
    const submitted = lineOf(line.gwcid).order.timeline.at(-1)!.time
    const one = open({ ddmxid: line.gwcid, wtlx, bili, tkje, remark, tp, submitted })
    if (state === 101) continue
    close(one, state, platform.member('service'))
    // What was settled before the start is in the balance already.
    one.paid = true
    one.party = 1861
    one.shares = [{ post: MERCHANT, person: '-1', amount: tkje }]
  }
  // After its complaint was rejected, the merchant has cancelled the line.
  const { order, line } = lineOf(cases.find(({ chulistate }) => chulistate === 102)!.ddmxid)
  order.lines = order.lines.filter(one => one !== line)
  for (const total of ['goodsTotal', 'amount', 'balance'] as const)
    order[total] = minus(order[total], paidFor(line))

  /** Until when buyers may apply, by big class: so many days after the delivery, until that time. */
  const cutoffs = bigClasses.map(({ id, text }, place) => ({
    dlid: id,
    dlmc: text,
    jiangetianshu: 2 + (place % 3),
    tijiaoshijian: '18:00:00',
  }))
  /** Whether a line's buyer may still apply. */
  function isInTime({ order, dlid }: Pick<ReturnType<typeof lineOf>, 'order' | 'dlid'>) {
    if (!['delivered', 'done'].includes(order.state)) return false
    const cutoff = cutoffs.find(one => one.dlid === dlid)
    if (!cutoff) return order.state === 'delivered'
    const last = shiftDays(arrivalOf(order), cutoff.jiangetianshu)
    return timeText(Date.now()) <= `${last} ${cutoff.tijiaoshijian}`
  }
  /** Double where neither the problem nor the goods are left out of that. */
  const factorOf = ({ ddmxid, wtlx }: Pick<AfterSalesCase, 'ddmxid' | 'wtlx'>) =>
    excluded.types.has(wtlx) || lineOf(ddmxid).isShuangbu === 101 ? 1 : 2
  return {
    cutoffs,
    isInTime,
    factorOf,
    cases,
    excluded,
    blocked,
    problems,
    htidOf,
    caseOf,
    isClaimed,
    lineOf,
    linesOf,
    arrivedOrders,
    open,
    close,
    pay,
    /** By its numbers: all that a call names have to be those of one case. */
    find: (named: Partial<Record<(typeof numbers)[number], unknown>>) =>
      cases.find(one =>
        numbers.every(name => named[name] === undefined || one[name] === Number(named[name])),
      ) ?? refuse('没有这个售后'),
    /** What the buyer asked for: per cent of the line, or pieces. */
    claimText: ({ wtlx, bili }: Pick<AfterSalesCase, 'wtlx' | 'bili'>) =>
      `${bili}${wtlx === PIECES ? '件' : '%'}`,
    /** Who pays, or the first of them. */
    payerOf: ({ shares: [share] }: Pick<AfterSalesCase, 'shares'>) =>
      share &&
      (postPeople.find(({ ccno }) => ccno === share.person)?.name ??
        (share.post === MERCHANT ? '商户' : '公司')),
    problemText: (type: unknown) => problems.find(([id]) => id === Number(type))?.[1] ?? '',
  }
}

/** After-sales cases of all buyers, and the rules by which they are compensated. */
export const afterSalesOf = (platform: Platform) => platform.keep(makeAfterSales)
