import { computed, reactive } from 'vue'
import { type Amount, divide, money, moneyText, round, times } from '@/common/amount'
import { farPrice } from '@/common/slips'

/** A spec with the prices that count from a day on. They are typed per base unit and sent per spec. */
export interface DatedSpec {
  cphtid: number
  mcid: number
  name: string
  mfname?: string
  jishu: Amount
  state: number
  jiesuanjia: Amount
  ydyuanjia?: Amount
  ydvipPrice?: Amount
  /** What is scheduled for the day already. */
  ghjiesuanjia: Amount
  ghydyuanjia: Amount
  ghydvipPrice: Amount
  n0000135id?: number | string
}
export const kinds = [
  { unit: 'jsj', stored: 'ghjiesuanjia', now: 'jiesuanjia', name: '结算' },
  { unit: 'normalprice', stored: 'ghydyuanjia', now: 'ydyuanjia', name: '原' },
  { unit: 'hyprice', stored: 'ghydvipPrice', now: 'ydvipPrice', name: '会员' },
] as const
type Kind = (typeof kinds)[number]
type UnitPrices = Record<Kind['unit'], string>
export interface Spec extends DatedSpec, UnitPrices {
  old: UnitPrices
  /** What was typed for this very spec, and doesn't follow the others of its goods. */
  own: Partial<Record<Kind['unit'], boolean>>
  /** What stood there when somebody began to type. */
  seen?: Partial<UnitPrices>
  isyvding: boolean
}

/** As it comes: what is scheduled already stands in the fields. */
export function arrive(spec: DatedSpec): Spec {
  const unit = (price: Amount) => (Number(price) ? String(round(divide(price, spec.jishu))) : '')
  const old = {
    jsj: unit(spec.ghjiesuanjia),
    normalprice: unit(spec.ghydyuanjia),
    hyprice: unit(spec.ghydvipPrice),
  }
  return { ...spec, ...old, old, own: {}, isyvding: false }
}

export const changedKinds = (spec: Spec) =>
  kinds.filter(({ unit }) => spec[unit] !== spec.old[unit])
/** 可预订 alone would book today's prices, too: it goes along with a typed one. */
export const isChanged = (spec: Spec) => changedKinds(spec).length > 0

/** One price for all specs of the goods, but for those that have their own. */
export function spread(specs: Spec[], edited: Spec, { unit, stored }: Kind, price: string) {
  edited.own[unit] = price !== ''
  for (const spec of specs)
    if (spec === edited || !(Number(spec[stored]) || spec.own[unit])) spec[unit] = price
}

/** What nobody has touched goes back as it came. */
export const specPrice = (spec: Spec, { unit, stored }: Kind) =>
  money(spec[unit] === spec.old[unit] ? spec[stored] : times(spec[unit], spec.jishu))

/**
 * What its supplier gets for the spec, and members and all others pay: a price that isn't booked stays, but for the
 * member price, which follows a new settlement price by itself.
 */
export function pricesThen(spec: Spec) {
  const [settlement, original, member] = kinds
  const booked = (kind: Kind) => Number(specPrice(spec, kind)) > 0
  const price = (kind: Kind) => (booked(kind) ? specPrice(spec, kind) : spec[kind.now])
  const isKnown = booked(member) || !booked(settlement)
  return {
    supplier: price(settlement),
    member: isKnown ? price(member) : '',
    original: price(original),
  }
}

/**
 * Each typed price as it will be for the whole spec, beside the one that it replaces. Without a settlement price of its
 * own the day is booked with the one of now, which undoes whatever changes until then.
 */
export const changeTexts = (spec: Spec) => {
  const isKept = !Number(specPrice(spec, kinds[0]))
  return changedKinds(spec).map((kind, place) => {
    const before = Number(spec[kind.stored]) ? spec[kind.stored] : spec[kind.now]
    const prices = `${moneyText(before)} → ${specPrice(spec, kind)}`
    const along = isKept && !place ? `，结算价定为 ${moneyText(spec.jiesuanjia)}` : ''
    const name = `${spec.name ?? ''} ${spec.mfname ?? ''} ${kind.name}价`
    const [far] = farPrice(name, spec[kind.now], specPrice(spec, kind))
    return `${far ?? `${name}:${prices}`}${along}`
  })
}

/** All that were read for a day: what is typed outlasts every search and tab. */
export function useDatedPrices() {
  const specs = reactive(new Map<number, Spec>())
  const changed = computed(() => [...specs.values()].filter(isChanged))

  /** What was typed until the moment in which the specs are shown anew goes on in them. */
  function takeOver(fresh: Spec) {
    const held = specs.get(fresh.cphtid)
    if (held && held !== fresh) {
      Object.assign(fresh, { own: held.own, isyvding: held.isyvding, seen: {} })
      for (const { unit: name } of kinds) {
        if (held[name] === held.old[name]) continue
        fresh[name] = held[name]
        fresh.seen![name] = held.seen?.[name] ?? held.old[name]
      }
    }
    specs.set(fresh.cphtid, fresh)
  }
  return { specs, changed, takeOver }
}
