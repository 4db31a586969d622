/*
 * Checks which keys of the days become columns, in what order and under which titles.
 */
import { expect, test } from 'vitest'
import { profitColumns } from './profitColumns'

test('figures stand in the order of their numbers, without ids', () => {
  const day = { 日期: '2026-12-22', A_营业额_2: 3, A_成本_1: 2, 店id_1: 6001 }
  const days = [{ 日期: '2026-12-23' }, day]
  // 日期 has no number and counts as 0, so it precedes 成本 with 1 and 营业额 with 2.
  expect(profitColumns(days).map(({ title }) => title)).toEqual(['日期', 'A 成本', 'A 营业额'])
  expect(profitColumns([])).toEqual([])
})
