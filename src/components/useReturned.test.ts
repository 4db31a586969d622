/*
 * Checks when the choices made in a panel survive leaving it and coming back. Both tests judge by
 * the latest request that a list has sent, so what counts is what the service is asked for, not
 * what the screen draws.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'

test('the way back to a list finds the tab that was chosen, its menu entry the first one', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'manager' })
  const fromMenu = async () => {
    const componentDetail = { component: 'fenjianpeisong', name: '工资审核' }
    await relaunch('/pages/jinhuodan/yemian', { componentDetail })
    await screen.settle()
  }
  const asked = () => screen.sentTo('other/08sn08_08sn07').at(-1).state
  await fromMenu()
  await screen.tap('已通过')
  await screen.tap('去审核')
  await screen.tap('工资审核', 1)
  expect(asked()).toBe('1471')
  await fromMenu()
  expect(asked()).toBe('1470')
})

test.each([
  ['2026-12-22T09:00:00', '2026-12-23', 'the next day finds the new list'],
  ['2026-12-22T23:40:00', '2026-12-22', 'in the same night goes on with the list of before'],
])('who has left at %s and comes back after midnight finds that of %s: %s', async (left, day) => {
  const screen = await openScreen('pandanchakan')
  vi.setSystemTime(new Date(left))
  const asked = () => screen.sentTo('other/scheduling/list').at(-1).psrq
  await screen.tap('详情', 1)
  // Five past midnight is 15 hours 5 minutes after 09:00, beyond the two hours of `SPELL`, but
  // only 25 minutes after 23:40: just the second row keeps the 22nd.
  vi.setSystemTime(new Date('2026-12-23T00:05:00'))
  await screen.tap('排单')
  expect(asked()).toBe(day)
})
