import { masked, toast } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import { reportService } from '@/common/requests'
import { scanCode } from '@/platform/scan'
import { type StoreChoice, session } from '@/store/session'
import { findMember, followMemberLink } from './memberLink'
import { goodsCode, isInvitation, JOIN_COMPANY, linkQuery } from './scannedCode'

/** The scan button of the home page: members' codes, invitations into a company, and goods. */
export async function scanOnHome() {
  const code = await scanCode()
  if (!code) return
  if (!code.includes('?')) return masked('加载中', () => buy(code))
  const query = linkQuery(code)
  if (!(query.companyId || query.organizeId) || !query.name) return followMemberLink(query)
  if (isInvitation(code)) openPage(JOIN_COMPANY, query)
  else toast('扫码失败')
}

async function buy(code: string) {
  const [store, { data: member }] = await Promise.all([storeToBuyAt(), findMember()])
  const isVip = Number(member.memberFlag) === 100 ? 1 : 0
  openPage('/pages/scanBarCode/index', { store, isVip, message: goodsCode(code) })
}

interface OwnStore {
  offlineStoreId: string | number
  offlineStoreName: string
  address: string
  latitude: string | number
  longitude: string | number
  selected: number
  serialNum: string
  islianheshangjia: number
  shopid: string | number
}

/** The store that the member has chosen, else the one they belong to. */
async function storeToBuyAt(): Promise<StoreChoice> {
  const { data } = await reportService.get<{
    membershipStore: OwnStore | ''
    selectStore: OwnStore | ''
  } | null>('offline/switch/offlineStore1', {}, { success: () => true })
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
