/*
 * Pins down the order that prepareGoods gives to goods and their specs, and the exact wording that
 * priceText makes of a spec for each mode and style. The specs hold just the fields that a case
 * needs.
 */
import { expect, test } from 'vitest'
import { type GoodsItem, type GoodsSpec, prepareGoods, sizeText } from '../goods'
import { priceText } from './prices'

const spec = (fields: Partial<GoodsSpec>) => fields as GoodsSpec
const goods = (mcname: string, ...list: Partial<GoodsSpec>[]) => ({ mcname, list }) as GoodsItem

test('puts loose specs before cases, by size, and the largest saving first', () => {
  const rows = prepareGoods(
    [
      goods('没有规格'),
      goods(
        '白菜',
        { smsl: 1, smdw: '箱', yuanjia: 20, ydvip: 19.9 },
        { smsl: '20', smdw: '斤' },
        { smsl: '5', smdw: '斤' },
      ),
      goods(
        '萝卜',
        { smsl: 10, smdw: '斤', yuanjia: 9, ydvip: 8.5 },
        { smsl: 2, smdw: '斤', yuanjia: 9, ydvip: 1 },
      ),
      // Nobody knows what a 板 is.
      goods('草菇', { smsl: 1, smdw: '箱' }, { smsl: 2, smdw: '板' }),
    ],
    { bySaving: true },
  )
  // 萝卜 leads with 9 against 1 on its 2斤, then 白菜 with 20 against 19.9 on its case; rows without
  // prices keep their given order. Sizes count as numbers even when sent as text: as strings '20'
  // would come before '5'.
  expect(rows.map(({ mcname, list }) => [mcname, list.map(sizeText).join('/')])).toEqual([
    ['萝卜', '2斤/10斤'],
    ['白菜', '5斤/20斤/1箱'],
    ['没有规格', ''],
    ['草菇', '1箱/2板'],
  ])
})

const single = spec({
  smsl: 1,
  smdw: '斤',
  zxdw: '斤',
  ydvip: 3,
  ydvipmx: 3,
  yuanjia: 3.5,
  yuanjiamx: 3.5,
})
const ten = spec({
  smsl: 10,
  smdw: '斤',
  zxdw: '斤',
  ydvip: 28.8,
  ydvipmx: 2.88,
  yuanjia: 31,
  yuanjiamx: 3.1,
  supplierPrice: 26,
  supplierPriceDetail: 2.6,
})

// A size of 1 vanishes in a list but is written elsewhere, and a card takes the unit from smdw,
// hence 1包 although zxdw is 斤.
test.each([
  [single, '生鲜', 'list', ['会员价￥3.000/斤', '原\u2003价￥3.500/斤']],
  [ten, '生鲜', 'list', ['会员价￥28.800/10斤|￥2.880/斤', '原\u2003价￥31.000/10斤|￥3.100/斤']],
  [ten, '餐馆买菜', 'list', ['进货价￥26.000/10斤|￥2.600/斤']],
  [single, '生鲜', 'share', ['会员价:¥ 3.000/1斤', '原\u00a0\u00a0\u00a0\u00a0价:¥ 3.500/1斤']],
  [ten, '餐馆买菜', 'card', ['进货价:¥26.00/10斤|2.60/斤']],
  [
    { ...single, smdw: '包' },
    '生鲜',
    'card',
    ['会员价:¥3.00/1包', '原\u00a0\u00a0\u00a0\u00a0价:¥3.50/1包'],
  ],
] as const)('writes prices by spec and by unit (%#)', (item, mode, style, lines) => {
  expect(priceText(item, mode, style).map(({ label, text }) => label + text)).toEqual(lines)
})
