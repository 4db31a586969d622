import { DINING, HOTEL, HOUSEKEEPING } from '@/common/industries'
import { spaced } from '@/common/spaced'

/** When the buyer of an order comes, or where somebody brings it. */
export interface Visit {
  expectDate?: string
  expectTime?: string
  /** Until when a room is booked. */
  deadLine?: string
  /** How many come to eat. */
  renshu?: number | string
  tradeId?: number | string
  address?: string
  contactName?: string
  contactPhone?: string
}

/** Rooms and services are no parcels, nor are dishes that are eaten there. */
export const isSent = ({ tradeId, address }: Visit) =>
  ![HOTEL, HOUSEKEEPING].includes(Number(tradeId)) &&
  (Number(tradeId) !== DINING || Boolean(address))

export function visitFacts({ expectDate, expectTime, deadLine, ...to }: Visit) {
  const value = spaced(expectDate, expectTime)
  const isService = Number(to.tradeId) === HOUSEKEEPING
  if (to.address || isService)
    return [
      { title: isService ? '上门时间' : '送达时间', value },
      { title: isService ? '上门地址' : '送到', value: to.address },
      { title: '联系人', value: spaced(to.contactName, to.contactPhone) },
    ].filter(fact => fact.value)
  if (!deadLine)
    return [
      { title: '预计到店', value },
      { title: '用餐人数', value: Number(to.renshu) ? `${to.renshu}人` : '' },
    ].filter(fact => fact.value)
  return [
    { title: '入住', value },
    { title: '离店', value: deadLine },
  ]
}
