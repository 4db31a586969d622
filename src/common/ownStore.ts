import { FRESH } from '@/common/industries'
import { openPage } from '@/common/navigation'
import type { OfflineStore } from '@/common/offlineStores'
import { patiently } from '@/common/patiently'
import { type CallSettings, reportService, saysRepeated } from '@/common/requests'
import { toldAtStart } from '@/common/startAnswers'
import { type StoreChoice, session } from '@/state/session'

/** The self-service store that the member has chosen or belongs to. */
export interface OwnStore {
  communityName?: string
  /** The community that the store stands in. */
  communityName1?: string
  areaName?: string
  latitude?: string | number
  longitude?: string | number
}

interface MyCommunity extends OwnStore {
  membershipStore: unknown
  selectStore: unknown
  storeName: string
}

/** Whoever is refused has no store, unless they have only just asked. */
const answers: CallSettings = { success: reply => !saysRepeated(reply), unsaid: ['重复'] }

/** Whoever has no store on the server keeps the one that this device remembers. */
export async function findOwnStore(): Promise<OwnStore> {
  const { data } = await patiently(() =>
    reportService.get<MyCommunity | null>('offline/community/myCommunity', {}, answers),
  )
  return data?.membershipStore || data?.selectStore
    ? { ...data, communityName: data.storeName, communityName1: data.communityName }
    : session.dpId
}

export const enterStore = () =>
  openPage('/pages/pinlei/selfServiceStore', { hyid: FRESH, name: '生鲜' })

export const changeStore = ({ communityName, communityName1 }: OwnStore) =>
  openPage('/pages/ditutiyandian/xiaoqutiyandian', { dpId: { communityName, communityName1 } })

interface MemberStore extends OfflineStore {
  address: string
  selected: number
  islianheshangjia: number
}

export async function findMemberStores(settings = answers) {
  const { data } = await patiently(() =>
    reportService.get<{
      membershipStore: MemberStore | ''
      selectStore: MemberStore | ''
    } | null>('offline/switch/offlineStore1', {}, settings),
  )
  return data
}

/** The store that the member has chosen, else the one they belong to. */
export async function storeToBuyAt(): Promise<StoreChoice> {
  const data = await toldAtStart(findMemberStores)
  const store = data?.selectStore || data?.membershipStore
  if (!store) return session.dpId
  return {
    communityAddress: store.address,
    latitude: store.latitude,
    longitude: store.longitude,
    communityId: store.offlineStoreId,
    communityName: store.offlineStoreName,
    selected: store.selected,
    serialNum: store.serialNum,
    isdazhe: store.islianheshangjia,
    shopid: store.shopid,
  }
}
