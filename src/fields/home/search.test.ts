/*
 * Uses the search page as a visitor does and checks the requests it sends, the text it shows and
 * the pages it opens. Most tests begin with open, which signs in as one account and can fill the
 * device's storage, go on with search, and read the general searches sent from asked, the latest
 * one last. Position, network, time and speech recognition are replaced where a test depends on
 * them. A prepared reply must be in place before the step that asks for it.
 */
import { locateAt } from '@tests/locateAt'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { feedback } from '@/common/feedback'
import * as location from '@/common/location'
import { openPage, topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { commit } from '@/state'

/**
 * The tests find the field by this hint, so a new wording on the page has to be repeated here.
 */
const FIELD = 'Velmora·新鲜好货，准时到店'
const open = (stored = {}) => openScreen('/pages/pinlei/dinesousuo', { as: 'restaurant', stored })

async function search(screen: OpenedScreen, keyword: string) {
  await screen.type(FIELD, keyword)
  await screen.tap('搜索')
}
const asked = (screen: OpenedScreen) => screen.sentTo('allOrder/overallSearch')
const button = (screen: OpenedScreen, name: string) =>
  screen.root.querySelector(`[aria-label="${name}"]`)!

test('one request for each pause in typing; the word stands out in what it finds', async () => {
  const screen = await open({ dineValue: ['牛肉面', '鸡蛋'] })
  await screen.type(FIELD, '牛')
  // 400 ms are too short a pause for a request, 800 ms are enough. Typing replaces the text, so
  // the one keyword sent is 肉 and not 牛肉.
  await screen.wait(400)
  await screen.type(FIELD, '肉')
  await screen.wait(800)
  expect(screen.sentTo('allOrder/search').map(({ keyword }) => keyword)).toEqual(['肉'])
  // The word stands out wherever it is, and markup is text like any other.
  const [earlier] = screen.root.querySelectorAll('li')
  // Comments that the rendering leaves in the markup are cut out first, since they could stand
  // between 牛 and the mark.
  expect(earlier!.innerHTML.replace(/<!--.*?-->/g, '')).toContain('牛<mark')
  expect(screen.text).not.toContain('鸡蛋')
  // The spaces come from reading the marked part as a piece of its own; the name itself has none.
  expect(screen.text).toContain('老周鲜 肉 铺')

  const reply = (name: string) => ({ code: 200, data: { product: [{ name }], merchant: null } })
  screen.reply('allOrder/search', reply('<b>鱼</b>'))
  await screen.type(FIELD, '鱼')
  await screen.wait(800)
  // The tags are visible as text. Had the name been inserted as markup, they would be missing
  // here.
  expect(screen.text).toContain('<b> 鱼 </b>')
})

test('a reply that comes after the user has typed on is dropped', async () => {
  const screen = await open()
  // Taken before the stub is set. Inside the stub the global name would mean the stub itself,
  // which would then call itself without end.
  const { fetch } = globalThis
  let answer = () => {}
  const held = new Promise<void>(resolve => {
    answer = resolve
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    // The quotation marks match the whole keyword in the JSON body. The reply for 鸡 is held back
    // while the one for 鱼 passes, so the answers arrive in the opposite order of the requests.
    if (String(init.body).includes('"鸡"')) await held
    return reply
  })
  await screen.type(FIELD, '鸡')
  await screen.wait(800)
  await screen.type(FIELD, '鱼')
  await screen.wait(800)
  // The older reply is let through when 鱼 is already on show. It must not replace those results.
  answer()
  await screen.settle()
  expect(screen.text).toContain('水产')
  expect(screen.text).not.toContain('土')
})

test('the history keeps each word once, the newest first', async () => {
  const screen = await open()
  await search(screen, '')
  expect(screen.text).toContain('请输入搜索内容')
  // The third search repeats the first word, which moves to the front instead of being listed
  // twice. The slash is dropped, so 斤/份 is kept as 斤份.
  for (const word of ['鸡蛋', '斤/份', '鸡蛋']) {
    await search(screen, word)
    await screen.tap(button(screen, '返回'))
  }
  expect(getStored('dineValue')).toEqual(['鸡蛋', '斤份'])
  expect(screen.text).toContain('搜索历史 鸡蛋 斤份')
  await screen.tap(button(screen, '清空搜索历史'))
  // Cancelling must leave the history alone; the second attempt agrees and empties both the page
  // and the storage.
  await screen.tap('取消')
  expect(screen.text).toContain('搜索历史')
  await screen.tap(button(screen, '清空搜索历史'))
  await screen.tap('确定')
  expect(screen.text).not.toContain('搜索历史')
  expect(getStored('dineValue')).toEqual([])
})

test('order and filters travel with the search', async () => {
  const screen = await open()
  await search(screen, '肉')
  // Whatever isn't chosen is sent as an empty string, and the page numbers go out as text.
  expect(asked(screen).at(-1)).toMatchObject({
    keyword: '肉',
    distanceSort: '',
    vipPriceSort: '',
    discountSort: '',
    tradeId: '',
    sfby: '',
    pageNum: '1',
    pageSize: '10',
  })
  await screen.tap('排序')
  await screen.tap('价格从高到低')
  await screen.tap('筛选')
  // The chips are picked by position. The second child of its group chooses industry 1, and the
  // last chip of all is free delivery, sent as sfby 100.
  await screen.tap(screen.root.querySelector('.chips button:nth-child(2)')!)
  await screen.tap([...screen.root.querySelectorAll('.chips button')].at(-1)!)
  expect(asked(screen).at(-1)).toMatchObject({
    distanceSort: '',
    vipPriceSort: '2',
    tradeId: '1',
    sfby: '100',
  })
})

test('the first search is placed at the device, later ones at the own store', async () => {
  const screen = await open()
  await search(screen, '牛肉')
  pageEvents.emit('refreshsousuo')
  await screen.settle()
  // The first longitude is that of the device. The refresh repeats the search from the place of
  // the store, so the same word is asked for with another position.
  expect(asked(screen).map(({ longitude }) => longitude)).toEqual(['112.976441', '112.9836'])
  // One visit makes one hot word.
  await search(screen, '鸡蛋')
  expect(screen.sentTo('allOrder/addHotWord')).toEqual([{ keyword: '牛肉' }])
  // Going back to the start ends the visit, so 鸡蛋, which added nothing before, now counts as a hot
  // word.
  await screen.tap(button(screen, '返回'))
  await search(screen, '鸡蛋')
  expect(screen.sentTo('allOrder/addHotWord')).toEqual([{ keyword: '牛肉' }, { keyword: '鸡蛋' }])
})

test('whoever is faster than the phone finds itself searches where it was last', async () => {
  // This promise never settles, so the phone is still looking for its position when the search
  // begins.
  const locate = vi.spyOn(location, 'locate').mockReturnValue(new Promise(() => {}))
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  // The longitude stands before the latitude here. The value is set before the search page opens,
  // so that the page finds it as the last known position.
  commit('getLatOrlongitude', '113.1|28.3')
  await openPage('/pages/pinlei/dinesousuo')
  await screen.settle()
  await search(screen, '牛肉')
  expect(asked(screen)).toMatchObject([{ longitude: '113.1', latitude: '28.3' }])
  locate.mockRestore()
})

test('an industry is looked through without a keyword, on its own tab', async () => {
  const screen = await open()
  await screen.tap('餐饮')
  expect(screen.sentTo('allOrder/merchantSearch')).toMatchObject([{ keyword: '', tradeId: '2' }])
  await screen.tap('生鲜')
  // Changing the tab alone asks for no fresh goods while 餐饮 is the chosen industry. That takes the
  // choice of 生鲜 in the filter below.
  expect(screen.sentTo('allOrder/freshSearch')).toEqual([])
  await screen.tap('餐饮')
  // The names of industries also stand on the tabs, so the search is limited to the chips.
  const industry = (name: string) =>
    [...screen.root.querySelectorAll('.chips button')].find(one => one.textContent!.includes(name))!
  await screen.tap(industry('生鲜'))
  expect(screen.sentTo('allOrder/freshSearch')).toMatchObject([{ keyword: '', tradeId: '1' }])
  await screen.tap(industry('餐饮'))
  await screen.tap('确定')
  await screen.tap('湘味小馆')
  expect(topPage.value).toMatchObject({
    address: '/pages/dinedianpuIndex/dianpuIndex',
    query: { shid: '2201', hyid: '2' },
  })
})

test('found goods that have no price for members name none, though it comes as 0.00', async () => {
  const screen = await open()
  // The text '0.00' is truthy. A check for a missing value alone would show a price of 0 for
  // members.
  const goods = { cpId: 1, name: '上海青', vipPrice: '0.00', price: '3.50' }
  screen.reply('allOrder/overallSearch', { code: 200, data: { fresh: [goods] } })
  await search(screen, '上海青')
  expect(screen.text).toContain('原价 ￥3.5')
  expect(screen.text).not.toContain('会员价')
})

test('a taxi is called, not looked for', async () => {
  const screen = await open()
  await screen.tap('打车')
  expect(topPage.value!.address).toBe('/pages/webViewFives/dache')
})

test('a proposed word that the industry looked through before lacks is found everywhere by a tap', async () => {
  const screen = await open()
  await screen.tap('酒店')
  await screen.tap(button(screen, '返回'))
  await screen.tap('上海青')
  // The industry 酒店 still holds after the way back, and it has no such goods. The tap below
  // repeats the word with an empty tradeId.
  expect(screen.text).toContain('所选的范围里没有找到')
  await screen.tap('在全部结果里找')
  // The list holds a single general search, so the narrower one before it went to another service.
  expect(asked(screen)).toMatchObject([{ keyword: '上海青', tradeId: '' }])
  expect(screen.text).toContain('会员价')
})

test.each([
  ['牛肉粉', '2202', '牛肉粉'],
  ['老长沙', '2202', undefined],
])('the front of a merchant found by %s looks for goods only', async (word, shid, keywords) => {
  const screen = await open()
  await search(screen, word)
  await screen.tap('老长沙米粉')
  // 牛肉粉 names goods, so the merchant's page opens with that word. 老长沙 is part of the merchant's
  // own name and would find nothing among its goods, so it is not passed on.
  expect(topPage.value!.query).toEqual({ shid, hyid: '2', ...(keywords && { keywords }) })
})

// A goods number in the hit must not turn it into goods. With or without one, the tap opens
// merchant 2202.
test.each([null, 10002])('a merchant with the goods number %s is a merchant', async cpId => {
  const screen = await open()
  const hit = { merchantId: 2202, tradeId: 2, name: '老长沙米粉', cpId }
  screen.reply('allOrder/overallSearch', { code: 200, data: { merchant: [hit], fresh: null } })
  await search(screen, '米粉')
  await screen.tap('老长沙米粉')
  expect(topPage.value!.query).toMatchObject({ shid: '2202' })
})

test('a supplier of fresh produce that was found sells into the fresh cart', async () => {
  const screen = await open()
  await search(screen, '老周')
  await screen.tap('老周鲜肉铺')
  // Merchants of restaurant food open at another address in the tests above.
  expect(topPage.value!.address).toBe('/pages/jinhuodan/dianpuIndex')
})

test('a self-service store that was found opens as a store', async () => {
  // The stored list of industries gives 自助店 the id 10.
  const list = [{ hyid: 10, name: '自助店' }]
  const screen = await open({ hangye: [{ list }] })
  await search(screen, '邻鲜')
  await screen.tap('邻鲜自助店')
  expect(topPage.value!.address).toBe('/pages/pinlei/selfServiceStore')
})

test('the way back leads to the start of the page first, and keeps the filter', async () => {
  // The search page is opened on top of another one, so that the last step back has somewhere to
  // lead.
  const screen = await openScreen('/pages/nowhere')
  await openPage('/pages/pinlei/dinesousuo')
  await screen.settle()
  await search(screen, '肉')
  await screen.tap('筛选')
  await screen.tap([...screen.root.querySelectorAll('.chips button')].at(-1)!)
  await screen.tap('确定')
  // The button says what holds.
  await screen.tap('包邮')
  // The tap before has opened the filter, so the first step back closes it and the results stay.
  // The second step leads from the results to the start of the page, and neither leaves the page.
  await screen.wayBack()
  expect(screen.text).not.toContain('大家都在搜')
  await screen.wayBack()
  expect(topPage.value!.address).toBe('/pages/pinlei/dinesousuo')
  expect(screen.text).toContain('大家都在搜')
  await search(screen, '肉')
  expect(asked(screen).at(-1)).toMatchObject({ sfby: '100' })
  await screen.tap(button(screen, '返回'))
  await search(screen, '肉')
  // The filter was kept for the first search after the return. After another way back to the start
  // it no longer holds.
  expect(asked(screen).at(-1)).toMatchObject({ sfby: '' })

  await screen.tap(button(screen, '返回'))
  await screen.wayBack()
  expect(topPage.value!.address).toBe('/pages/nowhere')
})

test('a failed search says so, and a slow one asks for patience', async () => {
  const screen = await open()
  screen.reply('allOrder/overallSearch', { code: 500, msg: '搜索服务繁忙' })
  await search(screen, '肉')
  expect(screen.text).toContain('搜索服务繁忙')
  expect(screen.text).toContain('数据加载失败')

  // From here on requests get no answer at all, neither a result nor a failure.
  screen.network.silent = true
  await screen.tap('重新加载')
  // 1900 + 200 = 2100, so the mask has to appear about two seconds after the tap and not before.
  await screen.wait(1900)
  expect(feedback.masks).toEqual([])
  await screen.wait(200)
  expect(feedback.masks).toMatchObject([{ text: '请稍后' }])
  // What was opened meanwhile can be used.
  await openPage('/pages/nowhere')
  // This is longer than the delay of the mask. One that still belonged to the search would lie
  // over the new page by now.
  await screen.wait(2100)
  expect(feedback.masks).toEqual([])
  // A minute later the unanswered request must not bring the mask back either.
  await screen.wait(60_000)
  expect(feedback.masks).toEqual([])
})

test('what was heard is searched', async () => {
  class Speech {
    onresult = (_: object) => {}
    onend = () => {}
    start() {
      // The page creates the recognition itself, so the instance is handed out here for the test
      // to speak through.
      speech = this
    }
    stop() {
      // Ends at once, where a real recognition would report its end a little later.
      this.onend()
    }
  }
  let speech!: Speech
  vi.stubGlobal('webkitSpeechRecognition', Speech)
  const screen = await open()
  const hold = screen.root.querySelector('footer button')!
  hold.dispatchEvent(new Event('pointerdown'))
  await screen.settle()
  expect(screen.text).toContain('Hi，我在听，请说话～')
  // The first index is the result and the second its alternative, as in the browser's own event.
  // The word must be there before the button is let go.
  speech.onresult({ results: [[{ transcript: '鸡蛋' }]] })
  hold.dispatchEvent(new Event('pointerup'))
  await screen.settle()
  expect(asked(screen)).toMatchObject([{ keyword: '鸡蛋' }])
})

test('nothing is told to be far from the platform’s default position', async () => {
  // The device gives no position. The search still runs from a default place, but a distance
  // measured from there would say nothing about the user.
  locateAt(null)
  const screen = await open()
  await screen.type(FIELD, '洞庭')
  await screen.wait(800)
  expect(screen.text).toContain('洞庭 水产')
  expect(screen.text).not.toMatch(/\dkm/)
  await search(screen, '洞庭')
  expect(screen.text).toContain('洞庭水产')
  expect(screen.text).not.toMatch(/\dkm/)
})

test('whoever opens the app again elsewhere finds what is near them there', async () => {
  locateAt({ lon: 112.9, lat: 28.2 })
  const screen = await open()
  locateAt({ lon: 113.1, lat: 27.8 })
  // Eleven minutes are enough for the first position to be out of date when the app is shown
  // again. The search must then use 113.1 and 27.8.
  await screen.wait(11 * 60_000)
  pageEvents.emit('appShown')
  await screen.settle()
  await search(screen, '肉')
  expect(asked(screen).at(-1)).toMatchObject({ longitude: '113.1', latitude: '27.8' })
})

test('a found merchant says what it is, how far, and who delivers for free', async () => {
  locateAt({ lon: 112.9, lat: 28.2 })
  const screen = await open()
  const merchant = { merchantId: 1, tradeId: 2, bigCategory: '湘菜', address: '麓谷' }
  screen.reply('allOrder/overallSearch', {
    code: 200,
    data: {
      merchant: [
        { ...merchant, name: '一号店', distance: 1.25, discount: 8.5, sfby: 100 },
        { ...merchant, name: '二号店', sfby: 101 },
      ],
    },
  })
  await search(screen, '号店')
  expect(screen.text).toContain('一号店 1.3km 包邮 8.5折 湘菜 麓谷')
  expect(screen.text).toContain('二号店 到店 湘菜 麓谷')
})
