/*
 * Checks how the terms of a store's goods (prices, fees, subsidies, limits, locks) are examined,
 * saved and approved in the panels that edit them. Two tests call the calculations directly; the
 * others type into a screen, answer its questions and read the backend's records or the sent
 * requests. Most of them set up a clash: a colleague's change, a lost answer, a missing right or a
 * second request under way. `openSecond` returns the live record, which a test may alter to play
 * the colleague and read to see what was stored.
 */
import { holdBack } from '@tests/holdBack'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { connectPrinter, printer } from '@/common/labels/printer'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { offlineStoreSelected } from '@/common/offlineStores'
import { goodsTermsOf } from '../../../backend/records/goodsTerms'
import { OFF_SHELF, ON_SHELF, storeGoodsOf } from '../../../backend/records/storeGoods'
import { feeOfRatio } from './batch'
import { families, problemOf, type Terms } from './terms'

const open = {
  fee: false,
  subsidy: false,
  delivery: false,
  regularFee: false,
  regularSubsidy: false,
}
/**
 * Holds just the figures that the two calculations below need; the cast spares the other fields of
 * `Terms`.
 */
const goods = { settlement: 8, baseDelivery: 2, locks: open } as Terms

/** Opens the terms of the second goods, and gives its record. */
async function openSecond({ root, tap, backend }: OpenedScreen) {
  // The name is compared with the end of the card's text, as something else may stand before it
  // there.
  const name = root.querySelectorAll('.card .name')[1]!
  await tap(name)
  return storeGoodsOf(backend)
    .at(6001)
    .find(goods => name.textContent!.endsWith(goods.name))!
}

test('a fee of 20 % is that share of the price that includes it', () => {
  // The price before the fee is 8 + 2 = 10. Divided by 1 − 0.2 it becomes 12.50, and 20 % of that
  // is 2.50.
  expect(feeOfRatio(goods, '20')).toBe('2.50')
})

test.each([
  ['fee', '0', 'current', '返佣设置不能小于等于0'],
  ['fee', '0', 'older', '服务费设置不能小于等于0'],
  ['fee', '0', 'subsidies', false],
  ['delivery', '-1', 'stores', '包邮费不能小于0'],
  ['subsidy', '', 'current', false],
  ['limit', '-1', 'current', '限购设置不能小于0'],
  ['least', 'x', 'current', '费用设置请输入数字'],
] as const)('%s %o in the %s form: %s', (figure, typed, family, problem) => {
  // The form decides both wording and strictness: a fee of 0 is refused as 返佣 in `current`, as 服务费
  // in `older`, and passes in `subsidies`. `false` means that there is no problem.
  expect(problemOf(goods, figure, typed, families[family])).toBe(problem)
})

test('a locked term stays; a subsidy counts once finance has passed it, and nothing else changes', async () => {
  const screen = await openScreen('shangpinguanli2', { as: 'manager' })
  const [first] = screen.root.querySelectorAll('.card .name')
  await screen.tap(first!)
  // Locks the fee, after which a typed 3 must give way to the stored 0.05 without a request.
  await screen.tap(screen.root.querySelector('[aria-label=锁定返佣]')!)
  await screen.type('返佣', '3')
  expect(screen.text).toContain('请先解锁返佣后修改')
  expect(screen.root.querySelector<HTMLInputElement>('input[aria-label=返佣]')!.value).toBe('0.05')
  expect(screen.sentTo('offline/ProductBatchSetting')).toEqual([])

  await screen.type('店补贴', '0.2')
  // Typing the subsidy leads to a choice of its last day, and the request goes out once a day is
  // picked.
  await screen.tap('24')
  const [sent] = screen.sentTo('offline/ProductBatchSetting')
  expect(sent).toMatchObject({ type: 5, tydid: 6001, list: [{ fwf: '0.2' }] })
  expect(screen.text).toContain('待审核')
  await screen.tap('通过')
  expect(screen.text).not.toContain('待审核')
  expect(screen.text).toContain('补贴 0.20')
  expect(screen.text).toContain('返佣 0.05')

  await screen.tap('各店设置')
  // The subsidy stands with 河畔自助店 alone, so a passed request must not spread to the other store.
  expect(screen.text).toMatch(
    /河畔自助店 ￥2.40 原价 2.60 · 返佣 0.05 · 补贴 0.20 已上架 麓谷自助店 ￥2.40 原价 2.60 · 返佣 0.05 已上架/,
  )
})

test.each([
  [500, '限购不能高于库存'],
  [200, '修改成功'],
])(
  'why a figure is refused reads as such after another one was answered with %i',
  async (code, msg) => {
    const screen = await openScreen('shangpinguanli2', { as: 'manager' })
    await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
    await screen.tap('限制')
    const path = 'experienceshopset/ProductBatchSetting'
    screen.reply(path, { code, msg })
    // The replies are used in turn: the first save gets the answer from the table, the second this
    // refusal.
    screen.reply(path, { code: 500, msg: '备货下限已锁定' })
    // Both saves run at once, so the refusal has to remain on screen whether the other save failed
    // or succeeded.
    await Promise.all([screen.type('每人限购', '7'), screen.type('备货下限', '3')])
    expect(screen.sentTo(path)).toHaveLength(2)
    expect(feedback.toast).toBe('备货下限已锁定')
  },
)

test('what is typed while a figure is being saved stays and is saved next; a refused one stays, folded too', async () => {
  const screen = await openScreen('shangpinguanli2', { as: 'manager' })
  const name = screen.root.querySelectorAll('.card .name')[1]!
  await screen.tap(name)
  await screen.tap('限制')
  // Looked up anew on each call, because folding the goods or changing the tab may replace the
  // element.
  const field = () => screen.root.querySelector<HTMLInputElement>('input[aria-label=每人限购]')!
  const input = field()
  const type = (text: string, ...events: string[]) => {
    input.value = text
    for (const event of events) input.dispatchEvent(new Event(event))
  }
  type('1', 'input', 'change')
  // There is no `change` here: the 2 is still being typed while the 1 is saved, and the refreshed
  // goods must not write over it.
  type('2', 'input')
  await screen.settle()
  expect(input.value).toBe('2')
  type('2.5', 'input', 'change')
  await screen.settle()
  const saved = screen.sentTo('experienceshopset/ProductBatchSetting')
  // The 2 never left the field, so it isn't sent; 2.5 follows the 1 directly.
  expect(saved.map(({ list }) => list[0].shuzhi)).toEqual(['1', '2.5'])

  screen.reply('experienceshopset/ProductBatchSetting', { code: 500, msg: '限购太多', data: null })
  type('900', 'input', 'change')
  await screen.settle()
  expect([input.value, screen.text.includes('限购太多')]).toEqual(['900', true])
  // Changes the tab, folds the goods, unfolds it and comes back, after which the refused 900 must
  // still be there to be corrected.
  for (const way of ['费用', name, name, '限制']) await screen.tap(way)
  expect(field().value).toBe('900')
})

test('goods taken off the shelf leave the list of those on it; a search goes on in all classes', async () => {
  const screen = await openScreen('shangpinguanli2', { as: 'manager' })
  // Opens the filter and narrows the list to goods on the shelf; taking one off must then remove
  // it from view.
  await screen.tap('全部 36')
  await screen.tap('已上架 36')
  await screen.tap(screen.root.querySelector('.card .name')!)
  await screen.tap('下架')
  await screen.tap('确定')
  expect(screen.text).toContain('已下架 1')
  expect(screen.text).not.toContain('上海青 1斤')

  await screen.type('搜索商品', '五常')
  const search = screen.root.querySelector('input[type=search]')!
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await screen.settle()
  // The search covers the chosen class first, and this button extends it to the others.
  await screen.tap('在全部分类里找')
  expect(screen.text).toContain('东北五常稻花香大米')
})

test('labels that are asked for right after a price was typed say the new one', async () => {
  const screen = await openScreen('shangpinguanli2')
  const card = screen.root.querySelector('article.card')!
  await screen.tap(card.querySelector('[role=checkbox]')!)
  await screen.tap(card.querySelector('.name')!)
  // Not awaited, so that the tap on printing comes while the price is still on its way.
  const typing = screen.type('会员价', '1')
  const print = [...screen.root.querySelectorAll('button')].find(
    ({ textContent }) => textContent!.trim() === '打印标签',
  )!
  // The tap that leaves the field.
  await Promise.resolve()
  print.click()
  await typing
  const paths = screen.sent.map(({ path }) => path)
  const printed = paths.findIndex(path => path.endsWith('/labelPrinting_tydcpid'))
  expect(printed).toBeGreaterThan(paths.indexOf('/offline/product/vipPriceModify'))
  // Needed beside the comparison above: for a price that was never sent `indexOf` gives -1, and
  // any printing would count as later.
  expect(paths).toContain('/offline/product/vipPriceModify')
})

test('labels that end printing leave the goods ticked that an open sheet is about', async () => {
  const screen = await openScreen('shangpinguanli2')
  await connectPrinter({ name: '标签打印机', deviceId: '1' })
  for (const box of [...screen.root.querySelectorAll('article [role=checkbox]')].slice(0, 2))
    await screen.tap(box)
  await screen.tap('打印标签')
  await screen.tap('打印')
  await screen.tap('确定')
  // Opened while the labels may still be printing, so the ticks now belong to this sheet as well.
  await screen.tap('批量设置')
  expect(screen.text).toContain('已选 2 项')
  // Ten minutes let the printing end, which would otherwise clear the ticks. The sheet must keep
  // its two goods until it is closed.
  await screen.wait(600_000)
  expect(printer.run).toBeUndefined()
  expect(screen.text).toContain('已选 2 项')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  expect(screen.root.querySelectorAll('article [aria-checked=true]')).toHaveLength(0)
})

test.each([
  ['is lost', '<html>'],
  ['only says that it was sent twice', '{"code":500,"msg":"操作已生效，请勿重复操作！"}'],
])('a member price whose answer %s still brings its service fee', async (_, reply) => {
  // Spoils the first answer alone. The backend has already handled the request when `answer` gets
  // the response, so the price is stored although the screen can't tell.
  const lost = { left: 1 }
  const screen = await openScreen('shangpinguanli2', {
    answer: (response, path) =>
      path.endsWith('vipPriceModify') && lost.left-- > 0 ? new Response(reply) : response,
  })
  const one = await openSecond(screen)
  await screen.type('会员价', '50')
  // Nobody pays that much without being a member.
  expect(screen.text).toContain('会员价 50.00元 高于原价')
  expect(screen.sentTo('offline/product/vipPriceModify')).toEqual([])
  await screen.tap('确定')
  // The fee belongs to the new price, so it has to be settled even though the answer about the
  // price was unusable.
  expect(one).toMatchObject({ member: 50, fwf: 1 })
  expect(screen.text).toContain('返佣随之改为 1.00')
})

test.each([
  ['返佣', 'fwf', 3, 'offline/ProductBatchSetting'],
  ['原价', 'original', 7, 'offline/product/noVipPriceModify'],
] as const)(
  'the former %s is saved again though the answer to a new one was lost with the connection',
  async (label, name, next, path) => {
    let isOffline = false
    const screen = await openScreen('shangpinguanli2', {
      answer(response, asked) {
        // `||=` keeps the connection down once the first request for this path has gone out, so
        // the readings that follow fail as well.
        isOffline ||= asked === `/${path}` && screen.sentTo(path).length === 1
        return isOffline ? new Response('', { status: 502 }) : response
      },
    })
    const one = await openSecond(screen)
    const before = one[name]
    await screen.type(label, String(next))
    // The value was stored before its answer got lost: backend and screen now disagree.
    expect(one[name]).toBe(next)
    const field = screen.root.querySelector<HTMLInputElement>(`input[aria-label=${label}]`)!
    field.value = String(before)
    for (const event of ['input', 'change', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
    isOffline = false
    // With the connection back, leaving the field once more tries the save again. It now finds the
    // stored new value, which the screen never saw confirmed, and has to ask.
    field.dispatchEvent(new Event('blur'))
    await screen.settle()
    expect(screen.text).toContain(`刚被改为 ${next}`)
    await screen.tap('确定')
    expect(one[name]).toBe(before)
  },
)

test.each([
  ['费用', '会员价', 'member'],
  ['费用', '原价', 'original'],
  ['费用', '返佣', 'fwf'],
  ['限制', '备货上限', 'bhsx'],
] as const)(
  'under %s a %s that a colleague has just set is replaced only after a question',
  async (tab, label, field) => {
    const screen = await openScreen('shangpinguanli2')
    const one = await openSecond(screen)
    await screen.tap(tab)
    // The last entry wins, so the tested field gets 77 even if it is one of the two prices. The 66
    // and 88 keep a typed 66 from lying above a price, which would raise a different question.
    Object.assign(one, { member: 66, original: 88, [field]: 77 })
    await screen.type(label, '66')
    expect(screen.text).toContain('刚被改为 77')
    await screen.tap('取消')
    expect(one[field]).toBe(77)
    // The 77 has been seen by now, so the same figure typed again is saved without another
    // question.
    await screen.type(label, '66')
    expect(one[field]).toBe(66)
  },
)

test.each([
  ['会员价', '0.42', '注意：会员价 4.20元 → 0.42元', 'member'],
  ['原价', '45', '注意：原价 4.50元 → 45.00元', 'original'],
  ['返佣', '50', '注意：返佣 50.00元 高于会员价 4.20元', 'fwf'],
  ['包邮费', '50', '注意：包邮费 50.00元 高于会员价 4.20元', 'baoyoufei'],
  ['原价返佣', '50', '注意：原价返佣 50.00元 高于原价 4.50元', 'regularFee'],
] as const)('%s %s is saved only by who has read: %s', async (label, typed, line, field) => {
  const screen = await openScreen('shangpinguanli2')
  const one = await openSecond(screen)
  // Merges both records, because some of the fields are kept with the goods and others with its
  // terms.
  const record = () => ({ ...goodsTermsOf(screen.backend).of(one), ...one })[field]
  const before = record()
  await screen.type(label, typed)
  // The prices are questioned because they move by a factor of ten, 4.20 to 0.42 and 4.50 to
  // 45.00; the other three because they exceed the price they are part of.
  expect(screen.text).toMatch(new RegExp(`精品西兰花 1斤\\s${line}\\s仍要保存吗？`))
  await screen.tap('取消')
  expect(record()).toBe(before)
  await screen.type(label, typed)
  await screen.tap('确定')
  expect(record()).toBe(Number(typed))
})

test("a slipped subsidy is told beside a colleague's, before its last day is asked for", async () => {
  const screen = await openScreen('shangpinguanli2')
  const one = await openSecond(screen)
  one.dianButie = 0.6
  await screen.type('店补贴', '50')
  // Both doubts stand in one question, so a single 取消 ends the matter before a last day is chosen.
  expect(screen.text).toMatch(
    /注意：店补贴 50.00元 高于会员价 4.20元\s\S+ 1斤刚被改为 0.6，仍改为 50 吗/,
  )
  await screen.tap('取消')
  expect(screen.text).not.toContain('补贴结束时间')
  expect(one.dianButie).toBe(0.6)
})

test.each([
  ['返佣金额(元)', '3', ['上海青', '高山娃娃菜']],
  ['返佣比例(%)', '70', ['上海青', '精品西兰花', '高山娃娃菜']],
])(
  '%s %s for three goods is saved only by who has read of which it is above the price',
  async (label, typed, names) => {
    const screen = await openScreen('shangpinguanli2')
    for (const box of [...screen.root.querySelectorAll('article [role=checkbox]')].slice(0, 3))
      await screen.tap(box)
    // The menu lists the setting without its unit, so the part before the bracket is tapped.
    for (const step of ['批量设置', '设置内容', label.split('(')[0]!]) await screen.tap(step)
    await screen.type(label, typed)
    await screen.tap('保存')
    for (const answer of ['取消', '确定']) {
      const told = [...screen.text.matchAll(/(\S+) 1斤\s注意：返佣 \S+ 高于会员价/g)]
      // A fee of 3 is too much for two of the three goods, and the question must name just those;
      // at 70 % it is too much for each.
      expect(told.map(([, name]) => name)).toEqual(names)
      expect(screen.sentTo('experienceshopset/ProductBatchSetting')).toEqual([])
      await screen.tap(answer)
      // After 取消 the sheet is still open with what was typed, and saving again has to ask the same
      // question.
      if (answer === '取消') await screen.tap('保存')
    }
    // After 确定 the request covers the three ticked goods, including one that gave no cause for
    // doubt.
    expect(screen.sentTo('experienceshopset/ProductBatchSetting')[0].list).toHaveLength(3)
  },
)

test.each(['会员价补贴', '原价补贴'])(
  'a %s above the price of a store is told before anything follows',
  async label => {
    const screen = await openScreen('/pages/gedianbutie2/gedianbutie2', {
      query: { cphtid: 100010 },
    })
    const [, second] = storeGoodsOf(screen.backend).everywhere(100010)
    // At 60 the second store can bear a subsidy of 50, so the question has to name the first store
    // alone.
    Object.assign(second!, { member: 60, original: 60 })
    for (const step of ['全选', '批量设置', '设置内容', label]) await screen.tap(step)
    await screen.type(`${label}(元)`, '50')
    await screen.tap('保存', 2)
    expect(screen.text).toMatch(
      /河畔自助店\s注意：(店|原价)补贴 50.00元 高于\S+ 2\S+元\s仍要保存吗？/,
    )
    await screen.tap('取消')
    expect(screen.text).not.toContain('结束时间')
    expect(
      storeGoodsOf(screen.backend)
        .everywhere(100010)
        .map(({ dianButie }) => dianButie),
    ).toEqual([0, 0])
  },
)

test('a fee for goods that are ordered ahead is told if it is above their price', async () => {
  const screen = await openScreen('/pages/gedianbutie2/gedianbutie2', { query: { cphtid: 100010 } })
  const path = 'offline/product/reserve/updateServiceFee'
  await screen.type('预订服务费', '50')
  await screen.tap('保存', 1)
  expect(screen.text).toMatch(/注意：预订服务费 50.00元 高于会员价 2.40元\s仍要保存吗/)
  // The doubt is raised before anything is sent, and 确定 then sends the 50 as it was typed.
  expect(screen.sentTo(path)).toEqual([])
  await screen.tap('确定')
  expect(screen.sentTo(path)).toMatchObject([{ fee: '50' }])
})

test("a colleague's subsidy that waits for finance is replaced only after a question", async () => {
  const screen = await openScreen('shangpinguanli2')
  const one = await openSecond(screen)
  const terms = goodsTermsOf(screen.backend).of(one)
  // The request is made after the goods was read, so the screen doesn't know of the 7 yet. It
  // waits in the terms, not in the subsidy in force.
  terms.waiting = { subsidy: 7, state: 101, by: '何岚', time: '2026-12-22 09:00:00' }
  await screen.type('店补贴', '3')
  expect(screen.text).toContain('刚被改为 7，仍改为 3 吗')
  await screen.tap('取消')
  expect(terms.waiting.subsidy).toBe(7)
  // Now it is seen.
  await screen.type('店补贴', '3')
  await screen.tap('24')
  // The new figure takes the place of the waiting one and still needs to be passed itself.
  expect(terms.waiting.subsidy).toBe(3)
})

test("a colleague's price that another save of the goods brings while somebody types is asked about, too", async () => {
  const screen = await openScreen('shangpinguanli2')
  const one = await openSecond(screen)
  one.member = 5
  const input = screen.root.querySelector<HTMLInputElement>('input[aria-label=会员价]')!
  input.value = '4.8'
  input.dispatchEvent(new Event('input'))
  // Saving this price reads the goods again, which brings the colleague's 5 to the screen while
  // 4.8 stands in the other field.
  await screen.type('原价', '6')
  // The 4.8 is saved only now. It was begun before the 5 was shown, so that 5 must not count as
  // seen.
  input.dispatchEvent(new Event('change'))
  await screen.settle()
  expect(screen.text).toContain('刚被改为 5')
  await screen.tap('取消')
  expect(one).toMatchObject({ member: 5, original: 6 })
})

test('an emptied limit of one goods is taken off; the others stay as a colleague has set them', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli')
  await screen.tap(screen.root.querySelectorAll('.card h3 .name')[1]!)
  // The request for the limits tells which goods the sheet is about, so its record can be found by
  // id.
  const [{ tydProductId }] = screen.sentTo('experienceshopset/xiangqing')
  const one = storeGoodsOf(screen.backend).find(tydProductId)!
  // Set after the sheet has read its limits: a save that sent back what was read would undo it.
  one.bhsx = 80
  await screen.type('每人限购', '')
  await screen.tap('保存')
  expect(one).toMatchObject({ mrxg: 0, bhsx: 80, bhxx: 5 })
})

test('an emptied figure among the terms of a goods brings back the stored one', async () => {
  const screen = await openScreen('shangpinguanli2')
  await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
  await screen.tap('费用')
  const field = screen.root.querySelector<HTMLInputElement>('input[aria-label=包邮费]')!
  const before = field.value
  await screen.type('包邮费', '')
  // Unlike an emptied limit in `tiyandianhuojiaguanli`, an emptied figure here means no change, so
  // nothing is sent either.
  expect(field.value).toBe(before)
  expect(screen.sentTo('offline/ProductBatchSetting')).toEqual([])
})

test('what a manager settles on a goods, and its supplier asks, reads the same in the lists beside it', async () => {
  const screen = await openScreen('shangpinguanli2', { as: 'manager' })
  const { backend } = screen
  async function openGoods({ root, type, settle, tap }: OpenedScreen) {
    await type('搜索商品', '菜心')
    const search = root.querySelector('input[type=search]')!
    search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
    await settle()
    await tap(root.querySelector('.card .name')!)
  }
  await openGoods(screen)
  await screen.type('店补贴', '0.2')
  await screen.tap('24')
  // Finance turns the subsidy down, and the goods must go on telling what had been asked for.
  await screen.tap('不通过')
  expect(screen.text).toContain('未通过：店补贴 0.00 → 0.20')
  await screen.tap('称重')
  await screen.tap(screen.root.querySelector('[aria-label=称重商品]')!)
  await screen.tap('各店设置')
  expect(screen.text).toContain('河畔自助店 ￥4.60 原价 4.97 · 返佣 0.05 已上架')

  // The supplier works on the same backend, so what is changed there shows up in the manager's
  // lists and the other way round.
  const supplier = await openScreen('jiagetiaozhengxin', { as: 'supplier', backend })
  await supplier.tap('更多', 3)
  await supplier.tap('修改原价')
  await supplier.type('原价/5斤', '26')
  await supplier.tap([...supplier.root.querySelectorAll('.sheet .van-button')].at(-1)!)
  await supplier.tap('更多', 3)
  await supplier.tap('各店价格')
  // 26 for 5斤 makes 5.20 for one. Two matches are expected because both stores are listed.
  expect(supplier.text.match(/会员价 4.60\/斤 .*? 门店原价 5.20\/斤/g)).toHaveLength(2)

  const records = await openScreen('shangpinguanli2', { as: 'manager', backend })
  await openGoods(records)
  await records.tap('记录')
  // The record speaks of the whole 5斤 again: 26.00 beside a member price of 5×4.60＝23.
  expect(records.text).toContain('2026-12-22 10:00 26.00 23 18.20')
})

test('a regular subsidy that is saved past the request for another one leaves nothing to be passed', async () => {
  const screen = await openScreen('shangpinguanli2jiu')
  await screen.tap('全部 36')
  await screen.tap('补贴待审核')
  const card = screen.root.querySelectorAll('.card')[1]!
  expect(card.textContent).toContain('原价补贴 0.00 → 0.40')
  await screen.tap(card.querySelector('.name')!)
  await screen.type('原价补贴', '0.5')
  // The card had two requests waiting. Saving 0.5 settles the one for 原价补贴, while that for 店补贴 has
  // to remain.
  expect(card.textContent).toMatch(/待审核：店补贴 0.00 → 0.30\s+·/)
})

test('a limit that was never set is no 0 after another one was', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli', {
    data: { 'experienceshopset/xiangqing': { mrxg: 3, bhsx: null, bhxx: 2 } },
  })
  await screen.tap(screen.root.querySelectorAll('.card h3 .name')[1]!)
  await screen.type('每人限购', '5')
  await screen.type('备货下限', '')
  await screen.tap('保存')
  // The emptied lower limit goes out as 0, because somebody took it off. The upper one was never
  // set and has to stay `null`, since 0 would end restocking.
  expect(screen.sentTo('experienceshopset/batchSetting')).toMatchObject([
    { mrxg: '5', bhsx: null, bhxx: '0' },
  ])
})

test.each([
  ['shangpinguanli2', '.card .name', '限制', '0', []],
  ['tiyandianhuojiaguanli', '.card h3 .name', '', '', ['保存']],
])(
  'in %s an upper limit of none ends restocking only after a question',
  async (panel, names, tab, none, save) => {
    const screen = await openScreen(panel)
    await screen.tap(screen.root.querySelectorAll(names)[1]!)
    if (tab) await screen.tap(tab)
    // Counts the store's goods without an upper limit: none after 取消, one after 确定.
    const ended = () =>
      storeGoodsOf(screen.backend)
        .at(6001)
        .filter(({ bhsx }) => !bhsx)
    for (const [answer, count] of [
      ['取消', 0],
      ['确定', 1],
    ] as const) {
      await screen.type('备货上限', none)
      // One of the panels saves when the field is left and has no button to tap; `save` holds the
      // extra step of the other.
      for (const tap of [...save, answer]) await screen.tap(tap)
      expect(ended()).toHaveLength(count)
    }
  },
)

test.each([
  ['waits for', 101, 0.8],
  ['was refused by', 102, 0.2],
])(
  'a new fee for customers without a membership leaves alone the subsidy that %s finance',
  async (_, dianButieIsShenhe, noVipStoreSubsidy) => {
    // 0.2 is the subsidy in force and 0.8 the one asked for. A new fee sends a subsidy along: the
    // 0.8 while it waits, as sending 0.2 would withdraw it, and the 0.2 once the other is refused.
    const waits = { dianButieIsShenhe, noVipStoreSubsidy: 0.2, noVipGhDianButiejia: 0.8 }
    const screen = await openScreen('shangpinguanli2', {
      async answer(response, path) {
        if (!path.endsWith('SousuoList_new')) return response
        const { data, ...reply } = await response.json()
        return Response.json({ ...reply, data: data.map((row: object) => ({ ...row, ...waits })) })
      },
    })
    await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
    await screen.type('原价返佣', '3')
    expect(screen.sentTo('offline/product/setSingleNoVipServiceFee')).toMatchObject([
      { noVipServiceFee: 3, noVipStoreSubsidy },
    ])
  },
)

test('a figure that is saved is told so, though its goods was read just before', async () => {
  // Adding 1 to minus infinity changes nothing, so readings aren't counted until `asked` is set to
  // 0 below.
  let asked = Number.NEGATIVE_INFINITY
  const screen = await openScreen('shangpinguanli2', {
    answer: (response, path) =>
      path.endsWith('SousuoList_new') && ++asked === 2
        ? Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
        : response,
  })
  await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
  await screen.tap('限制')
  asked = 0
  await screen.type('每人限购', '3')
  // The second reading was refused as a repetition and there was no third before the text is
  // checked; the message of that refusal must stay hidden.
  expect(asked).toBe(2)
  expect(screen.text).not.toContain('操作已生效')
  expect(screen.sentTo('experienceshopset/ProductBatchSetting')).toHaveLength(1)
})

test('a subsidy that was replaced by another request since it was seen is not passed unseen', async () => {
  const screen = await openScreen('shangpinguanli2')
  const name = screen.root.querySelectorAll('.card .name')[1]!
  const one = storeGoodsOf(screen.backend)
    .at(6001)
    .find(goods => name.textContent!.endsWith(goods.name))!
  const terms = goodsTermsOf(screen.backend).of(one)
  const asks = (subsidy: number) => {
    terms.waiting = { subsidy, state: 101, by: '何岚', time: '2026-12-22 09:00:00' }
  }
  // This is the request that the search below brings to the screen; the 7 replaces it afterwards
  // without being shown.
  asks(0.3)
  await screen.type('搜索商品', one.name)
  const search = screen.root.querySelector('input[type=search]')!
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await screen.settle()
  asks(7)
  // The first tap finds another figure than the one on screen, so it shows the 7.00 instead of
  // passing it. The second tap passes what has then been read.
  await screen.tap('通过')
  expect(screen.sentTo('offline/butieShenhe')).toEqual([])
  expect(screen.text).toContain('店补贴 0.00 → 7.00')
  await screen.tap('通过')
  expect(one.dianButie).toBe(7)
})

test.each([
  ['shangpinguanli2', {}, 0],
  // 各店设置 leads there. Above the sheet two more figures are saved.
  ['/pages/gedianbutie2/gedianbutie2', { cphtid: 100010 }, 2],
])('whoever may not change terms is told so: %s', async (name, query, place) => {
  // With 100 as the answer about the right, the changes below are refused.
  const screen = await openScreen(name, { query, data: { 'experienceshopset/caiwurenyuan': 100 } })
  await screen.tap(screen.root.querySelectorAll('article .name')[1]!)
  const before = screen.sent.length
  const acts = [() => screen.type('返佣', '3'), () => screen.tap('删除')]
  if (name === 'shangpinguanli2') acts.push(() => screen.tap('锁定'))
  for (const act of acts) {
    await act()
    expect(screen.text).toContain('暂无修改权限请联系相关人员')
    await screen.tap('确定')
  }
  // The right is checked before a request is built, so neither typing nor tapping leaves a trace
  // among those sent.
  expect(screen.sent.slice(before)).toEqual([])
  // Nor of many at once.
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  for (const step of ['批量设置', '设置内容', '每人限购']) await screen.tap(step)
  await screen.type('每人限购', '2')
  await screen.tap('保存', place)
  expect(screen.text).toContain('暂无修改权限请联系相关人员')
  expect(screen.sentTo('experienceshopset/ProductBatchSetting')).toEqual([])
})

test('a figure that is typed before the right to change it is known waits for that', async () => {
  const [name, query] = ['/pages/gedianbutie2/gedianbutie2', { cphtid: '100010' }]
  const data = { 'experienceshopset/caiwurenyuan': 100 }
  const screen = await openScreen(name, { query, data })
  const arrive = holdBack('experienceshopset/caiwurenyuan')
  // The page was first opened to have a screen at all. Opening it again asks for the right once
  // more, and this time the answer is held back until `arrive`.
  await relaunch(name, query)
  await screen.settle()
  await screen.tap(screen.root.querySelector('article .name')!)
  const before = screen.sent.length
  await screen.type('返佣', '3')
  arrive()
  await screen.settle()
  expect(screen.text).toContain('暂无修改权限请联系相关人员')
  expect(screen.sent.slice(before)).toEqual([])
})

test('the goods whose button is tapped leaves the shelf and the store, and no other', async () => {
  const screen = await openScreen('shangpinguanli2')
  const stores = storeGoodsOf(screen.backend)
  const names = [...screen.root.querySelectorAll('.card .name')]
  const [first, second, third] = names.map(
    name => stores.at(6001).find(goods => name.textContent!.endsWith(goods.name))!,
  )
  // A copy, because the record itself would change along with any slip and then still equal
  // itself.
  const before = { ...first }
  // Unfolds three goods, so that there are several buttons of one name and the index 1 has to mean
  // the second goods.
  for (const name of names.slice(0, 3)) await screen.tap(name)
  await screen.tap('下架', 1)
  await screen.tap('确定')
  expect([first, second, third].map(one => one!.sjzt)).toEqual([ON_SHELF, OFF_SHELF, ON_SHELF])
  await screen.tap('删除', 1)
  expect(screen.text).toContain(`门店剩余 ${second!.stock}`)
  await screen.tap('确定')
  expect(stores.all).not.toContain(second)
  expect(stores.all).toContain(third)
  expect(stores.at(6001)).toContainEqual(before)
})

test('whoever looks through all classes goes on there once a goods is removed', async () => {
  const screen = await openScreen('shangpinguanli2')
  await screen.type('搜索商品', '五常')
  const search = screen.root.querySelector('input[type=search]')!
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await screen.settle()
  await screen.tap('在全部分类里找')
  await screen.tap(screen.root.querySelector('.card .name')!)
  await screen.tap('删除')
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopset/SousuoList_new').at(-1)).toMatchObject({ dlid: '' })
})

test.each([
  ['shangpinguanli2', 'experienceshopset/SousuoList_new', 'xqId'],
  ['dianfeiyongshezhi', 'experienceshopset/selectptf', 'experienceStoreId'],
  ['tiyandianhuojiaguanli', 'experienceshopset/sousuo', 'xqId'],
  ['tiyandianfuwufeishezhi', 'experienceStore/queryServiceFee', 'experienceStoreId'],
])('%s shows the goods of a store that was chosen on another page', async (panel, path, store) => {
  const screen = await openScreen(panel)
  openPage('/pages/tiaojiajilu2/tiaojiajilu2', { cphtid: 1 })
  await screen.settle()
  // The store changes while the panel lies beneath another page. On the way back its next reading
  // has to name 6002 and not the store it was opened with.
  await offlineStoreSelected({ offlineStoreId: 6002, offlineStoreName: '' })
  await screen.wait(61_000)
  goBack()
  await screen.settle()
  expect(screen.sentTo(path).at(-1)[store]).toBe(6002)
})

test('finance finds what waits for it in whichever class, and it is done there', async () => {
  const screen = await openScreen('shangpinguanli2jiu')
  const one = storeGoodsOf(screen.backend)
    .at(6001)
    .find(({ name }) => name.includes('五常'))!
  const terms = goodsTermsOf(screen.backend).of(one)
  // Put on goods that the class shown at first need not contain, so the filter has to look beyond
  // it.
  terms.waiting = { subsidy: 7, state: 101, by: '何岚', time: '2026-12-22 09:00:00' }
  await screen.tap('全部 36')
  await screen.tap('补贴待审核')
  const cards = [...screen.root.querySelectorAll('.card')]
  for (const card of cards) expect(card.textContent).toContain('待审核')
  const place = cards.findIndex(card => card.textContent!.includes('五常'))
  await screen.tap('通过', place)
  expect(one.dianButie).toBe(7)
  // The same card is looked at again: once passed it stays in its place and merely loses its mark.
  expect(cards[place]!.textContent).not.toContain('待审核')
})

test.each([
  ['diankaihuiyuan', [], 'offline/param/batchSetStoreVip', '开通河畔自助店的会员？'],
  ['tiyandiancanshushezhi', ['收银方式'], 'offline/param/updateCashierType', '开启“收银台”？'],
  [
    'shangpinguanli2',
    ['上海青', '结算'],
    'experienceshopset/ProductBatchSetting',
    '上海青 1斤改为不由自助店结算？',
  ],
])(
  'what got no answer in %s is not switched back by the next tap',
  async (panel, steps, path, question) => {
    // `delete` gives `true` just once for a path, so the first answer is lost and later ones get
    // through.
    const lost = new Set([`/${path}`])
    const screen = await openScreen(panel, {
      answer: (response, asked) =>
        lost.delete(asked) ? new Response('', { status: 502 }) : response,
    })
    for (const step of steps) await screen.tap(step)
    // The first tap may have taken effect although its answer failed. The second must therefore
    // ask about the same change again instead of sending the opposite, and one request is all
    // there is.
    for (const _ of [1, 2]) await screen.tap(screen.root.querySelector('.van-switch')!)
    expect(screen.text).toContain(question)
    expect(screen.sentTo(path)).toHaveLength(1)
  },
)

test('whoever leaves the page before a subsidy has its last day reads that it is not saved', async () => {
  const screen = await openScreen('shangpinguanli2')
  await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
  // Not awaited: the typing ends only when the choice of a last day does, and leaving the page has
  // to end that choice.
  const typing = screen.type('店补贴', '0.5')
  await relaunch('/pages/webViewFives/driverule')
  await typing
  expect(screen.text).toContain('精品西兰花 1斤的店补贴没有保存')
})

test('a store without goods has no class, and its filters say so', async () => {
  const screen = await openScreen('shangpinguanli2')
  // Emptied before the store is chosen, so its goods and classes are read for the first time when
  // there are none.
  storeGoodsOf(screen.backend).remove(({ storeId }) => storeId === 6002)
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  expect(screen.text).toMatch(/全部大类 全部小类 这家店还没有商品/)
})

test('a term that was saved isn’t sent again because its goods fail to be read afterwards', async () => {
  const path = 'experienceshopset/ProductBatchSetting'
  let saved = false
  const screen = await openScreen('shangpinguanli2', {
    as: 'manager',
    answer(response, called) {
      if (saved) return Response.json({ code: 500, msg: '系统繁忙' })
      // Set while the save is being answered, so the save itself succeeds and each answer after it
      // fails.
      saved = called === `/${path}`
      return response
    },
  })
  await openSecond(screen)
  await screen.tap('限制')
  await screen.type('每人限购', '3')
  expect(feedback.toast).toMatch(/^操作成功.*\n页面没有更新：系统繁忙$/)
  // Leaving the field again would send the figure a second time if the failed reading had left it
  // marked as unsaved.
  screen.root.querySelector('input[aria-label=每人限购]')!.dispatchEvent(new Event('blur'))
  await screen.settle()
  expect(screen.sentTo(path)).toHaveLength(1)
})
