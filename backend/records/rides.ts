import { dateText, toDate } from '@/common/period'
import type { Platform } from '../platform'
import { timeText } from './orders'

interface Point {
  longitude: number
  latitude: number
}

/** The states as the ride service numbers them. */
export const rideStates = {
  waiting: 1,
  coming: 9,
  arrived: 12,
  trip: 3,
  unpaid: 5,
  paid: 6,
  cancelled: 2,
} as const
type RideState = keyof typeof rideStates

export const carTypes = [
  { id: 2, value: '快车', rate: 1 },
  { id: 3, value: '优享', rate: 1.35 },
  { id: 4, value: '专车', rate: 1.9 },
]

/** A car that a member has called; amounts are in fen. */
export interface Ride {
  orderNo: string
  extOrderId: string
  memberId: number
  phone: string
  carType: number
  cityCode: string
  state: RideState
  ordered: string
  from: Point & { name: string; address: string }
  to: Point & { name: string; address: string }
  price: number
  /** What it comes to: its kilometres and minutes, or the driver's way for nothing. */
  fee: { full: number; member: number; start: number; time: number }
  /** The number under which the payment was placed. */
  ddid?: number
  /** The money has come; the ride ends when the app confirms that. */
  charged?: boolean
  reason?: string
}

const DRIVER = {
  name: '李师傅',
  phone: '13800000066',
  car: '白色 比亚迪秦',
  plate: '湘A·D1234',
}

function makeRides(platform: Platform) {
  /** What is paid of a fare by whoever works for these merchants. */
  const companies = new Map<number, number>([[2001, 0.85]])
  function memberFare(price: number, memberId?: number) {
    const rider = platform.members.find(one => one.memberId === memberId)
    return Math.round(price * (companies.get(rider?.gysId ?? 0) || 0.92))
  }
  const { memberId, phone } = platform.member('restaurant')
  const all: Ride[] = [
    // The restaurant's order list holds a ride from the start.
    {
      orderNo: 'T700067',
      extOrderId: 'E700067',
      memberId,
      phone,
      carType: 2,
      cityCode: '0731',
      state: 'paid',
      ordered: timeText(Date.now() - 5 * 86_400_000),
      from: {
        name: '麓谷大道 27 号',
        address: '岳麓区麓谷大道 27 号',
        longitude: 112.8838,
        latitude: 28.2325,
      },
      to: {
        name: '长沙南站东广场',
        address: '雨花区花侯路 68 号',
        longitude: 113.0652,
        latitude: 28.1469,
      },
      price: 2565,
      fee: { full: 2565, member: 2360, start: 900, time: 300 },
      ddid: 700_067,
      charged: true,
    },
  ]

  const tell = (ride: Ride, update: object) =>
    platform.sockets.push(JSON.stringify(update), `/websocket/${ride.orderNo}`)

  /** How a ride goes on by itself, so that whoever tries the app out gets somewhere. */
  const road: [RideState, number, (ride: Ride) => object][] = [
    [
      'coming',
      4000,
      ride => ({ handle: 1, handle_data: { driverInfoVo: driverOf(ride), basicOrderVO: {} } }),
    ],
    ['arrived', 6000, () => ({ serviceType: 3, handle_data: {} })],
    [
      'trip',
      5000,
      ({ from }) => ({
        serviceType: 4,
        handle_data: { latitude: from.latitude, longitude: from.longitude },
      }),
    ],
    ['unpaid', 8000, ride => ({ handle: 5, handle_data: { orderFeeVo: feesOf(ride) } })],
  ]
  function goOn(ride: Ride, step = 0, later = 0) {
    const next = road[step]
    if (!next) return
    const [state, pause, update] = next
    const before = ride.state
    setTimeout(() => {
      if (ride.state !== before) return
      ride.state = state
      tell(ride, update(ride))
      goOn(ride, step + 1)
    }, pause + later)
  }

  return {
    all,
    companies,
    memberFare,
    of: (memberId: number) => all.filter(one => one.memberId === memberId).reverse(),
    unpaid: (memberId: number) =>
      all.find(one => one.memberId === memberId && one.state === 'unpaid'),
    placed: (ddid: unknown) => all.find(one => one.ddid !== undefined && one.ddid === Number(ddid)),
    /** Nobody sets out before the time for which a car is booked. */
    call(ride: Omit<Ride, 'orderNo' | 'extOrderId' | 'state' | 'ordered' | 'fee'>, booked = '') {
      // Devices remember rides: a new run must not reuse their numbers.
      const number = `${dateText(new Date(), 'MMddHHmm')}${10 + all.length}`
      const { price } = ride
      const member = memberFare(price, ride.memberId)
      const fee = { full: price, member, start: 900, time: 300 }
      const called: Ride = {
        ...ride,
        orderNo: `T${number}`,
        extOrderId: `E${number}`,
        fee,
        state: 'waiting',
        ordered: timeText(Date.now()),
      }
      all.push(called)
      const later = booked ? toDate(booked).getTime() - Date.now() : 0
      // No timer waits for a month.
      goOn(called, 0, Math.min(later, 2_000_000_000))
      return called
    },
    /** A driver who was on the way gets something for it. */
    cancel(ride: Ride, reason: string) {
      const costs = ride.state === 'arrived'
      ride.reason = reason
      ride.state = costs ? 'unpaid' : 'cancelled'
      if (costs) ride.fee = { full: 500, member: 500, start: 500, time: 0 }
      return costs ? ride.fee.member : 0
    },
  }
}

export const driverOf = ({ from, carType }: Ride) => ({
  ...DRIVER,
  serviceType: carType,
  location: { lat: from.latitude + 0.006, lng: from.longitude - 0.008 },
})
export const feesOf = ({ fee }: Ride) => ({
  calcTotalFee: fee.full,
  calcVipTotalFee: fee.member,
  detailFeeVos: [
    { chargeCode: 'start_fee', amount: fee.start },
    { chargeCode: 'travel_minute_fee', amount: fee.time },
  ],
})

/** The rides of members, called through the platform. */
export const ridesOf = (platform: Platform) => platform.keep(makeRides)
