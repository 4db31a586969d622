import { type Amount, divide, minus, money } from '@/common/amount'
import { keptRecords } from '@/common/keptRecords'
import { patiently } from '@/common/patiently'
import { rideService } from '@/common/requests'

export const taxi = rideService.with({ expired: 'refusal' })

export interface Position {
  latitude: number
  longitude: number
}

export interface Driver {
  name?: string
  phone?: string
  car?: string
  plate?: string
  /** The kind of car. */
  serviceType?: number | string
  location?: { lat: number; lng: number }
}

/** What a ride comes to; all amounts of the ride service are in fen. */
export interface RideFees {
  /** Before and after the member's discount. */
  calcTotalFee?: Amount
  calcVipTotalFee?: Amount
  detailFeeVos?: { chargeCode: string; amount: Amount }[] | null
}

interface TaxiOrder {
  basicOrderVO: {
    extOrderId: string
    status: number | string
    orderTime?: string
    cityCode?: string
    startLocation?: string
    startAddress?: string
    endLocation?: string
    endAddress?: string
    fromLocation?: Position
    toLocation?: Position
    realStartLocation?: Position
    simultaneouslyServiceType?: number | string
    callerPhone?: string
    revokeReason?: string
  }
  /** Missing while the ride waits for a driver. */
  driverInfoVo?: Driver | null
  orderFeeVo?: RideFees | null
}

/** One of the member's last rides. */
export interface RecentRide {
  takeTaxiOrderId: string
  extOrderId?: string
  statusName: string
  orderTime: string
  takeTaxiFromAddress: string
  takeTaxiToAddress: string
  vipPrice?: Amount
  originalPrice?: Amount
  fromLongitude: number
  fromLatitude: number
  toLongitude: number
  toLatitude: number
}

/** One that waits for its driver may go by another name than 进行中. */
export const isUnderWay = ({ statusName }: Pick<RecentRide, 'statusName'>) =>
  !/完成|结束|取消|关闭|支付|付款/.test(statusName)

/** For when the rides of this device were booked: their service tells only when that was. */
export const bookings = keptRecords<{ time: string }>('bookedRideOrders', 90)

export const yuan = (fen: Amount) => money(divide(fen, 100))

/** The service has a code of its own for each city. */
export async function cityCodeAt({ latitude, longitude }: Position) {
  const at = { latitude, longitude }
  const path = 'taketaxi/searchcitycode'
  return (await taxi.post<{ cityCode: string } | null>(path, at, { anonymous: true })).data
    ?.cityCode
}

/** Whatever opens a ride's page has just read it, too. */
export async function rideDetail(orderId: string) {
  const path = 'taketaxi/gettaketaxiorderdetail'
  const ask = () => taxi.post<TaxiOrder>(path, { orderId }, { needsData: true })
  return (await patiently(ask)).data
}

export async function recentRides() {
  const { data } = await taxi.get<{ lists?: RecentRide[] | null } | null>(
    'taketaxi/getneartaketaxirecord',
    { pageNum: 1, pageSize: 3 },
    { refused: false },
  )
  return data?.lists ?? []
}

/** The parts of a fare in yuan: whatever is neither start nor time is the distance. */
export function fareOf(fees: RideFees = {}) {
  const part = (code: string) =>
    fees.detailFeeVos?.filter(({ chargeCode }) => chargeCode === code).at(-1)?.amount ?? 0
  const [start, time] = [part('start_fee'), part('travel_minute_fee')]
  return {
    start: yuan(start),
    time: yuan(time),
    distance: yuan(minus(fees.calcTotalFee, start, time)),
    full: yuan(fees.calcTotalFee),
    saved: yuan(minus(fees.calcTotalFee, fees.calcVipTotalFee ?? fees.calcTotalFee)),
    member: yuan(fees.calcVipTotalFee),
  }
}
