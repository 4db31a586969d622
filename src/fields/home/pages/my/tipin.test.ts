/*
 * Fills in a proposal once and submits it as text and then as a picture version, checking that the
 * typed values survive the switch. Each version has its own endpoint and key layout, and a
 * repeated name needs a confirmation.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { useCreated } from '@/components/forms/useCreated'

test('a proposal travels as its form has it, and what was typed stays', async () => {
  const screen = await openScreen('/pages/my/tipin', { as: 'restaurant' })
  // A goods that was created under this name is no proposal.
  useCreated(() => '黄贡椒').add()
  await screen.type('商品名称', '黄贡椒')
  await screen.type('品牌', '衡东')
  await screen.type('价格', '9.5')
  await screen.type('备注', '要三樟的')
  await screen.tap('提交')
  expect(screen.text).toContain('提交成功')
  await screen.tap('图片版')
  await screen.tap('提交')
  // It would be there twice.
  expect(screen.text).toContain('“黄贡椒”最近已经提交过了')
  await screen.tap('确定')

  const common = { c58607: '', c58608: '黄贡椒', c58614: -1, month_requirement: '' }
  // The same key means different things in the two versions: c58610 holds the brand here but the
  // remark below, where the price moves from c58612 to c58609.
  const rest = { c58610: '衡东', c58611: '', c58612: '9.5', c58613: '要三樟的', buy_channel: '' }
  expect(screen.sentTo('web/myhome/put_new_product_by_text')).toEqual([
    { ...common, c58609: '', ...rest },
  ])
  expect(screen.sentTo('web/myhome/put_new_product_by_img')).toEqual([
    { ...common, c58609: '9.5', c58610: '要三樟的' },
  ])
})
