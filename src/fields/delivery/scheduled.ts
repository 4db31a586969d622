import { sid } from '@/common/config'
import { type DriverPackage, quietCalls } from './stops'

/** A shop of a scheduled run. */
export interface ScheduledStop {
  pdrid?: number
  /** When it was delivered. */
  sdsj?: string
  /** Its number. */
  bh?: string
  dpmc?: string
  address?: string
  /** Where the shop is found. */
  xrms?: string
  /** When it wants its goods. */
  sjd?: string
  sijitel?: string
  tel?: string
  phone?: string
  /** Kinds of goods, and how many of them are complete. */
  zjgs?: number
  zjwcgs?: number
  data2?: DriverPackage[]
}

/** `asked`: the day as `psrq`, and a part of the shop's `name`. */
export const scheduledStops = async (page: number, page_size: number, asked: object) =>
  (
    await quietCalls.post<ScheduledStop[]>('/other/scheduling/list', {
      ...asked,
      page,
      page_size,
      ssid: Number(sid),
    })
  ).data
