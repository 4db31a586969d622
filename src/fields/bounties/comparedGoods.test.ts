/*
 * Checks the price and campaign lines of one goods row at a time, built from shared defaults that
 * a case overrides.
 */
import { expect, test } from 'vitest'
import { type ComparedGoods, campaignLine, priceLine } from './comparedGoods'

const unit = { zxdw: '斤', hdname: '直降价格', zxdjmx: 3, zxbyfmx: 0.2, zddjmx: 3, zdbyfmx: 0.2 }
const one = { smsl: 5, smdw: '箱', smzj: 16, cxj: 14, byf: 1, cxjmx: 2.8, byfmx: 0.2 }
const goods = (list: object[], more = {}) =>
  ({ ...unit, ...more, list }) as unknown as ComparedGoods

// 3 + 0.2 makes 3.200, and 4 + 0.2 the upper 4.200. In the last row cxj equals cxjmx, so 2.8 + 1
// stands alone without a price per 斤.
test.each([
  ['', '', goods([])],
  ['￥3.200/斤', '', goods([one, one], { zxcxjmx: 2.8 })],
  ['￥3.200~4.200/斤', '', goods([one, one], { zddjmx: 4 })],
  // Listed by class, the goods and its specs name their prices themselves.
  [
    '￥2.200~3.300/斤',
    '',
    goods([one, { ...one, zxdj: 3, byfmx: 0.3 }], { zxdjmx: null, zxdj: 2, byfmx: 0.2 }),
  ],
  ['￥16.000/5箱|3.200/斤', '', goods([one], { zxcxjmx: 0 })],
  ['￥16.000/5箱|3.200/斤', '直降价格:15.000/5箱|3.000/斤', goods([one], { zxcxjmx: 2.8 })],
  ['￥16.000/5箱|3.200/斤', '直降价格:3.800/5箱', goods([{ ...one, cxj: 2.8 }], { zxcxjmx: 2.8 })],
])('%s %s', (price, campaign, row) => {
  expect([priceLine(row), campaignLine(row)]).toEqual([price, campaign])
})
