import { type Call, type Platform, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { bigClasses } from '../../records/goods'
import type { Spec } from '../../records/shop'
import type { StoreGoods } from '../../records/storeGoods'
import { supplierGoodsOf } from '../../records/supplierGoods'

export const listOf = (text: unknown) => String(text ?? '').split(',')
/** Lists that travel side by side have an entry for each row. */
export function sideBySide(...lists: unknown[]) {
  const lengths = lists.map(list => (list === undefined ? 0 : listOf(list).length))
  if (new Set(lengths).size > 1) refuse('提交的数据不完整')
}
export const round = (value: number) => Math.round(value * 100) / 100
export const isIn = (state: unknown, spec: Spec) => !Number(state) || spec.state === Number(state)
export const bigNames = new Map(bigClasses.map(({ id, text }) => [id, text]))

/** The specs of suppliers' goods, as calls name them. */
export function specsOf(platform: Platform) {
  const { shop } = platform
  const suppliers = supplierGoodsOf(platform)
  const find = (cphtid: unknown) => findSpec(shop, Number(cphtid)) ?? refuse('没有这个规格')
  const findOwn = (cphtid: unknown, shid: unknown) => {
    const found = find(cphtid)
    suppliers.check(shid, found.goods)
    return found
  }

  const goodsOf = ({ data }: Call) =>
    shop.fresh.filter(({ shid }) => data.shid === 'All' || shid === Number(data.shid))
  /** Stores price what they weigh by the smallest unit, suppliers by the spec. */
  const unitsOf = ({ weighed, cphtid }: StoreGoods) => (weighed ? find(cphtid).spec.units : 1)
  return { find, findOwn, goodsOf, unitsOf }
}
