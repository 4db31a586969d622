/*
 * Checks the letters that cities are sorted under, then the city page itself: a tap is announced
 * as an event, and the city joins the recent ones.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { initialOf } from '@/common/initials'
import * as device from '@/platform/position'

test('cities stand under the letters that they are looked for', () => {
  const cities = ['阿坝', '长沙市', '重庆市', '厦门市', '湘潭市', '株洲市', '六安市']
  // Several first characters have two readings: 长, 重 and 厦 must give C, C and X here, not Z, Z and
  // S.
  expect(cities.map(initialOf).join('')).toBe('ACCXXZL')
})

test('a tapped city is announced and stands among the recent ones from then on', async () => {
  vi.spyOn(device, 'position').mockResolvedValue({ lon: 112.97, lat: 28.19 })
  const screen = await openScreen('/pages/chengshiliebiao/chengshiliebiao', { as: 'restaurant' })
  const hear = vi.fn()
  pageEvents.on('data', hear)
  expect(screen.text).toContain('长沙市 定位成功')
  await screen.type('输入城市名称进行搜索', '成都')
  expect(screen.text).not.toContain('广州市')
  await screen.tap('成都市')
  expect(hear.mock.calls).toEqual([[{ city: '成都市' }]])
  await screen.type('输入城市名称进行搜索', '')
  await screen.tap('广州市')
  await screen.tap('成都市')
  // 成都市 was tapped twice, yet stands once, and in front.
  expect(screen.text).toContain('最近访问 成都市 广州市 ')
})
