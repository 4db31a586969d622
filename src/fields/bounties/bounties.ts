import type { Amount } from '@/common/amount'
import { storeService } from '@/common/requests'

/** The states of a report, as the services number them. */
export const REVIEW = 1470
export const VALID = 1471
export const INVALID = 1472
export const SECOND_REVIEW = 1467

/** The one bounty campaign. */
export const CAMPAIGN = 31

/** A buyer's report that a goods is sold cheaper elsewhere. */
export interface Bounty {
  id: number
  mtz?: string
  lxdh?: string
  titime: string
  cpmc: string
  /** Yuan of the coupon that it earned. */
  jine?: Amount
  state?: number | string
}

export interface BountyDetail {
  tijiaosj?: string
  tijiaoren?: string
  jianglijine?: Amount
  shanghu?: string
  cpmc?: string
  velmorajine?: Amount
  ggdw?: string
  qitapintaije?: Amount
  velmoratp?: string
}
export async function bountyDetail(xsid: string | number) {
  const { bean } = await storeService.get('xuanshang/datail', { xsid })
  return (bean ?? undefined) as BountyDetail | undefined
}
