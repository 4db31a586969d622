import { storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Brand, Id, StoredGoods } from './goodsRecord'

/** Asks a list call of the shelf for one goods alone. */
export const oneGoods = (mcid: Id, shid: Id = session.shid) => ({
  pageNum: 1,
  pageSize: 10,
  state: '',
  changxian: 1,
  shid,
  date: '',
  keys: '',
  mcid,
})

/** The goods' first way to be sold, if it has one. */
export async function specOf(cpmcid: Id) {
  const { data } = await storeCalls.form<{ productPriceVoList?: { cphtid: Id }[] | null } | null>(
    'business/listDetail',
    oneGoods(cpmcid),
  )
  return data?.productPriceVoList?.[0]?.cphtid
}

export async function brandsOf() {
  const { list } = await storeCalls.form('goods/brand', { shid: session.shid })
  return (list ?? []) as Brand[]
}

/** The master data of a goods. */
export async function storedGoods(cpid: Id) {
  const { list } = await storeCalls.form('goods/check', { cpid })
  return (list as StoredGoods[] | null)?.[0]
}
