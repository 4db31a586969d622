/*
 * Starts the home page against a simulated backend and checks what it shows, which requests it
 * sends and where its taps lead. A test opens the screen, acts on it, then compares the visible
 * text, the page stack or the recorded request bodies. Much of it concerns the place for which
 * shops are requested: a position fix, the last known place, or the chosen store. Answers are
 * altered through `data`, `answer` or a queued `reply`, and variables read inside these callbacks
 * let a test change the world while the page is open.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { goBack, pageStack, topPage } from '@/common/navigation'
import { reportService } from '@/common/requests'
import { getStored } from '@/common/storage'

const HOME = '/pages/index/index_xinban'
/**
 * Bodies of the shop list requests in the order they were sent, so `.at(-1)` is the latest one.
 */
const shopsAsked = (screen: Awaited<ReturnType<typeof openScreen>>) =>
  screen.sentTo('ShoppingRecommend/GetNewShouYe')

test('shows the industries, the own store and the shops around the user', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant' })
  expect(screen.text).toContain('食品生鲜 生鲜 餐饮 桶装水')
  expect(screen.text).toContain('附近 餐饮 桶装水 百货')
  expect(screen.text).toContain('河畔自助店 春晖街道林语路 88 号')
  // Nobody knows where the user is: shops are told as far only from their own place.
  expect(screen.text).not.toMatch(/\d公里/)

  // The index 1 takes the second match, the tab above the shops. The first match is the industry
  // entry, which opens another page.
  await screen.tap('酒店', 1)
  // Another industry has to start at page 1 again, or its first shops would be skipped.
  expect(shopsAsked(screen).at(-1)).toMatchObject({ pageNum: 1, pageSize: 5, hyid: 3 })
  expect(screen.text).toContain('春晖酒店')
  expect(screen.text).not.toContain('麦香烘焙')
})

// The ids are expected as strings: `toMatchObject` tells '70' from 70, so a number left in the
// page's query would fail here.
test.each([
  ['生鲜', '/pages/pinlei/fenlei2', { hyid: '1', name: '生鲜' }],
  ['打车', '/pages/webViewFives/dache', { vipid: '5001', tel: '13800000001' }],
  ['桶装水', '/pages/bottledWater/bottledWater', { hyid: '70', name: '桶装水' }],
  ['餐饮', '/pages/IndustrywideTemplates/IndustrywideTemplates', { hyid: '2', name: '餐饮' }],
])('opens the industry %s', async (name, address, query) => {
  const screen = await openScreen(HOME, { as: 'restaurant' })
  await screen.tap(name)
  expect(pageStack.pages.map(page => page.address)).toEqual([HOME, address])
  expect(pageStack.pages.at(-1)).toMatchObject({ query })
})

test('the advert of a self-service store leads into the store, not to a front without goods', async () => {
  // The industry list has the id as the number 10 and the advert has it as the string '10'. The
  // advert still has to lead to the self-service page.
  const data = {
    'offline/GetHanderAllIndustry': [{ list: [{ hyid: 10, name: '自助店' }] }],
    'offline/advertisement/query': [{ merchantId: 2101, tradeId: '10', img1: 'store.png' }],
  }
  const screen = await openScreen(HOME, { as: 'restaurant', data })
  await screen.tap(screen.root.querySelector('.banners img')!)
  expect(topPage.value!.address).toBe('/pages/pinlei/selfServiceStore')
})

test('a failed list of shops says so', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant' })
  // A queued reply serves one request. The tab therefore fails once, and the reload further down
  // gets the backend's normal answer.
  screen.reply('ShoppingRecommend/GetNewShouYe', { code: 500, msg: '请先登录', data: null })
  await screen.tap('桶装水', 1)
  expect(screen.text).toContain('数据加载失败')
  // The server's own message must stay hidden behind the page's general wording.
  expect(screen.text).not.toContain('请先登录')
  await screen.tap('重新加载')
  expect(screen.text).toContain('湘江水站')
})

test('whoever opens the app again elsewhere sees the shops there', async () => {
  // Read anew at each position request, so assigning it moves the user, and undefined makes the
  // lookup fail.
  let coords: object | undefined = { longitude: 112.94, latitude: 28.23 }
  const getCurrentPosition = (found: (fix: object) => void, failed: () => void) =>
    coords ? found({ coords }) : failed()
  // Spreading `navigator` copies own properties only, while its getters sit on the prototype.
  // Without the explicit `userAgent`, code that reads it would get undefined.
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', geolocation: { getCurrentPosition } })
  const screen = await openScreen(HOME, { as: 'member' })
  const comeBack = async () => {
    // Eleven minutes pass before the return, and the visibility event is what tells the page about
    // it.
    await screen.wait(11 * 60_000)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.wait(1000)
    return Number(shopsAsked(screen).at(-1).longitude)
  }
  coords = { longitude: 113.13, latitude: 27.83 }
  // With one decimal of precision the difference must stay below 0.05. The first place, 112.94, is
  // 0.19 away and would fail.
  expect(await comeBack()).toBeCloseTo(113.13, 1)
  // Where they were last seen is closer than the middle of the platform's city.
  coords = undefined
  expect(await comeBack()).toBeCloseTo(113.13, 1)
})

test('whoever has chosen another store sees the shops near it, also after pulling them down', async () => {
  let data: object | undefined
  const screen = await openScreen(HOME, {
    as: 'restaurant',
    // While `data` is unset the real store answer passes through. Once it is set, the next
    // `myCommunity` request reports the other store.
    answer: (response, path) =>
      data && path.endsWith('myCommunity') ? Response.json({ code: 200, data }) : response,
  })
  await screen.tap('餐饮')
  data = { selectStore: '1', storeName: '湘江自助店', longitude: 113.5, latitude: 28.9 }
  await goBack()
  await screen.settle()
  // The pull gesture is not played. The event is emitted on the Vue instance that hangs on the
  // element.
  const pull = screen.root.querySelector('.van-pull-refresh') as unknown as {
    __vueParentComponent: { emit(event: string): void }
  }
  const asked = shopsAsked(screen).length
  pull.__vueParentComponent.emit('refresh')
  await screen.settle()
  const near = { longitude: '113.5', latitude: '28.9' }
  // The slice begins with the last request before the pull. If three had been sent by then, it
  // holds the third and the fourth. Array lengths must match too, so the pull may send exactly one
  // request.
  expect(shopsAsked(screen).slice(asked - 1)).toMatchObject([near, near])
})

test('whoever has bought at another store finds their own one again at the next start', async () => {
  const { backend } = await openScreen(HOME, { as: 'member' })
  await reportService.form('offline/switch/offlineStoreSelected', { offlineStoreId: 6003 })
  // Handing over the same backend keeps the switch to store 6003, so this start has to undo it
  // rather than find a fresh state.
  const screen = await openScreen(HOME, { as: 'member', backend })
  await screen.tap('换一家')
  // There the nearest stores are one tap away.
  expect(topPage.value!.address).toBe('/pages/ditutiyandian/ditutiyandian')
  await goBack()
  expect(screen.text).toContain('换一家 河畔自助店')
})

test.each([
  ['a tap', (screen: OpenedScreen) => screen.tap('门店没有加载出来，重试')],
  ['the network', () => dispatchEvent(new Event('online'))],
])(
  'whoever has a store is not told to choose one because its answer was lost: %s brings it',
  async (_, bring) => {
    let isLost = true
    const screen = await openScreen(HOME, {
      as: 'member',
      answer(response, path) {
        // `fetch` rejects with a TypeError when the network fails, so the page meets a lost answer
        // here and not a refusal.
        if (isLost && path.endsWith('myCommunity')) throw new TypeError('Failed to fetch')
        return response
      },
    })
    expect(screen.text).not.toContain('选择门店')
    isLost = false
    await bring(screen)
    await screen.settle()
    expect(screen.text).toContain('换一家 河畔自助店')
  },
)

test('the popup advert opens once', async () => {
  const screen = await openScreen(HOME, { as: 'member' })
  await screen.tap(screen.root.querySelector('.posters [aria-label=关闭]')!)
  // The event makes the page look at its adverts again after the popup was closed. The closed
  // popup stays in the DOM, hidden by its style, so a missing element would fail as well.
  pageEvents.emit('arcBlazer', 100)
  await screen.settle()
  expect(screen.sentTo('offline/advertisement/query')).toHaveLength(2)
  expect(screen.root.querySelector('.posters')).toHaveProperty('style.display', 'none')
})

// The wrong shapes go from the outside in: no array at all, then an array with a null entry, a
// `list` that is text, and a `list` holding null.
test.each([{ of: {} }, { of: '维护中' }, { of: [null, { list: '无' }, { list: [null] }] }])(
  'wrong industries ($of) shut it neither now nor at the next start',
  async ({ of: data }) => {
    const answer = (response: Response, path: string) =>
      path.endsWith('GetHanderAllIndustry') ? Response.json({ code: 200, msg: '', data }) : response
    expect((await openScreen(HOME, { answer })).text).toContain('附近 餐饮')
    // Nothing or an array may be stored. A wrong shape kept here would come back at the next
    // start.
    expect(getStored('hangye') ?? []).toBeInstanceOf(Array)
    // Now the wrong value is in storage from the beginning, as if an earlier start had saved it.
    const next = await openScreen(HOME, { answer, stored: { hangye: data } })
    expect(next.text).toContain('附近 餐饮')
  },
)
