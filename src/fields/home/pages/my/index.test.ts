/*
 * Covers the member page whose menu entries open panels beside it and whose menu folds into a
 * floating button. The open panel is kept in `state.selectedComponent2` and in storage, so it
 * outlasts a new start and a change of login. Dragging is played with raw pointer events, because
 * the page must tell a drag from a tap.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { getuserinfo } from '@/app/member'
import { getStored } from '@/common/storage'
import { state } from '@/state'
import { grantLogin } from '@/state/session'

afterEach(() => void vi.restoreAllMocks())

test('an entry opens its panel, which is there again next time', async () => {
  const screen = await openScreen('/pages/my/index', { as: 'restaurant' })
  expect(state.selectedComponent2).toBe('shezhi')
  await screen.tap('会员中心')
  expect(state.selectedComponent2).toBe('huiyuanzhongxin')

  // Only this key is carried over, so the second start can know the panel from nowhere else.
  const stored = { component_my: getStored('component_my') }
  const later = await openScreen('/pages/my/index', { as: 'restaurant', stored })
  expect(state.selectedComponent2).toBe('huiyuanzhongxin')
  expect(later.root.querySelector('.marked')?.textContent).toBe('会员中心')
})

test('the panel stays when somebody else signs in', async () => {
  const screen = await openScreen('/pages/my/index', { as: 'restaurant' })
  await screen.tap('关于我们')
  grantLogin(screen.backend.grant(screen.backend.member('driver')))
  await getuserinfo()
  await screen.settle()
  expect(state.selectedComponent2).toBe('guanyuwomen')
})

function drag({ root }: OpenedScreen, ...way: [number, number][]) {
  const button = root.querySelector<HTMLElement>('.floating')!
  // Without a place the event happens at the end of the way, which is where the finger is lifted.
  const send = (type: string, [clientX, clientY] = way.at(-1)!) =>
    button.dispatchEvent(new PointerEvent(type, { clientX, clientY, isPrimary: true }))
  send('pointerdown', way[0])
  for (const place of way.slice(1)) send('pointermove', place)
  send('pointerup')
  return button
}

test('the folded menu leaves a button that is dragged without unfolding it', async () => {
  // Gives elements a size, which the test DOM does not compute: 390 wide, from 44 down to 844.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 44, 390, 800))
  const screen = await openScreen('/pages/my/index', { as: 'restaurant' })
  await screen.tap('收起')
  expect(screen.text).not.toContain('会员中心')

  // Past the bottom, left of the middle.
  const button = drag(screen, [70, 600], [120, 700], [180, 900])
  // A browser sends a click after a drag as well, and this one must not unfold the menu.
  await screen.tap(button)
  // Released at x 180, left of the middle at 195, the button goes to the left edge. Its y of 900
  // lies beyond 844, so it is held at 706.
  expect([button.style.top, button.style.left]).toEqual(['706px', '0px'])
  expect(screen.text).not.toContain('会员中心')

  // One pixel of movement is still a tap, so the click that follows unfolds the menu.
  drag(screen, [20, 750], [21, 751])
  await screen.tap(button)
  expect(screen.text).toContain('会员中心')
})
