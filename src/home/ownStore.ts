import { openPage } from '@/common/navigation'
import { reportService } from '@/common/requests'
import { session } from '@/store/session'
import { FRESH } from './industries'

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

/** Whoever has no store on the server keeps the one that this device remembers. */
export async function findOwnStore(): Promise<OwnStore> {
  const { data } = await reportService.get<MyCommunity | null>(
    'offline/community/myCommunity',
    {},
    { success: () => true },
  )
  return data?.membershipStore || data?.selectStore
    ? { ...data, communityName: data.storeName, communityName1: data.communityName }
    : session.dpId
}

export const enterStore = () =>
  openPage('/pages/pinlei/selfServiceStore', { hyid: FRESH, name: '生鲜' })

export const changeStore = ({ communityName, communityName1 }: OwnStore) =>
  openPage('/pages/ditutiyandian/xiaoqutiyandian', { dpId: { communityName, communityName1 } })
