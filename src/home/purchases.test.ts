/*
 * Checks which period is asked for and how a month's spending is scaled for the chart.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { shortPeriod, spending } from './purchases'

test('a month under ten thousand yuan is no zero on the chart', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  const asked = spending(shortPeriod({ year: 2026, month: 2 }))
  await screen.settle()
  // The chart counts in units of ten thousand: 9661 becomes 0.9661, rounded to 0.97, while `paid`
  // stays in yuan.
  const { paid, paidByMonth } = await asked
  expect(screen.sentTo('ordercomplete/getcsjepl')).toEqual([{ kssj: '20260201', jssj: '20260231' }])
  expect([paid, paidByMonth]).toEqual([9661, [{ name: '02月', value: 0.97 }]])
})
