import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { PROVINCIAL, stockOf } from '../../../backend/records/stock'

test('all goods have no day limit, and a typed one is neither of the two', async () => {
  const screen = await openScreen('LinQiChanPin', { as: 'supplier' })
  await screen.tap('全部商品')
  await screen.tap('小于30天')
  await screen.tap('筛选')
  await screen.type('过期产品小于', '')
  await screen.tap('确定')
  expect(screen.text).toContain('过期产品天数不能为空！')
  await screen.type('过期产品小于', '60')
  await screen.tap('确定')
  const days = screen.sentTo('goods/advent').map(({ tianshu }) => tianshu)
  expect(days).toEqual(['30', '99999', '30', '60'])
  expect(screen.text).toContain('小于60天')
  await screen.tap('全部商品')
  await screen.tap('筛选')
  await screen.type('产品名称', '菜 ')
  await screen.tap('确定')
  expect(screen.sentTo('goods/advent').at(-1)).toMatchObject({ tianshu: '99999', cpmc: '菜' })
})

test('goods are still read again after a filter was typed and left', async () => {
  const screen = await openScreen('LinQiChanPin', { as: 'supplier' })
  await screen.tap('筛选')
  await screen.type('产品名称', '菜')
  await screen.tap('取消')
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.sentTo('goods/advent').map(({ cpmc }) => cpmc)).toEqual(['', ''])
})

test('a batch keeps its date until another one is chosen', async () => {
  const page = '/pages/shanghu/HuiZong/linqispDetail'
  const screen = await openScreen(page, { as: 'supplier', query: { cpid: 100020 } })
  const batch = { cpid: 1, rukumxid: 5, cangku: '省仓', shengyukuc: 8, bzq: 30 }
  const undated = [{ ...batch, shengchanriqi: null, guoqishijian: null }]
  // Before the question, before it is saved, and after.
  for (const list of [undated, undated, undated]) screen.reply('goods/pici', { code: 200, list })
  await screen.tap('修改时间')
  await screen.tap('确定')
  await screen.tap('确定', 1)
  const [sent] = screen.sentTo('goods/xiugairiqi')
  expect(sent.riqi).toMatch(/^\d{4}-\d\d-\d\d$/)
  await screen.tap('修改时间')
  await screen.tap('确定')
  expect(screen.text).toContain('请选择生产日期')
  expect(screen.sentTo('goods/xiugairiqi')).toHaveLength(1)
})

test('a date that a colleague has entered meanwhile is not replaced unasked', async () => {
  const page = '/pages/shanghu/HuiZong/linqispDetail'
  const screen = await openScreen(page, { as: 'supplier', query: { cpid: 100020 } })
  await screen.tap('修改时间')
  const batch = stockOf(screen.backend)
    .in(PROVINCIAL)
    .find(({ cphtid }) => cphtid === 100020)!.batches[0]!
  const seen = batch.produced
  batch.produced = '2026-12-01'
  await screen.tap('确定')
  expect(screen.text).toContain(`小白菜生产日期刚被改为 2026-12-01，仍改为 ${seen} 吗？`)
  await screen.tap('关闭')
  expect(batch.produced).toBe('2026-12-01')
})
