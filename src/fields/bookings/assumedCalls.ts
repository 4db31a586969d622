import type { Amount } from '@/common/amount'
import { storeService } from '@/common/assumedServices'
import type { HousekeepingOrder } from './serviceOrders'

/** Calls that no service has confirmed yet: what they are named and what they answer is assumed. */
interface HousekeepingOrderDetail extends HousekeepingOrder {
  orderTime?: string
  goods?: { productName: string; norms?: string; img?: string; num: Amount; price: Amount }[] | null
}
export const orderDetail = async (orderId: string) =>
  (
    await storeService.form<HousekeepingOrderDetail | null>('/homemarking/getorderdetail', {
      orderId,
    })
  ).data
export const finishService = (orderId: string) =>
  storeService.form('/homemarking/finishservice', { orderId })
