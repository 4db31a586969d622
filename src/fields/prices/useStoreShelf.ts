/*
 * Puts a spec on or off sale in one store, in the ticked ones or in all that the filters let
 * through. The first two send one call per store, the last a single call with the ids joined. Each
 * rereads afterwards, and the rows that come back decide whether the spec counts as on sale.
 */
import { ref, watch } from 'vue'
import { confirm, toast } from '@/common/feedback'
import { refusalsOf, reportCalls, storeCalls } from '@/common/requests'
import { useAction } from '@/components/useAction'
import type { StoreRow, StoreTicks } from './storesOfSpec'

export const ON = 30_136
export const OFF = 30_138

interface Spec {
  cphtid: number
  shid: string
  /** Whether it is for sale at all. */
  isOn: boolean
  /** Those of them that are here. */
  rows(): readonly StoreRow[]
  /** Every store that search and filters let through. */
  meant(): Promise<StoreRow[]>
  reread(): unknown
}

/** Where a spec is for sale: one store, the ticked ones, all. */
export function useStoreShelf(
  { cphtid, shid, isOn, rows, meant, reread }: Spec,
  { ticks, noneTicked, asksElsewhere }: StoreTicks,
) {
  const word = (status: number) => (status === ON ? '上架' : '下架')
  // A state other than ON counts as off, so the toggle then puts the store on.
  const opposite = ({ state }: StoreRow) => (Number(state) === ON ? OFF : ON)
  const shelve = ({ n000069id }: StoreRow, status: number) =>
    reportCalls.post('experienceshopset/shangxiajia', { tydProductId: n000069id, status })
  const toggle = useAction({
    question: (row: StoreRow) => `在${row.dpname ?? ''}${word(opposite(row))}吗？`,
    call: (row: StoreRow) => shelve(row, opposite(row)),
    reread,
  })
  const shelveTicked = useAction({
    checks: [noneTicked],
    question: status => asksElsewhere(word(status)),
    async call(status: number) {
      const rows = ticks.chosen
      // Waits for all calls even if some are refused; replies keep the order of the rows, which is
      // how the failed ones are found below.
      const replies = await Promise.allSettled(rows.map(row => shelve(row, status)))
      const failed = rows.filter((_, place) => replies[place]!.status === 'rejected')
      const reasons = refusalsOf(replies.map(reply => reply.status === 'rejected' && reply.reason))
      if (failed.length) toast(`${failed.length}家店未能${word(status)}${reasons}`, 4000)
      else toast('操作成功')
      return failed
    },
    /** Those that failed stay ticked for the next try. */
    done(failed) {
      ticks.clear()
      for (const row of failed) ticks.tick(row, true)
    },
    reread,
  })
  /** Whether any of them sells it. */
  const isshangjia = ref(isOn)
  watch(
    () => [...rows()],
    found => {
      // An empty list says nothing about the spec, so the last known value stays.
      if (found.length) isshangjia.value = found.some(({ state }) => Number(state) === ON)
    },
  )
  // Filled by the question and sent by the call, so the stores that were counted are the ones that
  // change, even if the filters move meanwhile.
  let stores: StoreRow[] = []
  const setAll = useAction({
    async question(status) {
      stores = await meant()
      if (stores.length) return confirm(`确定在${stores.length}家门店${word(status)}?`)
      toast('没有符合条件的门店')
      return false
    },
    call: (status: number) =>
      storeCalls.post('business/shopshangxiajia', {
        cphtid,
        shid,
        n000069ids: stores.map(({ n000069id }) => n000069id).join(','),
        state: status,
      }),
    done(_, status) {
      isshangjia.value = status === ON
    },
    reread,
  })
  const shelveAll = () => setAll(isshangjia.value ? OFF : ON)
  return { toggle, shelveTicked, shelveAll, isshangjia }
}
