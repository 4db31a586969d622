/*
 * Checks which orders the device's stored list keeps and which one a store's till resumes. Both
 * tills write to the same list, so each test clears the storage first.
 */
import { expect, test } from 'vitest'
import { ownOrders } from './ownOrders'

test('what is parked is known whatever is sold after it; empty and paid orders take no places', () => {
  localStorage.clear()
  const own = ownOrders(6001)
  own.putFirst(1, 'empty')
  own.markWaiting(1)
  // These 78 orders exceed the 50 that are kept; order 1 survives because each putFirst drops this
  // store's entries that don't wait.
  for (let id = 2; id < 80; id++) {
    own.putFirst(id, 'empty')
    own.markWaiting(id)
    own.markOver(id)
  }
  own.putFirst(80, 'empty')
  own.putFirst(81, 'empty')
  expect([...own.waiting()]).toEqual([1])
  expect(own.lastHere()?.id).toBe(81)
})

test("who comes back from another store's till goes on with what was last there, not with what is parked", () => {
  localStorage.clear()
  const [own, other] = [ownOrders(6001), ownOrders(6002)]
  own.putFirst(1, 'empty')
  own.markWaiting(1)
  own.putFirst(2, 'empty')
  other.putFirst(3, 'empty')
  expect(own.lastHere()?.id).toBe(2)
  own.markOver(2)
  other.putFirst(4, 'empty')
  expect(own.lastHere()).toBeUndefined()
  own.putFirst(1, 'waiting')
  // In both a new one was asked for, and none has come.
  for (const till of [own, other]) till.putFirst(0, 'over')
  // Order 1 still waits, but the entry with id 0 stands before it and is over.
  expect(own.lastHere()).toBeUndefined()
})
