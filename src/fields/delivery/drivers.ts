import { url_2 } from '@/common/config'

export interface DeliveryDriver {
  sjId: number
  sjName: string
  sjTel: string
  /** A short mark after the name. */
  sftz: string
  /** Where they live. */
  address: string
  /** How many shops they usually serve, and can serve at most. */
  min: number | string
  max: number | string
  /** One of `driverStates`. */
  state: number
  /** 100: they are told of new runs. */
  tz: 100 | 101
  /** How far from home they drive. */
  km: number | string
  /** When they clock in at the latest. */
  qcdk: string
}

const LEFT = 4
export const hasLeft = ({ state }: Partial<DeliveryDriver>) => Number(state) === LEFT
export const driverStates = [
  { value: 1, text: '在岗' },
  { value: 2, text: '休息' },
  { value: 3, text: '请假' },
  { value: LEFT, text: '离职' },
]
/** Why somebody can't drive now; nothing for those on duty. */
export const awayText = ({ state }: DeliveryDriver) =>
  driverStates.find(({ value }) => value > 1 && value === Number(state))?.text

export interface DriverOverview {
  tabs: { title: string; num: number; code: number | string }[]
  areas: { area: string; count: number }[]
  list: DeliveryDriver[] | null
}

/** A self-service store and who serves it. */
export interface StoreDriver {
  id: number
  communityName: string
  communityAddress: string
  longitude: number | string
  latitude: number | string
  sjname: string
}

export interface DriverOption {
  sjid: number
  sjname: string
  mainname: string
}

/** Where new drivers sign up, in the web version. */
export const joinLink = `${url_2}#/pages/diqusuodin/peisongyuan/xinbanxinzengsiji2`
