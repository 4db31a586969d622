import { reportCalls } from '@/common/requests'

/** Whoever the stores' goods can be bought from. */
export interface RestockSupplier {
  supplierId: string | number
  supplierName: string
  supplierShortName: string
}

export async function restockSuppliers() {
  const path = 'experienceshopreplenishmentv3/getreplenishmentsupplierv2'
  return (await reportCalls.get<RestockSupplier[] | null>(path)).data ?? []
}
