/*
 * Walks through campaigns from both sides on the real pages, and compares what is shown with what
 * the test backend keeps. The merchant's test publishes a gift pack through the form, then looks
 * at a red packet and changes and ends a package. The restaurant's test takes the second entry of
 * each section on purpose, because a page that wrongly used the first one would go unnoticed
 * otherwise. Steps build on each other within a test, so their order matters.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, relaunch, topPage } from '@/common/navigation'
import { type CampaignType, campaignsOf } from '../../../backend/records/campaigns'
import { cartOf } from '../../../backend/records/cart'
import { giftPacks } from '../../../backend/records/giftPacks'
import { bigClasses } from '../../../backend/records/goods'
import { packages } from '../../../backend/records/packages'

/**
 * Hands the component's name to the page that hosts it. Callers settle the screen before they tap,
 * since the panel still has to load.
 */
const panel = (component: string) =>
  relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })

test('a merchant adds a gift pack, looks after its red packets, and takes a package down', async () => {
  const screen = await openScreen('huodongguanli', { as: 'supplier' })
  const { backend, root } = screen
  // Reads the page anew at each call, so it follows the tab that is open at that moment.
  const names = () =>
    [...root.querySelectorAll('.van-pull-refresh article .name')].map(one => one.textContent)
  await screen.tap('新建活动')
  await screen.tap('活动类型')
  await screen.tap('会员礼包')
  await screen.tap(root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], 'a.png', { type: 'image/png' }))
  const typed = { 礼包名称: '年货', 原价: '88', 会员价: '66', 有效天数: '20' }
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap('发布活动')
  await screen.wait(1000)
  // The form holds text, but the record must hold numbers: '88' becomes 88.
  const [pack] = backend.keep(giftPacks).packs
  expect(pack).toMatchObject({ packName: '年货', noPrice: 88, vipPrice: 66, day: 20, shid: 2001 })
  expect(names()[0]).toBe('礼包·年货')

  // Of two red packets the older one is looked at.
  const packet = {
    type: 30028,
    shid: 2001,
    price: 0,
    founder: '',
    end: '2027-01-01 00:00:00',
  } as const
  // The two differ in every figure, so 70 and 7 on the screen can only come from the older one;
  // the newer would show 90 and 9.
  campaignsOf(backend).publish(
    { ...packet, start: '2026-12-22 09:00:00', worth: 7, coupons: 70, rules: '满70减7' },
    { ...packet, start: '2026-12-22 09:30:00', worth: 9, coupons: 90, rules: '满90减9' },
  )
  await screen.tap('进行中')
  await screen.tap('领券红包 满70减7')
  expect(screen.text).toMatch(/红包总发放 70 单张金额 7 /)

  await relaunch('/pages/huodongshezhi/detail_package/detail_package', { activityId: 5502 })
  await screen.settle()
  const offer = () => backend.keep(packages).find(5502)
  // Taken apart before anything is deleted, because offer() reads the present state each time. The
  // gap is the second goods, the one whose 删除 button has index 1.
  const [first, , third, last] = offer().goods
  await screen.tap('编辑')
  await screen.tap(root.querySelectorAll('[aria-label=删除]')[1]!)
  await screen.tap('确定')
  expect(offer().goods).toEqual([first, third, last])
  await goBack()
  await screen.settle()
  await screen.tap('下架')
  await screen.tap('确定')
  await panel('huodongguanli')
  await screen.settle()
  await screen.tap('已结束')
  expect(names()).toEqual(['周末煲汤套餐', '火锅食材套餐'])
  await screen.tap('火锅食材套餐')
  // Shows that the ended package in the list is 5502, the one that was taken down above.
  expect(topPage.value!.query).toEqual({ activityId: '5502' })
})

test('a restaurant claims the second coupon, and buys the second goods of each section', async () => {
  const screen = await openScreen('huodong', { as: 'restaurant' })
  const { backend } = screen
  const { memberId } = backend.member('restaurant')
  // The second running campaign of a type, within one big class if given; index 1 counts from
  // zero.
  const second = (type: CampaignType, bigClass?: number) =>
    campaignsOf(backend)
      .running(type)
      .filter(({ goods }) => !bigClass || goods.bigClass === bigClass)[1]!
  // The last row of the cart, so it has to be read right after the tap that it is to prove.
  const newest = () => cartOf(backend.shop, memberId).at(-1)!.goods.name
  expect(screen.text).not.toContain('暂无内容')
  await screen.tap('领取', 1)
  const claimed = backend.shop.coupons.filter(one => one.memberId === memberId && one.claimed)
  expect(claimed.at(-1)!.name).toBe('老客红包')
  await screen.tap('领券红包')
  expect(screen.text).toContain('老客红包')
  expect(screen.text).not.toContain('午市满减')
  await screen.tap('打折商品')
  await screen.tap('立即加购', 1)
  expect(newest()).toBe(second(30027).goods.name)

  await panel('jiyuanzhuanqu')
  await screen.settle()
  await screen.tap('豆制品')
  await screen.tap('加入购物车', 1)
  expect(newest()).toBe('花生芽 餐饮装')

  // What is ordered on the goods' own page is known there by its campaign and its spec.
  await panel('pintuanchanpin')
  await screen.settle()
  await screen.tap('根茎类')
  await screen.tap('抢', 1)
  const group = second(30030, bigClasses[1]!.id)
  // A query holds text, hence String around each id. The backend keeps the price in thousandths:
  // 2500 would arrive as '2.5'.
  expect(topPage.value!.query).toMatchObject({
    open_type: 'pintuan',
    mcid: String(group.goods.mcid),
    cphtid: String(group.spec.cphtid),
    shuzi: String(group.campaign.hdid),
    obj: String(group.campaign.price / 1000),
  })
  await panel('yushouchanpin')
  await screen.settle()
  await screen.tap('提前加购', 1)
  // No class is tapped here, so the second goods of the first class is expected.
  expect(topPage.value!.query).toMatchObject({
    open_type: 'yushou',
    cphtid: String(second(30029, bigClasses[0]!.id).spec.cphtid),
  })
})
