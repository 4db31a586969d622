/*
 * Supplies the shelf of general merchandise with its classes, states and pages of goods, and puts
 * goods or single methods on or off it. Each request reads the merchant from `session` when it is
 * made, so a source that was set up earlier still asks for the current one. Where a reading brings
 * no data, the answer is an empty list.
 */
import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Id } from './goodsRecord'
import { orderBy, sizedName, sorts } from './shelf'
import type { ShelfClass, ShelfSource } from './useShelf'

/** One way to sell a goods of general merchandise. */
export interface Method {
  n15069: Id
  n15146: Id
  status: Id
  gg: string
  noVipPrice?: Amount
  vipPrice?: Amount
  maifashuliangBig: Amount
  maifashuliangSmall: Amount
  danweiBig: string
  danweiSmall: string
}
export interface DailyGoods {
  n15146: Id
  productName: string
  merchantId: Id
  img?: string
  onShelfTime?: string
  noVipPrice: Amount
  stockNum: Amount
  list?: Method[] | null
}

export const dailyName = ({ productName, list }: DailyGoods) =>
  sizedName(
    productName,
    (list ?? []).map(({ gg }) => gg),
  )

export const dailyShelf: ShelfSource<DailyGoods> = {
  everything: '全部百货',
  sorts: sorts(5, 6),
  countsByClass: true,
  async classes() {
    const { data } = await storeCalls.get<ShelfClass[] | null>('/Department/Departmentxiaolei', {
      merchantId: session.shid,
    })
    return data ?? []
  },
  async states(subCategoryId) {
    const { data } = await storeCalls.get<
      { statusID: Id; statusName: string; munber: Amount }[] | null
    >('Department/getDepartmentStatus', { merchantId: session.shid, subCategoryId })
    // `munber` is spelled as the service sends it; the key has to stay that way.
    return (data ?? []).map(({ statusID: id, statusName: text, munber }) => ({
      id,
      text,
      count: munber,
    }))
  },
  // Answers with one page and no total, unlike the shelf of dishes, which gets everything at once.
  // Without a chosen state it sends 0.
  async rows({ state, classId, keyword }, pageNum, pageSize) {
    const { data } = await storeCalls.get<DailyGoods[] | null>('Department/DepartmentList', {
      merchantId: session.shid,
      statusId: state || 0,
      subCategoryId: classId,
      keyword,
      pageSize,
      pageNum,
    })
    return data ?? []
  },
  order: orderBy(row => [row.onShelfTime, row.noVipPrice, row.stockNum]),
}

export const GOODS = 1
export const METHODS = 2
/**
 * `type` says what the ids stand for, so goods and methods can't go in one call.
 */
export const shelveDaily = (id: Id[], state: 1 | 2, type: typeof GOODS | typeof METHODS) =>
  storeCalls.post('Department/Departmentxiajia', { id, state, shid: session.shid, type })
