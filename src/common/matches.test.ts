/*
 * Runs one table of names and search words through `matches`, covering width, case, blanks, unseen
 * signs, numbers and null.
 */
import { expect, test } from 'vitest'
import { matches } from './matches'

test.each([
  ['番茄（大）5斤', '番茄(大)', true],
  ['菜心 5斤', '菜心5斤', true],
  ['菜心5斤', ' 菜心 5斤 ', true],
  ['ABC牛奶', 'ａｂｃ', true],
  ['菜心 5斤', '\u200b菜心。', true],
  [12, '１', true],
  [null, '菜', false],
  ['菜心', '心菜', false],
])('%s is found by “%s”: %s', (name, word, found) => {
  expect(matches(name, word)).toBe(found)
})
