/*
 * Chooses a cart style that is first refused and then accepted, comparing the marked option with
 * the stored StyleId.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { getStored } from '@/common/storage'

test('a cart style counts once the service has taken it', async () => {
  const screen = await openScreen('/pages/shoppingcartshezhi/shoppingcartshezhi', {
    as: 'restaurant',
    stored: { StyleId: 30184 },
  })
  const checked = () =>
    screen.root.querySelector('[aria-checked=true]')!.closest('.van-cell')!.textContent
  screen.reply('member/modify/shoppingCart', { code: 500, msg: '暂不能修改' })
  await screen.tap('隐藏悬浮窗')
  // Neither the mark nor the stored id may run ahead of the service: 30184 stays until the second
  // tap succeeds.
  expect([checked(), getStored('StyleId')]).toEqual(['购物车', 30184])
  await screen.tap('隐藏悬浮窗')
  expect([checked(), getStored('StyleId')]).toEqual(['隐藏悬浮窗', '30186'])
})
