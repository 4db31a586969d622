/*
 * Works the sheet in which a traffic coupon is added or changed, mostly where saving goes wrong or
 * needs a second look. Requests are refused or cut off on purpose, and the cases then check that
 * typed text survives, that nothing is added twice and that a costly tier is pointed out.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a new name alone leaves what else was typed in the sheet', async () => {
  const screen = await openScreen('yinliuquan')
  const second = screen.root.querySelectorAll('article')[1]!
  await screen.tap(second.querySelector('p.detail')!)
  await screen.type('券金额', '77')
  await screen.tap('只改名称')
  await screen.type('修改券名称', '开春券')
  // The first attempt to rename is refused, so the name goes out twice before the sheet itself is
  // saved with 77.
  screen.reply('drainage/update', { code: 500, msg: '系统繁忙' })
  await screen.tap('确定')
  // It is still typed there.
  await screen.tap('确定')
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('drainage/update')).toMatchObject([
    { name: '开春券' },
    { name: '开春券' },
    { name: '开春券', money: '77' },
  ])
  expect(second.textContent).toContain('开春券')
})

test('a coupon whose addition got no answer is in the list before it is added again', async () => {
  let cut = false
  const screen = await openScreen('yinliuquan', {
    answer(response, path) {
      // Thrown when the backend has already produced its response: the coupon is stored, but the
      // screen sees only a broken connection.
      if (cut && path.includes('drainage')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('添加引流券')
  const typed = { 券名称: '年终券', 券金额: '30', 有效天数: '7', 最低商品种类: '3' }
  for (const [field, text] of Object.entries({ ...typed, 规则1满: '100', 规则1减: '10' }))
    await screen.type(field, text)
  // Rule 3 gets a threshold without a reduction, which brings up the notice about incomplete
  // rules.
  await screen.type('规则3满', '300')
  cut = true
  await screen.tap('保存')
  expect(screen.text).toContain('没有填完整的规则不会保存')
  await screen.tap('确定')

  cut = false
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.text).toContain('上次没有收到“年终券”的结果')
  await screen.tap('先核对')
  expect(screen.text.match(/年终券/g)).toHaveLength(1)
})

test('a tier that gives its whole order away is named before it is saved', async () => {
  const screen = await openScreen('yinliuquan')
  const cards = () => [...screen.root.querySelectorAll('article')].map(card => card.textContent)
  // Kept from before the change, to show that saving the second card leaves the first as it was.
  const [first] = cards()
  await screen.tap(screen.root.querySelectorAll('article')[1]!.querySelector('p.detail')!)
  for (const [field, text] of Object.entries({ 规则1满: '10', 规则1减: '100' }))
    await screen.type(field, text)
  await screen.tap('保存')
  expect(screen.text).toContain('注意：满10元减100元\n确定修改这张引流券吗？')
  await screen.tap('确定')
  expect(cards()).toEqual([first, expect.stringContaining('满10元减100元'), ...cards().slice(2)])
})
