/*
 * Checks how goods move between stores, from preparing a transfer through its leaving to its
 * receipt, and what happens when replies get lost, days change or colleagues interfere. The rules
 * for quantities and the text of the summary are tested as plain functions; the rest runs on whole
 * screens. A colleague is played by calls made past the screen to the same service, often with the
 * very query that the screen has sent. To let time pass, a test sets the clock and then reports a
 * change of visibility, upon which the screen has to look again.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { reportCalls } from '@/common/requests'
import { changeTransfers } from './assumedCalls'
import { summaryText } from './incoming'
import { type TransferGoods, type TransferLine, transferProblem } from './transfers'

/**
 * The same number serves as the partner's stock and as the own one; the direction decides which of
 * them limits the transfer.
 */
const partner = (jckc: number | null) => ({ tydId: 1, communityName: '店', jckc, distance: 1 })
// Going out, the quantities are added up: 3 + 4 = 7 exceeds 6, while 3 + 3 = 6 just fits.
// Fractions are not cut off, or 2.9 would pass for 2. Coming in, the partner's stock is the limit
// and its name leads the message, and 0 is no quantity. Unknown stock, null, sets no limit.
test.each([
  ['out', [3, 4], 6, '当前门店库存不够提供调出的数量！'],
  ['out', [3, 3], 6, false],
  ['out', [2.9], 2, '当前门店库存不够提供调出的数量！'],
  ['out', [3], null, false],
  ['in', [5], 4, '店：该门店库存不够提供调入的数量！'],
  ['in', [0], 4, '店：请输入正确的调入数量'],
  ['in', [5], null, undefined],
] as const)('%s %j with %s at hand', (direction, quantities, own, problem) => {
  const wanted = quantities.map(quantity => ({ partner: partner(own), quantity }))
  // `toBe` tells false from undefined: without a problem the outward check gives false and the
  // inward one undefined.
  expect(transferProblem(direction, wanted, own)).toBe(problem)
})

test('another store gives no more than it has, though its stock comes by the other name', async () => {
  // The stock of 4 comes as `kc` and there is no `jckc`. If the screen looked at `jckc` alone, the
  // stock would be unknown and the 5 typed below would pass.
  const data = { 'transferproduct/inselect': [{ tydId: 6002, communityName: '麓谷店', kc: 4 }] }
  const screen = await openScreen('diaoboxuanze', { as: 'store', data })
  await screen.tap('添加调入')
  await screen.type('麓谷店调入数量', '5')
  await screen.tap('确定')
  expect(screen.text).toContain('麓谷店：该门店库存不够提供调入的数量！')
})

test('a transfer whose answer was lost is not prepared a second time', async () => {
  let isLost = false
  // Loses one answer only: the switch is set back before the throw, so what is asked afterwards is
  // answered. It is turned on just before the transfer is confirmed, to spare the requests that
  // open the screen.
  const answer = (response: Response) => {
    if (!isLost) return response
    isLost = false
    throw new TypeError('Failed to fetch')
  }
  const screen = await openScreen('diaoboxuanze', { as: 'store', answer })
  await screen.tap('添加调出')
  await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
  await screen.type('麓谷自助店调出数量', '3')
  isLost = true
  await screen.tap('确定')
  // The second try has to find that the transfer is already there, report it as saved and not send
  // it again.
  await screen.tap('确定')
  expect(screen.text).toContain('已保存')
  expect(screen.sentTo('transferproduct/outselectconfirm')).toHaveLength(1)
  // 18 - 3 = 15 shows that the transfer was counted once; twice would leave 12.
  expect(screen.text).toMatch(/库存数量: ?18件 预计调拨后库存: ?15件/)
})

test('what another store sends is taken in, at most what it has sent', async () => {
  const screen = await openScreen('diaorushouhuo', { as: 'store' })
  const label = screen.root.querySelector('article input')!.getAttribute('aria-label')!
  // 4 is more than was sent. It must be refused before any request, which the list further down
  // proves: it holds the 2 and nothing else.
  await screen.type(label, '4')
  expect(screen.text).toContain('收货数量不能大于调拨数量')
  await screen.type(label, '2')
  await screen.tap('确认收货')
  await screen.tap('确定')
  expect(screen.text).toContain('确认成功')
  expect(screen.sentTo('transferproduct/modifyReceiptQuantity')).toMatchObject([
    { receiveQuantity: '2' },
  ])
  expect(screen.sentTo('transferproduct/confirmReceipt')).toHaveLength(1)
  // The third one is in neither store.
  await screen.tap('已收货')
  expect(screen.text).toContain('少货:1')
  const { backend } = screen
  const query = { riqi: '2026-12-22' }
  const summary = '/pages/laihuoyichanghuizong/laihuoyichanghuizong'
  // A new screen on the same backend has to show the shortage as well, so it was kept by the
  // service and not just by the first screen.
  expect((await openScreen(summary, { backend, query })).text).toContain('河畔自助店 少货:1')
})

test.each([
  ['diaorushouhuo', 0, 'transferproduct/modifyReceiptQuantity'],
  ['tiyandianshouhuo', 1, 'experienceStoreReceiving/updateReceivingNum'],
])('goods are received in %s though nobody tells how many were sent', async (name, place, path) => {
  // Matches either field with its value, quoted or bare, up to the next comma or brace: both
  // "bhNums":"3" and "bhNums":3 become "bhNums":null. Working on the text reaches the fields at
  // whatever depth they stand.
  const told = /"(actualTransferQuantity|bhNums)":("[^"]*"|[^,}]*)/g
  const answer = async (response: Response) =>
    new Response((await response.text()).replace(told, '"$1":null'))
  const screen = await openScreen(name, { as: 'store', answer })
  const label = screen.root.querySelectorAll('article input')[place]!.getAttribute('aria-label')!
  // With no number sent to compare with, 9 must not be taken for too many.
  await screen.type(label, '9')
  expect(screen.sentTo(path)).toHaveLength(1)
})

test('what a colleague corrects before goods leave is told', async () => {
  const screen = await openScreen('diaochuqueren', { as: 'store' })
  const path = 'transferproduct/shipmentdetailsselect'
  // Asks with the screen's own first query, so the line found here is one that the screen is
  // showing.
  const { data } = await reportCalls.get<TransferLine[]>(path, screen.sentTo(path)[0])
  const [{ detailsId, tydProductName, guige }] = data as [TransferLine]
  // Changes the quantity behind the open screen, which still shows the old one.
  await reportCalls.get('transferproduct/updateActualTransferQuantity', {
    actualTransferQuantity: 1,
    detailsId,
  })
  await screen.tap('确认调出')
  // The screen has to read again before it asks for confirmation: it names the line that was
  // changed, and the question then shows the new 1 beside the planned 3.
  expect(screen.text).toContain(`刚被修改：${tydProductName} ${guige} 1`)
  expect(screen.text).toContain(`${tydProductName} ${guige} 调拨 3，实际调出 1`)
})

test('a delivery is received as counted, and not without its pictures', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const label = screen.root.querySelectorAll('article input')[1]!.getAttribute('aria-label')!
  await screen.type(label, '99')
  // The 99 must stay on the phone. The first request to update a quantity is looked at below, and
  // it has to carry '1'.
  expect(screen.text).toContain('不能大于补货数')
  await screen.type(label, '1')
  await screen.tap('提交收货')
  expect(screen.text).toContain('请选择商品')
  const second = screen.root.querySelectorAll('article .van-checkbox')[1]!
  await screen.tap(second)
  // Only repeated reads are refused in silence.
  const refusal = { code: 500, msg: '操作已生效，请勿重复操作！' }
  // Submitting changes something, so this refusal has to be shown and not repeated unseen. The
  // second request comes from the user's second try.
  screen.reply('experienceStoreReceiving/submitReceiving_newKc', refusal)
  await screen.tap('提交收货')
  await screen.tap('确定')
  expect(screen.text).toContain(refusal.msg)
  await screen.tap('提交收货')
  await screen.tap('确定')
  const [{ mxid, num }] = screen.sentTo('experienceStoreReceiving/updateReceivingNum')
  expect(num).toBe('1')
  const received = { receivingDetailsIds: mxid }
  // Exactly two equal requests, one for each time the user confirmed.
  expect(screen.sentTo('experienceStoreReceiving/submitReceiving_newKc')).toEqual([
    received,
    received,
  ])
})

test('the summary names a merchant once, wherever its goods stand', () => {
  // A `packageNum` below zero is a shortage, shown without its sign: '-2' becomes 少货:2, while '0'
  // is shown as 多货:0.
  const row = (merchant: string, productName: string, packageNum: string) => ({
    merchant,
    cphtId: productName,
    productName,
    productLevel: '一级',
    num: 5,
    unit: '袋',
    orderDetailList: [{ offlineStoreName: '河畔店', packageNum }],
  })
  // The two rows of 甲 are parted by one of 乙, so the goods have to be grouped over the whole list;
  // joining neighbours would name 甲 twice.
  const text = summaryText([row('甲', '藕', '-2'), row('乙', '姜', '1'), row('甲', '葱', '0')])
  expect(text.match(/甲:/g)).toHaveLength(1)
  // The blanks are part of the expected text, so a change to the width of the column shows up
  // here.
  expect(text).toContain(`河畔店${' '.repeat(23)}少货:2袋`)
  expect(text).toContain('多货:0袋')
})

test.each([
  ['diaorushouhuo', 'transferproduct/selectTransferIn'],
  ['shouhuoshouhou', 'experiencestorereceivingV2/receivingrecordsummary'],
])('what comes in the morning stands in %s, which was left open overnight', async (name, path) => {
  const screen = await openScreen(name, { as: 'store' })
  // The clock alone tells the screen nothing. The event below stands for the user coming back to
  // the app.
  vi.setSystemTime(new Date('2026-12-23T06:00:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // Gathers the ends of the ranges that were asked for; one of them has to be the end of the new
  // day.
  const days = screen.sentTo(path).map(({ endTime }) => endTime)
  expect(days).toContain('2026-12-23 23:59:59')
})

test('what was submitted in the evening can leave after a closed day', async () => {
  const screen = await openScreen('diaochuqueren', { as: 'store' })
  // Two days on, a search of yesterday and today would miss the transfer of the 22nd. The screen
  // has to point to it by its day.
  vi.setSystemTime(new Date('2026-12-24T06:00:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('12-22 还有 1 张调出单没有确认，点此查看')
  await screen.tap('确认调出')
  expect(screen.text).toContain('确定调出到麓谷自助店吗')
})

test('what is being counted at midnight stays until it has left', async () => {
  const screen = await openScreen('diaochuqueren', { as: 'store' })
  // The 2 is typed five minutes before midnight and the screen is woken one minute after. Moving
  // on to the new day at once would lose what was typed.
  vi.setSystemTime(new Date('2026-12-22T23:55:00'))
  await screen.type('金健长粒香大米实际调出', '2')
  vi.setSystemTime(new Date('2026-12-23T00:01:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('确认调出')
  // The planned 3 and the counted 2 both have to survive the change of day.
  expect(screen.text).toContain('调拨 3，实际调出 2')
})

test('a prepared transfer is corrected, and of two the one that stays ticked is submitted', async () => {
  const screen = await openScreen('diaoboxuanze', { as: 'store' })
  // Prepares 3 of each of the first two goods for the same store, so that one can be corrected and
  // unticked while the other is submitted.
  for (const place of [0, 1]) {
    await screen.tap('添加调出', place)
    await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
    await screen.type('麓谷自助店调出数量', '3')
    await screen.tap('确定')
  }
  const second = screen.root.querySelectorAll('article')[1]!
  // Both go to the same store: this is the first one's.
  await screen.type(second.querySelector('input')!.getAttribute('aria-label')!, '4')
  // Takes the tick off the first goods, whose quantity has just been corrected to 4.
  await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  await screen.tap('提交调拨')
  await screen.tap('确定')
  // The quantity is left open in type because a typed one arrives as text, '4', and a prepared one
  // as the number 3.
  const line = (tydProductId: number, quantity: unknown) => ({
    tydProductId,
    inList: [],
    outList: [{ quantity }],
  })
  // The correction is saved with mode 0 and the submission follows with mode 1. The unticked goods
  // must appear in the first alone.
  expect(screen.sentTo('transferproduct/homepagemodify')).toMatchObject([
    { mode: 0, list: [line(68001, '4')] },
    { mode: 1, list: [line(68002, 3)] },
  ])
})

test('a transfer that is ticked under another word is submitted, too', async () => {
  const screen = await openScreen('diaoboxuanze', { as: 'store' })
  const goods = [...screen.root.querySelectorAll('article')].map(({ textContent }) => textContent!)
  // Takes the name from between the first dot and the next bracket: "1.藕(5斤)" gives "藕".
  const all = goods.map(text => /\.(.+?)\(/.exec(text)![1]!)
  // Names may occur more than once, so each is kept once and judged by its first place. Goods
  // without stock are left out, as nothing of them could be sent.
  const names = [...new Set(all)]
    .filter(name => !goods[all.indexOf(name)]!.includes('库存数量:0'))
    .slice(0, 2)
  for (const name of names) {
    await screen.tap('添加调出', all.indexOf(name))
    await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
    await screen.type('麓谷自助店调出数量', '3')
    await screen.tap('确定')
  }
  // After the search the first goods is out of sight but still ticked. That is what the submission
  // has to take along.
  await screen.type('搜索商品', names[1]!)
  const search = screen.root.querySelector('input[type=search]')!
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 } as KeyboardEventInit))
  await screen.settle()
  // The first tap only asks the user to check the ticks, for one of them is not in view; the
  // second brings the question, which has to count both.
  await screen.tap('提交调拨')
  expect(screen.text).toContain('请核对勾选后再提交')
  await screen.tap('提交调拨')
  expect(screen.text).toContain('确定提交 2 种商品的调拨吗？')
  await screen.tap('确定')
  const { list } = screen.sentTo('transferproduct/homepagemodify').at(-1)
  // The ids run on from 68001 in the order of the unfiltered list, so place 2 would be 68003.
  expect(list).toMatchObject(names.map(name => ({ tydProductId: 68001 + all.indexOf(name) })))
})

test('what a colleague has changed meanwhile is submitted so, and is not put back by the sheet', async () => {
  const screen = await openScreen('diaoboxuanze', { as: 'store' })
  await screen.tap('添加调出')
  await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
  await screen.type('麓谷自助店调出数量', '3')
  await screen.tap('确定')
  // Reads the first goods afresh from the service, past the screen, with the query that the screen
  // itself has used.
  const goods = async () => {
    const path = 'transferproduct/productselect'
    const { data } = await reportCalls.post<TransferGoods[]>(path, screen.sentTo(path)[0])
    return data![0]!
  }
  const [line] = (await goods()).outList!
  // Sends the whole line with another quantity, as a second phone would, without telling the open
  // screen.
  const colleague = (quantity: number) =>
    changeTransfers([{ inList: [], outList: [{ ...line, quantity }] }], false)

  await screen.tap('添加调出')
  // The sheet still shows 3 when this makes it 5. Nothing is typed, so confirming must not write
  // the old 3 back.
  await colleague(5)
  await screen.tap('确定')
  expect((await goods()).outList).toMatchObject([{ quantity: 5 }])
  await screen.tap('添加调出')
  // Now the user does type something, so two wishes collide: 6 from the colleague and 2 from here.
  // The screen has to ask, and after the refusal the 6 stays.
  await colleague(6)
  await screen.type('麓谷自助店调出数量', '2')
  await screen.tap('确定')
  expect(screen.text).toContain('麓谷自助店刚被改为 6，仍改为 2 吗')
  // The list has one of its own.
  await screen.tap('取消', 1)
  expect((await goods()).outList).toMatchObject([{ quantity: 6 }])
  await screen.tap(screen.root.querySelector('.van-popup [aria-label=关闭]')!)
  await screen.tap('关闭')
  // This change comes after the sheet was closed. The submission has to notice it, name it and
  // send 4.
  await colleague(4)
  await screen.tap('提交调拨')
  expect(screen.text).toMatch(/刚被修改：.*麓谷自助店 4/)
  await screen.tap('确定')
  expect(screen.sentTo('transferproduct/homepagemodify').at(-1)).toMatchObject({
    mode: 1,
    list: [{ outList: [{ quantity: 4 }] }],
  })
})

test('a store that is unticked gets nothing, though a colleague has prepared it as well', async () => {
  const screen = await openScreen('diaoboxuanze', { as: 'store' })
  await screen.tap('添加调出')
  await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
  await screen.type('麓谷自助店调出数量', '3')
  await screen.tap('确定')
  const path = 'transferproduct/outselectconfirm'
  // Sends the screen's own confirmation a second time, which leaves the store with two prepared
  // transfers of the same goods.
  await reportCalls.post(path, screen.sentTo(path)[0])
  await screen.tap('添加调出')
  await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
  await screen.tap('确定')
  // Taking the tick off has to remove both of them; if one stayed, the store would still be named
  // here.
  expect(screen.root.querySelector('article')!.textContent).not.toContain('麓谷自助店')
})

test('of what has come from another store the ticked goods are received', async () => {
  const answer = async (response: Response, path: string) => {
    if (!path.endsWith('selectTransferInDetails')) return response
    const { data } = await response.json()
    // A copy with `detailsId` 1 is put in front, so the list has two goods that differ in their
    // id.
    return Response.json({ code: 200, data: [{ ...data[0], detailsId: 1 }, ...data] })
  }
  const screen = await openScreen('diaorushouhuo', { as: 'store', answer })
  // Takes the tick off the copy. Going to the other tab and back afterwards must not set it again.
  await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  for (const tab of ['已收货', '未收货']) await screen.tap(tab)
  await screen.tap('确认收货')
  await screen.tap('确定')
  // The pattern is anchored, so it rules out the id 1 alone and not ids that merely contain a 1.
  // The list must hold a single id.
  expect(screen.sentTo('transferproduct/confirmReceipt')).toEqual([
    { detailsIds: [expect.not.stringMatching(/^1$/)] },
  ])
})

test('a quantity is saved though other goods were searched for meanwhile', async () => {
  const screen = await openScreen('diaoboxuanze', { as: 'store' })
  await screen.tap('添加调出')
  await screen.tap(screen.root.querySelector('.van-popup [role=checkbox]')!)
  await screen.type('麓谷自助店调出数量', '3')
  await screen.tap('确定')
  await screen.wait(11_000)
  // Sets the text and fires its events without waiting, so the search can start while the change
  // of the quantity is still being dealt with.
  const type = (selector: string, text: string, ...events: Event[]) => {
    const input = screen.root.querySelector<HTMLInputElement>(selector)!
    input.value = text
    for (const event of [new Event('input'), ...events]) input.dispatchEvent(event)
  }
  type('article input', '4', new Event('change'))
  type('[type=search]', '香蕉', new KeyboardEvent('keypress', { keyCode: 13 } as KeyboardEventInit))
  await screen.settle()
  // The goods may have left the page by now, yet the 4 has to be sent under its id.
  expect(screen.sentTo('transferproduct/homepagemodify')).toMatchObject([
    { list: [{ tydProductId: 68001, inList: [], outList: [{ quantity: '4' }] }] },
  ])
})

test.each([
  ['diaoboxuanze', '.van-popup', 0],
  ['tiyandianbuhuo', 'article', 1],
])('what gets a quantity in %s is ticked while it is typed', async (panel, list, place) => {
  const screen = await openScreen(panel, { as: 'store' })
  if (panel === 'diaoboxuanze') await screen.tap('添加调出')
  const input = screen.root.querySelectorAll<HTMLInputElement>(`${list} label input`)[place]!
  input.value = '1'
  // There is no `change` event, as that comes when the field is left. The tick has to follow from
  // typing alone.
  input.dispatchEvent(new Event('input'))
  await screen.settle()
  // A tap on the box leaves the field first: what that ticked, the tap would untick.
  const boxes = screen.root.querySelectorAll(`${list} [role=checkbox]`)
  expect(boxes[place]!.getAttribute('aria-checked')).toBe('true')
})
