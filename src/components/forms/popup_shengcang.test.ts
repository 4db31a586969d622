/*
 * Mounts the two picker popups on a test screen and drives them by taps and typing. `place` passes
 * the listeners as `onSelect_…` props and hands back what the picker exposes, on which the tests
 * call `open` or read `data_list`. What was asked of the service is read from `screen.sentTo`,
 * what was chosen from the mocked listeners.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { type Component, createApp, h } from 'vue'
import Merchants from './popup_shengcang_merchants.vue'
import Stores from './popup_shengcang_stores.vue'

/** Puts a picker on a screen, its sheet closed. */
async function place(component: Component, events: object) {
  const screen = await openScreen('/pages/nowhere')
  // biome-ignore lint/suspicious/noExplicitAny: each picker exposes operations of its own.
  let picker: any
  // A function as `ref`: Vue calls it while mounting, so `picker` is filled before `place` returns
  // it.
  const keep = (exposed: unknown) => {
    picker = exposed
  }
  const place = screen.root.appendChild(document.createElement('div'))
  createApp(() => h(component, { ...events, ref: keep })).mount(place)
  await screen.settle()
  return { screen, picker }
}

test('a search for merchants starts again at the first page', async () => {
  const onSelect_item = vi.fn()
  const { screen, picker } = await place(Merchants, { onSelect_item })
  picker.open()
  await screen.settle()
  await screen.tap('加载更多')
  await screen.type('', '橘洲水站')
  await screen.tap('搜索')
  expect(screen.sentTo('IncreaseInventory/StockChecks/SelectSh')).toEqual([
    { shName: '', pageNum: 1, pageSize: 20 },
    { shName: '', pageNum: 2, pageSize: 20 },
    { shName: '橘洲水站', pageNum: 1, pageSize: 20 },
  ])
  await screen.tap('橘洲水站 8 店')
  expect(onSelect_item).toHaveBeenCalledWith(
    expect.objectContaining({ merchantId: 3108, name: '橘洲水站 8 店' }),
  )
})

test('stores are there before the sheet opens, and are searched by name', async () => {
  const onSelect_items = vi.fn()
  const { screen, picker } = await place(Stores, { onSelect_items })
  const listed = () => picker.data_list.map((store: { serialNum: string }) => store.serialNum)
  expect(listed()).toEqual(['001', '002', '003'])

  picker.open()
  await screen.settle()
  // The requests sent so far are the base, as a search without a name must add none.
  const asked = screen.sentTo('offline/switch/offlineStoreList').length
  await screen.tap('搜索')
  expect(screen.text).toContain('请输入要搜索的自助店名称')
  expect(screen.sentTo('offline/switch/offlineStoreList')).toHaveLength(asked)

  await screen.type('输入自助店名称搜索', '麓谷')
  await screen.tap('搜索')
  expect(listed()).toEqual(['002'])
  await screen.type('输入自助店名称搜索', '')
  // The search has left only 002, so 003 can be tapped below only if emptying the field and
  // leaving it brings the others back.
  screen.root.querySelector('input')!.dispatchEvent(new FocusEvent('blur'))
  await screen.settle()
  await screen.tap('003--青禾联营店')
  expect(onSelect_items.mock.calls[0]![0]).toMatchObject({ offlineStoreId: 6003 })
})
