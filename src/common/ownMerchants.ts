import { type CallSettings, storeService } from './requests'
import { toldApart } from './toldApart'

/** The merchants that the user may act for. Branches are called like their company. */
export async function ownMerchants<
  Row extends { merchantId: string | number; merchant: string; industryId?: string | number },
>(settings?: CallSettings) {
  const path = 'business/switchMerchant'
  const { data } = await storeService.post<Row[] | null>(path, {}, settings)
  return toldApart(data ?? [], 'merchant', 'merchantId')
}
