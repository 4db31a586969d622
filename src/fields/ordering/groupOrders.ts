import { confirm } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { type CallSettings, storeService } from '@/common/requests'

/** A group buy that has no group yet: it joins one, or opens its own, once it is paid. */
interface GroupOrder {
  cphtid: string | number
  gysid: string | number
  /** The group of an invitation. */
  tuanhao?: string | number
}

export interface GroupRecord {
  tuanhao?: string | number
}

export const groupOrders = keptRecords<GroupOrder>('groupOrders')

/** Answers the group of an order that has been paid; undefined for any other order. */
export async function openOrJoin(ddid: string | number, settings: CallSettings = {}) {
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
  return { tuanhao: tuanhao ?? data?.tuanhao }
}

export const tellGroup = () =>
  confirm('拼单成功，您可以在服务-订单中查看', { confirm: '知道了', cancel: '' })

const silent = { refused: false, offline: false, expired: 'refusal' } as const

/** Goes on with orders whose payment or group had no answer; the service refuses unpaid ones. */
export const continueGroups = () =>
  Promise.allSettled(groupOrders.ids().map(ddid => openOrJoin(ddid, silent)))
