import { type Amount, money, moneyText, round, times } from '@/common/amount'
import { baseImgUrl } from '@/common/config'
import { HOTEL, openGoods } from '@/common/industries'
import { matches } from '@/common/matches'
import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { dateText, daysBetween } from '@/common/period'
import { type CallSettings, reportService } from '@/common/requests'
import { session } from '@/state/session'
import { modeBought } from './goods'
import { isFresh } from './openCart'
import type { OrderKeys } from './orderEntries'

/** One goods of an order as its detail shows it. */
export interface AllOrderDetailLine {
  /** The order line. */
  n15071C1: string | number
  productName: string
  img?: string
  cpmcId?: number
  cphtId: number
  /** 1 in restaurant purchase. */
  operator?: number | string
  num: Amount
  /** So much of a unit in one portion. */
  normNum?: Amount
  unit?: string
  norms?: string
  /** Of the line, and of one unit: for members, for others, in a campaign. */
  hyzj?: Amount
  vipPrice?: Amount
  fhyzj?: Amount
  noVipPrice?: Amount
  activityTotalPrice?: Amount
  activityPrice?: Amount
  status?: string
  /** 2: taken off the shelf. */
  shelvesFlag?: number | string
  sellType?: number | string
  baseStock?: Amount
}

export interface AllOrderDetail {
  orderMessageVo: {
    orderId: string | number
    tradeId: string | number
    productNum?: number | string
    operator?: number | string
    takeTaxiOrderId?: string
    vipId?: string | number
    buyerTel?: string
    status?: string
    /** The courier company and the waybill. */
    cpCode?: string
    expressOrderId?: string
    /** From when to when a room is booked, and for when a service: as the booking calls name them. */
    startDate?: string
    deadLine?: string
    riqi?: string
  }
  orderProductMessageVos: AllOrderDetailLine[]
  personalMessageVo: {
    merchantId?: string | number
    merchantName?: string
    /** Opening hours or a name. */
    contacts?: string
    tel?: string
    address?: string
    longitude?: Amount
    latitude?: Amount
  }
}

/** What the services call a line whose money has gone back. */
export const REFUNDED = '已退款'
/** That all of an order went back, services say only line by line. */
export const statusOf = (status?: string, lines?: readonly { status?: string }[] | null) =>
  lines?.length && lines.every(line => line.status === REFUNDED) ? REFUNDED : status

/** An order by its number; undefined when there is none. */
export async function readOrder(
  orderId: string | number,
  settings?: CallSettings,
): Promise<AllOrderDetail | undefined> {
  const { data } = await patiently(() =>
    reportService.get<Partial<AllOrderDetail> | null>(
      'allOrder/orderDetail',
      { orderId },
      settings,
    ),
  )
  const { orderMessageVo, orderProductMessageVos, personalMessageVo } = data ?? {}
  if (!orderMessageVo && !personalMessageVo && !orderProductMessageVos?.length) return undefined
  const lines = orderProductMessageVos ?? []
  const message = orderMessageVo ?? { orderId, tradeId: '' }
  return {
    orderMessageVo: { ...message, status: statusOf(message.status, lines) },
    orderProductMessageVos: lines,
    personalMessageVo: personalMessageVo ?? {},
  }
}

/** What it holds, as carts are asked for it. */
export const specsIn = (order?: AllOrderDetail | null) =>
  order?.orderProductMessageVos.map(({ cphtId }) => cphtId).join()

/** At which prices it was bought: what is under way doesn't tell in its list. */
export async function pricesOf({ mode, hyid, ddid }: OrderKeys, known?: AllOrderDetail | null) {
  if (mode || !isFresh(hyid)) return mode
  const order = known ?? (await readOrder(ddid))
  return modeBought(order?.orderMessageVo)
}

/** It was ordered at prices of a campaign, which the usual cart doesn't know. */
export const isSpecial = (order?: AllOrderDetail) =>
  Boolean(order?.orderProductMessageVos.some(line => Number(line.activityTotalPrice)))

/** A line for a ride, or for what is eaten or used on the spot, has no goods behind it. */
export const isOnSpot = ({ productName, cpmcId }: AllOrderDetailLine) =>
  !cpmcId || matches(productName, '到店消费')

const queryOf = (line: AllOrderDetailLine, hyid: string | number) => ({
  mcid: line.cpmcId ?? '',
  cphtid: line.cphtId,
  hyid,
  titleName: Number(hyid) === 1 ? modeBought(line) : undefined,
  mcname: line.productName,
  img: baseImgUrl + (line.img ?? ''),
  ccno: session.info.ccno,
})
/** `vipId` has shared the order. With their own number beside it, whoever looks at it would count as the sharer. */
export function openLine(line: AllOrderDetailLine, hyid: string | number, vipId?: string) {
  if (isOnSpot(line)) return undefined
  const goods = queryOf(line, hyid)
  return openGoods(vipId ? { ...goods, ccno: undefined, vipId } : goods)
}

const RIDE = 67
/** The page that a shared line opens. */
export function lineLink(line: AllOrderDetailLine, hyid: string | number, vipId?: string | number) {
  if (Number(hyid) === RIDE) return { address: '/pages/webViewFives/dache', query: {} }
  const pages: Record<string, string> = {
    1: '/pages/index/shangpinxiangqing',
    3: '/pages/jiudian/jiudianshangpinxiangqing',
    4: '/pages/houseKeeping/houseKeepingDetial',
  }
  return {
    address: pages[hyid] ?? '/pages/index/dineshangpinxiangqiang',
    query: { ...queryOf(line, hyid), ...(vipId && { vipId }) },
  }
}

/** A room costs so much for all of its nights, where its own page names the price of one. */
function nightsOf({ tradeId, startDate, deadLine }: Partial<AllOrderDetail['orderMessageVo']>) {
  if (Number(tradeId) !== HOTEL || !startDate || !deadLine) return ''
  const nights = daysBetween(dateText(startDate), dateText(deadLine))
  return nights > 1 ? `·${nights}晚` : ''
}

/** The price lines of an order line: of all of it and, when that is another figure, of one unit. */
export function linePrices(
  line: AllOrderDetailLine,
  order: Partial<AllOrderDetail['orderMessageVo']> = {},
) {
  const amount = round(times(line.normNum ?? 1, line.num), 3)
  const nights = nightsOf(order)
  const size = `${amount === 1 ? '' : amount}${line.unit ?? ''}${nights}`
  const text = (whole?: Amount, each?: Amount) =>
    `¥${moneyText(whole)}/${size}${Number(each) && money(each) !== money(whole) ? `|¥${money(each)}/${line.norms ?? ''}${nights}` : ''}`
  return [
    { label: '活动价:', text: text(line.activityTotalPrice, line.activityPrice) },
    { label: '会员价:', text: text(line.hyzj, line.vipPrice) },
    { label: '原\u2003价:', text: text(line.fhyzj, line.noVipPrice) },
  ].slice(Number(line.activityTotalPrice) ? 0 : 1)
}

export const openParcel = ({ orderMessageVo: order, personalMessageVo: who }: AllOrderDetail) =>
  openPage('/pages/logistics', { code: order.cpCode, id: order.expressOrderId, tel: who.tel })
