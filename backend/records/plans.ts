import { dateText, shiftDays, toDate, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { afterSalesOf } from './afterSales'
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
  /** The record that paid it. */
  payment?: number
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
const cents = (yuan: number) => Math.round(yuan * 100) / 100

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
  const days = new Map<string, Plan[]>()
  const used = new Set<number>()
  let drawn = 50_001

  function stateOf(kind: Plan['kind'], shid: number, age: number): Plan['state'] {
    if (age < 0) return 'waiting'
    const isRestock = kind === 2 && shid !== 2001
    if ((isRestock && age <= 5) || (kind === 5 && age <= 1)) return 'waiting'
    return age < 3 ? 'reviewed' : 'paid'
  }

  /** Worked out from the day, so that it never changes by itself. */
  function planOf([shid, kind]: (typeof sellers)[number], place: number, day: string): Plan {
    const number = Math.round(toDate(day).getTime() / 86_400_000)
    const jhid = Number(day.slice(2).replaceAll('-', '')) * 100 + place + 1
    const own = shop.goods.filter(goods => goods.shid === shid && !goods.deleted)
    const age = Math.round((toDate(today()).getTime() - toDate(day).getTime()) / 86_400_000)
    const lines = Array.from({ length: Math.min(own.length, 4 + ((number * 3 + place) % 5)) }).map(
      (_, line): PlanLine => {
        const goods = own[(number * 7 + line * 13 + place * 3) % own.length]!
        const spec = goods.specs[(number + line) % goods.specs.length]!
        const num = 2 + ((number + line * 3) % 7)
        const price = cents((spec.prices.purchase * spec.units) / 1000)
        return {
          n15183id: jhid * 100 + line,
          ...{ mcid: goods.mcid, cphtid: spec.cphtid, name: goods.name, num, price },
          ...{ bigClass: goods.bigClass, smallClass: goods.smallClass },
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
      ...{ jhid, shid, day, kind, state, lines, remark: '' },
      submitted: `${day} ${dateText(toDate(day).getTime() + (17 * 60 + place * 7) * 60_000, 'HH:mm:ss')}`,
      subsidy: number % 4 === 1 ? 12.5 : 0,
      payment: state === 'paid' ? Math.floor(jhid / 100) : undefined,
    }
  }

  /** What buyers got back for goods of that day, unless the merchant has been paid. */
  function deduct(plans: Plan[], day: string, fresh: boolean) {
    const passed = afterSales.cases.filter(
      ({ chulistate, submitted }) => chulistate === 100 && submitted.startsWith(day),
    )
    for (const { ddmxid, shouhouid, tkje } of passed) {
      const { goods, size } = afterSales.lineOf(ddmxid)
      const plan = plans.find(({ shid }) => shid === goods.shid)
      if (!plan || plan.lines.some(({ caseId }) => caseId === shouhouid)) continue
      if (plan.state === 'paid' && !fresh) continue
      plan.lines.push({
        n15183id: plan.jhid * 100 + 50 + plan.lines.length,
        ...{ mcid: goods.mcid, cphtid: goods.specs[0]!.cphtid, name: goods.name, spec: size },
        ...{ bigClass: goods.bigClass, smallClass: goods.smallClass, unit: '件', storeId: 6001 },
        ...{ num: 1, price: -tkje, money: -tkje, weight: 0, caseId: shouhouid },
      })
    }
  }

  function on(day: string): Plan[] {
    if (day > shiftDays(today(), 1) || day < shiftDays(today(), -400)) return []
    const known = days.get(day)
    const plans = known ?? sellers.map((seller, place) => planOf(seller, place, day))
    days.set(day, plans)
    deduct(plans, day, !known)
    return plans
  }

  const plans = {
    /** The latest day first; services are no goods and stand apart. */
    between(start: string, end: string, { shid, services = false }: PlanFilter = {}) {
      const first = [start, shiftDays(today(), -400)].sort()[1]!
      const found: Plan[] = []
      for (
        let day = [end, shiftDays(today(), 1)].sort()[0]!;
        day >= first;
        day = shiftDays(day, -1)
      )
        found.push(...on(day))
      return found.filter(
        plan => (!shid || plan.shid === Number(shid)) && (plan.kind === 5) === services,
      )
    },
    find(id: unknown) {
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
      for (const plan of paid) Object.assign(plan, { state: 'paid', payment: sqid })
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
