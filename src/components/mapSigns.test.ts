/*
 * Checks which of five map signs are grouped, with widths taken from their texts.
 */
import { expect, test } from 'vitest'
import { groupSigns, signWidth } from './mapSigns'

test('signs stand together only where they would cover one another', () => {
  const signs = [
    [0, 0, '3-1'],
    [30, 10, '3-2'],
    [30, 60, '3-3'],
    [90, 0, '3-4'],
    [150, 5, '河畔自助店'],
  ] as const
  const feet = signs.map(([x, y, text]) => ({ x, y, width: signWidth(text) }))
  // The last two are 60 apart, less than (47 + 100) / 2 = 73.5. The third stands 60 below the
  // first, beyond the height of 40.
  expect(groupSigns(feet)).toEqual([[0, 1], [2], [3, 4]])
})
