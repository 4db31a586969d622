import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeGoodsOf } from '../../../backend/records/storeGoods'

test('what a colleague has counted meanwhile is not replaced unasked', async () => {
  const screen = await openScreen('dianjinxiaocun', { as: 'store' })
  const rice = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(({ name }) => name === '金健长粒香大米')
    .at(-1)!
  await screen.wait(11_000)
  await screen.type('金健长粒香大米件', '20')
  screen.reply('offline/inventory/productStreamRecord', {
    code: 200,
    data: [{ n000115Id: rice.n000069, inventoryNum: 17 }],
  })
  await screen.tap('保存')
  expect(screen.text).toContain('金健长粒香大米刚被改为 17，仍改为 20 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('offline/inventory/updateStreamRecord')).toEqual([])
})

test('what a colleague has ordered for a shelf meanwhile is not ordered again unasked', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  const [rice] = storeGoodsOf(screen.backend).at(6001)
  await screen.wait(11_000)
  await screen.type(`${rice!.name}补货数量`, '8')
  screen.reply('experienceshopreplenishment/getProductsByShelfId', {
    code: 200,
    data: [{ tydProductId: rice!.n000069, todayComplete: 500 }],
  })
  await screen.tap('加入')
  expect(screen.text).toMatch(/金健长粒香大米刚补了 \d+，再补 8 吗？/)
  await screen.tap('取消')
  expect(screen.sentTo('experienceshopreplenishment/shelvesAdd')).toEqual([])
})
