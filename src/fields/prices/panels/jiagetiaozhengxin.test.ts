/*
 * Drives the price screens through a simulated backend and checks what is shown, what is sent and
 * what is stored. A test opens a screen, taps and types as a user would, then reads screen.text,
 * the backend's own records or the requests returned by sentTo. Where a change must reach another
 * screen, that one is opened on the backend of the first. Indexes given to tap and
 * querySelectorAll count from 0 in page order, so they depend on the goods the backend starts
 * with.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'

/** The second spec on the screen, typed into key by key. */
function second(screen: OpenedScreen, label: string) {
  // Looked up anew at every use, since a render may replace the input. Index 1 is the second label
  // that contains the text.
  const field = () =>
    [...screen.root.querySelectorAll('label')]
      .filter(one => one.textContent?.includes(label))[1]!
      .querySelector('input')!
  return {
    field,
    async type(...texts: string[]) {
      for (const text of texts) {
        field().value = text
        // Setting value fires nothing by itself, so the event is sent by hand. The check after
        // each text shows that a half-typed figure such as '9.' is not rewritten during typing.
        // The blur comes once, after the last text, because a price counts when its field is left.
        field().dispatchEvent(new Event('input', { bubbles: true }))
        await screen.settle()
        expect(field().value).toBe(text)
      }
      field().dispatchEvent(new Event('blur'))
      await screen.settle()
    },
  }
}

test('prices count once their field is left, and one that is typed back is no change', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const settlement = second(screen, '结算单价')
  const rival = second(screen, '竞对单价')
  const before = settlement.field().value
  const rivalBefore = rival.field().value

  await rival.type('9.', '9')
  expect(screen.text).toContain('保存（1）')
  // The settlement price follows the competitor's, although a single change is counted. It must go
  // back to its old value when the competitor's price does.
  expect(settlement.field().value).not.toBe(before)
  // Emptied from the end: the price of the digits on the way is nobody's.
  await rival.type('')
  expect(settlement.field().value).toBe(before)
  expect(screen.text).not.toContain('保存（')
  await rival.type('9')
  await rival.type(rivalBefore)
  expect(settlement.field().value).toBe(before)
  expect(screen.text).not.toContain('保存（')

  await settlement.type('1.8', '1.', '1.5')
  expect(screen.text).toContain('保存（1）')
  await settlement.type(before)
  expect(screen.text).not.toContain('保存（')
})

test('a price that is typed while further pages are read again stays', async () => {
  let reads = 0
  let arrive = () => {}
  const late = new Promise<void>(resolve => {
    arrive = resolve
  })
  const screen = await openScreen('jiagetiaozhengxin', {
    as: 'supplier',
    async answer(response, path) {
      // The first two open the pages; of the same pages read again the last one is late.
      if (path.endsWith('productpricelistnew240203') && ++reads === 4) await late
      return response
    },
  })
  await screen.tap('加载更多')
  await screen.tap('更多', 1)
  const reading = screen.tap('下架', 1)
  // The tap is not awaited yet, because the fourth read is held until arrive() is called. Going
  // through setImmediate gives the pending requests a turn between two looks at the counter; a
  // loop without a wait would block them for good.
  while (reads < 4) await new Promise(resolve => setImmediate(resolve))
  const settlement = second(screen, '结算单价')
  settlement.field().value = '3.3'
  for (const event of ['input', 'blur']) settlement.field().dispatchEvent(new Event(event))
  arrive()
  await reading
  expect(settlement.field().value).toBe('3.3')
})

test('what is done with the second spec is done with it alone', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  // Cuts the page at its 更多 buttons and takes the first settlement price of each piece. Piece 0 is
  // what stands before the first button, so the spec whose button has index 1 is piece 2.
  const specs = () => screen.text.split(' 更多 ').map(text => /结算价 ￥[\d.]+/.exec(text)?.[0])
  const before = specs()
  const more = async (...taps: string[]) => {
    for (const tap of taps) await screen.tap(tap, tap === '更多' ? 1 : 0)
  }
  await more('更多', '修改结算价')
  await screen.type('结算价/5斤', '7.77')
  // The last button of the sheet is the one that confirms.
  await screen.tap([...screen.root.querySelectorAll('.sheet .van-button')].at(-1)!)
  expect(specs()).toEqual(before.map((price, place) => (place === 2 ? '结算价 ￥7.77' : price)))

  await more('更多', '停止餐馆售卖', '更多')
  expect(screen.text).toContain('开启餐馆售卖')
  await more('删除规格', '确定')
  // Piece 2 is gone and the rest has moved up by one: 2 pieces from before it and 7 from after it
  // make the 9 compared here. A wrong spec deleted would shift another price.
  expect(specs().slice(0, 9)).toEqual([...before.slice(0, 2), ...before.slice(3, 10)])
})

test('a new settlement price reads the same wherever the goods stands, and what members pay follows', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  // 菜心 5斤
  await screen.tap('更多', 3)
  await screen.tap('修改结算价')
  await screen.type('结算价/5斤', '19')
  await screen.tap([...screen.root.querySelectorAll('.sheet .van-button')].at(-1)!)
  // Entered for 5斤 and shown to buyers per 斤: 19 / 5 is the 3.80 that the stores' list gives
  // below, beside a member price of 4.80. The global match there counts two stores, so both must
  // have followed.
  expect(screen.text).toMatch(/菜心 .*?结算价 ￥19.00.*?自助店会员价 ￥4.80\/斤/)
  await screen.tap('更多', 3)
  await screen.tap('各店价格')
  expect(screen.text.match(/结算价 3.80\/斤 商户补贴\/斤 会员价 4.80\/斤/g)).toHaveLength(2)

  const manager = await openScreen('shangpinguanli2', { as: 'manager', backend: screen.backend })
  await manager.type('搜索商品', '菜心')
  const search = manager.root.querySelector('input[type=search]')!
  // Setting the text does not start the search; the Enter key, code 13, does.
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await manager.settle()
  await manager.tap(manager.root.querySelector('.card .name')!)
  expect(manager.text).toMatch(/菜心 5斤 ￥24.01 .*结算价 19.00/)
})

test('what is booked for tomorrow stands together, comes into force at a tap, and in the reports of the day', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const { backend } = screen
  // Two bookings for the same spec, made one after the other. The list of booked goods must count
  // them as 1 and show 18.50 and 25.00 together, so the second may not push out the first.
  for (const [kind, price] of [
    ['结算价', '18.5'],
    ['原价', '25'],
  ]) {
    await screen.tap('更多', 3)
    await screen.tap(`修改${kind}`)
    await screen.type(`${kind}/5斤`, price!)
    await screen.tap(screen.root.querySelector('[aria-label=次日生效]')!)
    await screen.tap([...screen.root.querySelectorAll('.sheet .van-button')].at(-1)!)
  }
  const booked = await openScreen('pricechange', { as: 'supplier', backend })
  await booked.tap('未预约调价')
  await booked.tap('已预约调价')
  expect(booked.text).toMatch(/全部 1 青菜 1 .*菜心 5斤 已预约 .*5斤 ￥18.50 .*5斤 ￥25.00/)

  const manager = await openScreen('transformpricechange', { backend })
  await manager.tap('明日变化 1')
  await manager.tap('确定')
  // Confirming uses up the booking: the count falls from 1 to 0, and the reports opened next on
  // the same backend must show the 25.00.
  expect(manager.text).toContain('明日变化 0')
  const query = { id: 2001, dalei: 11 }
  for (const [report, asked] of [
    ['jiageduibibiao', {}],
    ['/pages/shanghutiaojiaxiangqing/shanghutiaojiaxiangqing', query],
  ] as const) {
    const { text } = await openScreen(report, { backend, query: asked })
    expect(text).toContain('菜心 5斤 23.00 23.38 24.84 25.00')
  }
})

test('a price that a colleague has set meanwhile is replaced only after a question', async () => {
  let lines: { cphtid: number }[] = []
  const screen = await openScreen('jiagetiaozhengxin', {
    as: 'supplier',
    async answer(response, path) {
      if (path.endsWith('productpricelistnew240203'))
        lines = (await response.clone().json()).data.flatMap(
          (goods: { priceVoList: typeof lines }) => goods.priceVoList,
        )
      return response
    },
  })
  await second(screen, '结算单价').type('1.5')
  // Taken before the next tap, which reads another list and thereby refills lines. Index 1 is the
  // spec whose price was typed.
  const [, typed] = lines
  // It stands in no list any more.
  await screen.tap('下架 13')
  const headers = { Authorization: JSON.parse(localStorage.cookie) }
  const rival = { jdghjs: '0', jdjsjs: '0', jdmjs: '0' }
  const data = new URLSearchParams({ cphtids: String(typed!.cphtid), jsjs: '88', ...rival })
  // The colleague's change goes straight to the backend, past the screen, which therefore learns
  // of it when it saves. It uses another path than the screen's own save, so the check for an
  // empty list at the end does not see it.
  await fetch('/business/productpricedo', { method: 'POST', headers, body: data })
  await screen.tap('保存（1）')
  expect(screen.text).toMatch(/刚被改为 88.00，仍改为 [\d.]+ 吗？/)
  await screen.tap('取消')
  expect(screen.sentTo('business/productpricedonewshop240203')).toEqual([])
})

const settings = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
test.each([
  ['jiagetiaozhengxin', {}, ['更多', '修改原价']],
  [settings, { mcid: 10_001, shid: 2001 }, ['￥12.75 改']],
])(
  'stores keep original prices of their own unless their supplier agrees: %s',
  async (name, query, taps) => {
    const screen = await openScreen(name, { as: 'supplier', query })
    const { cphtid } = screen.backend.shop.goods.find(({ mcid }) => mcid === 10_001)!.specs[0]!
    const stores = storeGoodsOf(screen.backend).everywhere(cphtid)
    expect(stores.length).toBeGreaterThan(1)
    // One store is given a price that differs from the others, which is why the question has to
    // name a price held by 1 store.
    stores[1]!.original = 15
    for (const tap of taps) await screen.tap(tap)
    await screen.type('原价/5斤', '13')
    const field = screen.root.querySelector('.sheet [placeholder=请输入]')!
    // The button is searched in the sheet that holds the price field, so that no other sheet is
    // hit.
    await screen.tap(field.closest('.sheet')!.querySelector('.van-button')!)
    expect(screen.text).toMatch(/家门店会从 ￥.*（1店） 改为 ￥13.00，确定吗/)
    await screen.tap('取消')
    expect(stores[1]!.original).toBe(15)
  },
)

const MEMBERS = /注意：会员价 13.45元 高于原价 12.75元/
const stores = '/pages/daodainjia/daodainjia'
const spec = { cphtid: 100_010, name: '上海青', mfname: '5斤', jishu: 5, jsj: 1.868, maijia: 2 }
// A spec of 5斤 settles at 1.868 × 5 = 9.34, so 93.4, or 18.68 per 斤, is a decimal point one place
// off. The other way round, an original price of 1.3 falls below the 9.34. A row without a sixth
// entry takes the default warning, which covers both cases; 12, or 2.4 per 斤, stays below the
// original price but lifts the member price above it.
test.each([
  ['jiagetiaozhengxin', {}, ['更多', '修改结算价'], '结算价/5斤', '93.4'],
  ['jiagetiaozhengxin', {}, ['更多', '修改原价'], '原价/5斤', '1.3'],
  [stores, spec, ['结算单价（5斤）'], '单价/斤', '18.68'],
  [stores, spec, ['非会员价（5斤）'], '非会员价/5斤', '1.3'],
  // What members pay follows.
  ['jiagetiaozhengxin', {}, ['更多', '修改结算价'], '结算价/5斤', '12', MEMBERS],
  [stores, spec, ['结算单价（5斤）'], '单价/斤', '2.4', MEMBERS],
])(
  'a slip of the finger does not pay more than buyers do: %s',
  async (name, query, taps, label, price, warning = /注意：结算价 (93\.40|9\.3\d)元 高于原价 1/) => {
    const screen = await openScreen(name, { as: 'supplier', query })
    for (const tap of taps) await screen.tap(tap)
    await screen.type(label, price)
    const field = screen.root.querySelector('.sheet [placeholder=请输入]')!
    await screen.tap(field.closest('.sheet')!.querySelector('.van-button')!)
    expect(screen.text).toMatch(warning)
    await screen.tap('取消')
    // Both save paths are checked, whichever page the row has opened: cancelling may send nothing.
    expect(screen.sentTo('business/productpricedonewshop240203')).toEqual([])
    expect(screen.sentTo('business/shopFhyPriceUpdateByN15069')).toEqual([])
  },
)
