/*
 * Checks how merchants' plans are gathered, corrected, decided on and paid, with the stress on
 * what happens when answers get lost or colleagues act in between. Two tests call the functions of
 * `payments` directly; the others open a screen on a backend of their own and work it by its
 * visible texts. They interfere by changing the backend's records, by queueing a `reply` for the
 * next request to a path, or by `answer`, which may replace or delay a response. `sentTo` then
 * tells what was really sent, which matters more here than what the screen says.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { relaunch } from '@/common/navigation'
import { today } from '@/common/period'
import { plansOf, settlementOf } from '../../../backend/records/plans'
import { byMerchant, figureProblem, type PaymentLine } from './payments'

const PAYMENTS = '/pages/caiwurishiriqing/caiwufukuan'
/**
 * Every line bears the same name, so only `shid` can keep merchants apart. The cast lets a line do
 * with the four fields that these tests need.
 */
const line = (shid: number, plan: number, money: number | string) =>
  ({ shid, shname: '同名商行', n15182id: plan, money }) as PaymentLine

test('merchants of one name stay apart, and all plans of one are paid', () => {
  // For merchant 1 the text "2.25" has to be added as a number: 1.5 + 2.25 + 0.1 = 3.85. Plan 11
  // occurs twice but is listed once. The empty amount of plan 22 leaves merchant 2 without a
  // total, though 7 is known.
  const lines = [line(1, 11, 1.5), line(2, 21, 7), line(1, 12, '2.25'), line(1, 11, 0.1)]
  const due = byMerchant([...lines, line(2, 22, '')])
  expect(due.map(({ total, plans }) => [total, plans.map(({ id }) => id)])).toEqual([
    [3.85, [11, 12]],
    // What is known of it would pass for all.
    [undefined, [21, 22]],
  ])
  expect(due.map(({ shname }) => shname)).toEqual(['同名商行 编号 1', '同名商行 编号 2'])
})

// The sign of the line's present amount sets the range: a sale takes nothing below zero, a
// deduction nothing above it. `Number` would read "" as 0 and "1e3" as 1000, so both must be
// turned down by their form.
test.each([
  ['12.5', 3, undefined],
  ['', 3, '请输入正确的数字'],
  ['1e3', 3, '请输入正确的数字'],
  ['-1', 3, '不能小于 0'],
  ['-1', -3, undefined],
  ['0', -3, undefined],
  ['1', -3, '这是扣款，请输入负数，不扣就输入 0'],
])('"%s" in a line of %s: %s', (text, money, problem) => {
  expect(figureProblem(text, line(1, 1, money))).toBe(problem)
})

test('a corrected plan is paid once with the merchant’s other one, and its supplier sees it settled', async () => {
  const screen = await openScreen(PAYMENTS)
  await screen.tap('付款')
  expect(screen.text).toContain('请先勾选付款数据')

  const [first] = screen.root.querySelectorAll<HTMLElement>('[aria-label$=的单价]')
  await screen.tap(first!)
  expect(screen.text).toContain('青禾蔬菜 计划 26122201')
  // The letter o makes this no number. The input must stay open, as the next text is typed without
  // tapping the price again.
  await screen.type('请输入', '1o')
  await screen.tap('确定')
  await screen.type('请输入', '10')
  await screen.tap('确定')
  // The first correction sends the new price with the old amount; only the question after it
  // offers to let the amount follow.
  const [{ num, money }] = screen.sentTo('finance/financeUpdateDetail')
  expect(screen.text).toContain(`${num} × 10.00 = ${num}0.00，金额还是 ${money}`)
  await screen.tap('确定')
  // Agreeing sends a second correction, now with the amount worked out as quantity times price.
  const corrections = screen.sentTo('finance/financeUpdateDetail')
  expect(corrections).toMatchObject([{ price: 10 }, { num, price: 10, money: num * 10 }])

  await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  await screen.tap(screen.root.querySelector('footer .van-button--primary')!)
  // 1 % deposit and 0.6 % fee are kept back, and each plan is subsidised.
  expect(screen.text).toContain('确认付款 ¥1644.25？\n2 个计划，货款 ¥1645.59\n青禾蔬菜')
  await screen.tap('确定')
  const [{ jhids, sqid }] = screen.sentTo('996211')
  // Both plans of the merchant go out in one payment, joined by a comma under a single number.
  expect(jhids).toBe('26122201,26122202')
  expect(screen.text).not.toContain('青禾蔬菜')
  await screen.tap('已付款')
  expect(screen.text).toContain('青禾蔬菜')

  // Goes straight to the service, past the checks of the screen: the same plans must not be
  // accepted again, even under another number.
  const again = await screen.backend.fetch(
    new Request('http://x/996211', {
      method: 'POST',
      body: JSON.stringify({ jhids, sqid: sqid + 1 }),
      headers: { Authorization: screen.backend.grant(screen.backend.member('manager')).token },
    }),
  )
  expect((await again.json()).code).not.toBe(200)

  // The merchant's own page is opened on the same backend, so it shows whether the payment reached
  // the records that the supplier sees.
  await relaunch('/pages/shanghu/HuiZong/DingDanDetail', { riqi: '2026-12-01', shid: 2001 })
  await screen.settle()
  const rows = [...screen.root.querySelectorAll('tbody tr')].map(row => row.textContent!)
  expect(rows.filter(row => row.includes('2026-12-22')).every(row => row.includes('已结算'))).toBe(
    true,
  )
})

test('what is delivered once its merchant has been paid is owed by a further plan', async () => {
  const screen = await openScreen(PAYMENTS)
  const { orders } = screen.backend.shop
  await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  await screen.tap(screen.root.querySelector('footer .van-button--primary')!)
  await screen.tap('确定')
  expect(screen.text).not.toContain('青禾蔬菜')
  // The delivery is written into the backend's records after the payment, so its goods can't
  // belong to a plan that has been paid.
  const order = orders.find(({ hyid, state }) => hyid === 1 && state === 'underWay')!
  order.state = 'delivered'
  order.timeline.push({ time: '2026-12-22 10:00:00', text: '商品已送达' })
  await screen.tap('查询')
  // The merchant had vanished from the list once it was paid, so a card with its name must come
  // from the further plan.
  const due = [...screen.root.querySelectorAll('article')].find(({ textContent }) =>
    textContent!.includes('青禾蔬菜'),
  )!
  // Six of its eight goods are of this merchant: 26.68 + 13.8 + 23.92 + 30.36 + 81.42 + 45.08.
  expect(due.querySelectorAll('tbody tr')).toHaveLength(6)
  expect(due.textContent).toContain('¥190.29')
})

test('a quantity that was corrected without an answer is followed by its amount, too', async () => {
  let isLost = true
  const screen = await openScreen(PAYMENTS, {
    // The backend has already carried out the correction when its response is swapped for
    // unreadable text. The change is stored, but the screen can't know that.
    answer: (response, path) =>
      isLost && path.endsWith('financeUpdateDetail') ? new Response('lost') : response,
  })
  const [, second] = screen.root.querySelectorAll<HTMLElement>('[aria-label$=的数量]')
  await screen.tap(second!)
  await screen.type('请输入', '1')
  await screen.tap('确定')
  isLost = false
  // The notice comes first.
  await screen.tap('确定')
  // The amount still stands at 460.32, which is 3 × 153.44, though the quantity is 1 by now. The
  // question about the amount must therefore come even after a lost answer.
  expect(screen.text).toContain('1 × 153.44 = 153.44，金额还是 460.32')
  await screen.tap('确定')
  expect(screen.sentTo('finance/financeUpdateDetail')[1]).toMatchObject({ num: 1, money: 153.44 })
})

// Code 101 with these words is a refusal in form but only means an empty list. A payment then
// finds its plans gone and says so, while a decision on a plan that is already open goes through.
test.each([
  ['确认付款', PAYMENTS, 'finance/financeList', '有计划已经由同事处理'],
  ['通过', 'examinreplenishmentpayment', 'findbuhuokuan', '操作成功'],
])('%s goes on where the list before it says 无数据', async (action, name, path, text) => {
  const screen = await openScreen(name)
  if (action === '通过') await screen.tap('老周鲜肉铺')
  screen.reply(path, { code: 101, msg: '无数据' })
  await screen.tap(action)
  expect(screen.text).toContain(text)
})

test('a payment without an answer is not offered again from the old list of its merchant', async () => {
  const screen = await openScreen(PAYMENTS)
  await screen.tap('全部商户')
  await screen.tap('洞庭水产', 1)
  expect(screen.text).not.toContain('青禾蔬菜')
  await screen.tap('确认付款')
  screen.reply('996211', 'no answer')
  await screen.tap('确定')
  expect(screen.text).toContain('可能已经付款')
  // Four lists for the chosen merchant: on choosing it, before the question, after agreeing, and
  // once the payment got no answer. Only requests with `shid` count, so the last one must keep the
  // filter too.
  expect(screen.sentTo('finance/financeList').filter(({ shid }) => shid)).toHaveLength(4)
})

test('the evening’s list tells past midnight what was paid, and the next morning begins with its own', async () => {
  const screen = await openScreen(PAYMENTS)
  vi.setSystemTime('2026-12-22T23:59')
  await screen.tap('确认付款', 1)
  screen.reply('996211', 'no answer')
  await screen.tap('确定')
  // The first tap agrees to the payment, this one closes the notice that no answer came.
  await screen.tap('确定')
  // Both times are tried on the same screen, in this order. Coming back at 00:02 must keep the
  // list of the 22nd, where the outcome of the payment can be looked up; at 09:00 the new day
  // takes over.
  for (const [time, isNext] of [
    ['00:02', false],
    ['09:00', true],
  ] as const) {
    vi.setSystemTime(`2026-12-23T${time}`)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    expect(screen.text.includes('12-23')).toBe(isNext)
  }
})

test('who agrees at once pays, though the service has just answered what is due', async () => {
  const screen = await openScreen(PAYMENTS)
  await screen.tap('确认付款', 1)
  // Queued only after the question is up, so it meets the check that follows the agreement. That
  // refusal must be neither shown nor final: the check is repeated within the second, and exactly
  // one payment goes out.
  screen.reply('finance/financeList', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('确定')
  expect(screen.text).not.toContain('操作已生效')
  await screen.wait(1000)
  expect(screen.sentTo('996211')).toHaveLength(1)
})

test('what a colleague has paid while the question stood is not paid again', async () => {
  const screen = await openScreen(PAYMENTS)
  await screen.tap('确认付款', 1)
  const plans = plansOf(screen.backend)
  // Paid in the records while the question is open. The check before it has passed, so only the
  // one after agreeing can notice.
  plans.pay(plans.draw(), [plans.find(26122202)])
  await screen.tap('确定')
  expect(screen.text).toContain('有计划已经由同事处理')
  expect(screen.text).not.toContain('计划 26122202')
  expect(screen.sentTo('996211')).toEqual([])
})

test('a service’s plan that a colleague has handed in is not deleted from the list of before', async () => {
  const screen = await openScreen('caiwufukuan')
  const plans = plansOf(screen.backend)
  const [handedIn] = plans.between(today(), today(), { services: true })
  await screen.tap('全选')
  // Changed after the ticking, so the screen still holds the plan as one that may be deleted.
  handedIn!.state = 'reviewed'
  await screen.tap('删除')
  expect(screen.text).toContain('有计划已经由同事处理')
  expect(screen.sentTo('finance/financeDeletefuwu')).toEqual([])
})

test('the question names which of two merchants of one name is paid', async () => {
  const screen = await openScreen(PAYMENTS, {
    // Renames one merchant in each list on its way to the screen, so that two with different
    // numbers share a name.
    answer: async (response, path) =>
      path.endsWith('financeList')
        ? new Response((await response.text()).replaceAll('洞庭水产', '青禾蔬菜'))
        : response,
  })
  await screen.tap('确认付款', 1)
  expect(feedback.question?.message).toMatch(/青禾蔬菜 编号 2001$/)
})

test('a plan whose balance can’t be had is paid only after a question that says so', async () => {
  const screen = await openScreen(PAYMENTS)
  // Before the question and once more after it.
  for (let time = 0; time < 2; time++)
    screen.reply('offline/getbalanceList', { RET: 100, MSG: '无数据', data1: [], data2: [] })
  await screen.tap('确认付款', 1)
  expect(screen.text).toContain('没有查到应付金额，仍要付款吗？\n1 个计划，货款')
  expect(screen.sentTo('996211')).toEqual([])
  await screen.tap('确定')
  expect(screen.sentTo('996211')).toMatchObject([{ jhids: '26122202' }])
})

test('nothing is paid without the number to pay under, and what was ticked stays so', async () => {
  const screen = await openScreen(PAYMENTS)
  const payTicked = () => screen.tap(screen.root.querySelector('footer .van-button--primary')!)
  await screen.tap(screen.root.querySelectorAll('.card .van-checkbox')[1]!)
  await payTicked()
  // A success without `sqid`: `drawNumber` has to throw here, before the payment is sent. The
  // second try ticks nothing again, so it only works if the first left the choice as it was.
  screen.reply('other/990701', { code: 200, msg: '成功', data: null })
  await screen.tap('确定')
  expect(screen.text).toContain('尚未付款')
  expect(screen.sentTo('996211')).toEqual([])
  await payTicked()
  await screen.tap('确定')
  expect(screen.sentTo('996211')).toHaveLength(1)
  expect(screen.text).toContain('已选 0')
})

test('a correction leaves a colleague’s alone, and nothing is paid by the sums from before it', async () => {
  let corrected = false
  const screen = await openScreen(PAYMENTS, {
    answer(response, path) {
      // From the first correction on, lists are unreadable, so the screen is left with the sums
      // from before it.
      if (path.endsWith('financeUpdateDetail')) corrected = true
      return corrected && path.endsWith('financeList') ? new Response('lost') : response
    },
  })
  const seconds = (field: string) =>
    screen.root.querySelectorAll<HTMLElement>(`[aria-label$=的${field}]`)[1]!
  const { backend } = screen
  const { token } = backend.grant(backend.member('manager'))
  const colleague = (path: string, sent: object) =>
    backend.fetch(
      new Request(`http://x/finance/${path}`, {
        method: 'POST',
        headers: { authorization: token, 'content-type': 'application/json' },
        body: JSON.stringify(sent),
      }),
    )
  const list = await colleague('financeList', { riqi: '2026-12-22', shid: '', state: 1 })
  const { n15182id: n15182, n15183id: n15183, price, money } = (await list.json()).data[1]
  // The colleague sets the quantity to 9 after the screen has loaded its list. The user changes
  // only the price, yet 9 must be sent: the other figures have to come from a fresh read, not from
  // what is shown.
  await colleague('financeUpdateDetail', { num: 9, price, money, n15182, n15183 })
  await screen.tap(seconds('单价'))
  await screen.type('请输入', '10')
  await screen.tap('确定')
  expect(screen.sentTo('finance/financeUpdateDetail')).toMatchObject([{ num: 9, price: 10 }])
  await screen.tap('确认付款')
  expect(screen.text).toContain('列表还没有刷新')
  // The payment stops so early that not even a number is drawn for it.
  expect(screen.sentTo('other/990701')).toEqual([])
})

test('who has corrected an amount pays at once: the question waits for the new sums', async () => {
  let signal: Promise<void> | undefined
  let comesBack = () => {}
  const screen = await openScreen(PAYMENTS, {
    async answer(response, path) {
      // The correction starts a promise that later lists wait for. The list read before it finds
      // no `signal` yet and passes at once; the one after it hangs until `comesBack` is called.
      if (path.endsWith('financeUpdateDetail'))
        signal = new Promise(resolve => {
          comesBack = resolve
        })
      if (path.endsWith('financeList')) await signal
      return response
    },
  })
  await screen.tap(screen.root.querySelector('[role=checkbox]')!)
  await screen.tap(screen.root.querySelector('[aria-label$=的金额]')!)
  await screen.type('请输入', '10')
  // Clicks the button itself and doesn't wait for the screen to settle, as the list is still held
  // back at that point.
  const click = (text: string) =>
    [...document.querySelectorAll('button')].find(one => one.textContent!.trim() === text)!.click()
  const asked = screen.sentTo('finance/financeList').length
  click('确定')
  // Before the correction, and after it.
  await vi.waitFor(() => expect(screen.sentTo('finance/financeList')).toHaveLength(asked + 2))
  click('确认付款')
  comesBack()
  await screen.settle()
  // The `s` flag lets the dot match line breaks, because the amount and the number of plans stand
  // on different lines of the question.
  expect(screen.text).toMatch(/确认付款 ¥.+ 个计划/s)
})

test('a decision moves a restocking plan to those that finance has treated', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  await screen.tap('老周鲜肉铺')
  expect(screen.text).toContain('合计 无')
  await screen.tap('通过')
  expect(screen.sentTo('findbuhuokuanShenhe')).toEqual([
    { beizhu: '', n15182: 26122203, n20002_90: 100 },
  ])
  // Day and merchant are neighbouring cells, whose texts join without a space. Looking only into
  // the table body keeps other mentions of the name out.
  expect(screen.root.querySelector('tbody')!.textContent).not.toContain('2026-12-22老周鲜肉铺')
  await screen.tap('未处理')
  await screen.tap('财务处理')
  expect(screen.root.querySelector('tbody')!.textContent).toContain('2026-12-22老周鲜肉铺')
  // What is decided can be looked at.
  await screen.tap('老周鲜肉铺')
  expect(screen.text).toContain('合计 无')
  expect(screen.text).not.toContain('不通过')
})

test('a restocking plan that has waited for weeks is named above those of the last days', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  const plans = plansOf(screen.backend).between('2026-12-01', '2026-12-05')
  const plan = plans.find(({ kind }) => kind === 2)!
  // Put back to waiting by hand, on a day within the 30 days from 11-11 to 12-10 that the hint
  // covers but the list itself doesn't show.
  plan.state = 'waiting'
  await screen.tap('上一日')
  expect(screen.text).not.toContain(plan.day)
  await screen.tap('11-11 至 12-10 还有 1 个计划没有审核，点此查看')
  expect(screen.text).toContain(plan.day)
})

test('a plan that was only just closed opens again, and nobody reads that it is decided', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  // The service takes the reopening for a repeated action. The screen must wait and ask again, and
  // not pass the refusal on as if the plan were decided.
  screen.reply('findbuhuokuanMingxi', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('老周鲜肉铺')
  expect(screen.text).not.toContain('操作已生效')
  await screen.wait(1000)
  expect(screen.text).toContain('合计 无')
})

test('who opens a plan reads that what is owed for it can’t be had: the older amount stands there', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  // Only the balance fails. The goods of the plan must still appear, with the service's reason
  // beside them.
  screen.reply('offline/getbalanceList', { code: 500, msg: '结算还没有生成' })
  await screen.tap('老周鲜肉铺')
  expect(screen.text).toContain('合计 无')
  expect(screen.text).toContain('结算还没有生成')
})

test('a decision without an answer can’t be sent again from the old list', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  await screen.tap('老周鲜肉铺')
  screen.reply('findbuhuokuanShenhe', 'no answer')
  // Two lists are queued: the empty one serves the check before the decision, the unanswered one
  // the reread after it. Even though that reread fails, the old row must be gone.
  screen.reply('findbuhuokuan', { code: 200, msg: '', data: [] })
  screen.reply('findbuhuokuan', 'no answer')
  await screen.tap('通过')
  expect(screen.text).toContain('可能已经提交')
  expect(screen.text).not.toContain('老周鲜肉铺')
})

test('what is owed for a restocking plan fits its goods, though a colleague has corrected them', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  const plan = plansOf(screen.backend).find(26122203)
  // A function, so that each use works out the sum from the lines as they stand at that moment.
  const due = () => `应付 ¥${settlementOf(plan).settled.toFixed(2)}`
  plan.lines[0]!.money += 100
  await screen.tap('老周鲜肉铺')
  expect(screen.text).toContain(due())
  // This change comes while the plan is open. Passing it must stop, show the new sum and send
  // nothing, so that nobody approves an amount they haven't seen.
  plan.lines[0]!.money += 100
  await screen.tap('通过')
  expect(screen.text).toContain('明细有变动')
  expect(screen.text).toContain(due())
  expect(screen.sentTo('findbuhuokuanShenhe')).toEqual([])
})

test('what a colleague has refused while the goods were looked through is not passed', async () => {
  const screen = await openScreen('examinreplenishmentpayment')
  await screen.tap('老周鲜肉铺')
  plansOf(screen.backend).find(26122203).state = 'refused'
  await screen.tap('通过')
  expect(screen.text).toContain('这个计划已经处理过了')
  // The goods are gone from view, so the plan was closed along with the message and can't be
  // decided on again from there.
  expect(screen.text).not.toContain('合计 无')
  expect(screen.sentTo('findbuhuokuanShenhe')).toEqual([])
})
