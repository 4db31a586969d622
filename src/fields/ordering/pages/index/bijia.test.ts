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
