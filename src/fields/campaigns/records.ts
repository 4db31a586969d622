import { type Amount, moneyText } from '@/common/amount'
import { spaced } from '@/common/spaced'

/** As the hub writes prices. */
export const priceText = (price: Amount) => `¥${moneyText(price, 3)}`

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

/** A campaign in its merchant's list. */
export interface CampaignListRow {
  hdid: number
  hd_name: string
  hd_type: number
  /** Packages are known by this number. */
  activityId?: number
  startTime: string
  endTime: string
  cpname?: string
  img?: string
  yuanjia?: Amount
  huodonjia?: Amount
  /** The size of its goods, and what is bought for it: 5斤, 满100减10. */
  guige?: string
  usageRules?: string
  state: string
}

/** What tells campaigns of one kind or of one goods apart. */
export const aboutText = ({ guige, usageRules }: Pick<CampaignListRow, 'guige' | 'usageRules'>) =>
  spaced(guige, usageRules)

export const stateLook = (state?: string) =>
  ({ 进行中: 'success', 未开始: 'primary' })[state ?? ''] as 'success' | 'primary' | undefined
