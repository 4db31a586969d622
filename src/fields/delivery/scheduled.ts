import type { DriverPackage } from './stops'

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
