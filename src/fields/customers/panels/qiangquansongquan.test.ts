import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('customers are taken out of the pool, get one coupon however often it is tapped, and a note', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  const coupons = () => screen.backend.shop.coupons.filter(({ memberId }) => memberId === 1001)
  const before = coupons().length
  expect(screen.sentTo('drainage/kehuchi')).toMatchObject([
    { kefuchi: '0', khzt: '2,3,5', region: '', ryId: '', sfzl: '-1', xdzt: '-1', page: 1 },
  ])
  await screen.tap('抢客户')
  expect(screen.text).toContain('请先勾选客户')

  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  await screen.tap(screen.root.querySelector('[aria-label="书院路煲仔饭"]')!)
  await screen.tap('抢客户')
  expect(screen.text).toMatch(/客户池 3 我的客户 9 .*已抢到 2 家客户/)

  await screen.tap('我的客户 9')
  await screen.type('店铺名称或编号', '湘味小馆(麓谷店)')
  await screen.tap('搜索')
  await screen.tap('发券')
  const confirm = [...screen.root.querySelectorAll('button')].find(
    one => one.textContent === '确定',
  )!
  confirm.click()
  await screen.tap(confirm)
  expect(screen.sentTo('drainage/sendCoupon')).toHaveLength(1)
  expect(coupons()).toHaveLength(before + 1)

  await screen.type('店铺名称或编号', '徐记小炒')
  await screen.tap('搜索')
  await screen.tap('备注说明')
  await screen.type('请输入备注说明', '周五再联系')
  expect(screen.text).toMatch(/周五再联系 2026-12-22/)

  await screen.tap('1. 徐记小炒')
  await screen.tap('联系记录')
  expect(screen.text).toContain('业务员 彭宇【从客户池】徐记小炒【到我的客户】')
  await screen.tap('备注')
  expect(screen.text).toContain('添加备注：周五再联系')
})

test('a note that is being written outlasts what is done for another customer', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  await screen.tap('备注说明', 0)
  await screen.tap('备注说明', 1)
  const [first, second] = screen.root.querySelectorAll('textarea')
  first!.value = '还没写'
  first!.dispatchEvent(new Event('input', { bubbles: true }))
  second!.value = '不需要券'
  second!.dispatchEvent(new Event('input', { bubbles: true }))
  second!.dispatchEvent(new Event('change', { bubbles: true }))
  await screen.settle()
  expect(screen.sentTo('drainage/addbeizhu')).toMatchObject([{ beizhu: '不需要券', htid: '4022' }])
  expect(screen.root.querySelector('textarea')!.value).toBe('还没写')
})
