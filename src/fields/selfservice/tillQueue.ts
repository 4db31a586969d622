import { computed, shallowReactive, shallowRef } from 'vue'

/** A customer's place at the till: goods are scanned for it before the service has named its order. */
export interface Place<Order> {
  order?: Order
  /** It fails if no order comes. */
  coming: Promise<Order>
  /** Something was rung up for it: the next customer needs another one. */
  isTaken?: boolean
  hasFailed?: boolean
  /** What was at the till before it. */
  former?: Place<Order>
}

/**
 * Which order a till has, or which is on its way there, and what is sent for it. A tap counts for the place of its
 * moment, whoever is served by the time it is sent.
 */
export function tillQueue<Order extends object>() {
  const place = shallowRef<Place<Order>>()
  const placeOf = (order: Order): Place<Order> =>
    shallowReactive({ order, coming: Promise.resolve(order) })

  /** Empties the till for an order that is coming. If none comes, the `former` place is back. */
  function expect(coming: Promise<Order>, former?: Place<Order>) {
    const own = shallowReactive<Place<Order>>({ coming, former })
    place.value = own
    coming.then(
      order => {
        own.order = order
        own.former = undefined
      },
      () => {
        own.hasFailed = true
        while (place.value?.hasFailed) place.value = place.value.former
      },
    )
    return coming
  }

  let last: Promise<unknown> = Promise.resolve()
  let failures = 0
  /** One change after the other, whichever order it is for; `reread` belongs to it. */
  function send<Answer>(
    to: Place<Order>,
    change: (order: Order) => Promise<Answer>,
    reread: (order: Order) => Promise<unknown>,
  ) {
    to.isTaken = true
    const answer = last.then(() => to.coming).then(change)
    last = answer.catch(() => failures++).then(() => to.order && reread(to.order))
    return answer
  }

  return {
    place,
    placeOf,
    current: computed(() => place.value?.order),
    expect,
    send,
    /** What rests on all changes before, and isn't one of them. */
    afterwards(act: () => Promise<unknown>) {
      last = last.then(act)
    },
    /** All that was tapped so far has been sent, and read again; answers whether nothing has failed meanwhile. */
    async ended() {
      const before = failures
      await last
      return failures === before
    },
  }
}
