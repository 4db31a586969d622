import { computed, reactive, ref } from 'vue'
import { application } from '@/app/application'
import { baseImgUrl } from '@/common/config'
import { findMember, type MemberProfile } from '@/common/member'
import { memberLink } from '@/common/memberCode'
import { isRefusal, isRepeated, memberService, REPEATED, reportCalls } from '@/common/requests'
import { toldAtStart } from '@/common/startAnswers'
import { getStored, setStored } from '@/common/storage'
import { upload } from '@/common/upload'
import { silently } from '@/components/unasked'
import { useMemberCode } from '@/components/useMemberCode'
import { compress } from '@/platform/pictures'
import { type MemberInfo, session, setInfo } from '@/state/session'

interface Member {
  info: MemberInfo
  profile: MemberProfile | undefined
  /** Counts beside the order shortcuts, by the shortcut's position in the order list. */
  orders: Record<string, number>
}

const nobody: Member = { info: {}, profile: undefined, orders: {} }

const HAS_MEMBERSHIP = 'hasMembership'

/** The signed-in member with code and order figures; whoever is not signed in has none of them. */
export function useMember() {
  const member = reactive<Member>({ ...nobody, info: session.info })
  /** There was a membership the last time: what stands below it keeps its place. */
  const awaited = ref(Boolean(getStored(HAS_MEMBERSHIP)))
  const { code, failed, load: loadCode } = useMemberCode()
  /** Nobody has told yet whose code it would be. */
  const profileFailed = ref(false)

  let isShownAgain = false
  function load() {
    const hears = !isShownAgain
    isShownAgain = true
    return hears ? read(hears) : silently(() => read(hears))
  }
  async function read(hears: boolean) {
    if (!session.token) return Object.assign(member, nobody)
    try {
      await toldAtStart(application.getuserinfo)
      // Somebody else may have signed in meanwhile: nobody shows the code of whoever was here before.
      if (member.info.ccno !== session.info.ccno) Object.assign(member, nobody)
      member.info = session.info
    } catch (problem) {
      // A lost connection says nothing about who the user is.
      if (isRefusal(problem)) {
        Object.assign(member, nobody)
        throw problem
      }
    }
    if (!member.info.ccno) return Object.assign(member, nobody)
    await Promise.all([loadProfile(hears), loadOrders()])
  }

  /** Whoever is signed in need not have a membership of the stores. */
  async function loadProfile(hears = true) {
    const { visit } = session
    const profile = await findMember({ unsaid: REPEATED }).catch(problem => {
      profileFailed.value = !isRefusal(problem) || isRepeated(problem)
      throw problem
    })
    profileFailed.value = false
    if (visit !== session.visit) return
    member.profile = profile?.memberId ? profile : undefined
    setStored(HAS_MEMBERSHIP, Boolean(member.profile))
    awaited.value = false
    await loadCode(member.profile, hears)
  }

  async function loadOrders() {
    const { visit } = session
    const { data } = await reportCalls.get<Member['orders'] | null>(
      '/allOrder/getmineorder',
      {},
      { refused: false, offline: false },
    )
    if (visit === session.visit) member.orders = data ?? {}
  }

  async function changeAvatar(picture: File) {
    const imgurl = baseImgUrl + (await upload(await compress(picture), 'shop', 'icon'))
    await memberService.form('mine/modifymypicture', { imgurl }, { expired: 'refusal' })
    // Who they are was asked when they came back from the camera: so soon it would not be answered again.
    setInfo({ ...session.info, avatarUrl: imgurl })
    member.info = session.info
  }

  const link = computed(
    () => member.profile && code.value && memberLink(member.profile, code.value),
  )
  const codeFailed = computed(() => failed.value || profileFailed.value)
  const reloadCode = () => (member.profile ? loadCode(member.profile) : loadProfile())
  return { member, awaited, code, codeFailed, reloadCode, link, load, changeAvatar }
}
