import { reactive } from 'vue'
import { type Amount, sum, times } from '@/common/amount'
import { storeCalls } from '@/common/requests'

/** A shop for which sales staff order what it has forgotten. */
export interface MissedOrderShop {
  id: string | number
  cgname: string
  date?: string
  address?: string
  lxr?: string
  dengji?: string
  tel?: string
}

export interface DeliverySlot {
  id: string | number
  text: string
}

export interface MissedOrderGoods {
  cpmc: string
  guige?: string
  yuanjia: Amount
  /** What the price is for. */
  daguige?: string
  chanpinid: string | number
  chanpinhtid: string | number
}

/** Whoever is signed in, as the reports name them. */
export const staffName = async () =>
  (await storeCalls.post<{ name?: string } | null>('other/08o801')).data?.name ?? ''

interface Draft {
  /** How many of each goods, by its contract. */
  counts: Record<string, number>
  remark: string
  reason: string
}
const drafts = new WeakMap<object, Draft>()

/** What has been typed for a report; it lasts as long as its shop is handed from panel to panel. */
export function draftOf(shop: object) {
  const draft = drafts.get(shop) ?? reactive<Draft>({ counts: {}, remark: '', reason: '' })
  drafts.set(shop, draft)
  return draft
}

const countOf = ({ counts }: Draft, { chanpinhtid }: MissedOrderGoods) => counts[chanpinhtid] ?? 0
export const totalOf = (draft: Draft, goods: readonly MissedOrderGoods[]) =>
  sum(goods.map(one => times(one.yuanjia, countOf(draft, one))))

export const uncounted = (draft: Draft, goods: readonly MissedOrderGoods[]) =>
  goods.filter(one => !countOf(draft, one))

/** No call takes quantities yet: they go with the remark, and so does what is not wanted after all. */
export const remarkOf = (draft: Draft, goods: readonly MissedOrderGoods[]) =>
  [draft.remark, ...goods.map(one => `${one.cpmc}${one.guige ?? ''}×${countOf(draft, one)}`)]
    .filter(Boolean)
    .join('，')
