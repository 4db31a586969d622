/*
 * Follows one answer from the start to the screen that takes it, with a counter as the request.
 */
import { expect, test, vi } from 'vitest'
import { startAsks, toldAtStart } from './startAnswers'
import { setStored } from './storage'

// The count shows who asked: 1 comes from the start and 2 is fresh; 3 is dropped with its login,
// hence 4; the rejected promise called nothing, hence 5.
test('the first screen takes over what the start was told, once and for the same login', async () => {
  let count = 0
  const ask = vi.fn(async () => ++count)
  setStored('cookie', 'one')
  startAsks(ask)
  expect([await toldAtStart(ask), await toldAtStart(ask)]).toEqual([1, 2])
  startAsks(ask)
  setStored('cookie', 'other')
  expect(await toldAtStart(ask)).toBe(4)
  startAsks(ask, Promise.reject(new Error('offline')))
  expect(await toldAtStart(ask)).toBe(5)
})
