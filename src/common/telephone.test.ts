/*
 * Feeds numbers as people type, paste or record them to the functions that look up, check, keep
 * and dial them.
 */
import { expect, test } from 'vitest'
import { firstNumber, keptNumber, mobileNumber, nameOrNumber } from './telephone'

// The country's number goes only before a whole mobile number, so 8613 stays, and a word with any
// letter is merely trimmed.
test.each([
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['008613800138000', '13800138000'],
  ['１３８–００１３–８０００', '13800138000'],
  ['8613', '8613'],
  [' 彭 宇 ', '彭 宇'],
  ['VM100005', 'VM100005'],
  ['🌸', '🌸'],
  [13800138000 as never, '13800138000'],
])('people are looked up by “%s” as by “%s”', (typed, word) => {
  expect(nameOrNumber(typed)).toBe(word)
})

test.each([
  ['+86 138-0013-8000', '13800138000'],
  ['138000138000', '138000138000'],
])('the mobile number “%s” is read as “%s”, which may be refused', (typed, number) => {
  expect(mobileNumber(typed)).toBe(number)
})

// Only what comes down to a mobile number is rewritten; a landline or a part of a number keeps its
// blanks.
test.each([
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['0731-8888 6666', '0731-8888 6666'],
  ['138 0013', '138 0013'],
])('of the number “%s” “%s” is kept', (typed, kept) => {
  expect(keptNumber(typed)).toBe(kept)
})

// A slash or a word ends the number, but a blank doesn't: the two after 李姐 run together as 22
// digits, of which the first 11 are dialled.
test.each([
  ['+86 138-0013-8000', '+8613800138000'],
  ['(0731)8888 6666转801', '073188886666'],
  ['13800138000/13900139000', '13800138000'],
  ['李姐：138 0013 8000 13900139000', '13800138000'],
  ['110', '110'],
  ['无', ''],
])('“%s” dials “%s”', (text, dialled) => {
  expect(firstNumber(text)).toBe(dialled)
})
