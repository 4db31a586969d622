import { either, toast } from '@/common/feedback'
import { openShop } from '@/common/industries'
import { bindReferrer, findMember, findMemberCode, INVITED_BY } from '@/common/member'
import { openPage, topPage } from '@/common/navigation'
import { enterStore } from '@/common/ownStore'
import { patiently } from '@/common/patiently'
import { LOGIN_OR_REPEAT, reportService, saysRepeated, storeService } from '@/common/requests'
import { removeStored, setStored } from '@/common/storage'
import { session } from '@/state/session'

/** What the link in a member code says; all of it as text. */
export interface MemberLink {
  /** The member whose code it is. */
  id?: string
  /** Their merchant: none, or -1, for members without one. */
  shid?: string
  /** 2: the code leads to the merchant's goods, otherwise to the till. */
  showdetail?: string
  hyid?: string
}

const manners = { expired: 'refusal', unsaid: LOGIN_OR_REPEAT } as const
const reports = reportService.with(manners)
const stores = storeService.with(manners)

const REPEATS = 60
const PAUSE = 500

const MERCHANT = 100
const STORE = 101

/** An invitation, not a code for the till: the member centre asks for the referrer. */
export function rememberInvitation({ id, showdetail }: MemberLink) {
  if (id && !showdetail) setStored(INVITED_BY, id)
}

let links = 0

/** Asks until the service has settled it, as long as the user waits on this page for this link. */
async function merchantKind(shid: string) {
  const link = ++links
  const page = topPage.value
  for (let repeat = 0; repeat <= REPEATS; repeat++) {
    const { code, data } = await reports.get<number>(
      'experienceshovip/CodeIsStore',
      { shid },
      { success: () => true, mask: repeat ? '' : '加载中' },
    )
    if (link !== links || topPage.value !== page) return undefined
    const kind = Number(code) === 200 ? Number(data) : 0
    if ([MERCHANT, STORE].includes(kind)) return kind
    await new Promise(resolve => setTimeout(resolve, PAUSE))
  }
  toast('扫码失败')
  return undefined
}

/** For links that name the member only; empty for whoever is none. */
async function merchantOf(memberId: string) {
  const { data: members } = await patiently(() =>
    stores.post<{ n15137id: string | number }[] | null>(
      'cashdesk/findMember',
      { n000079id: '', state: '', vipCode: memberId },
      { mask: '加载中' },
    ),
  )
  const dpVipId = members?.[0]?.n15137id
  if (!dpVipId) return ''
  const code = await patiently(() => findMemberCode({ dpVipId, memberId }, { needsData: true }))
  return String(code.merchantId)
}

/** Leads the user on from a member's code: to the merchant, their till or the self-service store. */
export async function followMemberLink({ id, showdetail, hyid = '', ...link }: MemberLink) {
  const shid = link.shid || (id ? await merchantOf(id) : '')
  const pay = () => openPage('/pages/selfshouyin/selfshouyin', { shid })
  const kind = await merchantKind(shid)
  if (kind === STORE) return (await tillOrderAt(shid)) ? pay() : enterStore()
  if (kind !== MERCHANT) return
  if (shid && shid !== '-1') return showdetail === '2' ? openShop({ shid, hyid }) : pay()
  if (id) await offerReferrer(id, shid)
}

/** Whether a cashier there has rung up an order for the user. */
async function tillOrderAt(shid: string) {
  const { code, data } = await patiently(() =>
    stores.post<{ shid: string | number } | null>(
      'cashdesk/vipwaitorder',
      {},
      { success: reply => !saysRepeated(reply) },
    ),
  )
  return Number(code) === 200 && String(data?.shid) === shid
}

/** A member without a merchant shows their code to recruit others. */
async function offerReferrer(id: string, merchantId: string) {
  // Mostly somebody who is no member yet.
  if (!session.info.ccno) return toast('请先登录')
  const { memberId, dpVipId, fjvipCode, fjname } = await findMember({ needsData: true })
  if (String(memberId) === id) return toast('这是您自己的会员码')
  if (fjvipCode && fjname) return toast(`您已有推广人：${fjname}`)
  const agrees = await either(`是否绑定该会员为您的推广人？\n会员号 ${id}\n绑定后不能自己更换。`)
  // Whoever only goes back is asked again in the member centre.
  if (agrees === false) removeStored(INVITED_BY)
  if (!agrees) return
  await bindReferrer(dpVipId, id, merchantId)
  toast('绑定成功')
}
