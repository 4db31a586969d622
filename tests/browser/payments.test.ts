/*
 * Checks that money decisions by a manager are sent once and show up wherever they are listed. In
 * the first test an amount is corrected, two plans are paid together and the result is looked for
 * in the manager's view and in the merchant's own. In the second the answer to a decision is lost
 * on the way, and the lists must still show it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** Two taps before anything can follow the first. */
const tapTwice = (page: Page, name: string) =>
  button(page, name).evaluate((found: HTMLElement) => {
    found.click()
    found.click()
  })
const rows = (page: Page, hasText: string) => page.locator('tbody tr', { hasText })
/** The field stands above the rows, which may say the same. */
const choose = async (page: Page, former: string, next: string) => {
  await page.getByText(former, { exact: true }).first().tap()
  await page.getByRole('dialog').getByText(next, { exact: true }).tap()
}

test('finance corrects and pays both plans of a merchant once, and everybody sees it', async () => {
  const page = await openApp('manager', '/pages/caiwurishiriqing/caiwufukuan')
  const merchant = page.locator('article', { hasText: '青禾蔬菜' })
  await merchant
    .getByLabel(/的金额$/)
    .first()
    .tap()
  await page.getByPlaceholder('请输入').fill('100')
  await button(page, '确定').tap()
  await merchant
    .getByLabel(/的金额$/)
    .first()
    .getByText('100.00', { exact: true })
    .waitFor()

  // Listening starts after the correction, so just the requests of the payment itself are
  // gathered.
  const payments: (string | null)[] = []
  page.on('request', request => {
    if (request.url().includes('996211')) payments.push(request.postData())
  })
  await merchant.getByRole('checkbox').tap()
  await page.getByRole('button', { name: /^付款/ }).tap()
  await page.getByText('2 个计划').waitFor()
  await tapTwice(page, '确定')
  // The merchant leaves the unpaid list once the payment is through, and only then is it worth
  // counting the requests.
  await merchant.waitFor({ state: 'detached' })
  expect(payments).toHaveLength(1)
  await page.getByRole('tab', { name: '已付款' }).tap()
  await merchant.waitFor()

  const view = await openApp('manager', panel('paymentview'))
  await choose(view, '待审核', '已付款')
  await button(view, '查询').tap()
  // One payment covers both plans, and each keeps a row of its own.
  await expect.poll(() => rows(view, '青禾蔬菜').count()).toBe(2)

  const hub = await openApp('supplier', '/pages/shanghu/HuiZong/SHindex')
  // The newest day stands first, a column for each plan.
  for (const place of [0, 1]) await hub.locator('.column').nth(place).getByText('已结算').waitFor()
})

test('a decision whose answer is lost is sent once and stands in both lists', async () => {
  const page = await openApp('manager', panel('examinreplenishmentpayment'))
  const plans = rows(page, '老周鲜肉铺')
  // The second word of the row tells this plan from the others of the same merchant.
  const plan = (await plans.first().innerText()).split(/\s+/)[1]!
  await plans.first().getByText('老周鲜肉铺').tap()
  let decisions = 0
  await page.route('**/findbuhuokuanShenhe', async route => {
    decisions++
    // The service receives the decision and carries it out; dropping the reply then makes the app
    // see a failure for something that was done.
    await route.fetch()
    await route.abort()
  })
  await tapTwice(page, '通过')
  await page.getByText('可能已经提交').waitFor()
  await button(page, '确定').tap()
  await plans.first().waitFor()
  expect(decisions).toBe(1)
  // The merchant has further plans waiting, so its name alone proves nothing: the decided plan
  // must no longer be the first row.
  expect(await plans.first().innerText()).not.toContain(plan)

  const record = '/pages/recordreplenishmentpayment/recordreplenishmentpayment'
  // One list is the page that made the decision, the other is opened afresh.
  for (const list of [page, await openApp('manager', record)]) {
    await choose(list, '未处理', '财务处理')
    await rows(list, '老周鲜肉铺').filter({ hasText: plan }).filter({ hasText: '已审核' }).waitFor()
  }
})
