/*
 * Plays through a store's restock and the summaries made of it: quantities are typed, the day is
 * completed, small classes are confirmed and handed to dispatch. A test opens a panel, taps and
 * types by visible text or label, then judges by what the screen shows, what it has sent or what
 * is left in storage. Failures are staged with `screen.reply`, or with an `answer` hook that
 * throws in place of the response. Where time matters, the clock is set or waited on, so the order
 * of typing, waiting and tapping is part of the test.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'

const family = 'experienceshopreplenishmentv4'

test('the quantity that was typed last is part of the completed restock', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  // The goods are not asked for before the restock is begun.
  expect(screen.sentTo(`${family}/getreplenishmentproducts`)).toEqual([])
  await screen.tap('开始补货')
  await screen.tap('叶菜类')
  // The decimal point fails the whole-number pattern in `quantityProblem`, which has this very
  // message, and the figure must not be sent.
  await screen.type('精品西兰花斤', '2.5')
  expect(screen.text).toContain('补货数量请输入整数')
  expect(screen.sentTo(`${family}/updatereplenishmentquantity`)).toEqual([])

  // Typed, and completed without leaving the field first.
  const input = screen.root.querySelector<HTMLInputElement>('[aria-label="精品西兰花斤"]')!
  // Without a blur the field has reported nothing but input, so completing has to send the 7
  // itself.
  input.value = '7'
  input.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('完成补货')
  await screen.tap('确定')
  const calls = screen.sent.map(({ path }) => path)
  const complete = calls.indexOf('/updatemerchant/NewCompletereplenishment')
  // `indexOf` gives -1 for a call that was not made, which would also count as earlier; the check
  // of the sent quantity after it rules that out.
  expect(calls.indexOf(`/${family}/updatereplenishmentquantity`)).toBeLessThan(complete)
  expect(screen.sentTo(`${family}/updatereplenishmentquantity`)).toMatchObject([
    { largeQuantity: '0', smallQuantity: '7' },
  ])
  expect(screen.root.querySelector('article input:not(:disabled)')).toBeNull()
})

// A quantity may arrive as a number or as text, and both must behave alike; `%j` keeps the two
// titles apart by quoting the text.
test.each([0, '0'])('%j typed again is sent: its line waits for that', async smallQuantity => {
  const line = { id: 7, productName: '青菜', smallUnit: '斤', smallQuantity }
  const screen = await openScreen('bendianbuhuo', {
    as: 'store',
    data: { [`${family}/getreplenishmentproducts`]: [line] },
  })
  await screen.tap('开始补货')
  const input = screen.root.querySelector('[aria-label="青菜斤"]')!
  const path = `${family}/updatereplenishmentquantity`
  // Leaving a field that was not typed in sends nothing.
  input.dispatchEvent(new Event('blur'))
  await screen.settle()
  expect(screen.sentTo(path)).toEqual([])
  // Without a change the browser tells only of these two.
  for (const event of ['input', 'blur']) input.dispatchEvent(new Event(event))
  await screen.settle()
  // The figure is still 0, yet input followed by blur counts as an answer for this line. The id
  // and quantity go out as text, whichever type came in.
  expect(screen.sentTo(path)).toMatchObject([{ id: '7', smallQuantity: '0' }])
})

// A row holds the panel, the role, the word in the button that widens the search, and the taps
// made beforehand. `as const` keeps the roles as literal types instead of plain strings.
test.each([
  ['bendianbuhuo', 'store', '商品', ['开始补货', '已补货 0', '筛选', '新品', '确定']],
  ['shopbuhuosummary2', 'manager', '商品', ['未补货']],
  ['buhuoxuanpin', 'manager', '商品', ['未选 6']],
  ['tiyandianbuhuo', 'store', '分类', []],
] as const)('%s: a search leads on to goods elsewhere', async (panel, as, all, taps) => {
  const screen = await openScreen(panel, { as })
  for (const tap of taps) await screen.tap(tap)
  await screen.tap(screen.root.querySelector('.stays > button')!)
  await screen.type('搜索商品', '上海青')
  await screen.tap('确定')
  await screen.tap(`在全部${all}里找`)
  expect(screen.root.querySelector('article')!.textContent).toContain('上海青')
})

test.each([
  ['bendianbuhuo', family],
  ['/pages/dianbuhuo/dianbuhuo', 'experienceshopreplenishmentv3'],
])(
  '%s: a phone that wakes in the morning begins the restock of the new day',
  async (name, family) => {
    const screen = await openScreen(name, { as: 'store', query: { tiyandianid: 6001 } })
    // The clock moves after the screen was opened, so the screen still holds the earlier day until
    // the visibility event makes it look again.
    vi.setSystemTime(new Date('2026-12-23T06:00:00'))
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    expect(screen.text).toContain('12-23')
    await screen.tap('开始补货')
    // One day in two forms: 12-23 on the screen, 20261223 in the call. `family` is the row's
    // parameter here and hides the constant above, so the older panel is checked against its own
    // calls.
    expect(screen.sentTo(`${family}/beginRestocking`)).toMatchObject([{ date: '20261223' }])
  },
)

test('a restock that is begun is finished after midnight; then the new day can begin', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  await screen.tap('开始补货')
  // One minute past midnight is enough to tell the day of the open restock from today.
  vi.setSystemTime(new Date('2026-12-23T00:01:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('完成补货')
  // The pattern leaves the last digit open; which day is really completed is settled by comparing
  // the two dates that were sent.
  expect(screen.text).toMatch(/确定完成12-2\d的补货吗/)
  await screen.tap('确定')
  // The calls are found by their endings because their paths begin differently.
  const [begun, completed] = ['beginRestocking', 'NewCompletereplenishment'].map(
    path => screen.sent.find(call => call.path.endsWith(path))!.data.date,
  )
  expect([completed, screen.text]).toEqual([begun, expect.stringContaining('今天还没有开始补货')])
})

test('nobody is asked to complete a restock while the goods that are left open are unknown', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  await screen.tap('开始补货')
  // Staged after the start, so that beginning the restock still works and the failure meets the
  // question of what is left open.
  screen.reply(`${family}/querytypesandquantities`, { code: 500, msg: '查询失败' })
  await screen.tap('完成补货')
  expect(screen.text).toContain('查询失败')
  // A failed query must not pass for an empty list of open goods, which would lead straight to the
  // question.
  expect(screen.text).not.toContain('确定完成')
})

test('without an answer to whose store it is, nothing is completed', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  await screen.tap('开始补货')
  screen.reply('updatemerchant/GetIsZYD', { code: 500, msg: '查询失败' })
  await screen.tap('完成补货')
  await screen.tap('确定')
  expect(screen.text).toContain('查询失败')
  // The pattern leaves out the first letter, so that it catches the call whether it is spelt with
  // a capital or not.
  expect(screen.sent.filter(({ path }) => /ompletereplenishment/.test(path))).toEqual([])
})

test('quantities typed into two rows are both asked about once typing rests; who backs out gets the old one', async () => {
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier' })
  // Reports input without leaving the field, and returns the element so that its value can be read
  // after the questions.
  const type = (place: number, text: string) => {
    const input = screen.root.querySelectorAll<HTMLInputElement>('article input')[place]!
    input.value = text
    input.dispatchEvent(new Event('input', { bubbles: true }))
    return input
  }
  const first = type(0, '11')
  // At 2000 ms the first figure has rested long enough by itself, but typing in the second row has
  // put off its question, too: the rest counts for both rows together.
  await screen.wait(1000)
  const second = type(1, '1')
  // The question would take the rest of the figure.
  await screen.wait(1000)
  expect(screen.text).not.toContain('是否确定修改')
  type(1, '12')
  await screen.wait(1400)
  // The first question is accepted and the second declined, so 11 is sent and 12 is not.
  await screen.tap('确定')
  await screen.tap('取消')
  expect(screen.sentTo(`${family}/updateCgslBuhuo`)).toMatchObject([{ num: '11' }])
  // The second value is compared with 12 and not with a fixed old figure, so the test doesn't
  // depend on the quantity in the sample data.
  expect([first.value, second.value === '12']).toEqual(['11', false])
})

test('a restock is not completed without a quantity that was refused in another class', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  await screen.tap('开始补货')
  await screen.type('金健长粒香大米件', '900')
  // Changing the class leaves the refused row behind; completing must still name the goods and the
  // reason.
  await screen.tap('调味')
  await screen.tap('完成补货')
  expect(screen.text).toContain('金健长粒香大米 5kg：您的补货额度不足')
  expect(screen.text).not.toContain('确定完成补货吗')
})

test('a supplier reads that stores count what they order of everybody', async () => {
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier' })
  expect(screen.text).not.toContain('全部供应商')
  await screen.tap('按门店')
  expect(screen.text).toMatch(/全部供应商\s?补货进度/)
})

test('who leaves right after typing a quantity is asked about it all the same', async () => {
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier' })
  await screen.type('精品西兰花的采购数量', '12')
  // The page is left before the typing has rested, so the pending question has to outlive the page
  // that it came from.
  await relaunch('/pages/my/my')
  await screen.wait(1400)
  await screen.tap('确定')
  expect(screen.sentTo(`${family}/updateCgslBuhuo`)).toMatchObject([{ num: '12' }])
})

test('a word counts once the sheet is left, not while it is typed', async () => {
  const path = `${family}/byCommodity`
  const screen = await openScreen('shopbuhuosummary2')
  // Calls made while opening are counted here and cut off below, so that only later ones are
  // judged.
  const { length } = screen.sentTo(path)
  await screen.tap('筛选')
  await screen.type('搜索商品', '青菜')
  // A long wait and the return of the network are occasions to load the list again; such a load
  // must still go out without the half-chosen word.
  await screen.wait(60_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  await screen.tap('确定')
  const words = screen.sentTo(path).map(({ keyWord }) => keyWord)
  // The set drops repeats but keeps the order. The leading empty word proves that a load did
  // happen before the sheet was confirmed, and that it didn't carry the typed word.
  expect([...new Set(words.slice(length))]).toEqual(['', '青菜'])
})

// The list holds the answers given after further refusals. With an empty one the loop is skipped
// and the lines are simply sent once more with success.
test.each([
  ['takes them', []],
  ['has them already, and refuses them again', ['还没有', '已经有了']],
])('lines that dispatch refused stay at hand until it %s', async (_, refused) => {
  // A batch that is already stored, so that the end can show that clearing one batch leaves the
  // others alone.
  const colleagues = { list: [{ id: 1 }], unclear: false, ccno: 'VM100001' }
  const stored = { weipaidan: [colleagues] }
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier', stored })
  await screen.tap('确认小类')
  // Without a chosen small class the button explains itself instead of confirming.
  expect(screen.text).toContain('请先选择小类')
  await screen.tap('叶菜类')
  await screen.tap('青菜')
  screen.reply('other/scheduling/dianbuhuo', { code: 500, msg: '调度繁忙' })
  await screen.tap('确认小类：青菜')
  await screen.tap('确定')
  const [{ list }] = screen.sentTo('other/scheduling/dianbuhuo')
  expect(list.length).toBeGreaterThan(0)
  const again = `${list.length}条已确认的补货还没有送达调度，点此重新发送`
  // “还没有” must keep the notice, or the second round would find nothing to tap; “已经有了” takes it
  // away without a successful call.
  for (const answer of refused) {
    screen.reply('other/scheduling/dianbuhuo', { code: 500, msg: '请勿重复操作' })
    await screen.tap(again)
    await screen.tap('确定')
    expect(screen.text).toContain('请勿重复操作')
    await screen.tap(answer)
  }
  if (!refused.length) {
    await screen.tap(again)
    await screen.tap('确定')
  }
  // The second call has to carry the very lines of the first, neither fewer nor newly gathered
  // ones.
  expect(screen.sentTo('other/scheduling/dianbuhuo')[1]).toEqual({ list })
  expect(screen.text).not.toContain('点此重新发送')
  expect(getStored('weipaidan')).toEqual([colleagues])
})

test('who has searched for a goods learns that its whole class is confirmed', async () => {
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier' })
  for (const text of ['叶菜类', '青菜', '筛选']) await screen.tap(text)
  await screen.type('搜索商品', '上海青')
  await screen.tap('确定')
  await screen.tap('确认小类：青菜')
  // The search narrows what is shown but not what is confirmed, hence the warning.
  expect(screen.text).toContain('整个小类都会确认')
})

test('what was confirmed without an answer can be confirmed again: dispatch has not heard of it', async () => {
  // With `confirm` at 100 the goods no longer wait, as 101 would mean, so the list alone gives no
  // sign that dispatch is still missing them.
  const goods = {
    productId: 1,
    productName: '青菜',
    smallUnit: '斤',
    smallQuantity: 5,
    confirm: 100,
  }
  let isLost = false
  const screen = await openScreen('shopbuhuosummary2', {
    // The hook is handed a response that already exists: throwing loses the answer, not the call.
    // The first confirmation is lost this way, and from then on the list shows the goods as
    // confirmed.
    answer(response, path) {
      if (path.endsWith('confirmbysmallcategoryId') && !isLost) {
        isLost = true
        throw new TypeError('Failed to fetch')
      }
      if (!isLost || !path.endsWith('byCommodity')) return response
      return Response.json({ code: 200, data: [goods] })
    },
  })
  await screen.tap('叶菜类')
  await screen.tap('青菜')
  // The first round loses its answer, the second gets through.
  for (const _ of [1, 2]) {
    await screen.tap('确认小类：青菜')
    await screen.tap('确定')
  }
  // One call, not two: the lost round had no lines to hand on.
  expect(screen.sentTo('other/scheduling/dianbuhuo')).toHaveLength(1)
  expect(screen.text).toContain('已全部确认')
})

test.each([
  ['shopbuhuosummary2', 'manager'],
  ['shopbuhuosummary3', 'supplier'],
] as const)(
  '%s: a confirmation without an answer is repeated later, whatever was confirmed since',
  async (panel, as) => {
    const confirm = `${family}/confirmbysmallcategoryId`
    // Stays true until the test changes it, so confirmations keep failing up to that point.
    let isLost = true
    const screen = await openScreen(panel, {
      as,
      answer(response, path) {
        if (isLost && path.endsWith(confirm)) throw new TypeError('Failed to fetch')
        return response
      },
    })
    await screen.tap('叶菜类')
    await screen.tap('青菜')
    await screen.tap('确认小类：青菜')
    await screen.tap('确定')
    isLost = false
    const again = /“青菜”的确认没有收到答复/
    // Gives the second class a line of its own, so that its confirmation has something to pass to
    // dispatch.
    screen.reply(confirm, { code: 200, data: [{ id: 2 }] })
    await screen.tap('瓜果类')
    await screen.tap('辣椒')
    await screen.tap('确认小类：辣椒')
    await screen.tap('确定')
    expect(screen.text).toMatch(again)
    // The answered class leaves no entry; the one still stored is the unanswered one.
    expect(getStored('weidafu')).toHaveLength(1)
    // Picked by its text, since other notices may stand on the screen as well.
    const notice = [...screen.root.querySelectorAll('.van-notice-bar')].find(one =>
      again.test(one.textContent),
    )!
    await screen.tap(notice)
    await screen.tap('确定')
    const asked = screen.sentTo(confirm)
    expect(asked).toHaveLength(3)
    // Three calls: lost, the other class, repeated. The repeat must ask for the first class
    // although another is chosen by now.
    expect(asked[2]).toEqual(asked[0])
    // One for the other class and one for the repeat; the lost confirmation brought none.
    expect(screen.sentTo('other/scheduling/dianbuhuo')).toHaveLength(2)
    expect(screen.text).not.toMatch(again)
  },
)

test('suppliers of one name, short or long, are told apart where the summary is narrowed down', async () => {
  const path = 'experienceshopreplenishmentv3/getreplenishmentsupplierv2'
  const suppliers = [
    { supplierId: 1, supplierName: '青禾商行', supplierShortName: '青禾' },
    { supplierId: 2, supplierName: '青禾农业', supplierShortName: '青禾' },
    { supplierId: 3, supplierName: '盛湘' },
    { supplierId: 4, supplierName: '盛湘' },
  ]
  const screen = await openScreen('shopbuhuosummary2', { data: { [path]: suppliers } })
  await screen.tap('筛选')
  // The first pair shares a short name, the second has just the same full name. In both cases the
  // number is what tells them apart.
  expect(screen.text).toContain('青禾 编号 1 青禾 编号 2 盛湘 编号 3 盛湘 编号 4')
})
