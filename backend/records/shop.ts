import { type Buyer, demoBuyers } from './buyers'
import { type Coupon, demoCoupons } from './coupons'
import { demoGoods } from './goods'
import { industryGoods, industryShops } from './industryShops'

/** What the ordering services share: each backend starts with its own. */
export const createShop = () => ({
  shops: [...demoShops(), ...industryShops()],
  goods: [...demoGoods(), ...industryGoods()],
  /** Fresh produce has calls of its own; rooms, dishes and services are no part of them. */
  get fresh(): Goods[] {
    return this.goods.filter(({ hyid }) => hyid === 1)
  },
  buyers: demoBuyers() as Buyer[],
  cart: [] as CartLine[],
  /** The number of the newest cart line; none is given twice. */
  lastLine: 0,
  coupons: demoCoupons() as Coupon[],
  orders: [] as Order[],
  payments: [] as Payment[],
  favourites: demoFavourites(),
})
export type Shops = ReturnType<typeof createShop>

export interface Shop {
  shid: number
  hyid: number
  name: string
  phone: string
  img?: string
  /** What the shop is, in a word. */
  kind?: string
  address?: string
  longitude?: number
  latitude?: number
  /** Tenths of the price; 0 for none. */
  discount?: number
  /** One range of hours, or two joined by " | ". */
  businessHours?: string
  classes?: { c1: number; B113: string }[]
}

export interface Goods {
  mcid: number
  shid: number
  hyid: number
  bigClass: number
  smallClass: number
  name: string
  img: string
  specs: Spec[]
}

export interface Spec {
  cphtid: number
  /** The spec as it is sold: 5 斤, 1 箱. */
  smsl: number
  smdw: string
  /** The smallest unit, and how many of them make one spec. */
  zxdw: string
  units: number
  /** Thousandths of a yuan for one smallest unit. */
  prices: Record<PriceKind, number>
  buhuo: number
  /** The campaign that the spec takes part in. */
  hdname: string
}

export type PriceKind = 'member' | 'original' | 'purchase'

export interface CartLine {
  gwcid: number
  memberId: number
  cphtid: number
  shuliang: number
  /** 100 while the line is selected. */
  sfgx: 100 | 101
  day: 'tomorrow' | 'afterTomorrow'
  /** The package that the line came with. */
  activityId?: number
}

/** One record feeds every shape in which the services answer an order. */
export interface Order {
  ddid: number
  /** Orders that were placed and paid together. */
  ddhzid: number
  memberId: number
  hyid: number
  /** 1 in restaurant purchase. */
  operator?: 1
  shid: number
  lines: CartLine[]
  state: 'unpaid' | 'underWay' | 'delivered' | 'done' | 'refunded' | 'cancelled'
  placed: string
  deadline: string
  /** Yuan: the goods when they were ordered, less the coupons, and what the balance gives of that. */
  goodsTotal: number
  amount: number
  balance: number
  coupons: Coupon[]
  remark: string
  /** The day for which a table, a delivery or a service is wanted. */
  visit?: string
  timeline: { time: string; text: string }[]
  /** For its merchant: 100 accepted, 102 shipped, otherwise new. */
  sellerState?: 100 | 102
}

export interface Payment {
  orderNo: string
  ddid: number
  /** Yuan that the provider is to take. */
  amount: number
  state: 'open' | 'paid' | 'failed' | 'cancelled' | 'refunded'
}

/** A shop that members have kept, or one of its goods. */
export interface Favourite {
  shid: number
  mcid?: number
}

const demoFavourites = (): Favourite[] => [
  { shid: 2001 },
  { shid: 2002 },
  { shid: 2003 },
  { shid: 2001, mcid: 10_004 },
  { shid: 2001, mcid: 10_015 },
  { shid: 2001, mcid: 10_041 },
]

const demoShops = (): Shop[] =>
  [
    [2001, '青禾蔬菜', '13800002001'],
    [2002, '老周鲜肉铺', '13800002002'],
    [2003, '王记豆制品', '13800002003'],
    [2004, '农家禽蛋', '13800002004'],
    [2005, '洞庭水产', ''],
    [2006, '粮满仓粮油', '13800002006'],
  ].map(([shid, name, phone]) => ({ shid, hyid: 1, name, phone }) as Shop)
