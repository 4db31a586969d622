import { computed, reactive, ref, watch } from 'vue'
import { type Amount, minus, money, sum, times } from '@/common/amount'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { confirm, either, toast } from '@/common/feedback'
import { CallError, isRefusal, mayBeDone, storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { useDelivery } from '../cart/useDelivery'
import type { GoodsSpec, Mode } from '../goods'
import { findEntry, isPaid, isUnpaid, nameOf, type OrderEntry } from '../orderEntries'
import { groupOrders } from '../payment/groupOrders'
import { isCollected, reportPayment } from '../payment/payBill'
import { lastPayment, payOrder, tellPayment } from '../payment/payOrder'
import { noteOrder, withDate } from '../payment/receipts'
import { Seen } from '../payment/seen'
import { amountDue } from '../payment/summary'
import {
  type Arrival,
  campaignOrder,
  forgetCampaign,
  forgetUnnamed,
  keepUnnamed,
  keepWaiting,
  type NewOrder,
  nameUnnamed,
  toldWaiting,
  waitingOrder,
} from '../payment/waitingOrders'
import { useGroup } from './useGroup'

/** Campaigns whose goods are ordered on their own page, past the cart. */
export const activities = {
  拼团产品: 'group',
  限时秒抢: 'flash',
  预售产品: 'presale',
} as const
export type Activity = (typeof activities)[keyof typeof activities]
export const activityOf = ({ hdname }: GoodsSpec): Activity | undefined =>
  activities[hdname as keyof typeof activities]
/** What a campaign sells past the cart has one price for all: the members' comes closest. */
export const pricedAs = (spec: GoodsSpec, mode: Mode): Mode => (activityOf(spec) ? '生鲜' : mode)

const silent = { refused: false, offline: false } as const

/** What one unit costs, and how its delivery gets cheaper with each further one. */
interface Quote {
  balance?: Amount
  byf?: Amount
  freight?: Amount
  goods_amount?: Amount
  car_amount?: Amount
}

/** The fee of an order falls by `freight` with each unit after the first, never below nothing. */
export const deliveryFee = ({ byf = 0, freight = 0 }: Quote, units: number) =>
  Math.max(0, minus(byf, times(freight, units - 1)))

export function activityTotal(activity: Activity, quote: Quote, units: number) {
  // The service sums up a presale itself.
  if (activity === 'presale') return sum([quote.byf ?? 0, quote.car_amount ?? 0])
  const fee = deliveryFee(quote, units)
  return activity === 'group'
    ? sum([fee, times(quote.goods_amount ?? 0, units), times(quote.freight ?? 0, units)])
    : sum([fee, times(quote.car_amount ?? 0, units)])
}

async function presaleDay({ cphtid }: GoodsSpec) {
  type Presale = { cphtid: number; psrq?: string }
  const family = '/activity/presaleSerProducts/'
  const { data: classes } = await storeService.post<{ bigTypeId: number }[] | null>(
    `${family}selectActivitySaleDl`,
  )
  for (const { bigTypeId: dlId } of classes ?? []) {
    const { data } = await storeService.post<Presale[] | null>(
      `${family}selectActivityPresaleSerProductsList`,
      { dlId, pageNum: 1, pageSize: 1000 },
    )
    const presale = data?.find(one => Number(one.cphtid) === Number(cphtid))
    if (presale?.psrq) return presale.psrq
  }
  return ''
}

interface Query {
  /** The spec that the link is about, the group of an invitation, and the day on which a presale is delivered. */
  cphtid?: string
  tuanhao?: string
  psrq?: string
}

const isLinked = ({ cphtid }: Query, spec: GoodsSpec) =>
  !cphtid || String(spec.cphtid) === String(cphtid)
/** The group to which a link invites: it buys one size of the goods. */
export const invitationTo = (spec: GoodsSpec, query: Query) =>
  activityOf(spec) === 'group' && isLinked(query, spec) ? query.tuanhao : undefined

/**
 * Orders a goods in a campaign: at its own quote, and for a group buy with a group. `brought` goods need to know
 * where to.
 */
export function useActivityOrder(
  spec: () => GoodsSpec,
  shid: () => number,
  query: Query,
  mode: Mode,
  brought: boolean,
) {
  const activity = computed(() => activityOf(spec()))
  const units = ref(1)
  const open = ref(false)
  /** With the cart lines that the services keep for this order alone. */
  const quote = useLoad(async (): Promise<(Quote & { lines: string }) | undefined> => {
    if (!open.value) return undefined
    if (activity.value === 'presale') return presaleQuote()
    const { gwcmxids, jeobj } = await storeService.get('/GroupActivity/getHt', {
      cphtid: spec().cphtid,
    })
    return jeobj && { ...jeobj, lines: String(gwcmxids) }
  }, undefined)

  /** When a presale is delivered: only the list of presales names it, and a link from there. */
  const found = ref<{ cphtid: number; psrq: string }>()
  const psrq = computed(
    () =>
      (isLinked(query, spec()) && query.psrq) ||
      (found.value?.cphtid === spec().cphtid ? found.value!.psrq : ''),
  )
  /** How many of its spec a presale holds, and the change on its way there: the newest comes last. */
  let held = { cphtid: 0, num: 0 }
  let change = Promise.resolve('')
  async function hold() {
    const num = units.value
    const { cphtid } = spec()
    const less = held.cphtid === cphtid && num < held.num
    const { data: line } = await storeService.post<string | number | null>(
      '/activity/presaleSerProducts/activityPresaleSerProductsAddCart',
      { cphtId: cphtid, num, type: less ? 1 : 2 },
      { send: 'query' },
    )
    held = { cphtid, num }
    return String(line ?? '')
  }

  async function presaleQuote() {
    if (!psrq.value) found.value = { cphtid: spec().cphtid, psrq: await presaleDay(spec()) }
    change = change.then(hold, hold)
    const lines = await change
    const path = '/shopping/activityPresaleSerProductsGetHt'
    const sent = { gwcmxids: lines, psrq: psrq.value }
    const { data } = await storeService.post<Quote | null>(path, sent, { send: 'query' })
    return data ? { ...data, lines } : undefined
  }

  const delivery = useDelivery(() => open.value)
  const arrival = computed((): Arrival => {
    if (activity.value !== 'presale') return delivery.arrival()
    const { when, where } = delivery.arrival([psrq.value])
    return { when: psrq.value && when, where }
  })
  async function isDeliverable() {
    // Purchase prices need no self-service store.
    const found = brought && (await delivery.problem(mode === '生鲜', new Seen()))
    if (typeof found === 'object') return confirm(found.message, found)
    if (found) toast(found, 4000)
    return !found
  }

  const total = computed(() =>
    quote.value && activity.value ? activityTotal(activity.value, quote.value, units.value) : 0,
  )
  const due = computed(() => amountDue(total.value, [], quote.value?.balance))

  const { findGroup, ...group } = useGroup(spec)

  async function place(): Promise<string | number> {
    const settings = { mask: '请稍后...' } as const
    const { lines } = quote.value!
    if (activity.value === 'group')
      return (
        await storeService.get<string | number>(
          '/GroupActivity/doOrder',
          { gwcId: lines },
          settings,
        )
      ).data
    if (activity.value === 'flash') {
      const flash = { cphtid: spec().cphtid, num: units.value }
      return (await storeService.get('activity/addFlashSaleCart', flash, settings)).orderid
    }
    const path = '/activityPresaleSerProductsDoOrder'
    return (
      await storeService.post(
        path,
        { ids: lines, psrq: psrq.value },
        { ...settings, send: 'query' },
      )
    ).orderid
  }

  /** An order without an answer may stand in the list all the same. */
  async function find(sum: string) {
    const isIt = (entry: OrderEntry) =>
      isUnpaid(entry) &&
      !waitingOrder(entry.orderId) &&
      entry.productName === spec().mcname &&
      money(entry.zhjine ?? 0) === sum
    return (await findEntry(isIt, {}, silent).catch(() => undefined))?.orderId
  }
  /** Where and when an order arrives is fixed with it. */
  function destination() {
    const { dzms, cfwz, n000067, readOn } = delivery.facts.value ?? {}
    // After midnight 明天 is another day.
    return brought ? [dzms, cfwz, n000067, psrq.value || readOn].join('\n') : ''
  }
  /** An order of the same goods that still waits for its payment, or the wish for another one. */
  async function earlierOrder(): Promise<{ orderId?: string | number } | undefined> {
    const goods = spec()
    const { cphtid } = goods
    const former = campaignOrder(cphtid)
    if (!former) return {}
    const { total: sum, units: num, where, when } = former
    const orderId = former.orderId ?? (await find(sum))
    const advice = `${when}没有收到下单结果。请先在“待付款”里确认没有这个订单，再继续。`
    if (!orderId) return (await confirm(advice)) ? {} : undefined
    const paid = await isPaid(orderId)
    const isSame = sum === money(total.value) && num === units.value && where === destination()
    if (paid === false && isSame) return { orderId }
    // Its money may be on its way.
    const isUnclear = paid === false && waitingOrder(orderId)?.bill
    const last = isUnclear ? await lastPayment(orderId) : paid && 'paid'
    if (last === 'unknown') return undefined
    const wording = {
      title: `${when}的订单已经付款`,
      confirm: '再买一份',
      cancel: '不买了',
    }
    const more =
      !last || (await either(`${nameOf({ ddid: orderId, zhjine: sum })}。还要再买吗？`, wording))
    if (more) return {}
    if (more === undefined) return undefined
    forgetCampaign(cphtid)
    open.value = false
    if (groupOrders.of(orderId)) await findGroup({ ddid: orderId, goods })
  }
  async function placeOrFind(total: number, known: NewOrder) {
    const { cphtid } = spec()
    // An older order of the same would be taken for this one.
    forgetCampaign(cphtid)
    // Before the call: the app may be closed while it is under way.
    keepUnnamed([cphtid], known)
    const orderId = await place().catch(problem => {
      if (mayBeDone(problem)) return
      if (isRefusal(problem)) forgetUnnamed([cphtid])
      throw problem
    })
    const found = orderId || (await find(money(total)))
    if (found) return found
    toast('没有收到下单结果')
    throw new CallError('offline', 'no order is named')
  }

  function quantityProblem(count: number) {
    if (!(count >= 1)) return '购买商品不能低于一个'
    return count > (spec().buhuo ?? count) ? `${spec().mcname}剩余库存不足` : ''
  }
  /** Why what was typed doesn't count: the tap that ends the typing must not pay for what stood there before. */
  let refused = { problem: '', at: 0 }

  const pay = useAction({
    checks: [() => Date.now() - refused.at < 1000 && refused.problem],
    mask: '',
    message: false,
    async call() {
      const isGroup = activity.value === 'group'
      const agreed = {
        goods: total.value,
        due: due.value,
        fromBalance: minus(total.value, due.value),
      }
      const goods = spec()
      const { cphtid } = goods
      const tuanhao = invitationTo(goods, query)
      if (!(await isDeliverable())) return
      const earlier = await earlierOrder()
      if (!earlier) return
      // Questions take their time.
      if (isOver()) return
      // It may be paid later, from the order list.
      const payTerms = {
        mjids: '-1',
        yhqPtid: '-1',
        yhqShids: '-1',
        pssjid: delivery.facts.value?.pstime_ID ?? '',
        remark: '',
      }
      const { when, where } = arrival.value
      const known = {
        placed: {
          payTerms,
          total: agreed.goods,
          pages: {
            hdid: undefined,
            // Beside its code the shop's address would send people there.
            bought: brought ? { when: withDate(when), where } : undefined,
            group: isGroup ? { cphtid, gysid: shid(), tuanhao } : undefined,
          },
          cart: undefined,
        },
        unconfirmed: false,
        campaign: { cphtid, units: units.value, where: destination() },
      }
      const orderId = earlier.orderId ?? (await placeOrFind(agreed.goods, known))
      nameUnnamed([cphtid], orderId, known)
      held = { cphtid, num: 0 }
      noteOrder(orderId, known.placed.pages)
      const orderMoney = money(agreed.due)
      const payment = await payOrder({ orderId, orderMoney, ...payTerms }, { agreed })
      open.value = false
      toldWaiting(orderId)
      if (isCollected(payment)) {
        // The app may be closed before its buyer reads that it is paid: they would buy it again.
        keepWaiting(orderId, known)
        await reportPayment(payment)
      }
      await tellPayment(payment)
      // Whoever knows that it is paid, and comes again, wants another one: the service may hear of it only later.
      if (payment.outcome === 'paid' || payment.outcome === 'late') forgetCampaign(cphtid)
      if (isGroup && payment.outcome === 'paid') return { ddid: orderId, goods }
    },
    done: paid => paid && findGroup(paid),
  })

  /** What the sheet was opened for: the campaign may end, and another spec take its place, while it is open. */
  let offered = ''
  const offer = () => `${activity.value} ${spec().cphtid}`
  const isOver = () => open.value && offer() !== offered
  watch(
    () => isOver() && !pay.running,
    over => {
      if (!over) return
      open.value = false
      toast('活动已结束')
    },
  )

  return reactive({
    activity,
    units,
    open,
    delivery,
    arrival,
    quote,
    total,
    due,
    pay,
    ...group,
    start() {
      if (!ensureSignedIn()) return
      units.value = 1
      offered = offer()
      open.value = true
      quote.restart()
      delivery.facts.reload()
    },
    setUnits(count: number, typed = false) {
      // What is being ordered is as many as stood there at the tap.
      if (pay.running) return
      const problem = quantityProblem(count)
      if (typed) refused = { problem, at: Date.now() }
      if (problem) return toast(problem, 3000)
      units.value = count
      // Presales are summed up by the service.
      if (activity.value === 'presale') quote.reload()
    },
  })
}
