/*
 * Scans a code and opens the page that fits it. A code with a query is treated as a link and leads
 * to an invitation, a member or a failure message; one without is taken for goods, for which store
 * and membership are fetched first.
 */
import { masked, toast } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import type { OfflineStore } from '@/common/offlineStores'
import { reportService } from '@/common/requests'
import { scanCode } from '@/platform/scan'
import { type StoreChoice, session } from '@/store/session'
import { followMemberLink } from './followMemberLink'
import { findMember } from './member'
import { goodsCode, isInvitation, isMemberCode, JOIN_COMPANY, linkQuery } from './scannedCode'

/** The scan button of the home page: members' codes, invitations into a company, and goods. */
export async function scanOnHome() {
  const code = await scanCode()
  if (!code) return
  // Without a question mark there is no query to read, so the link checks below are skipped.
  if (!code.includes('?')) return masked('加载中', () => buy(code))
  const query = linkQuery(code)
  if (isInvitation(code)) openPage(JOIN_COMPANY, query)
  else if (isMemberCode(code) && (query.id || query.shid)) followMemberLink(query)
  else toast('扫码失败')
}

async function buy(code: string) {
  // Neither request needs the other, so they run together; a failed store request still stops the
  // purchase.
  const [store, member] = await Promise.all([
    storeToBuyAt(),
    // Whoever is no member buys as well.
    findMember({ refused: false, offline: false }).catch(() => undefined),
  ])
  // The flag may be the string "100"; without a member `Number(undefined)` is NaN, which gives 0.
  const isVip = Number(member?.memberFlag) === 100 ? 1 : 0
  openPage('/pages/scanBarCode/index', { store, isVip, message: goodsCode(code) })
}

interface MemberStore extends OfflineStore {
  address: string
  selected: number
  islianheshangjia: number
}

/** The store that the member has chosen, else the one they belong to. */
async function storeToBuyAt(): Promise<StoreChoice> {
  const { data } = await reportService.get<{
    membershipStore: MemberStore | ''
    selectStore: MemberStore | ''
  } | null>('offline/switch/offlineStore1', {}, { success: () => true })
  // A store that isn't there may come as an empty string, which `||` passes over just like null.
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
