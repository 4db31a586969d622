/*
 * Opens the page that shows one spec in its stores and lets two people work on it at once: the
 * screen is tapped and typed into, while the records of the backend are changed directly, as a
 * colleague would. Such a change stands between the page's reading and its saving, so the order of
 * the steps is what is being checked. The second card and the second record of `sold()` are the
 * same store. Amounts on the page are for the whole spec of five units, while the store records
 * hold them per unit: 0.5 typed becomes 0.1 stored.
 */
import { createBackend } from '@backend'
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { newMoment } from '@/components/useFresh'
import { priceTerms } from '../../../../../backend/records/priceTerms'
import { OFF_SHELF, storeGoodsOf } from '../../../../../backend/records/storeGoods'
import { offlineStores } from '../../../../../backend/records/stores'

/**
 * Derived from the parameters of `openScreen`, so `open` accepts just what that function does.
 */
type Opening = NonNullable<Parameters<typeof openScreen>[1]>
async function open(answer?: Opening['answer'], backend?: Opening['backend']) {
  const cphtid = 100_010
  const screen = await openScreen('/pages/daodainjia/daodainjia', {
    as: 'supplier',
    answer,
    backend,
    query: { cphtid, name: '上海青', mfname: '1斤', jishu: 1, jsj: 2, maijia: 2, state: 1 },
  })
  // A function, because stores are added and removed on the way. The records it gives are live:
  // writing to one changes the backend, and a save shows up in one that was fetched earlier.
  return { screen, sold: () => storeGoodsOf(screen.backend).everywhere(cphtid) }
}

test('a subsidy leaves the price as a colleague has set it, and what is typed elsewhere', async () => {
  const { screen, sold } = await open()
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.card input.boxed')]
  async function type(place: number, text: string) {
    const field = fields()[place]!
    field.value = text
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  const [first, second] = sold()
  // The page has not read this 77. Were the old original price sent along with the subsidy, it
  // would be overwritten.
  second!.original = 77
  await type(0, '0.3')
  // Cancelling saves nothing but keeps the text: 0.3 must still stand there after the other store
  // has been saved and the list refreshed.
  await screen.tap('取消')
  await type(1, '0.5')
  await screen.tap('确定')
  expect(screen.sentTo('business/shopButieUpdate')).toMatchObject([{ newButies: '0.5' }])
  expect([first!.shButie, second!.original]).toEqual([0, 77])
  expect(second!.shButie).toBeGreaterThan(0)
  expect(fields()[0]!.value).toBe('0.3')
  first!.shButie = 1.5
  await type(0, '0.4')
  expect(screen.text).toMatch(/的补贴刚被改为 .*，仍改为 0.4 吗/)
  await screen.tap('取消')
  expect(first!.shButie).toBe(1.5)
  await type(0, '0.4')
  // The question was about 1.5, and the record changes again while it is open. The answer no
  // longer fits, so confirming must write nothing and ask for another look.
  first!.shButie = 1.7
  await screen.tap('确定')
  expect(screen.text).toContain('的补贴刚被改动，请核对后再保存')
  expect(first!.shButie).toBe(1.7)
})

test('a store that is only ticked keeps the subsidy that a colleague has set', async () => {
  const { screen, sold } = await open()
  const [, second] = sold()
  await screen.tap(screen.root.querySelectorAll('.card')[1]!.querySelector('.van-checkbox')!)
  // Changed after ticking and without anything typed. The request still goes out, but it must not
  // bring back the subsidy that the page read earlier.
  second!.shButie = 0.6
  await screen.tap('保存补贴')
  expect(screen.sentTo('business/shopButieUpdate')).toHaveLength(1)
  expect(second!.shButie).toBe(0.6)
})

test('a subsidy that is saved with the ticked ones is not asked about once more', async () => {
  const { screen } = await open()
  const row = screen.root.querySelectorAll('.card')[1]!
  await screen.tap(row.querySelector('.van-checkbox')!)
  const field = row.querySelector<HTMLInputElement>('input.boxed')!
  field.value = '0.5'
  // One tap leaves the field and reaches the button.
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  // No settling between `blur` and the click: the question that leaving the field sets off is
  // still being prepared when the button is reached. The value must go out once, without that
  // question.
  screen.root.querySelector<HTMLElement>('.van-button--primary')!.click()
  await screen.settle()
  expect(screen.sentTo('business/shopButieUpdate')).toMatchObject([{ newButies: '0.5' }])
  expect(screen.text).not.toContain('补贴发生变化')
})

test('a subsidy that is typed anew while the first one is on its way is saved next', async () => {
  const { screen } = await open()
  const field = screen.root.querySelectorAll<HTMLInputElement>('.card input.boxed')[1]!
  async function type(text: string) {
    field.value = text
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  await type('0.1')
  // Has to be set up before the tap, so that the answer to this save waits until `arrive()` is
  // called.
  const arrive = holdBack('business/shopButieUpdate')
  await screen.tap('确定')
  // 0.15 is typed while 0.1 is still on its way. The late answer may settle 0.1 but must neither
  // replace the text nor count 0.15 as saved.
  await type('0.15')
  arrive()
  await screen.settle()
  expect(field.value).toBe('0.15')
  await screen.tap('确定')
  expect(screen.sentTo('business/shopButieUpdate').at(-1)).toMatchObject({ newButies: '0.15' })
})

test('a subsidy that is typed anew before it was asked about is asked about once it is left', async () => {
  const { screen } = await open()
  const field = screen.root.querySelectorAll<HTMLInputElement>('.card input.boxed')[1]!
  async function type(text: string, ...events: string[]) {
    field.value = text
    for (const event of events) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  // Leaving the field reads the stores before it asks; holding that read back opens the gap in
  // which the user types on.
  const arrive = holdBack('productpricelistnewTyd')
  await type('0.2', 'input', 'blur')
  // Without `blur` the user is still typing. When the read arrives, the 0.2 it was made for is
  // gone, and 0.1 isn't finished, so no question may come.
  await type('0.1', 'input')
  arrive()
  await screen.settle()
  expect(screen.text).not.toContain('补贴发生变化')
  await type('0.15', 'input', 'blur')
  await screen.tap('确定')
  expect(screen.sentTo('business/shopButieUpdate')).toMatchObject([{ newButies: '0.15' }])
})

test('a subsidy is saved though the service has only just told the stores', async () => {
  let answeredAt = 0
  const { screen } = await open((response, path) => {
    if (!path.endsWith('productpricelistnewTyd')) return response
    // Refuses a read within 900 ms of the last answer. A refusal moves `answeredAt` as well, so
    // trying again too quickly would be refused over and over. The first read passes because
    // `answeredAt` starts at 0.
    const isRepeated = Date.now() - answeredAt < 900
    answeredAt = Date.now()
    return isRepeated ? Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' }) : response
  })
  const row = screen.root.querySelectorAll('.card')[1]!
  const field = row.querySelector<HTMLInputElement>('input.boxed')!
  field.value = '0.5'
  // `input` without `blur`, so the field asks nothing by itself and the value is saved by the
  // button for the ticked stores.
  field.dispatchEvent(new Event('input'))
  await screen.tap(row.querySelector('.van-checkbox')!)
  await screen.wait(1000)
  await screen.tap('保存补贴')
  await screen.wait(1000)
  expect(screen.sentTo('business/shopButieUpdate')).toMatchObject([{ newButies: '0.5' }])
  expect(screen.text).not.toContain('重复操作')
})

test('a store that got the spec without an answer gets it once', async () => {
  const { screen, sold } = await open()
  const before = sold().length
  await screen.tap('添加门店')
  await screen.tap('003号-青禾联营店')
  // Somebody else, or an answer that was lost.
  const { all, add, goodsOf } = storeGoodsOf(screen.backend)
  const one = all.find(({ cphtid }) => cphtid === 100_010)!
  const spec = goodsOf(one).specs.find(({ cphtid }) => cphtid === 100_010)!
  // The store gets the spec behind the page's back, while the page still holds it as a new row.
  // Saving must notice this: one store more than before, not two, and no row left that is marked
  // as new.
  add(6003, goodsOf(one), spec)
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('business/shopButieUpdate')).toHaveLength(1)
  expect(sold()).toHaveLength(before + 1)
  expect(screen.root.querySelector('.new')).toBeNull()
})

test('a new unit price leaves the subsidy as a colleague has set it, and the competitor’s price that is only tried out', async () => {
  const backend = createBackend()
  const goods = backend.shop.fresh.find(({ shid }) => shid === 2001)!
  const terms = priceTerms(backend).of(goods, goods.specs[0]!)
  // Set before the screen opens, so 0.3 is what it reads, and the 0.5 set later is the colleague's
  // change.
  terms.subsidy = 0.3
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier', backend })
  const field = screen.root.querySelector<HTMLInputElement>('.inputs input')!
  const rival = Number(field.value)
  // 77 is typed as the competitor's price but never saved. The request further down must carry the
  // price from before, `rival` times the units of the spec, and not 77 times the units.
  field.value = '77'
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await screen.tap('更多')
  await screen.tap('各店价格')
  await screen.tap(`结算单价（${goods.specs[0]!.smsl}${goods.specs[0]!.smdw}）`)
  terms.subsidy = 0.5
  await screen.type('单价/斤', '2')
  await screen.tap('保存')
  expect(terms).toMatchObject({ settlement: 2 * goods.specs[0]!.units, subsidy: 0.5 })
  const [{ jdmjs }] = screen.sentTo('business/productpricedonewshop240203')
  expect(Number(jdmjs)).toBeCloseTo(rival * goods.specs[0]!.units)
  // Right afterwards, too.
  terms.subsidy = 0.6
  // The second save follows without a pause. A subsidy remembered from the first one would put 0.5
  // back over the 0.6.
  await screen.tap(`结算单价（${goods.specs[0]!.smsl}${goods.specs[0]!.smdw}）`)
  await screen.type('单价/斤', '2.1')
  await screen.tap('保存')
  expect(terms).toMatchObject({ settlement: 2.1 * goods.specs[0]!.units, subsidy: 0.6 })
})

test('a store is switched, subsidised and taken out alone', async () => {
  const { screen, sold } = await open()
  const [first, second] = sold()
  // A copy, since the record itself is live: compared with itself at the end, it would always be
  // equal.
  const before = { ...first }
  const rows = () => screen.root.querySelectorAll('.card')
  const { sjzt } = second!
  await screen.tap(rows()[1]!.querySelector('.van-tag')!)
  await screen.tap('确定')
  expect(second!.sjzt).not.toBe(sjzt)
  await screen.tap(rows()[1]!.querySelector('.van-checkbox')!)
  await screen.tap('批量操作')
  await screen.tap('统一补贴')
  const field = screen.root.querySelector<HTMLInputElement>('.batch input')!
  field.value = '0.4'
  field.dispatchEvent(new Event('input'))
  await screen.tap('保存')
  expect(second!.shButie).toBeGreaterThan(0)
  await screen.tap(rows()[1]!.querySelector('[aria-label=移除]')!)
  expect(screen.text).toContain('门店剩余 21')
  await screen.tap('确定')
  // `toContain` compares by identity, so this says that the very record is gone, while the first
  // store is compared by its values.
  expect(sold()).not.toContain(second)
  expect(sold()[0]).toEqual(before)
})

test('the shelf of all stores means those that the filter lets through, and how they stand', async () => {
  const { screen, sold } = await open()
  // Puts the second store off the shelf, so that it passes the filter for 已下架 chosen next.
  await screen.tap(screen.root.querySelectorAll('.card')[1]!.querySelector('.van-tag')!)
  await screen.tap('确定')
  await screen.tap('全部状态')
  await screen.tap('已下架')
  // Nobody has searched for it yet.
  await screen.type('搜索门店', '河')
  await screen.tap(screen.root.querySelector('[aria-label=门店上架]')!)
  await screen.tap('确定')
  expect(screen.sentTo('business/shopshangxiajia')).toMatchObject([
    { n000069ids: String(sold()[1]!.n000069), state: 30_136 },
  ])
})

test('stores that were ticked under another word are named and shelved, too', async () => {
  const { screen, sold } = await open()
  const search = async (word: string) => {
    await screen.type('搜索门店', word)
    const field = screen.root.querySelector('[placeholder=搜索门店]')!
    // Key code 13 is Enter, which starts the search; typing the word alone does not.
    field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
    await screen.settle()
  }
  const tick = () => screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  const [first, second] = sold()
  // Read before the first search, because afterwards the list holds just what was found.
  const names = [...screen.root.querySelectorAll('.card .store')].map(one => one.textContent!)
  // Keeps what stands between 号- and 】: a label such as 【003号-青禾联营店】 gives 青禾联营店, which is then
  // used as the search word.
  const nameOf = (place: number) => names[place]!.replace(/.*号-(.*)】/, '$1')
  await search(nameOf(0))
  await tick()
  await search(nameOf(1))
  await tick()
  await screen.tap('批量操作')
  await screen.tap('下架')
  // The list shows the second search by now, so the first store is out of sight. The question has
  // to name it, because confirming shelves it too.
  expect(screen.text).toContain(nameOf(0))
  await screen.tap('确定')
  expect([first!.sjzt, second!.sjzt]).toEqual([30_138, 30_138])
})

test('a unit price that a colleague sets while another one is typed is replaced only after a question', async () => {
  const { screen } = await open()
  const { fresh } = screen.backend.shop
  const goods = fresh.find(({ specs }) => specs.some(({ cphtid }) => cphtid === 100_010))!
  const spec = goods.specs.find(({ cphtid }) => cphtid === 100_010)!
  await screen.tap('结算单价（1斤）')
  priceTerms(screen.backend).settle(goods, spec, 9, '周老板')
  // Two minutes pass and the page is told of a new moment, so it takes in the colleague's price
  // while the sheet is open. The 9 is for the whole spec of five units, hence 1.8 per unit in the
  // question.
  vi.setSystemTime(Date.now() + 120_000)
  newMoment()
  await screen.settle()
  await screen.type('单价/斤', '3')
  await screen.tap('保存')
  expect(screen.text).toContain('结算单价刚被改为 1.8，仍改为 3 吗')
})

test('a new original price does not leave the stores behind the old one', async () => {
  const { screen } = await open()
  await screen.tap('全部原价 2店')
  // Narrows the list to the stores whose original price is 13, which the request carries as
  // `fhyPrice`.
  await screen.tap('￥13.00 2店')
  const asked = () => screen.sentTo('business/productpricelistnewTyd').at(-1)
  expect(asked()).toMatchObject({ fhyPrice: '13' })
  await screen.tap('非会员价（1斤）')
  await screen.type('非会员价/1斤', '20')
  await screen.tap('保存')
  // Had the filter stayed at 13, the stores that have just gone to 20 would drop out of the list,
  // so it is emptied along with the save.
  expect(asked()).toMatchObject({ fhyPrice: '' })
})

test('stores with original prices of their own lose them only after a question', async () => {
  const { screen, sold } = await open()
  const [, second] = sold()
  // Stored per unit: 15 times five units is the 75.00 that the question shows.
  second!.original = 15
  vi.setSystemTime(Date.now() + 120_000)
  newMoment()
  await screen.settle()
  await screen.tap('非会员价（1斤）')
  await screen.type('非会员价/1斤', '13')
  await screen.tap('保存')
  expect(screen.text).toContain('1 家门店会从 ￥75.00（1店） 改为 ￥13.00，确定吗')
  await screen.tap('取消')
  expect(second!.original).toBe(15)
  // The sheet is still open with the 13 in it. Switched over, the same price is to count from a
  // later day on, and the question says so.
  await screen.tap(screen.root.querySelector('.sheet .van-switch')!)
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.text).toContain('2026-12-23 起非会员价 ￥13.00/1斤')
})

// The three ways to save: the empty name stands for leaving the store's own field, the others for
// the buttons that act on ticked stores.
test.each(['', '保存补贴', '统一补贴'])(
  'a subsidy above its price is saved only after a question: %s',
  async button => {
    const { screen, sold } = await open()
    const second = sold()[1]!
    const before = second.shButie
    const row = screen.root.querySelectorAll('.card')[1]!
    const type = async (field: Element, ...events: string[]) => {
      ;(field as HTMLInputElement).value = '18'
      for (const event of events) field.dispatchEvent(new Event(event))
      await screen.settle()
    }
    const own = row.querySelector('input.boxed')!
    if (button) await screen.tap(row.querySelector('.van-checkbox')!)
    if (button === '保存补贴') await type(own, 'input')
    if (button === '统一补贴') {
      await screen.tap('批量操作')
      await screen.tap(button)
      await type(screen.root.querySelector('.batch input')!, 'input')
    }
    // Without a button, leaving the field is the save, so each attempt types 18 again. The dialog
    // for 统一补贴 has a button of its own, 保存.
    const save = () =>
      button ? screen.tap(button === '统一补贴' ? '保存' : button) : type(own, 'input', 'blur')
    await save()
    expect(screen.text).toContain('麓谷自助店\n注意：补贴 18.00元 高于结算单价 9.34元')
    if (!button) expect(screen.text).toContain('店补贴发生变化是否确定保存')
    await screen.tap('取消')
    expect(second.shButie).toBe(before)
    await save()
    await screen.tap('确定')
    // 18 for five units is 3.6 per unit in the record, hence a rise of more than 3.
    expect(second.shButie).toBeGreaterThan(before + 3)
  },
)

test('an original price for all stores is held against what members pay in any of them', async () => {
  const { screen, sold } = await open()
  const second = sold()[1]!
  // Raises what members pay in this one store from 12.00 to 13.20 for the spec, above the 12.50
  // that is typed below.
  second.member *= 1.1
  const before = second.original
  // The search finds nothing, so the list is empty. The warning must therefore come from all
  // stores that have the spec, not from those shown.
  await screen.type('搜索门店', '没有这家店')
  const field = screen.root.querySelector('[placeholder=搜索门店]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await screen.settle()
  await screen.tap('非会员价（1斤）')
  await screen.type('非会员价/1斤', '12.5')
  await screen.tap('保存')
  expect(screen.text).toContain('注意：会员价 13.20元 高于原价 12.50元')
  await screen.tap('取消')
  expect(second.original).toBe(before)
  // Nobody pays it where the spec is off the shelf.
  second.sjzt = OFF_SHELF
  await screen.tap('保存')
  expect(second.original).not.toBe(before)
})

test('hundreds of stores are read all at once; without one of the pages no subsidy is saved', async () => {
  const backend = createBackend()
  const goods = storeGoodsOf(backend)
  const one = goods.everywhere(100_010)[0]!
  const spec = goods.goodsOf(one).specs.find(({ cphtid }) => cphtid === 100_010)!
  // `few` is a copy of the list as it was, while `stores` is the shared array itself. The loop
  // adds 298 stores to it in place.
  const [few, stores] = [[...offlineStores], offlineStores]
  for (let id = 7001; id < 7299; id++) {
    stores.push({ ...few[0]!, offlineStoreId: id, offlineStoreName: `${id}店`, serialNum: `${id}` })
    goods.add(id, goods.goodsOf(one), spec)
  }
  // The array belongs to a module that other tests use as well, so it is cut back to its old
  // length even if this one fails.
  onTestFinished(() => void stores.splice(few.length))
  const last = goods.everywhere(100_010).at(-1)!
  let [under, rounds, lost] = [0, 0, 0]
  const { screen } = await open(async (response, path) => {
    if (!path.endsWith('productpricelistnewTyd')) return response
    // Counts a round when a read starts while no other is under way: pages read side by side make
    // one round, pages read in turn would make one each.
    if (!under++) rounds++
    // Holds each answer back for a few turns of the event loop, so that reads started together
    // really overlap.
    for (let task = 0; task < 9; task++) await new Promise(resolve => setImmediate(resolve))
    under--
    // Counts down to one lost answer: with `lost` at 9 the ninth is replaced by an empty one. At 0
    // all pass.
    return lost && !--lost ? new Response('') : response
  }, backend)
  async function type(text: string) {
    const field = screen.root.querySelectorAll<HTMLInputElement>('.card input.boxed')[1]!
    field.value = text
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  const [, second] = goods.everywhere(100_010)
  // One page of many fails. The stores on it would be unknown, so the page must report the failure
  // instead of asking about the subsidy.
  lost = 9
  await type('0.3')
  expect(screen.text).toContain('未能连接到服务')
  rounds = 0
  await type('0.5')
  expect(rounds).toBe(1)
  second!.original = 77
  await screen.tap('确定')
  // The list is read again afterwards.
  expect(rounds).toBe(3)
  // 0.5 for five units is stored as 0.1, the colleague's 77 stays, and the last of the stores gets
  // no subsidy.
  expect([second!.shButie, second!.original, last.shButie]).toEqual([0.1, 77, 0])
})
