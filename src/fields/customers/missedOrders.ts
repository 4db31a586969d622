import { reactive, watch } from 'vue'
import { type Amount, sum, times } from '@/common/amount'
import { keptRecords } from '@/common/keptRecords'
import { endOfSlot, minutesOf } from '@/common/openingHours'
import { dateText, today } from '@/common/period'
import { storeCalls } from '@/common/requests'
import { commit } from '@/state'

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

const HOURS = /^(\d{1,2})(:\d\d)?点?-(\d{1,2})(:\d\d)?点?$/
/** Whether a day, or a slot on it such as 7-8点, is over. A text without hours lasts as long as its day. */
export function isOver(day: string, slot = '') {
  const [, start, past = ':00', end, beyond = ':00'] = HOURS.exec(slot) ?? []
  if (day !== today() || !start) return day < today()
  const now = minutesOf(dateText(new Date(), 'HH:mm'))
  return minutesOf(endOfSlot(`${start}${past}-${end}${beyond}`)) <= now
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
interface Begun extends Partial<Draft> {
  shop: MissedOrderShop
  /** Day and slot. */
  delivery: string
  /** It was submitted, and no answer came. */
  unclear?: boolean
}
/** Reports that wait to be submitted: no service lists them. */
export const begun = keptRecords<Begun>('begunReports')
export const begunReports = () =>
  begun
    .ids()
    .map(rid => ({ rid, ...begun.of(rid)! }))
    .filter(({ shop }) => shop)
export type BegunReport = ReturnType<typeof begunReports>[number]

export function openReport({ rid, shop }: { rid: string | number; shop: MissedOrderShop }) {
  // Together: a shop that was only looked at is nobody's report.
  commit('getlbneironghead', { ...shop })
  commit('getlbrid', rid)
  commit('SET_SELECTED_COMPONENT', 'loubutianbao')
}

/** What has been typed for a report; it lasts until that is submitted. */
export function draftOf(rid: string | number) {
  const { counts = {}, remark = '', reason = '' } = begun.of(rid) ?? {}
  const draft = reactive<Draft>({ counts, remark, reason })
  watch(draft, typed => begun.keep(rid, typed))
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
