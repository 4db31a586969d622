/*
 * Checks what a sign-out takes from the device and what the user is told before it. Each test
 * writes its records under the keys that the code reads, then looks at the remaining keys or at
 * the answer of the function.
 */
import { expect, test } from 'vitest'
import { keepReason } from '@/common/reasons'
import { setStored } from '@/common/storage'
import { forgetUser, hasUnsent, leftUndone } from './leave'

test('only what others wait for, and what belongs to the desk, outlives a sign-out', () => {
  const money = ['refunds', 'unclearPayments', 'unnamedOrders', 'wageAdditions']
  const desk = ['dayinduixiang', 'shoukuandan']
  const others = ['counted', 'dayinshengyu', 'unanswered', 'weidafu', 'weipaidan']
  const stays = [...money, ...desk, ...others].sort()
  for (const key of ['info', 'cookie', 'drafts', ...stays]) setStored(key, {})
  forgetUser()
  expect(Object.keys(localStorage).sort()).toEqual(stays)
})

test('a reason that was typed and not sent counts as lost by a sign-out, an emptied one does not', () => {
  keepReason('case 7', '重量')
  expect(hasUnsent()).toBe(true)
  keepReason('case 7', '')
  expect(hasUnsent()).toBe(false)
})

// The user is VM1, so the third row names only the restocking: its refund belongs to VM2.
test.each([
  ['', {}],
  ['退款', { refunds: [{ ccno: 'VM2' }, { ccno: 'VM1' }] }],
  ['补货', { weipaidan: [{ ccno: 'VM1' }], refunds: [{ ccno: 'VM2' }] }],
  ['退款和补货', { weidafu: [{ sender: ['VM1', 'plan'] }], refunds: [{ ccno: 'VM1' }] }],
])('who signs out learns of their own that goes on only while they are here: %s', (left, kept) => {
  // Records of the row before would otherwise count in this one.
  localStorage.clear()
  for (const [key, value] of Object.entries({ info: { ccno: 'VM1' }, ...kept }))
    setStored(key, value)
  // With nothing left undone the text is empty, and splitting it still gives an empty first part.
  expect(leftUndone().split('还没有办完')[0]).toBe(left)
})
