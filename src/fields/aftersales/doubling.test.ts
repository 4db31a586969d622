/*
 * Follows an exclusion from doubled compensation between the staff's settings and the buyer's
 * application. The first test saves it on the settings screen and then applies as a restaurant on
 * the same backend; the second puts it into the backend's records and applies from an order while
 * the network fails. The last one looks only at what the settings screen sends.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'
import { grantLogin } from '@/state/session'
import { afterSalesOf } from '../../../backend/records/afterSales'

test('what staff exclude is no longer made up for twice, and a refusal keeps the choice', async () => {
  const screen = await openScreen('shouhoushezhi', { as: 'service' })
  await screen.tap('非双补设置')
  await screen.tap('添加', 1)
  await screen.type('搜索商品', '上海青 5斤')
  await screen.tap('上海青 5斤')
  await screen.type('搜索商品', '胡萝卜')
  const path = 'afterSalesSettings/setUpCategoryAfterSalesSettings'
  // The refusal has to be in place before the tap that sends the request.
  screen.reply(path, { code: 500, msg: '系统繁忙' })
  await screen.tap('添加 1 项')
  expect(screen.text).toContain('系统繁忙')
  // Nothing is chosen again here, so this works only if the refused choice was kept.
  await screen.tap('添加 1 项')
  expect(screen.text).toContain('添加成功')
  const [refused, sent] = screen.sentTo(path)
  expect(sent).toEqual(refused)
  expect(sent).toMatchObject({ pjIds: '', xlIds: '', type: 2 })

  // The login changes but the backend stays, so the buyer meets the exclusion just saved.
  const { backend } = screen
  grantLogin(backend.grant(backend.member('restaurant')))
  await openPage('/pages/index/shouhoufuwu')
  await screen.settle()
  await screen.tap(screen.root.querySelector('[aria-expanded]')!)
  await screen.tap('申请售后')
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '100')
  const paid = /￥([\d.]+) 规格:5斤/.exec(screen.text)?.[1]
  const refund = screen.root.querySelectorAll<HTMLInputElement>('input[placeholder=自动计算]')[1]
  // 100% made up for once is exactly what was paid; doubled, it would be twice that.
  expect(Number(refund?.value)).toBe(Number(paid))
})

test('goods that staff exclude are made up for once from their order, too', async () => {
  const backend = createBackend()
  const { excluded, lineOf } = afterSalesOf(backend)
  excluded.goods.add(lineOf(10010200).line.cphtid)
  const screen = await openScreen('/pages/my/my', { as: 'restaurant', backend })
  // Taken after openScreen, so that the stub below hands every other path to the fetch the screen
  // was using.
  const answered = fetch
  let arrive = () => {}
  let isLost = true
  vi.stubGlobal('fetch', async (path: string, init: object) => {
    if (path.endsWith('AvailableApplyAftersales')) {
      if (isLost) throw new TypeError('Failed to fetch')
      await new Promise<void>(resolve => {
        arrive = resolve
      })
    }
    return answered(path, init)
  })
  await openPage('/pages/index/shenqingshouhou', { ddid: 100102 })
  await screen.settle()
  // The first request has failed by now; from here on a request for the applicable lines hangs
  // until arrive is called.
  isLost = false
  // On a weak network somebody taps while it isn't known yet what the line gets.
  await screen.tap('添加售后')
  // The answer comes only after the tap, and the form must still end up with the single refund.
  arrive()
  await screen.settle()
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '100')
  const refund = screen.root.querySelectorAll<HTMLInputElement>('input[placeholder=自动计算]')[1]
  // The whole 70.80 once; doubled, it would be 141.60.
  expect(refund?.value).toBe('70.80')
})

test('of two merchants’ goods of one name the chosen one is left out', async () => {
  const sold = [11, 12].map(cphtid => ({ cphtid, cpName: '菜心 5斤' }))
  const data = { 'afterSalesSettings/selectAfterSalesSettingsCp': sold }
  const screen = await openScreen('shouhoushezhi', { as: 'service', data })
  await screen.tap('非双补设置')
  await screen.tap('添加', 1)
  await screen.tap('菜心 5斤 编号 12')
  await screen.tap('添加 1 项')
  const path = 'afterSalesSettings/setUpCategoryAfterSalesSettings'
  // The names are equal, so only the number tells which was sent; the array also demands exactly
  // one request.
  expect(screen.sentTo(path)).toMatchObject([{ cpIds: '12' }])
})
