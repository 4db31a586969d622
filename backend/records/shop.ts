/**
 * The company as buyers meet it: `platform.shop`. Everything that is sold on the platform stands here,
 * rooms, dishes and services too.
 */
export interface Shops {
  shops: Shop[]
  goods: Goods[]
  /** The goods of the start: figures of the past are drawn from them, whatever came later. */
  readonly firstGoods: readonly Goods[]
  /** Fresh produce has calls of its own; rooms, dishes and services are no part of them. */
  readonly fresh: Goods[]
  /** What buyers see, of one industry or of all: approved specs that are on the shelf. */
  offered(hyid?: number): Goods[]
  buyers: Buyer[]
  cart: CartLine[]
  /** The number of the newest cart line; none is given twice. */
  lastLine: number
  coupons: Coupon[]
  orders: Order[]
  /** Whom the present call is answered for, if it is a buyer, and for which place they order. */
  asker?: { kind: 'restaurant' | 'household'; htid?: number }
  /** The big classes of fresh produce to which staff have limited a merchant. */
  limits: Map<number, number[]>
  /** Goods that a merchant and a customer don't trade: 1 the customer's wish, 3 the merchant's. */
  blocks: { lhId: number; shId: number; htId: number; cpId: number; kind: number; lhsj: string }[]
  /** The merchant whose orders or goods a member looked at last. */
  desks: Map<number, number>
  /** How many orders have been placed since the start; their numbers follow from it. */
  placedOrders: number
  payments: Payment[]
  favourites: Favourite[]
}

export interface Shop {
  shid: number
  hyid: number
  name: string
  phone: string
  img: string
  /** What the shop is, in a word. */
  kind: string
  address: string
  longitude: number
  latitude: number
  /** Tenths of the price; 0 for none. */
  discount: number
  /** One range of hours, or two joined by " | ". */
  businessHours: string
  /** Its own classes of goods; fresh produce has those of the platform. */
  classes: { c1: number; B113: string }[]
  /** Member numbers of those who run it. */
  people?: string[]
  /** Staff have closed it, or its own people have hidden it: it sells nothing. */
  closed?: boolean
  /** Orders are taken on as they come. */
  automatic?: boolean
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
  /** Whether it is sent without a fee, once its supplier has said so. */
  free?: boolean
  /** Orders and carts still name it: what is deleted stays in the records. */
  deleted?: true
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
  /** What members pay once a discount is over. */
  usual?: number
  /** How many can still be ordered. */
  buhuo: number
  /** What there is, as long as something else decides how many can be ordered. */
  stock?: number
  /** 1 on the shelf, 2 off it. */
  state: 1 | 2
  /** 101 waits for its review, 100 approved, 102 refused. */
  review: 100 | 101 | 102
  deleted?: true
  /** To whom its supplier sells it, 100 or 101; to restaurants and households unless somebody has said so. */
  channels?: { restaurant: number; household: number; stores: number }
  /** The campaign that the spec takes part in. */
  hdname: string
  /** The part of its price that promoters earn, once somebody has set one. */
  promotion?: number
  /** What the campaign asks of members for one spec, in thousandths of a yuan. */
  offer?: {
    price: number
    /** How many each may take, and how many there are, of those paid since its start. */
    most?: number
    total?: number
    start?: string
  }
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

/** A line as it was ordered: it keeps its price, whatever the goods cost since. */
export interface OrderLine extends CartLine {
  /** Thousandths of a yuan for one spec. */
  price: number
  /** It was ordered past the usual cart, and the price is its campaign's. */
  special?: true
  /** What promoters earned of it on that day. */
  promotion?: number
  /** A coupon gives it, for what else was bought of its merchant. */
  gift?: true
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
  lines: OrderLine[]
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
  /** How many come to eat. */
  renshu?: number
  /** For how many a room is booked, and until when. */
  nights?: number
  leaving?: string
  /** For which shop it was placed, and where a driver brings fresh produce, whatever its buyer orders for by now. */
  htid?: number
  home: string
  /** Until when it is to be there. */
  latest: string
  /** Where somebody comes for it, and whom they meet there. */
  address?: string
  contactName?: string
  contactPhone?: string
  /** The courier company and the waybill, where a merchant has sent it so. */
  parcel?: { cpCode: string; expressOrderId: string }
  /** The self-service store where it is picked up, and what the buyer shows there. */
  storeId?: number
  pickupCode: string
  timeline: { time: string; text: string }[]
  /**
   * What each of its merchants has done: 100 accepted, 102 shipped, 101 only cancelled all of its own; the order is
   * new to the others.
   */
  taken: Record<number, 100 | 101 | 102>
}

/** What a provider is asked to take: `paymentsOf(platform).take(…)`. */
export interface Payment {
  orderNo: string
  /** What it pays, and the number of that record. */
  of: 'order' | 'storeOrder' | 'till' | 'card' | 'benefit' | 'topUp' | 'ride'
  id: number
  /** Yuan that the provider is to take. */
  amount: number
  state: 'open' | 'paid' | 'failed' | 'cancelled' | 'refunded'
  /** Yuan that it has given back. */
  refunded?: number
  /** What follows once the money has come. */
  paid?: (payment: Payment) => void
}

/** A shop that a member has kept, or one of its goods. */
export interface Favourite {
  memberId: number
  shid: number
  mcid?: number
}

/** What the ordering services know of a member. */
export interface Buyer {
  memberId: number
  /** 100 buys at member prices. */
  vipFlag: 100 | 101
  /** Yuan that pay the next orders; there is no other balance. It changes by `moveBalance`. */
  balance: number
  movements: { time: string; text: string; amount: number; balance: number }[]
  /** Days that the membership still lasts. */
  days: number
  /** The shop or private place that they order for, and where it is. */
  htid?: number
  address: string
  /** When and where the delivery is put down. */
  slot: { id: number; text: string }
  spot: string
  /** The self-service store, "" without one. */
  storeId: number | ''
}

export interface Coupon {
  id: number
  /** Whose it is; the `htid` of a place as long as no member orders for it. */
  memberId: number
  type: number
  /** -1: the platform's own. */
  merchantId: number
  tradeId: number | ''
  name: string
  notes: string
  /** Yuan; the picture of a gift. */
  amount: number
  img?: string
  /** From this goods total on; for the platform's coupons, from so many goods on. */
  threshold: number
  /** The platform's: from this goods total on, too. */
  least?: number
  /** For which class of the merchant's goods it is, big or small. */
  scope?: number
  /** What a gift is. */
  cphtid?: number
  /** Red packets: how often they can still be used, and whether taking one tells what is in it. */
  uses?: number
  random?: boolean
  /** Who gives it: it can be claimed while that runs, and by as many as there are coupons. */
  campaign?: { start: string; end: string; coupons?: number }
  until: string
  claimed: boolean
  chosen: boolean
  /** The order that it was used for; it can't be used again. */
  usedFor?: number
  /** Who of the staff has handed it out, when, whether it makes up for a complaint, from which package. */
  issued?: { ccno: string; uname: string; time: string; compensation?: true; groupId?: number }
  /** The web version sends its users to the app for it. */
  appOnly?: boolean
}
