import type { Amount } from '@/common/amount'

/** A promoted spec as cards show it. */
export interface CampaignCardItem {
  cphtId: number
  img: string
  /** The campaign type. */
  hdtype: string
  cpname: string
  giuge: string
  huodonjia: Amount
  yuanjia: Amount
  /** How many each may take; 0 or nothing for any number. */
  xiango?: number | string | null
  /** In the cart. */
  sl: number
}
