import { pageEvents } from '@/common/events'
import { findMemberStores } from '@/common/ownStore'
import { patiently } from '@/common/patiently'
import {
  type CallSettings,
  isRepeated,
  isUnanswered,
  LOGIN_OR_REPEAT,
  memberService,
  reportService,
  storeService,
} from '@/common/requests'
import { toldAtStart } from '@/common/startAnswers'
import { getStored, keepStored, removeStored, setStored, takeStored } from '@/common/storage'
import { setBadge, tabBar } from '@/common/tabBar'
import { newMoment } from '@/components/useFresh'
import { resetStore } from '@/state'
import { type MemberInfo, session, setInfo, setOwnMerchant } from '@/state/session'

/** Loads of the launch fail on their own: the app starts all the same. */
export const silent: CallSettings = { refused: false, offline: false, expired: 'refusal' }

/**
 * What outlives a sign-out. What only this device knows, and others wait for: orders, payments and refunds whose end
 * nobody has heard of (the key's last word tells them), confirmed restock that dispatch has yet to take, labels left to
 * print, what was counted and who was rung today, and what got no answer and must not be sent twice. And what belongs
 * to the desk where the device stands, whoever works there: its printer, the orders of its till, and the store that it
 * took money for.
 */
export const OF_DEVICE = new RegExp(
  `(Orders|Payments|refunds|Refunds)$|^(${[
    'weipaidan',
    'weidafu',
    'dayinshengyu',
    'counted',
    'rungCustomers',
    'unanswered',
    'wageAdditions',
    'dayinduixiang',
    'shoukuandan',
    'shoukuandian',
  ].join('|')})$`,
)

/**
 * What stays on the device when somebody else signs in: what the login has just brought, the device's own
 * things, adverts, what names its owner, and what is under way.
 */
const STAYS = new RegExp(
  `^(${[
    'cookie',
    'guoqi',
    'huancun',
    'refresh',
    'info',
    'shid',
    'customerFlag',
    'file:.*',
    'StyleId',
    'cartHidden',
    'xuniID',
    'uuid',
    'cid',
    'notifyId',
    'permissNum',
    'tishi2?',
    'declinedVersion',
    'images',
    'jiange',
    'neirongsq',
    'hangye',
    'IMAGE_CACHE_INFO_.*',
  ].join('|')})$|${OF_DEVICE.source}`,
)

/** Which store and panel are open: nothing that anybody has written. */
const CHOICES = /^(dpId|htid|id|component.*|huyuanids)$/

/**
 * Until it is known who is signed in now, nobody reads the name of whoever was before, nor what they have
 * typed, searched or bought; the next member still has to know whose things lie on this device.
 */
export function hideMember() {
  if (session.info.ccno) {
    setStored('formerMember', session.info.ccno)
    setStored('formerThings', takeStored(new RegExp(`${STAYS.source}|${CHOICES.source}|^former`)))
  }
  setInfo()
}

/** They are back. */
function showThings() {
  const things = getStored<Record<string, unknown>>('formerThings') ?? {}
  removeStored('formerThings')
  const isRecord = (value: unknown) => value?.constructor === Object
  for (const [key, value] of Object.entries(things)) {
    const since = getStored<object>(key)
    setStored(key, isRecord(since) && isRecord(value) ? { ...(value as object), ...since } : value)
  }
}

/** The visit in which the service has named the member's merchant. */
let merchantNamedIn: number | undefined

export async function getuserinfo(expired: CallSettings['expired'] = 'refusal') {
  const { visit } = session
  const settings: CallSettings = { unsaid: LOGIN_OR_REPEAT, offline: false, expired }
  const { data } = await memberService
    .post<MemberInfo | null>('member/info', {}, settings)
    .catch(problem => {
      // Who asks twice within a moment is refused, but is still who they were.
      if (isRepeated(problem) && session.info.ccno) return { data: session.info }
      throw problem
    })
  if (visit !== session.visit) return data
  const former = session.info.ccno ?? getStored('formerMember')
  const isOther = Boolean(former && data?.ccno && former !== data.ccno)
  // A guest may be next, with nobody's record.
  if (data?.ccno) removeStored('formerMember')
  else if (former) setStored('formerMember', former)
  if (isOther) {
    keepStored(STAYS)
    if (merchantNamedIn !== visit) removeStored('shid')
    resetStore()
  } else if (data?.ccno) showThings()
  setInfo(data)
  pageEvents.emit('memberKnown', { isOther })
  return data
}

/**
 * For whoever waits for a user who has just signed in. Most logins have asked already; a question that is refused as a
 * repetition, or whose answer is lost, says nothing about who they are, and is asked again.
 */
export const learnWhoIsHere = () => {
  const ask = () => patiently(() => toldAtStart(getuserinfo))
  const since = Date.now()
  return ask().catch(problem => {
    // Whoever has waited out a silence doesn't wait for another one.
    if (!isUnanswered(problem) || Date.now() - since > 10_000) throw problem
    return ask()
  })
}

/** How the floating cart of the shop pages looks, or that it hides. */
export interface CartStyle {
  styleId: number
  styleName: string
  /** 1 for the one that counts. */
  status?: number
}

export const findCartStyles = async (settings = silent) =>
  (await memberService.get<CartStyle[] | null>('member/style/shoppingCart', {}, settings)).data

/** The style of the floating cart that the member chose. */
export async function getXuanfuchuang(styles = findCartStyles()) {
  const { visit } = session
  const data = await styles
  const active = data?.find(({ status }) => Number(status) === 1)
  if (!active || visit !== session.visit) return
  setStored('StyleId', active.styleId)
  // Only its name tells the style without a cart.
  setStored('cartHidden', Boolean(String(active.styleName ?? '').includes('隐藏')))
}

/**
 * Makes the store of the member's own membership the current one on the server, unless they have chosen where to stay
 * by the time it is known.
 */
export async function getYonghuXuanze(stays = () => false) {
  const { visit } = session
  const stores = await findMemberStores(silent)
  // A sign-out doesn't wait for long: by now it would be the store of whoever is next.
  if (!stores?.membershipStore || stays() || visit !== session.visit) return stores
  const { offlineStoreId } = stores.membershipStore
  await reportService.post(
    'offline/switch/offlineStoreSelected',
    { offlineStoreId },
    { ...silent, send: 'query' },
  )
  return { ...stores, selectStore: stores.membershipStore }
}

let lookAgain: ReturnType<typeof setTimeout>

/**
 * 101 for staff and merchants; whoever can't be looked up counts as a customer, unless said otherwise. After a lost
 * answer they are looked up again, each time after a longer `pause`: who has just signed in would miss the services.
 */
export async function getCustomerFlag(unknown = 100, pause = 10_000) {
  const { visit } = session
  clearTimeout(lookAgain)
  let refusal = ''
  const flag = await memberService.post<number>('/member/customerFlag').then(
    reply => Number(reply.data ?? unknown),
    problem => {
      const again = () =>
        visit === session.visit && getCustomerFlag(unknown, Math.min(2 * pause, 300_000))
      // Without a network, or asked twice within a moment, what is known already still holds.
      if (isUnanswered(problem) || isRepeated(problem)) {
        lookAgain = setTimeout(again, pause)
        return session.customerFlag
      }
      refusal = problem.message
      return unknown
    },
  )
  if (visit !== session.visit) return
  setStored('customerFlag', flag)
  tabBar.services = flag === 101
  pageEvents.emit('onceCustome', refusal)
}

/** Marks the tab 活动 while it holds something new to the member. */
export async function chaxunDibuhondianxinxi() {
  const { visit } = session
  const { data } = await storeService.post<{ hongdian?: number | string } | null>(
    'activity/common/querybuttonActivityState',
    {},
    silent,
  )
  if (visit === session.visit) setBadge(1, Number(data?.hongdian) > 0 ? '新' : '')
}

let counts = 0
/** Each message that comes asks, and a chat that lies open once more when it has been seen: the last one knows. */
export async function getNoReadMessage() {
  const { visit } = session
  const count = ++counts
  const { data } = await patiently(() =>
    memberService.post<{ unReadMessageNum?: number }>('/member/unReadMessageNum', {}, silent),
  )
  if (visit === session.visit && count === counts) setBadge(2, data?.unReadMessageNum ?? '')
}

/**
 * Without their merchant a supplier finds no goods, and would save new ones for nobody: after a lost answer they are
 * looked up again, each time after a longer `pause`.
 */
export async function nameMerchant(visit = session.visit, pause = 10_000) {
  if (visit !== session.visit) return
  const { shid } = session
  const path = 'business/SelectGysByRyID'
  try {
    const { data } = await storeService.post<{ gysId: string | number } | null>(
      path,
      { shId: -1 },
      silent,
    )
    if (visit !== session.visit) return
    merchantNamedIn = visit
    setOwnMerchant(data?.gysId ?? '')
    // What has been read without them is asked for again.
    if (session.shid !== shid) newMoment()
  } catch (problem) {
    if (isUnanswered(problem) && merchantNamedIn !== visit)
      setTimeout(nameMerchant, pause, visit, Math.min(2 * pause, 300_000))
    throw problem
  }
}

/** Looks up the merchant of whoever has signed in; carts read their store again in any case. */
export const huoqugongyingshang = () =>
  nameMerchant().finally(() => {
    pageEvents.emit('qu-geng-xing', {})
    pageEvents.emit('shuxing', {})
  })
