import { watch } from 'vue'
import { toast } from '@/common/feedback'
import { CallError } from '@/common/requests'
import { tellPayment } from './payOrder'
import { placeOrder } from './placeOrder'

type Lines = { gwcid: number }[]

/** A cart as its screen reads it from the service. */
interface ReadCart {
  days: { state: string }
  lines: Lines
  chosen: Lines
}

/**
 * Orders the chosen lines of a cart. When no answer comes nobody knows whether there is an order:
 * the cart tells, as soon as it can be read again, and the user learns it then.
 */
export function usePlacing(cart: ReadCart) {
  let unanswered: number[] = []

  watch(
    () => cart.days.state,
    state => {
      if (state !== 'here' || !unanswered.length) return
      const isLeft = cart.lines.some(({ gwcid }) => unanswered.includes(gwcid))
      unanswered = []
      if (isLeft) toast('订单没有提交成功，请再试一次')
      else tellPayment({ outcome: 'failed', text: '订单已提交' })
    },
  )

  return async (endpoint: string, order: Record<string, unknown>) => {
    const lines = cart.chosen.map(({ gwcid }) => gwcid)
    try {
      return await placeOrder(endpoint, { ids: lines.join(','), ...order })
    } catch (problem) {
      if (problem instanceof CallError && problem.kind === 'offline') unanswered = lines
      throw problem
    }
  }
}
