import { reactive, ref } from 'vue'
import { application } from '@/app/application'
import { pageEvents } from '@/common/events'
import { confirm, toast } from '@/common/feedback'
import { openPage, topPage } from '@/common/navigation'
import { dateText } from '@/common/period'
import { getStored, removeStored, setStored } from '@/common/storage'
import { silently } from '@/components/unasked'
import { useAction } from '@/components/useAction'
import { useScreen } from '@/components/useScreen'
import { type Driver, type Position, type RideFees, rideDetail, taxi } from './records'

type Stage = 'choosing' | 'waiting' | 'coming' | 'arrived' | 'trip' | 'fees' | 'cancelled'

/** By the numbers of the ride service. */
const stages: Record<number, Stage> = {
  9: 'coming',
  12: 'arrived',
  3: 'trip',
  5: 'fees',
  2: 'cancelled',
}
const PAID = 6
/** The kinds of cancellation that end a ride; any other one is only told. */
const ENDING = [21, 22, 26, 27]
const moment = (time: number | string = Date.now()) => dateText(time, 'yyyy年MM月dd日 HH:mm')
const positionOf = ({ location }: Driver = {}) =>
  location && { latitude: location.lat, longitude: location.lng }

/** One live update of a ride. */
interface TaxiOrderEvent {
  handle?: number
  serviceType?: number
  handle_value?: string
  handle_data?:
    | (Partial<Position> & {
        travelKm?: number
        travelMinute?: number
        driverInfoVo?: Driver
        basicOrderVO?: { revokeReason?: string; orderTime?: string }
        orderFeeVo?: RideFees
        supplierId?: string | number
      })
    | null
}

export interface Called {
  orderNo: string
  extOrderId?: string
}
/** The ride that was called on a page, for when that page is loaded anew: later than the one it was opened for. */
const ON_PAGE = 'rideOnPage'
function calledBefore(): Called | undefined {
  const known = getStored<Called & { page: string }>(ON_PAGE)
  return known?.page === topPage.value?.id ? known : undefined
}

/** A ride that the page is opened for, as far as it is known. */
interface Opened extends Partial<Called> {
  status?: string
  driver?: Driver
}
const firstStage = ({ orderNo, status, driver }: Opened): Stage => {
  if (!orderNo) return 'choosing'
  return driver ? (stages[Number(status)] ?? 'coming') : 'waiting'
}

/** Whose updates come: there is one connection, and several pages may have a ride under way. */
let followed = ''
/** Its number comes as such or as a text. */
export const isFollowed = (orderNo: string) => String(orderNo) === String(followed)

/** Follows a ride from the call to its fees. Updates that were missed are read from the service. */
export function useRide(opened: Opened) {
  const start: Opened = calledBefore() ?? opened
  const stage = ref(firstStage(start))
  const orderNo = ref(start.orderNo ?? '')
  const extOrderId = ref(start.extOrderId ?? '')
  const driver = ref(start.driver)
  const fees = ref<RideFees>()
  const distance = ref({ km: 0, minutes: 0 })
  const car = ref<Position>()
  /** When it was ordered, or cancelled. */
  const time = ref('')
  /** Why it ended. */
  const reason = ref('')
  const supplier = ref<string | number>('')

  function follow() {
    followed = orderNo.value
    return application.connectdache(followed)
  }

  let heard = 0
  async function read(): Promise<void> {
    if (!orderNo.value) return
    const before = [orderNo.value, heard].join()
    const { basicOrderVO: ride, driverInfoVo, orderFeeVo } = await rideDetail(orderNo.value)
    // The ride was called off meanwhile, or an update has come that is newer than the answer.
    if ([orderNo.value, heard].join() !== before) return read()
    extOrderId.value = ride.extOrderId
    driver.value = driverInfoVo ?? undefined
    fees.value = orderFeeVo ?? undefined
    /** The service doesn't know it. */
    const cancelledAt = stage.value === 'cancelled' ? time.value : ''
    if (ride.orderTime) time.value = moment(ride.orderTime)
    const status = Number(ride.status)
    if (status === PAID) return end('行程已结束')
    // An end that was heard of stands, whatever number the service gives it.
    const isOver = ['fees', 'cancelled'].includes(stage.value)
    const ending = isOver ? stage.value : ride.revokeReason && 'cancelled'
    stage.value = stages[status] ?? (ending || (driverInfoVo ? 'coming' : 'waiting'))
    if (stage.value === 'cancelled') {
      reason.value ||= ride.revokeReason || '行程已取消'
      time.value = cancelledAt
    }
    if (stage.value === 'coming') findDriver()
    car.value ??= positionOf(driverInfoVo ?? undefined)
  }
  async function findDriver() {
    const { data } = await taxi.form<{ travelKm?: number; travelMinute?: number } | null>(
      'taketaxi/gettaketaxidriverlocation',
      { orderId: orderNo.value },
      { refused: false, offline: false },
    )
    distance.value = { km: data?.travelKm ?? 0, minutes: data?.travelMinute ?? 0 }
  }

  /** Back to where a car can be called. */
  function end(text = '') {
    // A page beneath may have come to the end of another ride.
    if (isFollowed(orderNo.value)) {
      application.closedache()
      removeStored(ON_PAGE)
    }
    stage.value = 'choosing'
    orderNo.value = ''
    driver.value = undefined
    car.value = undefined
    reason.value = ''
    supplier.value = ''
    if (text) toast(text)
  }

  /** In this order: an update may fit several descriptions. */
  function hear({ data }: { data: string }) {
    if (!orderNo.value || !isFollowed(orderNo.value)) return
    const update = JSON.parse(data) as TaxiOrderEvent
    const { handle_value } = update
    const code = (sent?: number | null) => Number(sent ?? Number.NaN)
    const [handle, serviceType] = [code(update.handle), code(update.serviceType)]
    // A driver moves every few seconds: where the answers are slower, the ride would never be read.
    if (handle !== 0) heard++
    const handle_data = update.handle_data ?? {}
    const at = handle_data.latitude
      ? { latitude: handle_data.latitude, longitude: handle_data.longitude! }
      : undefined
    if (handle === 0) {
      distance.value = { km: handle_data.travelKm ?? 0, minutes: handle_data.travelMinute ?? 0 }
      car.value = at ?? car.value
    } else if (handle === 1) {
      driver.value = handle_data.driverInfoVo
      car.value = positionOf(driver.value) ?? car.value
      const ordered = handle_data.basicOrderVO?.orderTime
      if (ordered) time.value = moment(ordered)
      stage.value = 'coming'
      findDriver()
    } else if (serviceType === 3) stage.value = 'arrived'
    else if (handle === 2) {
      const text = handle_value || handle_data.basicOrderVO?.revokeReason || '行程已取消'
      if (!ENDING.includes(serviceType)) return toast(text, 2500)
      reason.value = text
      time.value = moment()
      supplier.value = handle_data.supplierId ?? supplier.value
      stage.value = 'cancelled'
      application.closedache()
    } else if (serviceType === 4) {
      stage.value = 'trip'
      car.value = at ?? car.value
    } else if (handle === 5) {
      fees.value = handle_data.orderFeeVo
      stage.value = 'fees'
      application.closedache()
      // It is paid by this number, which a call need not answer.
      if (!extOrderId.value) read()
    }
  }
  const screen = useScreen()
  screen.listen(pageEvents, 'dachedata', hear)
  screen.onShow(() => {
    if (orderNo.value) follow()
  })
  read()
  // The member's other phone may have called it off: nobody tells this one.
  screen.readOnReturn(read)
  screen.onAppShown(() => silently(read))
  // Whatever was sent while there was no connection never comes again.
  screen.listen(pageEvents, 'rideSocketOpened', () => silently(read))

  const cancel = useAction({
    /** A driver may have accepted since the reasons were offered. */
    async question(_code, _text, warned) {
      await read()
      // It is over already, as the page says now.
      if (!orderNo.value || stage.value === 'cancelled') return false
      if (warned || !driver.value) return true
      return confirm('司机已经接单，现在取消可能收取取消费。仍要取消吗？', {
        confirm: '取消用车',
        cancel: '不取消',
      })
    },
    /** `warned`: whoever calls it off knows that it may cost something. */
    call: (code: number, text: string, _warned: boolean) =>
      taxi.post<{ cancelFee?: number } | null>('taketaxi/canceltaketaxiorder', {
        cancelCode: code,
        cannelReson: text,
        orderId: orderNo.value,
        whoCancel: '',
      }),
    message: '取消成功',
    done({ data }) {
      const ride = orderNo.value
      end()
      if (Number(data?.cancelFee)) return openPage('/pages/drivepay/drivepay', { orderid: ride })
    },
    // It may have been called off all the same, or have gone on too far.
    reread: read,
  })

  return reactive({
    stage,
    driver,
    fees,
    distance,
    car,
    reason,
    time,
    supplier,
    orderNo,
    extOrderId,
    read,
    begin(order: Called) {
      setStored(ON_PAGE, { ...order, page: topPage.value?.id })
      orderNo.value = order.orderNo
      extOrderId.value = order.extOrderId ?? ''
      time.value = moment()
      stage.value = 'waiting'
      follow()
      // One that was under way already has come further than that.
      return read()
    },
    end,
    cancel,
  })
}
