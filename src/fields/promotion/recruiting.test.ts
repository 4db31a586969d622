/*
 * Checks what recruited merchants bring in at three points: the monthly bill, the days asked for
 * after midnight, and the yield of a single finished purchase. The first two tests drive an opened
 * screen and compare it with its own backend. The third opens no screen: it sets the merchant's
 * fee by a manager's request and then calls the records directly.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { sum } from '@/common/amount'
import { timeText } from '../../../backend/records/orders'
import { recruitingOf } from '../../../backend/records/recruiting'

test('what a recruiter can have paid out stands in the bill of the month', async () => {
  const screen = await openScreen('/pages/xuanchuantuiguangyuangongduan/index', { as: 'sales' })
  const { token } = screen.backend.grant(screen.backend.member('sales'))
  // Asks the backend behind the screen, with a token for the same member, so the expected sum and
  // the shown text come from the same data.
  const ask = async (path: string, data?: object) => {
    const answer = await screen.backend.fetch(
      new Request(`http://x/promotion/${path}`, {
        method: data ? 'POST' : 'GET',
        headers: { Authorization: token, 'Content-Type': 'application/json' },
        body: data && JSON.stringify(data),
      }),
    )
    return (await answer.json()).data
  }
  const bill = { times: '2026-12-01', typeId: '101', pageNum: 1, pageSize: 999 }
  const rows: { type: string; money: number }[] = await ask('GetIncomeReflectBill', bill)
  const earned = sum(rows.filter(({ type }) => type.startsWith('招商')).map(({ money }) => money))
  expect(earned).toBeGreaterThan(0)
  expect(screen.text).toContain(earned.toFixed(2))
})

test('who has chosen 今日 sees the new day after midnight', async () => {
  const screen = await openScreen('/pages/my/tuiguangyuan', { as: 'sales' })
  await screen.tap('今日')
  // The last request must carry the 23rd and the one before it still the 22nd.
  vi.setSystemTime(new Date('2026-12-23T00:00:10'))
  await screen.wait(31_000)
  const days = screen.sentTo('promotion/GetRevenueDetailed').map(({ startTime }) => startTime)
  expect(days.slice(-2)).toEqual(['2026-12-22', '2026-12-23'])
})

test.each([
  [100, 5.45],
  [101, 0],
])(
  'whoever has recruited a merchant whose fee is set to %i earns %s of 109 yuan',
  async (feeFlag, earned) => {
    const backend = createBackend()
    // Both cases set a fee of 0.05, and 109 × 0.05 = 5.45. Just feeFlag differs: with 101 the same
    // fee yields 0.
    const terms = { merchantId: 2001, fee: '0.05', feeFlag }
    await send(backend, 'manager', 'merchant/discount/modifyPromotionFee', terms)
    const lines = [{ cphtid: 100_020, quantity: 10, price: 109 }]
    const sold = { buyer: 1001, shid: 2001, hyid: 1, price: 109, done: true, lines }
    const purchase = { ...sold, time: timeText(Date.now()) }
    const recruited = recruitingOf(backend).recruitedBy(backend.member('sales').ccno, [purchase])
    expect(recruited.flatMap(({ sales }) => sales)).toMatchObject([{ money: earned }])
  },
)
