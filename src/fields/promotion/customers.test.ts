import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'

const articles = (root: Element) =>
  [...root.querySelectorAll('article')].map(one => one.textContent!.replaceAll(/\s+/g, ' '))

test('customers of the pool are found by region and name together, and on the map where they are', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const page = '/pages/xuanchuantuiguangyuangongduan/kehuchi'
  const screen = await openScreen(page, { as: 'sales' })
  // The counts stand in brackets, so (6) becomes 6; the first belongs to the whole pool and must
  // equal the sum of the regions.
  const [all, ...regions] = [...screen.root.querySelectorAll('.van-sidebar-item small')].map(one =>
    Number(one.textContent!.slice(1, -1)),
  )
  expect(all).toBe(regions.reduce((sum, count) => sum + count))
  await screen.tap('天心区 (6)')
  await screen.type('输入商家名称搜索', '咖啡')
  await screen.tap('搜索')
  expect(articles(screen.root)).toEqual([expect.stringMatching(/书院咖啡天心区书院路 .*咖啡茶吧/)])
  await screen.tap(screen.root.querySelector('[aria-label=导航]')!)
  // The address is decoded first because the comma between longitude and latitude may be escaped
  // in it.
  expect(decodeURIComponent(String(open.mock.calls[0]![0]))).toContain('112.9763,28.1664')
})

test('a promoter sees the customers within so many kilometres, and how far each is', async () => {
  const coords = { longitude: 112.9721, latitude: 28.1698 }
  const getCurrentPosition = (found: (fix: object) => void) => found({ coords })
  const { userAgent, platform } = navigator
  // The stub replaces the whole navigator, so the two values read above are carried over.
  vi.stubGlobal('navigator', { userAgent, platform, geolocation: { getCurrentPosition } })
  const screen = await openScreen('/pages/grounddetail/grounddetail', { as: 'sales' })
  await screen.type('范围', '1')
  await screen.type('客户名称', '馆')
  await screen.tap('请选择所在城市')
  await screen.tap('天心区')
  expect(articles(screen.root)).toEqual([expect.stringMatching(/^书院家常菜馆.* 0.66公里/)]) // The keys of a phone's digits have no Enter.
  await screen.type('范围', '2')
  const pull = screen.root.querySelector('.van-pull-refresh') as unknown as {
    __vueParentComponent: { emit(event: string): void }
  }
  // Emits the component's own event in place of a pulling gesture.
  pull.__vueParentComponent.emit('refresh')
  await screen.settle()
  const distances = screen.sentTo('promotion/getpPeripheryPeople').map(({ distance }) => distance)
  // Three requests in all: name and district narrow the list without a further one.
  expect(distances).toEqual(['500', '1', '2'])
})
