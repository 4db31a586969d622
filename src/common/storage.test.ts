/*
 * Runs stored values through a device that refuses writes and through one without storage.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getStored, keepStored, removeStored, setStored, storedList } from './storage'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['full', { ...localStorage, getItem: () => '"old"', removeItem: () => {}, setItem: refuse }],
  ['missing', undefined],
])('where the storage is %s, the run goes on from memory', (_, localStorage) => {
  vi.stubGlobal('localStorage', localStorage)
  setStored('cart', [1, null])
  setStored('coupon', 5)
  expect(storedList('cart')).toEqual([1])
  keepStored(/cart/)
  // The full storage still answers "old" once the value in memory is forgotten, so undefined can't
  // be expected in both cases.
  expect(getStored('coupon')).not.toBe(5)
  removeStored('cart')
  expect(storedList('cart')).toEqual([])
})

function refuse() {
  throw new DOMException('full', 'QuotaExceededError')
}
