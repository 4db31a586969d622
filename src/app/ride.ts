import { masked } from '@/common/feedback'
import { findMember } from '@/common/member'
import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { type CallSettings, LOGIN_OR_REPEAT, rideService } from '@/common/requests'
import { session } from '@/state/session'
import { closedache } from './sockets'

export const RIDE_PAGE = '/pages/webViewFives/chexingxuanze'

interface Point {
  longitude: number
  latitude: number
}

interface RideDetail {
  basicOrderVO: Record<string, unknown> & {
    toLocation: Point
    fromLocation: Point
    realStartLocation?: Point
  }
  /** Missing while the ride still waits for a driver. */
  driverInfoVo?: unknown
}

async function readRide(orderId: string, settings?: CallSettings) {
  const path = 'taketaxi/gettaketaxiorderdetail'
  const needed = { needsData: true, ...settings }
  return (await patiently(() => rideService.post<RideDetail>(path, { orderId }, needed))).data
}

/** Where a ride goes and begins, as its page takes it. */
const way = (ride: RideDetail['basicOrderVO'], start: Point) => ({
  jinweidu: `${ride.toLocation.longitude},${ride.toLocation.latitude}`,
  name: ride.endLocation,
  citycode: ride.cityCode,
  address: ride.endAddress,
  saddress: ride.startAddress,
  sname: ride.startLocation,
  // The page reads the latitude first.
  locjd: start.latitude,
  locwd: start.longitude,
  weather: {},
})

/** Opens the page of a ride that was called earlier. */
export async function getdacheorderdetail(orderId: string, exorderId?: string) {
  const quiet: CallSettings = { unsaid: LOGIN_OR_REPEAT, expired: 'refusal' }
  const [{ basicOrderVO: ride, driverInfoVo }, member] = await Promise.all([
    readRide(orderId, quiet),
    findMember().catch(() => undefined),
  ])
  openPage(RIDE_PAGE, {
    ...way(ride, ride.realStartLocation ?? ride.fromLocation),
    // Whoever calls it off may call another car from there.
    vipid: member?.dpVipId,
    tel: ride.callerPhone,
    ccno: session.info.ccno,
    orderId,
    exorderId,
    status: ride.status,
    time: ride.orderTime,
    ...(driverInfoVo
      ? { ing: true, driverInfo: driverInfoVo }
      : { waiting: true, cartype: ride.simultaneouslyServiceType }),
  })
  closedache()
}

/** Calls the same ride anew, for this member. */
export async function orderRideAgain(orderId: string, who: { vipid?: unknown; tel?: unknown }) {
  const { basicOrderVO: ride } = await masked('加载中', () => readRide(orderId), true)
  const { ccno } = session.info
  return openPage(RIDE_PAGE, { ...way(ride, ride.fromLocation), ordertype: 1, ...who, ccno })
}
