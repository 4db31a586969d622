import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'

test.each([
  [1, [1, 1, 1], '￥48.00'],
  [0, [], '请先添加商品再支付'],
])('with %i buckets there are as many deposits', async (buckets, left, shown) => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const held = { 山泉水: buckets, 空桶押金: 3, 爬楼服务: 1 }
  for (const [name, shuliang] of Object.entries(held)) {
    const [spec] = shop.goods.find(one => one.name.includes(name))!.specs
    const line = { gwcid: 900 + shop.cart.length, memberId, cphtid: spec!.cphtid, shuliang }
    if (shuliang) shop.cart.push({ ...line, sfgx: 100, day: 'tomorrow' })
  }
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  expect(shop.cart.map(({ shuliang }) => shuliang)).toEqual(left)
  expect(screen.text).toContain(shown)
})

test('what is sold by five buckets takes five deposits, and gives them back', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const inCart = () => screen.backend.shop.cart.map(({ shuliang }) => shuliang)
  const lift = '有电梯或1-2层(无需费用)'
  for (const text of ['选规格', '5桶', '￥30.00 × 5', lift, '立即加购']) await screen.tap(text)
  expect(inCart()).toEqual([1, 5])
  await screen.tap('有同品牌空桶(无需押金)')
  expect(inCart()).toEqual([1])
})
