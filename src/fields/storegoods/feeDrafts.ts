import { getStored, setStored } from '@/common/storage'

/** The lists of fees and prices that are typed now and saved later, by the number that the question after leaving knows. */
export const feeLists = {
  errand: { number: 1, panel: 'dianfeiyongshezhi', name: '店费用设置', called: '跑腿费' },
  tiers: { number: 2, panel: 'dianfeiyongshezhi', name: '店费用设置', called: '跑腿费' },
  rebate: { number: 3, panel: 'tiyandianfuwufeishezhi', name: '自助店返佣设置', called: '返佣' },
  converted: { number: 4, panel: 'transformpricechange', name: '自营店改价', called: '价格' },
  tolerances: {
    number: 6,
    panel: 'tiyandiancanshushezhi',
    name: '自助店参数设置',
    called: '收货误差',
  },
  adjusted: { number: 5, panel: 'autoadjustment', name: '自助店调价', called: '价格' },
} as const
export type FeeList = keyof typeof feeLists

const KEY = 'feeDrafts'
type Drafts = Partial<Record<FeeList, Record<string, unknown[]>>>
const all = () => getStored<Drafts>(KEY) ?? {}

/** What was typed into a list for one store and not saved, whatever has become of the screen. */
export const feeDraft = <Row>(list: FeeList, store: string | number) =>
  all()[list]?.[store] as Row[] | undefined

/** No rows may be what the user wants: nothing is kept without a list. */
export function keepFeeDraft(list: FeeList, store: string | number, rows?: readonly unknown[]) {
  const { [store]: _, ...others } = all()[list] ?? {}
  setStored(KEY, { ...all(), [list]: rows ? { ...others, [store]: rows } : others })
}

/** The lists of all stores. */
export const feeDrafts = (list: FeeList) => Object.values(all()[list] ?? {})
export const dropFeeDrafts = (list: FeeList) => setStored(KEY, { ...all(), [list]: {} })
