import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { sum } from '@/common/amount'

test('what a recruiter can have paid out stands in the bill of the month', async () => {
  const screen = await openScreen('/pages/xuanchuantuiguangyuangongduan/index', { as: 'sales' })
  const { token } = screen.backend.grant(screen.backend.member('sales'))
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
  vi.setSystemTime(new Date('2026-12-23T00:00:10'))
  await screen.wait(31_000)
  const days = screen.sentTo('promotion/GetRevenueDetailed').map(({ startTime }) => startTime)
  expect(days.slice(-2)).toEqual(['2026-12-22', '2026-12-23'])
})
