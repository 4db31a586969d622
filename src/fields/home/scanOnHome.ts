/*
 * Sorts a scanned code by its form and leads the user on to the matching page. Text without a
 * question mark or a scheme is taken for goods and goes to buy, which needs a login and, for
 * weighed goods, a chosen store. Links are tried one after another and the first match wins; what
 * matches nothing ends in a toast.
 */
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { masked, toast } from '@/common/feedback'
import { goodsCode } from '@/common/goodsCode'
import { findMemberPrices } from '@/common/member'
import { openPage } from '@/common/navigation'
import { storeToBuyAt } from '@/common/ownStore'
import { scanCode } from '@/platform/scan'
import { followMemberLink, rememberInvitation } from './followMemberLink'
import {
  isCollectionCode,
  isInvitation,
  isMemberCode,
  JOIN_COMPANY,
  linkQuery,
} from './scannedCode'

/** The scan button of the home page: codes of members, merchants and promoters, invitations, and goods. */
export async function scanOnHome() {
  const code = await scanCode()
  if (!code) return
  // What others print to be paid by is no goods.
  if (!/\?|:\/\//.test(code)) return masked('加载中', () => buy(code))
  const query = linkQuery(code)
  if (isInvitation(code)) openPage(JOIN_COMPANY, query)
  else if (isMemberCode(code) && (query.id || query.shid)) {
    rememberInvitation(query)
    followMemberLink(query)
  } else if (isCollectionCode(code) && query.shid) followMemberLink({ shid: query.shid })
  else if (isMemberCode(code) && query.nameid) {
    // Links with an id or shid were taken by the branch for members above, so only those without
    // either get here. The code is lost at the login, which is why the user must scan again.
    if (!ensureSignedIn()) return toast('登录后请再扫一次')
    ;(await import('./arrival')).arrive(query)
  } else toast('扫码失败')
}

async function buy(code: string) {
  if (!ensureSignedIn()) return toast('请登录后使用')
  const [store, isMember] = await Promise.all([storeToBuyAt(), findMemberPrices()])
  const message = goodsCode(code)
  // Other goods name their store themselves.
  if (message.isweight && !store.communityId) {
    toast('请先选择自助店')
    return openPage('/pages/ditutiyandian/ditutiyandian')
  }
  openPage('/pages/scanBarCode/index', { store, isVip: isMember ? 1 : 0, message })
}
