/*
 * Changes member prices in the panel `transformpricechange` and compares them with the goods
 * records of the stores behind it. The list usually shows the price of one unit while a record
 * holds that of the whole spec, so many expectations turn on the factor between them. `secondOf`
 * ties a row to its records; the tests write to those records to play a colleague and read them to
 * see what was saved. When the colleague acts matters: before the save, or between the question
 * and 确定.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'

type Screen = Awaited<ReturnType<typeof openScreen>>

async function search(screen: Screen, word: string) {
  // The word takes effect with the Enter key that follows, and the rows may be read only after
  // `settle`.
  await screen.type('搜索商品', word)
  const field = screen.root.querySelector('input[type=search]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await screen.settle()
}

/** The second row, and its goods in the stores. */
function secondOf(screen: Screen) {
  const card = screen.root.querySelectorAll('.card')[1]!
  const title = card.querySelector('h3')!.textContent
  const input = card.querySelector('input')!
  // `shown` and the choice of records are fixed at the moment of the call, so a test calls this
  // again after a save. The records themselves are live.
  return {
    shown: Number(input.value),
    sold: storeGoodsOf(screen.backend).all.filter(
      ({ name, spec, storeId }) => `${name} ${spec}` === title && storeId !== 6003,
    ),
    async sendMember(price: string) {
      input.value = price
      input.dispatchEvent(new Event('input'))
      // The last button of the card is the one that saves this row alone; the question it raises
      // is left open.
      await screen.tap([...card.querySelectorAll('button')].at(-1)!)
    },
    async saveMember(price: string) {
      // Goes through `this`, so `saveMember` has to be called on the object and can't be taken out
      // of it.
      await this.sendMember(price)
      await screen.tap('确定')
    },
  }
}

test('a new member price leaves the original one as a colleague has set it', async () => {
  const screen = await openScreen('transformpricechange')
  const second = secondOf(screen)
  const { sold } = second
  // Where the stores differ, nobody knows which one is meant.
  sold[0]!.original = 66
  await second.saveMember('3')
  expect(screen.text).toContain('各店没有统一的原价')
  // The refused price is still waiting in its row, which is why the button counts 1.
  await screen.tap('保存全部修改 1')
  await screen.tap('确定')
  expect(screen.text).toMatch(/还有 1 种没有保存\s*各店没有统一的原价/)
  expect(screen.sentTo('business/updateShopPrice')).toEqual([])
  // Once the stores agree on 77.77 there is one original price to send along, and the save goes
  // through.
  for (const one of sold) one.original = 77.77
  await second.saveMember('4')
  expect(sold.map(({ original }) => original)).toEqual(sold.map(() => 77.77))
  // 4 is the price of a unit and the record holds that of the spec, so 4 is merely its lower
  // bound.
  expect(sold[1]!.member).toBeGreaterThanOrEqual(4)
})

test('where a store weighs the goods, its customers pay the new price for a unit of it', async () => {
  const screen = await openScreen('transformpricechange')
  await search(screen, '菜心')
  const second = secondOf(screen)
  const [packed, weighed] = second.sold
  // The packed 10斤 must cost 5.5×10＝55, while the weighing store sells by 1斤 and gets 5.5. The
  // original price is divided likewise: 47.69 / 10 gives 4.77 after rounding.
  storeGoodsOf(screen.backend).weigh(weighed!, true)
  await second.saveMember('5.5')
  expect([packed, weighed]).toMatchObject([
    { member: 55, original: 47.69, spec: '10斤' },
    { member: 5.5, original: 4.77, spec: '1斤' },
  ])
})

test('goods that a colleague has taken out of the stores keep no other price back', async () => {
  const screen = await openScreen('transformpricechange')
  const goods = storeGoodsOf(screen.backend)
  const cards = [...screen.root.querySelectorAll('.card')].slice(0, 3)
  // The first of the three rows is skipped here, but its 77 counts among the pending changes.
  const [, gone, last] = cards.map(card => {
    const title = card.querySelector('h3')!.textContent
    const input = card.querySelector('input')!
    input.value = '77'
    input.dispatchEvent(new Event('input'))
    return goods.all.filter(({ name, spec }) => `${name} ${spec}` === title)
  })
  await screen.settle()
  // Removed after typing and before saving, so the panel still shows a row for goods that no store
  // has.
  goods.remove(one => gone!.includes(one))
  await screen.tap('保存全部修改 3')
  expect(screen.text).toContain(`${gone![0]!.name} ${gone![0]!.spec} 没有这个商品`)
  await screen.tap('确定')
  expect(screen.text).toMatch(/已保存 2 种，还有 1 种没有保存\s*没有这个商品/)
  // This row comes after the missing one, so its 77 shows that one failure doesn't stop the rest.
  expect(last![0]!.usual).toBeGreaterThanOrEqual(77)
})

test('goods with a new price are no longer counted among those that wait for one', async () => {
  const screen = await openScreen('transformpricechange')
  await search(screen, '上海青')
  const waiting = async () => {
    await screen.tap('上架 未调价')
    // The count is read from the text of the open dialog, which has to be closed again before the
    // test goes on.
    const count = Number(/全部 (\d+)/.exec(screen.text)![1])
    await screen.tap('确定')
    return count
  }
  const before = await waiting()
  const second = secondOf(screen)
  // The stores must agree on an original price, or the save would be refused and the count stay as
  // it was.
  for (const one of second.sold) one.original = 77.77
  await second.saveMember('4')
  expect(await waiting()).toBe(before - 1)
})

test("a colleague's new price is replaced only after a question; a rounded one is no new one", async () => {
  const screen = await openScreen('transformpricechange')
  await search(screen, '上海青 精选')
  const second = secondOf(screen)
  const { shown, sold } = second
  // 0.04 on ten units is 0.004 on one, which vanishes when the price of a unit is rounded to two
  // decimals.
  for (const one of sold) one.member = shown * 10 + 0.04
  // A store that has set its own price will lose it.
  sold[0]!.member = 99
  await second.sendMember('4')
  expect(screen.text).toMatch(/会员价 4×10＝40.00元 各店会员价现为 .*～99.00元/)
  await screen.tap('确定')
  expect(sold.map(({ member }) => member)).toEqual(sold.map(() => 40))

  const next = secondOf(screen)
  // Doubles the 40 just saved to 80 behind the panel's back, so the next save meets a price it
  // hasn't shown.
  for (const one of next.sold) one.member *= 2
  const { member } = next.sold[1]!
  await next.sendMember('6')
  expect(screen.text).toMatch(/仍改为 6 吗？\s*上海青 精选.* 会员价 6×20＝120.00元/)
  await screen.tap('取消')
  expect(next.sold[1]!.member).toBe(member)
})

test("tomorrow's prices hold at once only if there are any", async () => {
  const screen = await openScreen('transformpricechange', {
    data: { 'business/findDaiTiaoshuliang': 0, 'business/updateShopPriceZhiYingDaianSx': null },
  })
  const path = 'business/updateShopPriceZhiYingDaianSx'
  await screen.tap('明日变化 0')
  expect(screen.text).toContain('明日价格变化为0')
  expect(screen.sentTo(path)).toEqual([])
})

test('where the list shows the price of the whole spec, it is sent as it is typed', async () => {
  const screen = await openScreen('transformpricechange', {
    // Multiplies both prices of each row by its `jichus`, so the list arrives with prices of the
    // whole spec instead of those of a unit.
    async answer(response, path) {
      if (path !== '/business/zyshoopriceList') return response
      const { data, ...reply } = await response.json()
      const rows = data.map((row: { jichus: number; vipPrice: number; yuanjia: number }) => ({
        ...row,
        vipPrice: row.vipPrice * row.jichus,
        yuanjia: row.yuanjia * row.jichus,
      }))
      return Response.json({ ...reply, data: rows })
    },
  })
  await search(screen, '上海青 精选')
  const second = secondOf(screen)
  // One store asks a little more, and a colleague has raised the original prices since.
  second.sold[0]!.member *= 1.1
  for (const one of second.sold) one.original += 3
  await second.saveMember('48')
  // The typed 48 is stored as it is; multiplied once more it would have become 480.
  expect(second.sold.map(({ member }) => member)).toEqual(second.sold.map(() => 48))
})

test("one store's odd price doesn't make a unit's price that of the whole spec", async () => {
  const screen = await openScreen('transformpricechange')
  await search(screen, '上海青 精选')
  // The rest object keeps `sendMember` together with `saveMember`, which calls it through `this`.
  const { shown, sold, ...second } = secondOf(screen)
  // One record now equals the shown price of a unit, as if the factor were 1. The typed 4 must
  // still go out as 4×10＝40, to this store as well.
  sold[0]!.member = shown
  await second.saveMember('4')
  expect(sold.map(({ member }) => member)).toEqual(sold.map(() => 40))
})

test('what a colleague changes while the question stands there is not overwritten', async () => {
  const screen = await openScreen('transformpricechange')
  const second = secondOf(screen)
  await second.sendMember('4')
  // Written while the question is open: the save has to send the original price as it is at 确定,
  // not as it was when asked.
  for (const one of second.sold) one.original = 77.77
  await screen.tap('确定')
  const before = second.sold.map(({ member }) => member)
  expect(before[0]).toBeGreaterThanOrEqual(4)
  expect(second.sold.map(({ original }) => original)).toEqual(second.sold.map(() => 77.77))

  const next = secondOf(screen)
  await next.sendMember('5')
  // Now the member price itself moves under the open question, so 确定 must not overwrite it and
  // asks for another look.
  for (const one of next.sold) one.member = 66.66
  await screen.tap('确定')
  expect(screen.text).toContain('会员价刚被改动，请核对后再保存')
  expect(next.sold.map(({ member }) => member)).toEqual(next.sold.map(() => 66.66))
  // The refused 5 is still pending, and a second save with a new question may replace the 66.66.
  await screen.tap('保存全部修改 1')
  expect(screen.text).toMatch(/刚被改为 [\d.]+，仍改为 5 吗/)
  await screen.tap('确定')
  expect(next.sold[1]!.member).not.toBe(66.66)
})

test("what a unit costs goes out for all of a spec, though a colleague has lowered the spec's price meanwhile", async () => {
  const screen = await openScreen('transformpricechange')
  await search(screen, '上海青 精选')
  const second = secondOf(screen)
  // The 5.62 in the question is twice a shown 2.81. The new price still takes its factor from the
  // 10斤 of the spec: 4×10＝40.
  for (const one of second.sold) one.member = second.shown * 2
  await second.sendMember('4')
  expect(screen.text).toMatch(/10斤\s注意：会员价 5.62元 → 40.00元\s.*\s.* 会员价 4×10＝40.00元/)
  await screen.tap('确定')
  expect(second.sold.map(({ member }) => member)).toEqual(second.sold.map(() => 40))
})

test('whoever has chosen a later day reads that the price does not wait for it', async () => {
  const screen = await openScreen('transformpricechange')
  // Opens the choice of days and picks the 24th, which the question then names as 12-24.
  await screen.tap('12-22')
  await screen.tap('24')
  await secondOf(screen).sendMember('4')
  expect(screen.text).toContain('价格马上生效，不等到 12-24')
})
