import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('the discount of a company is typed in tenths and is that company’s alone', async () => {
  const screen = await openScreen('cartDiscountSetting')
  const discounts = () =>
    [...screen.root.querySelectorAll('.van-cell-group .van-cell')].map(
      row => row.querySelector('.van-cell__value')?.textContent ?? '',
    )
  const before = discounts()
  await screen.tap('2.老周鲜肉铺(老周鲜肉)')
  await screen.type('折扣', '9.2')
  await screen.tap('确定')
  expect(screen.sentTo('merchant/carHailing/setCarHailingDiscount')).toMatchObject([
    { discount: 0.92 },
  ])
  expect(discounts()).toEqual([before[0], '9.2折', ...before.slice(2)])
})
