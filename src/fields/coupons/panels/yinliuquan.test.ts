import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a coupon whose addition got no answer stands once, with what was typed last', async () => {
  let cut = false
  const screen = await openScreen('yinliuquan', {
    answer(response, path) {
      if (cut && path.includes('drainage')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('添加引流券')
  const typed = { 券名称: '年终券', 券金额: '30', 有效天数: '7', 最低商品种类: '3' }
  for (const [field, text] of Object.entries({ ...typed, 规则1满: '100', 规则1减: '10' }))
    await screen.type(field, text)
  cut = true
  await screen.tap('保存')
  await screen.tap('确定')

  cut = false
  await screen.type('规则1减', '20')
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.text).toContain('满100元减20元')
  expect(screen.text.match(/年终券/g)).toHaveLength(1)
})
