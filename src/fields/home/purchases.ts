import { type Amount, divide, sum } from '@/common/amount'
import { storeService } from '@/common/requests'
import { session } from '@/state/session'

/** One bar or slice of a chart. */
export interface Figure {
  name: string
  value: number
}

/** Days as this service takes them: 20230101. */
type ShortPeriod = [start: string, end: string]

interface Month {
  yf: string
  sfk: string | number
  shcs: string | number
}

const calls = storeService.with({ refused: false, offline: false, expired: 'refusal' })

const ask = (path: string, [kssj, jssj]: ShortPeriod) =>
  calls.post<unknown>(
    path,
    { kssj, jssj },
    { send: 'query', headers: { ccno: session.info.ccno ?? '' } },
  )

/** Deliveries on time, ratings and after-sales cases. */
export async function serviceFigures(period: ShortPeriod) {
  const { data } = await ask('/ordercomplete/getshpj', period)
  const [delivery, rating, cases] = (data ?? []) as [
    { zccs: number; cdcs: number }?,
    { hp: number; zp: number; cp: number }?,
    { pl: string; cs: string }[]?,
  ]
  return {
    deliveries: delivery ? figures({ 准时: delivery.zccs, 超时: delivery.cdcs }) : [],
    ratings: rating ? figures({ 好评: rating.hp, 中评: rating.zp, 差评: rating.cp }) : [],
    cases: (cases ?? []).map(({ pl, cs }) => ({ name: pl, value: Math.trunc(Number(cs)) })),
  }
}

/** Without any rows it is unknown, which is no 0. */
const total = (amounts: Amount[]) => (amounts.length ? sum(amounts) : undefined)

/** What was paid month by month and for which kinds of goods. */
export async function spending(period: ShortPeriod) {
  const { data } = await ask('/ordercomplete/getcsjepl', period)
  const [paidMonths, boughtKinds, days] = (data ?? []) as [
    (Month[] | null)?,
    ({ pl: string; spje: number }[] | null)?,
    ({ xdts: number; wxdts: number } | null)?,
  ]
  const months = paidMonths ?? []
  const kinds = boughtKinds ?? []
  return {
    paid: total(months.map(({ sfk }) => sfk)),
    bought: total(kinds.map(({ spje }) => spje)),
    /** In ten thousands of yuan, so that a year fits one axis. */
    paidByMonth: months.map(({ yf, sfk }) => ({ name: yf, value: divide(sfk, 10_000) })),
    timesByMonth: months.map(({ yf, shcs }) => ({ name: yf, value: Number(shcs) })),
    kinds: kinds.map(({ pl, spje }) => ({ name: pl, value: Number(spje) })),
    days,
  }
}

/** None if there is nothing to compare. */
function figures(values: Record<string, number>): Figure[] {
  const all = Object.entries(values).map(([name, value]) => ({ name, value: Number(value) }))
  return all.some(({ value }) => value) ? all : []
}

/** The drop-down filters of a year and one of its months. */
export const periodFilters = (thisYear: number) => [
  {
    name: 'year',
    options: [0, 1, 2].map(ago => ({ text: `${thisYear - ago}年`, value: thisYear - ago })),
  },
  {
    name: 'month',
    options: [
      { text: '全部', value: '' },
      ...Array.from({ length: 12 }, (_, index) => ({ text: `${12 - index}月`, value: 12 - index })),
    ],
  },
]

/** The service takes the 31st as the end of any month. */
export function shortPeriod({ year, month }: Record<string, number | string>): ShortPeriod {
  const two = String(month).padStart(2, '0')
  return month ? [`${year}${two}01`, `${year}${two}31`] : [`${year}0101`, `${year}1231`]
}
