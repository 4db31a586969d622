import { sum } from '@/common/amount'
import { dateText, shiftDays, toDate, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { type AfterSalesCase, afterSalesOf } from './afterSales'
import { fullLines } from './cart'
import { arrivalOf } from './orders'
import { priceTerms } from './priceTerms'
import type { Order } from './shop'
import { offlineStores } from './stores'

/** What a merchant delivers on one day, settled and paid as one. */
export interface Plan {
  jhid: number
  shid: number
  day: string
  /** 1 ordered ahead, 2 for the stores' shelves, 3 from stock, 4 the platform's own, 5 services. */
  kind: 1 | 2 | 3 | 4 | 5
  state: 'waiting' | 'reviewed' | 'refused' | 'paid'
  submitted: string
  lines: PlanLine[]
  /** Yuan that the merchant gets on top. */
  subsidy: number
  /** The record that paid it, and the day. */
  payment?: number
  paidOn?: string
  remark: string
}

export interface PlanLine {
  n15183id: number
  mcid: number
  cphtid: number
  name: string
  bigClass: number
  smallClass: number
  spec: string
  unit: string
  storeId: number
  /** Packages, yuan for one of them, and yuan for all. */
  num: number
  price: number
  money: number
  /** Jin. */
  weight: number
  /** The complaint for which the line takes money back. */
  caseId?: number
  /** Whose order it is from, and its line there; what nobody here has ordered has none. */
  order?: Order
  gwcid?: number
}

export const planKinds = { 1: '预订', 2: '门店', 3: '现货', 4: '自营', 5: '服务' }
export const planStates = {
  waiting: '待审核',
  reviewed: '已审核',
  refused: '未通过',
  paid: '已付款',
}

/** Who delivers every day; one merchant does so twice. */
const sellers: [shid: number, kind: Plan['kind']][] = [
  [2001, 1],
  [2001, 2],
  [2002, 2],
  [2003, 2],
  [2004, 2],
  [2005, 3],
  [2006, 4],
  [2204, 5],
  [2205, 5],
]
const FRESH = 1
/** Who bears the cost of a case, as after-sales number it. */
const UNDECIDED = -1
const MERCHANTS = 1861
const MERCHANT = 20017
const cents = (yuan: number) => Math.round(yuan * 100) / 100

/** What is kept back of a line; nothing of what is itself kept back for a complaint. */
export const costsOf = ({ money }: Pick<PlanLine, 'money'>) => ({
  deposit: Math.max(money, 0) * 0.01,
  fee: Math.max(money, 0) * 0.006,
})

/** What is kept back from a plan, and what is left of it, in yuan. */
export function settlementOf({ lines, subsidy }: Plan) {
  const sold = cents(lines.reduce((total, { money }) => total + Math.max(money, 0), 0))
  const deducted = cents(lines.reduce((total, { money }) => total - Math.min(money, 0), 0))
  const [deposit, fee] = [cents(sold * 0.01), cents(sold * 0.006)]
  return {
    sold,
    deducted,
    deposit,
    fee,
    subsidy,
    settled: cents(sold - deducted - deposit - fee + subsidy),
  }
}

function makePlans(platform: Platform) {
  const { shop } = platform
  const afterSales = afterSalesOf(platform)
  const terms = priceTerms(platform)
  const days = new Map<string, Plan[]>()
  const used = new Set<number>()
  let drawn = 50_001

  const isRestock = (kind: Plan['kind'], shid: number) => kind === 2 && shid !== 2001
  function stateOf(kind: Plan['kind'], shid: number, age: number): Plan['state'] {
    if (age < 0) return 'waiting'
    if ((isRestock(kind, shid) && age <= 5) || (kind === 5 && age <= 1)) return 'waiting'
    return age < 3 ? 'reviewed' : 'paid'
  }

  /** Worked out from the day, so that it never changes by itself. */
  function planOf([shid, kind]: (typeof sellers)[number], place: number, day: string): Plan {
    const number = Math.round(toDate(day).getTime() / 86_400_000)
    const jhid = Number(day.slice(2).replaceAll('-', '')) * 100 + place + 1
    const own = shop.firstGoods.filter(goods => goods.shid === shid && !goods.deleted)
    const age = Math.round((toDate(today()).getTime() - toDate(day).getTime()) / 86_400_000)
    const lines = Array.from({ length: Math.min(own.length, 4 + ((number * 3 + place) % 5)) }).map(
      (_, line): PlanLine => {
        const goods = own[(number * 7 + line * 13 + place * 3) % own.length]!
        const spec = goods.specs[(number + line) % goods.specs.length]!
        const num = 2 + ((number + line * 3) % 7)
        const price = terms.of(goods, spec).settlement
        return {
          n15183id: jhid * 100 + line,
          mcid: goods.mcid,
          cphtid: spec.cphtid,
          name: goods.name,
          num,
          price,
          bigClass: goods.bigClass,
          smallClass: goods.smallClass,
          spec: `${spec.smsl}${spec.smdw}`,
          unit: '件',
          storeId: offlineStores[(number + line) % offlineStores.length]!.offlineStoreId,
          money: cents(num * price),
          weight: spec.zxdw === '斤' ? num * spec.units : num,
        }
      },
    )
    const state = stateOf(kind, shid, age)
    return {
      jhid,
      shid,
      day,
      kind,
      state,
      lines,
      remark: '',
      submitted: `${day} ${dateText(toDate(day).getTime() + (17 * 60 + place * 7) * 60_000, 'HH:mm:ss')}`,
      subsidy: number % 4 === 1 ? 12.5 : 0,
      ...(state === 'paid' && {
        payment: Math.floor(jhid / 100),
        paidOn: shiftDays(day, isRestock(kind, shid) ? 6 : 3),
      }),
    }
  }

  function on(day: string): Plan[] {
    if (day > shiftDays(today(), 1) || day < shiftDays(today(), -400)) return []
    const known = days.get(day)
    if (known) return known
    const made = sellers.map((seller, place) => planOf(seller, place, day))
    days.set(day, made)
    return made
  }
  /** What was delivered and refunded before the start; later, nothing comes into a plan that is paid. */
  const past = new Set<Order | AfterSalesCase>([
    ...shop.orders.filter(({ state }) => ['delivered', 'done'].includes(state)),
    ...afterSales.cases.filter(({ chulistate }) => chulistate === 100),
  ])
  /** A merchant's plan of a day that can still change; a further one when all of them are paid. */
  function openPlan(shid: number, day: string, isPast = false) {
    const all = on(day)
    const own = all.filter(plan => plan.shid === shid && [1, 3, 4].includes(plan.kind))
    const open = own.find(({ state }) => isPast || state !== 'paid')
    if (open) return open
    const first = Number(day.slice(2).replaceAll('-', '')) * 100 + 1
    const plan = planOf([shid, 1], Math.max(first, ...all.map(({ jhid }) => jhid + 1)) - first, day)
    Object.assign(plan, { lines: [], subsidy: 0 })
    all.push(plan)
    return plan
  }

  /** What stands in a plan because of an order's line or a case, by the number of either. */
  const ordered = new Map<number, { plan: Plan; line: PlanLine }>()
  const deducted = new Map<number, { plan: Plan; line: PlanLine; money: number }>()

  function add(plan: Plan, line: Omit<PlanLine, 'n15183id'>) {
    const n15183id = Math.max(plan.jhid * 100 + 49, ...plan.lines.map(one => one.n15183id)) + 1
    const added = { ...line, n15183id }
    plan.lines.push(added)
    return { plan, line: added }
  }
  function takeOut({ plan, line }: { plan: Plan; line: PlanLine }) {
    plan.lines = plan.lines.filter(one => one !== line)
  }

  /** Fresh goods that somebody has bought stand in the plan of the day on which they arrive. */
  function follow(order: Order) {
    const isOver = ['unpaid', 'cancelled', 'refunded'].includes(order.state)
    for (const { line, goods, spec } of fullLines(shop, order.lines)) {
      const day = arrivalOf(order, line)
      const isDue = !isOver && day <= shiftDays(today(), 1)
      const known = ordered.get(line.gwcid)
      if (known && (known.plan.state === 'paid' || (isDue && known.plan.day === day))) continue
      if (known) takeOut(known)
      ordered.delete(line.gwcid)
      if (!isDue) continue
      const plan = openPlan(goods.shid, day, past.has(order))
      // A merchant gets nothing for what it gives away.
      const price = line.gift ? 0 : terms.settlementAt(order.placed, goods, spec)
      const entry = add(
        plan,
        known?.line ?? {
          mcid: goods.mcid,
          cphtid: spec.cphtid,
          name: goods.name,
          bigClass: goods.bigClass,
          smallClass: goods.smallClass,
          spec: `${spec.smsl}${spec.smdw}`,
          unit: '件',
          num: line.shuliang,
          storeId: order.storeId ?? offlineStores[0]!.offlineStoreId,
          price,
          money: cents(price * line.shuliang),
          weight: line.shuliang * (spec.zxdw === '斤' ? spec.units : 1),
          order,
          gwcid: line.gwcid,
        },
      )
      ordered.set(line.gwcid, entry)
    }
  }

  /** What a merchant bears of a refund is kept back from the first plan that is not paid yet. */
  function deduct(one: AfterSalesCase) {
    const { ddmxid, shouhouid, tkje, party, shares, submitted } = one
    const borne = shares.filter(({ post }) => post === MERCHANT).map(({ amount }) => amount)
    const whole = [UNDECIDED, MERCHANTS].includes(party) ? tkje : 0
    const money = shares.length ? sum(borne) : whole
    const known = deducted.get(shouhouid)
    if (known) {
      // Only a new decision changes the line, which finance may have corrected.
      if (known.money === money || known.plan.state === 'paid') return
      takeOut(known)
      deducted.delete(shouhouid)
    }
    if (!money) return
    const { goods, size } = afterSales.lineOf(ddmxid)
    let day = submitted.slice(0, 10)
    const isOpen = ({ shid, state }: Plan) =>
      shid === goods.shid && (past.has(one) || state !== 'paid')
    while (day < shiftDays(today(), 1) && !on(day).some(isOpen)) day = shiftDays(day, 1)
    const entry = add(on(day).find(isOpen) ?? openPlan(goods.shid, day), {
      mcid: goods.mcid,
      cphtid: goods.specs[0]!.cphtid,
      name: goods.name,
      spec: size,
      bigClass: goods.bigClass,
      smallClass: goods.smallClass,
      unit: '件',
      storeId: 6001,
      num: 1,
      price: -money,
      money: -money,
      weight: 0,
      caseId: shouhouid,
    })
    deducted.set(shouhouid, { ...entry, money })
  }

  function catchUp() {
    for (const order of shop.orders) if (order.hyid === FRESH) follow(order)
    for (const [gwcid, { plan, line }] of ordered) {
      if (plan.state === 'paid' || line.order!.lines.some(one => one.gwcid === gwcid)) continue
      takeOut({ plan, line })
      ordered.delete(gwcid)
    }
    for (const one of afterSales.cases) if (one.chulistate === 100) deduct(one)
  }

  const plans = {
    /** The latest day first; services alone, or goods alone, where it is said. */
    between(start: string, end: string, { shid, services }: PlanFilter = {}) {
      catchUp()
      const first = [start, shiftDays(today(), -400)].sort()[1]!
      const found: Plan[] = []
      for (
        let day = [end, shiftDays(today(), 1)].sort()[0]!;
        day >= first;
        day = shiftDays(day, -1)
      )
        found.push(...on(day))
      return found.filter(
        plan =>
          (!shid || plan.shid === Number(shid)) &&
          (services === undefined || (plan.kind === 5) === services),
      )
    },
    find(id: unknown) {
      catchUp()
      const [year, month, day] =
        String(id)
          .match(/^(\d\d)(\d\d)(\d\d)\d\d$/)
          ?.slice(1) ?? []
      const plan = year && on(`20${year}-${month}-${day}`).find(({ jhid }) => jhid === Number(id))
      return plan || refuse('没有这个计划')
    },
    remove(plan: Plan) {
      days.set(
        plan.day,
        on(plan.day).filter(other => other !== plan),
      )
    },
    nameOf: (shid: unknown) => shop.shops.find(one => one.shid === Number(shid))?.name ?? '',

    /** A number under which plans are paid, good for one payment. */
    draw: () => ++drawn,
    pay(sqid: number, paid: Plan[]) {
      if (!sqid || sqid > drawn || used.has(sqid)) refuse('申请编号无效，请重新付款')
      for (const plan of paid)
        if (plan.state !== 'reviewed')
          refuse(`计划 ${plan.jhid} ${planStates[plan.state]}，不能付款`)
      used.add(sqid)
      for (const plan of paid)
        Object.assign(plan, { state: 'paid', payment: sqid, paidOn: today() })
    },
  }
  return plans
}

interface PlanFilter {
  shid?: unknown
  services?: boolean
}

/** What merchants deliver, and what finance owes them for it. */
export const plansOf = (platform: Platform) => platform.keep(makePlans)
