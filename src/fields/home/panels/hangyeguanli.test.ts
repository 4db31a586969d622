/*
 * Tests how industries are reordered, by dragging a grip or with the buttons for top and bottom.
 * The full order is sent as a comma-separated list of hyid values, so the moved industry has to be
 * placed into the list as the service has it now; otherwise a colleague's order would be undone.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { reportCalls } from '@/common/requests'

afterEach(() => void vi.restoreAllMocks())

test('an industry that is dragged by its grip takes its new place', async () => {
  const screen = await openScreen('hangyeguanli')
  // The mock sits on the prototype, so all elements report the same box until afterEach restores
  // the real method.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 390, 660))
  const grip = screen.root.querySelector('.grip')!
  const finger = async (type: string, clientY: number) => {
    grip.dispatchEvent(new PointerEvent(type, { bubbles: true, isPrimary: true, clientY }))
    await screen.settle()
  }
  await finger('pointerdown', 20)
  for (const y of [60, 90, 130]) await finger('pointermove', y)
  await finger('pointerup', 130)
  expect(screen.text).toMatch(/餐饮.*桶装水.*生鲜/)
  expect(screen.sentTo('offline/sortIndustry')).toHaveLength(1)

  // The release itself is no tap; the next one is.
  await screen.wait(200)
  await screen.tap('置顶', 2)
  expect(screen.sentTo('offline/sortIndustry')).toHaveLength(2)
})

test('an industry that is moved leaves the others where a colleague has put them', async () => {
  const screen = await openScreen('hangyeguanli')
  const sent = () => screen.sentTo('offline/sortIndustry').at(-1)!.hyids.split(',')
  await screen.tap('置顶', 1)
  const [first, second, third, ...others] = sent()
  // Saves another order past the open screen, which still shows the old one. From c, a, b and the
  // rest, moving a to the bottom must give c, b, the rest, a.
  await reportCalls.post('/offline/sortIndustry', {
    hyids: [third, first, second, ...others].join(),
  })
  await screen.tap('置底', 0)
  expect(sent()).toEqual([third, second, ...others, first])
})

test('two industries of one name stay two when another one is moved', async () => {
  const names = ['生鲜', '餐饮', '餐饮', '酒店']
  const data = names.map((name, place) => ({ hyid: place + 1, name }))
  const screen = await openScreen('hangyeguanli', { data: { queryTopBarDisplayOrNot: data } })
  await screen.tap('置底', 0)
  // Matching by name instead of hyid would merge the two 餐饮 into one and leave three rows.
  expect(screen.root.querySelectorAll('li')).toHaveLength(4)
})

test('an order is not saved on top of a list that came back empty', async () => {
  const screen = await openScreen('hangyeguanli')
  screen.reply('queryTopBarDisplayOrNot', { code: 200, msg: '' })
  await screen.tap('置底', 0)
  expect(screen.text).toContain('顺序没有保存')
  expect(screen.sentTo('offline/sortIndustry')).toEqual([])
})
