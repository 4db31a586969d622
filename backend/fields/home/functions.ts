import { money, sum } from '@/common/amount'
import { today } from '@/common/period'
import { type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { soldOrders } from '../../records/orders'
import { type FunctionNode, rightsOf } from '../../records/rights'
import type { Order } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

const leaves = (nodes: FunctionNode[]): FunctionNode[] =>
  nodes.flatMap(each => (each.children.length ? leaves(each.children) : [each]))

export default function functions(platform: Platform) {
  const menu = (member: Member) => (member.memberId ? rightsOf(platform).menuOf(member) : [])

  platform.on('member/menuList', async ({ member }) => menu(member))
  platform.on('member/menu/tree', async ({ member }) => menu(member))
  platform.on('member/menuDetail', async ({ data, member }) => {
    const groups = await menu(member)
    return groups.find(({ id }) => id === data.functionId)?.children ?? []
  })
  // Not those of the group that the tab opens with.
  platform.on('member/commonFunctions', async ({ member }) =>
    (await menu(member))
      .slice(1)
      .map(({ children }) => leaves(children)[0])
      .slice(0, 4),
  )
  platform.on('member/menuSearch', async ({ data, member }) => {
    if (!data.keyword) refuse('请输入服务功能名称')
    return leaves(await menu(member)).filter(({ name }) => name.includes(data.keyword))
  })

  const own = [
    { merchantId: 2001, merchant: '青禾蔬菜', industryId: 1, industryName: '生鲜' },
    { merchantId: 2002, merchant: '老周鲜肉铺', industryId: 1, industryName: '生鲜' },
    { merchantId: 2201, merchant: '湘味小馆', industryId: 2, industryName: '餐饮' },
    { merchantId: 2204, merchant: '春晖酒店', industryId: 3, industryName: '酒店' },
    { merchantId: 2205, merchant: '洁万家家政', industryId: 4, industryName: '家政' },
    { merchantId: 2206, merchant: '邻里百货', industryId: 5, industryName: '百货' },
  ]
  const { shop } = platform
  const demo = new Set(shop.shops)
  /** Whoever is approved later can be acted for, too. */
  const merchants = () => [
    ...own,
    ...shop.shops
      .filter(one => !demo.has(one))
      .map(({ shid, name, hyid, kind }) => ({
        ...{ merchantId: shid, merchant: name, industryId: hyid, industryName: kind },
      })),
  ]
  const merchantsOf = ({ account }: Member) =>
    ['supplier', 'manager'].includes(account) ? merchants() : []
  const merchant = (id: unknown) => merchants().find(({ merchantId }) => merchantId === Number(id))

  platform.on('business/switchMerchant', ({ member }) => merchantsOf(member))
  platform.on('business/selectInformation', ({ data }) => {
    const found = merchant(data.shId)
    return found ? [{ ...found, organizeId: 300 + found.merchantId }] : []
  })
  /** The orders of a merchant since a day that have been paid. */
  const paid = (id: unknown, since: string) =>
    soldOrders(shop, Number(id))
      .filter(({ placed }) => placed.slice(0, 10) >= since)
      .filter(({ state }) => !['unpaid', 'cancelled'].includes(state))
  const salesOf = (orders: Order[]) => sum(orders.map(({ amount }) => amount))
  platform.on('member/merchantSaleData', ({ data }) => {
    const id = Number(data.merchantId)
    if (!merchant(id)) return null
    const { stockOf } = supplierGoodsOf(platform)
    const goods = shop.offered().filter(({ shid }) => shid === id)
    return {
      todaySales: salesOf(paid(id, today())),
      pendingOrders: soldOrders(shop, id).filter(
        ({ state, merchantState }) => state === 'underWay' && merchantState === 101,
      ).length,
      shortGoods: goods.filter(one => stockOf(one) === 0).length,
    }
  })
  platform.on('storedealermanage/getmerchantbusinessreport', ({ data }) => {
    if (!merchant(data.supplierId)) return []
    const orders = paid(data.supplierId, `${today().slice(0, 7)}-01`)
    const refunded = orders.filter(({ state }) => state === 'refunded').length
    return [
      { name: '本月销售', value: money(salesOf(orders)) },
      { name: '本月订单', value: String(orders.length) },
      { name: '售后率', value: `${money((100 * refunded) / (orders.length || 1), 1)}%` },
    ]
  })
}
