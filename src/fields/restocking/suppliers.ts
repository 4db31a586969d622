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
  const suppliers = toldApart(data ?? [], 'supplierName', 'supplierId').map(one => ({
    ...one,
    // Not everybody has a short name.
    supplierShortName: one.supplierShortName || one.supplierName,
  }))
  return toldApart(suppliers, 'supplierShortName', 'supplierId')
}
