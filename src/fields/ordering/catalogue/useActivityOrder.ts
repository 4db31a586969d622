import { computed, reactive, ref, watch } from 'vue'
import { minus, money } from '@/common/amount'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { confirm, either, toast } from '@/common/feedback'
import { CallError, isRefusal, mayBeDone } from '@/common/requests'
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
import { type ActivityQuery, activityOf, activityTotal, invitationTo } from './activities'
import { useActivityCalls } from './useActivityCalls'
import { useGroup } from './useGroup'

/**
 * Orders a goods in a campaign: at its own quote, and for a group buy with a group. `brought` goods need to know
 * where to.
 */
export function useActivityOrder(
  spec: () => GoodsSpec,
  shid: () => number,
  query: ActivityQuery,
  mode: Mode,
  brought: boolean,
) {
  const activity = computed(() => activityOf(spec()))
  const units = ref(1)
  const open = ref(false)
  const { psrq, ...calls } = useActivityCalls(spec, units, query)
  const quote = useLoad(async () => (open.value ? calls.ask() : undefined), undefined)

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

  /** An order without an answer may stand in the list all the same. */
  async function find(sum: string) {
    const isIt = (entry: OrderEntry) =>
      isUnpaid(entry) &&
      !waitingOrder(entry.orderId) &&
      entry.productName === spec().mcname &&
      money(entry.zhjine ?? 0) === sum
    return (await findEntry(isIt, {}).catch(() => undefined))?.orderId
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
    const orderId = await calls.place(quote.value!.lines).catch(problem => {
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
      calls.release(cphtid)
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
