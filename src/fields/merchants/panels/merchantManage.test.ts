import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { merchantsOf } from '../../../../backend/records/merchants'

test('closed merchants wait for the count that names their state: all are not ticked in their place', async () => {
  const backend = createBackend()
  const { merchants, find } = merchantsOf(backend)
  find(2202).enableFlag = 101
  const screen = await openScreen('merchantManage', {
    backend,
    answer: (response, path) =>
      path.endsWith('/enableStatus') && isDown ? Response.json({ code: 500, msg: '' }) : response,
  })
  await screen.tap('禁用中 0')
  expect(screen.root.querySelectorAll('article')).toHaveLength(0)
  isDown = false
  await screen.tap('重新加载')
  await screen.tap('批量管理')
  await screen.tap('全选')
  await screen.tap('批量操作')
  await screen.tap('删除')
  await screen.tap('确定')
  expect(screen.sentTo('merchant/deleteMerchant')).toEqual([{ merchantIds: '2202' }])
  expect(merchants.some(({ merchantId }) => merchantId === 2201)).toBe(true)
})
let isDown = true

test('a region chosen in another list leaves nobody to believe that there are no merchants', async () => {
  const stored = { newsCommunity: { name: '北京市', id: '110000||' } }
  expect((await openScreen('merchantManage', { stored })).text).toContain('没有找到，看看其他')
})
