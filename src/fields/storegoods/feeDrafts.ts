import { keptRecords } from '@/common/keptRecords'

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

const drafts = keptRecords<{ rows: readonly unknown[]; seen?: string }>('feeDrafts')
const idOf = (list: FeeList, store: string | number) => `${list},${store}`

/** What was typed into a list for one store and not saved, whatever has become of the screen. */
export const feeDraft = <Row>(list: FeeList, store: string | number) =>
  drafts.of(idOf(list, store))?.rows as Row[] | undefined
/** What stood there when the draft was begun: that may be days ago. */
export const seenBefore = (list: FeeList, store: string | number) =>
  drafts.of(idOf(list, store))?.seen

/** No rows may be what the user wants: nothing is kept without a list. */
export function keepFeeDraft(
  list: FeeList,
  store: string | number,
  rows?: readonly unknown[],
  seen = seenBefore(list, store),
) {
  if (rows) drafts.keep(idOf(list, store), { rows, seen })
  else drafts.forget(idOf(list, store))
}

const idsOf = (list: FeeList) => drafts.ids().filter(id => id.startsWith(`${list},`))
/** The lists of all stores. */
export const feeDrafts = (list: FeeList) => idsOf(list).map(id => drafts.of(id)!.rows)
/** Which stores those are, where each has its own. */
export const draftStores = (list: FeeList) => idsOf(list).map(id => id.slice(list.length + 1))
/** Which of the lists on a screen to ask about first, if anything is unsaved there. */
export const unsavedList = (lists: readonly FeeList[]) =>
  lists.find(list => feeDrafts(list).length > 0)
export const dropFeeDrafts = (list: FeeList) => idsOf(list).forEach(drafts.forget)
