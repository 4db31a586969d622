import { pageEvents } from '@/common/events'
import {
  type CallSettings,
  LOGIN_OR_REPEAT,
  memberService,
  reportService,
  storeService,
} from '@/common/requests'
import { setStored } from '@/common/storage'
import { setBadge, tabBar } from '@/common/tabBar'
import { type MemberInfo, session } from '@/state/session'

/** Loads of the launch fail on their own: the app starts all the same. */
export const silent: CallSettings = { refused: false, offline: false, expired: 'refusal' }

export async function getuserinfo(expired: CallSettings['expired'] = 'refusal') {
  const { data } = await memberService.post<MemberInfo>(
    'member/info',
    {},
    {
      unsaid: LOGIN_OR_REPEAT,
      offline: false,
      expired,
    },
  )
  setStored('info', data)
  return data
}

/** The style of the floating cart that the member chose. */
export async function getXuanfuchuang() {
  const { data } = await memberService.get<
    { styleId: number; styleName?: string; status: number }[] | null
  >('member/style/shoppingCart', {}, silent)
  const active = data?.find(({ status }) => Number(status) === 1)
  if (!active) return
  setStored('StyleId', active.styleId)
  // Only its name tells the style without a cart.
  setStored('cartHidden', Boolean(active.styleName?.includes('隐藏')))
}

/** Makes the store of the member's own membership the current one on the server. */
export async function getYonghuXuanze() {
  const { data } = await reportService.get<{
    membershipStore: { offlineStoreId: number } | ''
  } | null>('offline/switch/offlineStore1', {}, silent)
  if (!data?.membershipStore) return
  const { offlineStoreId } = data.membershipStore
  await reportService.post(
    'offline/switch/offlineStoreSelected',
    { offlineStoreId },
    { ...silent, send: 'query' },
  )
}

/** 101 for staff and merchants; whoever can't be looked up counts as a customer. */
export async function getCustomerFlag() {
  const flag = await memberService.post<number>('/member/customerFlag', {}, silent).then(
    reply => Number(reply.data),
    // Without a network, what is known already still holds.
    ({ kind }) => (kind === 'offline' ? session.customerFlag : 100),
  )
  setStored('customerFlag', flag)
  tabBar.services = flag === 101
  pageEvents.emit('onceCustome')
}

export async function getNoReadMessage() {
  const { data } = await memberService.post<{ unReadMessageNum?: number }>(
    '/member/unReadMessageNum',
    {},
    silent,
  )
  setBadge(2, data?.unReadMessageNum ?? '')
}

/** Looks up the merchant of whoever has signed in; carts read their store again in any case. */
export async function huoqugongyingshang() {
  try {
    const { data } = await storeService.post<{ gysId: string | number }>(
      'business/SelectGysByRyID',
      { shId: -1 },
      silent,
    )
    setStored('shid', data.gysId)
  } finally {
    pageEvents.emit('qu-geng-xing', {})
    pageEvents.emit('shuxing', {})
  }
}
