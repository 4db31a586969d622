import type { Amount } from '@/common/amount'

/** Goods that a driver collects from a supplier on one day. */
export interface SupplierPickup {
  供应商名称: string
  商户id: number
  商品种数: number
  /** Jin. */
  重量: Amount
  已点数量: number
  缺货数量: number
}

export interface SupplierPickupLine {
  产品名称: string
  产品种类: string
  总量: string | number
  /** 100 once all its packages are ticked. */
  状态: number
  children: SupplierPackage[] | null
}

export interface SupplierPackage {
  id: number
  车号: string
  /** Ordered and actual weight. */
  标重: string | number
  实重: string | number
  /** 100 once it has been picked up. */
  取货状态: number
}
