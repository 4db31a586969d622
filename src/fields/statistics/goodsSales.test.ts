/*
 * Follows one goods list from its request through its columns to its sorting, with four rows of
 * two merchants whose quantities all differ.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

const line = (供应商: string, 数量: number, more = {}) => ({ 供应商, 数量, 单位: '斤', ...more })

test('goods come by quantity, or merchant by merchant; the rebate’s share is that of the sums', async () => {
  const screen = await openScreen('/pages/xiaoshoumingxis/xiaoshoumingxis', {
    query: { c24907: '叶菜类', 大类id: 11, 小类id: 110, xiaoquid: 6002, kssj: '2026-12-01' },
  })
  // The query names no end, yet the request carries one, with both days widened to full times.
  expect(screen.sentTo('sj10g508_tyd')).toEqual([
    expect.objectContaining({
      c51371: '11',
      c54611: '110',
      c57863: '2026-12-01 00:00:00',
      c54612: '2026-12-22 23:59:59',
      xiaoquid: '6002',
      shid: '',
    }),
  ])
  const rebate = { 金额: 60, 服务费: 2, 服务费占比: '1.5%', 包邮费: '', 包邮费占比: '' }
  screen.reply('sj10g508_tyd', [
    line('乙', 5, { ...rebate, 单位: '盒' }),
    line('甲', 12, { 金额: 40, 服务费: 1, 包邮费: 1, 服务费占比: '2.5%', 包邮费占比: '2.5%' }),
    line('乙', 8),
    line('甲', 3),
  ])
  await screen.tap('查询')
  const rows = () =>
    [...screen.root.querySelectorAll('tbody tr')]
      .map(row => [...row.children].map(cell => cell.textContent!.trim()))
      .filter(row => row.length)
  const order = () => rows().map(row => `${row[1]}${parseFloat(row[3]!)}`)
  expect(order()).toEqual(['甲12', '乙8', '乙5', '甲3'])
  // An empty share counts as nothing: 1.5% alone remains.
  expect(rows()[2]!.slice(-2)).toEqual(['2.00', '1.50%'])
  // Fees of 2 + 1 + 1 over amounts of 60 + 40; adding the rows' shares would give 6.5%.
  expect(screen.text).toContain('4.00%')
  expect(screen.text).toContain('数量/盒')

  await screen.tap('商户 ↕')
  // Merchants stand in the order in which they first appear, so the one with 12 leads.
  expect(order()).toEqual(['甲12', '甲3', '乙8', '乙5'])
  await screen.tap('商户 ↓')
  expect(order()).toEqual(['甲12', '乙8', '乙5', '甲3'])

  await screen.tap('金额 ↕')
  await screen.tap('数量/盒 ↕')
  await screen.tap('商户 ↕')
  // Grouping starts from the order on screen: by rising quantity 3 comes first, so its merchant
  // leads and keeps 3 before 12.
  expect(order()).toEqual(['甲3', '甲12', '乙5', '乙8'])
})
