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
  totalAmount?: Amount
  remark?: string
}
export const TO_TAKE: string = '待接单'
export const TO_SERVE: string = '待服务'

/** True when the order is the merchant's now: a colleague may have taken it before. */
export const takeOrder = (orderId: string | number) =>
  storeService.form(
    '/homemarking/takeanordr',
    { orderId },
    { success: ({ code }) => [200, 201].includes(Number(code)) },
  )
