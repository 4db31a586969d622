/*
 * Checks how chosen kinds of cars are summed up, called and renewed, using two made-up estimates.
 */
import { expect, test } from 'vitest'
import { callOf, choose, glance, renewed, type TaxiEstimate } from './estimates'

/**
 * The member's price lies 100 fen below the full one, hence the 1.00 saved.
 */
const car = (carType: number, price: number, more: Partial<TaxiEstimate> = {}): TaxiEstimate => ({
  carType,
  carTypeName: `车${carType}`,
  price,
  vipPrice: price - 100,
  priceKey: `k${price}`,
  duration: 1620,
  durationName: '27分钟',
  ...more,
})
const cheap = car(2, 2000)
/**
 * Dearer but quicker, so the two durations differ and the glance shows that of the last, 25
 * minutes.
 */
const dear = car(4, 4000, { duration: 1500, durationName: '25分钟' })
/**
 * Without a zone this is local time, like the clock in the window: 14:05 plus 1620 seconds is
 * 14:32.
 */
const now = new Date('2026-12-22T14:05:00').getTime()

test.each([
  [[], { names: '无', price: '0', window: '' }],
  [[cheap], { price: '19.00', saved: '1.00', window: '14:05-14:32' }],
  [choose([dear], cheap), { names: '车2,车4', price: '19.00—39.00', time: '25分钟' }],
])('what is chosen at a glance', (chosen, shown) => {
  expect(glance(chosen, now)).toMatchObject(shown)
})

test('several kinds are called at once, the cheapest first', () => {
  expect(callOf([cheap])).toMatchObject({ path: 'taketaxiordercar', cars: { carType: 2 } })
  const { path, cars } = callOf(choose([dear], cheap))
  expect(path).toBe('moretaketaxiordercar')
  expect(cars.service_type_price?.map(({ serviceType }) => serviceType)).toEqual([2, 4])
})

test('a new estimate brings its price along, but no kind that was left out', () => {
  const fresh = car(2, 2600)
  // The cheap kind was shown before and not chosen, so it stays out; with nothing shown before, it
  // is chosen by itself.
  expect(renewed([cheap, dear], [fresh], [cheap])).toEqual([fresh, dear])
  expect(renewed([dear], [fresh], [cheap])).toEqual([dear])
  expect(renewed([dear], [fresh], [])).toEqual([fresh, dear])
})
