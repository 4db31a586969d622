/*
 * Checks that the merchant list acts on the rows it names. The first test runs on a prepared
 * backend with one failing reply, the second on a region stored beforehand, the third on rows
 * given directly as data.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { merchantsOf } from '../../../../backend/records/merchants'

test('closed merchants wait for the count that names their state: all are not ticked in their place', async () => {
  const backend = createBackend()
  const { merchants, find } = merchantsOf(backend)
  // Merchant 2202 is closed before the screen opens, so it is the one row that selecting all may
  // tick; 2201 has to survive the deletion.
  find(2202).enableFlag = 101
  const screen = await openScreen('merchantManage', {
    backend,
    // Replaces the reply of the status count alone; the other calls keep their real answers.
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
/**
 * Declared below its use, yet set in time: vitest runs the test bodies only after the whole module
 * has been evaluated.
 */
let isDown = true

test('a region chosen in another list leaves nobody to believe that there are no merchants', async () => {
  const stored = { newsCommunity: { name: '北京市', id: '110000||' } }
  expect((await openScreen('merchantManage', { stored })).text).toContain('没有找到，看看其他')
})

test('before one of two branches of a name is closed, its address tells which', async () => {
  const branch = { merchantName: '橘洲水站', enableFlag: 100 }
  const screen = await openScreen('merchantManage', {
    data: {
      'merchant/merchantManageList': [
        { ...branch, merchantId: 1, address: '书院路 88 号' },
        { ...branch, merchantId: 2, address: '湘雅路 5 号' },
      ],
    },
  })
  // Index 1 is the second row, the branch at 湘雅路 5 号.
  await screen.tap('更多', 1)
  await screen.tap('运营状态')
  expect(screen.text).toContain('橘洲水站 湘雅路 5 号：运营中')
})
