import { oneGoods } from '@/common/oneGoods'
import { patiently } from '@/common/patiently'
import { type CallSettings, isExpired, REPEATED, saysRepeated, storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Brand, Id, StoredGoods } from './goodsRecord'

/** Any code is an answer, but not that the login has ended, or that the same was asked only just now. */
export const anyCode: CallSettings = {
  success: reply => !isExpired(reply) && !saysRepeated(reply),
  unsaid: REPEATED,
}

/** The ways in which a goods is sold. */
export async function specsOf(cpmcid: Id) {
  type Goods = { productPriceVoList?: { cphtid: Id }[] | null }
  const { data } = await patiently(() =>
    storeCalls.form<Goods | null>('business/listDetail', oneGoods(cpmcid)),
  )
  return (data?.productPriceVoList ?? []).map(({ cphtid }) => cphtid)
}

export async function brandsOf() {
  const { list } = await patiently(() => storeCalls.form('goods/brand', { shid: session.shid }))
  return (list ?? []) as Brand[]
}

/** The master data of a goods. It is read again before it goes back with a picture. */
export async function storedGoods(cpid: Id) {
  const { list } = await patiently(() => storeCalls.form('goods/check', { cpid }))
  return (list as StoredGoods[] | null)?.[0]
}
