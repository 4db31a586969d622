import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a store orders what fits, and the delivery is on its way', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const input = screen.root.querySelector('article input')!
  await screen.type(input.getAttribute('aria-label')!, '999')
  expect(screen.text).toContain('备货数量不能超过上限')
  await screen.type(input.getAttribute('aria-label')!, '2')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await screen.tap('提交')
  expect(screen.text).toContain('你已选中1种商品')
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopreplenishment/submit5')).toMatchObject([{ smrq: '' }])
  await screen.tap('记录')
  expect(screen.text).toContain('备货 2件 · 收货 0件')
})
