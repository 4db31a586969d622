/*
 * Drives the map's choice of a place on a simulated screen and network. Tests of `choosePlace`
 * keep its promise and await it only at the end, since it resolves when a button is tapped or the
 * page is left. The last test covers `openPlace` inside a mini program, where a faked `wx` takes
 * the call.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'
import { choosePlace, openPlace } from './place'

const start = { lon: 112.9, lat: 28.2 }

const name = '湖南省长沙市岳麓区麓谷大道27号湘味小馆(麓谷店)'

// The address depends on the network, the position does not: offline, 确定 still returns `start`,
// with an empty address. 取消 gives null rather than the start.
test.each([
  ['确定', false, { ...start, address: name }],
  ['确定', true, { ...start, address: '' }],
  ['取消', false, null],
])('a place on the map: %s, without a network: %s', async (button, down, expected) => {
  const screen = await openScreen('/pages/nowhere')
  screen.network.down = down
  const choice = choosePlace(start)
  await screen.settle()
  expect(screen.text).toContain('选择位置')
  await screen.tap(button)
  expect(await choice).toEqual(expected)
  expect(screen.text).not.toContain('选择位置')
})

test.each([
  [[start]],
  // Nothing is chosen yet.
  [[undefined, start]],
] as const)('a place found by its name in the city that is shown: %j', async shown => {
  // In the second case only `view` is given, yet the search must still be limited to 长沙市, the city
  // on the map.
  const screen = await openScreen('/pages/nowhere')
  const choice = choosePlace(...shown)
  await screen.settle()
  await screen.tap(screen.root.querySelector('[aria-label=搜索地点]')!)
  await screen.type('搜索小区、写字楼、街道', '洞井')
  expect(screen.sentTo('amap/v5/place/text')).toMatchObject([
    { keywords: '洞井', region: '长沙市' },
  ])
  await screen.tap('洞井市场')
  await screen.tap('确定')
  expect(await choice).toEqual({
    lon: 113.0162,
    lat: 28.1018,
    address: '湖南省长沙市雨花区洞井路45号洞井市场',
  })
})

test('leaving the page leaves the choice', async () => {
  const screen = await openScreen('/pages/nowhere')
  const choice = choosePlace()
  await screen.settle()
  expect(screen.text).toContain('选择位置')
  await openPage('/pages/elsewhere')
  expect(await choice).toBeNull()
})

test("a mini program, which opens no map's page, shows a place on WeChat's own map", async () => {
  const openLocation = vi.fn()
  // `runtime` reads the user agent at each call, so this stub is enough to send `openPlace` down
  // the mini program's branch.
  vi.stubGlobal('navigator', { ...navigator, userAgent: 'MicroMessenger/8 miniProgram' })
  vi.stubGlobal('wx', { config() {}, ready: (run: () => void) => run(), error() {}, openLocation })
  const screen = await openScreen('/pages/nowhere')
  openPlace(start, '麓谷店', name)
  // `openPlace` returns nothing to await, and it loads the WeChat map by a dynamic import, so the
  // test has to wait for that import itself.
  await vi.dynamicImportSettled()
  await screen.settle()
  const shown = { longitude: start.lon, latitude: start.lat, name: '麓谷店', address: name }
  expect(openLocation).toHaveBeenCalledWith(expect.objectContaining(shown))
})
