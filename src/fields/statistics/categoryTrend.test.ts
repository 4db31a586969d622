/*
 * Pins how trendOf merges the days of lists that don't cover the same ones: a missing day becomes
 * null, and order comes from the lists themselves.
 */
import { expect, test } from 'vitest'
import { trendOf } from './categoryTrend'

test('a day that one category lacks does not move its other figures', () => {
  const point = (日期: string, 金额: number) => ({ 日期, 金额 })
  const { days, series } = trendOf([
    { name: '蛋品', points: [point('2026-12-02', 5)] },
    { name: '肉禽', points: [point('2026-12-01', 1), point('2026-12-02', 2)] },
  ])
  expect(days).toEqual(['2026-12-01', '2026-12-02'])
  expect(series.map(({ data }) => data)).toEqual([
    [null, 5],
    [1, 2],
  ])
})

test('the new year follows the old one, though its days are written without a year', () => {
  const points = ['12-30', '12-31', '01-01'].map(日期 => ({ 日期, 金额: 1 }))
  const lists = [
    { name: '蛋品', points },
    { name: '肉禽', points: points.slice(1) },
  ]
  // Sorting the texts would put 01-01 first; the lists' own order keeps it last.
  expect(trendOf(lists).days).toEqual(['12-30', '12-31', '01-01'])
})
