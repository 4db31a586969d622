/*
 * Opens the address chooser over an otherwise unrelated screen, types and taps as a person would,
 * and checks the searches sent and the address handed to the host. `place` mounts the chooser as
 * an app of its own within the screen's root and opens it by its exposed method; that app is
 * unmounted after each test.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { type App, createApp, h } from 'vue'
import { openScreen as page } from '../useScreen'
import LocationAddress from './locationAddress.vue'

let app: App | undefined
afterEach(() => app?.unmount())

/** Places the chooser over a page, as its hosts do. */
async function place(screen: OpenedScreen, listeners = {}) {
  // biome-ignore lint/suspicious/noExplicitAny: what the chooser exposes.
  let chooser: any
  const keep = (exposed: unknown) => {
    chooser = exposed
  }
  app = createApp(() => h(LocationAddress, { ...listeners, ref: keep }))
  app.provide(page, { query: { value: {} }, visible: { value: true } } as never)
  app.mount(screen.root.appendChild(document.createElement('div')))
  chooser.open()
  await screen.settle()
  return chooser
}

const SEARCH = 'amap/v5/place/text'
const FIELD = '搜索小区、写字楼、街道'

test('one search for the word that the typing ends with, the nearest place first', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  const onChooseLoaction = vi.fn()
  const chooser = await place(screen, { onChooseLoaction })
  // Gives the search its city: the request below carries '长沙市' as its region, while the next test
  // leaves this step out and is asked to choose one.
  await chooser.getGaudMapApi()
  await screen.type(FIELD, '河')
  await screen.wait(1300)
  await screen.type(FIELD, '河畔')
  await screen.wait(1400)
  // '河' had stood for 1300 ms when the typing went on, and was not searched; '河畔' was, within the
  // 1400 ms after it.
  expect(screen.sentTo(SEARCH)).toMatchObject([{ keywords: '河畔', region: '长沙市' }])
  expect(screen.text).toMatch(/河畔 公园 .*m 河畔 花园/)
  await screen.tap('开福区林语路88号')
  expect(onChooseLoaction.mock.calls).toEqual([
    [{ address: '林语路88号', location: '112.9836,28.2041' }],
  ])
})

test('without a city, an empty answer asks for one', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  await place(screen)
  await screen.type(FIELD, '河畔')
  await screen.wait(1400)
  expect(screen.text).toContain('请选择城市后再搜索')
  await screen.tap('定位中')
  await screen.tap('湖南省')
  await screen.tap('长沙市')
  // Choosing the city is enough: the word in the field is searched without being typed again.
  expect(screen.text).toContain('林语路88号')
})

test('a saved address is handed over by its street and its position', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  const onChooseLoaction = vi.fn()
  await place(screen, { onChooseLoaction })
  await screen.tap('林语路88号河畔花园 3 栋 1204')
  expect(onChooseLoaction.mock.calls).toEqual([
    [{ address: '林语路88号河畔花园', location: '112.9836,28.2041' }],
  ])
})
