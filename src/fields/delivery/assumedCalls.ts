import type { Amount } from '@/common/amount'
import { assumed } from '@/common/assumedServices'
import type { CallSettings } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { areaCalls as areas } from './areas'
import type { DeliveryDriver, DriverOption, DriverOverview, StoreDriver } from './drivers'
import type { PickupGoods } from './pickups'
import { reportCalls as reports, storeCalls as stores } from './roadCalls'
import { type DeliveryRoute, ROUTES, type RouteStop } from './routes'
import type { SupplierPickup, SupplierPickupLine } from './supplierPickups'

const areaCalls = assumed(areas)
const reportCalls = assumed(reports)
const storeCalls = assumed(stores)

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
  /** Empty where entries have none: then the shop and the time of the case name it. */
  id: string | number
  dpmc: string
  shouhousj: string
  goods: string
  imgs: string
  weizhi: string
}) => storeCalls.post('/shouhouquhui/quhui', given)

/** Stores where a restaurant is. From then on its position counts as checked. */
export const lockRestaurant = (htid: number, jd: number, wd: number) =>
  areaCalls.post('/address_lock/restaurant_location/lock', { htid, jd, wd })

export interface Warehouse {
  id: number
  text: string
  /** Regions that it supplies. */
  count: number
}
/** A region to choose, with the warehouse that supplies it. */
export interface SuppliedRegion {
  value: number
  text: string
  ckmc?: string
}
const WAREHOUSES = '/address_lock/warehouse/'

export const warehouses = async () =>
  toldApart((await areaCalls.post<Warehouse[]>(`${WAREHOUSES}list`)).data ?? [], 'text', 'id')

export const addWarehouse = (city_id: number, name: string) =>
  areaCalls.post(`${WAREHOUSES}add`, { city_id, name }, { once: name })

export const regionsOfWarehouse = async (id: number) =>
  (await areaCalls.post<SuppliedRegion[]>(`${WAREHOUSES}region/list`, { id })).data

export const removeFromWarehouse = (id: number, dqid: number) =>
  areaCalls.post(`${WAREHOUSES}region/remove`, { id, dqid })

/** Regions that have a warehouse (100), or none (101). */
export const regionsToMatch = async (matched: 100 | 101, keyword = '') =>
  (await areaCalls.post<SuppliedRegion[]>(`${WAREHOUSES}region/matching`, { matched, keyword }))
    .data

/** From now on this warehouse supplies them. */
export const matchRegions = (id: number, dqids: readonly number[]) =>
  areaCalls.post(`${WAREHOUSES}region/match`, { id, dqids: dqids.join(',') })

/** The routes of an area whose names hold a text. */
export const routesOf = async (qy: number, xlName: string, settings?: CallSettings) =>
  (await areaCalls.post<DeliveryRoute[]>(`${ROUTES}SelectLine`, { qy, xlName }, settings)).data

export const sortRoute = (xlId: number, sx: Amount) =>
  areaCalls.post(`${ROUTES}UpdateLineSort`, { xlId, sx })

export const setRouteDriver = (xlId: number | string, sjId: number) =>
  areaCalls.post(`${ROUTES}UpdateLineDriver`, { xlId, sjId })

export const deleteRoute = (xlId: number) => areaCalls.post(`${ROUTES}DeleteLine`, { xlId })

export const routeStops = async (xlId: number) => {
  const { data } = await areaCalls.post<RouteStop[]>(`${ROUTES}SelectStopByXlId`, { xlId })
  const byRegion = toldApart(data ?? [], 'tkdname', ({ dqname }) => dqname)
  return toldApart(byRegion, 'tkdname', 'tkdId')
}

export const addRouteStop = (xlId: number, tkdId: number) =>
  areaCalls.post(`${ROUTES}InsertStop`, { xlId, tkdId })

export const removeRouteStop = (xlId: number, tkdId: number) =>
  areaCalls.post(`${ROUTES}RemoveStop`, { xlId, tkdId })

export const removeRouteCustomer = (xlId: number, dpId: number) =>
  areaCalls.post(`${ROUTES}RemoveCustom`, { xlId, dpId })

const STAFF = '/DeliveryPersonnel/'

/** Drivers of a group and an area whose names hold a text, with all groups and areas. */
export const driverOverview = async (
  asked: { code: number | string; area: string; sjName: string },
  settings?: CallSettings,
) => (await areaCalls.post<DriverOverview>(`${STAFF}selectDeliveryPersonnel`, asked, settings)).data

/** Without an id it is a new driver. */
export const saveDriver = (driver: Partial<DeliveryDriver>) =>
  areaCalls.post(`${STAFF}saveDeliveryPersonnelDetails`, driver, {
    once: driver.sjId ? undefined : `${driver.sjName} ${driver.sjTel}`,
  })

/** Who serves the self-service stores. */
export const storeDrivers = async (keyword: string, pageNum: number, pageSize: number) =>
  (await areaCalls.post<StoreDriver[]>(`${STAFF}selectStoreDriver`, { keyword, pageNum, pageSize }))
    .data

export const driverOptions = async (sjname: string) =>
  (await areaCalls.post<DriverOption[]>(`${STAFF}selectDriverOption`, { sjname })).data

/** `tomorrow`: 100 hands tomorrow's deliveries over, too. */
export const changeStoreDriver = (id: number, sjid: number, tomorrow: 100 | 101) =>
  areaCalls.post(`${STAFF}updateStoreDriver`, { id, sjid, tomorrow })

/** Orders of a delivery date that still have to be planned: 1 orders, 4 what was ordered in addition. */
export interface ScheduledOrder {
  id: number
  shopName: string
  time: string
  addr: string
  deliveryDate: string
  /** How far it is planned, and who drives. */
  state?: string
  /** The driver, once it has one. */
  sjid?: number
}
const SCHEDULING = 'other/scheduling/'
const listed = (ids: readonly number[]) => ids.join(',')

/** A shop may have ordered twice for one day. */
export const ordersToSchedule = async (psrq: string, type: number, settings?: CallSettings) => {
  const asked = { psrq, type }
  const { data } = await storeCalls.post<ScheduledOrder[]>(`${SCHEDULING}orders`, asked, settings)
  return toldApart(data ?? [], 'shopName', 'id')
}

export const deleteOrders = (ids: readonly number[]) =>
  storeCalls.post(`${SCHEDULING}delete`, { ids: listed(ids) })

export const scheduleOrders = (ids: readonly number[]) =>
  storeCalls.post(`${SCHEDULING}schedule`, { ids: listed(ids) })

export const assignDriver = (ids: readonly number[], sjid: number) =>
  storeCalls.post(`${SCHEDULING}driver`, { ids: listed(ids), sjid })

export const changeDeliveryDate = (id: number, psrq: string) =>
  storeCalls.post(`${SCHEDULING}date`, { id, psrq })

/** Who has delivered on a day, before it is handed in to be paid. */
interface RegistrationDay {
  rq: string
  list: RegisteredPerson[]
  /** Shops served, and what that costs. */
  zsc: Amount
  je: Amount
}
export interface RegisteredPerson {
  gzId: number
  ryName: string
  sjHm: string
  sc: Amount
  /** Fee, deduction and what is left of it. */
  sfGz: Amount
  kk: Amount
  yfGz: Amount
}
const REGISTRATION = 'other/deliveryRegistration/'

export const registrationDays = async (kssj: string, jssj: string) =>
  (await storeCalls.post<RegistrationDay[]>(`${REGISTRATION}list`, { kssj, jssj })).data

export const updateRegistration = (gzId: number, sfGz: Amount, kk: Amount) =>
  storeCalls.post(`${REGISTRATION}update`, { gzId, sfGz, kk })

export const deleteRegistration = (gzId: number) =>
  storeCalls.post(`${REGISTRATION}delete`, { gzId })
