import { type Platform, refuse } from '../../platform'
import type { AccountName, Member } from '../../records/accounts'
import { storeClerksOf } from '../../records/storeClerks'
import { offlineStores } from '../../records/stores'

/** Whose work or membership ties them to a store: it is current until they choose another. */
const ties: Partial<Record<AccountName, number>> = {
  restaurant: 6001,
  member: 6001,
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
  const storesOf = ({ account, memberId, ccno }: Member) =>
    offlineStores
      .filter(
        ({ offlineStoreId }) => memberId && (ties[account] || clerks.worksIn(offlineStoreId, ccno)),
      )
      .map(store => ({
        ...store,
        selected: store.offlineStoreId === (chosen.get(memberId) ?? ties[account]) ? 100 : 101,
      }))
  const isCustomer = (account: AccountName) => ['restaurant', 'member'].includes(account)
  /** Customers may have chosen a store to which nothing ties them. */
  const current = ({ account, memberId }: Member) => {
    const id = memberId && (chosen.get(memberId) ?? ties[account])
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === id)
    return store && { ...store, selected: 100 }
  }
  const own = (member: Member) =>
    isCustomer(member.account)
      ? storesOf(member).find(({ offlineStoreId }) => offlineStoreId === ties[member.account])
      : undefined

  platform.on('offline/switch/offlineStoreList', ({ data, member }) =>
    storesOf(member).filter(({ serialNum, offlineStoreName }) =>
      `${serialNum}--${offlineStoreName}`.includes(data.keyword ?? ''),
    ),
  )
  platform.on('offline/switch/offlineStoreSelected', ({ data, member }) => {
    const store = storesOf(member).find(
      ({ offlineStoreId }) => offlineStoreId === Number(data.offlineStoreId),
    )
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
