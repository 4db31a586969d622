import type { Amount } from '@/common/amount'
import { buyersShop } from '@/common/buyersShop'
import { patiently } from '@/common/patiently'
import { type Moment, toDate } from '@/common/period'
import { type CallSettings, storeService } from '@/common/requests'
import type { OrderKeys, OrderLineKeys } from './orderEntries'

/** An order that has not been signed for; the service names its fields in Chinese. */
export interface InProgressOrder extends OrderKeys {
  zhjine: Amount
  订单状态: '待支付' | '已下单' | '已送达' | '已取消' | '已签收'
  下单时间: Moment
  /** Seconds until an unpaid order is cancelled. */
  定时取消时间: number
  商品金额: Amount
  商品数: number
  /** Paid with points. */
  小鱼干: Amount
  优惠总金额: Amount
  应付款: Amount
  /** In kilograms. */
  总重量: Amount
  /** Oldest first. */
  wl_list: OrderTimelineEntry[]
  ddmxlist: OrderShopGroup[][]
}

export interface OrderTimelineEntry {
  status: string
  time: string
  msg: string
  司机: string
  /** Empty as long as no driver is assigned. */
  司机电话: string
}

export interface OrderShopGroup {
  shmc: string
  shid: string | number
  商户电话: string
  gyslist: OrderGoodsLine[]
}

export interface OrderGoodsLine extends OrderLineKeys {
  cpmc: string
  smgg: string
  djname: string
  活动类型: string
  总价单价: string
  原价: Amount
  zhjine: Amount
  份数重量: string
  售后状态: '可申请' | '不可申请' | '待处理' | '已处理' | '驳回' | ''
}

/** The orders of one of the buyer's stores: the one that they order for, unless another is `given`. */
export async function ordersUnderWay(given?: string | number) {
  const htid1 = given ?? (await buyersShop())
  // Whoever has no store has no orders on their way to it.
  if (!htid1) return []
  const { list } = await storeService.form('orderdetail/orderdetail', { htid1 })
  const orders = ((list ?? []) as InProgressOrder[]).filter(order => order.订单状态 !== '已签收')
  const unpaid = orders.filter(order => order.订单状态 === '待支付')
  return orders.map(order => ({
    ...complete(order),
    along: unpaid
      .filter(({ ddid, ddhzid }) => ddhzid && ddhzid === order.ddhzid && ddid !== order.ddid)
      .map(({ ddid }) => ddid),
  }))
}

/** An order without a driver or goods yet comes without their lists. */
function complete(order: InProgressOrder): InProgressOrder {
  const ddmxlist = (order.ddmxlist ?? []).map(shops =>
    (shops ?? []).map(shop => ({ ...shop, gyslist: shop.gyslist ?? [] })),
  )
  return {
    ...order,
    wl_list: order.wl_list ?? [],
    ddmxlist,
    pieces: order.商品数,
    mixed: new Set(ddmxlist.flat().map(({ shid }) => shid)).size > 1,
  }
}

/** One of them by its number; none once it is done. */
export async function orderUnderWay(ddid: string, settings: CallSettings = {}) {
  const { data } = await patiently(() =>
    storeService.form<InProgressOrder[] | null>(
      '/allorder/jxz_orderlist',
      { status: 1056, ddid },
      settings,
    ),
  )
  return (data ?? []).map(complete)
}

export const payDeadline = (order: InProgressOrder) =>
  toDate(order.下单时间).getTime() + order.定时取消时间 * 1000
