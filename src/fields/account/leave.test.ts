import { expect, test } from 'vitest'
import { keepReason } from '@/common/reasons'
import { setStored } from '@/common/storage'
import { forgetUser, hasUnsent } from './leave'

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
