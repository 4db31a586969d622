import { computed, ref, shallowRef } from 'vue'
import { connectnotice } from '@/app/sockets'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { eventBus, pageEvents } from '@/common/events'
import { confirm, either, toast } from '@/common/feedback'
import {
  bindReferrer,
  findMember,
  INVITED_BY,
  type MemberCode,
  type MemberProfile,
} from '@/common/member'
import { memberLink, saidIn } from '@/common/memberCode'
import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { isRefusal, isRepeated, REPEATED, reportCalls } from '@/common/requests'
import { getStored, removeStored } from '@/common/storage'
import { toldApart } from '@/common/toldApart'
import { silently } from '@/components/unasked'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { useMemberCode } from '@/components/useMemberCode'
import { useScreen } from '@/components/useScreen'
import { scanCode } from '@/platform/scan'
import { session } from '@/state/session'

type Id = string | number

/** Where a membership is at home. */
interface Community {
  communityId?: Id
  communityName?: string
  storeId?: Id
  storeName?: string
}

interface Merchant {
  shid: Id
  shName: string
}

/** The code or the member link of whoever invites. */
const invitationIn = (text: string) => saidIn(text, 'id') || (text.includes('/') ? '' : text.trim())

/** The user's membership with its code, its community and whoever has recruited them. */
export function useMembership({ pane }: { pane?: boolean }) {
  const { code: issued, failed: codeFailed, load: loadCode } = useMemberCode()
  /** Whom the code leads to, where the member has just chosen it. */
  const merchant = shallowRef<Pick<MemberCode, 'merchantId' | 'merchantName'>>()
  const code = computed(() => issued.value && { ...issued.value, ...merchant.value })
  const community = ref<Community>({})
  let asked = 0
  let isLost = false
  const loadCommunity = async (mask = '') => {
    const own = ++asked
    isLost = false
    const path = '/offline/community/myCommunity'
    const { data } = await patiently(() =>
      reportCalls.get<Community | null>(path, {}, { unsaid: REPEATED, mask }),
    ).catch(problem => {
      if (own !== asked) throw problem
      isLost = true
      if (isRefusal(problem) && !isRepeated(problem)) community.value = {}
      throw problem
    })
    // The store before may come after the one that was just chosen.
    if (own === asked) community.value = data ?? {}
  }

  let phoneAsked = false
  /** Answers whether the user has gone to bind one. */
  async function suggestPhone({ memberId, telePhone }: MemberProfile) {
    if (phoneAsked || telePhone || session.info.phone || !session.info.ccno) return
    phoneAsked = true
    const advice = '您当前还没有绑定手机号,建议绑定手机号便于后期提供更好的服务和反馈'
    if (!(await confirm(advice, { confirm: '去绑定', cancel: '暂不绑定' }))) return
    openPage('/pages/login/bangdingshouji', { hyid: memberId, flag: 1 })
    return true
  }

  const isBound = ({ fjvipCode, fjname }: MemberProfile) => Boolean(fjvipCode && fjname)
  const isOwn = (text: string, { memberId }: MemberProfile) =>
    [String(memberId), session.info.ccno].includes(text)

  async function bind(member: MemberProfile, text: string) {
    try {
      await bindReferrer(member.dpVipId, text)
      toast('绑定成功')
    } finally {
      // Without an answer it may be done all the same, and the next card names the referrer.
      profile.reload()
    }
  }
  let offered = false
  /** Whoever came by a member's link is asked once; mostly they are no members yet. */
  async function offerReferrer(member: MemberProfile) {
    const invitedBy = String(getStored(INVITED_BY) ?? '')
    const isOpen = invitedBy && session.info.ccno && !isBound(member) && !isOwn(invitedBy, member)
    if (!isOpen || offered) return
    offered = true
    // Who has invited stays known until this is answered, by the user and by the service.
    const question = `是否绑定邀请您的会员 ${invitedBy} 为推广人？\n绑定后不能自己更换。`
    const agrees = await either(question)
    if (agrees) await bind(member, invitedBy)
    else if (agrees === false) removeStored(INVITED_BY)
  }

  const profile = useLoad(async (_, isAsked) => {
    const member = await findMember({ unsaid: REPEATED })
    if (member) follow(member, isAsked)
    return member
  }, undefined)
  async function follow(member: MemberProfile, isAsked: boolean) {
    // It may have been changed on another phone since, or somebody else has signed in.
    merchant.value = undefined
    loadCode(member, isAsked)
    if (member.memberId) connectnotice(String(member.memberId))
    if (isAsked) followCommunity(member)
    else silently(() => followCommunity(member))
    if (!(await suggestPhone(member))) await offerReferrer(member)
  }
  let chosenCommunity = false
  function followCommunity(member: MemberProfile) {
    // One that was chosen for the next card stays, or is asked for again where its answer was lost.
    if (chosenCommunity) return isLost && loadCommunity()
    if (member.communityId)
      community.value = {
        communityId: member.communityId,
        communityName: member.communityName,
        storeId: member.openAccountStoreId,
        storeName: member.openAccountStoreName,
      }
    else return loadCommunity()
  }

  const scanReferrer = useAction({
    mask: '',
    message: false,
    checks: [() => isBound(profile.value!) && '已绑定推广人'],
    async call() {
      if (!ensureSignedIn()) return
      const read = await scanCode()
      if (!read) return
      const text = invitationIn(read)
      if (!text) return toast('没有识别到推广人')
      if (isOwn(text, profile.value!)) return toast('这是您自己的会员码')
      // Two codes may lie side by side at the counter.
      if (await confirm(`绑定会员 ${text} 为推广人吗？\n绑定后不能自己更换。`))
        await bind(profile.value!, text)
    },
  })

  const findMerchants = async () => {
    const { dpVipId } = profile.value!
    const { data } = await reportCalls.form<Merchant[] | null>('/promotion/GetMerchant', {
      vipId: dpVipId,
    })
    // The code itself names them without the number.
    const found = (data ?? []).map(one => ({ ...one, title: one.shName }))
    return toldApart(found, 'title', 'shid')
  }
  /** The code leads to this merchant from now on. */
  const chooseMerchant = useAction({
    message: false,
    call: ({ shid }: Merchant) =>
      reportCalls.form('/promotion/GetMerchantZhong', { shid }).catch(problem => {
        // Without an answer the next code tells whom it leads to.
        if (!isRefusal(problem)) merchant.value = undefined
        throw problem
      }),
    done(_, { shid, shName }) {
      merchant.value = { merchantId: shid, merchantName: shName }
      // Theirs comes with the next code.
      issued.value &&= { ...issued.value, zhekou: '' }
    },
    reread: () => loadCode(profile.value!),
  })

  const { listen, onReturn } = useScreen()
  listen(eventBus, 'zhuangtai', profile.reload)
  // Whoever has been away to bind a phone number.
  onReturn(() => profile.value && offerReferrer(profile.value))
  // Whoever has just chosen one may go on at once.
  listen(pageEvents, 'go-to-id', () => {
    chosenCommunity = true
    // The former one must not be paid for.
    community.value = {}
    return loadCommunity('请稍后...')
  })
  for (const event of ['getvipmessage', 'getvipinfo', 'membernotice'])
    listen(pageEvents, event, profile.follow)
  // Whoever opens the app here is known a moment later: name, phone and referrer wait for that.
  let isKnown = Boolean(session.info.ccno)
  listen(pageEvents, 'memberKnown', () => {
    if (isKnown || !session.info.ccno) return
    isKnown = true
    profile.reload()
  })

  return {
    profile,
    code,
    codeFailed,
    reloadCode: () => loadCode(profile.value!),
    community,
    scanReferrer,
    findMerchants,
    chooseMerchant,
    isMember: computed(() => Boolean(profile.value?.memberId)),
    link: computed(() =>
      profile.value?.memberId && code.value ? memberLink(profile.value, code.value, pane) : '',
    ),
  }
}
export type UserMembership = ReturnType<typeof useMembership>
