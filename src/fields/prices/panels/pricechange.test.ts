/*
 * Checks the screen on which a supplier books prices for a coming day, from typing to the request
 * and on to the day they come into force. Prices are typed per 斤 but sent, booked and shown in
 * questions for the whole spec, so most expected figures are the typed one times the spec's size.
 * Some tests write terms.scheduled directly to stand for a colleague's booking, and some move the
 * clock with vi.setSystemTime to let a day pass.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { priceTerms } from '../../../../backend/records/priceTerms'

test('typed prices outlast another tab, follow one another, and go only with their day', async () => {
  const screen = await openScreen('pricechange', {
    as: 'supplier',
    answer: (response, path) =>
      path.endsWith('/dostate') ? Response.json({ code: 500, msg: '库存不够' }) : response,
  })
  const goods = () => screen.root.querySelectorAll('.card')[1]!
  /** The settlement prices of the second goods. */
  const fields = () =>
    [...goods().querySelectorAll<HTMLInputElement>('.inputs input')].filter((_, at) => !(at % 3))
  const type = async (place: number, text: string) => {
    const field = fields()[place]!
    field.value = text
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  // The second spec goes first on purpose of order: a price typed for the first spec also counts
  // for the second while that has none of its own. The 3 must therefore survive the 2.5 typed
  // after it.
  await type(1, '3')
  await type(0, '2.5')
  expect(fields().map(({ value }) => value)).toEqual(['2.5', '3'])
  const hints = [...goods().querySelectorAll('input')].map(({ placeholder }) => placeholder)
  expect(hints.filter(Boolean).slice(0, 3)).toEqual(['不变', '不变', '随结算价'])
  await screen.tap('下架', 2)
  await screen.tap('确定')
  // The answer above turns the change of state into a failure, so the goods stay listed and the
  // typed prices have to outlast both the error and the next tab.
  expect(screen.text).toContain('库存不够')

  await screen.tap('下架 14')
  await screen.tap('12-23')
  await screen.tap('30')
  // Another day would leave the two typed prices without their date, hence the question. After
  // cancelling, the day is still 12-23, as the saved request shows.
  expect(screen.text).toContain('2026-12-23的2项修改还没有保存')
  await screen.tap('取消')
  await screen.tap('保存（2）')
  // The price of one 斤 was typed.
  expect(screen.text).toContain('小白菜 5斤 结算价:8.63 → 12.50')
  await screen.tap('确定')
  // One request carries both specs, joined by a comma: 2.5 × 5 = 12.50 and 3 × 10 = 30.00.
  expect(screen.sentTo('business/productpricedoriqi')).toMatchObject([
    { riqi: '2026-12-23', jsjs: '12.50,30.00' },
  ])
  expect(screen.text).not.toContain('保存（')

  await screen.tap('全部 423')
  await screen.tap('未预约调价')
  await screen.tap('已预约调价')
  await screen.tap('确定')
  // One entry per listed spec, true where a booking can be deleted. Deleting the second must leave
  // the first one booked.
  const isDated = () =>
    [...screen.root.querySelectorAll('article section')].map(spec =>
      spec.textContent!.includes('删除预约'),
    )
  expect(isDated()).toEqual([true, true])
  // It may have been booked with it.
  expect(screen.text).not.toContain('可预订')
  await screen.tap('删除预约', 1)
  await screen.tap('确定')
  expect(isDated()).toEqual([true, false])
})

test('a price that a colleague has scheduled meanwhile is replaced only after a question, and others of its day stay', async () => {
  const screen = await openScreen('pricechange', { as: 'supplier' })
  const goods = screen.backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
  const terms = priceTerms(screen.backend).of(goods, goods.specs[0]!)
  // With three inputs to a spec, index 3 is the settlement price of the second spec on the page,
  // and index 4 is its original price.
  const field = screen.root.querySelectorAll<HTMLInputElement>('.inputs input')[3]!
  field.value = '2'
  field.dispatchEvent(new Event('input'))
  await screen.settle()
  // It leaves the list of goods without a scheduled price.
  terms.scheduled = [{ id: 1, riqi: '2026-12-23', jsjs: 9, yuanjia: 15, vip: 0, by: '周老板' }]
  // One price was typed, yet two are to be saved, as it also fills the larger spec. The question
  // compares prices per 斤: the booked 9 / 5 is 1.8, against the typed 2.
  await screen.tap('保存（2）')
  expect(screen.text).toContain('小白菜 5斤刚被改为 1.8，仍改为 2 吗？')
  expect(screen.text).toContain('没有勾选可预订，原来勾选过的会取消')
  await screen.tap('确定')
  // The new settlement price is 2 × 5 = 10, while the colleague's original price of 15 is kept,
  // because that field was left alone.
  expect(terms.scheduled).toMatchObject([{ riqi: '2026-12-23', jsjs: 10, yuanjia: 15 }])
})

// For 5斤 the typed figures come to 2 × 5 = 10.00, 20 × 5 = 100.00 and 3 × 5 = 15.00. In the last
// row nothing is wrong; the message tells that the current settlement price of 8.63 is booked
// along with the original one.
test.each([
  ['an original price below what members pay anyway', 4, '2', '会员价 10.90元 高于原价 10.00元'],
  ['a settlement price above what buyers pay', 3, '20', '结算价 100.00元 高于原价 1'],
  ['the settlement price that an original one takes along', 4, '3', '→ 15.00，结算价定为 8.63'],
])('%s is told before it is booked', async (_, place, price, warning) => {
  const screen = await openScreen('pricechange', { as: 'supplier' })
  const field = screen.root.querySelectorAll<HTMLInputElement>('.inputs input')[place]!
  field.value = price
  field.dispatchEvent(new Event('input'))
  await screen.settle()
  await screen.tap('保存（2）')
  expect(screen.text).toContain(warning)
})

test('prices whose day has passed before they were saved are kept for the next one', async () => {
  const screen = await openScreen('pricechange', { as: 'supplier' })
  const field = () => screen.root.querySelectorAll<HTMLInputElement>('.inputs input')[3]!
  field().value = '2'
  field().dispatchEvent(new Event('input'))
  await screen.settle()
  // The prices were typed for 12-23, which is now over. The first save books nothing and moves the
  // day to 12-25, keeping the typed 2; a second save is needed to send it.
  vi.setSystemTime(new Date('2026-12-24T08:00:00'))
  await screen.tap('保存（2）')
  expect(screen.text).toContain('价格改从 2026-12-25 起生效')
  expect(field().value).toBe('2')
  await screen.tap('保存（2）')
  await screen.tap('确定')
  expect(screen.sentTo('business/productpricedoriqi')).toMatchObject([
    { riqi: '2026-12-25', jsjs: '10.00,20.00' },
  ])
})

test('a price that was booked for a day holds from that day on', async () => {
  const { backend } = await openScreen('pricechange', { as: 'supplier' })
  const goods = backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
  const spec = goods.specs[0]!
  const terms = priceTerms(backend).of(goods, spec)
  const change = { id: 1, riqi: '2026-12-23', jsjs: 9, yuanjia: 15, vip: 0, by: '周老板' }
  // Moves the clock and then makes one request to the backend, whose address has nothing to do
  // with prices. That is enough for a booking that has fallen due to be applied.
  async function wakeUp(day: string) {
    vi.setSystemTime(new Date(`${day}T08:00:00`))
    await backend.fetch(new Request('http://localhost/member/device_id'))
  }
  terms.scheduled = [change]
  await wakeUp('2026-12-23')
  // Original prices are stored per unit in thousandths, so 15 for 5 units is held as 3,000 each,
  // and 3,000 × 5 gives 15,000. An applied booking also leaves the schedule.
  expect([terms.settlement, spec.prices.original * spec.units, terms.scheduled]).toEqual([
    9,
    15_000,
    [],
  ])
  // The settlement price travels with every other one: where it stays, nothing was changed.
  terms.scheduled = [{ ...change, riqi: '2026-12-24', yuanjia: 16 }]
  await wakeUp('2026-12-24')
  const texts = priceTerms(backend).records.map(({ tzhzdj, sqr }) => `${tzhzdj} ${sqr}`)
  // The newest record comes first. A second 9.00 between 16.00 and 15.00 would mean that the
  // unchanged settlement price had been recorded again.
  expect(texts.slice(0, 3)).toEqual(['16.00 周老板', '15.00 周老板', '9.00 周老板'])
})

test('goods whose price is booked already are found by who looks for them', async () => {
  const screen = await openScreen('pricechange', { as: 'supplier' })
  const goods = screen.backend.shop.fresh.find(
    ({ name, shid }) => name === '菠萝' && shid === 2001,
  )!
  priceTerms(screen.backend).of(goods, goods.specs[0]!).scheduled = [
    { id: 1, riqi: '2026-12-23', jsjs: 9, yuanjia: 15, vip: 0, by: '周老板' },
  ]
  await screen.type('搜索商品', '菠萝')
  const field = screen.root.querySelector('[placeholder=搜索商品]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await screen.settle()
  // The booked goods are not in the list that is open, so the search has to be widened to all
  // goods before they turn up.
  await screen.tap('在全部商品里找')
  expect(screen.root.querySelector('article')!.textContent).toMatch(/菠萝.*删除预约/)
})

test('once a chosen class has no more goods, those of all others are listed', async () => {
  const screen = await openScreen('pricechange', { as: 'supplier' })
  const classes = (...data: object[]) =>
    screen.reply('business/productpricecountxlRiqi', { code: 200, data })
  const { smallClass } = screen.backend.shop.fresh.find(({ name }) => name === '香菜')!
  const greens = { xlid: smallClass, name: '叶菜', sl: 1 }
  const roots = { xlid: 0, name: '根茎', sl: 2 }
  classes(greens, roots)
  await screen.tap('下架 13')
  for (const text of ['未预约调价', '叶菜 1', '确定']) await screen.tap(text)
  // Looks at the newest request for the list, so it tells which class was asked for after the last
  // tap.
  const asked = () => screen.sentTo('business/productpricelistnewRiqi240513').at(-1)!.xlid
  expect(asked()).toBe(smallClass)
  // From here on the counts no longer contain 叶菜, as if its single goods had just been booked. The
  // screen must drop its filter instead of staying on an empty class.
  classes(roots)
  await screen.tap(screen.root.querySelector('article button')!)
  await screen.tap('确定')
  expect(asked()).toBe('')
})
