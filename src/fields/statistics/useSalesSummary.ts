import type { Period } from '@/common/period'
import {
  categories,
  merchants,
  paymentMethods,
  stores,
  words,
} from '@/components/reports/reportFilters'
import { useReport } from '@/components/reports/useReport'
import { salesOfGoods } from './sales'

/** What the self-service stores sold, one line for each goods. */
export function useSalesSummary(period?: () => Period) {
  const { major, sub } = categories()
  const store = stores('/NewManPermissionStore')
  const report = useReport({
    period,
    filters: {
      // In sight: the sums are those of all stores until one is chosen.
      tydid: store,
      dlid: major,
      xlid: sub,
      shid: merchants(),
      zffs: paymentMethods(),
      cpname: words('输入产品名称搜索'),
    },
    load: salesOfGoods,
  })
  return { report, store }
}
