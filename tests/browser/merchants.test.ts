/*
 * Follows goods and prices between several roles, each in its own open app. In the first test a
 * buyer's payment creates an order, the supplier ships one order and cancels another, and the
 * buyer's balance tells whether the money moved there and back. In the second a supplier's price
 * changes must outlast a reload, and a manager's unit price must reach the list of goods.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, told } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
/**
 * Pages underneath stay in the document but are inert, so searches are limited to the page on top.
 */
const shown = (page: Page) => page.locator('.page:not([inert])').last()
const button = (page: Page, name: string | RegExp) => shown(page).getByRole('button', { name })
/**
 * The amount has no label of its own to search by, so the text of the whole parent of 余额 is read
 * and compared as it stands.
 */
const balance = (page: Page) => shown(page).getByText('余额').locator('xpath=..').innerText()

test('a merchant ships one order with two receipts, and cancels another, which the buyer has back', async () => {
  const buyer = await openApp('restaurant', panel('my'))
  const before = await balance(buyer)
  const buying = await openApp('restaurant', '/pages/pinlei/fenlei2?hyid=1&name=餐馆买菜')
  await button(buying, '立即加购').first().tap()
  // Orders have a least amount.
  await shown(buying).getByLabel('数量').fill('5')
  await shown(buying).getByLabel('数量').blur()
  await button(buying, '去结算').tap()
  await buying.getByText('明天送达').waitFor()
  await button(buying, '去支付').tap()
  await buying.getByRole('button', { name: '确认支付' }).tap()
  await told(buying, '积分支付成功')
  await buyer.reload()
  await expect.poll(() => balance(buyer)).not.toBe(before)

  const seller = await openApp('supplier', panel('scanCodeverification'))
  await button(seller, '连接打印机').tap()
  // Visible popups only, as others may be in the document without being displayed.
  await seller.locator('.van-popup:visible .van-cell').first().tap()
  await shown(seller).getByText('今日').tap()
  await seller.getByText('全部', { exact: true }).tap()
  await seller.getByRole('button', { name: '确定' }).tap()
  await shown(seller).getByText('订单号 100101').waitFor()
  await button(seller, '扫码').tap()
  await seller.getByPlaceholder('模拟扫码').fill('?orderId=100101')
  await seller.getByRole('button', { name: '扫码' }).last().tap()
  await button(seller, '接单').tap()
  await seller.getByRole('button', { name: '确定' }).tap()
  await button(seller, '发货').tap()
  await seller.getByText('快递公司').tap()
  await seller.getByText('飞驰速运').tap()
  await seller.getByPlaceholder('输入或扫码').fill('FC1001')
  await seller.getByText('确认发货').tap()
  await shown(seller).getByText('已发货').waitFor()
  // The sheet must be out of sight before the way back is used, or going back could close the
  // sheet instead of leaving the order.
  await seller.getByText('确认发货').waitFor({ state: 'hidden' })
  await expect.poll(() => seller.locator('button.out').innerText()).toContain('2')

  await seller.goBack()
  await shown(seller)
    .getByText(/订单号 9000/)
    .tap()
  await button(seller, '更多操作').tap()
  await seller.getByText('全部取消').tap()
  await seller.getByRole('button', { name: '确定' }).tap()
  await shown(seller)
    .getByText(/已发货 3/)
    .waitFor()
  await buyer.reload()
  // The balance returns to exactly its first text, so the cancelled order gave back all that was
  // paid for it.
  await expect.poll(() => balance(buyer)).toBe(before)
})

test('typed prices are kept, and a jump is asked about; staff set a price by the unit', async () => {
  const seller = await openApp('supplier', panel('jiagetiaozhengxin'))
  const prices = shown(seller).getByLabel('结算单价')
  await prices.first().waitFor()
  const wanted: string[] = []
  // One change lies below the limit of 3% and one above it: a price of 10.00 becomes 10.10 and
  // 10.50, and the second brings up the question.
  for (const [place, change] of [1.01, 1.05].entries()) {
    const field = prices.nth(place)
    wanted.push((Number(await field.inputValue()) * change).toFixed(2))
    await field.fill(wanted[place]!)
    await field.blur()
  }
  // The last one is still being typed: the tap ends that.
  await button(seller, /^保存/).tap()
  await seller.getByText('以下价格变动超过3%').waitFor()
  await seller.getByRole('button', { name: '确定' }).tap()
  await button(seller, '保存').waitFor()
  await seller.reload()
  // Both sides are compared as numbers, so 10.1 and 10.10 count as the same price.
  for (const [place, price] of wanted.entries())
    await expect.poll(() => prices.nth(place).inputValue().then(Number)).toBe(Number(price))

  const records = await openApp('supplier', panel('tiaojiajilu'))
  // At least one record for each of the two changed prices; earlier records may add to them.
  await expect.poll(() => shown(records).locator('article').count()).toBeGreaterThanOrEqual(2)

  const staff = await openApp('manager', panel('JiaGeTiaoZheng3'))
  await shown(staff).getByText('更多').first().tap()
  await staff.getByText('各店价格').tap()
  await shown(staff).getByText('结算单价（5斤）').tap()
  await staff.getByPlaceholder('请输入').fill('2')
  await staff.locator('.van-popup:visible').getByRole('button', { name: '保存' }).tap()
  // The price is typed for one 斤 while the goods is sold by five, so 2 shows here as ￥2.00/斤 and
  // in the list as 2 × 5 = ￥10.00.
  await shown(staff).getByText('￥2.00/斤').waitFor()
  await staff.goBack()
  await shown(staff).getByText('结算价 ￥10.00').first().waitFor()
})
