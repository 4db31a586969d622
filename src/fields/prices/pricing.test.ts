/*
 * Checks how typed prices and sales plans are kept, questioned, saved and taken up again, mostly
 * by driving the screens that share this behaviour. Several tests run once per screen, with a
 * field index and a save path for each. The answer hook sees a response after the backend has done
 * its work, so throwing there loses the answer but not the change. Other tests alter backend.shop
 * or its price terms between typing and saving, which stands for a colleague at work, or let hours
 * pass.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { relaunch, topPage } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { getStored } from '@/common/storage'
import { priceTerms } from '../../../backend/records/priceTerms'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { type PriceLine, priceLine, usePriceEdits } from './pricing'

test('a typed price outlasts a reload, which brings what a colleague has changed beside it', () => {
  const edits = usePriceEdits()
  const read = (jdmaijia: number) =>
    priceLine({ cphtid: 1, jishu: 5, jiesuanjia: 20, jdmaijia, bili: 10 } as PriceLine)
  const lines = ref([read(6)])
  // keepIn gets a getter, not the array, because a reload puts a new array into the ref.
  edits.keepIn(() => lines.value)
  edits.settle(lines.value[0]!, 25)
  // The new line comes with the old settlement price of 20. Nothing is awaited before the checks,
  // so the typed 25 must be there at once, both in the list and among the changes, with the
  // colleague's 7 beside it.
  lines.value = [read(7)]
  expect(lines.value).toMatchObject([{ jiesuanjia: 25, jdmaijia: 7 }])
  expect([...edits.changed.values()]).toMatchObject([{ jiesuanjia: 25, jdmaijia: 7 }])
})

test('a competitor’s price is typed for one unit and stored for the spec', async () => {
  const screen = await openScreen('JiaGeTiaoZheng', { as: 'supplier' })
  const field = screen.root.querySelectorAll('input.boxed')[4] as HTMLInputElement
  field.value = '2'
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await screen.settle()
  await screen.tap('保存（1）')
  expect(screen.text).toContain('以下价格变动超过3%')
  await screen.tap('确定')
  // The spec holds 10 units, so 2 is sent as 20. The field goes on showing the price of one unit.
  expect(screen.sentTo('business/productpricedo')).toMatchObject([{ jdmjs: '20' }])
  expect(field.value).toBe('2')
})

// The first screen takes the price of the spec, the second that of one unit: 1.9 × 5 is the same
// 9.50.
test.each([
  ['JiaGeTiaoZheng', '9.5'],
  ['jiagetiaozhengxin', '1.9'],
])(
  '%s: a settlement price that a colleague sets while a question stands there is asked about, once',
  async (name, typed) => {
    const screen = await openScreen(name, { as: 'supplier' })
    const goods = screen.backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
    const terms = priceTerms(screen.backend)
    // Writes the colleague's price straight into the backend, so the open screen does not hear of
    // it.
    const set = (price: number) => terms.settle(goods, goods.specs[0]!, price, '周老板')
    await typeInto(screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[3]!, typed, screen)
    set(7)
    await screen.tap('保存（1）')
    expect(screen.text).toContain('刚被改为 7.00，仍改为 9.50 吗')
    await screen.tap('确定')
    expect(screen.text).toContain('以下价格变动超过3%')
    // The price changes again while the 3% question is open. Its answer must lead to a new
    // question about the 6.00, since the earlier consent was to replacing 7.00. After that consent
    // the price is stored without asking about the 3% a second time.
    set(6)
    await screen.tap('确定')
    expect(screen.text).toContain('刚被改为 6.00，仍改为 9.50 吗')
    await screen.tap('确定')
    expect(terms.of(goods, goods.specs[0]!).settlement).toBe(9.5)
  },
)

test('a competitor’s price whose field was emptied is not lost with the next settlement price', async () => {
  const screen = await openScreen('JiaGeTiaoZheng', { as: 'supplier' })
  const fields = screen.root.querySelectorAll<HTMLInputElement>('input.boxed')
  for (const none of ['', '2..5']) {
    await typeInto(fields[2]!, none, screen)
    // Neither entry is a price, so the field returns to the 2.17 it had, which goes out below as
    // 2.17 × 5 = 10.85 beside the new settlement price.
    expect(fields[2]!.value).toBe('2.17')
  }
  await typeInto(fields[3]!, '8.6', screen)
  await screen.tap('保存（1）')
  await screen.tap('确定')
  const sent = { jdmjs: '10.85', jdjsjs: '9.98', jsjs: '8.6' }
  expect(screen.sentTo('business/productpricedo')).toMatchObject([sent])
  // A competitor that no longer sells the goods has none.
  await typeInto(fields[2]!, '0', screen)
  await screen.tap('保存（1）')
  await screen.tap('确定')
  // Here 0 is a real entry. It clears the competitor's settlement price along with its selling
  // price, and the supplier's own 8.6 stays.
  const without = { jdmjs: '0', jdjsjs: '0', jsjs: '8.6' }
  expect(screen.sentTo('business/productpricedo')).toMatchObject([sent, without])
})

test('a price whose goods are out of sight is saved, though many others hold its name', async () => {
  const screen = await openScreen('JiaGeTiaoZheng', { as: 'supplier' })
  const field = screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[1]!
  field.value = '9.4'
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await screen.settle()
  const { goods } = screen.backend.shop
  // The goods move to the very end, behind 90 others whose names now begin with theirs. A look-up
  // by name that stops at the first page of results would miss them.
  const [own] = goods.splice(0, 1)
  for (const one of goods.slice(0, 90)) one.name = `${own!.name}${one.name}`
  goods.push(own!)
  await screen.tap('下架 13')
  await screen.tap('保存（1）')
  expect(screen.text).toContain('确定保存1个规格的价格')
})

test('an emptied quantity sells by stock again, not nothing', async () => {
  const screen = await openScreen('ShouMaiJiHindex', { as: 'supplier' })
  // Fills the second field found in the articles and saves. The count of 1 on the button shows
  // that each plan is seen as a change against the one saved before.
  const plan = async (quantity: string) => {
    const field = [...screen.root.querySelectorAll('input')].filter(one =>
      one.closest('article'),
    )[1]!
    field.value = quantity
    for (const event of ['input', 'change', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
    await screen.tap('保 存（1）')
  }
  await plan('5')
  await plan('')
  const sent = screen.sentTo('business/SalesPlanSave')
  // None is sold yet, and 200 are in stock.
  expect(sent.map(({ cpIds, drJhs, kcCs }) => [cpIds, drJhs, kcCs])).toEqual([
    ['10002', '5', '-195'],
    ['10002', '-1', '-200'],
  ])
})

test('goods that sell by stock have no quantity, also where their service answers -1', async () => {
  const row = { cpName: '菜心', kc: 9, kcShuZhi: 9, todaySold: 0, kcDifference: 0 }
  const screen = await openScreen('ShouMaiJiHindex', {
    as: 'supplier',
    data: {
      'business/SalesPlan': [
        { ...row, cpId: 1, todaySellable: 0 },
        { ...row, cpId: 2, todaySellable: -1 },
      ],
    },
  })
  const fields = [...screen.root.querySelectorAll<HTMLInputElement>('input.boxed')]
  // A plan of 0 has to stay visible, as it means that nothing is sold; −1 leaves the field empty.
  expect(fields.map(({ value }) => value)).toEqual(['0', ''])
})

test.each(['餐馆售卖', '家庭售卖', '自助店专供'])(
  '%s is switched for the second spec, and back again',
  async channel => {
    const screen = await openScreen('JiaGeTiaoZheng3')
    await screen.tap('更多', 1)
    const ways = [`取消${channel}`, `改为${channel}`]
    // The spec may start in either state, so the pair is turned until its first entry is the one
    // on offer.
    if (!screen.text.includes(ways[0]!)) ways.reverse()
    // Tapping one entry must bring up the other, and the second round goes back. The copy matters
    // because reverse() turns an array in place: without it both rounds would hold the same order.
    for (const [tap, then] of [ways, [...ways].reverse()]) {
      await screen.tap(tap!)
      expect(screen.text).toContain('小白菜 5斤 青禾蔬菜')
      await screen.tap('确定')
      await screen.tap('更多', 1)
      expect(screen.text).toContain(then)
    }
  },
)

test('what a supplier says of a goods is told in the stores, too, and so is its place on the shelf', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const { backend } = screen
  for (const what of ['选为爆品', '设为自助店专供', '停止过夜售卖']) {
    await screen.tap('更多', 9)
    expect(screen.text).toContain('西兰花 5斤 修改')
    await screen.tap(what)
    // Of the three, this one asks before it is carried out.
    if (what === '选为爆品') await screen.tap('确定')
  }
  const orders = await openScreen('dianbeihuo', { as: 'supplier', backend })
  expect(orders.text).toContain('精品西兰花 爆品 1斤')
  const shelf = await openScreen('tiyandiangongyingshanghuojia', { as: 'supplier', backend })
  expect(shelf.text).toMatch(/精品西兰花 专供/)
  const store = await openScreen('dianbuhuo', { as: 'store', backend })
  const { n000069: cpId } = storeGoodsOf(backend)
    .at(6001)
    .find(({ name }) => name === '精品西兰花')!
  // The place is set after the store's screen has opened. It shows once shelf C1 is tapped,
  // together with the overnight setting made by the supplier.
  await reportCalls.post('productSpace/position', { cpId, tydId: 6001, hjbh: 'C1', wzbh: 'Z' })
  await store.tap('C1 蔬菜')
  expect(store.text).toContain('Z.精品西兰花 1斤 · 不过夜')
})

test('a store prints new labels for what costs more since its supplier asks more', async () => {
  const { backend } = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const goods = backend.shop.goods.find(({ name }) => name === '西兰花')!
  // The new settlement price of 20 for 5斤 is 4.00 per 斤. The label carries what buyers pay for 1斤,
  // which is 5.12.
  priceTerms(backend).settle(goods, goods.specs[0]!, 20, '周老板')
  const labels = await openScreen('diandabiao', { as: 'store', backend })
  await labels.tap('称重商品 有改价')
  expect(labels.text).toContain('精品西兰花 1斤 ￥ 5 .12')
})

test.each([
  ['jiagetiaozhengxin', 1, '（1）'],
  ['pricechange', 0, '（1）'],
  ['ShouMaiJiHindex', 0, '（1）'],
  ['fuWuBiLiSheZhe', 0, '（1）'],
  ['shoumaishenqingIndex', 0, '已选 1'],
] as const)(
  'figures that were typed before the app was closed are gone on with: %s',
  async (name, place, changed) => {
    let screen = await openScreen(name, { as: 'supplier' })
    // A function, because screen is replaced further down and the same place must then be found on
    // the new one.
    const field = () => screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[place]!
    for (const text of ['1', '1.', '1.9']) {
      field().value = text
      field().dispatchEvent(new Event('input'))
      await screen.settle()
    }
    field().dispatchEvent(new Event('blur'))
    await screen.settle()
    expect(screen.text).toContain(changed)
    // The drafts are read from storage before the new screen opens and are handed to it, as after
    // a restart of the app. They wait there until the user chooses to go on, so the count is
    // absent at first.
    screen = await openScreen(name, { as: 'supplier', stored: { drafts: getStored('drafts') } })
    expect(screen.text).not.toContain(changed)
    await screen.tap('继续填写')
    expect(screen.text).toContain(changed)
    expect(field().value).toBe('1.9')
  },
)

test('a plan that was typed the evening before is gone on with in the morning', async () => {
  const screen = await openScreen('ShouMaiJiHindex', { as: 'supplier' })
  // Remembered so that the same page can be opened again after the wait, without the figures that
  // live in the old one.
  const { address, query } = topPage.value!
  const reopen = async () => {
    await relaunch(address, query)
    await screen.settle()
  }
  await screen.tap('12-22')
  await screen.tap('23')
  await typeInto(screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[1]!, '7', screen)
  // Twenty hours lead from 12-22 into 12-23, the day the plan was typed for. The draft is still of
  // use and must be saved under that date.
  await screen.wait(20 * 3_600_000)
  await reopen()
  await screen.tap('继续填写')
  await screen.tap('保 存（1）')
  expect(screen.sentTo('business/SalesPlanSave')).toMatchObject([
    { drJhs: '7', riqi: '2026-12-23' },
  ])

  await typeInto(screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[1]!, '8', screen)
  // Now 12-23 is over, so a draft for it may no longer be offered.
  await screen.wait(24 * 3_600_000)
  await reopen()
  expect(screen.text).not.toContain('继续填写')
})

test('a plan that was left open overnight is not saved for the day before', async () => {
  const screen = await openScreen('ShouMaiJiHindex', { as: 'supplier' })
  await typeInto(screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[1]!, '7', screen)
  await screen.wait(24 * 3_600_000)
  // The page has passed into the next day. The first tap sends nothing and asks for a check; the
  // second sends the 7 under 12-23, the day that has begun.
  await screen.tap('保 存（1）')
  expect(screen.text).toContain('请核对后再保存')
  await screen.tap('保 存（1）')
  expect(screen.sentTo('business/SalesPlanSave')).toMatchObject([
    { cpIds: '10002', drJhs: '7', riqi: '2026-12-23' },
  ])
})

/**
 * Types and leaves a field. The events do not bubble, so they reach listeners on the field itself;
 * settle then waits for what they set off. Pass a field that is still on the page, as a render may
 * have replaced one found earlier.
 */
async function typeInto(field: HTMLInputElement, text: string, screen: OpenedScreen) {
  field.value = text
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await screen.settle()
}

test.each([
  ['JiaGeTiaoZheng', 'business/productpricedo'],
  ['jiagetiaozhengxin', 'business/productpricedonewshop240203'],
  ['ShouMaiJiHindex', 'business/SalesPlanSave'],
])('a figure is put back though it could not be read after its save: %s', async (name, path) => {
  let away = false
  const screen = await openScreen(name, {
    as: 'supplier',
    answer(response, asked) {
      // The save itself is answered and sets the flag, so the read after it fails. Throwing comes
      // before the assignment, so later requests fail as well until the loop clears the flag.
      if (away) throw new TypeError('Failed to fetch')
      away = asked === `/${path}`
      return response
    },
  })
  const field = () => screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[3]!
  const before = field().value
  // First a figure about 1% lower, then the one from the start; an empty field counts as 5. The
  // second must be recognised as a change against what was saved, although the screen never read
  // that back. Hence two requests in the end.
  for (const text of [(Number(before || 5) * 0.99).toFixed(1), before]) {
    away = false
    await typeInto(field(), text, screen)
    await screen.tap(name === 'ShouMaiJiHindex' ? '保 存（1）' : '保存（1）')
    if (name === 'JiaGeTiaoZheng') await screen.tap('确定')
    expect(screen.text).not.toContain('没有存到这一天')
    expect(field().value).toBe(text)
  }
  expect(screen.sentTo(path)).toHaveLength(2)
})

// The two places are fields of goods 10001 and 10002. The second goods are deleted before saving,
// so the single request expected names the first ones alone.
test.each([
  ['jiagetiaozhengxin', [1, 3], 'business/productpricedonewshop240203', { cphtids: '100010' }],
  ['pricechange', [0, 3], 'business/productpricedoriqi', { cphtid: '100010' }],
  ['ShouMaiJiHindex', [0, 1], 'business/SalesPlanSave', { cpIds: '10001' }],
  ['fuWuBiLiSheZhe', [0, 1], 'business/productsetdo', { mcids: '10001' }],
] as const)(
  'goods that a colleague has deleted hold up no other figure: %s',
  async (name, places, path, sent) => {
    const screen = await openScreen(name, { as: 'supplier' })
    const fields = () => screen.root.querySelectorAll<HTMLInputElement>('input.boxed')
    for (const place of places)
      await typeInto(fields()[place]!, String(Number(fields()[place]!.value || 5) * 1.01), screen)
    const { goods } = screen.backend.shop
    goods.splice(
      goods.findIndex(({ mcid }) => mcid === 10_002),
      1,
    )
    // The label is taken from the page, as the number of changes and the space in the word differ
    // between the screens.
    await screen.tap(/保 ?存（\d）/.exec(screen.text)![0])
    expect(screen.text).toMatch(/小白菜.*已被删除，不再保存吗？/)
    await screen.tap('确定')
    // This screen shows its summary of prices as a further question.
    if (name === 'pricechange') await screen.tap('确定')
    expect(screen.sentTo(path)).toMatchObject([sent])
  },
)

test('a price that was stored without an answer is not sent as an empty list', async () => {
  const path = '/business/productpricedo'
  let away = false
  const screen = await openScreen('JiaGeTiaoZheng', {
    as: 'supplier',
    answer(response, asked) {
      // Set by the save and kept from then on, so its answer and the reads that follow are lost
      // although the price is stored. Once the connection is back, saving again finds no
      // difference left and must say so instead of sending a request with nothing in it.
      away ||= asked === path
      if (away) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const field = screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[3]!
  await typeInto(field, String(Number(field.value) * 0.99), screen)
  await screen.tap('保存（1）')
  await screen.tap('确定')
  away = false
  await screen.tap('保存（1）')
  expect(screen.text).toContain('这些价格已经保存')
})

test('a settlement price of 0 is refused, and so are those beside it', async () => {
  const screen = await openScreen('JiaGeTiaoZheng', { as: 'supplier' })
  const { goods } = screen.backend.shop
  const settlements = () =>
    goods.slice(0, 3).map(one => priceTerms(screen.backend).of(one, one.specs[0]!).settlement)
  const before = settlements()
  const fields = screen.root.querySelectorAll<HTMLInputElement>('input.boxed')
  await typeInto(fields[1]!, '8.5', screen)
  await typeInto(fields[3]!, '0', screen)
  await screen.tap('保存（2）')
  await screen.tap('确定')
  expect(screen.text).toContain('保存失败')
  // Both prices go in one save, and the 0 makes all of it fail. The valid 8.5 beside it may not be
  // stored either.
  expect(settlements()).toEqual(before)
})

test('a typed price is not stored above what a competitor pays by now', async () => {
  let lowered = false
  const screen = await openScreen('JiaGeTiaoZheng', {
    as: 'supplier',
    async answer(response, asked) {
      if (!lowered || !asked.endsWith('productpricelistnew')) return response
      const { data1, ...reply } = await response.json()
      // From the moment lowered is set, the list reports a competitor's settlement price of 1 on
      // every line. The screen still shows the old one, so the limit must be tested against
      // figures read at the save.
      const lower = data1.map((line: PriceLine) => ({ ...line, jdjiesuanjia: 1 }))
      return Response.json({ ...reply, data1: lower })
    },
  })
  const field = screen.root.querySelectorAll<HTMLInputElement>('input.boxed')[3]!
  await typeInto(field, String(Number(field.value) * 0.99), screen)
  lowered = true
  await screen.tap('保存（1）')
  expect(screen.text).toContain('小白菜 5斤：结算价不能大于竞对结算价')
})

test('a settlement price that slipped and was corrected leaves the others as they were, whatever discount ended meanwhile', async () => {
  const { backend } = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const goods = backend.shop.goods.find(({ name }) => name === '西兰花')!
  const [spec] = goods.specs
  const terms = priceTerms(backend)
  const { settlement } = terms.of(goods, spec!)
  // Takes copies, since the records themselves change with every settle. The first entry holds the
  // supplier's prices and the rest those of the stores, so a length above 1 proves that a store is
  // compared, too.
  const prices = () => [
    { ...spec!.prices },
    ...storeGoodsOf(backend)
      .everywhere(spec!.cphtid)
      .map(({ usual, original }) => ({ usual, original })),
  ]
  const before = prices()
  expect(before.length).toBeGreaterThan(1)
  // Ten times too much, then almost nothing, then the right price again. If the other prices were
  // scaled from their last value each time, what rounding takes away at 0.01 would be missing
  // afterwards.
  for (const price of [settlement * 10, 0.01, settlement])
    terms.settle(goods, spec!, price, '周老板')
  expect(prices()).toEqual(before)

  const fee = { cphtIds: spec!.cphtid, promotionFee: 0.05, feeFlag: 100 }
  // The price rises by half while a discount holds, the discount ends, and then the price returns.
  // The result must equal the start for both discounts, so nothing of a discounted price may
  // remain as the base for the way back.
  for (const discount of [0.8, 0.5]) {
    await send(backend, 'manager', 'merchant/discount/batchSet', { ...fee, discount })
    terms.settle(goods, spec!, settlement * 1.5, '周老板')
    await send(backend, 'manager', 'merchant/discount/batchSet', { ...fee, discount: 1 })
    terms.settle(goods, spec!, settlement, '周老板')
    expect(prices()).toEqual(before)
  }
})
