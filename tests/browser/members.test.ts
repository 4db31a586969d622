/*
 * Plays a membership from both sides: a driver pays for it on one page, then a store worker hands
 * the benefit to that driver on another. The store scans the member code that the driver's payment
 * brought up, so its half only works after the first half has succeeded.
 */
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { openApp, told } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
/**
 * A locator that matches several buttons would make the tap fail; the last in document order is
 * taken instead.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()
async function scan(page: Page, code: string) {
  await page.getByPlaceholder('模拟扫码：输入编码').fill(code)
  await page.getByRole('button', { name: '扫码', exact: true }).last().tap()
}

test('a driver becomes a member by paying, and gets the store’s benefit once that day', async () => {
  const phone = await openApp('driver', '/pages/my/my')
  await phone.getByText('会员中心').tap()
  await phone.getByText('已阅读并同意').tap()
  await button(phone, /立即开通/).tap()
  await button(phone, '选好了').tap()
  await phone.getByText('河畔花园').waitFor()
  await button(phone, /立即开通/).tap()
  await button(phone, '确认支付').tap()
  await phone.getByText('取消付款').tap()
  await told(phone, '取消支付')
  // A cancelled payment must leave the driver without membership even after a fresh load, which
  // also clears the ticked agreement.
  await phone.reload()
  await phone.getByText('未开通').waitFor()
  await phone.getByText('已阅读并同意').tap()
  await button(phone, /立即开通/).tap()
  await button(phone, '确认支付').tap()
  await phone.getByText('付款成功').tap()
  await phone.getByText('VC1005X7').waitFor()

  const store = await openApp('store', panel('huiyuanfuli'))
  const code = 'https://x/#/pages/index/index_xinban?id=1005&jiamibianma=VC1005X7&shid=2101'
  await button(store, '扫会员码').tap()
  await scan(store, code)
  await store.getByText('罗师傅').waitFor()
  await button(store, /扫付款码/).tap()
  // Nobody pays by this one.
  await scan(store, '134500002')
  await store.getByText('请顾客在手机上确认付款').waitFor()
  await button(store, '关闭').tap()
  await button(store, /扫付款码/).tap()
  await button(store, '没有付过').tap()
  await scan(store, '134500001')
  await store.getByText('还没有扫会员码').waitFor()
  await button(store, '扫会员码').tap()
  await scan(store, code)
  // The benefit went out with the first scan, so the same code on the same day is turned down.
  await told(store, '每天最多领取一次')
})
