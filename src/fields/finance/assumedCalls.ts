import { reportService } from '@/common/assumedServices'

/** Calls that no service has named yet: to be replaced here, and only here. */

/** What a merchant was paid at once. */
export interface MerchantPayment {
  fukid: number
  /** The day of the payment. */
  riqishow: string
  jihuashu: number
  zongjine: number
}
export const merchantPayments = (shid: string | number, startTime: string, endTime: string) =>
  reportService.post<MerchantPayment[] | null>('/business/paymoneyhuizong', {
    shid,
    startTime,
    endTime,
  })
