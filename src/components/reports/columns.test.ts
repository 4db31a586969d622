/*
 * Checks how columns turn rows into texts, sums, an order and spreadsheet cells. A shared set of
 * columns covers the kinds: one that only numbers the rows, one of texts, one read by its key and
 * one worked out from two fields. Expected figures are written as they are shown, with grouping
 * commas and a true minus sign instead of a hyphen.
 */
import { expect, test } from 'vitest'
import {
  byText,
  type Column,
  figureLengths,
  quantity,
  rowTexts,
  sheetColumn,
  sorted,
  sumTexts,
} from './columns'

interface Sale {
  name?: string
  price?: number | string | null
  fee?: number
}

const price: Column<Sale> = { title: '金额', value: 'price', width: 90, decimals: 2, sum: true }
const columns: Column<Sale>[] = [
  { title: '序号', width: 50 },
  { title: '名称', value: 'name', width: 90, sum: () => '全部' },
  price,
  { title: '含费', value: ({ price, fee }) => Number(price) + fee!, width: 90, decimals: 0 },
]

test('5,000 sales add up to the cent, as they are shown', () => {
  // The prices are 0.03, 0.10, 0.17 and so on. Their cents are added up below as whole numbers,
  // which stay exact and so can serve as the measure.
  const sales = Array.from({ length: 5000 }, (_, index) => ({ price: (index * 7 + 3) / 100 }))
  const cents = sales.reduce((all, _, index) => all + index * 7 + 3, 0)
  // The column stands twice because the first place of a sum row always reads 合计. Without commas
  // and point, 874,975.00 becomes 87497500, the sum in cents.
  expect(sumTexts([price, price], sales)[1]?.replace(/\D/g, '')).toBe(String(cents))
  // Three shown as 0.01 are 0.03, not 0.02.
  expect(sumTexts([price, price], Array(3).fill({ price: 0.0051 }))).toEqual(['合计', '0.03'])
})

test('figures are grouped, rounded and signed; a missing one is 0', () => {
  const text = (sale: Sale) => rowTexts(columns, sale, 7)
  expect(text({ name: '上海青', price: -1234567.005, fee: 0 })).toEqual([
    '7',
    '上海青',
    '−1,234,567.01',
    '−1,234,567',
  ])
  const weight = { title: '数量', value: 'price', width: 60, ...quantity } as const
  // Up to three decimals, and none that the figure doesn't have: 12 stays 12, and a figure that
  // comes as text is treated alike.
  const sold = [1234.5, '1.355', 12, 0].map(price => rowTexts<Sale>([weight], { price }, 1)[0])
  expect(sold).toEqual(['1,234.5', '1.355', '12', '0'])
  // Without a price the last column works out NaN, which has to read 0 as well.
  expect(text({ fee: 1 })).toEqual(['7', '', '0.00', '0'])
  expect(sumTexts(columns, [{ price: 1, fee: 1 }])).toEqual(['合计', '全部', '1.00', ''])
})

test('a column has room for its longest figure, whichever sign that has', () => {
  const sales = [{ price: 12 }, { price: '-1234.5' }, {}, { price: 999 }]
  // The price column needs nine characters for −1,234.50, more than the six of 999.00. Columns
  // without decimals get 0, and the last one, whose figures are all missing, has room for a single
  // 0.
  expect(figureLengths(columns, sales)).toEqual([0, 0, '−1,234.50'.length, 1])
})

test('sorts negative and missing figures, and texts that hold figures', () => {
  const prices = ['9.5', -3, undefined, 10, null, '-20']
  const order = (down: boolean) =>
    sorted<Sale>(
      prices.map(price => ({ price })),
      price,
      down,
    ).map(sale => sale.price)
  // Missing figures count as 0 and so stand between 9.5 and -3. They tie, and the sort is stable,
  // so undefined comes before null in both directions.
  expect(order(true)).toEqual([10, '9.5', undefined, null, -3, '-20'])
  expect(order(false)).toEqual(['-20', -3, undefined, null, '9.5', 10])
  const names = byText<Sale>('name')([{ name: '香菇' }, {}, { name: '姜' }], true)
  expect(names.map(({ name }) => name)).toEqual(['香菇', '姜', undefined])
})

test('a spreadsheet can add up and sort the figures at the right; codes and phone numbers stay as they are', () => {
  const { cellOf } = sheetColumn<{ stock: unknown }>(
    { title: '库存', value: 'stock', width: 60, align: 'right' },
    1,
  )
  // A leading zero, as in 0731, or more than nine digits before the point keeps a value text. 3箱
  // becomes the figure 3 with its unit in the format, while 2箱3斤 has a digit after its first unit
  // and stays as it is.
  const written = [12, '-1.50', '0', '', null, '0731', '13800001234', '3箱', '2箱3斤'].map(
    stock => cellOf({ stock }, 1).value,
  )
  expect(written).toEqual([12, -1.5, 0, '', '', '0731', '13800001234', 3, '2箱3斤'])
})
