/*
 * Drives the bounty screens of buyers and staff against a simulated backend, from the report of a
 * cheaper price to its verdict and coupon. A test opens a screen, taps and types by the Chinese
 * labels, then checks the text shown, the requests sent or the backend's records. Steps share that
 * backend: a test may change its records behind an open screen, or switch the login so that staff
 * judge what a buyer has just sent.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { grantLogin } from '@/state/session'
import { type Bounty, bountiesOf } from '../../../backend/records/bounties'

test('a report that is sent with a double tap is one, and cannot be sent again unchanged', async () => {
  const screen = await openScreen('/pages/huoxuanshang/huoxuanshang', { as: 'restaurant' })
  const before = bountiesOf(screen.backend).length
  await screen.tap('我要悬赏')
  // An empty form asks for the name first, and later a price of 0 is refused. Neither try may send
  // a request.
  await screen.tap('提交悬赏')
  expect(screen.text).toContain('请输入平台名称')
  await screen.type('平台名称', '隔壁市场')
  await screen.type('平台价格', '0')
  await screen.tap('提交悬赏')
  expect(screen.text).toContain('平台价格必须大于0')
  await screen.type('平台价格', '8.8')
  const button = [...screen.root.querySelectorAll('button')].find(
    ({ textContent }) => textContent?.trim() === '提交悬赏',
  )!
  // The first click isn't awaited, so the second can land while the first is still under way. Both
  // go to the element found above.
  button.click()
  await screen.tap(button)
  await screen.tap('已提交')
  // toMatchObject also compares the length of the array, so a second request would fail here.
  expect(screen.sentTo('n15783/save')).toMatchObject([{ pt: '隔壁市场', xdj: '8.8', xshdid: '31' }])
  expect(bountiesOf(screen.backend)).toHaveLength(before + 1)
})

test('the whole class is sorted, not only the goods that have come', async () => {
  const screen = await openScreen('/pages/huoxuanshang/huoxuanshang', { as: 'restaurant' })
  await screen.tap('排序')
  await screen.tap('价格升序')
  // Only the first ￥ amount of a row counts: ￥3.200~4.200/斤 gives 3.2, the cheapest unit.
  const prices = [...screen.root.querySelectorAll('.van-pull-refresh article')].map(row =>
    Number(/￥([\d.]+)/.exec(row.textContent!)?.[1]),
  )
  expect(prices.length).toBeGreaterThan(20)
  expect(prices[0]).toBe(Math.min(...prices))
})

test('a report that staff find valid earns its reporter one coupon, and takes no second verdict', async () => {
  const screen = await openScreen('/pages/index/sywodexuanshang', {
    as: 'restaurant',
    query: { mcid: 100_030, type: 1 },
  })
  const { backend } = screen
  const coupons = () => backend.shop.coupons.filter(({ memberId }) => memberId === 1001)
  const before = coupons().length
  await screen.tap('10斤 ¥44.16')
  await screen.type('平台名称', '隔壁市场')
  await screen.type('平台价格', '8.8')
  await screen.tap('提交悬赏')

  // The login changes while the backend stays, so staff find the report that the buyer has just
  // sent.
  grantLogin(backend.grant(backend.member('manager')))
  await openPage('/pages/xuanshangling/xuanshanghuodong')
  await screen.settle()
  await screen.tap(screen.root.querySelectorAll('.van-tab')[2]!)
  // The newest stands first.
  await screen.tap(screen.root.querySelector('article')!)
  expect(screen.text).toContain('44.16元/10斤')
  await screen.tap('有效')
  await screen.type('请输入备注', '属实')
  await screen.tap('确定')
  expect(screen.sentTo('xuanshangling/huodongsh')).toMatchObject([{ type: '100', beizhu: '属实' }])
  expect(coupons()).toHaveLength(before + 1)
  // The tap itself must fail, as the judged report no longer offers the button.
  await expect(screen.tap('有效')).rejects.toThrow()
  await goBack()
  await screen.settle()
  const waiting = () =>
    [...screen.root.querySelectorAll('article')].map(({ textContent }) => textContent!.slice(2))
  // The second is left out because it is judged next; afterwards the old first and third must
  // stand side by side.
  const [first, , third] = waiting()
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  await screen.tap('无效')
  await screen.tap('确定')
  await goBack()
  await screen.settle()
  expect(waiting().slice(0, 2)).toEqual([first, third])
  const states = bountiesOf(backend).map(({ mcid, state }) => [mcid, state])
  expect(states.filter(([, state]) => state === 1472)).toHaveLength(2)

  grantLogin(backend.grant(backend.member('restaurant')))
  await openPage('/pages/my/wodexuanshang')
  await screen.settle()
  await screen.tap('有效')
  expect(screen.text).toContain('悬品:菜心')
})

test('the ranking and the own reports keep their own choice of states', async () => {
  const screen = await openScreen('/pages/index/xuanshang', { as: 'restaurant' })
  await screen.tap('我的悬赏')
  await screen.tap('审核')
  await screen.tap('榜单')
  // Each pair is one request, in order: the ranking asks for valid reports (1471), the own list
  // first for no certain state and then for 1470, with myde 100. Back on the ranking, 1471 must
  // return instead of the 1470 chosen beside it.
  const asked = screen.sentTo('xuanshang/weblist').map(({ state, myde }) => [state, myde])
  expect(asked).toEqual([
    ['1471', ''],
    ['', '100'],
    ['1470', '100'],
    ['1471', ''],
  ])
})

test('goods are excluded without the classes chosen beside them', async () => {
  const screen = await openScreen('buxuanshangshangpin', { as: 'manager' })
  await screen.tap('添加', 0)
  await screen.tap('生菜')
  expect(screen.text).toContain('添加 生菜')
  await screen.tap('精选')
  expect(screen.text).toContain('小类和品级只能选一个哦')
  await screen.tap('添加', 1)
  await screen.tap('上海青 5斤')
  await screen.tap('添加 1 项')
  const [sent] = screen.sentTo('notRewardSetting/setUpCategory')
  // 生菜 was chosen above but not added, so xlIds must stay empty when the goods are sent.
  expect(sent).toMatchObject({ type: 2, xlIds: '', pjIds: '' })
  expect(sent.cpIds).not.toBe('')

  await screen.tap([...screen.root.querySelectorAll('.van-tag__close')].at(-1)!)
  await screen.tap('确定')
  expect(screen.text).toContain('上海青 5斤')
  expect(screen.text).not.toContain('小白菜 5斤')
})

test('one’s own reports say what has become of each', async () => {
  const backend = createBackend()
  // What a report may earn can stand there before, and after it was found invalid.
  for (const one of bountiesOf(backend)) one.reward = 10
  const screen = await openScreen('/pages/my/wodexuanshang', { as: 'restaurant', backend })
  const outcomes = { 1467: '审核中', 1470: '审核中', 1471: '￥10券', 1472: '无效' }
  const results = [...screen.root.querySelectorAll('.result')].map(one => one.textContent!)
  // Order and number must match the backend's, too. Only state 1471 shows the reward of 10; 1467
  // and 1470 both read 审核中.
  expect(results).toEqual(
    bountiesOf(backend).map(({ state }) => expect.stringContaining(outcomes[state])),
  )
})

test.each([
  [2, true],
  [1, false],
])('a report that another panel hands over as %d can be judged: %s', async (xsbtnshow, can) => {
  const commit = { getxsbtnshow: xsbtnshow, getxshtid: 4001, getxuansId: 310_002 }
  const screen = await openScreen('XuanShangDetail', { as: 'manager', commit })
  expect(screen.text).toContain('西兰花')
  // The two buttons end the page when the report can be judged, so the end of its text tells
  // whether they are there.
  expect(screen.text.endsWith('无效 有效')).toBe(can)
  if (!can) return
  await screen.tap('无效')
  await screen.tap('确定')
  expect(screen.sentTo('xuanshangling/huodongsh')).toMatchObject([
    { sqid: '310002', htid: '4001', type: '101' },
  ])
})

test('a report that a colleague has just judged gets no second verdict', async () => {
  const query = { sqid: 310_002, shenhestateid: 1470 }
  const screen = await openScreen('/pages/xuanshangling/xuanshangshenhedetail', { query })
  await screen.tap('有效')
  // Changed after the dialog has opened: the screen was opened with 1470 and must learn the new
  // state before it sends a verdict.
  bountiesOf(screen.backend).find(({ sqid }) => sqid === query.sqid)!.state = 1471
  await screen.tap('确定')
  expect(screen.text).toContain('刚被别人审核')
  expect(screen.sentTo('xuanshangling/huodongsh')).toEqual([])
})

test('a report shows our price first and then the other platform’s', async () => {
  const query = { id: 310_002 }
  const screen = await openScreen('/pages/index/syXuanShangDetail', { as: 'restaurant', query })
  const [, { cphtid, otherPrice }] = bountiesOf(screen.backend) as [unknown, Bounty]
  const { prices, units } = screen.backend.shop.goods
    .flatMap(({ specs }) => specs)
    .find(spec => spec.cphtid === cphtid)!
  // Prices are kept in thousandths of a yuan for one unit: 4600 for 5 units would be 23.
  const own = (prices.member * units) / 1000
  expect(screen.text).toMatch(new RegExp(`本平台 价格： ${own} .*其他平台 价格： ${otherPrice}元`))
})

test('staff find as many reports in each state as its tab counts', async () => {
  const screen = await openScreen('/pages/xuanshangling/xuanshanghuodong')
  const tabs = screen.root.querySelectorAll('.van-tab')
  for (const tab of tabs) {
    await screen.tap(tab)
    const count = Number(/\d+$/.exec(tab.textContent!)![0])
    expect(screen.root.querySelectorAll('article'), tab.textContent!).toHaveLength(count)
  }
  // Without this check the loop would pass on a page with no tabs.
  expect(tabs).toHaveLength(5)
})

test('who pulls the list down reads its counts again, too', async () => {
  const screen = await openScreen('/pages/xuanshangling/xuanshanghuodong')
  const judged = bountiesOf(screen.backend).filter(({ state }) => state === 1470)
  for (const one of judged) one.state = 1472
  // The refresh event is emitted on the Vue component behind the element, in place of a pull by
  // touch.
  const pull = screen.root.querySelector('.van-pull-refresh') as unknown as {
    __vueParentComponent: { emit(event: string): void }
  }
  pull.__vueParentComponent.emit('refresh')
  await screen.settle()
  expect(screen.text).toMatch(/审核中 ?0/)
})
