/*
 * Checks the price comparison page as a restaurant, once opened for a given order and once with
 * the order still to be chosen.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('prices are compared for the ticked goods alone', async () => {
  const screen = await openScreen('/pages/index/bijia', {
    as: 'restaurant',
    query: { ddid: 100102 },
  })
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  await screen.tap('提交比价')
  expect(screen.sentTo('web/price_parity/commit/other')).toMatchObject([
    { ddid: '100102', ddmxids: '10010201' },
  ])
})

test('a received order of several shops is offered once, with all that it holds', async () => {
  const screen = await openScreen('/pages/index/bijia', { as: 'restaurant' })
  await screen.tap('选择订单')
  // The pattern matches globally, so an order listed once per shop would give several entries.
  expect(screen.text.match(/12月3日 \S+ 的订单 \S+ 件 · \S+/g)).toEqual([
    '12月3日 10:00 的订单 12 件 · ￥101.94',
  ])
})
