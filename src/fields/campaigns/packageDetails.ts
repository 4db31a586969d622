import type { Amount } from '@/common/amount'
import { storeService } from '@/common/requests'
import { session } from '@/state/session'

/** What an invited merchant has said to a goods. */
const TAKEN_OUT = 30136

export interface PackageGoods {
  cphtid: number
  img?: string
  name: string
  specifications: string
  /** The fee for free delivery. */
  logisticsExpenses?: Amount
  activityPrice?: Amount
  originalPrice?: Amount
  /** What members pay outside the package. */
  memberPrice?: Amount
  merchantName?: string
  /** Where its merchant was invited. */
  inviteStatus?: number
}
export interface InvitedGoods extends PackageGoods {
  inviteStatus: number
  inviteProductStatus?: number | null
}
export interface InvitedMerchant {
  slaveMerchantId?: number
  slaveMerchantName?: string
  productSlaveList: InvitedGoods[]
}
interface PackageDetail {
  activityId: number
  name?: string
  state?: string
  startTime?: string
  endTime?: string
  productMasterList: PackageGoods[]
  invitedList: InvitedMerchant[]
  /** Of the merchant who asks, when it was invited. */
  inviteStatus?: number
}

/** Goods that were taken out again are no part of a package. */
export async function packageDetail(activityId: string): Promise<PackageDetail | undefined> {
  const path = '/activity/packageSection/details'
  const { data } = await storeService.post<PackageDetail | null>(path, {
    merchantId: session.shid,
    activityId,
  })
  if (!data) return undefined
  return {
    ...data,
    productMasterList: data.productMasterList ?? [],
    invitedList: (data.invitedList ?? []).map(merchant => ({
      ...merchant,
      productSlaveList: (merchant.productSlaveList ?? []).filter(
        ({ inviteStatus }) => Number(inviteStatus) !== TAKEN_OUT,
      ),
    })),
  }
}
