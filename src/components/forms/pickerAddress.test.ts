/*
 * Runs the address picker in a small app inside a test screen, so that the screen's taps, network
 * and prepared replies reach it. The refs shown and chosen play its host, and closing is seen by
 * shown turning false.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import PickerAddress from './pickerAddress.vue'

test('the wheels behind a new province turn to its own cities and counties, or can be opened again', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  const onConfirm = vi.fn()
  const shown = ref(true)
  const show = (now: boolean) => {
    shown.value = now
  }
  const chosen = ref<string[]>()
  const app = createApp(() =>
    h(PickerAddress, {
      modelValue: shown.value,
      'onUpdate:modelValue': show,
      chosen: chosen.value,
      onConfirm,
    }),
  )
  app.mount(screen.root.appendChild(document.createElement('div')))
  await screen.settle()
  // Without the cities of the new province the wheels would not fit together, so the sheet closes
  // and can be opened again.
  screen.network.down = true
  await screen.tap('广东省')
  expect(shown.value).toBe(false)
  screen.network.down = false
  shown.value = true
  await screen.settle()
  // A wheel that was turned on and back at once.
  screen.reply('merchant/base/city/list', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('湖南省')
  // The first request for the cities was refused as a repeat; this second leaves time for them to
  // arrive all the same.
  await screen.wait(1000)
  await screen.tap('湘潭市')
  await screen.tap('确定')
  // The county wheel was never touched: it follows the city to its first county.
  expect(onConfirm.mock.calls).toEqual([
    [
      {
        province: { AreaId: 430000, AreaName: '湖南省' },
        city: { AreaId: 430300, AreaName: '湘潭市' },
        area: { AreaId: 430302, AreaName: '雨湖区' },
      },
    ],
  ])

  // The next record that it opens for.
  chosen.value = ['430000', '430100', '430104']
  shown.value = true
  await screen.settle()
  await screen.tap('确定')
  expect(onConfirm.mock.lastCall![0].area.AreaName).toBe('岳麓区')

  // A success without a list closes the sheet too, but says why.
  screen.reply('merchant/base/city/list', { code: 200, data: null })
  shown.value = true
  await screen.settle()
  await screen.tap('广东省')
  expect(shown.value).toBe(false)
  expect(screen.text).toContain('没有找到地区')
  app.unmount()
})
