/*
 * Checks that holds finds the characters of a word in their order, with gaps allowed and case
 * ignored.
 */
import { expect, test } from 'vitest'
import { holds } from './reportFilters'

// banana has three a's, so four are not found: each character of the text counts once.
test.each([
  ['青禾蔬菜', '青菜', true],
  ['青禾蔬菜', '菜青', false],
  ['A-B 商行', 'ab', true],
  ['banana', 'aaaa', false],
  ['青禾蔬菜', '', true],
])('"%s" holds "%s": %s', (text, word, found) => {
  expect(holds(text, word)).toBe(found)
})
