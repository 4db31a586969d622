import { eventBus, pageEvents } from '@/common/events'
import { type CallSettings, isUnanswered, type Reply, storeService } from '@/common/requests'
import { type GoodsSpec, type Mode, operatorOf } from './goods'

export type CartSpec = Pick<GoodsSpec, 'cphtid' | 'sl' | 'buhuo'>

/** Which cart a quantity belongs to, and who hears of its change. */
export interface CartProfile {
  path: string
  send?: CallSettings['send']
  /** The field by which the cart knows its goods; `cphtid` unless given. */
  id?: string
  fields: Record<string, unknown>
  announce(cphtid: number): void
}

export const freshCart = (mode: Mode): CartProfile => ({
  path: 'web/addcart',
  send: 'form',
  fields: operatorOf(mode),
  announce(cphtid) {
    eventBus.emit('gouwushuliang', cphtid)
    pageEvents.emit('heji-zongjine', '')
    eventBus.emit('add-to-cart', cphtid)
  },
})

/** Every other industry keeps a cart for each of its shops. */
export const shopCart = (shid: string | number, hyid: string | number): CartProfile => ({
  path: 'web/addcartNew',
  fields: { shid, hyid },
  announce(cphtid) {
    eventBus.emit('gouwushuliang', cphtid)
    eventBus.emit('new-gwuchenum')
  },
})

interface Change {
  num: number
  /** 2 up, 1 down; follows from the quantity unless it was typed. */
  type?: 1 | 2
}

/** A quantity on its way to the cart: the records that show it, and the change that is to follow. */
interface UnderWay {
  records: Set<CartSpec>
  next?: Change
}
const underWay = new Map<string, UnderWay>()
const goodsOf = (spec: CartSpec, { id = 'cphtid' }: CartProfile) => ({
  [id]: (spec as Record<string, unknown>)[id],
})
/** Services send ids as numbers or as texts. */
const placeOf = (spec: CartSpec, cart: CartProfile) =>
  JSON.stringify([cart.path, Object.values(goodsOf(spec, cart)).map(String), cart.fields])

function show({ records }: UnderWay, quantity: number) {
  for (const record of records) record.sl = quantity
}

let changes: Promise<unknown> = Promise.resolve()

/** Ends once the cart holds what is shown; after each change it is another promise. */
export const cartChanges = () => changes

/**
 * Shows a new quantity at once and brings it to the cart. While a call is on its way further changes
 * wait and only the newest is sent, as a total: no tap is lost and none counts twice. In the end the
 * spec shows what the service has confirmed.
 */
export function setCartQuantity(spec: CartSpec, change: Change, cart: CartProfile) {
  const sent = send(spec, change, cart)
  changes = Promise.allSettled([changes, sent])
  return sent
}

async function send(spec: CartSpec, change: Change, cart: CartProfile) {
  const place = placeOf(spec, cart)
  let held = Number(spec.sl) || 0
  const running = underWay.get(place)
  const way: UnderWay = running ?? { records: new Set() }
  way.records.add(spec)
  way.next = change
  show(way, change.num)
  if (running) return
  underWay.set(place, way)
  try {
    while (way.next) {
      const next: Change = way.next
      // Beyond the stock only one step is tried: its refusal leaves all that can be had.
      const num = next.type
        ? next.num
        : Math.min(next.num, Math.max(spec.buhuo ?? next.num, held + 1))
      way.next = num < next.num ? next : undefined
      if (num === held && !next.type) continue
      const type = next.type ?? (num > held ? 2 : 1)
      const quantity = { ...goodsOf(spec, cart), num, type, ...cart.fields }
      const settings = { send: cart.send, success: succeeded, unsaid: ['重复操作'] }
      await storeService
        .post(cart.path, quantity, { ...settings, offline: false })
        .catch(problem => {
          if (!isUnanswered(problem)) throw problem
          // It may have arrived. Being a total, it can be sent again.
          return storeService.post(cart.path, quantity, settings)
        })
      held = num
      cart.announce(spec.cphtid)
    }
  } catch (problem) {
    // Whoever shows the cart looks what has become of it.
    if (isUnanswered(problem)) cart.announce(spec.cphtid)
    throw problem
  } finally {
    underWay.delete(place)
    show(way, held)
  }
}

/** A record that was read before the newest quantity reached the cart shows that one, too. */
export function followChange(spec: CartSpec, cart: CartProfile) {
  const way = underWay.get(placeOf(spec, cart))
  if (!way) return
  const [shown] = way.records
  spec.sl = shown!.sl
  way.records.add(spec)
}

interface CartGroup {
  product: { cphtid: number; shuliang: number }[] | null
}

/** Brings the quantities of shown specs up to date: other pages may have changed the cart. */
export async function readQuantities(specs: CartSpec[], mode: Mode): Promise<void> {
  for (const spec of specs) followChange(spec, freshCart(mode))
  const before = changes
  await before
  const { data } = await storeService.get<{
    tomorrow?: CartGroup[] | null
    afterTomorrow?: CartGroup[] | null
  } | null>('/shopping/shoppingCart', operatorOf(mode), { refused: false, offline: false })
  // A reply does not know what was changed while it was on its way.
  if (changes !== before) return readQuantities(specs, mode)
  const held = new Map(
    [...(data?.tomorrow ?? []), ...(data?.afterTomorrow ?? [])]
      .flatMap(({ product }) => product ?? [])
      .map(({ cphtid, shuliang }) => [String(cphtid), Number(shuliang)]),
  )
  for (const spec of specs) spec.sl = held.get(String(spec.cphtid)) ?? 0
}

/** Some replies carry their outcome in `result`. */
const succeeded = (reply: Reply) => Number(Object.assign(reply, reply.result).code) === 200

/** What a typed quantity counts as, and what the user is told about it. */
export function typedQuantity(text: string, stock: number, name = '商品') {
  const typed = Number(text)
  if (!(typed >= 1)) return { num: 1, problem: '商品数量不能小于1' }
  const num = Math.trunc(typed)
  if (text.includes('.')) return { num, problem: '商品数量不能输入小数' }
  return num > stock ? { num: 1, problem: `${name}剩余库存不足` } : { num, problem: '' }
}
