import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { receivingsOf } from '../../../backend/records/receivings'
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

test('pictures of received goods join those that a colleague has taken meanwhile', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const row = () => screen.root.querySelectorAll('article')[1]!
  const name = row().querySelector('b')!.textContent!.trim()
  const line = receivingsOf(screen.backend)
    .lines()
    .find(({ goods }) => name === `${goods.cphtid}·${goods.name}`)!
  line.pictures = ['old.png']
  const open = () =>
    screen.tap([...row().querySelectorAll('button')].find(one => /拍照/.test(one.textContent!))!)
  await screen.wait(61_000)
  await open()
  line.pictures = ['old.png', 'gross.png']
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['net'], 'net.png', { type: 'image/png' }))
  // What was taken waits while the sheet is closed.
  await screen.tap(screen.root.querySelector('.van-popup [aria-label=关闭]')!)
  await open()
  await screen.tap('继续填写')
  await screen.tap('保存')
  expect(line.pictures).toEqual(['old.png', 'gross.png', expect.stringMatching(/./)])
})
