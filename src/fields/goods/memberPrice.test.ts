/*
 * Checks how members' prices follow from a merchant's discount, first as plain arithmetic and then
 * through the screens where suppliers type prices and the discount. The screen tests open a page
 * against a test backend, act on it by its visible labels, and compare what it shows or sent.
 * Several change the answers while the page is open, through a variable that the answer callback
 * reads, so the place of such an assignment between two steps is part of the test.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { discountFactor, memberPrice } from './memberPrice'

// 0.85, 8.5 and 85 mean the same share: 0.85 × 25 = 21.25. The last row holds the binary rounding:
// 0.5 × 2.01 is 1.005 on paper, but the stored number lies just below it and becomes 1.00, not
// 1.01.
test.each([
  ['8', 25, '20.00'],
  ['8.5', 25, '21.25'],
  ['0.85', 25, '21.25'],
  ['85', 25, '21.25'],
  ['85.5', 25, '21.38'],
  ['10', 25, '25.00'],
  ['1.00', 25, '25.00'],
  ['5', 2.01, '1.00'],
])('with a discount of %s members pay for %d: %s', (discount, price, paid) => {
  expect(memberPrice(price, discountFactor(discount)!)).toBe(paid)
})

test('whoever pauses within a price goes on with it', async () => {
  const stored = { shid: 2201 }
  const screen = await openScreen('/pages/builDings/builDings', { as: 'supplier', stored })
  const prices = () => [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  await screen.type('原价', '12')
  await screen.wait(2000)
  expect(prices()).toContain('12.00')
  // An 8 typed behind the 12.00 that the wait has filled in gives 12.008, which has to be read as
  // 128. The members' price follows with 128 × 0.85 = 108.80.
  await screen.type('原价', '12.008')
  await screen.wait(2000)
  expect(prices()).toEqual(expect.arrayContaining(['128.00', '108.80']))
  await screen.type('会员价', '')
  await screen.wait(2000)
  expect(prices()).toContain('108.80')
})

test('a price that was typed without an answer about the members’ discount still lowers theirs', async () => {
  let isLost = true
  const screen = await openScreen('/pages/builDings/builDings', {
    as: 'supplier',
    stored: { shid: 2201 },
    answer(response, path) {
      if (isLost && path === '/eating/vipPriceParamNew') throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.type('原价', '12')
  // The discount can be fetched again from here on, so 12 × 0.85 = 10.20 can still be reached
  // before the goods are saved.
  isLost = false
  await screen.wait(2000)
  await screen.tap('保存并上架')
  const prices = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(prices).toContain('10.20')
})

test('the members’ discount that a colleague has just set is replaced only after a question', async () => {
  let flag = '9.5'
  const screen = await openScreen('/pages/jiudian/xiugaimingcheng', {
    as: 'supplier',
    query: { title: '会员价设置' },
    answer: (response, path) =>
      path === '/eating/vipPriceParam'
        ? Response.json({ code: 200, data: [{ paramId: 30_035, flag, notes: '吃饭折扣' }] })
        : response,
  })
  await screen.type('会员折扣', '0.9')
  await screen.tap('保存')
  expect(screen.text).toContain('请输入正确的折扣，例如 9.5')
  await screen.type('会员折扣', '9')
  // The page still holds the 9.5 it read at the start, so it can only learn of the 8 by asking
  // again when saving.
  flag = '8'
  await screen.tap('保存')
  expect(screen.text).toContain('会员折扣刚被改为 8，仍改为 9 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('eating/modifyVipPriceParam')).toEqual([])
  const field = [...screen.root.querySelectorAll('input')].at(-1)!
  expect(field.value).toBe('8')
  // The figure of before counts again.
  await screen.type('会员折扣', '9.5')
  flag = '7'
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('eating/modifyVipPriceParam')).toMatchObject([{ flag: '9.5' }])
})

test('the tap that leaves the members’ discount is caught by no mask', async () => {
  const masks: object[] = []
  const screen = await openScreen('/pages/xiugaimingcheng/xiugaimingcheng', {
    as: 'supplier',
    query: { title: JSON.stringify('会员价设置') },
    answer(response) {
      // Runs while a request is under way, which is when a mask would catch the tap that follows.
      masks.push(...feedback.masks)
      return response
    },
  })
  await screen.type('会员折扣', '7')
  expect(screen.sentTo('eating/modifyVipPriceParam')).toMatchObject([{ flag: '7' }])
  expect(masks).toEqual([])
})

test('a members’ discount that did not reach the service is saved by a tap', async () => {
  const query = { title: '会员价设置' }
  const address = '/pages/xiugaimingcheng/xiugaimingcheng'
  const screen = await openScreen(address, { as: 'supplier', query })
  // Spoils the save that typing alone sets off; the tap on 保存 then sends the figure again.
  screen.reply('eating/modifyVipPriceParam', { code: 500, msg: '系统繁忙' })
  await screen.type('会员折扣', '7.0')
  await screen.tap('保存')
  expect(screen.text).toContain('修改成功')
  expect(screen.text).not.toContain('保存')
})

test.each([
  ['mcdManagement', 2201],
  ['riyongbaihuohuojiaguanli', 2206],
  ['houseKeepingShelves', 2205],
  ['jiudianhuojiaguanli', 2204],
])(
  'the members’ discount that is set beside the goods in %s is their merchant’s',
  async (panel, shid) => {
    const { backend } = await openScreen(panel, { as: 'supplier', stored: { shid } })
    const own = backend.shop.shops.find(one => one.shid === 2001)!.discount
    // The request names no merchant, so the panel opened before decides whose discount changes;
    // 2001 has to keep its own.
    await send(backend, 'supplier', 'eating/modifyVipPriceParam', { paramId: 30_035, flag: 7 })
    const { shops } = backend.shop
    const discounts = [shid, 2001].map(id => shops.find(one => one.shid === id)!.discount)
    expect(discounts).toEqual([7, own])
  },
)

test('whether the prices of members are worked out is switched at once', async () => {
  const query = { title: '会员价设置' }
  const screen = await openScreen('/pages/baihuo/xiugaimingcheng', { as: 'supplier', query })
  // The entries of an array are keyed by its indexes, so 关闭 comes with '0' and 开启 with '1', the
  // flags that the service is sent.
  for (const [flag, word] of Object.entries(['关闭', '开启'])) {
    await screen.tap(screen.root.querySelector('[aria-label=自动计算会员价]')!)
    expect(screen.text).toContain(`已${word}自动计算会员价格`)
    expect(screen.sentTo('eating/modifyVipPriceParam').at(-1)).toEqual({ paramId: '30034', flag })
  }
})
