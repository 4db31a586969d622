import { procedures, reportService } from '@/common/assumedServices'
import type { Period } from '@/common/period'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** Sales that were added up; only the names that were asked for are filled. */
export interface SalesGroup {
  day: string
  /** -1 for what was ordered in the app. */
  storeId: number
  storeName: string
  /** Bought there, or ordered ahead. */
  kindId: number
  kind: string
  merchantId: number
  merchantName: string
  industryId: number
  industryName: string
  categoryId: number
  categoryName: string
  goodsId: number
  goodsName: string
  spec: string
  order: number
  time: string
  clerk: string
  memberId: number | ''
  memberName: string
  paymentId: number
  payment: string
  campaign: string
  /** How many members bought something. */
  members: number
  orders: number
  quantity: number
  /** Jin. */
  weight: number
  amount: number
  rebate: number
  cost: number
  profit: number
}

/** What sales can be added up by. */
export type Grouping =
  | ('day' | 'store' | 'kind' | 'merchant' | 'industry' | 'category' | 'goods' | 'order')
  | ('clerk' | 'member' | 'payment' | 'campaign')

/** What narrows the sales down; empty for everything. */
export type Narrowed = Partial<
  Record<
    | `${'store' | 'kind' | 'merchant' | 'industry' | 'category' | 'goods' | 'member' | 'payment'}Id`
    | 'order'
    | 'clerk'
    | 'keyword',
    string | number
  >
> & {
  /** Leaves out what was ordered in the app. */
  inStores?: boolean
  /** Leaves out what nobody knows the buyer of. */
  ofMembers?: boolean
  /** Leaves out what took part in no campaign. */
  inCampaigns?: boolean
  /** Where the store stands. */
  communityId?: string | number
}

export const salesBy = (by: Grouping[], [startTime, endTime]: Period, narrowed: Narrowed = {}) =>
  reportService.post<SalesGroup[]>('statistics/sales', { by, startTime, endTime, ...narrowed })

type Text = `${'issuer' | 'coupon'}${'Id' | 'Name'}` | ('issueId' | 'telephone' | 'joined' | 'kind')
type Figure = 'renewed' | 'fee' | 'coupons' | 'used' | 'saved' | 'reward'
/** Records that were added up, or one of them. */
export type Group = Partial<SalesGroup & Record<Text, string | number> & Record<Figure, number>>

/** The same for whatever else is added up, level by level. */
export const groupsOf =
  (of: string) =>
  (by: string, [startTime, endTime]: Period, narrowed: object) =>
    reportService.post<Group[] | null>('statistics/groups', {
      of,
      by,
      startTime,
      endTime,
      ...narrowed,
    })

type Chosen = Record<string, string | number>

/** What a store had of one goods over a period, and what is missing. */
export interface StockDifference {
  xqname: string
  spname: string
  zuorikc: number
  chayi: number
  shouhuosl: number
  xiaoshousl: number
  shengyu: number
  pandian: number
  baosun: number
  dangqiankc: number
  /** The goods and the store. */
  n146: number
  n67: number
}
export const stockDifferences = ([startTime, endTime]: Period, chosen: Chosen) =>
  reportService.post<StockDifference[]>('statistics/stock', { startTime, endTime, ...chosen })

/** What stands on the shelves of a store now. */
export interface ShelfStock {
  id: number
  name: string
  spec: string
  unit: string
  stock: number
  place: string
  state: string
}
export const shelfStock = (chosen: Chosen) =>
  reportService.post<ShelfStock[]>('statistics/shelfStock', chosen)

/** How the stock of one goods in a warehouse came from one figure to the other. */
export interface WarehouseStock extends Record<'入库' | '出库' | '报损' | '盘点', number> {
  mcid: number
  name: string
  unit: string
  before: number
  after: number
}
export const warehouseStock = ([startTime, endTime]: Period, chosen: Chosen) =>
  reportService.post<WarehouseStock[]>('statistics/warehouseStock', {
    startTime,
    endTime,
    ...chosen,
  })

/** What the latest change did to the prices of one goods. */
export interface PriceChange {
  cphtId: number
  tydProductName: string
  guige: string
  商户: string
  /** Member price before and after. */
  hytq: number
  hyth: number
  /** Everyone else's. */
  fhytq: number
  fhyth: number
}

/** Of one day, for one merchant and major category or for all. */
export const priceChangesOn = (time: string, chosen: object) =>
  procedures.post<PriceChange[]>('/MerchantPriceAdjustmentDetail', { time, ...chosen })

/** What it costs each day to win customers, beside what they pay for delivery. */
export type DailyCost = { riqi: string } & Record<
  | ('zongke' | 'baoyoukehu' | 'buzubaoyoukehu' | 'yongquankehu')
  | ('yingshou' | 'shishou' | 'shishouzhanbi' | 'weishoubaoyoufei')
  | ('yinliubutie' | 'yongquanjine' | 'faquanjixiao' | 'heji' | 'zhanbi'),
  number
>
export const dailyCosts = ([startTime, endTime]: Period) =>
  reportService.post<DailyCost[]>('develop/dailyCost', { startTime, endTime })
