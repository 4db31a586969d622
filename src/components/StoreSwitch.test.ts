/*
 * Checks which store a user works in, as the switch on a screen shows it and as the service is
 * told. Each test opens a screen with prepared answers, changes something (a tap, a new list, a
 * lost connection, another start) and then compares the shown name with the requests sent to
 * `offlineStoreSelected`. Much hangs on the order of events: answers are delayed, refused or
 * overtaken by the user on purpose. Screens under `/pages/store` hold nothing but the switch; the
 * others are screens of the app.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { h, watch } from 'vue'
import { keepScreen } from '@/app/screens'
import { confirm, feedback } from '@/common/feedback'
import { goBack, openPage } from '@/common/navigation'
import { offlineStoreSelected } from '@/common/offlineStores'
import { getStored } from '@/common/storage'
import StoreSwitch from './StoreSwitch.vue'

/**
 * The third store has no coordinates, so a search for the nearest one has to cope with a store
 * that cannot be measured.
 */
const stores = [
  { offlineStoreId: 6001, offlineStoreName: '河畔自助店', latitude: 28.2, longitude: 112.9 },
  { offlineStoreId: 6002, offlineStoreName: '麓谷自助店', latitude: 28.23, longitude: 112.88 },
  { offlineStoreId: 6003, offlineStoreName: '新开自助店' },
]
afterEach(() => void vi.unstubAllGlobals())

/**
 * About half a kilometre from store 6002 and about four from 6001, so the nearest one is not
 * simply the first in the list.
 */
const beside = { longitude: 112.875, latitude: 28.23 }
test.each([
  ['the nearest store', beside, [{ offlineStoreId: '6002' }]],
  ['the user’s choice', undefined, []],
  ['their choice, if the phone tells roughly where it is,', { ...beside, accuracy: 3000 }, []],
])('whoever has no store yet gets %s', async (_, coords, sent) => {
  // Without `coords` the phone refuses to tell its position. That case and an accuracy of 3000
  // metres must both send no selection and leave the choice to the user.
  const getCurrentPosition = (found: (fix: object) => void, refused: () => void) =>
    coords ? found({ coords }) : refused()
  vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
  keepScreen('/pages/store', { render: () => h(StoreSwitch, { nearest: true }) })
  const screen = await openScreen('/pages/store', {
    as: 'store',
    // A body can be read only once, so the search for store names reads a clone and leaves the
    // response itself usable. None of the stores put in its place is marked as selected.
    answer: async response =>
      (await response.clone().text()).includes('offlineStoreName')
        ? Response.json({ code: 200, data: stores })
        : response,
  })
  // What locates is fetched only now.
  await vi.dynamicImportSettled()
  await screen.wait(3000)
  expect(screen.sentTo('offline/switch/offlineStoreSelected')).toEqual(sent)
  if (!sent.length) expect(screen.text).toContain('切换门店')
})

test('a switch that was made without an answer is shown', async () => {
  const screen = await openScreen('/pages/jinhuodan/fuwu', {
    as: 'manager',
    answer(response, path) {
      // Fetch rejects with a TypeError when the connection fails. The response was already there
      // and is thrown away: the service has made the switch, but the app does not hear of it.
      if (path.endsWith('offlineStoreSelected')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  expect(screen.text).toContain('麓谷自助店')
  expect(screen.text).not.toContain('河畔自助店')
})

test.each([
  ['the store that the start goes back to', {}, '麓谷自助店'],
  ['the store of a task, whatever the start goes back to', { tiyandianid: 6001 }, '河畔自助店'],
])('a page that was faster than the start shows %s', async (_, query, shown) => {
  // The first store is the one selected last, the second that of the membership. The start goes
  // back from 6001 to 6002, unless the page was opened for a task of 6001.
  const [selectStore, membershipStore] = stores
  keepScreen('/pages/store', { render: () => h(StoreSwitch) })
  const screen = await openScreen('/pages/store', {
    as: 'manager',
    data: { 'offline/switch/offlineStore1': { selectStore, membershipStore } },
    query,
  })
  expect(screen.root.querySelector('.store')!.textContent).toContain(shown)
})

test('a till goes back with the start, though somebody is asked something meanwhile', async () => {
  const [selectStore, membershipStore] = stores
  keepScreen('/pages/store', { render: () => h(StoreSwitch, { stays: true }) })
  let lists = 0
  const screen = await openScreen('/pages/store', {
    as: 'manager',
    data: { 'offline/switch/offlineStore1': { selectStore, membershipStore } },
    answer(response, path) {
      // The counter runs for requests of the list alone, since `&&` stops at other paths. The
      // question thus comes up with the second list, and the store may change only after it is
      // answered.
      if (path.endsWith('offlineStoreList') && ++lists === 2) confirm('继续收款吗？')
      return response
    },
  })
  expect(screen.text).toContain('河畔自助店')
  await screen.tap('确定')
  expect(screen.root.querySelector('.store')!.textContent).toContain('麓谷自助店')
})

test.each([
  ['stays there', 6002, []],
  [
    'goes back, once they have bought something in a third one,',
    6003,
    [{ offlineStoreId: '6001' }],
  ],
])(
  'whoever works in another store than that of their membership %s when the app starts again',
  async (_, last, sent) => {
    const [membershipStore] = stores
    const data = { 'offline/switch/offlineStore1': { membershipStore, selectStore: '' } }
    const switched = 'offline/switch/offlineStoreSelected'
    const first = await openScreen('/pages/jinhuodan/fuwu', { as: 'manager', data })
    // With no store selected, the first start takes the user to the store of the membership, 6001.
    // The taps that follow move them to 6002 by their own choice.
    expect(first.sentTo(switched)).toEqual([{ offlineStoreId: '6001' }])
    await first.tap('河畔自助店')
    await first.tap('002--麓谷自助店')
    // With 6002 the last selection is still the store the user chose, and the next start sends
    // nothing. With 6003 it is another one, and the next start returns to 6001.
    await offlineStoreSelected({ offlineStoreId: last, offlineStoreName: '' })
    // The choice is handed to the second start explicitly. `next` lists its own requests only, so
    // an empty list means that this start has switched nothing.
    const stored = { storeChosen: getStored('storeChosen') }
    const next = await openScreen('/pages/jinhuodan/fuwu', { as: 'manager', data, stored })
    expect(next.sentTo(switched)).toEqual(sent)
  },
)

test.each([
  ['whoever chooses a store meanwhile stays there', '青禾联营店', []],
  ['anybody else reads where they are taken', '门店已切换为麓谷自助店', ['6002']],
])('while the start finds the store of a membership slowly, %s', async (_, shown, taken) => {
  const path = 'offline/switch/offlineStore1'
  let asked = 0
  const screen = await openScreen('/pages/jinhuodan/fuwu', {
    as: 'manager',
    answer(response, to) {
      if (!to.endsWith(path)) return response
      const data = { membershipStore: stores[1], selectStore: '' }
      // `asked++` gives 0 the first time, so the first request is refused and a later one gets
      // store 6002. The time between them is when the user can choose.
      return Response.json(asked++ ? { code: 200, data } : { code: 500, msg: '请勿重复操作！' })
    },
  })
  if (!taken.length) {
    await screen.tap('河畔自助店')
    await screen.tap('003--青禾联营店')
  }
  // Selections made so far, such as the user's own tap, are cut off below; what remains was sent
  // by the start during the wait.
  const before = screen.sentTo('offline/switch/offlineStoreSelected').length
  await screen.wait(1000)
  expect(screen.text).toContain(shown)
  const sent = screen.sentTo('offline/switch/offlineStoreSelected').slice(before)
  expect(sent.map(({ offlineStoreId }) => offlineStoreId)).toEqual(taken)
})

test('whoever switches on the way back is not taken to the store of before by a late answer', async () => {
  let late: Promise<unknown> | undefined
  const screen = await openScreen('/pages/jinhuodan/fuwu', {
    as: 'manager',
    async answer(response, path) {
      // `late` is still undefined while the first screen loads, so those lists pass without delay.
      // Once it is set, a list is held back until the toast changes, and the response it then
      // delivers was made before the switch.
      if (path.endsWith('offlineStoreList')) await late
      return response
    },
  })
  const button = () => screen.root.querySelector<HTMLElement>('.store')!
  await screen.tap('河畔自助店')
  await openPage('/pages/my/liulan')
  // Until the switch is told.
  late = new Promise(resolve => watch(() => feedback.toast, resolve, { once: true }))
  await goBack()
  // The tap comes while the list asked for on the way back is still held, so that older answer
  // arrives after the user's choice and must not undo it.
  await screen.tap('002--麓谷自助店')
  expect(button().textContent).toContain('麓谷自助店')
})

// Neither list marks a store as selected. An empty one leaves nothing to choose from, so the user
// is sent to somebody who can add them; three stores call for a choice.
test.each([
  ['whoever works in none is told whom to ask', [], '暂无店员身份，请联系相关人员添加'],
  ['whoever works in several chooses one', stores, '请先选择门店'],
])('without a store, %s', async (_, data, told) => {
  const screen = await openScreen('tiyandianshouhuo', {
    as: 'store',
    data: { 'offline/switch/offlineStoreList': data },
  })
  expect(screen.text).toContain(told)
})

test('that somebody works in no store is not told to whoever signs in next', async () => {
  await openScreen('tiyandianshouhuo', {
    as: 'store',
    data: { 'offline/switch/offlineStoreList': [] },
  })
  const screen = await openScreen('tiyandianshouhuo', {
    as: 'store',
    // Every request fails for the second user, so nothing is known about their stores. The message
    // about having none could only stem from the first user's empty list.
    answer: () => Response.json({ code: 500, msg: '系统繁忙' }),
  })
  expect(screen.text).toContain('请先选择门店')
})

test('stores that were not found are looked for again', async () => {
  keepScreen('/pages/store', { render: () => h(StoreSwitch) })
  let refused = true
  const screen = await openScreen('/pages/store', {
    as: 'store',
    answer: response => (refused ? Response.json({ code: 500, msg: '系统繁忙' }) : response),
  })
  // `answer` reads the variable at each request, so the tap on the retry text is the first to get
  // a real response.
  refused = false
  await screen.tap('门店没有取到，点此重试')
  expect(screen.text).toContain('河畔自助店')
})

test('who goes from one screen to the next within a moment keeps the store', async () => {
  keepScreen('/pages/store', { render: () => h(StoreSwitch) })
  const screen = await openScreen('/pages/store', { as: 'store' })
  await openPage('/pages/my/liulan')
  // The service turns down a request that is repeated too soon. The store already known has to
  // stay on the screen, without an offer to retry.
  screen.reply('offline/switch/offlineStoreList', { code: 500, msg: '请勿重复操作！' })
  await goBack()
  await screen.wait(1000)
  expect(screen.text).toContain('河畔自助店')
  expect(screen.text).not.toContain('重试')
})

test('the store stays while somebody is asked about something of it', async () => {
  const path = 'offline/switch/offlineStoreList'
  // 100 marks the store that is selected and 101 the others: `listOf(0)` selects 河畔自助店,
  // `listOf(1)` 麓谷自助店.
  const listOf = (current: number) =>
    stores.map((store, place) => ({ ...store, selected: place === current ? 100 : 101 }))
  keepScreen('/pages/store', { render: () => h(StoreSwitch) })
  const screen = await openScreen('/pages/store', { as: 'store', data: { [path]: listOf(0) } })
  await openPage('/pages/my/liulan')
  for (let time = 0; time < 2; time++) screen.reply(path, { code: 200, data: listOf(1) })
  await goBack()
  // The new list already names 麓谷自助店, but the question was put while 河畔自助店 was shown. The name may
  // change only after 确定, or the answer would count for another store.
  confirm('保存吗？')
  await screen.settle()
  expect(screen.text).toContain('河畔自助店')
  await screen.tap('确定')
  expect(screen.text).toContain('麓谷自助店')
})

test.each([
  ['a till stays where it stands', true, '河畔自助店', '新开自助店'],
  ['other screens follow, and say so', false, '门店已切换为新开自助店', '河畔自助店'],
])('when the user’s other phone switches the store, %s', async (_, stays, shown, gone) => {
  keepScreen('/pages/store', { render: () => h(StoreSwitch, { stays }) })
  const screen = await openScreen('/pages/store', { as: 'store' })
  await openPage('/pages/my/liulan')
  // The list now marks the third store, though nobody switched on this phone. With `stays` the
  // name on the screen is kept; without it the new store is shown together with a message.
  const data = stores.map((store, place) => ({ ...store, selected: place === 2 ? 100 : 101 }))
  screen.reply('offline/switch/offlineStoreList', { code: 200, data })
  await goBack()
  await screen.settle()
  expect(screen.text).toContain(shown)
  expect(screen.text).not.toContain(gone)
})

// `slice(1)` leaves two stores, neither of them selected, so the user has to choose. `slice(2)`
// leaves only 新开自助店, which is taken without asking, even at a till.
test.each([
  ['chooses another one', false, stores.slice(1), '您已不在河畔自助店', '选择门店'],
  ['chooses another one at the till, too', true, stores.slice(1), '您已不在河畔自助店', '选择门店'],
  ['works at the till of their new one', true, stores.slice(2), '门店已切换为', '新开自助店'],
])(
  'whoever is taken off a store no longer works for it, and %s',
  async (_, stays, data, told, next) => {
    const path = 'offline/switch/offlineStoreList'
    keepScreen('/pages/store', { render: () => h(StoreSwitch, { stays }) })
    const screen = await openScreen('/pages/store', {
      as: 'store',
      data: { [path]: stores.map((store, place) => ({ ...store, selected: place ? 101 : 100 })) },
    })
    const button = () => screen.root.querySelector('.store')!.textContent
    expect(button()).toContain('河畔自助店')
    await openPage('/pages/my/liulan')
    screen.reply(path, { code: 200, data })
    await goBack()
    await screen.settle()
    expect(screen.text).toContain(told)
    expect(button()).toContain(next)
  },
)

test('a store that was switched elsewhere shows once the connection is back, and no word is lost on it before', async () => {
  keepScreen('/pages/store', { render: () => h(StoreSwitch) })
  const screen = await openScreen('/pages/store', { as: 'store' })
  await openPage('/pages/my/liulan')
  screen.network.down = true
  await goBack()
  await screen.settle()
  // The failed request must leave the toast empty: the user did not ask for anything, they merely
  // came back to the screen.
  expect(feedback.toast).toBe('')
  screen.network.down = false
  const data = stores.map((store, place) => ({ ...store, selected: place === 2 ? 100 : 101 }))
  screen.reply('offline/switch/offlineStoreList', { code: 200, data })
  // The browser's own event for a restored connection is enough to fetch the list again; no tap is
  // needed.
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(screen.root.querySelector('.store')!.textContent).toContain('新开自助店')
})
