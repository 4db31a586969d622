import { eventBus, pageEvents } from '@/common/events'
import { type CallSettings, type Reply, storeService } from '@/common/requests'
import { type GoodsSpec, type Mode, operatorOf } from './goods'

export type CartSpec = Pick<GoodsSpec, 'cphtid' | 'sl' | 'buhuo'>

/** Which cart a quantity belongs to, and who hears of its change. */
export interface CartProfile {
  path: string
  send: CallSettings['send']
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

interface Change {
  num: number
  /** 2 up, 1 down; follows from the quantity unless it was typed. */
  type?: 1 | 2
}

/** Specs with a call on its way, and the change that is to follow it. */
const waiting = new WeakMap<CartSpec, Change | undefined>()

/**
 * Shows a new quantity at once and brings it to the cart. While a call is on its way further changes
 * wait and only the newest is sent, as a total: no tap is lost and none counts twice. In the end the
 * spec shows what the service has confirmed.
 */
export async function setCartQuantity(spec: CartSpec, change: Change, cart: CartProfile) {
  let held = Number(spec.sl) || 0
  const underWay = waiting.has(spec)
  spec.sl = change.num
  waiting.set(spec, change)
  if (underWay) return
  try {
    for (let next = waiting.get(spec); next; next = waiting.get(spec)) {
      // Beyond the stock only one step is tried: its refusal leaves all that can be had.
      const num = next.type ? next.num : Math.min(next.num, Math.max(spec.buhuo, held + 1))
      waiting.set(spec, num < next.num ? next : undefined)
      if (num === held && !next.type) continue
      await storeService.post(
        cart.path,
        { cphtid: spec.cphtid, num, type: next.type ?? (num > held ? 2 : 1), ...cart.fields },
        { send: cart.send, success: succeeded, unsaid: ['重复操作'] },
      )
      held = num
      cart.announce(spec.cphtid)
    }
  } finally {
    waiting.delete(spec)
    spec.sl = held
  }
}

interface CartGroup {
  product: { cphtid: number; shuliang: number }[]
}

/** Brings the quantities of shown specs up to date: other pages may have changed the cart. */
export async function readQuantities(specs: CartSpec[], mode: Mode) {
  const { data } = await storeService.get<{
    tomorrow?: CartGroup[]
    afterTomorrow?: CartGroup[]
  }>('/shopping/shoppingCart', operatorOf(mode), { refused: false, offline: false })
  const held = new Map(
    [...(data.tomorrow ?? []), ...(data.afterTomorrow ?? [])]
      .flatMap(({ product }) => product)
      .map(({ cphtid, shuliang }) => [cphtid, shuliang]),
  )
  for (const spec of specs) if (!waiting.has(spec)) spec.sl = held.get(spec.cphtid) ?? 0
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
