/*
 * Follows plans and orders across several screens that share one backend, so that what is done on
 * one page must turn up on the next. The tests act through taps, then compare the screen with the
 * records that plansOf reads from the same backend. relaunch changes the page while the backend
 * keeps its state, and settle has to follow it before anything is read or tapped. Plan numbers and
 * days belong to the sample data of that backend.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { plansOf } from '../../../backend/records/plans'
import { priceTerms } from '../../../backend/records/priceTerms'

/**
 * Pages marked inert are passed over, so that a row or link of a page left behind is neither
 * counted nor tapped. The spread makes a real array, which find, filter and map need.
 */
const all = (screen: OpenedScreen, selector: string) => [
  ...screen.root.querySelectorAll(`[data-page]:not([inert]) ${selector}`),
]
const rows = (screen: OpenedScreen) => all(screen, 'tbody tr').map(row => row.textContent!)
/**
 * Opens a component inside the common yemian page by its name, and returns once it has settled, so
 * callers can tap at once.
 */
async function show(screen: OpenedScreen, component: string) {
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}

test('a service is handed in, a plan is paid: finance and its merchant find its lines', async () => {
  const screen = await openScreen('caiwufukuan')
  const plans = plansOf(screen.backend)
  // Taken before the taps and read after them: the checks of state below work because find hands
  // out the live records and not copies.
  const [paid, hotel, cleaning] = [26122202, 26122208, 26122209].map(id => plans.find(id))
  await screen.tap(all(screen, '.card .van-checkbox')[1]!)
  await screen.tap('提交')
  await screen.tap('确定')
  // Only the ticked service moves on. The other plan must still be waiting, which shows that 提交
  // doesn't hand in the whole list.
  expect([hotel, cleaning].map(plan => plan!.state)).toEqual(['waiting', 'reviewed'])

  await relaunch('/pages/caiwurishiriqing/caiwufukuan')
  await screen.settle()
  // The 1 picks the second button of that text, counted from 0.
  await screen.tap('确认付款', 1)
  await screen.tap('确定')
  // Paying one plan must leave the reviewed service next to it unpaid.
  expect([paid, cleaning].map(plan => plan!.state)).toEqual(['paid', 'reviewed'])

  await show(screen, 'paymentview')
  await screen.tap('待审核')
  await screen.tap('已付款')
  await screen.tap('查询')
  /** Each line of the plan, and nothing else. */
  const isDetailed = () => {
    // Keeps the rows that contain KH, so sums and other rows don't disturb the count. The rows
    // must then stand in the order of the plan's lines, since they are compared by place.
    const lines = rows(screen).filter(row => row.includes('KH'))
    expect(lines).toHaveLength(paid!.lines.length)
    for (const [place, { name, price, num, money }] of paid!.lines.entries())
      for (const text of [name, price, num, money]) expect(lines[place]).toContain(`${text}`)
  }
  await screen.tap(all(screen, 'tbody .link')[0]!)
  isDetailed()

  // The merchant's way to the same lines: the first tap on the day opens the plans of the payment,
  // the second the lines of the plan.
  await relaunch('/pages/shanghu/HuiZong/fukuanjiluhuizong', { shid: paid!.shid })
  await screen.settle()
  await screen.tap('2026-12-22')
  await screen.tap('2026-12-22')
  isDetailed()
})

test('an order is settled at the price of its time, whatever it is when somebody first looks', async () => {
  const { backend, wait } = await openScreen('caiwufukuan')
  const { shop } = backend
  await send(backend, 'restaurant', 'web/addcart', { cphtid: 100_030, num: 4 })
  await send(backend, 'restaurant', 'web/doorder', { ids: shop.cart.at(-1)!.gwcid })
  const order = shop.orders.at(-1)!
  order.state = 'underWay'
  // Moves the clock on, so that the new price is clearly later than the order.
  await wait(1000)
  const goods = shop.goods.find(({ mcid }) => mcid === 10_003)!
  priceTerms(backend).settle(goods, goods.specs[0]!, 182, '周老板')
  // Looked up only now, after the price has changed, because the test is about a plan that nobody
  // has read before.
  const { lines } = plansOf(backend).find(26122301)
  // 4 at 18.2 make 72.8. The 182 that was settled a second later must not reach this line.
  expect(lines.find(line => line.order === order)).toMatchObject({ price: 18.2, money: 72.8 })
})

test('a service that was paid stands among the payments, and among those of its merchant', async () => {
  const screen = await openScreen('caiwufukuan')
  const plan = plansOf(screen.backend).find(26122209)
  await screen.tap(all(screen, '.card .van-checkbox')[1]!)
  await screen.tap('提交')
  await screen.tap('确定')
  await relaunch('/pages/caiwurishiriqing/caiwufukuan')
  await screen.settle()
  // Found by the number of the plan rather than by place, so the button tapped below is sure to
  // belong to it.
  const due = all(screen, 'section').find(({ textContent }) => textContent!.includes('26122209'))!
  await screen.tap(due.querySelector('.van-button')!)
  await screen.tap('确定')
  expect(plan.state).toBe('paid')

  await show(screen, 'paymentview')
  await screen.tap('待审核')
  await screen.tap('已付款')
  await screen.tap('查询')
  // Exactly one row: the service that was paid, and no other that is still open.
  expect(rows(screen).filter(row => row.includes('服务'))).toHaveLength(1)
  await relaunch('/pages/shanghu/HuiZong/fukuanjiluhuizong', { shid: plan.shid })
  await screen.settle()
  await screen.tap('2026-12-22')
  await screen.tap('2026-12-22')
  expect(rows(screen).join()).toContain(plan.lines[0]!.name)
})

test('of the restocking plans the tapped one is refused, for the reason that was typed', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  const plans = plansOf(screen.backend)
  await screen.tap('王记豆制品')
  await screen.type('备注', '少送两件')
  await screen.tap('不通过')
  // The plans before and after the tapped one must keep their empty remarks, so a reason can't
  // spread over the list.
  expect([26122203, 26122204, 26122205].map(id => plans.find(id).remark)).toEqual([
    '',
    '少送两件',
    '',
  ])
  expect(plans.find(26122204).state).toBe('refused')
})

test('the tapped goods shows who has ordered it for that day, and which truck it is on', async () => {
  const screen = await openScreen('mingridingdanindex')
  await screen.tap('下一日')
  await screen.tap('查询')
  // Cuts a leading part in brackets off the link, then finds the goods by the name that is left.
  // It reads the page that is open at that moment, so it is called before the tap that opens a
  // sheet.
  const idOf = (row: number) => {
    const link = all(screen, 'tbody .link')[row]!.textContent!.replace(/^\(.*\)/, '')
    return screen.backend.shop.goods.find(({ name }) => name === link)!.mcid
  }
  const mcid = idOf(1)
  await screen.tap(all(screen, 'tbody .link')[1]!)
  // The request carries the day that was stepped to, not today, and the id as text. The one for
  // packages below carries it as a number.
  expect(screen.sentTo('other/08dj03')).toEqual([{ mcid: `${mcid}`, riqi: '2026-12-23' }])

  await show(screen, 'baoguochakan')
  await screen.tap('上一日')
  const packed = { riqi: '2026-12-21', mcid: idOf(1), biaozhong: '1斤' }
  await screen.tap(all(screen, 'tbody .link')[1]!)
  expect(screen.sentTo('992710')).toEqual([packed])
})

test('goods that are looked for in the class that stands open may be ordered in another', async () => {
  const screen = await openScreen('mingridingdanindex')
  await screen.tap('叶菜类')
  await screen.type('请输入产品名称', '五花肉')
  await screen.tap('确定')
  // The message must speak of the open class alone, as the goods may well exist in another.
  expect(screen.text).toContain('叶菜类里没有符合的商品')
})

test.each([
  ['baoguochakan', '', '992710'],
  ['mingridingdanindex', '查询', 'other/08dj03'],
])('%s: an open sheet stays with the day of its goods past midnight', async (name, tap, path) => {
  const screen = await openScreen(name)
  if (tap) await screen.tap(tap)
  await screen.tap(all(screen, 'tbody .link')[1]!)
  // The clock passes midnight and the page becomes visible twice, which makes the open sheet ask
  // again each time.
  for (const minute of ['05', '10']) {
    vi.setSystemTime(`2026-12-23T00:${minute}`)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
  }
  const days = screen.sentTo(path).map(({ riqi }) => riqi)
  // One request for opening the sheet and two for the returns, all for the 22nd, although the
  // clock already shows the 23rd.
  expect(days).toEqual(Array(3).fill('2026-12-22'))
})
