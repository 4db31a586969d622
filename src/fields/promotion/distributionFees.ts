import { type Amount, moneyText, times } from '@/common/amount'

/** Goods with what those earn who have brought in its buyers, directly and over one more. */
export interface DistributionGoods {
  cphtId: string | number
  img?: string
  productName: string
  norms?: string
  vipPrice?: Amount
  noVipPrice?: Amount
  /** 100 while fees are paid. */
  switchFlag?: string | number
  promotionFeeType?: string
  promotionFeeTypeId?: string | number
  one?: Amount
  two?: Amount
}

const FIXED = 39519

/** A fixed amount, or a share that some records hold as a fraction and others in percent. */
export function feeText(fee: Amount, typeId: unknown) {
  if (Number(typeId) === FIXED) return `¥${moneyText(fee)}`
  return `${moneyText(String(fee).includes('.') ? times(fee, 100) : fee, 0)}%`
}
