/*
 * Gives merchantChart two days, the newest first, and checks that they are turned round and where
 * the axis begins.
 */
import { expect, test } from 'vitest'
import { merchantChart } from './statisticsCharts'

test.each([
  [40, 39],
  [0, 0],
  [0.5, 0.5],
  // Merchants have left since.
  [60, 50],
])('the merchants of the oldest day, %d, start the axis at %d', (number, min) => {
  const { xAxis, yAxis } = merchantChart([
    { time: '12-02', number: 50 },
    { time: '12-01', number },
  ])
  expect(xAxis.data).toEqual(['12-01', '12-02'])
  expect(yAxis.min).toBe(min)
})
