/*
 * Drives report screens through their rendered table cells. The first test reads a figure in the
 * second row, taps it and looks for the same figure on the page that opens, in one of three ways.
 * The second reads the row of one goods, settles a sale at the till on the same backend, opens the
 * screen anew and compares both readings.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { divide, round, sum } from '@/common/amount'
import { tillRecords } from '../../../backend/records/till'

/**
 * Turns "1,234.50" into 1234.5 and a typographic "−3" into -3; missing or empty text gives 0.
 */
const figure = (text = '') => Number(text.replace(/,/g, '').replace('−', '-'))

/** The last one: how the page behind tells it, in its sums, by its rows or in one of its columns. */
test.each([
  ['dianxiaoshou', '销售额', 'sums'],
  ['daLeizhanbi', '商品金额', 'sums'],
  ['tiyandiandaleizhanbi', '商品金额', 'sums'],
  ['jinrishuju', '销售额', 'sums'],
  ['shanghutiaojiabiao', '已调价数', 'rows'],
  ['huiyuantongji', '会员数', 'rows'],
  ['InventoryChanges', '入库', 1],
  ['riqingkucun', '销售数量', 3],
] as const)(
  'in %s the second row’s %s is what the page behind it shows',
  async (panel, title, by) => {
    const screen = await openScreen(panel)
    // Queried afresh at each call and never on an inert page, so the same helper reads the list
    // before the tap and the opened page after it.
    const all = (selector: string) => [
      ...screen.root.querySelectorAll(`[data-page]:not([inert]) ${selector}`),
    ]
    // Text in the first cell gives NaN and an empty one 0, so rows without a number count neither
    // in the length nor in the sum.
    const rows = () =>
      all('tbody tr')
        .map(row => [...row.children].map(cell => cell.textContent!.trim()))
        .filter(([number]) => Number(number))
    if (!rows().length) await screen.tap('查询')
    const column = all('thead th').findIndex(({ textContent: text }) => text!.startsWith(title))
    const second = all('tbody tr').find(row => row.children[0]?.textContent === '2')!
    const cell = second.children[column]!
    await screen.tap(cell.querySelector('.link') ?? cell)
    // The cell was found before the tap, so this is still the figure of the list.
    const shown = figure(cell.textContent!)
    if (by === 'sums') expect(all('.sums td').map(one => figure(one.textContent!))).toContain(shown)
    else if (by === 'rows') expect(rows()).toHaveLength(shown)
    else expect(sum(rows().map(row => figure(row[by])))).toBe(shown)
  },
)

test('what a till sells at another price leaves a row that adds up', async () => {
  const rowOf = async (opening?: Parameters<typeof openScreen>[1]) => {
    const screen = await openScreen('tiyandianxiaoshou', opening)
    const row = [...screen.root.querySelectorAll('tbody tr')]
      .map(({ children }) => [...children].map(cell => cell.textContent.trim()))
      .find(cells => cells[3] === '100010')!
    const [sold, price, quantity, cost, costs] = row.slice(6, 11).map(figure)
    return { backend: screen.backend, sold, price, quantity, cost, costs }
  }
  const before = await rowOf()
  const { backend } = before
  const till = tillRecords(backend)
  const order = till.open(6001, { lines: [{ id: 1, n000069: 69001, sl: 1 }] })
  const received = till.due(order, false)
  till.settle(order, { way: '微信支付', balance: 0, received, cash: 0, change: 0 })
  // The same backend is handed on, otherwise the new screen would not know the order.
  const after = await rowOf({ backend })
  expect(after.quantity).toBe(before.quantity! + 1)
  expect(after.sold).toBe(sum([before.sold, received]))
  expect(after.costs).toBeLessThan(before.costs! + received)
  // The unit price is an average over all that was sold, so one sale at another price shifts it.
  expect(after.price).toBe(round(divide(after.sold, after.quantity)))
  expect(after.cost).toBe(round(divide(after.costs, after.quantity)))
})
