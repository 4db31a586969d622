import { reportCalls, storeCalls } from '@/common/requests'
import type { PickupGoods } from './pickups'
import type { SupplierPickup, SupplierPickupLine } from './supplierPickups'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** The driver has taken over the goods of a transfer, in these quantities. */
export const confirmPickup = (receivingId: number, goods: readonly PickupGoods[]) =>
  reportCalls.post('driver_Pickup/confirmDriverPickup', { receivingId, goods })

interface SupplierDay {
  riqi: string
  gysid: string
  state: string
}

/** What a driver collects from one supplier. */
export const supplierPickup = async (day: SupplierDay) =>
  (
    await storeCalls.post<{ summary: SupplierPickup[] | null; lines: SupplierPickupLine[] | null }>(
      '/driver/supplierPickupDetail',
      { ...day },
      { refused: false },
    )
  ).data

/** Ticks packages, by their ids, or takes the ticks back. */
export const tickSupplierPackages = (ids: readonly number[], state: 100 | 101) =>
  storeCalls.post('/driver/supplierPickupTick', { ids: ids.join(','), state })

export const finishSupplierPickup = (
  day: SupplierDay,
  given: { zongzhongliang: string; img: string },
) => storeCalls.post('/driver/supplierPickupFinish', { ...day, ...given })

/** Goods that a customer has returned were fetched: which, with pictures, and where they were put. */
export const fetchedBack = (given: {
  id: string | number
  goods: string
  imgs: string
  weizhi: string
}) => storeCalls.post('/shouhouquhui/quhui', given)
