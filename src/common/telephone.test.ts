import { expect, test } from 'vitest'
import { nameOrNumber } from './telephone'

test.each([
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['8613', '8613'],
  [' 彭 宇 ', '彭 宇'],
  ['VM100005', 'VM100005'],
  ['🌸', '🌸'],
])('people are looked up by “%s” as by “%s”', (typed, word) => {
  expect(nameOrNumber(typed)).toBe(word)
})
