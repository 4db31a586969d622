import type { Amount } from '@/common/amount'
import { askAndSend } from '@/common/askAndSend'
import { toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { mayReplace } from '@/common/mayReplace'
import { CallError, storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Id } from './goodsRecord'
import { orderBy, sizedName, soldClasses, sorts } from './shelf'
import type { ShelfSource } from './useShelf'

export const UNLIMITED = 1683
export const LIMITED = 1684

/** A restaurant's goods with its only spec; either id may be several, joined by commas. */
export interface Dish {
  cpmcId: string
  cphtId: string
  productName: string
  img?: string
  norms?: string
  status: Id
  onShelfTime?: string
  noVipPrice: Amount
  vipPrice?: Amount
  sellType: Id
  stockNum: Amount
}

export const dishName = ({ productName, norms }: Pick<Dish, 'productName' | 'norms'>) =>
  sizedName(productName, [norms])

export const isUnlimited = ({ sellType }: Pick<Dish, 'sellType'>) => Number(sellType) === UNLIMITED

export const dineShelf: ShelfSource<Dish> = {
  everything: '全部菜品',
  sorts: sorts(5, 6),
  classes: soldClasses,
  countsByClass: true,
  whole: true,
  async states(subCategoryId) {
    const { data } = await storeCalls.get<{ name: string; num: Amount; statusId: Id }[] | null>(
      'eating/productStatusList',
      { merchantId: session.shid, subCategoryId },
    )
    return (data ?? []).map(({ name, num, statusId }) => ({ text: name, count: num, id: statusId }))
  },
  async rows({ state, classId, keyword }) {
    const { data } = await storeCalls.get<Dish[] | null>('eating/productList', {
      merchantId: session.shid,
      statusId: state,
      subCategoryId: classId,
      keyword,
    })
    const rows = data ?? []
    return { rows, total: rows.length }
  },
  order: orderBy(row => [
    row.onShelfTime,
    row.noVipPrice,
    isUnlimited(row) ? Number.POSITIVE_INFINITY : row.stockNum,
  ]),
}

/** Asks how much there is of a goods by now, in whole numbers, and sends it. */
export const askStock = (name: string, send: (stock: string) => Promise<unknown>) =>
  askAndSend(
    `${name ?? ''} 输入库存数量`,
    { figure: true },
    stock => !/^\d+$/.test(stock) && (stock ? '库存只能是整数' : '请输入数量'),
    send,
  )
/** Something may have been sold since it was counted, or a colleague has counted, too. */
export const mayReplaceStock = (name: string, stock: string, seen: Amount, now: Amount) =>
  mayReplace({
    name: `${name ?? ''}的库存`,
    typed: { stock },
    now: { stock: now },
    known: [{ stock: seen }],
  })
export const setDishStock = (ids: (string | number)[], stockNum: string) =>
  storeCalls.form('eating/updateStock', { cpmcIds: ids, stockNum })
/** One by one: a goods may bring several. */
export const idsOf = (ids: readonly Id[]) => ids.join().split(',').filter(Boolean)
/** Without a spec is what a creation that broke off has left: it can't be sold yet. */
export async function shelveDishes(
  dishes: readonly Pick<Dish, 'cphtId' | 'productName' | 'norms'>[],
  status: 1 | 2,
) {
  const begun = dishes.filter(({ cphtId }) => !cphtId).map(dishName)
  const cphtId = idsOf(dishes.map(dish => dish.cphtId))
  if (!begun.length || (status === 2 && cphtId.length))
    return storeCalls.post('offline/product/reserve/onOffShelf', { cphtId, status })
  const advice = status === 2 ? '不用下架' : '请先编辑，填好价格'
  toast(`${firstNames(begun, 2, '个商品')}还没有建完，${advice}`, 4000)
  throw new CallError('refused', '')
}
