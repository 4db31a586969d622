import { watch } from 'vue'
import { confirm } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import { isRefusal, isRepeated } from '@/common/requests'
import { getStored, removeStored, setStored } from '@/common/storage'
import type { Cart, CartLine } from '../cart/useCart'
import { isTaken, type PlacedOrder } from '../payment/placeOrder'
import { forgetUnnamed, keepUnnamed, type NewOrder, nameUnnamed } from '../payment/waitingOrders'

async function toOrders(title: string, message: string, index = 1) {
  const wording = { title, confirm: '查看订单', cancel: '知道了' }
  if (await confirm(message, wording)) openPage('/pages/myOrders/myOrders', { index })
}

/** The way from an order to its payment was left. */
export const tellWaits = () =>
  toOrders('有订单还没有付款', '订单在“待付款”，过时会自动取消，请及时付款。')

/** Overnight an order runs out of time. */
export const tellEnded = () =>
  toOrders('有订单没有付款，已经取消', '还需要的话，请在订单里点“再来一单”。', 0)

/** Another tab or phone has emptied the cart that is to be paid. */
export const tellGone = () =>
  toOrders('商品已经不在购物车里', '可能已经在别的页面或手机上下过单，请在订单里确认。', 0)

/** The goods that a text is about: who reads 洋葱 reads nothing of 葱. */
function namedIn(text: string, lines: CartLine[]) {
  const names = [...new Set(lines.flatMap(({ cpname }) => cpname || []))]
  let rest = text
  return names
    .sort((one, other) => other.length - one.length)
    .filter(name => {
      const parts = rest.split(name)
      rest = parts.join('\n')
      return parts.length > 1
    })
}

/**
 * Orders the chosen lines of a cart. When no answer comes nobody knows whether there is an order: the
 * cart tells, as soon as it can be read again, and the user learns it then, also after a restart. `gone`
 * forgets what was written and chosen for that order. Of some carts the lines stay until they are paid:
 * then they may simply be ordered anew.
 */
export function usePlacing(cart: Cart, gone: () => void, stays = false) {
  const key = `unanswered ${cart.name}`
  /** The service has said that there is an order already, perhaps a paid one. */
  let taken = false

  watch(
    () => cart.days.state,
    state => {
      const unanswered = getStored<number[]>(key)
      if (state !== 'here' || !unanswered?.length) return
      removeStored(key)
      // A slow service may place it yet.
      if (cart.lines.some(line => unanswered.includes(cart.keyOf(line))))
        return stays || toOrders('还没有看到订单', '请先在“待付款”里确认没有这个订单，再重新提交。')
      gone()
      return taken || stays
        ? tellGone()
        : toOrders('订单已提交', '商品已经不在购物车里。订单在“待付款”，请及时付款。')
    },
  )

  return async (place: (ids: string) => Promise<PlacedOrder>, known: NewOrder) => {
    const lines = cart.chosen.map(cart.keyOf)
    const goods = cart.chosen.flatMap(
      ({ cpname, shopList }) => shopList?.map(({ name }) => name) ?? cpname,
    )
    // Before the call: the page may be closed while it is under way.
    setStored(key, lines)
    keepUnnamed(goods, known)
    taken = false
    try {
      const order = await place(cart.ids)
      removeStored(key)
      nameUnnamed(goods, order.orderid, known)
      return order
    } catch (problem) {
      if (!isRefusal(problem)) throw problem
      taken = isTaken(problem) || isRepeated(problem)
      if (!taken) {
        removeStored(key)
        forgetUnnamed(goods)
      }
      // The line that stopped the order says so.
      const { message } = problem
      const named = namedIn(message, cart.chosen)
      for (const line of cart.chosen) {
        const isOnly = cart.chosen.filter(({ cpname }) => cpname === line.cpname).length === 1
        const text = message.replace(line.cpname, isOnly ? '' : '其中一个规格')
        cart.setProblem(line, named.includes(line.cpname) ? text : undefined)
      }
      throw problem
    }
  }
}
