/*
 * Drives the coupon screens from the outside: a screen is opened by name or path, worked by
 * tapping and typing what a user sees, and judged by its text, by the requests that sentTo returns
 * or by the records of the backend behind it. Those records are the state that screens share, so
 * some cases change them between two steps, and one hands its backend on to a second screen.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, relaunch } from '@/common/navigation'
import { trafficCouponsOf } from '../../../backend/records/trafficCoupons'

test.each([
  ['manjianyouhui', '领取', '送水满减', '领取成功', '满40可用 送水满减'],
  ['lingquanhongbao', '开', '老周鲜肉铺', '领取金额5', '满30可用 鲜肉红包'],
])('of the coupons of %s the tapped one is claimed', async (name, button, coupon, told, kept) => {
  const screen = await openScreen(name, { as: 'restaurant' })
  const claimed = () =>
    screen.backend.shop.coupons.filter(one => one.memberId === 1001 && one.claimed)
  // Taken before the tap, so coupons that member 1001 already holds don't count. The later
  // comparison goes by object identity, and the one-element array also fails if a second coupon
  // was claimed along with the tapped one.
  const before = claimed()
  await screen.tap(button, button === '领取' ? 1 : 0)
  expect(screen.text).toContain(told)
  const added = claimed().filter(one => !before.includes(one))
  expect(added.map(one => `${one.name}${one.notes}`)).toEqual([expect.stringContaining(coupon)])
  const { backend } = screen
  expect((await openScreen('youhuiquan', { as: 'restaurant', backend })).text).toContain(kept)
})

test('a package holds the coupons of all its places', async () => {
  const screen = await openScreen('/pages/quantaocan/xinzengtaocan/xinzengtaocan')
  await screen.type('套餐名称', '年末两连券')
  for (const [place, coupon] of [
    ['第二张', '新客首单券'],
    ['第五张', '回头客券'],
  ] as const) {
    await screen.tap(place)
    await screen.tap(coupon)
  }
  await screen.tap('生成套餐')
  // The second and fifth places are filled and the others left empty. Joined with their gaps, the
  // ids would read ",10201,,,10202", so the empty places have to be dropped first.
  expect(screen.sentTo('store/couponPackageAdd')).toEqual([
    { packageName: '年末两连券', n15246ids: '10201,10202' },
  ])
})

test('a coupon that is opened on the way is there for the package, whose name stays', async () => {
  const screen = await openScreen('/pages/quantaocan/xinzengtaocan/xinzengtaocan')
  await screen.type('套餐名称', '年末券')
  await screen.tap('引流券')
  await screen.tap(screen.root.querySelectorAll('.van-switch')[2]!)
  await screen.tap('确定')
  // The package page has to come back with its typed name, and its choice of coupons has to
  // include the one just switched on.
  await goBack()
  await screen.settle()
  await screen.tap('第一张')
  await screen.tap('周末加油券')
  await screen.tap('生成套餐')
  expect(screen.sentTo('store/couponPackageAdd')).toEqual([
    { packageName: '年末券', n15246ids: '10203' },
  ])
})

test('a package that is gone on with has its coupons as they are by now', async () => {
  const page = '/pages/quantaocan/xinzengtaocan/xinzengtaocan'
  const screen = await openScreen(page)
  await screen.type('套餐名称', '年末两连券')
  for (const coupon of ['新客首单券', '回头客券']) {
    await screen.tap(coupon === '回头客券' ? '第二张' : '第一张')
    await screen.tap(coupon)
  }
  await relaunch('/pages/my/my')
  // Both records change while the half-filled package is put aside. The new tier has to show up as
  // 满300减10 once it is gone on with, and the second coupon, now at 101, has to stop the package
  // from being made.
  const [first, second] = trafficCouponsOf(screen.backend).coupons
  first!.voucherRuleVoList = [{ startMoney: 300, money: 10 }]
  second!.open = 101
  await relaunch(page)
  await screen.settle()
  await screen.tap('继续填写')
  expect(screen.text).toContain('满300减10')
  await screen.tap('生成套餐')
  expect(screen.text).toContain('有引流券已停用，请重新选择')
})

test('the tapped traffic coupon is paused, not the first one', async () => {
  const screen = await openScreen('yinliuquan')
  const states = () =>
    [...screen.root.querySelectorAll('.van-switch')].map(one => one.getAttribute('aria-checked'))
  expect(states()).toEqual(['true', 'true', 'false'])
  await screen.tap(screen.root.querySelectorAll('.van-switch')[1]!)
  await screen.tap('确定')
  expect(states()).toEqual(['true', 'false', 'false'])
  const [, second] = screen.root.querySelectorAll('article')
  expect(second!.textContent).toMatch(/2026-12-22 .*暂停/)
})

test('what a colleague changes of a traffic coupon stays, and is replaced only after a question', async () => {
  const screen = await openScreen('yinliuquan')
  const [, stored] = trafficCouponsOf(screen.backend).coupons
  await screen.tap('满150元减20元,')
  // Changed after the sheet was opened, which therefore still holds the old values. Saving 44 over
  // 55 has to ask first, and typeNumber must stay 9 because nobody edited it here.
  Object.assign(stored!, { money: 55, typeNumber: 9 })
  await screen.type('券金额', '44')
  await screen.tap('保存')
  expect(screen.text).toContain(`${stored!.name}刚被改为 55，仍改为 44 吗？`)
  await screen.tap('确定')
  expect(stored).toMatchObject({ money: 44, typeNumber: 9 })
})

test.each([
  ['/pages/quantaocan/quantaocan', 'store/couponPackageState', '开启“新客三连券”？'],
  ['quantishishezhi', 'allorder/editJuanStatus', '“新鲜到店券”改为APP和公众号都可以使用？'],
])(
  'what got no answer in %s is not switched back by the next tap',
  async (name, call, question) => {
    // Deleting from the set succeeds once, so the first call ends in a 502 and later ones get
    // their real response.
    const lost = new Set([`/${call}`])
    const screen = await openScreen(name, {
      answer: (response, path) =>
        lost.delete(path) ? new Response('', { status: 502 }) : response,
    })
    // The second tap has to ask about the same change again instead of sending the opposite one,
    // which is why a single request is expected.
    for (const _ of [1, 2]) await screen.tap(screen.root.querySelector('.van-switch')!)
    expect(screen.text).toContain(question)
    expect(screen.sentTo(call)).toHaveLength(1)
  },
)

test('a merchant without a code gets none that nobody can pay by', async () => {
  // The record exists and has a name, yet collectionCode answers null for it because bianma is
  // empty.
  const data = { 'business/collectionCode': { shname: '青禾蔬菜', bianma: null } }
  const screen = await openScreen('collectioncode', { as: 'supplier', data })
  expect(screen.text).toContain('还没有收款码')
})

test('what a coupon of a package takes off is not rounded', async () => {
  const screen = await openScreen('/pages/quantaocan/quantaocan', {
    data: {
      'store/couponPackageList': [
        {
          couponPackageId: 1,
          packageName: '年末',
          customerPoolVo: [{ customerNum: 3, linkNum: 2 }],
        },
      ],
      'store/couponPackageDetail': [
        { code: 1, couponRulesVoList: [{ startMoney: '50.00', money: '2.50' }] },
      ],
    },
  })
  // The tier's amounts are strings: "50.00" is shown as 50 and "2.50" as 2.5, where whole numbers
  // would promise customers a wrong discount.
  await screen.tap('客户池3家，联系2家')
  expect(screen.text).toContain('满50减2.5')
})
