/*
 * Types a price with its decimal point one place off on four supplier screens, and once a tenth of
 * a settlement price's unit, to see that saving asks first. Each row names the screen, the taps to
 * its form, label and text, the save button's place, the warning and the price held afterwards.
 * Cancelling must change nothing. For settlement and renovated prices another change then comes in
 * between, so a second question has to be confirmed before the typed price wins.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { priceTerms } from '../../../backend/records/priceTerms'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

const list = 'jiagetiaozhengxin'
const settings = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
const specs = '/pages/goodsshelves/salesspecifications'
const stores = '/pages/daodainjia/daodainjia'
/**
 * Goes into the query of the 到店加价 screen alone; there 0.2 typed for one 斤 is held as 2 for the
 * 10斤.
 */
const size = { cphtid: 100_021, name: '小白菜', mfname: '10斤', jishu: 10 }

/** All are about 10斤, the second spec of a goods. */
test.each([
  [list, '更多 修改结算价', '结算价/10斤 1.66', 1, '16.56元 → 1.66元', { settlement: 1.66 }],
  [list, '更多 修改原价', '原价/10斤 226', 1, '22.60元 → 226.00元', { original: 226 }],
  [list, '自助店库存·24 改造店结算价', '结算价 0.9', 1, '8.63元 → 0.90元', { renovated: 0.9 }],
  [settings, '￥16.56·改', '结算价/10斤 1.66', 2, '16.56元 → 1.66元', { settlement: 1.66 }],
  [settings, '￥22.60·改', '原价/10斤 226', 2, '22.60元 → 226.00元', { original: 226 }],
  [settings, '', '改造店结算价 0.9', 0, '8.63元 → 0.90元', { renovated: 0.9 }],
  [settings, '', '预定结算价 0.9', 1, '8.63元 → 0.90元', { booked: 1.8 }],
  [specs, '', '结算价 1.66', 0, '16.56元 → 1.66元', { settlement: 1.66 }],
  [specs, '', '原价 226', 0, '22.60元 → 226.00元', { original: 226 }],
  [stores, '结算单价（10斤）', '单价/斤 0.2', 0, '1.66元 → 0.20元', { settlement: 2 }],
  [stores, '非会员价（10斤）', '非会员价/10斤 226', 0, '22.60元 → 226.00元', { original: 226 }],
])(
  '%s, %s: a slipped point in %s is asked about, and what a colleague sets meanwhile stays',
  async (name, taps, typed, place, line, stored) => {
    const [label = '', text = ''] = typed.split(' ')
    const query = { mcid: 10_002, shid: 2001, ...(name === stores && size) }
    const screen = await openScreen(name, { as: 'supplier', query })
    const { backend } = screen
    const goods = backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
    const spec = goods.specs[1]!
    // Reads the backend anew at each call, so results from before and after a save can be
    // compared.
    const held = () => {
      const { settlement, scheduled } = priceTerms(backend).of(goods, spec)
      const renovated = supplierGoodsOf(backend).of(goods).gzdjiesuanjia
      const original = (spec.prices.original * spec.units) / 1000
      return { settlement, original, renovated, booked: scheduled.at(-1)?.jsjs }
    }
    const before = held()
    // A space parts the taps, so a dot stands for a space within one button's text; the filter
    // drops the empty tap that '' splits into.
    for (const tap of taps.split(' ').filter(Boolean))
      await screen.tap(tap.replace('·', ' '), tap === '更多' ? 2 : 0)
    const save = () => screen.tap(name === specs ? '保存（1）' : '保存', place)
    const fields = [...screen.root.querySelectorAll('label')].filter(
      one => one.textContent === label,
    )
    const second = fields[1]?.querySelector('input')
    if (second) {
      second.value = text
      // Setting a value from code fires no event, so the form would not notice it without these
      // two.
      for (const event of ['input', 'blur']) second.dispatchEvent(new Event(event))
      await screen.settle()
    } else await screen.type(label, text)
    await save()
    expect(screen.text).toMatch(new RegExp(`注意：.*价 ${line}`))
    await screen.tap('取消')
    expect(held()).toEqual(before)
    await save()
    const terms = priceTerms(backend).of(goods, spec)
    terms.subsidy = 0.07
    const meanwhile: Record<string, () => void> = {
      settlement: () => priceTerms(backend).settle(goods, spec, 15, '周老板'),
      renovated: () => Object.assign(supplierGoodsOf(backend).of(goods), { gzdjiesuanjia: 8 }),
    }
    // Original and booked prices have no entry here: for them the last 确定 answers the first
    // question.
    const change = meanwhile[Object.keys(stored)[0]!]
    if (change) {
      change()
      await screen.tap('确定')
      expect(held()).not.toMatchObject(stored)
      expect(screen.text).toMatch(/刚被改为 [\d.]+，仍改为/)
    }
    await screen.tap('确定')
    expect(held()).toMatchObject(stored)
    expect(terms.subsidy).toBe(0.07)
  },
)
