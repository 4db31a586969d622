/*
 * Follows goods between stores and a supplier: a restocking order up to its display on the shelf,
 * a choice list that keeps its scroll position, and a transfer from one store to another. A test
 * opens the app through `openApp` for an account and, when the same person needs another screen,
 * moves on with `goOn`. Figures typed in an early step are what later steps compare with, so the
 * steps of a test can't be reordered.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, told } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
/**
 * `exact` counts for plain strings only; a pattern ignores it. It keeps '青菜' from also finding
 * '确认小类：青菜'.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
const article = (page: Page, hasText: string) => page.locator('article', { hasText }).first()
/** The same person goes on elsewhere. */
async function goOn(page: Page, address: string) {
  // A new hash alone loads no document, so the reload is what starts the app afresh at that
  // address.
  await page.goto(new URL(`#${address}`, page.url()).href)
  await page.reload()
}
const picture = {
  name: 'goods.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

test('what a store typed last is what its supplier sends and what it can take in', async () => {
  const page = await openApp('store', panel('bendianbuhuo'))
  await button(page, '开始补货').tap()
  await button(page, '叶菜类').tap()
  // The 5 is left for another field and then replaced by 7, which is the number the receipt below
  // must show.
  await page.getByLabel('上海青斤').fill('5')
  await page.getByLabel('精品西兰花斤').fill('3')
  await page.getByLabel('上海青斤').fill('7')
  // The field still has the focus.
  await button(page, '完成补货').tap()
  await button(page, '确定').tap()
  await told(page, '完成补货提交成功')

  const supplying = await openApp('supplier', panel('shopbuhuosummary3'))
  await button(supplying, '叶菜类').tap()
  await button(supplying, '青菜').tap()
  await button(supplying, '确认小类：青菜').tap()
  await button(supplying, '确定').tap()
  await told(supplying, '操作成功')

  await goOn(page, panel('tiyandianshouhuo'))
  await button(page, /补货 · 2种产品/).tap()
  const goods = article(page, '上海青')
  await expect.poll(() => goods.getByLabel('上海青实收').inputValue()).toBe('7')
  // 9.1 is more than the 7 ordered and is refused once the field loses the focus; 6.5 then goes
  // through.
  await goods.getByLabel('上海青实收').fill('9.1')
  await goods.getByLabel('上海青实收').blur()
  await told(page, '不能大于补货数')
  await goods.getByLabel('上海青实收').fill('6.5')
  await goods.getByRole('checkbox').tap()
  await button(page, '提交收货').tap()
  // Without a photo the first attempt is refused; the same button works after the picture is
  // saved.
  await told(page, '上海青请选择照片')
  await goods.getByText('拍照').tap()
  await button(page, '添加图片').tap()
  // The wait starts before the tap and is awaited after it: awaited at once it would block the
  // tap, started later it could miss the event.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从相册选择').tap()
  await (await chooser).setFiles(picture)
  await told(page, '上传成功')
  await button(page, '保存').tap()
  await goods.getByText('已拍照').waitFor()
  await button(page, '提交收货').tap()
  await button(page, '确定').tap()
  await goods.waitFor({ state: 'detached' })

  await goOn(page, '/pages/shangpinchenlie/shangpinchenlie?tiyandianid=6001')
  await button(page, /补货/).tap()
  // The shelf list goes by the 6.5 received, not the 7 ordered.
  await article(page, '上海青').getByText('6.5').waitFor()
  await article(page, '上海青').getByText('完成').tap()
  await page.getByText('已陈列').waitFor()
})

test('whoever looks at the list goes on choosing where they were', async () => {
  const page = await openApp('supplier', panel('dianbeihuo'))
  await article(page, '上海青').waitFor()
  const body = page.locator('.views .body')
  await body.evaluate(element => element.scrollTo(0, 100))
  await page.getByText('备货清单', { exact: true }).tap()
  await page.getByText('备货清单是空的').waitFor()
  await page.getByText('选货', { exact: true }).tap()
  await article(page, '上海青').waitFor()
  await expect.poll(() => body.evaluate(element => element.scrollTop)).toBe(100)
})

test('of what one store gives, another takes in no more than was sent', async () => {
  const name = '精品西兰花'
  const page = await openApp('store', panel('diaoboxuanze'))
  await page.getByPlaceholder('搜索商品').fill(name)
  await page.getByPlaceholder('搜索商品').press('Enter')
  await article(page, name).getByText('添加调出').tap()
  // Three different figures, 3 asked for, 2.5 sent and 2 received, so that the last screen can't
  // pass with one in another's place.
  await page.getByLabel('麓谷自助店调出数量').fill('3')
  await page.getByLabel('麓谷自助店调出数量').blur()
  await button(page, '确定').tap()
  await article(page, name).getByText('调出去向').waitFor()
  await button(page, '提交调拨').tap()
  await button(page, '确定').tap()
  await told(page, '已提交')

  await goOn(page, panel('diaochuqueren'))
  await button(page, /麓谷自助店/)
    .last()
    .tap()
  await page.getByLabel(`${name}实际调出`).fill('2.5')
  await button(page, '确认调出').tap()
  await button(page, '确定').tap()
  await told(page, '确认成功')

  await goOn(page, panel('diaorushouhuo'))
  await button(page, /河畔自助店/).tap()
  await page.getByText('002--麓谷自助店').tap()
  const received = page.getByLabel(`${name}收货数量`)
  // 2.6 lies between the 2.5 sent and the 3 asked for, so a refusal proves that the limit is what
  // was sent.
  await received.fill('2.6')
  await received.blur()
  await told(page, '收货数量不能大于调拨数量')
  await received.fill('2')
  await button(page, '确认收货').tap()
  await button(page, '确定').tap()
  await told(page, '确认成功')

  await goOn(page, panel('diaochuchakan'))
  await button(page, /麓谷自助店/).tap()
  await page.getByText('001--河畔自助店').tap()
  await page.getByRole('tab', { name: '已收货' }).tap()
  const line = article(page, name)
  // The bracket ends the number: '3(' doesn't match '3.5('.
  await line.getByText('调拨数量 3(').waitFor()
  await line.getByText('实际调出 2.5(').waitFor()
  await line.getByText('收货数量 2(').waitFor()
})
