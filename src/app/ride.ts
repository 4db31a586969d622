import { openPage } from '@/common/navigation'
import { LOGIN_OR_REPEAT, rideService } from '@/common/requests'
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

/** Opens the page of a ride that was called earlier. */
export async function getdacheorderdetail(orderId: string, exorderId?: string) {
  const { data } = await rideService.post<RideDetail>(
    'taketaxi/gettaketaxiorderdetail',
    { orderId },
    { unsaid: LOGIN_OR_REPEAT, expired: 'refusal', needsData: true },
  )
  const { basicOrderVO: ride, driverInfoVo } = data
  const start = ride.realStartLocation ?? ride.fromLocation
  openPage(RIDE_PAGE, {
    jinweidu: `${ride.toLocation.longitude},${ride.toLocation.latitude}`,
    name: ride.endLocation,
    citycode: ride.cityCode,
    address: ride.endAddress,
    saddress: ride.startAddress,
    sname: ride.startLocation,
    vipid: '',
    // The ride page reads the latitude first.
    locjd: start.latitude,
    locwd: start.longitude,
    weather: {},
    orderId,
    exorderId,
    status: ride.status,
    time: ride.orderTime,
    ...(driverInfoVo
      ? { ing: true, tel: '', driverInfo: driverInfoVo }
      : { waiting: true, tel: ride.callerPhone, cartype: ride.simultaneouslyServiceType }),
  })
  closedache()
}

/** Calls the same ride anew, for this member. */
export async function orderRideAgain(orderId: string, who: { vipid?: unknown; tel?: unknown }) {
  const { data } = await rideService.post<RideDetail>(
    'taketaxi/gettaketaxiorderdetail',
    { orderId },
    { needsData: true },
  )
  const { basicOrderVO: ride } = data
  return openPage(RIDE_PAGE, {
    jinweidu: `${ride.toLocation.longitude},${ride.toLocation.latitude}`,
    name: ride.endLocation,
    citycode: ride.cityCode,
    address: ride.endAddress,
    saddress: ride.startAddress,
    sname: ride.startLocation,
    locjd: ride.fromLocation.latitude,
    locwd: ride.fromLocation.longitude,
    weather: {},
    ordertype: 1,
    ...who,
  })
}
