/*
 * Plays a driver's stop of twelve packages against the backend and checks counts, calls and stored
 * records together. Several tests change the parcel objects that the backend serves, as another
 * phone would, and then let the page read them again. Others hold answers back by promises to fix
 * the order in which a tick and a list of packages arrive; there, loops over `setImmediate` wait
 * until things have got far enough for the next step. After a tick the tests pause for 300 ms,
 * since a tap that follows at once may send nothing.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { goBack } from '@/common/navigation'
import * as locationOn from '@/platform/locationOn'
import * as settings from '@/platform/settings'
import { makeDeliveries } from '../../../../../backend/records/deliveries'

const page = '/pages/saomapeisong/zhuangche'
/**
 * Replaces the whole `navigator`: with a `place` the success callback gets it, without one the
 * failure callback runs, both at once and not later as in a browser.
 */
const here = (place?: object) =>
  vi.stubGlobal('navigator', {
    geolocation: {
      getCurrentPosition: (found: (fix: object) => void, failed: () => void) =>
        place ? found({ coords: place }) : failed(),
    },
  })

test('packages are ticked one by one or all at once, then the stop is delivered where the driver is', async () => {
  const screen = await openScreen(page, { as: 'driver', query: { psid: 15005 } })
  expect(screen.text).toContain('还差 12 件')
  const tick = async () => {
    await screen.tap('莲藕 通货')
    await screen.wait(300)
  }
  await screen.tap('莲藕 通货')
  // The second half of a double tap meets the row that has moved up.
  await screen.tap(screen.root.querySelector('li')!)
  await screen.wait(300)
  expect(screen.text).toContain('还差 11 件')
  await tick()
  // Two calls for three taps: 101 ticks, 100 takes the tick back, and the second half of the
  // double tap has sent nothing.
  expect(screen.sentTo('driver/pointPackage').map(({ state }) => state)).toEqual([101, 100])
  expect(screen.text).toContain('还差 12 件')

  screen.reply('driver/pointPackage', { code: 500, msg: '包裹已退回', data: null })
  await screen.tap('莲藕 通货')
  expect(screen.text).toMatch(/还差 12 件.*包裹已退回/)

  await screen.tap('全部点上')
  await screen.wait(300)
  expect(screen.text).toContain('已点 12/12')
  // The way back from all is there as soon as all are ticked, and gone with the first one taken back.
  await tick()
  expect(screen.text).not.toContain('全部取消')
  await tick()
  expect(screen.text).toContain('全部取消')

  here()
  await screen.tap('送达')
  expect(screen.text).toContain('定位失败，请先授权Velmora获取您的位置信息')
  expect(screen.sentTo('driver/doDeliver')).toEqual([])

  // The answer gets lost on the way: the packages tell that they are delivered.
  here({ longitude: 112.9, latitude: 28.2 })
  screen.reply('driver/doDeliver', 'Bad Gateway')
  // The delivery's answer holds no usable result, so the reading that follows decides. Its single
  // row with `driverState: 1613` makes the page show the stop as delivered.
  const row = { driverState: 1613, state: 101, cpmc: '莲藕' }
  screen.reply('driver/codeList', { code: 200, msg: '', data: [row] })
  await screen.tap('送达')
  expect(screen.sentTo('driver/doDeliver')).toEqual([{ id: '15005', lon: 112.9, lat: 28.2 }])
  expect(screen.text).toContain('已送达')
  expect(screen.text).not.toContain('全部取消')
  // Counted after the delivery, so that earlier ticks do not matter: the tap on a delivered
  // package must add none.
  const ticks = screen.sentTo('driver/pointPackage').length
  await screen.tap('莲藕')
  expect(screen.sentTo('driver/pointPackage')).toHaveLength(ticks)
})

test('a package reported missing stands apart, is left out of a tick for all, and can still be found', async () => {
  const backend = createBackend()
  const stop = backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  // Set before the page opens, on the record that this `backend` serves: 12 packages less 1
  // missing leave 11 to tick.
  stop.parcels[0]!.missing = true
  const screen = await openScreen(page, { as: 'driver', query: { psid: 15005 }, backend })
  expect(screen.text).toMatch(/还差 11 件.*缺货 1 件.*已报缺货/)
  await screen.tap('全部点上')
  await screen.wait(300)
  expect(screen.text).toMatch(/其余点齐.*缺货 1 件.*已点 11\/12/)
  expect(stop.parcels.filter(({ ticked }) => !ticked)).toEqual([stop.parcels[0]])

  // Tapping the missing package ticks it and ends its being missing: 11 + 1 gives 12/12.
  await screen.tap(stop.parcels[0]!.cpmc)
  expect(screen.text).toMatch(/点齐了.*已点 12\/12/)
  expect(screen.text).not.toContain('缺货')
})

test('a missing package that comes back ticked with all others is named', async () => {
  const backend = createBackend()
  const { parcels } = backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  parcels[1]!.missing = true
  const screen = await openScreen(page, {
    as: 'driver',
    query: { psid: 15005 },
    backend,
    answer(response, path) {
      // Runs when the response has already been made, so these values come on top and the next
      // reading finds the missing package ticked after all.
      if (path.endsWith('pointPackageAll'))
        for (const parcel of parcels) Object.assign(parcel, { ticked: true, missing: false })
      return response
    },
  })
  await screen.tap('全部点上')
  await screen.wait(300)
  expect(screen.text).toContain(`已报缺货的也点上了：${parcels[1]!.hjbh}号筐 ${parcels[1]!.cpmc}`)
  expect(screen.text).not.toContain('缺货 1 件')
})

test('a missing package is named, too, if the answer to its report is still on its way', async () => {
  const slow = { isOn: false, list: undefined as (() => void) | undefined }
  const screen = await openScreen(page, {
    as: 'driver',
    query: { psid: 15005 },
    async answer(response, path) {
      // The packages are read on the way back, and arrive once something else was asked.
      if (slow.isOn && !slow.list && path.endsWith('codeList'))
        await new Promise<void>(resolve => {
          slow.list = resolve
        })
      else slow.list?.()
      if (path.endsWith('pointPackageAll'))
        for (const parcel of parcels) Object.assign(parcel, { ticked: true, missing: false })
      return response
    },
  })
  const { parcels } = screen.backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  await screen.tap('报缺货')
  await screen.tap(screen.root.querySelectorAll('li button')[1]!)
  await screen.tap('提交')
  slow.isOn = true
  await goBack()
  // Waits until the list is really held. With an earlier tap the tick for all could be answered
  // first, and nothing might be left to release the list.
  while (!slow.list) await new Promise(setImmediate)
  await screen.tap('全部点上')
  await screen.wait(300)
  expect(screen.text).toContain(`已报缺货的也点上了：${parcels[1]!.hjbh}号筐`)
})

test('a tick that another phone has taken back is gone, and one stored while the packages are read again stays', async () => {
  const slow = { list: undefined as (() => void) | undefined, isOn: false }
  const screen = await openScreen(page, {
    as: 'driver',
    query: { psid: 15005 },
    async answer(response, path) {
      if (!slow.isOn) return response
      // The packages were read before the tick, and arrive before its answer.
      if (path.endsWith('codeList'))
        await new Promise<void>(resolve => {
          slow.list = resolve
        })
      // Lets the list go first and gives the page nine turns of the event loop to take it in; only
      // then does the tick's answer follow. `slow.list` is set by then, as the test taps only
      // after its loop.
      if (path.endsWith('pointPackage')) {
        slow.list!()
        for (let task = 0; task < 9; task++) await new Promise(setImmediate)
      }
      return response
    },
  })
  const { parcels } = screen.backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  await screen.tap(parcels[0]!.cpmc)
  await screen.wait(300)
  // Changed in the record alone: the page still counts 11 until `visibilitychange` makes it read
  // again.
  parcels[0]!.ticked = false
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('还差 12 件')

  await screen.tap(parcels[1]!.cpmc)
  await screen.wait(300)
  // From here the list is read with one tick stored, so it tells of 11 to go. The tap adds a
  // second tick before that list arrives, and 10 must stand.
  slow.isOn = true
  document.dispatchEvent(new Event('visibilitychange'))
  while (!slow.list) await new Promise(setImmediate)
  await screen.tap(parcels[2]!.cpmc)
  await screen.wait(300)
  expect(screen.text).toContain('还差 10 件')
})

test('a tick stays though packages that were read before it, after a lost answer, come later', async () => {
  const late: (() => void)[] = []
  let isSlow = false
  const screen = await openScreen(page, {
    as: 'driver',
    query: { psid: 15005 },
    async answer(response, path) {
      if (!isSlow || !path.endsWith('codeList')) return response
      // Only one list is held; later ones pass, so the page can read again without waiting for
      // `late`.
      isSlow = false
      await new Promise<void>(resolve => late.push(resolve))
      return response
    },
  })
  const { parcels } = screen.backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  screen.reply('driver/pointPackage', 'Bad Gateway')
  isSlow = true
  // Not awaited yet: its reading stays held until `late[0]` is called, so awaiting it here might
  // never end.
  const failed = screen.tap(parcels[0]!.cpmc)
  while (!late.length) await new Promise(setImmediate)
  const ticked = screen.tap(parcels[1]!.cpmc)
  while (!feedback.question) await new Promise(setImmediate)
  feedback.question.answer('')
  // The old list may go only after the tick is stored and its answer has had nine turns to arrive.
  // That list still tells of 12 to go, while 12 - 1 = 11 is right.
  while (!parcels[1]!.ticked) await new Promise(setImmediate)
  for (let task = 0; task < 9; task++) await new Promise(setImmediate)
  late[0]!()
  await Promise.all([failed, ticked])
  await screen.wait(300)
  expect(screen.text).toContain('还差 11 件')
})

test('what is missing at the door is reported from there, and the rest delivered', async () => {
  const screen = await openScreen(page, { as: 'driver', query: { psid: 15005 } })
  const stop = screen.backend
    .keep(makeDeliveries)
    .stops()
    .find(({ id }) => id === 15005)!
  // Changed after opening, so the stop turns to `underWay` while the page is already showing it.
  stop.state = 'underWay'
  await screen.tap('报缺货')
  await screen.tap(screen.root.querySelectorAll('li button')[1]!)
  await screen.tap('提交')
  await goBack()
  await screen.settle()
  expect(screen.text).toMatch(/还差 11 件.*缺货 1 件/)
  await screen.tap('全部点上')
  await screen.wait(300)
  here({ longitude: 112.9, latitude: 28.2 })
  await screen.tap('送达')
  expect(stop.state).toBe('delivered')
  // Place 1 is the package whose button was tapped; -1 would mean that the tick for all had
  // cleared the report.
  expect(stop.parcels.findIndex(({ missing }) => missing)).toBe(1)
})

test('whose phone has its location switched off is led to where it is switched on', async () => {
  const screen = await openScreen(page, { as: 'driver', query: { psid: 15005 } })
  // False just for the first question; after that the real function answers again. `openSettings`
  // is only watched and still runs.
  vi.spyOn(locationOn, 'locationOn').mockResolvedValueOnce(false)
  const opened = vi.spyOn(settings, 'openSettings')
  await screen.tap('送达')
  expect(opened).toHaveBeenCalledWith('location')
  expect(screen.sentTo('driver/doDeliver')).toEqual([])
})
