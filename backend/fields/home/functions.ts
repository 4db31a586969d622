/*
 * Answers the app's requests for a member's menu and for a merchant's sales figures. The menu
 * routes share one path: the groupType check, then the member's rights, which give a tree that is
 * returned whole, cut to one group, flattened or searched. The figures start from the orders a
 * merchant has sold, narrowed to a first day and to paid states, and are worked out anew on each
 * request.
 */
import { money, sum } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, type Platform, refuse } from '../../platform'
import { type AccountName, isGuest, type Member } from '../../records/accounts'
import { merchantsOf } from '../../records/merchants'
import { actedFor, soldAmount, soldOrders } from '../../records/orders'
import { type FunctionNode, rightsOf } from '../../records/rights'
import type { Order, Shop } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * A node without children is returned as it is, so an empty group counts as a leaf too.
 */
const leaves = (nodes: FunctionNode[]): FunctionNode[] =>
  nodes.flatMap(each => (each.children.length ? leaves(each.children) : [each]))

/** What each kind of user opens every day. */
const often: Record<AccountName, string> = {
  restaurant: 'myOrders jinhuodan shouhoufuwu youhuiquan',
  member: 'myOrders tiyandiangouwuche youhuiquan xiugaixinxiNew',
  supplier: 'scanCodeverification goodsshelvesnew jiagetiaozhengxin shopbuhuosummary3',
  store: 'tiyandian tiyandianshouhuo bendianbuhuo Inventorypandian',
  driver: 'saomapeisong ditumap sijiquhuo tongji',
  warehouse: 'factoryReceipt gongchangdabiaoqian dianfahuo facheindex',
  sales: 'externalInvestment qiangquansongquan xuanchuanindex meirixiadan',
  service: 'shouhouIndex quanshenqing huiyuanchaxun wendaliebiao',
  manager: 'jinrishuju onboardingAudit goodsreview paidan',
}

export default function functions(platform: Platform) {
  // Guests get an empty menu without any look at the rights.
  const menuOf = (member: Member) => (isGuest(member) ? [] : rightsOf(platform).menuOf(member))
  /** The app's menu is one of several. */
  const menu = ({ data, member }: Call) => (Number(data.groupType) === 30_018 ? menuOf(member) : [])

  platform.on('member/menuList', async call => menu(call))
  platform.on('member/menu/tree', async call => menu(call))
  // Looks among the top groups only. A functionId that sits deeper in the tree, or nowhere, gives
  // an empty list.
  platform.on('member/menuDetail', async call => {
    const groups = await menu(call)
    return groups.find(({ id }) => id === call.data.functionId)?.children ?? []
  })
  // The order comes from the account's list of names, not from the menu. A name that is missing
  // from the member's menu drops out, because flatMap swallows the empty list.
  platform.on('member/commonFunctions', async call => {
    const allowed = leaves(await menu(call))
    return often[call.member.account].split(' ').flatMap(name => {
      const found = allowed.find(({ component }) => component === name)
      return found ?? []
    })
  })
  platform.on('member/menuSearch', async call => {
    const { data } = call
    if (!data.keyword) refuse('请输入服务功能名称')
    /** A group's name stands for all that is in it. */
    const found = (nodes: FunctionNode[]): FunctionNode[] =>
      nodes.flatMap(one => (one.name.includes(data.keyword) ? leaves([one]) : found(one.children)))
    // The search stops at a group whose name matches, so a leaf in it that matches as well is not
    // listed twice.
    return found(await menu(call))
  })

  const { shop } = platform
  const { tradeOf } = merchantsOf(platform)
  const shown = ({ shid, name, hyid }: Shop) => ({
    merchantId: shid,
    merchant: name,
    industryId: hyid,
    industryName: tradeOf(hyid),
  })
  const merchant = (id: unknown) => shop.shops.find(({ shid }) => shid === Number(id))

  platform.on('business/switchMerchant', ({ member }) => actedFor(shop, member).map(shown))
  // Gives a list of one or of none. A shid of 2001 gets the organizeId 2301.
  platform.on('business/selectInformation', ({ data }) => {
    const found = merchant(data.shId)
    return found ? [{ ...shown(found), organizeId: 300 + found.shid }] : []
  })
  /** The orders of a merchant since a day that have been paid. */
  const paid = (id: unknown, since: string) =>
    soldOrders(shop, Number(id))
      .filter(({ placed }) => placed.slice(0, 10) >= since)
      .filter(({ state }) => !['unpaid', 'cancelled'].includes(state))
  // Refunded orders are dropped here and not in paid, because the monthly report still needs them
  // for its order count and its rate.
  const salesOf = (orders: Order[], id: unknown) =>
    sum(
      orders
        .filter(({ state }) => state !== 'refunded')
        .map(order => soldAmount(shop, order, Number(id))),
    )
  platform.on('member/merchantSaleData', ({ data }) => {
    const id = Number(data.merchantId)
    if (!merchant(id)) return null
    const { stockOf } = supplierGoodsOf(platform)
    const goods = shop.offered().filter(({ shid }) => shid === id)
    // Pending orders may be of any day, while the sales begin today. What has been taken is looked
    // up by merchant, so an order that another merchant took still counts as pending for this one.
    return {
      todaySales: salesOf(paid(id, today()), id),
      pendingOrders: soldOrders(shop, id).filter(
        ({ state, taken }) => state === 'underWay' && !taken[id],
      ).length,
      shortGoods: goods.filter(one => stockOf(one) === 0).length,
    }
  })
  platform.on('storedealermanage/getmerchantbusinessreport', ({ data }) => {
    if (!merchant(data.supplierId)) return []
    // The month's first day is built as text, since paid compares days as text.
    const orders = paid(data.supplierId, `${today().slice(0, 7)}-01`)
    // With 3 refunded out of 40 orders the rate is 100 * 3 / 40 = 7.5. Without orders the divisor
    // becomes 1, which gives 0 and not NaN.
    const refunded = orders.filter(({ state }) => state === 'refunded').length
    return [
      { name: '本月销售', value: money(salesOf(orders, data.supplierId)) },
      { name: '本月订单', value: String(orders.length) },
      { name: '售后率', value: `${money((100 * refunded) / (orders.length || 1), 1)}%` },
    ]
  })
}
