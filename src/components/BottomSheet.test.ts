import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a tap beside a sheet closes it, but asks first while it holds typed text', async () => {
  const screen = await openScreen('cartDiscountSetting')
  const isOpen = () => screen.text.includes('折扣选择')
  const beside = () => screen.tap(screen.root.querySelector('.van-overlay')!)
  await screen.tap('2.老周鲜肉铺(老周鲜肉)')
  await beside()
  expect(isOpen()).toBe(false)

  await screen.tap('2.老周鲜肉铺(老周鲜肉)')
  await screen.type('折扣', '9.2')
  await beside()
  await screen.tap('继续填写')
  expect(isOpen()).toBe(true)
  await beside()
  await screen.tap('关闭')
  expect(isOpen()).toBe(false)
})
