/*
 * Drives the merchants' shelf screens as a supplier would, by tapping and typing their visible
 * texts against a simulated backend, and checks what the rows then show or what was sent. Some
 * cases replace single answers through `data` or `answer` to play deleted records, refusals and
 * lost connections. Others read or change the backend's state directly, or pass one backend on to
 * a second screen. Much of this exercises how `recordsOf` decides between leaving a record out and
 * failing the whole page.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import * as files from '@/platform/files'

/** What a merchant does with the second row of a shelf changes that row alone. */
test.each([
  [
    'jiudianhuojiaguanli',
    '调价',
    { 会员价: '2', 原价: '3' },
    '保存',
    /会员价 ?￥2.00.*原价 ?￥3.00/,
  ],
  ['jiudianhuojiaguanli', '下架', {}, '确定', /已下架/],
  ['houseKeepingShelves', '库存', { 请输入: '37' }, '确定', /剩余库存:37/],
  ['houseKeepingShelves', '下架', {}, '确定', /上架$/],
])('%s: %s', async (name, button, typed, last, expected) => {
  const screen = await openScreen(name, { as: 'supplier' })
  // Reads the page anew at each call, so `before` stays a snapshot while later calls see the
  // changed rows.
  const rows = () =>
    [...screen.root.querySelectorAll('article')].map(row => row.textContent!.trim())
  const before = rows()
  await screen.tap(button, 1)
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap(last)
  // Compares by position: if the list came back in another order, several rows would count as
  // changed and the single expected match would fail.
  const changed = rows().filter((row, place) => row !== before[place])
  expect(changed).toEqual([expect.stringMatching(expected)])
  expect(rows()[1]).toBe(changed[0])
})

test.each([
  ['/pages/jiudian/piliangManagement', ['更多', '修改积分'], '5', /积分 5$/],
  ['/pages/jiudian/piliangManagement', ['下架'], '', /已下架/],
  ['/pages/houseKeeping/houseKeepingBatch', ['库存'], '37', /剩余库存:37$/],
  ['/pages/houseKeeping/houseKeepingBatch', ['下架'], '', /^已下架/],
])('in %s only what is ticked changes: %s', async (page, way, typed, expected) => {
  const screen = await openScreen(page, { as: 'supplier' })
  const rows = () =>
    [...screen.root.querySelectorAll('article')].map(row => row.textContent!.trim())
  const before = rows()
  // Index 1 is the second row, which is why the changed places must come out as exactly `[1]`
  // further down.
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  for (const text of way) await screen.tap(text)
  if (typed) {
    await screen.type('请输入', typed)
    await screen.tap('确定')
  }
  // Where something was typed, the first 确定 closes the input and this one confirms the change;
  // without typing it is the sole confirmation.
  await screen.tap('确定')
  const after = rows()
  expect(after.flatMap((row, place) => (row === before[place] ? [] : place))).toEqual([1])
  expect(after[1]).toMatch(expected)
})

test('a room that was deleted while the list was on its way takes no other with it', async () => {
  // The answer carries no `hotelDetail`, so `recordIn` throws a refusal and `recordsOf` drops this
  // room while keeping the others.
  const data = { 'hotelmanagement/getsinglehoteldetail/610002': {} }
  const screen = await openScreen('jiudianhuojiaguanli', { as: 'supplier', data })
  expect(screen.root.querySelectorAll('article').length).toBeGreaterThan(1)
})

test('a room that was asked for as its price was changed stays in the list that is read again', async () => {
  let isBusy = false
  const screen = await openScreen('jiudianhuojiaguanli', {
    as: 'supplier',
    answer(response, path) {
      if (path === '/hotelmanagement/modifyprice') isBusy = true
      if (!isBusy || !path.endsWith('getsinglehoteldetail/610002')) return response
      // The refusal is given once, to the first reading of the room after the price was changed; a
      // further try gets the real answer.
      isBusy = false
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
    },
  })
  const { length } = screen.root.querySelectorAll('article')
  await screen.tap('调价', 1)
  await screen.type('会员价', '2')
  await screen.tap('保存')
  await screen.wait(1000)
  // Shows that the refusal was really handed out. Without this the equal row count would also hold
  // if the room had never been read again.
  expect(isBusy).toBe(false)
  expect(screen.root.querySelectorAll('article')).toHaveLength(length)
})

test('a ticked service whose answer is lost when the list is read again stays ticked', async () => {
  let lost = ''
  const screen = await openScreen('/pages/houseKeeping/houseKeepingBatch', {
    as: 'supplier',
    answer(response, path) {
      if (path === lost) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  // Set only after the list has loaded, so the id is already in `seen`. An unanswered read of such
  // a record makes `recordsOf` throw instead of leaving the row out, and a row left out would lose
  // its tick.
  lost = '/homemarking/getsinglehomemakingdetail/10002'
  await screen.wait(61_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(screen.text).toContain('已选 1')
})

test('why a service is missing from the shelf is told to whoever opens it, and not once more by itself', async () => {
  const screen = await openScreen('houseKeepingShelves', {
    as: 'supplier',
    answer: (response, path) =>
      path.endsWith('getsinglehomemakingdetail/10002')
        ? Response.json({ code: 500, msg: '服务资料审核中' })
        : response,
  })
  expect(screen.root.querySelectorAll('article').length).toBeGreaterThan(0)
  expect(screen.text).toContain('服务资料审核中')
  // Opening the screen counts as asked, so the refusal is told; the reading that follows the wait
  // and the `online` event is not, so the text must be gone and stay away.
  await screen.wait(61_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(screen.text).not.toContain('服务资料审核中')
})

test('all rooms of a hotel get the discount for members that is typed, if it is one', async () => {
  const screen = await openScreen('/pages/jiudian/piliangManagement', { as: 'supplier' })
  for (const text of ['更多', '修改会员折扣（全店）']) await screen.tap(text)
  // 0.95 is refused although it could be meant as a factor; the field wants the 折 figure, where 8
  // means 80 percent.
  await screen.type('例如 9.5 折', '0.95')
  await screen.tap('确定')
  expect(screen.text).toContain('请输入正确的折扣')
  await screen.type('例如 9.5 折', '8')
  await screen.tap('确定')
  await screen.tap('确定')
  // 8 折 of the original prices: 2.55 × 0.8 = 2.04 and 2.35 × 0.8 = 1.88.
  expect(screen.text).toMatch(/会员价 ￥2.04 原价 ￥2.55 .*会员价 ￥1.88 原价 ￥2.35/)
  const { backend } = screen
  // Opens on the same backend, so the 8 shown there must come from what the first screen saved.
  const { tap, root } = await openScreen('mcdManagement', { as: 'supplier', backend })
  await tap('会员价设置')
  expect([...root.querySelectorAll('input')].at(-1)!.value).toBe('8')
})

test('the hotel sees what is left of a member price, and shelves the room by its own number', async () => {
  const screen = await openScreen('jiudianhuojiaguanli', { as: 'supplier' })
  await screen.tap('调价', 1)
  await screen.type('原价', '3')
  await screen.type('会员价', '2')
  const settled = screen.root.querySelector<HTMLInputElement>('input[readonly]')!
  expect(settled.value).toBe('1.80')
  await screen.tap('保存')
  await screen.tap('下架', 1)
  await screen.tap('确定')
  // A room travels in `cpid`, and the operation is 2 for taking off the shelf, here as text
  // because the form's values are compared as sent.
  expect(screen.sentTo('goods/onoffshelvesoperation')).toEqual([
    { productIds: '', cpid: '610002', operation: '2' },
  ])
})

test('a price that saving has worked out is saved only once it has been seen', async () => {
  const screen = await openScreen('houseKeepingShelves', { as: 'supplier' })
  await screen.tap('更多', 1)
  await screen.tap('售卖规格')
  await screen.tap('单位')
  await screen.tap('次')
  await screen.type('原价', '3')
  await screen.tap('保存')
  expect(screen.text).toContain('请核对后再保存')
  const saved = () => screen.sentTo('homemarking/batchmodifysellingspecification')
  // The first tap on 保存 must send nothing; the second sends the price as `3.00`.
  expect(saved()).toEqual([])
  await screen.tap('保存')
  expect(saved()).toMatchObject([{ originalPrice: '3.00' }])
})

test('a price that is typed back after a lost answer is the one that counts', async () => {
  let isLost = true
  const screen = await openScreen('jiudianhuojiaguanli', {
    as: 'supplier',
    answer(response, path) {
      // The backend has already produced its response when this throws, so the price may have been
      // changed although the screen hears nothing. Typing the old 2.18 again therefore has to be
      // sent, not skipped as unchanged.
      if (isLost && path === '/hotelmanagement/modifyprice') throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('调价', 1)
  await screen.type('会员价', '1')
  await screen.tap('保存')
  isLost = false
  await screen.type('会员价', '2.18')
  await screen.tap('保存')
  expect(screen.sentTo('hotelmanagement/modifyprice')).toMatchObject([
    { membershipPrice: '1' },
    { membershipPrice: '2.18' },
  ])
})

test('a shelf of which only the first class is open names that class', async () => {
  const screen = await openScreen('houseKeepingShelves', {
    as: 'supplier',
    // Leaves the merchant a single class, which `serviceShelf.classes` turns into the one name
    // expected as held.
    answer: (response, path) =>
      path.includes('getmerchantcategory')
        ? Response.json({ code: 200, categorys: [{ categoryId: 1101, categoryName: '保洁' }] })
        : response,
  })
  expect(screen.root.querySelector('.held')?.textContent).toBe('保洁')
})

test('inside WeChat, which keeps no files, the table to fill in is not told as saved', async () => {
  vi.stubGlobal('navigator', { ...navigator, userAgent: 'MicroMessenger/8' })
  const screen = await openScreen('houseKeepingShelves', { as: 'supplier' })
  await screen.tap('设置')
  await screen.tap('下载建品表')
  expect(screen.text).toContain('在浏览器中打开')
  expect(screen.text).not.toContain('已保存')
})

test.each([
  [undefined, '已保存货架建品表'],
  // A service that refuses answers with 200, too.
  [{ code: 401, msg: '登录已过期，请重新登录' }, '下载失败，请稍后重试'],
])('the table to fill in, answered by %j: %s', async (refusal, told) => {
  const screen = await openScreen('houseKeepingShelves', {
    as: 'supplier',
    answer: (response, path) =>
      refusal && path.endsWith('downproducttemplate') ? Response.json(refusal) : response,
  })
  const kept = vi.spyOn(files, 'saveFile').mockReturnValue(true)
  // Restores the spy even when an expectation fails, so that the next case starts with the real
  // function.
  onTestFinished(() => kept.mockRestore())
  await screen.tap('设置')
  await screen.tap('下载建品表')
  expect(screen.text).toContain(told)
  // A refusal arrives as an ordinary body, and it must not end up saved as if it were the table.
  expect(kept).toHaveBeenCalledTimes(refusal ? 0 : 1)
})

test.each([
  ['jiudianhuojiaguanli', ['调价'], '小白菜(双床房)', '0.22', '2.18元 → 0.22元'],
  ['jiudianhuojiaguanli', ['更多', '编辑'], '小白菜(双床房)', '0.22', '2.18元 → 0.22元'],
  [
    'houseKeepingShelves',
    ['更多', '售卖规格', '单位', '次'],
    '小白菜(1斤)',
    '0.22',
    '2.18元 → 0.22元',
  ],
  ['mcdManagement', ['编辑'], '剁椒鱼头(1份)', '6.8', '68.00元 → 6.80元'],
])(
  '%s, %j: a slipped point sells nothing for a tenth unasked',
  async (name, taps, sold, price, line) => {
    const stored = name === 'mcdManagement' ? { shid: 2201 } : {}
    const screen = await openScreen(name, { as: 'supplier', stored })
    // The opening bracket is part of the match, so goods whose name merely begins the same way are
    // not taken.
    const goods = screen.backend.shop.goods.find(one => sold.startsWith(`${one.name}(`))!
    // Copies the prices; otherwise `before` would change along with the goods and the comparison
    // after 取消 would prove nothing.
    const prices = () => ({ ...goods.specs[0]!.prices })
    const before = prices()
    // The first tap picks the button of the second row, the later ones the first match in what
    // that opened.
    for (const [place, tap] of taps.entries()) await screen.tap(tap, place ? 0 : 1)
    await screen.type('会员价', price)
    await screen.tap('保存')
    expect(screen.text).toContain(`${sold}\n注意：会员价 ${line}`)
    await screen.tap('取消')
    expect(prices()).toEqual(before)
    // What a colleague has set meanwhile is asked about along with it.
    goods.specs[0]!.prices.member += 20
    await screen.tap('保存')
    expect(screen.text).toMatch(/注意：会员价 .*\n.*刚被改为/)
    await screen.tap('确定')
    // The backend keeps prices in thousandths: 0.22 becomes 220, and the colleague's change is
    // overwritten once the question has been confirmed.
    expect(prices().member).toBe(Number(price) * 1000)
  },
)
