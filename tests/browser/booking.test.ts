/*
 * Books a service as a member and then accepts it as the supplier, in two browser contexts that
 * share the test's backend. The wanted year links the halves: the member picks next year, and the
 * merchant finds the order by it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, told } from './app'

const shown = (page: Page) => page.locator('.page:not([inert])').last()
const tap = (page: Page, text: string) => shown(page).getByText(text, { exact: true }).first().tap()

test('a service is booked once, and its merchant learns when it is wanted', async () => {
  const address = '/pages/houseKeeping/houseKeepingDetial?mcid=22050&hyid=4'
  const member = await openApp('member', address)
  await tap(member, '立即预约')
  await shown(member).locator('.field button').first().tap()
  // The same moment a year later.
  const year = member.locator('.van-picker-column').first()
  // A year ahead, the moment cannot already have passed, whatever day the test runs.
  const next = String(new Date().getFullYear() + 1)
  await year.getByText(next).tap()
  // The column needs time to settle; going on earlier could confirm the old year.
  await expect.poll(() => year.locator('[class*=selected]').innerText()).toBe(next)
  await member.getByText('下一步').tap()
  await member.getByText('确认', { exact: true }).tap()
  await shown(member).getByText(`${next}年`).waitFor()
  await tap(member, '去支付')
  // The second click must not pay again.
  await member.getByRole('button', { name: '确认支付' }).dblclick()
  await member.getByText('付款成功').tap()
  await told(member, '支付成功')

  const component = encodeURIComponent('{"component":"ruzhushangjia","name":"商户"}')
  const merchant = await openApp('supplier', `/pages/jinhuodan/yemian?componentDetail=${component}`)
  await tap(merchant, '切换商户')
  await merchant.getByText('洁万家家政').last().tap()
  await tap(merchant, '订单')
  await tap(merchant, '家政订单')
  // The count must not be zero, so the order has arrived before its row is looked for.
  await shown(merchant)
    .getByText(/待接单\([1-9]\)/)
    .waitFor()
  await shown(merchant)
    .getByText(new RegExp(`^${next}-`))
    .tap()
  await merchant.getByRole('button', { name: '确定' }).tap()
  await shown(merchant).getByRole('button', { name: '完成服务' }).waitFor()
})
