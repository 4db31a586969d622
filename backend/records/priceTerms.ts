import { shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import { findSpec, yuan } from './cart'
import { timeText } from './orders'
import type { Goods, PriceKind, Spec } from './shop'
import { type StoreGoods, storeGoodsOf } from './storeGoods'

/** What a supplier and the platform have agreed on one spec; yuan for the whole spec. */
interface PriceTerms {
  settlement: number
  /** What a competitor asks for one base unit, and its commission in percent. */
  competitor: number
  ratio: number
  subsidy: number
  /** Points that come with it. */
  fishEgg: number
  weighed: 100 | 101
  overnight: number
  hot: 0 | 100
  channels: { restaurant: number; household: number; stores: number }
  /** What comes into force on a day to come; 0 stays as it is. */
  scheduled: Change[]
}
interface Change {
  id: number
  riqi: string
  jsjs: number
  yuanjia: number
  vip: number
  /** Who has booked it. */
  by: string
}
/** Yuan for the whole spec. */
interface Prices {
  settlement: number
  member: number
  original: number
}
interface PriceRecord {
  shid: number
  mcid: number
  cphtid: number
  cpmc: string
  gg: string
  tzqzdj: string
  tzhzdj: string
  shsj: string
  sqr: string
  /** All prices of the spec, the one that was changed among them. */
  before: Prices
  after: Prices
}
const round = (value: number) => Math.round(value * 100) / 100

function makeTerms(platform: Platform) {
  const { shop } = platform
  const stores = storeGoodsOf(platform)
  const terms = new Map<number, PriceTerms>()
  const records: PriceRecord[] = []
  let lastId = 0

  const demo = ({ mcid }: Goods, spec: Spec): PriceTerms => {
    const purchase = yuan(spec.prices.purchase * spec.units)
    spec.channels = { restaurant: 100, household: 100, stores: 101 }
    return {
      settlement: round(purchase * 0.86),
      competitor: mcid % 5 ? round(yuan(spec.prices.purchase) * 1.08) : 0,
      ratio: 8,
      subsidy: mcid % 4 ? 0 : 0.1,
      fishEgg: 0,
      weighed: spec.zxdw === '斤' ? 100 : 101,
      overnight: 101,
      hot: mcid % 9 ? 0 : 100,
      channels: spec.channels,
      scheduled: [],
    }
  }
  const of = (goods: Goods, spec: Spec) => {
    if (!terms.has(spec.cphtid)) terms.set(spec.cphtid, demo(goods, spec))
    return terms.get(spec.cphtid)!
  }
  const exact = new WeakMap<object, Record<string, { exactly: number; shown: number }>>()
  /** Sets a price by what it was before it was rounded or raised, unless somebody else has set it since. */
  function follow<Field extends string>(
    prices: Record<Field, number>,
    field: Field,
    factor: number,
    show: (exactly: number) => number,
  ) {
    const known = exact.get(prices) ?? {}
    const last = known[field]
    const exactly = factor * (last?.shown === prices[field] ? last.exactly : prices[field])
    prices[field] = show(exactly)
    exact.set(prices, { ...known, [field]: { exactly, shown: prices[field] } })
  }
  const api = {
    of,
    ofSpec(cphtid: number) {
      const { goods, spec } = findSpec(shop, cphtid)!
      return of(goods, spec)
    },
    /** What the supplier got for a spec at that time, whatever has become of the price since. */
    settlementAt(time: string, goods: Goods, spec: Spec) {
      const since = records.filter(({ cphtid, shsj }) => cphtid === spec.cphtid && shsj > time)
      return since.at(-1)?.before.settlement || of(goods, spec).settlement
    },
    /** What the supplier gets for one of what a store sells: scales sell by the unit, not by the spec. */
    settlementOf(one: StoreGoods) {
      const { goods, spec } = findSpec(shop, one.cphtid)!
      return round(of(goods, spec).settlement / (one.weighed ? spec.units : 1))
    },
    /** What the platform asks for that, whatever the store has made of it: who orders ahead pays it. */
    platformPrice({ cphtid, weighed }: StoreGoods, kind: PriceKind) {
      const { prices, units } = findSpec(shop, cphtid)!.spec
      return round(yuan(prices[kind] * (weighed ? 1 : units)))
    },
    records,
    /** Books prices for a day to come: what was booked for it before goes on beside them. */
    book(
      goods: Goods,
      spec: Spec,
      riqi: string,
      prices: Partial<Pick<Change, 'jsjs' | 'yuanjia' | 'vip'>>,
      by: string,
    ) {
      const held = of(goods, spec)
      const before = held.scheduled.find(change => change.riqi === riqi)
      const none = { id: ++lastId, jsjs: 0, yuanjia: 0, vip: 0 }
      held.scheduled = held.scheduled.filter(change => change !== before)
      held.scheduled.push({ ...none, ...before, ...prices, riqi, by })
    },
    /** Goods with a price booked for the day (100), without one (101), or all. */
    booked: (riqi: string, tjstate: string) => (goods: Goods) =>
      !tjstate ||
      (tjstate === '100') ===
        goods.specs.some(spec => of(goods, spec).scheduled.some(change => change.riqi === riqi)),
    pricesOf: (goods: Goods, spec: Spec): Prices => ({
      settlement: of(goods, spec).settlement,
      member: round(yuan(spec.prices.member * spec.units)),
      original: round(yuan(spec.prices.original * spec.units)),
    }),
    /** Keeps that a price was changed, if it was, and all of the spec as they were before. */
    note(
      goods: Goods,
      spec: Spec,
      kind: keyof Prices,
      before: Prices,
      who: string,
      time = timeText(Date.now()),
    ) {
      const after = api.pricesOf(goods, spec)
      if (after[kind] === before[kind]) return
      records.unshift({
        shid: goods.shid,
        mcid: goods.mcid,
        cphtid: spec.cphtid,
        cpmc: goods.name,
        gg: `${spec.smsl}${spec.smdw}`,
        tzqzdj: before[kind].toFixed(2),
        tzhzdj: after[kind].toFixed(2),
        shsj: time,
        sqr: who,
        before,
        after,
      })
    },
    /** Sets a settlement price, which the prices for members, restaurants and in the stores follow. */
    settle(goods: Goods, spec: Spec, price: number, who: string) {
      const held = of(goods, spec)
      const before = api.pricesOf(goods, spec)
      const { prices } = spec
      if (held.settlement) {
        const factor = price / held.settlement
        for (const one of stores.everywhere(spec.cphtid)) {
          follow(one, 'usual', factor, round)
          follow(one, 'original', 1, own => Math.max(own, one.usual))
        }
        follow(prices, 'member', factor, Math.round)
        follow(prices, 'purchase', factor, Math.round)
        if (spec.usual) follow(spec as Record<'usual', number>, 'usual', factor, Math.round)
      } else {
        prices.member = Math.round((price * 1120) / spec.units)
        prices.purchase = Math.round((price * 1050) / spec.units)
      }
      // Nobody pays more for being a member.
      follow(prices, 'original', 1, own => own && Math.max(own, spec.usual || prices.member))
      held.settlement = round(price)
      api.note(goods, spec, 'settlement', before, who)
    },
  }
  // What has been changed before the start, even if that is at night.
  for (const [place, goods] of [...shop.fresh.slice(0, 12).entries()].reverse()) {
    const [spec] = goods.specs
    const now = api.pricesOf(goods, spec!)
    const morning = `${shiftDays(today(), -Math.floor(place / 4))} 09:${10 + place}:00`
    const [time] = [morning, timeText(Date.now())].sort()
    const before = {
      settlement: round(now.settlement * 0.97),
      member: now.member * 0.97,
      original: now.original * 0.97,
    }
    api.note(goods, spec!, 'settlement', before, '周老板', time)
  }
  return api
}
export const priceTerms = (platform: Platform) => platform.keep(makeTerms)
