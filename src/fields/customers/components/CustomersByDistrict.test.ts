import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'

test('new customers stand under all districts first, and a search holds in each of them', async () => {
  const screen = await openScreen('xinkaikehuindex', { as: 'sales' })
  expect(screen.text).toMatch(/全部 \(5\)/)
  await screen.type('在此输入店铺名称', '饺子')
  await screen.tap('搜索')
  expect(screen.text).toContain('四方坪饺子馆')
  expect(screen.text).not.toContain('徐记小炒')
  await screen.tap('芙蓉区 (1)')
  expect(screen.text).not.toContain('徐记小炒')
})

test('without districts nobody is asked for; a name leads to the shop of that row', async () => {
  const screen = await openScreen('kehuliebiao', { as: 'sales' })
  await screen.tap('徐记小炒')
  expect(topPage.value?.query).toEqual({ htid: '4023' })

  const without = await openScreen('kehuliebiao', {
    as: 'sales',
    answer: () => Response.json({ code: 200, data: null }),
  })
  expect(without.sentTo('newcustomer/info')).toEqual([])
})
