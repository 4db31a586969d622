import { round } from '@/common/amount'
import { today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { findSpec, yuan } from './cart'
import { demoShelves, packagedGoods } from './demoShelves'
import { demoGoods } from './goods'
import type { Goods, Spec } from './shop'
import { offlineStores } from './stores'

/** A spec as one self-service store sells it. */
export interface StoreGoods {
  /** The same as `tydProductId` and `zzdcpId`. */
  n000069: number
  storeId: number
  /** What it is bought as: `findSpec(shop, cphtid)`. */
  cphtid: number
  mcid: number
  shid: number
  name: string
  spec: string
  unit: string
  img: string
  /** Whom its label names. */
  supplier: string
  /** Where it lies: 0 until somebody has given new goods a place, none for what is only ordered ahead. */
  hjId?: number
  /** The shelf whose words name its class, once it lies on another one. */
  kind?: number
  /** Its numbered place on that shelf. */
  place?: string
  weighed: boolean
  /** The number on the scale. */
  plu: number
  /** Yuan for one unit; members pay less while a sale lasts. */
  member: number
  usual: number
  sale?: { price: number; first: string; last: string }
  original: number
  /** Service fee, delivery fee, and what the store and the supplier add to the price, in yuan. */
  fwf: number
  baoyoufei: number
  dianButie: number
  shButie: number
  /** The terms that nobody may change now: 1 delivery fee, 2 service fee, 3 subsidy, 4 and 5 the same for non-members. */
  locked: Set<number>
  /** At most so many for one customer; the stock is kept between the other two. */
  mrxg: number
  bhsx: number
  bhxx: number
  /** The only figure of what the store has. */
  stock: number
  sjzt: typeof ON_SHELF | typeof OFF_SHELF
  /** 1 while it can be ordered ahead. */
  reserveSjzt: 1 | 2
}
/** Packed goods come in several sizes. */
export const sizedName = ({ weighed, name, spec }: StoreGoods) =>
  weighed ? name : `${name}(${spec})`

export const ON_SHELF = 30136
export const OFF_SHELF = 30138

/** The places of a shelf; letters that look like digits are left out. */
export const shelfPlaces = [...'123456789ABCDEFGHJKMNPQRSTUVWXYZ']

/** What the suppliers of fresh produce call the goods that lie on the stores' scales. */
const bought: Record<string, string> = {
  精品西兰花: '西兰花',
  本地螺丝椒: '螺丝椒',
  高山娃娃菜: '娃娃菜',
  沙地胡萝卜: '胡萝卜',
  现挖带泥洪湖粉糯莲藕: '莲藕',
  冷鲜五花肉: '五花肉',
  手工现剁猪肉馅: '后腿肉',
}

/** Shared by thousands of goods, which would take long to make with functions of their own. */
const memberPrice: PropertyDescriptor & ThisType<StoreGoods> = {
  enumerable: true,
  get() {
    const { sale, usual } = this
    return sale && sale.first <= today() && today() <= sale.last ? sale.price : usual
  },
  set(price: number) {
    this.usual = price
  },
}

function makeStoreGoods({ shop }: Platform) {
  const shelves = demoShelves()
  // A supplier may have renamed its goods before anybody opens a store.
  const first = [...demoGoods(), ...packagedGoods()]
  const all: StoreGoods[] = []
  const goodsOf = ({ mcid }: StoreGoods) => shop.goods.find(one => one.mcid === mcid)!
  const picture: PropertyDescriptor & ThisType<StoreGoods> = {
    enumerable: true,
    get() {
      return goodsOf(this).img
    },
  }

  function add(storeId: number, goods: Goods, spec: Spec, more: Partial<StoreGoods> = {}) {
    const place = offlineStores.findIndex(({ offlineStoreId }) => offlineStoreId === storeId)
    const n000069 = 600_000 + spec.cphtid + place * 1_000_000
    const { member = yuan((spec.usual || spec.prices.member) * spec.units), ...rest } = more
    const one = {
      n000069,
      storeId,
      cphtid: spec.cphtid,
      mcid: goods.mcid,
      shid: goods.shid,
      name: goods.name,
      spec: `${spec.smsl}${spec.smdw}`,
      unit: '件',
      supplier: shop.shops.find(({ shid }) => shid === goods.shid)?.name ?? '',
      weighed: false,
      plu: n000069 % 1000,
      usual: member,
      original: yuan(spec.prices.original * spec.units),
      fwf: 0.05,
      baoyoufei: 0,
      dianButie: 0,
      shButie: 0,
      locked: new Set(),
      mrxg: 10,
      bhsx: 60,
      bhxx: 5,
      stock: (n000069 % 9) * 3,
      sjzt: place ? OFF_SHELF : ON_SHELF,
      reserveSjzt: 1,
      ...rest,
    } as StoreGoods
    Object.defineProperties(one, { member: memberPrice, img: picture })
    all.push(one)
    return one
  }

  for (const [place, { offlineStoreId: storeId }] of offlineStores.entries()) {
    for (const kind of [101, 100] as const)
      for (const { hjId, goods: rows } of shelves[kind])
        for (const { number, name, spec, ...row } of rows) {
          // The union merchant's store weighs nothing.
          if (kind === 100 && place === 2) continue
          const { mcid } = first.find(one => one.name === (bought[name] ?? name))!
          const goods = shop.goods.find(one => one.mcid === mcid)!
          const spec = goods.specs.find(({ cphtid }) => cphtid === number + 40_000)
          add(storeId, goods, spec ?? goods.specs[0]!, {
            ...row,
            name,
            hjId,
            n000069: number + place * 10_000,
            plu: number % 1000,
            ...(kind === 100 && { weighed: true, spec: '1斤', unit: '斤' }),
            stock: (number % 9) * 3,
            sjzt: ON_SHELF,
          })
        }
    // What suppliers of fresh produce deliver there when it is ordered.
    const held = new Set(all.filter(one => one.storeId === storeId).map(({ cphtid }) => cphtid))
    if (place < 2)
      for (const goods of shop.fresh)
        for (const spec of goods.specs)
          if (!held.has(spec.cphtid)) add(storeId, goods, spec, { stock: 12 + place * 5 })
  }
  const next = new Map<string, number>()
  for (const one of all) {
    const shelf = `${one.storeId} ${one.hjId}`
    const place = next.get(shelf) ?? 0
    next.set(shelf, place + 1)
    // The newest store has not been set up.
    if (one.hjId && place < 20 && one.storeId !== 6003) one.place = shelfPlaces[place]
  }

  const find = (n000069: unknown) => all.find(one => one.n000069 === Number(n000069))
  const removed: StoreGoods[] = []
  /** What has its place in a store, on sale or not. */
  const heldAt = (storeId: unknown) =>
    all.filter(one => one.storeId === Number(storeId) && one.hjId)

  return {
    all,
    shelves: [
      ...Object.values(shelves).flatMap(list => list.map(({ hjId, hjmc }) => ({ hjId, hjmc }))),
      // Nothing lies there yet.
      ...['D1 端架', 'D2 冷柜', 'D3 堆头'].map((hjmc, place) => ({ hjId: 701 + place, hjmc })),
    ],
    add,
    /** Scales sell by the smallest unit, and at its price; all else goes as its supplier packs it. */
    weigh(one: StoreGoods, weighed: boolean) {
      if (one.weighed === weighed) return
      const { smsl, smdw, zxdw, units } = findSpec(shop, one.cphtid)!.spec
      const times = weighed ? 1 / units : units
      Object.assign(one, {
        weighed,
        spec: weighed && units > 1 ? `1${zxdw}` : `${smsl}${smdw}`,
        unit: weighed ? zxdw : '件',
        usual: round(one.usual * times, 3),
        original: round(one.original * times, 3),
        sale: one.sale && { ...one.sale, price: round(one.sale.price * times, 3) },
        shButie: round(one.shButie * times, 3),
        stock: Math.floor(round(one.stock / times, 3)),
      })
    },
    kindOf: ({ kind, hjId }: StoreGoods) => kind ?? hjId,
    /** What the supplier sells it as. */
    goodsOf,
    find,
    /** For calls that name the spec or the store beside the goods: all have to fit. */
    known(n000069: unknown, beside: { cphtid?: unknown; storeId?: unknown }) {
      const one = find(n000069) ?? refuse('没有这个商品')
      for (const name of ['cphtid', 'storeId'] as const)
        if (beside[name] !== undefined && one[name] !== Number(beside[name])) refuse('没有这个商品')
      return one
    },
    /** Orders and carts name what the store sells no more, too. */
    named: (n000069: unknown) =>
      find(n000069) ?? removed.find(one => one.n000069 === Number(n000069))!,
    remove(isGone: (goods: StoreGoods) => boolean) {
      removed.push(...all.filter(isGone))
      all.splice(0, all.length, ...all.filter(one => !isGone(one)))
    },
    /** What stands on the shelves of a store. */
    at: (storeId: unknown) => heldAt(storeId).filter(({ sjzt }) => sjzt === ON_SHELF),
    heldAt,
    /** One spec in every store that has it. */
    everywhere: (cphtid: unknown) => all.filter(one => one.cphtid === Number(cphtid)),
  }
}

/** What the self-service stores sell. */
export const storeGoodsOf = (platform: Platform) => platform.later(makeStoreGoods)
