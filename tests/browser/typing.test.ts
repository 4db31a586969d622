/*
 * Tests typing and keyboard use: what stays visible above an on-screen keyboard, how a scanner's
 * fast keystrokes differ from a person's, and where the focus goes. `coverBelow` imitates the
 * keyboard by shrinking the visual viewport, and `bottomOf` measures whether an element still ends
 * above it. Scans are imitated by keys sent without a pause. The focus is read from the document
 * after each step, so the order of key presses is part of what is checked.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { daysBack, monthOf, periodText, shiftDays } from '@/common/period'
import { openApp } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: '' }))}`
const bottomOf = async (element: Locator) => {
  // `boundingBox` is null for an element that isn't visible, so wait for it first. A top at 460
  // and a height of 40 give 500.
  const { y, height } = (await element.boundingBox())!
  return y + height
}

/** Desktop browsers have no keyboard that covers the page. */
const coverBelow = (page: Page, height: number) =>
  page.evaluate(height => {
    // The own property hides the built-in getter, and `configurable` lets a later call set another
    // height. The browser sends no event for this, so `resize` is sent by hand.
    const view = window.visualViewport!
    Object.defineProperty(view, 'height', { configurable: true, value: height })
    view.dispatchEvent(new Event('resize'))
  }, height)

test('the foot of pages and sheets stays above the keyboard, and Tab in the sheet', async () => {
  const page = await openApp('manager', panel('zongxiaoshoubiao'))
  await page.getByText('筛选').tap()
  const sheet = page.getByRole('dialog', { name: '筛选' })
  const confirm = sheet.getByText('确定')
  await confirm.waitFor()
  // Eight steps forward and four back; one focused element inside the sheet each time means that
  // the focus never leaves it.
  for (let step = 0; step < 12; step++) {
    await page.keyboard.press(step < 8 ? 'Tab' : 'Shift+Tab')
    expect(await sheet.locator(':focus').count()).toBe(1)
  }

  await coverBelow(page, 500)
  await expect.poll(() => bottomOf(confirm)).toBeLessThanOrEqual(500)
  await confirm.tap()
  expect(await bottomOf(page.getByText('下一日'))).toBeLessThanOrEqual(500)
  // Takes the keyboard away again, and the foot must go back down.
  await coverBelow(page, 844)
  expect(await bottomOf(page.getByText('下一日'))).toBeGreaterThan(800)
})

test('the keyboard leaves room for the row that is typed in; Enter goes on, a scan does not', async () => {
  const page = await openApp('store', panel('tiyandianshouhuo'))
  await page.setViewportSize({ width: 360, height: 640 })
  const figures = page.locator('article input[enterkeyhint=next]')
  await figures.nth(1).tap()
  await coverBelow(page, 350)
  const row = page.locator('article').nth(1)
  // With 350 pixels visible, a limit of 290 keeps 60 free below the field; the next check keeps
  // the row's top below the first 44 pixels.
  await expect.poll(() => bottomOf(figures.nth(1))).toBeLessThan(290)
  expect((await row.boundingBox())!.y).toBeGreaterThan(44)
  expect(await page.getByText('筛选').first().isVisible()).toBe(false)

  // The position among the number fields, or -1 when none of them has the focus.
  const focused = () =>
    figures.evaluateAll(all => all.indexOf(document.activeElement as HTMLElement))
  // Both keys are sent in one go, as a scanner does, so this Enter must not move on to the next
  // field.
  await figures.nth(1).evaluate(field => {
    for (const key of ['3', 'Enter'])
      field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  })
  expect(await focused()).toBe(1)
  // The pause sets the next Enter apart from the scan, and so it counts as typed by hand and moves
  // from field 1 to 2.
  await page.waitForTimeout(100)
  await page.keyboard.press('Enter')
  expect(await focused()).toBe(2)
  await page.getByText('筛选').first().waitFor({ state: 'hidden' })
  await coverBelow(page, 640)
  await page.getByText('筛选').first().waitFor()
})

test('whoever answers in a chat sees above the keyboard what was said last', async () => {
  const page = await openApp('restaurant', '/pages/xiaoxi2/liaotian?groupId=20011001')
  const field = page.getByLabel('消息')
  for (let line = 1; line <= 12; line++) {
    await field.fill(`第${line}句`)
    await field.press('Enter')
  }
  const last = page.getByText('第12句')
  await last.waitFor()
  await coverBelow(page, 500)
  // Above the edge at 500, 60 pixels are left for the row with the input field.
  await expect.poll(() => bottomOf(last)).toBeLessThan(440)
})

test('a scanned code presses no button, and takes the place of the last search', async () => {
  const page = await openApp('store', panel('gaijiashangpingdaying'))
  const scan = (code: string) => page.keyboard.type(`${code}\n`)
  const number = page.getByRole('spinbutton').first()
  const before = Number(await number.inputValue())
  // The tap leaves the focus on the plus button, so the Enter that ends the scan could press it
  // again. The number must be `before + 1`, not `before + 2`.
  await page.locator('.van-stepper__plus').first().tap()
  await scan('6901234567892')
  expect(await number.inputValue()).toBe(String(before + 1))

  const search = page.getByPlaceholder('输入商品名称搜索')
  // The second code has to replace the first; added to it, the field would hold '69016902'.
  for (const code of ['6901', '6902']) {
    await search.tap()
    // The field is selected right after the tap.
    await page.evaluate(() => new Promise(resolve => setTimeout(resolve)))
    await scan(code)
  }
  expect(await search.inputValue()).toBe('6902')
})

test('days, tables and rows are reached and tapped by keys alone', async () => {
  const page = await openApp('manager', panel('zongxiaoshoubiao'))
  const { keyboard } = page
  const period = page.locator('.field button').first()
  await period.focus()
  await keyboard.press('Enter')
  const calendar = page.getByRole('dialog', { name: '选择日期' })
  // The opened sheet itself takes the focus, which the arrow keys below rely on.
  await expect.poll(() => calendar.evaluate(sheet => sheet === document.activeElement)).toBe(true)
  for (const key of ['ArrowLeft', 'ArrowRight', 'Enter', 'ArrowDown', 'Enter'])
    await keyboard.press(key)
  await calendar.waitFor({ state: 'hidden' })
  // The end is the earlier of two days: from the 10th, seven days on is the 17th; from the 28th of
  // May it is the 1st of June, not the 4th. `sort` compares text, so the dates must be written in
  // an order that sorts by time.
  const start = shiftDays(daysBack(10)[0], 1)
  // A step down ends at the next month's first day.
  const [end] = [shiftDays(start, 7), shiftDays(monthOf(start)[1], 1)].sort()
  await expect.poll(() => period.textContent()).toContain(periodText([start, end!]))
  await period.press('Enter')
  await calendar.waitFor()
  // Escape closes the calendar without a choice.
  await keyboard.press('Escape')
  await calendar.waitFor({ state: 'hidden' })

  await page.getByRole('button', { name: '查询' }).press('Enter')
  await page.getByRole('button', { name: '销售额' }).press('Enter')
  await page.getByText('销售额 ↓').waitFor()
  await page.locator('tbody button').nth(2).press('Enter')
  await page.getByText('自助店销售明细').waitFor()
})

test('by keys: a question holds the focus until it is answered, and a closed page gives it back', async () => {
  const page = await openApp('sales', '/pages/ziliaobiangen/ziliaobiangen')
  const focused = page.locator(':focus')
  const second = page.locator('article').nth(1)
  await second.getByRole('button', { name: '核对' }).focus()
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: '是否确认已核对 KH4002' })
  await question.waitFor()
  // A second Enter isn't an answer, nor does it reach the row.
  await page.keyboard.press('Enter')
  // More than one round of Tab must not lead out of the question.
  for (let step = 0; step < 4; step++) {
    await page.keyboard.press('Tab')
    expect(await question.evaluate(one => one.contains(document.activeElement))).toBe(true)
  }
  await page.keyboard.press('Escape')
  await question.waitFor({ state: 'hidden' })
  // The focus is back on the button that opened the question.
  expect(await focused.textContent()).toBe('核对')

  await page.keyboard.press('Tab')
  // Remembered to compare after the way back: the same element must have the focus again.
  const address = await focused.textContent()
  await page.keyboard.press('Enter')
  await expect.poll(() => page.title()).toBe('定位详情')
  await page.goBack()
  // The title tells that the return is complete; only then is the focus read.
  await expect.poll(() => page.title()).toBe('资料变更核对')
  expect(await focused.textContent()).toBe(address)
})
