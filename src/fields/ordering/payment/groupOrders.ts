import { confirm, either, toast } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { patiently } from '@/common/patiently'
import { type CallSettings, isRefusal, isRepeated, storeService, tell } from '@/common/requests'
import { isSpecial, readOrder } from '../orderDetail'
import { findOrder, isClosed, isUndone, isUnpaid } from '../orderEntries'
import { orderUnderWay } from '../ordersUnderWay'

/** A group buy that has no group yet: it joins one, or opens its own, once it is paid. */
export interface GroupOrder {
  cphtid: string | number
  gysid: string | number
  /** The group of an invitation. */
  tuanhao?: string | number
  /** All that its order still lacks is the group. */
  paid?: boolean
}

export interface GroupRecord {
  tuanhao?: string | number
  /** The order that is in it. */
  ddid?: string | number
}

export const groupOrders = keptRecords<GroupOrder>('groupOrders')
/** The groups in which somebody buys, by spec: a group still needs friends when its page is long closed. */
export const ownGroups = keptRecords<GroupRecord>('ownGroups')

/** Answers the group of an order that has been paid; undefined for any other order. */
async function openOrJoin(ddid: string | number, settings: CallSettings = {}) {
  const order = groupOrders.of(ddid)
  if (!order) return undefined
  const { cphtid, gysid, tuanhao } = order
  const { data } = tuanhao
    ? await storeService.post<GroupRecord | null>(
        '/GroupActivity/joinGroup',
        { cphtid, ddid, tuanhao },
        { ...settings, send: 'query' },
      )
    : await storeService.post<GroupRecord | null>(
        `/GroupActivity/openGroup?${new URLSearchParams({ cphtid: String(cphtid), ddid: String(ddid) })}`,
        { gysid },
        settings,
      )
  groupOrders.forget(ddid)
  const group = { tuanhao: tuanhao ?? data?.tuanhao, ddid }
  ownGroups.keep(cphtid, group)
  return group
}

/** Orders whose buyer was told in this run of the app that they have no group yet. */
const putOff = new Set<string>()

/** The group of an order that was just paid. Where that of the invitation has ended, the buyer may open one. */
export async function findGroupOf(ddid: string | number) {
  if (groupOrders.of(ddid)) groupOrders.keep(ddid, { paid: true })
  try {
    // The order list may have asked just now, or the phone itself once more.
    return await patiently(() => openOrJoin(ddid, { refused: false }))
  } catch (problem) {
    if (!isRefusal(problem) || isRepeated(problem)) throw problem
    const invited = groupOrders.of(ddid)?.tuanhao
    const wording = { title: problem.message, confirm: '自己开团', cancel: '以后再说' }
    if (!invited) toast(problem.message)
    if (!invited || !(await confirm('订单已付款，没有加入朋友的团。自己开团吗？', wording))) {
      putOff.add(String(ddid))
      throw problem
    }
    groupOrders.keep(ddid, { tuanhao: undefined })
    return openOrJoin(ddid).catch(reason => {
      // The start of the order list goes on without a word, but this was tapped.
      tell(reason)
      throw reason
    })
  }
}

/**
 * Learns from the services whether a paid order that was placed elsewhere is a group buy. The invitation to
 * a group is known only to the phone that has followed it.
 */
export async function recallGroup(ddid: string | number) {
  const [order] = await orderUnderWay(String(ddid)).catch(() => [])
  const lines = order?.ddmxlist.flat().flatMap(({ gyslist }) => gyslist) ?? []
  if (!lines.some(({ 活动类型 }) => 活动类型 === '拼团产品')) return
  const detail = await readOrder(ddid)
  if (!isSpecial(detail)) return
  const wording = { title: '拼单订单已付款', confirm: '自己开团', cancel: '加入朋友的团' }
  const own = await either('自己开团，还是加入邀请您的朋友的团？', wording)
  if (own)
    groupOrders.keep(ddid, {
      cphtid: detail!.orderProductMessageVos[0]!.cphtId,
      gysid: detail!.personalMessageVo.merchantId ?? '',
    })
  else if (own === false)
    await confirm('请在下单的手机上打开“我的订单”，订单会自动加入朋友的团。', {
      confirm: '知道了',
      cancel: '',
    })
}

export const tellGroup = () =>
  confirm('拼单成功，您可以在服务-订单中查看', { confirm: '知道了', cancel: '' })

const silent = { refused: false, offline: false, expired: 'refusal' } as const

/** Whether a paid order has been cancelled since: it needs no group, and friends would find nobody in it. */
export async function hasLeft(ddid: string | number) {
  const order = await findOrder(ddid).catch(() => undefined)
  const isOut = isUndone(order?.status)
  if (isOut) groupOrders.forget(ddid)
  return isOut
}

/** Goes on with orders whose payment or group had no answer. */
export const continueGroups = () => Promise.allSettled(groupOrders.ids().map(continueGroup))

async function continueGroup(ddid: string) {
  try {
    await openOrJoin(ddid, silent)
  } catch (problem) {
    // The service refuses unpaid ones, too.
    if (!isRefusal(problem) || !groupOrders.of(ddid)?.tuanhao || putOff.has(ddid)) return
    const entry = await findOrder(ddid, silent)
    if (!entry || isUnpaid(entry) || isClosed(entry.status)) return
    if (await findGroupOf(ddid)) await tellGroup()
  }
}
