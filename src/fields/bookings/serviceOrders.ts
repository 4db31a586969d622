import type { Amount } from '@/common/amount'
import { storeService } from '@/common/requests'

/** A housekeeping order as its merchant sees it. */
export interface HousekeepingOrder {
  orderId: string | number
  /** 2 to take, 3 to serve, 0 done. */
  orderStatus?: string | number
  orderStatusName: string
  productName?: string
  img?: string
  contactName?: string
  contactPhone?: string
  serviceTime?: string
  serviceAddress?: string
  totalAmount?: Amount
  remark?: string
}
export const TO_TAKE: string = '待接单'
export const TO_SERVE: string = '待服务'

/** Goes through as well when it had been taken before; the text says which it was. */
export async function takeOrder(orderId: string | number) {
  const reply = await storeService.form(
    '/homemarking/takeanordr',
    { orderId },
    { success: ({ code }) => [200, 201].includes(Number(code)) },
  )
  return Number(reply.code) === 200 ? { ...reply, msg: '接单成功' } : reply
}
