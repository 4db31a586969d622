/*
 * Keeps a list of clerks for each store number, starting with two stores, and adds a person only
 * once both the store and the member are found.
 */
import { type Platform, refuse } from '../platform'
import { offlineStores } from './stores'

export interface Clerk {
  ccno: string
  name: string
  phone: string
}

function makeClerks(platform: Platform) {
  const { ccno, phone } = platform.member('store')
  const byStore = new Map<number, Clerk[]>([
    [
      6001,
      [
        { ccno, name: '小吴', phone },
        { ccno: 'VM100021', name: '阿珍', phone: '13700002101' },
      ],
    ],
    [6002, [{ ccno: 'VM100022', name: '小邓', phone: '13700002102' }]],
  ])
  const clerks = {
    // Ids may come as text, so "6001" finds 6001; a store without an entry gives an empty list,
    // which `worksIn` and `add` rely on.
    of: (storeId: unknown) => byStore.get(Number(storeId)) ?? [],
    worksIn: (storeId: unknown, ccno: string) =>
      clerks.of(storeId).some(clerk => clerk.ccno === ccno),
    add(storeId: unknown, ccno: string) {
      const store = offlineStores.find(one => one.offlineStoreId === Number(storeId))
      const person = platform.members.find(one => one.ccno === ccno)
      if (!store || !person) return refuse('没有这个人员')
      // Only this store's list is checked, so one person can work in several stores.
      if (clerks.worksIn(storeId, ccno)) return refuse('该人员已是这家店的员工')
      const clerk = { ccno, name: person.uname, phone: person.phone }
      // A new array replaces the old one, so a list that `of` returned earlier doesn't grow.
      byStore.set(store.offlineStoreId, [...clerks.of(storeId), clerk])
    },
  }
  return clerks
}

/** Who works in the self-service stores. */
export const storeClerksOf = (platform: Platform) => platform.keep(makeClerks)
