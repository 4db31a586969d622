import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { setStored } from '@/common/storage'
import { useUnclearPayments } from './useUnclearPayments'

test('a payment without a clear end is looked up for what it pays, and by its owner alone', async () => {
  const arrived = vi.fn()
  const open = (paid = false) => useUnclearPayments({ isPaid: async () => paid, arrived })
  const asks = async (answer: Promise<boolean>) => {
    await vi.waitUntil(() => feedback.question)
    feedback.question!.answer(null)
    return !(await answer)
  }
  setStored('info', { ccno: 'VM1' })
  vi.useFakeTimers({ now: new Date('2026-12-21T12:00'), toFake: ['Date'] })
  open().begin('cart 6002').keep({ orderNo: 'P1' })
  vi.setSystemTime(new Date('2026-12-22T12:00'))
  const next = open().begin('cart 6002')
  next.keep({ orderNo: 'P2' })
  next.ended('failed')

  setStored('info', { ccno: 'VM2' })
  expect(await open().mayPay('cart 6002')).toBe(true)
  setStored('info', { ccno: 'VM1' })
  expect(await open().mayPay('cart 6001')).toBe(true)
  expect(await asks(open().mayPay('cart 6002'))).toBe(true)
  expect(await open(true).mayPay('cart 6002')).toBe(false)
  expect(arrived).toHaveBeenCalledExactlyOnceWith({ orderNo: 'P1' }, '12月21日')
  expect(await open().mayPay('cart 6002')).toBe(true)
})
