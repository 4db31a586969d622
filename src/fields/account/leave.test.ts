import { expect, test } from 'vitest'
import { setStored } from '@/common/storage'
import { forgetUser } from './leave'

test('only payments and refunds that have not ended outlive a sign-out', () => {
  for (const key of ['info', 'cookie', 'drafts', 'refunds', 'unnamedOrders', 'unclearPayments'])
    setStored(key, {})
  forgetUser()
  expect(Object.keys(localStorage).sort()).toEqual(['refunds', 'unclearPayments', 'unnamedOrders'])
})
