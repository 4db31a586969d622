/*
 * Drives whole screens of ordering, receiving and recalling by taps and typing, and checks that an
 * action hits the row it was meant for and that a lost or refused reply neither doubles goods nor
 * drops them. Rows are read from the page as `article` elements, and their order there is what the
 * tests call a place. Replies are altered through the `answer` hook or with `screen.reply`, and
 * `sentTo` shows what the screen has asked of the service. The steps have to be awaited in turn,
 * since a later one looks for what an earlier one has brought up.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { setStored } from '@/common/storage'

/**
 * Gives the rows as they are at this moment. The array does not follow later changes, so the tests
 * call this again after a tap instead of keeping it.
 */
const rows = (screen: OpenedScreen) => [...screen.root.querySelectorAll('article')]
/**
 * Throws if a row has neither a `b` nor a `.name`, so a changed layout fails here and not with a
 * wrong comparison later.
 */
const names = (screen: OpenedScreen) =>
  rows(screen).map(row => row.querySelector('b, .name')!.textContent!.trim())

/** The rows that a tap has changed, by their places. */
async function changedBy(screen: OpenedScreen, act: () => Promise<unknown>) {
  const texts = () => rows(screen).map(({ textContent }) => textContent)
  const before = texts()
  await act()
  // Rows are compared by place: ['a', 'b', 'c'] against ['a', 'x', 'c'] gives [1]. A row added at
  // the end counts as changed, for there is no earlier text at its place.
  return texts().flatMap((text, place) => (text === before[place] ? [] : place))
}

// The second row is ticked, so the first name alone has to be left. Receiving the wrong row would
// leave the other name.
test('of a delivery the ticked goods are received', async () => {
  const screen = await openScreen('shouhuoshouhou', { as: 'store' })
  await screen.tap('备货 · 6种产品')
  const [first] = names(screen)
  await screen.tap(rows(screen)[1]!.querySelector('.van-checkbox')!)
  await screen.tap('提交收货')
  // The screen may warn before it submits, and its button then reads differently; the text on the
  // screen decides which one to tap.
  await screen.tap(screen.text.includes('仍要提交') ? '仍要提交' : '确定')
  expect(names(screen)).toEqual([first])
})

test('the tapped goods is bought of another merchant', async () => {
  const screen = await openScreen('shoppinglist')
  // The promise is kept and awaited below. The texts from before are read as soon as the function
  // is called, ahead of the first tap.
  const changed = changedBy(screen, async () => {
    await screen.tap('选择商户', 1)
    await screen.tap('老周鲜肉铺')
  })
  // Places count from 0: the fourth row may change, and no other.
  expect(await changed).toEqual([3])
})

test('goods that were added to a purchase without an answer are not added twice', async () => {
  const path = 'offline/day/addPurchaseProduct'
  // The hook is handed a response, so the service has already dealt with the request when the
  // throw hides its answer. To the screen this looks like a failed connection.
  const answer = (response: Response, called: string) => {
    if (called === `/${path}`) throw new TypeError('Failed to fetch')
    return response
  }
  const screen = await openScreen('shoppinglist', { answer })
  await screen.tap('添加商品')
  for (const goods of ['香蕉', '前腿肉']) await screen.tap(goods)
  await screen.tap('确定')
  // The user tries again after the failure. The screen has to find the goods on the list and say
  // so; a second request would add them twice.
  await screen.tap('确定')
  expect(screen.text).toContain('商品已经在采购单里')
  expect(screen.sentTo(path)).toHaveLength(1)
})

test('goods that are added before the stores ask for any are listed', async () => {
  // Only this one reply is replaced; the others pass through as they came.
  const answer = (response: Response, called: string) =>
    called === '/offline/day/beginPurchaseFlag' ? Response.json({ code: 200, data: 101 }) : response
  const screen = await openScreen('shoppinglist', { answer })
  await screen.tap('添加商品')
  await screen.tap('前腿肉')
  await screen.tap('确定')
  expect(screen.text).toContain('前腿肉')
})

test('goods that were refused are still ticked when the choice is opened again', async () => {
  const path = 'offline/day/addPurchaseProduct'
  const screen = await openScreen('shoppinglist')
  screen.reply(path, { code: 500, msg: '请稍后再试' })
  await screen.tap('添加商品')
  for (const goods of ['前腿肉', '香蕉']) await screen.tap(goods)
  await screen.tap('确定')
  await screen.tap('取消')
  await screen.tap('添加商品')
  await screen.tap('确定')
  // If the reopened choice had lost its ticks, the second request would differ from the first or
  // not be sent at all, and the comparison of the whole bodies would fail.
  const [refused, added] = screen.sentTo(path)
  expect(added).toEqual(refused)
})

test('what is typed for a goods on the shelf is ordered of that goods', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  const changed = changedBy(screen, async () => {
    // Setting `value` from a script fires no events, so both events that a typing user causes are
    // dispatched by hand.
    const input = rows(screen)[1]!.querySelector('input')!
    input.value = '2'
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await screen.tap('加入', 1)
  })
  expect(await changed).toEqual([1])
})

test.each([
  ['heard', ''],
  ['lost', '/experienceshopreplenishment/shelvesAdd'],
])(
  'what was ordered along the shelf does not wait there to be ordered again: answer %s',
  async (_, lost) => {
    // In the run called "lost", the goods have been added but the screen is not told so. Both runs
    // have to end alike.
    const answer = (response: Response, path: string) => {
      if (path === lost) throw new TypeError('Failed to fetch')
      return response
    }
    const screen = await openScreen('dianbuhuo', { as: 'store', answer })
    // A function and not an element, because the row may be drawn anew when the tabs change.
    const input = () => rows(screen)[1]!.querySelector('input')!
    const before = input().value
    input().value = '2'
    input().dispatchEvent(new Event('input'))
    await screen.tap('加入', 1)
    // Adding to the list does not clear the field yet. The quantity goes back to its first value
    // only once the list has been submitted, which the last line checks.
    expect(input().value).toBe('2')
    await screen.tap('待补清单')
    await screen.tap('全选')
    await screen.tap('提交')
    await screen.tap('按货架')
    expect(input().value).toBe(before)
  },
)

test('quantities typed along the shelf outlive the app', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  // Opens the same panel again as a restarted app would, so what was typed can come back only from
  // what was kept outside the screen.
  const again = async () => {
    const componentDetail = { component: 'dianbuhuo', name: '货架补货' }
    await relaunch('/pages/jinhuodan/yemian', { componentDetail })
    await screen.settle()
  }
  const input = () => rows(screen)[1]!.querySelector('input')!
  input().value = '7'
  input().dispatchEvent(new Event('input'))
  await again()
  await screen.tap('继续填写')
  expect(input().value).toBe('7')
  await screen.tap('加入', 1)
  await again()
  // Once the quantity is on the list there is nothing left to go on with, and offering it would
  // invite a second order.
  expect(screen.text).not.toContain('继续填写')
})

test('the tapped goods is refused', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const mark = (row: Element) =>
    [...row.querySelectorAll('button')].find(one => one.textContent!.trim() === '拒收')!
  const [first, , third] = names(screen)
  await screen.tap(mark(rows(screen)[1]!))
  await screen.tap('确定')
  // The second row has to leave the list, so the third moves up behind the first. Comparing two
  // names tells this from refusing a neighbour.
  expect(names(screen).slice(0, 2)).toEqual([first, third])
})

test('how a goods was brought can be looked up twice in a row', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  // The service turns down a read that follows too soon on the same one. The screen has to ask
  // again by itself within the second waited for below.
  screen.reply('experienceStoreReceiving/queryLiucheng', {
    code: 500,
    msg: '操作已生效，请勿重复操作！',
  })
  await screen.tap('流程', 1)
  await screen.wait(1000)
  expect(screen.text).toContain('司机送达')
})

test('of two deliveries to other stores the chosen one leaves', async () => {
  // Puts another delivery in front of the real one, so a screen that takes the first instead of
  // the tapped one would send `summaryId` 1. A body can be read only once, hence the new
  // `Response`.
  const answer = async (response: Response, path: string) => {
    if (!path.endsWith('shipmentsummaryselect')) return response
    const { data } = await response.json()
    return Response.json({
      code: 200,
      data: [{ summaryId: 1, targetStoreName: '别的店' }, ...data],
    })
  }
  const screen = await openScreen('diaochuqueren', { as: 'store', answer })
  await screen.tap('麓谷自助店')
  await screen.tap('确认调出')
  await screen.tap('确定')
  expect(screen.sentTo('transferproduct/confirmransfer')).toEqual([{ summaryId: '880002' }])
})

test('of two goods to recall the tapped one goes back', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  for (const place of [0, 1]) await screen.tap(rows(screen)[place]!.querySelector('.van-checkbox')!)
  await screen.tap('调回', 1)
  const quantities = () => [...screen.root.querySelectorAll('.van-popup input')]
  // Quantities are 2 and 3 in the order of the fields; each field is found by its own label, read
  // just before it is typed into.
  for (const [place, quantity] of ['2', '3'].entries())
    await screen.type(quantities()[place]!.getAttribute('aria-label')!, quantity)
  await screen.tap('加入调回清单')
  await screen.tap('确定')
  await screen.tap('调回')
  const [first] = names(screen)
  await screen.tap('调回', 2)
  await screen.tap('确定')
  // The second row was sent back, so the first is what remains.
  expect(names(screen)).toEqual([first])
})

test('goods go back where the store sends them', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  await screen.tap(rows(screen)[1]!.querySelector('.van-checkbox')!)
  await screen.tap('调回', 1)
  await screen.tap('商户')
  const quantity = screen.root.querySelector('.van-popup input[aria-label]')!
  await screen.type(quantity.getAttribute('aria-label')!, '2')
  await screen.tap('加入调回清单')
  await screen.tap('确定')
  // `toMatchObject` lets further fields pass but holds the list to this one entry. The typed '2'
  // arrives as the number 2, as `joinRecall` converts it.
  expect(screen.sentTo('experienceshopreplenishment/diaohui')).toMatchObject([
    { pl: 104, list: [{ tydProductId: 68002, number: 2 }] },
  ])
  // Who looks for it among the others is told where else it may be.
  await screen.tap('调回')
  await screen.tap(screen.root.querySelectorAll('.van-tab')[1]!)
  await screen.tap('全部调回')
  await screen.tap('确定')
  await screen.tap('记录')
  await screen.tap('调回记录')
  await screen.tap(screen.root.querySelector('.stays > button')!)
  await screen.type('搜索商品', '大米')
  await screen.tap('确定')
  expect(screen.text).toContain('没有找到调回仓库的记录，可在筛选里改看商户')
})

test('boxes and pieces are received as such, and a case says what is wrong', async () => {
  // Gives every row a large unit that differs from the small one, so that boxes and pieces have a
  // field each.
  const answer = async (response: Response, path: string) => {
    if (!path.endsWith('receivingrecorddetails')) return response
    const { data } = await response.json()
    return Response.json({
      code: 200,
      data: data.map((row: object) => ({ ...row, largeUnit: '箱' })),
    })
  }
  const screen = await openScreen('shouhuoshouhou', { as: 'store', answer })
  await screen.tap('备货 · 6种产品')
  const [boxes, pieces] = rows(screen)[1]!.querySelectorAll('input[aria-label]')
  await screen.type(boxes!.getAttribute('aria-label')!, '2')
  await screen.type(pieces!.getAttribute('aria-label')!, '3')
  // The last request has to carry both quantities: typing the pieces must not drop the 2 boxes
  // typed before.
  expect(screen.sentTo('experiencestorereceivingV2/updateQuantity').at(-1)).toMatchObject({
    actualLargeQuantity: '2',
    actualSmallQuantity: '3',
  })

  await screen.tap('已收货')
  await screen.tap('备货 · 4种产品')
  async function apply() {
    await screen.tap('申请售后')
    await screen.tap('售后类型')
    await screen.tap('错货')
    await screen.type('售后数量', '1')
    await screen.type('双补退款', '0')
    await screen.tap('责任岗位')
    await screen.tap('仓库')
    await screen.tap('提交')
  }
  await apply()
  expect(screen.sentTo('offline/afterSales/submit')).toMatchObject([{ problemType: 2191 }])
  // The same case is entered a second time. It has to be stopped with a message, and the count of
  // requests stays at 1.
  await apply()
  expect(screen.text).toMatch(/已经申请过售后：错货 1/)
  expect(screen.sentTo('offline/afterSales/submit')).toHaveLength(1)
  // So it is on a colleague's phone.
  await screen.tap('取消')
  // Forgets the cases noted on this phone, so the screen can know of the earlier one only from the
  // service.
  setStored('receivingCases', {})
  await screen.tap('提交')
  expect(screen.text).toMatch(/已经申请过售后：错货 1/)
  await screen.tap('取消')
  // The new screen shares the first one's backend and therefore finds the case submitted there.
  const again = await openScreen('shouhuoshouhou', { as: 'store', backend: screen.backend })
  await again.tap('售后')
  await again.tap('备货 · 1种产品')
  await again.tap(rows(again)[0]!.querySelector('button')!)
  expect(again.text).toContain('责任人 仓库')
})

test.each([
  ['斤', false],
  ['箱', true],
])('of goods that came by the %s, more than 10 斤 can be wrong: %s', async (largeUnit, can) => {
  // 10 斤 came and 8 were counted. A case of 11 is above both, so it may go through only if the
  // goods came in a larger unit.
  const counted = { largeUnit, smallUnit: '斤', smallQuantity: 10, actualSmallQuantity: 8 }
  const answer = async (response: Response, path: string) => {
    if (!path.endsWith('receivingrecorddetails')) return response
    const { data } = await response.json()
    return Response.json({ code: 200, data: data.map((row: object) => ({ ...row, ...counted })) })
  }
  const screen = await openScreen('shouhuoshouhou', { as: 'store', answer })
  await screen.tap('已收货')
  await screen.tap('备货 · 4种产品')
  await screen.tap('申请售后')
  await screen.tap('售后类型')
  await screen.tap('错货')
  await screen.type('售后数量', '11')
  await screen.tap('提交')
  // `Number(can)` is 1 or 0: one request if the case is allowed, none if it is stopped.
  expect(screen.sentTo('offline/afterSales/submit')).toHaveLength(Number(can))
})

test.each(['tiyandianshouhuo', 'shouhuobiaoqian'])(
  '%s: ticks go with their own labels, not with those of another row or when they are set meanwhile',
  async panel => {
    const printer = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }
    const screen = await openScreen(panel, { as: 'store', stored: printer })
    const ticked = () =>
      rows(screen).flatMap((row, place) =>
        row.querySelector('[aria-checked="true"]') ? [place] : [],
      )
    const tick = (place: number) => screen.tap(rows(screen)[place]!.querySelector('.van-checkbox')!)
    // Prints through a first refusal: the label data is turned down once, and the second waited
    // for gives the screen time to ask again.
    async function print() {
      await screen.tap('打印标签', 1)
      // The run before has only just asked for it.
      screen.reply('offline/param/labelDetail', {
        code: 500,
        msg: '操作已生效，请勿重复操作！',
      })
      await screen.tap('确定')
      await screen.wait(1000)
    }
    await tick(0)
    await screen.tap('标签', 1)
    await print()
    await screen.wait(60_000)
    // The label was printed from a row's own button, so the tick on that row is not used up, even
    // when the minute is over.
    expect(ticked()).toEqual([0])
    // The button for the ticked rows reads differently on the two panels, and single rows can have
    // one with the same text. The last match is the one wanted.
    const ofTicked = [...screen.root.querySelectorAll('button')].filter(button =>
      ['标签', '批量打印'].includes(button.textContent!.trim()),
    )
    await screen.tap(ofTicked.at(-1)!)
    await print()
    // This tick is set while the labels of row 0 are still under way. When they are done, row 0
    // loses its tick and row 2 keeps it, as it was not printed.
    await tick(2)
    expect(ticked()).toEqual([0, 2])
    await screen.wait(60_000)
    expect(ticked()).toEqual([2])
  },
)
