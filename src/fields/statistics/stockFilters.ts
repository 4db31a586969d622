/*
 * Builds the filters of a stock report: store, merchant, measure and two levels of category. The
 * sub-categories are loaded for the categories ticked above them, so a change there reloads their
 * list, and each new list prunes what was ticked from the old one. Both watchers are synchronous,
 * so neither step waits for a later flush.
 */
import { watch } from 'vue'
import { reportService } from '@/common/requests'
import { type Entry, merchants, oneOf, ticked } from '@/components/reports/reportFilters'

/** "100" asks for yuan, 101 for quantities. */
export const MONEY = '100'
export const measure = () =>
  oneOf('选择单位', [
    [MONEY, '金额'],
    [101, '数量'],
  ])

/** What narrows the stock of the stores down; `store` is ticked alone when it is given. */
export function stockFilters(store?: string) {
  const dmid = ticked({
    id: 'communityId',
    title: '选择自助店',
    text: 'communityName',
    hint: '输入自助店名称搜索',
    list: async keyword => {
      const path = 'experienceStoreList/getExperienceStoreList'
      return (await reportService.post<Entry[]>(path, { keyword })).data ?? []
    },
    first: store ? [store] : undefined,
  })
  const dlid = ticked({
    id: 'id',
    title: '选择大类',
    text: 'name',
    none: '全部大类',
    first: [],
    list: async () => (await reportService.post<Entry[]>('/offline/getShengxianDL')).data ?? [],
  })
  const xlid = ticked({
    id: 'dlid',
    title: '选择小类',
    text: 'dlname',
    none: '全部小类',
    empty: '请先选择大类',
    first: [],
    // Without a category no request goes out, and the empty list then clears the ticked
    // sub-categories too.
    list: async () =>
      dlid.value.length
        ? ((await reportService.post<Entry[]>('/offline/getduogexl', { dlid: dlid.value })).data ??
          [])
        : [],
  })
  // Compared as text, such as "11,12", so a new array with the same ids does not reload.
  watch(
    () => String(dlid.value),
    () => xlid.start.reload(),
    { flush: 'sync' },
  )
  // What is ticked stays, as long as its category does.
  watch(
    () => xlid.start.value,
    entries => {
      // Matched by key, because a reload brings new objects for the same entries.
      const ids = entries.map(xlid.keyOf)
      xlid.chosen = xlid.chosen.filter(one => ids.includes(xlid.keyOf(one)))
    },
    { flush: 'sync' },
  )
  return { dmid, shid: merchants(), lx: measure(), dlid, xlid }
}
