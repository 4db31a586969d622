/*
 * Walks one discount through the shelf screen as a store: it is applied for, reviewed and then in
 * force. The steps build on one another, since the later refusals need the application and then
 * the approval that the earlier ones left behind. Two replies are swapped on the way, to show that
 * figures which changed after being shown send nothing.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack } from '@/common/navigation'
import { today } from '@/common/period'

test('a discount is found on the shelf, reviewed there and lowers the price', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'store' })
  const price = () => screen.root.querySelector('.card .price')!.textContent
  const [first] = screen.root.querySelectorAll('.card')
  const usual = price()
  const open = () =>
    screen.tap([...first!.querySelectorAll('button')].find(one => one.textContent === '折扣设置')!)
  await open()
  await screen.type('减几成', '2')
  await screen.tap('选择时间')
  // Nothing looks chosen before it is: the first day offered is today.
  expect(screen.root.querySelector('.van-calendar__day--start-end')).toBeNull()
  const day = screen.root.querySelector('.van-calendar__day[tabindex]')!
  await screen.tap(day)
  // Tapped as the first and as the last day, so the range is today alone.
  await screen.tap(day)
  // The price has changed since the list was read.
  screen.reply('experienceshopset/xiangqing', { code: 200, data: { mdjg: 50 } })
  await screen.tap('保存')
  // The first save only shows the new figures: 50 less two tenths is 40.00.
  expect(screen.text).toMatch(/会员价 50\.00 .*¥40\.00/)
  expect(screen.sentTo('business/addDazheShop')).toEqual([])
  // And back again.
  await screen.tap('保存')
  await screen.tap('保存')
  await screen.tap('确定')
  // Two tenths off the 42.80 that is back in force are 34.24.
  expect(screen.sentTo('business/addDazheShop')).toMatchObject([
    { sdate: today(), dazhe: 2, ghPrice: 34.24 },
  ])
  expect(price()).toBe(usual)
  await open()
  await screen.type('减几成', '3')
  await screen.tap('保存')
  expect(screen.text).toContain(`已有待审核的折扣：34.24元，${today()} 至 ${today()}`)
  await screen.tap('确定')

  await screen.tap('折扣申请')
  await screen.tap('待审核')
  await screen.tap('审核')
  // This price differs from the one on the screen, so passing must stop short of the review call.
  screen.reply('business/dazheShopTijiaoDetail', { code: 200, data: [{ ghPrice: 0.5 }] })
  await screen.tap('通过')
  expect(screen.text).toContain('申请有变动')
  expect(screen.sentTo('business/dazheShopShenhe')).toEqual([])
  await screen.tap('审核')
  await screen.tap('通过')
  await screen.tap('审核')
  await screen.tap('通过')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('已通过')
  expect(price()).not.toBe(usual)
  await screen.tap('已通过')
  expect(screen.text).toContain('会员价 42.80 → ￥29.96')
  await goBack()
  await screen.settle()

  await open()
  await screen.type('减几成', '1')
  await screen.tap('保存')
  expect(screen.text).toContain(`已有审核通过的折扣：29.96元，${today()} 至 ${today()}`)
})
