import { reportCalls } from '@/common/requests'

/** Whoever the stores' goods can be bought from. */
export interface RestockSupplier {
  supplierId: string | number
  supplierName: string
  supplierShortName: string
}

export async function restockSuppliers() {
  const path = 'experienceshopreplenishmentv3/getreplenishmentsupplierv2'
  const { data } = await reportCalls.get<RestockSupplier[] | null>(path)
  // Not everybody has a short name.
  return (data ?? []).map(one => ({
    ...one,
    supplierShortName: one.supplierShortName || one.supplierName,
  }))
}
