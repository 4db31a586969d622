import { FRESH } from '@/common/industries'
import { openMerchant } from '@/fields/home'

type Id = string | number

/** The shop in which a coupon counts. */
export const enterShop = (merchantId: Id, tradeId: Id = FRESH) =>
  openMerchant({ merchantId, tradeId })
