/*
 * Opens sheets on whole screens and leaves them in different ways, to pin down when a sheet asks
 * before it closes. An untouched sheet goes at once; changed text or several new ticks bring up a
 * question, and its button 继续填写 keeps the sheet open. Whether that button or the sheet's own text
 * is on the screen tells the tests what happened.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { closeSheet, stepBack } from './useWayBack'

const ways: [string, (screen: OpenedScreen) => unknown][] = [
  ['a tap beside it', ({ root, tap }) => tap(root.querySelector('.van-overlay')!)],
  ['✕', ({ root, tap }) => tap(root.querySelector('.sheet [aria-label=关闭]')!)],
  ['取消', ({ tap }) => tap('取消')],
  ['the way back', stepBack],
  ['Escape', closeSheet],
]
// The sheet is opened three times: left empty, left with 9.2 typed, and confirmed with 9.2 typed,
// where 确定 must not ask.
test.each(ways)('%s closes a sheet, but asks first while it holds typed text', async (_, leave) => {
  const screen = await openScreen('cartDiscountSetting')
  const isOpen = () => screen.text.includes('折扣选择')
  async function open(typed?: string) {
    await screen.tap('2.老周鲜肉铺(老周鲜肉)')
    if (typed) await screen.type('折扣', typed)
  }
  async function close() {
    await leave(screen)
    await screen.settle()
  }
  await open()
  await close()
  expect(isOpen()).toBe(false)

  await open('9.2')
  await close()
  await screen.tap('继续填写')
  expect(isOpen()).toBe(true)
  // The typed text is still there after 继续填写, so leaving asks a second time.
  await close()
  await screen.tap('关闭')
  expect(isOpen()).toBe(false)

  await open('9.2')
  await screen.tap('确定')
  expect(screen.text).not.toContain('继续填写')
  expect(isOpen()).toBe(false)
})

test('a text that stands there as before is nothing to ask about', async () => {
  const screen = await openScreen('xiaoqvhuodongshezhi')
  await screen.tap('修改')
  const field = screen.root.querySelector<HTMLInputElement>('.sheet input:not([readonly])')!
  const before = field.value
  async function type(text: string) {
    // The focus arrives while the field still holds its old text, as when a user taps into it;
    // only then does the text change.
    field.dispatchEvent(new FocusEvent('focusin', { bubbles: true }))
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
    closeSheet()
    await screen.wait(1000)
  }
  await type(`${before}1`)
  await screen.tap('继续填写')
  await type(before)
  expect(screen.text).not.toContain('修改范围')
})

// The last text of each way opens the sheet and is tapped in both rounds; those before it are
// tapped once to get there.
test.each([
  ['jiesuanjiaquanxian', ['新增', '人员']],
  ['dianhuizong', ['选择自助店']],
])('%s: a sheet asks before several ticks are lost, not for a single one', async (panel, way) => {
  const screen = await openScreen(panel)
  async function tick(many: number) {
    await screen.tap(way.at(-1)!)
    const boxes = [...screen.root.querySelectorAll('.sheet .body [role=checkbox]')]
    for (const box of boxes.slice(-many)) await screen.tap(box)
    closeSheet()
    await screen.settle()
  }
  for (const step of way.slice(0, -1)) await screen.tap(step)
  await tick(1)
  expect(screen.text).not.toContain('继续填写')
  await tick(2)
  expect(screen.text).toContain('继续填写')
})
