import { reportCalls } from '@/common/requests'
import { toldApart } from '@/common/toldApart'

/** Whoever the stores' goods can be bought from. */
export interface RestockSupplier {
  supplierId: string | number
  supplierName: string
  supplierShortName: string
}

export async function restockSuppliers() {
  const path = 'experienceshopreplenishmentv3/getreplenishmentsupplierv2'
  const { data } = await reportCalls.get<RestockSupplier[] | null>(path)
  const suppliers = toldApart(data ?? [], 'supplierName', ({ supplierId }) => `编号 ${supplierId}`)
  // Not everybody has a short name.
  return suppliers.map(one => ({
    ...one,
    supplierShortName: one.supplierShortName || one.supplierName,
  }))
}
