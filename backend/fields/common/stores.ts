/*
 * Works out which self-service stores a person may use and which one is current. A tie, from
 * membership for customers or from the ties table for staff, gives the default, and a choice kept
 * in platform.chosenStores overrides it. Switching writes that choice, and the other routes read
 * it back on their next call.
 */
import { type Platform, refuse } from '../../platform'
import type { AccountName, Member } from '../../records/accounts'
import { membershipsOf } from '../../records/memberships'
import { storeClerksOf } from '../../records/storeClerks'
import { offlineStores } from '../../records/stores'

/** Whose work ties them to a store: it is current until they choose another. */
const ties: Partial<Record<AccountName, number>> = {
  supplier: 6001,
  store: 6001,
  warehouse: 6001,
  service: 6001,
  manager: 6001,
}

/** The self-service stores of a person, and which of them is current. */
export default function stores(platform: Platform) {
  const chosen = platform.chosenStores
  const clerks = storeClerksOf(platform)
  const isCustomer = (account: AccountName) => ['restaurant', 'member'].includes(account)
  /** Customers are tied by their membership. */
  const tieOf = (member: Member) =>
    isCustomer(member.account) ? membershipsOf(platform).of(member)?.storeId : ties[member.account]
  // A tie opens the whole list of stores, not just the tied one; without a tie only stores where
  // the person works as clerk remain. No memberId means an empty list. Selected is 100 for the
  // current store and 101 for others.
  const storesOf = (member: Member) =>
    offlineStores
      .filter(
        ({ offlineStoreId }) =>
          member.memberId && (tieOf(member) || clerks.worksIn(offlineStoreId, member.ccno)),
      )
      .map(store => ({
        ...store,
        selected:
          store.offlineStoreId === (chosen.get(member.memberId) ?? tieOf(member)) ? 100 : 101,
      }))
  /** Customers may have chosen a store to which nothing ties them. */
  const current = (member: Member) => {
    // The lookup goes through offlineStores and not storesOf, so a chosen store shows even when
    // storesOf would leave it out.
    const id = member.memberId && (chosen.get(member.memberId) ?? tieOf(member))
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === id)
    return store && { ...store, selected: 100 }
  }
  // Staff get undefined here, which the routes turn into an empty membershipStore.
  const own = (member: Member) =>
    isCustomer(member.account)
      ? storesOf(member).find(({ offlineStoreId }) => offlineStoreId === tieOf(member))
      : undefined

  // Number and name are joined before the search, so a keyword may match either.
  platform.on('offline/switch/offlineStoreList', ({ data, member }) =>
    storesOf(member).filter(({ serialNum, offlineStoreName }) =>
      `${serialNum}--${offlineStoreName}`.includes(data.keyword ?? ''),
    ),
  )
  platform.on('offline/switch/offlineStoreSelected', ({ data, member }) => {
    const store = storesOf(member).find(
      ({ offlineStoreId }) => offlineStoreId === Number(data.offlineStoreId),
    )
    // Only a store from the person's own list may be stored as the choice.
    if (!store) return refuse('您没有这家门店的权限')
    chosen.set(member.memberId, store.offlineStoreId)
    return `已切换到${store.offlineStoreName}`
  })
  platform.on('offline/switch/offlineStore1', ({ member }) => ({
    membershipStore: own(member) ?? '',
    selectStore: current(member) ?? '',
  }))
  platform.on('offline/community/myCommunity', ({ member }) => {
    const store = current(member)
    return {
      membershipStore: own(member) ?? '',
      selectStore: store ?? '',
      storeId: store?.offlineStoreId ?? '',
      storeName: store?.offlineStoreName ?? '',
      communityId: store?.communityId ?? '',
      communityName: store?.communityName ?? '',
      areaName: store?.address ?? '',
      longitude: store?.longitude ?? '',
      latitude: store?.latitude ?? '',
    }
  })
}
