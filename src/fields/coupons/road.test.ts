/*
 * Walks coupons through the screens of several roles and checks both the page text and the records
 * in the mock backend. The record helpers are called with the backend of a screen, so an assertion
 * on them sees what the taps have changed. Where a second role has to see the first one's work,
 * its screen is opened with that same backend. Navigation is shared rather than tied to a screen,
 * so a relaunch is followed by settling the screen that is to be read next.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, relaunch, topPage } from '@/common/navigation'
import { couponPackagesOf } from '../../../backend/records/couponPackages'
import { customerShopsOf } from '../../../backend/records/customerShops'
import { trafficCouponsOf } from '../../../backend/records/trafficCoupons'

const panel = (component: string) =>
  relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })

test('staff make a traffic coupon, hand it out in a package, and withdraw what is not needed', async () => {
  const screen = await openScreen('yinliuquan')
  const { backend, root } = screen
  const all = (selector: string) => [...root.querySelectorAll(selector)]
  const traffic = trafficCouponsOf(backend)
  // Read anew at each call, so that the same helper shows the names after the renaming and the
  // deletion.
  const names = () => traffic.coupons.map(({ name }) => name)
  await screen.tap('添加引流券')
  const typed = { 券名称: '年终券', 券金额: '30', 有效天数: '7', 最低商品种类: '4' }
  for (const [field, text] of Object.entries({ ...typed, 规则1满: '100', 规则1减: '10' }))
    await screen.type(field, text)
  await screen.tap('保存')
  await screen.tap('确定')
  // Two of the three tiers stay empty and leave no trace: the lists are '100' and '10', without
  // trailing commas. Only the number of kinds goes out as a number, the rest as it was typed.
  expect(screen.sentTo('drainage/add')).toEqual([
    { name: '年终券', money: '30', day: '7', typeNumber: 4, manjine: '100', youhuijine: '10' },
  ])
  expect(screen.text).toMatch(/全部 4 启用 3 暂停 1 年终券 满100元减10元, 有效天数:7 天/)

  await screen.tap('满150元减20元,')
  await screen.tap('只改名称')
  await screen.type('修改券名称', '老客券')
  await screen.tap('确定')
  // The second argument picks among equal labels and counts from zero, so this is the second
  // delete button.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(names()).toEqual(['年终券', '新客首单券', '老客券', '开张券'])
  expect(all('article .name').map(one => one.textContent)).toEqual(names())

  await screen.tap('券套餐')
  await screen.tap('新增套餐')
  await screen.type('套餐名称', '年末券')
  await screen.tap('第三张')
  await screen.tap('年终券')
  await screen.tap('生成套餐')
  // The packages are an array that is read again after the switch is tapped, while the groups are
  // a function that has to be called for each look at them.
  const { packages, groups } = couponPackagesOf(backend)
  expect(screen.text).toContain('1. 年末券（共1张） 选客户 2. ')
  await screen.tap(all('.van-switch').at(-1)!)
  expect(packages.map(({ status }) => status)).toEqual([30171, 30172])
  await screen.tap('选客户', 1)
  // The query holds strings, even where a page was opened with a number.
  expect(topPage.value!.query).toEqual({ tcid: '9501' })
  await goBack()
  await screen.settle()

  await screen.tap('套餐组')
  await screen.tap(all('.van-switch').at(-1)!)
  expect(groups().map(one => one.套餐状态)).toEqual([100, 101])
  await screen.tap('删除')
  await screen.tap('确定')
  expect(groups().map(({ id }) => id)).toEqual([9601])
  expect(screen.text).not.toContain('60 天以上没有下单')
})

// The package passes through four roles on one backend: sales make it and hand it out, a manager
// reads the totals, service reads the shop's record, and the owner finally finds the coupon.
test('a new package tells whom it reached, and each of them which coupon it got', async () => {
  const sales = await openScreen('/pages/quantaocan/xinzengtaocan/xinzengtaocan', { as: 'sales' })
  const { backend } = sales
  await sales.type('套餐名称', '年末券')
  await sales.tap('第二张')
  await sales.tap('回头客券')
  await sales.tap('生成套餐')
  await relaunch('/pages/kehuchixuanzekehu/kehuchixuanzekehu', { tcid: 9502 })
  await sales.settle()
  await sales.tap('添加到套餐', 1)
  await sales.tap('确定')
  await panel('qiangquansongquan')
  await sales.settle()
  // Kept before the coupon is handed out, since the list may look different afterwards. The label
  // is the shop's name, by which its record is found further down.
  const name = sales.root.querySelectorAll('article [role=checkbox]')[1]!.getAttribute('aria-label')
  await sales.tap('发券', 1)
  await sales.tap('确定')

  const manager = await openScreen('/pages/quantaocan/quantaocan', { backend })
  // One shop with one coupon of 20 gives the three figures after 送券. How many were contacted is
  // left open by the \d, as this test does not set it.
  expect(manager.text).toMatch(
    /1\. 年末券（共1张） 客户池13家，联系\d家 送券 1家，1张，￥20 用券 0家/,
  )
  await manager.tap('送券 1家，1张，￥20')
  expect(manager.text).toContain('满150减20')
  const { htid, lxdh } = customerShopsOf(backend).shops.find(({ dpmc }) => dpmc === name)!
  // Runs before and after the owner binds the shop: binding and looking at the coupons must
  // neither issue another one nor count one as used.
  async function isRecorded() {
    const page = '/pages/dianpuziliao/dianpuziliao'
    const service = await openScreen(page, { as: 'service', backend, query: { htid } })
    await service.tap('发券用券')
    expect(service.text).toContain('回头客券 发1张，用0张')
  }
  await isRecorded()
  // Together with those that were given before.
  const { text } = await openScreen('quanzonbiao', { backend })
  // Each of these coupons is worth 20, so 15 issued make 300.00 and 12 used make 240.00.
  expect(text).toContain('回头客券 15 300.00 12 240.00')

  // Whoever orders for the shop from now on has it.
  const owner = await openScreen('/pages/my/xiugaixinxi', { as: 'supplier', backend })
  await owner.tap('绑定地址')
  // The shop is found by the phone number in its record, which ties the new account to the very
  // shop that got the coupon.
  await owner.type('请输入手机号码', lxdh)
  await owner.tap('搜索')
  await owner.tap(name!)
  await owner.tap('绑定')
  await relaunch('/pages/index/youhuiquan')
  await owner.settle()
  expect(owner.text).toContain('回头客券')
  await isRecorded()
})

// The two shops differ in trade as well as in id (1 and 70), so a link that always passed one
// fixed trade would fail at one of them.
test('a gift that a restaurant takes is among its coupons, and each coupon leads to its own shop', async () => {
  const screen = await openScreen('xiamanzengwu', { as: 'restaurant' })
  await screen.tap('领取')
  await screen.tap('王记豆制品')
  expect(topPage.value!.query).toEqual({ shid: '2003', hyid: '1' })
  await relaunch('/pages/index/youhuiquan')
  await screen.settle()
  expect(screen.text).toContain('满50可用 满 50 送香干')
  await screen.tap('已失效')
  expect(screen.text).toMatch(/满99可用 开市满减 .* 已失效/)
  await panel('manjianyouhui')
  await screen.settle()
  expect(screen.text).toContain('¥5 满40减5 送水满减')
  await screen.tap('送水满减')
  expect(topPage.value!.query).toEqual({ shid: '2203', hyid: '70' })
})

test('of the merchants’ coupons the tapped one is kept for the app', async () => {
  const screen = await openScreen('quantishishezhi')
  await screen.tap('商户券')
  // The list is static: it holds the elements from before the tap, so the check at the end also
  // needs them to be updated in place.
  const switches = screen.root.querySelectorAll('.van-switch')
  await screen.tap(switches[1]!)
  const kept = () => screen.backend.shop.coupons.filter(({ appOnly }) => appOnly)
  // A set, because several coupons may share the name; what counts is that no other name is kept.
  expect(new Set(kept().map(({ name }) => name))).toEqual(new Set(['叶菜满减']))
  // Finds the first switch that is on, which must be the tapped one. The attribute is the fallback
  // where the DOM does not offer ariaChecked as a property.
  expect(
    [...switches].map(one => one.ariaChecked ?? one.getAttribute('aria-checked')).indexOf('true'),
  ).toBe(1)
})
