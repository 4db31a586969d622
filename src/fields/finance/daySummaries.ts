/*
 * Describes three views of a merchant's goods on one day as plain data. Each entry names its title
 * and service path, and has two readers, `figures` and `lines`, that turn the answer into headline
 * figures and table rows, so that whoever takes an entry through `daySummary` need not know where
 * an answer keeps what. The entries share the `goods` columns and build their status column with
 * `state`.
 */
import { dial } from '@/common/dial'
import { isYes } from '@/common/flags'
import { type Column, numbering } from '@/components/reports/columns'

/** One goods of a merchant on its way to the customers. */
interface DayLine {
  cpName: string
  gg: string
  sl: number
  bz: string | number
  dpName: string
  sjh: string
  sz: number
  sfDh: number
  sfCz: number
}

type Totals = Record<string, string | number> | undefined
export interface DayAnswer {
  data1?: Totals
  /**
   * Totals in the answer for `BaoGuoShu`, lines in the other two, so each entry casts it to what
   * its own path gives.
   */
  data2?: Totals | DayLine[]
  data3?: DayLine[]
}

interface DaySummary {
  title: string
  path: string
  figures(answer: DayAnswer): (readonly [label: string, value: unknown])[]
  lines(answer: DayAnswer): DayLine[] | undefined
  columns: Column<DayLine>[]
}

const goods: Column<DayLine>[] = [
  numbering,
  { title: '商品名称', value: 'cpName', width: 110, fixed: true },
  { title: '单位', value: 'gg', width: 52 },
]
/** 100 is done, 101 is not, and nothing else is known. */
const state = (field: 'sfDh' | 'sfCz', done: string, open: string): Column<DayLine> => ({
  title: '状态',
  // A code given as text is found as well: "100" gives `done`. With 102 the lookup gives
  // undefined, so no state is claimed.
  value: line => ({ 100: done, 101: open })[Number(line[field])],
  width: 60,
  look: line => isYes(line[field]) && 'success',
})

export const callCustomer: Column<DayLine> = {
  title: '拨打电话',
  value: () => '拨打电话',
  width: 80,
  open: ({ sjh }) => dial(sjh, '没有客户电话'),
}

/** What happened to a merchant's goods on a day: ordered, on the trucks, taken in by the platform. */
const daySummaries = {
  BaoGuoShu: {
    title: '客户下单',
    path: 'business/SelectBgsSummary',
    figures: ({ data1, data2 }) => [
      ['客户数', data1?.khs],
      ['包裹数', (data2 as Totals)?.bgs],
      ['总重量', (data2 as Totals)?.zzl],
    ],
    // The second set holds totals here, so the lines come in the third.
    lines: ({ data3 }) => data3,
    columns: [
      ...goods,
      { title: '下单', value: 'sl', width: 52, align: 'right' },
      { title: '客户', value: 'dpName', width: 130 },
    ],
  },
  SiJiPeiSong: {
    title: '司机配送',
    path: 'business/SelectDriverDelivery',
    figures: ({ data1 }) => [
      ['包裹数', data1?.bgs],
      ['已点/未点', data1?.sjPs],
    ],
    lines: ({ data2 }) => data2 as DayLine[],
    columns: [
      ...goods,
      { title: '下单', value: 'sl', width: 52, align: 'right' },
      { title: '实重', value: 'sz', width: 64, decimals: 1 },
      state('sfDh', '已点', '未点'),
    ],
  },
  VLMShou: {
    title: '平台收货',
    path: 'business/SelectVlmHarvestVo',
    figures: ({ data1 }) => [
      ['包裹数', data1?.bgs],
      ['已收/未收', data1?.vlmS],
    ],
    lines: ({ data2 }) => data2 as DayLine[],
    columns: [
      ...goods,
      { title: '下单', value: 'bz', width: 52, align: 'right' },
      { title: '实重', value: 'sz', width: 64, align: 'right' },
      state('sfCz', '已称', '未称'),
    ],
  },
} satisfies Record<string, DaySummary>

/**
 * `satisfies` checks the entries but keeps their keys, so this is a union of three names and not
 * just string.
 */
export type DaySummaryName = keyof typeof daySummaries
export const daySummary = (name: DaySummaryName): DaySummary => daySummaries[name]
