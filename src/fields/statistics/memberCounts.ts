/** Members that were won on a day, in a store, or in both. */
export interface MemberCount {
  rq?: string
  tydName?: string
  number: number
  hyf: number
  hhgmje: number
  kdj: number
  /** Who they are, for the service. */
  list: unknown
}
