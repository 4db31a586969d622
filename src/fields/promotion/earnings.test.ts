/*
 * Opens the earnings screens on a test backend, taps through them by their visible texts and
 * checks two things: what was sent to a service and what the screen then says. Where the backend's
 * own records don't give the case that is needed, a reply is set by hand just before the tap that
 * asks for it. Expected figures are otherwise worked out from the backend's promotion records.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { sum } from '@/common/amount'
import { topPage } from '@/common/navigation'
import { promotionOf } from '../../../backend/records/promotion'

const page = (name: string) => `/pages/xuanchuantuiguangyuangongduan/${name}`

test.each([
  ['sales', page('paiddetail')],
  // Members promote, too, but have recruited nobody.
  ['member', '/pages/my/tuiguangyuan'],
] as const)('with merchants of their own the account %s comes to %s', async (as, address) => {
  const screen = await openScreen('/pages/my/tuiguangyuan', { as })
  await screen.tap('商户招商')
  await screen.tap('招商收益')
  expect(topPage.value!.address).toBe(address)
  expect(screen.text.includes('您不是招商人员')).toBe(as === 'member')
  // The first call is made on opening, for members, with an empty type; the switch to merchants
  // must add exactly one more, with type 1.
  const types = screen.sentTo('promotion/GetNewNewGetMyInformation').map(({ type }) => type)
  expect(types).toEqual(['', '1'])
})

test('from the members’ figures, too, the merchants’ earnings are those of merchants', async () => {
  const screen = await openScreen('/pages/my/tuiguangyuan', { as: 'sales' })
  await screen.tap('招商收益')
  const types = screen.sentTo('promotion/GetRevenueDetailed').map(({ type }) => type)
  expect(types).toEqual(['', '1'])
})

/**
 * Boils each entry down to the first word of its name and whether its amount is negative. The sign
 * looked for is the typographic minus, not the hyphen of the keyboard.
 */
const movements = (root: Element) =>
  [...root.querySelectorAll('article')].map(one => [
    one.querySelector('.name')!.textContent!.split(' ')[0],
    one.querySelector('b')!.textContent!.startsWith('−'),
  ])
test('the bill tells apart what was earned, taken back and paid out', async () => {
  const screen = await openScreen('withdrawbill', { as: 'sales' })
  // The trailing number of the type has to vanish from the comparison, which the split at the
  // space does. A balance of 0 must not be shown at all.
  const row = { type: '撤回推广收益 1', money: -3, times: '2026-12-22 09:00:00', balance: 0 }
  screen.reply('promotion/GetIncomeReflectBill', { code: 200, data: [row] })
  await screen.tap('支出')
  expect(movements(screen.root)).toEqual([['撤回推广收益', true]])
  expect(screen.text).not.toContain('余额')
  await screen.tap('收入')
  const earned = movements(screen.root)
  // Without this the check of every sign below would pass on an empty list.
  expect(earned.length).toBeGreaterThan(3)
  expect(earned.every(([, isLess]) => !isLess)).toBe(true)
  await screen.tap('提现')
  // Flattening names and signs into one set means that a single other name, or one amount without
  // a minus, makes the comparison fail.
  expect(new Set(movements(screen.root).flat())).toEqual(new Set(['提现到银行卡', true]))
})

test.each([
  // Clients are sorted by cash in the place of points: their service knows it so.
  ['gerenziliao', 'NewNewGetTwoMyVip', { fishEgg: '1', price: '', types: '2', type: '2' }],
  ['xinkaikehu', 'GetTeamDetails', { startTime: '', endTime: '', word: '' }],
] as const)(
  '%s shows the second level of those whom somebody brought in',
  async (name, path, asked) => {
    const screen = await openScreen(page(name), { as: 'sales' })
    await screen.tap('二级')
    // The second argument counts from 0 among the matches, so this is the second sort arrow.
    await screen.tap('↕', 1)
    expect(screen.sentTo(`promotion/${path}`).at(-1)).toMatchObject(asked)
    const { people, find } = promotionOf(screen.backend)
    // Second level means that the promoter of one's promoter is 1007. People without a promoter
    // drop out through the optional chaining.
    const second = people.filter(({ promoter }) => find(promoter)?.promoter === 1007)
    // The name stands in the second cell; rows that have no such cell add nothing.
    const shown = [...screen.root.querySelectorAll('tbody tr')].flatMap(
      ({ children }) => children[1]?.textContent ?? [],
    )
    expect(shown.length).toBeGreaterThan(0)
    // The table may show just a part of them, so each name shown must be among the expected ones,
    // not the other way round.
    expect(second.map(one => one.name)).toEqual(expect.arrayContaining(shown))
  },
)

test('rewards are those of the given days, and the largest comes first on request', async () => {
  const query = { startTime: '2026-12-01', endTime: '2026-12-31' }
  const screen = await openScreen(page('newVipGains'), { as: 'sales', query })
  await screen.tap('↑', 1)
  // The days from the address must still be sent along with the sorting.
  expect(screen.sentTo('promotion/GetMoneyReward').at(-1)).toMatchObject({
    ...query,
    price: 100,
    money: 101,
  })
})

test('of the income from shared goods it is told how much still waits', async () => {
  const screen = await openScreen('/pages/goodscount/cashcountdetail', { as: 'sales' })
  // Count and sum come from the same backend that feeds the screen, so they stay right when its
  // records change.
  const waiting = promotionOf(screen.backend)
    .shares()
    .filter(({ promoter, purchase }) => promoter.id === 1007 && !purchase.done)
  const amount = sum(waiting.map(({ money }) => money)).toFixed(2)
  expect(screen.text).toContain(`待核销 ${waiting.length} 笔订单 ￥${amount}`)
})

test('a day without income from shared goods has brought 0.00', async () => {
  const screen = await openScreen('/pages/goodscount/shareincome', { as: 'sales' })
  screen.reply('promotion/GetUserMoneyCount', { code: 200, data: null })
  await screen.tap('今日')
  expect(screen.text).toContain('总收益 ￥0.00')
})

test('who looks at the income that waits is not told that none has come', async () => {
  const screen = await openScreen('/pages/goodscount/shareincome', { as: 'sales' })
  expect(screen.text).toMatch(/总收益 ￥.*已核销 ￥/)
  await screen.tap(screen.root.querySelectorAll('.van-tab')[2]!)
  // The lookahead rejects 0.00, so an amount that is merely missing its data doesn't pass.
  expect(screen.text).toMatch(/待核销 ￥(?!0\.00)/)
  expect(screen.text).not.toContain('已核销 ￥')
})

test('only goods with a fee of their own say what it is', async () => {
  const query = { shid: 2002 }
  const screen = await openScreen('/pages/setpromotion/promotiongoods', { query })
  const fee = { type: '自定义推广费', oneSale: '5%', twoSale: '2%' }
  // Both goods carry the same fees and differ in iszdy alone: the one with 101 must hide them, the
  // one with 100 must show them.
  const data = [101, 100].map(iszdy => ({ spName: `商品${iszdy}`, iszdy, ...fee }))
  screen.reply('cooperate/GetShoppingDetails', { code: 200, data })
  await screen.tap('全部类型')
  await screen.tap('自定义推广赞')
  expect(screen.sentTo('cooperate/GetShoppingDetails').at(-1)).toMatchObject({ type: '101' })
  const [first, second] = screen.root.querySelectorAll('article')
  expect(first!.textContent).not.toContain('一级分销')
  expect(second!.textContent).toMatch(/一级分销5%.*二级分销2%/)
})
