import { reportCalls } from '@/common/assumedServices'
import { session } from '@/state/session'
import type { DistributionGoods } from './distributionFees'

/** Calls whose real addresses nobody has named yet: enter them here. */
export const distributionGoods = (type: string) =>
  reportCalls.get<DistributionGoods[] | null>('/cooperate/GetDistributionFees', {
    merchantId: session.shid,
    type,
  })
