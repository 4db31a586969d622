import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type BasketEntry, DONE, markEntry, markPart, OPEN } from './baskets'
import { chazhi, type FactoryReceiptLine } from './receipts'

test.each([
  [10, 8, 8.5, '2\n / 0'],
  [10.5, '8', 8, '2.50\n / 0'],
  [8, 10, '', '0\n / 10'],
])('planned %j, supplied %j, received %j: %j', (purchaseNum, distributorNum, actualNum, text) => {
  expect(chazhi({ purchaseNum, distributorNum, actualNum } as FactoryReceiptLine)).toBe(text)
})

test('what is received by weight fills in its weights, and ticks end with their question', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const line = {
    receivingGoodId: 1,
    purchaseId: 2,
    distributorNum: 8,
    overlay: 1,
    productName: '青菜',
  }
  const rows = [line, { ...line, receivingGoodId: 3, productName: '萝卜' }]
  screen.reply('receivegoods/getinitreceivegoodsinfo', { code: 200, data: rows })
  await screen.tap('查询')
  await screen.tap('收货')
  expect(screen.text).toContain('请勾选要收货的商品')
  await screen.tap(screen.root.querySelector('[aria-label=勾选第1行]')!)
  expect(screen.text).toContain('收货 1')
  await screen.tap('填写')
  await screen.type('实际数', '12')
  for (const _ of ['before the save', 'after it'])
    screen.reply('receivegoods/getinitreceivegoodsinfo', { code: 200, data: rows })
  await screen.tap('确定')
  expect(screen.text).toContain('收货 1')
  expect(screen.sentTo('receivegoods/singlereceGoodsconfirm')).toMatchObject([
    { receivingGoodId: '1', actualNum: '12', netWeight: '12', grossWeight: '12' },
  ])
  // Another line may have slid under the finger.
  await screen.tap('收货 1')
  expect(screen.text).toContain('共 1 种商品：青菜 8')
  await screen.tap('取消')
  await screen.tap('已收')
  await screen.tap(/收货( \d)?/.exec(screen.text)![0].trim())
  expect(screen.sentTo('receivegoods/receivegoodsconfirm')).toEqual([])
})

test('who weighs in line by line goes on with the day after midnight, until the work rests', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-22T23:58:00'), toFake: ['Date'] })
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const days = async (time: string) => {
    vi.setSystemTime(new Date(time))
    document.dispatchEvent(new Event('pointerdown'))
    await screen.tap('查询')
    return screen.sentTo('receivegoods/getinitreceivegoodsinfo').at(-1)!.startTime
  }
  await screen.tap('填写')
  await screen.type('实际数', '9')
  vi.setSystemTime(new Date('2026-12-23T00:01:00'))
  await screen.tap('确定')
  expect(await days('2026-12-23T00:05:00')).toBe('2026-12-22')
  expect(await days('2026-12-23T07:00:00')).toBe('2026-12-23')
})

test('what the evening has left is shown whole, whatever was searched for before', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  vi.setSystemTime(new Date('2026-12-23T02:00:00'))
  await screen.wait(30_000)
  await screen.tap('筛选')
  await screen.type('输入商品名称搜索', '没有的商品')
  await screen.tap('查询')
  await screen.tap(/12-22 还有.*?点此查看/.exec(screen.text)![0])
  expect(screen.sentTo('receivegoods/getinitreceivegoodsinfo').at(-1)).toMatchObject({
    startTime: '2026-12-22',
    productName: '',
  })
})

test('on a weak signal the next line is saved, and all are received, while the list is still read again', async () => {
  const rows = [1, 2, 3].map(receivingGoodId => ({
    receivingGoodId,
    productName: '青菜',
    actualNum: '',
  }))
  let signal: Promise<void> | undefined
  const screen = await openScreen('factoryReceipt', {
    as: 'warehouse',
    data: { 'receivegoods/singlereceGoodsconfirm': null },
    async answer(response, path) {
      if (!path.endsWith('getinitreceivegoodsinfo')) return response
      await signal
      return Response.json({ code: 200, data: rows })
    },
  })
  await screen.tap(screen.root.querySelector('[aria-label=勾选第1行]')!)
  let comesBack = () => {}
  signal = new Promise(resolve => {
    comesBack = resolve
  })
  // The screen doesn't settle meanwhile.
  const saved = () =>
    screen.sentTo('receivegoods/singlereceGoodsconfirm').map(line => line.receivingGoodId)
  const click = (text: string, nth = 0) =>
    vi.waitFor(() =>
      [...screen.root.querySelectorAll('button')]
        .filter(({ textContent }) => textContent!.trim() === text)
        [nth]!.click(),
    )
  for (const [place, id] of ['1', '2'].entries()) {
    await click('填写', 3 * place)
    await click('9')
    await click('确定')
    await vi.waitFor(() => expect(saved().at(-1)).toBe(id))
    rows[place]!.actualNum = '9'
  }
  await click('收货 1')
  comesBack()
  await screen.settle()
  expect(saved()).toEqual(['1', '2'])
  expect(screen.text).toContain('确定收货吗')
  expect(screen.text).not.toContain('刚被修改')
})

test('a tapped weight is changed, not the count beside it', async () => {
  const line = { productName: '青菜', actualNum: 8, netWeight: 7.5, grossWeight: 9, overlay: 1 }
  const rows = [1, 2].map(receivingGoodId => ({ ...line, receivingGoodId }))
  const screen = await openScreen('factoryReceipt', {
    as: 'warehouse',
    answer: (response, path) =>
      path.endsWith('getinitreceivegoodsinfo')
        ? Response.json({ code: 200, data: rows })
        : response,
  })
  await screen.tap('7.5', 1)
  const keys = [...screen.root.querySelectorAll('.sheet button')]
  await screen.tap(keys.find(({ textContent }) => textContent!.trim() === '6')!)
  // A slip beside the sheet.
  await screen.tap([...document.querySelectorAll('.van-overlay')].at(-1)!)
  await screen.tap('继续填写')
  await screen.type('毛重', '')
  await screen.tap('确定')
  expect(screen.text).toContain('毛重不能为空')
  await screen.type('毛重', '9')
  await screen.tap('确定')
  expect(screen.sentTo('receivegoods/singlereceGoodsconfirm')).toMatchObject([
    { receivingGoodId: '2', actualNum: '8', netWeight: '6', grossWeight: '9' },
  ])
})

test('goods that nobody has weighed stay without weights', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const row = () =>
    [...screen.root.querySelectorAll('tbody tr')].find(one => one.textContent.includes('甜面酱'))!
  await screen.tap(row().querySelector('button')!)
  await screen.type('实际数', '3')
  await screen.tap('确定')
  await screen.tap('全部')
  const [received, , ...weights] = [...row().children].slice(-4).map(one => one.textContent.trim())
  expect([received, weights]).toEqual(['3', ['填写', '填写']])
})

test('of the goods of a day only the ticked ones are received', async () => {
  const rows = [1, 2, 3].map(receivingGoodId => ({ receivingGoodId, productName: '青菜' }))
  const screen = await openScreen('factoryReceipt', {
    as: 'warehouse',
    answer: (response, path) =>
      path.endsWith('getinitreceivegoodsinfo')
        ? Response.json({ code: 200, data: rows })
        : response,
  })
  await screen.tap(screen.root.querySelector('[aria-label=勾选第2行]')!)
  await screen.tap('收货 1')
  await screen.tap('确定')
  expect(screen.sentTo('receivegoods/receivegoodsconfirm')).toEqual([{ receivingGoodIds: '2' }])
})

test('of all goods of a day only those are received that are not yet', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  async function tickAll() {
    await screen.tap(screen.root.querySelector('[aria-label=全选]')!)
    return /收货 (\d+)/.exec(screen.text)!
  }
  const [, open] = await tickAll()
  await screen.tap('全部')
  const [button, all] = await tickAll()
  expect(Number(all)).toBeGreaterThan(Number(open))
  await screen.tap(button)
  expect(screen.text).toContain(`共 ${open} 种商品`)
  await screen.tap('确定')
  expect(screen.text).toContain('收货成功')
  // They have come all the same.
  await screen.tap('未收')
  expect(screen.text).toContain('“未收”里没有商品，看看“全部”')
  const { backend } = screen
  const summary = await openScreen('shiyecategorizeTasks', { as: 'manager', backend })
  const rows = [...summary.root.querySelectorAll('tbody tr')].map(row =>
    [...row.children].slice(2).map(cell => cell.textContent.trim()),
  )
  expect(rows.length).toBeGreaterThan(1)
  for (const [goods, received, weight, done] of rows)
    expect([received, done]).toEqual([goods, weight])
})

test('what a class lacks may still be received in another one', async () => {
  const screen = await openScreen('/pages/factoryReceipt/factoryReceipt', {
    as: 'warehouse',
    query: { riqi: '2026-12-24', daleiid: '14' },
    data: { 'receivegoods/getinitreceivegoodsinfo': [] },
  })
  expect(screen.text).toContain('这个大类“未收”里没有商品，看看“全部”')
  await screen.tap('全部')
  expect(screen.text).toContain('这个大类里没有商品')
})

test('who goes to a class after midnight reads what the evening has left of it', async () => {
  const screen = await openScreen('/pages/factoryReceipt/categorizeTasks', { as: 'warehouse' })
  vi.setSystemTime(new Date('2026-12-23T00:30:00'))
  await screen.wait(30_000)
  await screen.tap('收货', 1)
  expect(screen.text).toMatch(/12-22 还有 \d+ 种商品没有收货/)
  const [first, second] = screen.sentTo('receivegoods/getinitreceivegoodsinfo')
  expect(first!.bigClassId).toBe(second!.bigClassId)
})

test('nothing is received while it is unknown which goods have been received', async () => {
  let calls: number | undefined
  const screen = await openScreen('factoryReceipt', {
    as: 'warehouse',
    answer(response, path) {
      const isList = path.endsWith('getinitreceivegoodsinfo')
      // The list itself is read again first.
      if (isList && calls !== undefined && calls++) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('全部')
  await screen.tap(screen.root.querySelector('[aria-label=全选]')!)
  calls = 0
  await screen.tap(/收货 \d+/.exec(screen.text)![0])
  expect(calls).toBe(2)
  expect(screen.text).not.toContain('确定收货吗')
})

test.each(['never', 'at once', 'in vain', 'during typing'])(
  'what a colleague has received meanwhile is not replaced unasked; the list was read again %s',
  async read => {
    const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
    const reply = (received: string) => {
      const data = ['', received].map((actualNum, id) => ({
        receivingGoodId: id,
        productName: `青菜${id}`,
        actualNum,
      }))
      screen.reply('receivegoods/getinitreceivegoodsinfo', { code: 200, data })
    }
    reply('')
    await screen.tap('查询')
    // Each row has three figures.
    await screen.tap('填写', 3)
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
    onTestFinished(() => void vi.useRealTimers())
    if (read === 'during typing') await screen.type('实际数', '4')
    if (read === 'in vain') screen.reply('receivegoods/getinitreceivegoodsinfo', 'no answer')
    else reply('7')
    if (read !== 'never') document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    reply('7')
    await screen.type('实际数', '5')
    await screen.tap('确定')
    expect(screen.text).toContain('青菜1刚被改为 7，仍改为 5 吗？')
    await screen.tap('取消')
    expect(screen.sentTo('receivegoods/singlereceGoodsconfirm')).toEqual([])
  },
)

test('what others have entered meanwhile stays beside the typed quantity', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const reply = (weights: object) => {
    const data = [1, 2].map(id => ({ receivingGoodId: id, productName: `青菜${id}`, ...weights }))
    screen.reply('receivegoods/getinitreceivegoodsinfo', { code: 200, data })
  }
  reply({ distributorNum: 8 })
  await screen.tap('查询')
  await screen.tap('填写', 3)
  await screen.type('实际数', '5')
  reply({ netWeight: 11.5, grossWeight: 12, distributorNum: 6 })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  onTestFinished(() => void vi.useRealTimers())
  await screen.tap('确定')
  expect(screen.sentTo('receivegoods/singlereceGoodsconfirm')).toMatchObject([
    {
      receivingGoodId: '2',
      actualNum: '5',
      netWeight: '11.5',
      grossWeight: '12',
      distributorNum: '6',
    },
  ])
})

test('who insists on a quantity received by weight insists on its weights', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const reply = (figure: number) => {
    const weighed = { actualNum: figure, netWeight: figure, grossWeight: figure, overlay: 1 }
    const data = [1, 2].map(id => ({ receivingGoodId: id, productName: `青菜${id}`, ...weighed }))
    screen.reply('receivegoods/getinitreceivegoodsinfo', { code: 200, data })
  }
  reply(10)
  await screen.tap('查询')
  await screen.tap('10', 3)
  reply(12)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  onTestFinished(() => void vi.useRealTimers())
  await screen.tap('确定')
  expect(screen.text).toContain('青菜2刚被改为 12，仍改为 10 吗？')
  await screen.tap('确定', 1)
  expect(screen.sentTo('receivegoods/singlereceGoodsconfirm')).toMatchObject([
    { receivingGoodId: '2', actualNum: '10', netWeight: '10', grossWeight: '10' },
  ])
})

test('goods that are ticked under one word are received with those of the next', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  const cells = [...screen.root.querySelectorAll('tbody td:nth-child(3)')]
  const names = cells.map(({ textContent }) => textContent!.trim())
  for (const [place, box] of ['勾选第1行', '全选'].entries()) {
    await screen.tap(screen.root.querySelector('.van-icon-filter-o')!)
    await screen.type('输入商品名称搜索', names[place]!)
    await screen.tap('确定')
    await screen.tap(screen.root.querySelector(`[aria-label=${box}]`)!)
  }
  await screen.tap('收货 1')
  expect(screen.text).toContain('已列出全部商品，请核对勾选后再提交')
  await screen.tap('收货 2')
  expect(screen.text).toContain('共 2 种商品')
})

test('goods of all merchants are not received under the name of one', async () => {
  const screen = await openScreen('factoryReceipt', { as: 'warehouse' })
  await screen.tap(screen.root.querySelector('[aria-label=勾选第1行]')!)
  await screen.tap('筛选')
  await screen.tap('选择商户')
  await screen.tap('粮满仓粮油')
  const [, ...asked] = screen.sentTo('receivegoods/getinitreceivegoodsinfo')
  expect(asked).toMatchObject([{ distributorName: '粮满仓粮油' }])
  await screen.tap('收货')
  expect(screen.text).toContain('请勾选要收货的商品')
})

test('a customer is served once every part is in the basket', () => {
  const parts = [1, 2, 3].map(czId => ({ czId, tkZt: OPEN }))
  const entry = { tkZt: OPEN, list: parts } as unknown as BasketEntry
  const [first, second, third] = entry.list!
  markPart(entry, first!, DONE)
  markPart(entry, second!, DONE)
  expect(entry.tkZt).toBe(OPEN)
  markPart(entry, third!, DONE)
  expect(entry.tkZt).toBe(DONE)
  markPart(entry, third!, OPEN)
  expect(entry.tkZt).toBe(OPEN)
  markEntry(entry, DONE)
  expect(parts.map(({ tkZt }) => tkZt)).toEqual([DONE, DONE, DONE])
})
