import { nextTick } from 'vue'
import { sum } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { dateText } from '@/common/period'
import { spaced } from '@/common/spaced'
import { getStored, removeStored, setStored } from '@/common/storage'
import { answered } from '@/components/useLoad'
import { nameOf } from '../cart/cart'
import type { Cart, CartLine } from '../cart/useCart'
import type { Delivery } from '../cart/useDelivery'
import type { AllOrderDetail, AllOrderDetailLine } from '../orderDetail'
import { findOrder } from '../orderEntries'
import { lacksCoupons } from '../payment/summary'
import { type Booked, type CartOrder, forgetWaiting } from '../payment/waitingOrders'
import type { CardAlong } from './useCardAlong'
import type { Coupons } from './useCoupons'

export const REOPENED = 'reopenedOrder'

/** An order whose goods are back in the cart: how it was ordered, and how many pieces it had. */
export interface ReopenedOrder extends Partial<CartOrder> {
  /** The time of a booking. */
  booked?: Booked
  pieces?: number
  /** Its goods, as its receipt would name them. */
  goods?: string[]
  /** Where it was to go. */
  where?: string
  /** Its number, while nobody has confirmed that they are back. */
  unsure?: string | number
  /** Another phone has placed it, and alone knows its remark and coupons. */
  foreign?: boolean
  /** What is bought once more; nothing else is known of it. */
  again?: Pick<AllOrderDetailLine, 'cphtId' | 'productName' | 'norms' | 'num'>[]
}

/** The next cart says what of an order it lacks, what lay there before, and if it no longer goes `where` it went. */
export const buyAgain = (lines: AllOrderDetailLine[], where?: string) =>
  setStored(REOPENED, {
    where,
    again: lines.map(({ cphtId, productName, norms, num }) => ({
      cphtId,
      productName,
      norms,
      num,
    })),
  } satisfies ReopenedOrder)

/** The time of a booking that is about to be paid after all. */
export const bookedBefore = () => getStored<ReopenedOrder>(REOPENED)?.booked

/** When a booking is for that another phone has made. */
export function bookedElsewhere(order?: AllOrderDetail): Booked | undefined {
  const { startDate, deadLine, riqi } = order?.orderMessageVo ?? {}
  const moment = dateText(startDate || riqi || '', 'yyyy-MM-dd HH:mm')
  const day = dateText(deadLine ?? '')
  if (!moment || !day) return moment ? { moment } : undefined
  // A room by the hour is left on the day of arrival.
  if (moment.startsWith(day)) return { moment, hour: dateText(deadLine!, 'HH:mm') }
  return { moment, leaving: [day, day] }
}

/** An order without an answer either waits as it was, or is gone and its goods are in the cart. */
async function isBack({ unsure }: ReopenedOrder) {
  if (unsure === undefined) return true
  const entry = await findOrder(unsure).catch(() => null)
  if (entry === undefined) forgetWaiting(unsure)
  return entry === undefined
}

const ELSEWHERE = '订单是在别的手机上提交的，请核对收货地址和时间，备注和优惠券请重新填写、选择。'

interface Extras {
  card?: CardAlong
  delivery?: Delivery
  /** The goods wait in the buyer's store. */
  fetched?: boolean
  /** The address that the buyer's next order goes to, where it isn't that of their shop or store. */
  destination?(): Promise<string | undefined>
}

type Wanted = NonNullable<ReopenedOrder['again']>

/** By now the buyer may order for another of their shops or addresses, or fetch goods from another store. */
async function movedText({ where: before }: ReopenedOrder, extras: Extras) {
  const { delivery, fetched, destination } = extras
  if (!before) return ''
  if (delivery) await answered(delivery.facts)
  const where = delivery ? delivery.arrival([], fetched).where : await destination?.()
  if (!where || where === before) return ''
  const verb = (destination && '地址是') || (fetched ? '取货地点是' : '送到')
  return `原订单${verb} ${before}，现在${verb} ${where}。`
}

/** Without a word, what was kept for later would go along, unseen among many lines. */
export const alongText = (others: CartLine[]) =>
  others.length ? `购物车里还有${firstNames([...new Set(others.map(nameOf))])}，会一起付款。` : ''

const lackText = (name: string, held: number) =>
  held ? `${name} 只有 ${held} 份` : `${name} 没有货`

/** What has not come back to the cart: by now no order names it any more. */
function lackingOf({ goods = [], pieces }: ReopenedOrder, lines: CartLine[]) {
  const wanted = goods.flatMap(text => {
    const [name = '', num] = text.split(' ×')
    return Number(num) ? [{ name, num: Number(num) }] : []
  })
  // The service may have made several orders of them: the others still wait.
  if (sum(wanted.map(({ num }) => num)) !== pieces) return []
  return wanted.flatMap(({ name, num }) => {
    const held = sum(lines.filter(line => nameOf(line) === name).map(({ sl }) => sl))
    return held < num ? [lackText(name, held)] : []
  })
}

/** What is bought once more may be sold out by now, or there may be fewer; what lay there before is paid along. */
async function tellDifference(cart: Cart, wanted: Wanted, moved: string) {
  await answered(cart.days)
  if (cart.days.state !== 'here') return
  const heldOf = (cphtId: number) =>
    sum(cart.lines.filter(({ cphtid }) => Number(cphtid) === Number(cphtId)).map(({ sl }) => sl))
  const short = wanted.flatMap(({ cphtId, productName, norms, num }) => {
    const held = heldOf(cphtId)
    if (held >= Number(num)) return []
    return lackText(spaced(productName, norms), held)
  })
  const wantedOf = (cphtId: number) =>
    sum(wanted.filter(one => Number(one.cphtId) === Number(cphtId)).map(({ num }) => num))
  // What was weighed may be a little less than what was ordered.
  const joined = wanted.filter(({ cphtId }) => heldOf(cphtId) - wantedOf(cphtId) >= 1)
  const names = [...new Set(joined.map(({ productName }) => productName))]
  const more = [
    names.length && `购物车里原来就有${firstNames(names)}，数量已合并，请核对。`,
    alongText(cart.chosen.filter(({ cphtid }) => !wantedOf(cphtid))),
  ]
    .filter(Boolean)
    .join('')
  if (!short.length && !moved) return more && toast(more, 4000)
  const lacks = short.length ? `${short.join('，')}。其余已加入购物车。` : ''
  confirm(`${lacks}${more}${moved}`, {
    title: short.length ? '有商品没有买到' : '订单有变化',
    confirm: '知道了',
    cancel: '',
  })
}

/** Whether the amounts of now lack a coupon that the order had. */
async function hasLostCoupons({ summary }: Cart, before: string) {
  // The lines that have come ask for their amounts.
  await nextTick()
  await answered(summary)
  return summary.state === 'here' && lacksCoupons(summary.value ?? {}, before)
}

/** Lets a cart go on with an order whose goods have come back, and says what is no longer the same. */
export async function followReopened(
  cart: Cart,
  coupons: Coupons,
  checkout: { remark: string },
  extras: Extras = {},
) {
  const { card } = extras
  const order = getStored<ReopenedOrder>(REOPENED)
  removeStored(REOPENED)
  if (order?.again) return tellDifference(cart, order.again, await movedText(order, extras))
  if (!order || !(await isBack(order))) return
  // What was written since then is for other goods that lie here.
  const remarks = new Set([order.remark, checkout.remark])
  checkout.remark = [...remarks].filter(Boolean).join('，')
  if (order.couponIds) coupons.keep(order.couponIds)
  // The first amounts may have come without the coupons.
  if (order.unsure !== undefined) cart.summary.reload()
  if (card) card.chosen = order.card
  await answered(cart.days)
  const now = sum(cart.chosen.map(({ sl }) => sl))
  const changes = []
  if (cart.days.state === 'here') {
    const lacking = lackingOf(order, cart.chosen)
    if (lacking.length) changes.push(`${lacking.join('，')}。`)
    if (order.pieces && now > order.pieces)
      changes.push(`原订单 ${order.pieces} 件，和购物车里原有的商品合并后是 ${now} 件。`)
    else if (order.pieces && now < order.pieces && !lacking.length)
      changes.push(`原订单 ${order.pieces} 件，现在只有 ${now} 件，其余已售完或下架。`)
  }
  const moved = await movedText(order, extras)
  if (moved) changes.push(moved)
  if (order.counted && (await hasLostCoupons(cart, String(order.counted))))
    changes.push('原订单的优惠券已在别处使用或不能再用，金额没有减去它。')
  if (!changes.length) return order.foreign && toast(ELSEWHERE, 4000)
  confirm(`${changes.join('')}请核对后再支付。${order.foreign ? ELSEWHERE : ''}`, {
    title: '订单有变化',
    confirm: '知道了',
    cancel: '',
  })
}
