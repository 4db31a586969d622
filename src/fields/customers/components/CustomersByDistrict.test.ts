/*
 * Checks the customer lists by district: the counts on the tabs, a search that outlasts a change
 * of tab, and the way from a row to its shop. One case has no districts, and one follows a note
 * into the shop's profile.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage, topPage } from '@/common/navigation'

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
    // Answers each request with no data, so there is no district for which customers could be
    // asked.
    answer: () => Response.json({ code: 200, data: null }),
  })
  expect(without.sentTo('newcustomer/info')).toEqual([])
})

test('what staff note on a new customer stands in the profile of the shop', async () => {
  const screen = await openScreen('xinkaikehuindex', { as: 'sales' })
  // The third row is the shop whose profile is opened next.
  await screen.tap('添加记录', 2)
  await screen.type('请输入', '下周再去一次')
  await screen.tap('确定')
  openPage('/pages/dianpuziliao/dianpuziliao', { htid: 4023 })
  await screen.settle()
  await screen.tap('备注')
  expect(screen.text).toContain('下周再去一次')
})
