/*
 * Signs the page's member data together: `load` asks for the profile first, and only a profile
 * with a `memberId` sets off the calls for user info, member code and order figures. Those three
 * run side by side and aren't awaited, so `load` ends before they have answered.
 */
import { computed, ref } from 'vue'
import { application } from '@/app/application'
import { baseImgUrl } from '@/common/config'
import { type CallSettings, memberService, REPEATED, reportService } from '@/common/requests'
import { upload } from '@/common/upload'
import { compress } from '@/platform/pictures'
import { session } from '@/store/session'
import { type MemberCode, type MemberProfile, memberLink } from './memberCode'

/** Counts beside the order shortcuts, by the shortcut's position in the order list. */
type OrderFigures = Record<string, number>

/** The signed-in member with code and order figures; whoever is not signed in has none of them. */
export function useMember() {
  const info = ref(session.info)
  const profile = ref<MemberProfile>()
  const code = ref<MemberCode>()
  const orders = ref<OrderFigures>({})

  async function loadInfo() {
    info.value = await application.getuserinfo()
  }

  async function load() {
    const settings: CallSettings = { expired: 'refusal', unsaid: ['重复操作'] }
    // Without a token no call is made; a failed call counts as `null`. Both clear the profile
    // below.
    const reply = session.token
      ? await reportService
          .post<MemberProfile>('/experienceshovip/memberinfo', {}, settings)
          .catch(() => null)
      : null
    profile.value = reply?.data.memberId ? reply.data : undefined
    if (!profile.value) return
    loadInfo()
    loadCode(profile.value)
    loadOrders()
  }

  async function loadCode({ dpVipId, memberId }: MemberProfile) {
    const reply = await reportService.post<MemberCode>(
      '/experienceshovip/createVipCode',
      { dpVipId, memberId },
      { expired: 'refusal', unsaid: REPEATED },
    )
    code.value = reply.data
  }

  async function loadOrders() {
    const reply = await reportService.get<OrderFigures>(
      '/allOrder/getmineorder',
      {},
      { refused: false, offline: false, expired: 'refusal' },
    )
    // Empty data becomes an empty record, so lookups by position never meet `null`.
    orders.value = reply.data ?? {}
  }

  async function changeAvatar(picture: File) {
    // `upload` answers a name; the service is given the full address, with `baseImgUrl` before it.
    const name = await upload(await compress(picture), 'shop', 'icon')
    await memberService.form(
      'mine/modifymypicture',
      { imgurl: baseImgUrl + name },
      { expired: 'refusal' },
    )
    // Read again only after the service has taken the picture, so `info` follows what is stored.
    await loadInfo()
  }

  // Falsy until both profile and code are there; follows either when it changes.
  const link = computed(() => profile.value && code.value && memberLink(profile.value, code.value))
  return { info, profile, code, orders, link, load, changeAvatar }
}
