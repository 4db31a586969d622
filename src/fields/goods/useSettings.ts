/*
 * Keeps two loads for one goods that don't wait for each other: its row from the shelf list, found
 * by both ids, and its recorded price changes. Until the list has answered, or when it has no row,
 * the goods is undefined, while the records begin as an empty list.
 */
import type { Amount } from '@/common/amount'
import { oneGoods } from '@/common/oneGoods'
import { storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import type { Id } from './goodsRecord'

/** One way to sell a goods, with what its delivery costs. */
export interface SpecCard {
  cphtid: Id
  shid: Id
  smsl: Amount
  smdw: string
  zxdj: Amount
  spjg: Amount
  byf: Amount
  byfmx: Amount
}
export interface ShelfGoods {
  mcid: Id
  shid: Id
  name: string
  kc?: Amount
  kcmc?: string
  ddw: string
  dsl: Amount
  xdw: string
  xsl: Amount
  state: Id
  isqy?: Id
  list?: SpecCard[] | null
}
export interface PriceRecord {
  cpmc?: string
  gg?: string
  tzqzdj?: string
  tzhzdj?: string
  shsj?: string
  sqr?: string
}

/** One goods of the shelf with its ways to be sold and its price changes. */
export function useSettings(mcid: Id, shid: Id) {
  const goods = useLoad(
    async () => {
      const { pageInfo } = await storeCalls.form('business/list', oneGoods(mcid, shid))
      return pageInfo?.list?.[0] as ShelfGoods | undefined
    },
    undefined as ShelfGoods | undefined,
  )
  const records = useLoad(async () => {
    // `data` may be null by its type and is passed on as it comes. The session's shid is asked for
    // here; the `shid` parameter only finds the goods.
    const { data } = await storeCalls.get<PriceRecord[] | null>('/business/getdptjjl', {
      shid: session.shid,
      sj: '',
      ssval: '',
      cpid: mcid,
    })
    return data
  }, [])
  return { goods, records }
}
