import { expect, test } from 'vitest'
import { setStored } from '@/common/storage'
import { forgetUser } from './leave'

test('only what others wait for outlives a sign-out', () => {
  const money = ['refunds', 'unclearPayments', 'unnamedOrders', 'wageAdditions']
  const stays = ['counted', 'dayinshengyu', ...money, 'unanswered', 'weidafu', 'weipaidan'].sort()
  for (const key of ['info', 'cookie', 'drafts', ...stays]) setStored(key, {})
  forgetUser()
  expect(Object.keys(localStorage).sort()).toEqual(stays)
})
