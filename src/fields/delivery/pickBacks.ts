import { storeCalls } from './roadCalls'

/** Goods that a customer has returned, to be fetched from the shop. */
export interface PickBackEntry {
  id?: string | number
  dpmc: string
  dz: string
  cpmc: string
  xiadanje: string | number
  xiadansj: string
  shouhousj: string
  quhuistateid: number
  weidu: number | string
  jingdu: number | string
  /** The front of the shop, how it is found, and how it wants its deliveries. */
  mentouzhao?: string
  dzms?: string
  psyq?: string
  songhuosj?: string
  chehao?: string
  /** The shop's owner, and who looks after it. */
  tel?: string
  phone?: string
  goods?: ReturnedGoods[] | null
}

export interface ReturnedGoods {
  id: number | string
  cpmc: string
  cptp?: string
  /** How many are to be fetched. */
  ddsl?: string | number
  dw?: string
  xiadansj?: string
  /** Who has handled the case, and why the goods come back. */
  chuliren?: string
  shouhouyy?: string
}

/** An entry may name its goods only in a text: then that is what is fetched. */
export const returnedGoods = ({ goods, cpmc, xiadansj }: PickBackEntry): ReturnedGoods[] =>
  goods?.length ? goods : cpmc ? [{ id: cpmc, cpmc, xiadansj }] : []

/** Tells entries apart, also those without an id. */
export const keyOf = ({ id, dpmc, shouhousj, cpmc }: PickBackEntry) =>
  String(id ?? `${dpmc} ${shouhousj} ${cpmc}`)

const FETCHED = 100
const TO_FETCH = 101
export const isFetched = ({ quhuistateid }: PickBackEntry) => Number(quhuistateid) === FETCHED
export const isToFetch = ({ quhuistateid }: PickBackEntry) => Number(quhuistateid) === TO_FETCH

/** These services may leave the code out, or use 100. */
const pickBackCalls = storeCalls.with({
  success: ({ code }) => code === undefined || [100, 200].includes(Number(code)),
})
export const pickBacks = async (list: 'quhuilb' | 'quhuidt') =>
  (await pickBackCalls.post<PickBackEntry[]>(`shouhouquhui/${list}`)).data
