/*
 * Takes spinach from a delivery plan through labels into stock, then replaces the stock by a
 * count. Two warehouse pages share the work: `counting` reads the stock before and after, `page`
 * receives the goods. Double clicks at the submitting steps show that nothing is booked twice.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, told } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
const shown = (page: Page) => page.locator('.page:not([inert])').last()
const button = (page: Page, name: string | RegExp) =>
  shown(page).getByRole('button', { name, exact: true })

/** What the warehouse holds of spinach, in its smallest unit. */
async function spinach(page: Page) {
  const card = shown(page).locator('article', {
    has: page.getByRole('heading', { name: /^菠菜$/ }),
  })
  // '待出10斤 剩余15斤' gives 10 + 15 = 25, so goods set aside for delivery still count as stock. A card
  // without both figures makes the destructuring throw.
  const [, waiting, left] = /待出(\d+)斤\s*剩余(\d+)斤/.exec(await card.innerText())!
  return Number(waiting) + Number(left)
}

test('goods of a plan get their labels and come into stock once, whatever is tapped twice; then there is what was counted', async () => {
  const counting = await openApp('warehouse', panel('chanpinliebiao'))
  await shown(counting).getByText('菠菜', { exact: true }).first().tap()
  const before = await spinach(counting)

  const page = await openApp('warehouse', panel('daibaoguan'))
  await shown(page).getByText('青禾蔬菜').first().tap()
  const line = shown(page).locator('article', { hasText: '菠菜' }).first()
  await line.getByText('异常').tap()
  await page.getByLabel('实收数量').fill('3')
  await button(page, '确定').dblclick()
  await line.getByText('3袋').waitFor()
  await line.getByRole('button', { name: '选择' }).tap()
  await button(page, '标品1').tap()
  await button(page, '307').tap()
  await button(page, '确定').tap()
  await line.getByText('307').waitFor()

  await button(page, /连接打印机/).tap()
  await page.locator('.van-popup:visible .van-cell').first().tap()
  await shown(page).locator('.printer.connected').waitFor()
  await line.getByRole('button', { name: /菠菜/ }).tap()
  // Searched in the whole document, since `button` looks only inside the shown page; the last
  // match is taken.
  await page.getByRole('button', { name: '确定' }).last().tap()
  await line.getByText('标签已打印').waitFor()
  await button(page, '提交').dblclick()
  await page.getByRole('button', { name: '确定' }).last().tap()
  await shown(page).getByText('已入库').filter({ visible: true }).waitFor()
  expect(await button(page, '提交').count()).toBe(0)

  // Loads the stock afresh, so that the figure isn't the one read before the delivery.
  await counting.reload()
  await shown(counting).getByText('菠菜', { exact: true }).first().tap()
  // Three bags of 5斤 add 15; booked twice they would add 30.
  await expect.poll(() => spinach(counting)).toBe(before + 3 * 5)
  await shown(counting)
    .locator('article', { has: counting.getByRole('heading', { name: /^菠菜$/ }) })
    .getByRole('button', { name: '盘点' })
    .tap()
  await button(counting, '2').tap()
  await button(counting, '提交盘点').dblclick()
  await told(counting, '盘点提交成功')
  await counting.goBack()
  // A count replaces the stock instead of adding to it: 2 bags make 10斤, whatever was there
  // before.
  await expect.poll(() => spinach(counting)).toBe(2 * 5)
})
