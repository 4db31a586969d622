/*
 * Takes community goods through payment, pickup and return, with a member, a store worker and a
 * manager each in their own context on one backend. The steps build on each other: the worker
 * scans the order that the member has just paid, and the manager returns what is left.
 */
import { expect, test } from 'vitest'
import { openApp, told } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`

test('goods of a community are paid once, handed over once, and the rest goes back into stock', async () => {
  const member = await openApp('member')
  // The context exists only once openApp has returned, so the position is set on the start page
  // and the campaign opened afterwards by its hash, without a reload.
  await member.context().grantPermissions(['geolocation'])
  await member.context().setGeolocation({ longitude: 112.9836, latitude: 28.2041 })
  await member.evaluate(() => {
    location.hash = '/pages/shequhuodong/shequhuodong'
  })
  await member.getByRole('button', { name: '立即加购' }).first().tap()
  await member.getByText('2 支付').tap()
  await member.getByRole('button', { name: '去支付' }).tap()
  await member.getByRole('button', { name: '确认支付' }).tap()
  await member.getByRole('button', { name: '取货', exact: true }).tap()
  await member.getByText('取货地址：春晖街道林语路 88 号').waitFor()

  const worker = await openApp('store', panel('shequhuodongshezhi'))
  // Used twice with the same code: the first scan hands the goods over, the second must only show
  // who did it.
  const scan = async () => {
    await worker.getByRole('button', { name: '扫取货码' }).tap()
    await worker.getByPlaceholder('模拟扫码：输入编码').fill('orderNo=900001&communityId=9101')
    await worker.getByRole('button', { name: '扫码', exact: true }).tap()
  }
  await scan()
  await worker.getByRole('button', { name: '客户已取货' }).tap()
  await worker.getByRole('button', { name: '确认', exact: true }).tap()
  await worker.getByText('操作人').waitFor()
  await worker.goBack()
  await scan()
  await worker.getByText('操作人').last().waitFor()
  // count() does not wait, so the line above first makes sure that the scanned order is shown.
  expect(await worker.getByRole('button', { name: '客户已取货' }).count()).toBe(0)

  const manager = await openApp('manager', panel('huodongtuihuo'))
  await manager.getByRole('button', { name: '选择小区活动' }).tap()
  await manager.getByText('河畔花园 社区活动').tap()
  await manager.getByRole('button', { name: '一键退货' }).tap()
  await manager.getByRole('button', { name: '确定' }).tap()
  await told(manager, '已全部退回库存')
})
