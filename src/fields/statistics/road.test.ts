import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { sum } from '@/common/amount'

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
    const all = (selector: string) => [
      ...screen.root.querySelectorAll(`[data-page]:not([inert]) ${selector}`),
    ]
    const rows = () =>
      all('tbody tr')
        .map(row => [...row.children].map(cell => cell.textContent!.trim()))
        .filter(([number]) => Number(number))
    if (!rows().length) await screen.tap('查询')
    const column = all('thead th').findIndex(({ textContent: text }) => text!.startsWith(title))
    const second = all('tbody tr').find(row => row.children[0]?.textContent === '2')!
    const cell = second.children[column]!
    await screen.tap(cell.querySelector('.link') ?? cell)
    const shown = figure(cell.textContent!)
    if (by === 'sums') expect(all('.sums td').map(one => figure(one.textContent!))).toContain(shown)
    else if (by === 'rows') expect(rows()).toHaveLength(shown)
    else expect(sum(rows().map(row => figure(row[by])))).toBe(shown)
  },
)
