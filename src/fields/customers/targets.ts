import type { Amount } from '@/common/amount'
import type { Period } from '@/common/period'
import { storeCalls } from '@/common/requests'

/** What the customers of a coupon package have in common, as the service takes it. */
export const newCondition = () => ({
  quyu: '' as string | number,
  dplx: '' as string | number,
  faquanren: '' as string | number,
  isqygr: 1909,
  zuhetjtype: ANY as number,
  ...newOrderCondition(),
  ...newCombination(),
  ssval: '',
})
const newOrderCondition = () => ({
  xdcs_type: 101,
  xdcs: 0 as string | number,
  kssj: '',
  jssj: '',
  ...newAbsence(),
})
const newAbsence = () => ({
  wxdtstype: '' as string | number,
  wxdts: 0 as string | number,
  wxdtskssj: '',
  wxdtsjssj: '',
  zuihoxdtime1: '',
  zuihoxdtime2: '',
})
const newCombination = () => ({
  xdkssj: '',
  xdjssj: '',
  wxdkssj: '',
  wxdjssj: '',
  yfqyxdkssj: '',
  yfqyxdjssj: '',
  wyfqxdkssj: '',
  wyfqxdjssj: '',
})
export type Condition = ReturnType<typeof newCondition>

/**
 * `zuhetjtype`, and the comparisons below. Only what the page starts with is known; the others are a
 * guess, to be confirmed with the service.
 */
export const ANY = 4
export const BY_ORDERS = 1
export const COMBINED = 2
export const comparisons = ['大于', '小于', '等于'].map((text, place) => ({
  value: 101 + place,
  text,
}))

/** Another kind of condition leaves nothing of the one out of sight. */
export const ofKind = (condition: Condition, zuhetjtype: number): Condition => ({
  ...condition,
  zuhetjtype,
  ...(zuhetjtype === BY_ORDERS ? newAbsence() : newOrderCondition()),
  ...newCombination(),
})

/** The keys of each period's two days. */
const periods = {
  下单时间: ['kssj', 'jssj'],
  未下单时间段: ['wxdtskssj', 'wxdtsjssj'],
  最后下单时间: ['zuihoxdtime1', 'zuihoxdtime2'],
  期间下过单: ['xdkssj', 'xdjssj'],
  期间没下单: ['wxdkssj', 'wxdjssj'],
  发券后下单: ['yfqyxdkssj', 'yfqyxdjssj'],
  未发券下单: ['wyfqxdkssj', 'wyfqxdjssj'],
} as const
export type PeriodName = keyof typeof periods
export const combined: PeriodName[] = ['期间下过单', '期间没下单', '发券后下单', '未发券下单']

export function periodOf(condition: Condition, name: PeriodName): Period | undefined {
  const [start, end] = periods[name]
  return condition[start] ? [condition[start], condition[end]] : undefined
}
export function withPeriod(condition: Condition, name: PeriodName, period?: Period): Condition {
  const [start, end] = periods[name]
  return { ...condition, [start]: period?.[0] ?? '', [end]: period?.[1] ?? '' }
}

/** What is told of the order times of those who get the package. */
function conditionText(condition: Condition) {
  const compared = (type: string | number) => comparisons.find(({ value }) => value === type)?.text
  const { zuhetjtype, xdcs_type, xdcs, wxdtstype, wxdts } = condition
  return [
    zuhetjtype === BY_ORDERS && `下单次数${compared(xdcs_type)}${xdcs || 0}`,
    compared(wxdtstype) && `未下单天数${compared(wxdtstype)}${wxdts || 0}`,
    ...(Object.keys(periods) as PeriodName[]).map(name => {
      const period = periodOf(condition, name)
      return period && `${name}${period.join('至')}`
    }),
  ]
    .filter(Boolean)
    .join('，')
}

/** The first period that is given: orders, days without any, the last one. */
const packagePeriod = (condition: Condition) =>
  (['下单时间', '未下单时间段', '最后下单时间'] as const)
    .map(name => periodOf(condition, name))
    .find(Boolean) ?? ['', '']

export interface TargetCandidate {
  htid: string | number
  店铺: string
  /** Its name in a list, with its number where others are called the same. */
  title?: string
  总下单次数?: Amount
  最近下单时间?: string
  未下单天数?: Amount
}

/** A customer gets a package once, be it alone or along with others; the package's name may come late. */
export const onceEach = (
  { tcid }: { tcid: string | number },
  customers: readonly TargetCandidate[],
) => ({
  onceAs: `package ${tcid}`,
  once: customers.map(({ 店铺, htid }) => `给${店铺}(${htid})的券套餐`),
})

/** As many as an address can hold. */
const LOT = 400

/**
 * Hands a package to customers; `arrived` hears of every lot. Each lot makes a group of its own, so
 * there is only one wherever that is possible.
 */
export async function handPackage(
  given: { tcid: string | number },
  customers: readonly TargetCandidate[],
  { condition, region }: { condition: Condition; region?: string },
  arrived: (customers: readonly TargetCandidate[]) => void,
) {
  const [kssj, jssj] = packagePeriod(condition)
  let msg = ''
  for (let first = 0; first < customers.length; first += LOT) {
    const lot = customers.slice(first, first + LOT)
    const sent = {
      htids: lot.map(({ htid }) => htid).join(),
      tcids: lot.map(() => given.tcid).join(),
      quyu: region || '全部区域',
      timexd: conditionText(condition),
      kssj,
      jssj,
    }
    const settings = { send: 'query', ...onceEach(given, lot) } as const
    msg = (await storeCalls.post('khtc/AddkhquanData', sent, settings)).msg
    arrived(lot)
  }
  return customers.length > LOT ? `已添加 ${customers.length} 家客户` : msg
}
