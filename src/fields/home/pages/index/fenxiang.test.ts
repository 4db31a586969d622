/*
 * Follows the shares of one user from a refused request to a changed shop, by the counter on the
 * page and by the contract that each request names.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('shares count for the shop that the user orders for, or has chosen', async () => {
  const screen = await openScreen('/pages/index/fenxiang', { as: 'restaurant' })
  expect(screen.text).toContain('今日任务：分享3/5次,阅读10/20次')
  screen.reply('web/share/to_share', { code: 500, msg: '' })
  await screen.tap('立即分享')
  expect(screen.text).toContain('分享失败！')
  await screen.tap('立即分享')
  expect(screen.text).toContain('分享成功！')
  const shares = () => /分享： ?(\d+) 阅读/.exec(screen.text)![1]
  expect(shares()).toBe('0')
  await screen.tap('去分享')
  expect(shares()).toBe('1')
  await screen.tap('湘味小馆(麓谷店)')
  await screen.tap('湘味小馆(五一店)')
  await screen.tap('去分享')
  // Four requests were sent; the first is the refused one and is left out. Only the last comes
  // after the change of shop.
  expect(screen.sentTo('web/share/to_share').slice(1)).toEqual([
    { contract_id: 4001, gr: 'gr' },
    { contract_id: 4001, product_id: expect.any(Number) },
    { contract_id: 4011, product_id: expect.any(Number) },
  ])
})
