/*
 * Pins down precedence, left-to-right order and the sign before a bracket, and which input counts
 * as senseless.
 */
import { expect, test } from 'vitest'
import { evaluate } from './expression'

test.each([
  ['12.5+3×2', 18.5],
  ['(1+2)×-3', -9],
  ['10-2-3', 5],
  ['8÷4÷2', 1],
  ['5÷0', Number.POSITIVE_INFINITY],
  ['1+', undefined],
  ['(1+2', undefined],
  ['2 3', undefined],
  ['1.2.3', undefined],
  ['', undefined],
])('%s', (text, result) => {
  expect(evaluate(text)).toBe(result)
})
