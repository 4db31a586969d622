import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/** What a merchant does with the second row of a shelf changes that row alone. */
test.each([
  [
    'jiudianhuojiaguanli',
    '调价',
    { 会员价: '2', 原价: '3' },
    '保存',
    /会员价 ?￥2.00.*原价 ?￥3.00/,
  ],
  ['jiudianhuojiaguanli', '下架', {}, '确定', /已下架/],
  ['houseKeepingShelves', '库存', { 请输入: '37' }, '确定', /剩余库存:37/],
  ['houseKeepingShelves', '下架', {}, '确定', /上架$/],
])('%s: %s', async (name, button, typed, last, expected) => {
  const screen = await openScreen(name, { as: 'supplier' })
  const rows = () =>
    [...screen.root.querySelectorAll('article')].map(row => row.textContent!.trim())
  const before = rows()
  await screen.tap(button, 1)
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap(last)
  const changed = rows().filter((row, place) => row !== before[place])
  expect(changed).toEqual([expect.stringMatching(expected)])
  expect(rows()[1]).toBe(changed[0])
})

test('only ticked rooms get other points', async () => {
  const screen = await openScreen('/pages/jiudian/piliangManagement', { as: 'supplier' })
  await screen.tap(screen.root.querySelectorAll('[role=checkbox]')[1]!)
  await screen.tap('更多')
  await screen.tap('修改积分')
  await screen.type('请输入', '5')
  await screen.tap('确定')
  await screen.tap('确定')
  expect(screen.sentTo('hotelmanagement/batchmodifypoint')).toMatchObject([{ hotelIds: '10002' }])
})

test('a price that saving has worked out is saved only once it has been seen', async () => {
  const screen = await openScreen('houseKeepingShelves', { as: 'supplier' })
  await screen.tap('更多', 1)
  await screen.tap('售卖规格')
  await screen.tap('单位')
  await screen.tap('次')
  await screen.type('原价', '110')
  await screen.tap('保存')
  expect(screen.text).toContain('请核对后再保存')
  const saved = () => screen.sentTo('homemarking/batchmodifysellingspecification')
  expect(saved()).toEqual([])
  await screen.tap('保存')
  expect(saved()).toMatchObject([{ originalPrice: '110.00' }])
})
