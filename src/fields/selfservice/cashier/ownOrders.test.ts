import { expect, test } from 'vitest'
import { ownOrders } from './ownOrders'

test('what is parked is known whatever is sold after it; empty and paid orders take no places', () => {
  localStorage.clear()
  const own = ownOrders(6001)
  own.comes(1, 'empty')
  own.waits(1)
  for (let id = 2; id < 80; id++) {
    own.comes(id, 'empty')
    own.waits(id)
    own.over(id)
  }
  own.comes(80, 'empty')
  own.comes(81, 'empty')
  expect([...own.waiting()]).toEqual([1])
  expect(own.lastHere()?.id).toBe(81)
})

test("who comes back from another store's till goes on with what was last there, not with what is parked", () => {
  localStorage.clear()
  const [own, other] = [ownOrders(6001), ownOrders(6002)]
  own.comes(1, 'empty')
  own.waits(1)
  own.comes(2, 'empty')
  other.comes(3, 'empty')
  expect(own.lastHere()?.id).toBe(2)
  own.over(2)
  other.comes(4, 'empty')
  expect(own.lastHere()).toBeUndefined()
  own.comes(1, 'waiting')
  // In both a new one was asked for, and none has come.
  for (const till of [own, other]) till.comes(0, 'over')
  expect(own.lastHere()).toBeUndefined()
})
