import { spaced } from '@/common/spaced'
import { storeCalls } from './roadCalls'

/** A shop on a driver's run. */
export interface DriverStop {
  id: number
  /** The stop's place on the run, as its packages are marked: "3-6". */
  carNumber: string
  name: string
  code: string
  address: string
  /** How the shop is found. */
  remark: string
  /** The self-service store that the stop belongs to. */
  shopname: string
  latestDeliveryTime: string
  state: number
  stateName: string
  lon: number | string
  lat: number | string
  /** Missing packages. */
  quehuosl: number
  /** Goods are to be brought back. */
  isRetrieve: '是' | '否'
  /** Filled once the delivery has been settled. */
  n15559: string
  shopPhone: string
}

interface StopHeader extends DriverStop {
  /** The shop's owner. */
  tel: string
  /** Who looks after the shop. */
  phone: string
}

export interface DriverPackage {
  n15535id: number
  n15536id: number
  n15538id: number
  state: number
  /** The state of the package's stop. */
  driverState: number
  cpmc: string
  tupian: string
  hjbh: string | number
  sl: string | number
  dw: string
  /** Actual weight. */
  sz: string | number
  tkr: string
  tksj: string
  /** 1 once the driver has reported that it is not there. */
  quehuosl?: number | string | null
}

/** Waiting for departure. */
const LOADED = 1611
const DELIVERED = 1613
const TICKED = 101
const NOT_TICKED = 100

export const isLoaded = ({ state }: Pick<DriverStop, 'state'>) => Number(state) === LOADED
export const isDelivered = ({ state }: Pick<DriverStop, 'state'>) => Number(state) === DELIVERED
export const isTicked = ({ state }: DriverPackage) => Number(state) === TICKED
/** Goods that the shop returns go along. */
export const bringsBack = ({ isRetrieve }: Pick<DriverStop, 'isRetrieve'>) => isRetrieve === '是'
/** Reported as not there, and not found since. */
export const isMissing = (one: DriverPackage) => !isTicked(one) && Number(one.quehuosl) > 0
export const packageSize = ({ sl, dw, sz }: DriverPackage) =>
  spaced(`${sl ?? ''}${dw ?? ''}`, sz && `${sz}斤`)
/** A shop's basket may hold two sizes of one goods. */
export const packageName = (one: DriverPackage) =>
  spaced(`${one.hjbh ?? ''}号筐`, one.cpmc, packageSize(one))
/** Nothing about a delivered stop's packages can change. */
export const isLocked = ({ driverState }: DriverPackage) => isDelivered({ state: driverState })

/** After a tick: the second half of a double tap neither takes it back nor meets what has moved there. */
export const DOUBLE_TAP = 300

export const tickState = (ticked: boolean) => (ticked ? TICKED : NOT_TICKED)

/** Loads whose failure the screen itself tells. */
export const quietCalls = storeCalls.with({ refused: false })

/** `calls`: those that tell a refusal, where no screen does. */
export const driverStops = async (calls = quietCalls) =>
  (await calls.post<DriverStop[]>('/driver/godeliverylist')).data

export const stopHeader = async (id: string) =>
  (await quietCalls.post<StopHeader>('/driver/detailsShop', { id })).data

/** The packages of a stop; `type` 2 is the list with all details. */
export const stopPackages = async (id: string | number, type?: 1 | 2) =>
  (await quietCalls.post<DriverPackage[]>('/driver/codeList', { id, type })).data

/** How many packages of a stop the driver has ticked. */
export interface PackageCount {
  /** The stop's id. */
  psid: number
  carNumber: string
  total: number
  clicked: number
  notClicked: number
}

/** What a map shows of a shop or store. */
export interface MapStop {
  id: number | string
  /** Where several lead to one shop. */
  shop?: number | string
  lon: number | string
  lat: number | string
  /** Its number, and the text of its sign unless that has one of its own. */
  label: string
  sign?: string
  name: string
  state: string
  done?: boolean
  /** Something else is left to do there, though it is done. */
  awaits?: boolean
  address: string
  remark?: string
  phone?: string
  latest?: string
}
