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

test('who comes back after midnight finds the new day, not the one that was shown before', async () => {
  const screen = await openScreen('pandanchakan')
  const asked = () => screen.sentTo('other/scheduling/list').at(-1).psrq
  await screen.tap('详情', 1)
  vi.setSystemTime(new Date('2026-12-23T00:05:00'))
  await screen.tap('排单')
  expect(asked()).toBe('2026-12-23')
})
