import { watch } from 'vue'
import { sum } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { getStored, removeStored } from '@/common/storage'
import type { Cart } from './useCart'
import type { Coupons } from './useCoupons'

export const REOPENED = 'reopenedOrder'

/** An order whose goods are back in the cart: how it was ordered, and how many pieces it had. */
export interface ReopenedOrder {
  remark?: string
  couponIds?: Record<string, string>
  pieces?: number
}

/** Lets a cart go on with an order whose goods have come back, and says what is no longer the same. */
export function followReopened(cart: Cart, coupons: Coupons, checkout: { remark: string }) {
  const order = getStored<ReopenedOrder>(REOPENED)
  removeStored(REOPENED)
  if (!order) return
  checkout.remark = order.remark ?? ''
  if (order.couponIds) coupons.keep(order.couponIds)
  watch(
    () => cart.days.state === 'here',
    () => {
      const now = sum(cart.chosen.map(({ sl }) => sl))
      if (!order.pieces || now === order.pieces) return
      const message =
        now > order.pieces
          ? `原订单 ${order.pieces} 件，和购物车里原有的商品合并后是 ${now} 件。`
          : `原订单 ${order.pieces} 件，现在只有 ${now} 件，其余已售完或下架。`
      confirm(`${message}请核对后再支付。`, { title: '订单有变化', confirm: '知道了', cancel: '' })
    },
    { once: true },
  )
}
