/*
 * Checks the front of a shop and what belongs to it, from the order of its goods to booking,
 * telephone and distance. The tests of sorting and filters call useGoodsChoices on plain rows; the
 * others open a screen on a test backend, tap by visible text and read the page or the requests
 * that were sent. Data or a position that a page has to find is changed before that page is
 * opened, launched again or shown again.
 */
import { createBackend } from '@backend'
import { locateAt } from '@tests/locateAt'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { pageEvents } from '@/common/events'
import { goBack, relaunch } from '@/common/navigation'
import type { GoodsItem } from '@/fields/ordering'
import { useGoodsChoices } from './goodsChoices'

/**
 * Fills just the fields that sorting and filtering read, hence the cast. The row takes the amount
 * of its first size, and each price goes into ydvipmx, which the order of 生鲜 looks at first.
 */
const goods = (
  mcname: string,
  djname: string,
  ...list: [smsl: number, smdw: string, price: number][]
) =>
  ({
    mcname,
    djname,
    smsl: list[0]![0],
    list: list.map(([smsl, smdw, ydvipmx]) => ({ smsl, smdw, ydvipmx })),
  }) as GoodsItem

/**
 * Covers the ways in which a grade can be given: behind the name (萝卜), in djname (白菜, 芹菜) or not
 * at all (土豆). 白菜 alone comes in two sizes, a small one for 4 and a large one for 2, so a chosen
 * size can change its price and its place.
 */
const shelf = [
  goods('萝卜 精选', '', [5, '斤', 3]),
  goods('白菜', '普通', [10, '斤', 4], [1, '箱', 2]),
  goods('芹菜', '精选', [1, '件', 5]),
  goods('土豆', '', [2, '斤', 1]),
]
// A chosen size also decides which price is compared. With 大规格 and 价格降序, 白菜 counts with its box
// for 2 and falls behind 芹菜 for 5; with 小规格 it counts with 4 and leads.
test.each([
  [{}, ['萝卜 精选', '白菜', '芹菜', '土豆']],
  [{ order: '价格升序' }, ['土豆', '萝卜 精选', '白菜', '芹菜']],
  [{ order: '规格从大到小' }, ['白菜', '萝卜 精选', '土豆', '芹菜']],
  [{ kind: '精选' }, ['萝卜 精选', '芹菜']],
  [{ size: '大规格' }, ['白菜', '芹菜']],
  [{ size: '小规格', order: '价格降序' }, ['白菜', '萝卜 精选', '土豆']],
  [{ size: '大规格', order: '价格降序' }, ['芹菜', '白菜']],
  [{ size: '大规格', kind: '普通' }, ['白菜']],
])('goods of a shop, narrowed by %o', (choice, names) => {
  const { chosen, shown } = useGoodsChoices(() => shelf)
  // Keys that a case leaves out stay empty, which counts as no choice.
  Object.assign(chosen.value, choice)
  expect(shown.value.map(({ mcname }) => mcname)).toEqual(names)
})

// The blank at the end of the first text keeps a longer sum such as ¥290 from passing for ¥29.
test.each([
  [2002, '售后 2 售后率 40.00% 赔付 ¥29 '],
  [2206, '没有售后记录'],
])('the front of %i counts its own after-sales: %s', async (shid, text) => {
  const query = { shid, hyid: 1 }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'restaurant', query })
  await screen.tap('售后')
  expect(screen.text).toContain(text)
})

test('a goods is sold in the size that was chosen', () => {
  const { chosen, shown } = useGoodsChoices(() => shelf)
  // A function, so that the computed list is read anew after the choice. The choice sorts a copy
  // of the sizes, which leaves the shelf as it was for the other tests.
  const first = () => shown.value.find(({ mcname }) => mcname === '白菜')!.list[0]!.smdw
  expect(first()).toBe('斤')
  chosen.value.size = '大规格'
  expect(first()).toBe('箱')
})

test('restaurants sort by the purchase prices that they see', () => {
  // The prices for restaurants fall along the shelf, 9, 8, 7 and 6, so sorting upwards has to turn
  // it round. By ydvipmx 萝卜 for 3 would come second instead of last.
  const rows = shelf.map((row, place) => ({
    ...row,
    list: row.list.map(spec => ({ ...spec, supplierPriceDetail: 9 - place })),
  }))
  const { chosen, shown } = useGoodsChoices(
    () => rows,
    () => '餐馆买菜',
  )
  chosen.value.order = '价格升序'
  expect(shown.value.map(({ mcname }) => mcname)).toEqual(['土豆', '芹菜', '白菜', '萝卜 精选'])
})

test('only what tells goods apart can be chosen', () => {
  const titles = (rows: GoodsItem[]) =>
    useGoodsChoices(() => rows).filters.value.map(one => one.title)
  // Two grades and both pack sizes give every filter. From 芹菜 on, 精选 is the one grade left, which
  // tells nothing apart, and 土豆 alone has a single pack size as well.
  expect(titles(shelf)).toEqual(['排序', '品级', '规格'])
  expect(titles(shelf.slice(2))).toEqual(['排序', '规格'])
  expect(titles(shelf.slice(3))).toEqual(['排序'])
})

test('what a supplier tells of itself, and whom it sells nothing, stands in its front', async () => {
  let screen = await openScreen('LaHeiKeHu', { as: 'supplier' })
  const { backend } = screen
  await screen.tap('拉黑')
  await screen.tap('确定')
  // This request goes to the backend without a screen, so it has to bring a token of its own.
  const { token: authorization } = backend.grant(backend.member('supplier'))
  const list = [
    { type: 39524, img: '/gys/honour.png' },
    { type: 39526, img: '/gys/field.png' },
    { type: 39526, img: 'video/harvest.mp4' },
    { type: 39526, img: '/gys/team.png' },
  ]
  await backend.fetch(
    new Request('http://x/updatemerchant/SavaMerchantQualification', {
      method: 'POST',
      headers: { authorization, 'content-type': 'application/json' },
      body: JSON.stringify({ shid: 2001, list, shjj: '菜地在浏阳。每天现摘。' }),
    }),
  )

  // The same backend is handed on, or the member would not find what the supplier has just saved
  // and blocked.
  screen = await openScreen('/pages/jinhuodan/dianpuIndex', {
    as: 'member',
    backend,
    query: { shid: 2001 },
  })
  await screen.tap('拉黑')
  expect(screen.text).toContain('被顾客拉黑 2 拉黑顾客 2')
  await screen.tap(screen.root.querySelector('.who')!)
  const parts = [...screen.root.querySelectorAll('.features section')]
  // Counts in the first three sections, since the fourth holds the text. The video must appear as
  // a button to play and not as a picture: of the three files of one type, two are images and one
  // can be played.
  const count = (selector: string) =>
    parts.map(part => part.querySelectorAll(selector).length).slice(0, 3)
  expect(count('img')).toEqual([1, 0, 2])
  expect(count('[aria-label=播放]')).toEqual([0, 0, 1])
  expect(parts[3]!.textContent).toBe('菜地在浏阳。每天现摘。')
})

test.each([
  [2204, 3, '标准双床房', '大床房', '1间', '238.00'],
  [2205, 4, '日常保洁', '擦玻璃', '1次', '60.00'],
])(
  'from the front of shop %i one piece is booked, whatever was looked at before',
  async (shid, hyid, other, name, size, price) => {
    const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
      as: 'member',
      query: { shid, hyid },
    })
    // Looks the row up at each call, because the page may have drawn its rows anew after coming
    // back.
    const button = (wanted: string) => {
      const rows = [...screen.root.querySelectorAll('article')]
      return rows.find(row => row.textContent!.includes(wanted))!.querySelector('.van-button')!
    }
    // Both pieces are opened and left before the real booking, the wanted one last, so a choice
    // that was kept or added up would show in the size or the sum.
    for (const left of [other, name]) {
      await screen.tap(button(left))
      await goBack()
      await screen.settle()
    }
    await screen.tap(button(name))
    expect(screen.text).toContain(`${name} ${size}`)
    expect(screen.text).toContain(`商品 ￥${price}`)
  },
)

test.each([
  ['餐馆买菜', '22:30'],
  ['生鲜', '21:00'],
])('a class of %s tells until when to order: %s', async (titleName, time) => {
  const query = { shid: 2001, titleName }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'restaurant', query })
  expect(screen.text).not.toContain('截单时间')
  // The shop's own hours would seem to end it.
  expect(screen.text).not.toMatch(/营业中|休息中/)
  await screen.tap('青菜')
  expect(screen.text).toContain(`截单时间${time}`)
})

test.each([
  ['/pages/dinedianpuIndex/dianpuIndex', 17, '该公司暂未绑定手机号'],
  ['/pages/dinedianpuIndex/dianpuIndex', 2, '该店暂未绑定手机号'],
  ['/pages/jinhuodan/dianpuIndex', 1, '店铺暂未绑定手机号'],
])('%s of industry %i without a telephone', async (address, hyid, problem) => {
  const backend = createBackend()
  // Emptied before the page is opened. The shop is the same in each case, so the wording can
  // depend only on the page and the industry.
  backend.shop.shops.find(({ shid }) => shid === 2201)!.phone = ''
  const screen = await openScreen(address, { as: 'member', backend, query: { shid: 2201, hyid } })
  await screen.tap('电话')
  expect(screen.text).toContain(problem)
})

test.each([
  ['/pages/jinhuodan/dianpuIndex', { shid: 2001 }],
  ['/pages/IndustrywideTemplates/IndustrywideTemplates', { hyid: 2 }],
])('%s tells how far a shop is only to whoever has been located', async (address, query) => {
  locateAt(null)
  const screen = await openScreen(address, { as: 'member', query })
  expect(screen.text).not.toMatch(/\d公里/)
  locateAt({ lon: 112.9, lat: 28.2 })
  await relaunch(address, query)
  await screen.settle()
  expect(screen.text).toMatch(/\d公里/)
})

test('whoever opens the app again elsewhere sees the shops of the industry there', async () => {
  locateAt({ lon: 112.9, lat: 28.2 })
  const address = '/pages/IndustrywideTemplates/IndustrywideTemplates'
  const screen = await openScreen(address, { as: 'member', query: { hyid: 2 } })
  // The second round finds no position, and the last request must still carry the place of the
  // first round.
  for (const place of [{ lon: 113.1, lat: 27.8 }, null]) {
    locateAt(place)
    await screen.wait(11 * 60_000)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    // Nobody is taken to be elsewhere because the phone finds nothing.
    const near = { longitude: '113.1', latitude: '27.8' }
    expect(screen.sentTo('eating/restaurantList').at(-1)).toMatchObject(near)
  }
})

test('a shop is as far as the nearest of its stores', async () => {
  locateAt({ lon: 112.9764, lat: 28.1947 })
  const [address, query] = ['/pages/jinhuodan/dianpuIndex', { shid: 2001 }]
  const screen = await openScreen(address, { as: 'member', query })
  const [near, far] = [
    { latitude: 28.23, longitude: 112.94 },
    { latitude: 29, longitude: 113 },
  ]
  // The shop and its store swap places, and the distance must stay the same. The near point lies
  // about 3.9 km north and 3.6 km west of the user, which makes 5.3 km; the far one is some 90 km
  // away.
  for (const [own, store] of [
    [far, near],
    [near, far],
  ] as const) {
    const storeAddress = [{ storeLatitude: store.latitude, storeLongitude: store.longitude }]
    screen.reply('web/dpweb', { code: 200, bean: { shjc: '甲', ...own, storeAddress } })
    await relaunch(address, query)
    await screen.settle()
    expect(screen.text).toContain('甲 5.3公里')
  }
})

test('an order is as far as the shop in which it waits, not as a nearer store', async () => {
  locateAt({ lon: 112.9764, lat: 28.1947 })
  // The store stands exactly where the user is, so taking the nearest would give a distance of
  // zero.
  const storeAddress = [{ storeLatitude: 28.1947, storeLongitude: 112.9764 }]
  const bean = { shjc: '甲', latitude: 28.23, longitude: 112.94, storeAddress }
  // Handed to openScreen because the page asks for the shop while it opens, before there is a
  // screen to set a reply on. Other paths keep their own answers.
  const answer = (response: Response, path: string) =>
    path === '/web/dpweb' ? Response.json({ code: 200, bean }) : response
  const query = { shid: 2201, hyid: 2 }
  const address = '/pages/orderConfirmation/orderConfirmation'
  const screen = await openScreen(address, { as: 'member', query, answer })
  expect(screen.text).toContain('距您 5.3公里')

  // Whoever opens the app again is on the way there.
  locateAt({ lon: 112.94, lat: 28.22 })
  await screen.wait(11 * 60_000)
  pageEvents.emit('appShown')
  await screen.settle()
  expect(screen.text).toContain('距您 1.1公里')
})

test('past the last small class the shops of the next big one are shown', async () => {
  const query = { hyid: 2 }
  const address = '/pages/IndustrywideTemplates/IndustrywideTemplates'
  const screen = await openScreen(address, { as: 'member', query })
  // With a single small class, the first tap on the hint moves to it and the second has nowhere to
  // go but the next big class, whose small class starts empty again.
  screen.reply('web/xiaolei', { code: 200, list: [{ id: 9, text: '土菜' }] })
  for (const text of ['湘菜', ...Array(2).fill('点击或者再次滑动切换')]) await screen.tap(text)
  const asked = screen.sentTo('eating/restaurantList')
  expect(asked.map(({ bigCategory, subCategory }) => [bigCategory, subCategory])).toEqual([
    ['', ''],
    ['湘菜', ''],
    ['湘菜', '9'],
    ['粉面小吃', ''],
  ])
})

test('a job is neither sold out nor sold', async () => {
  // For goods, a buhuo of 0 means sold out and these zeros would be prices. A job has to show
  // neither, just the button to get in touch.
  const none = { ydvip: 0, ydvipmx: 0, yuanjia: 0, yuanjiamx: 0, buhuo: 0 }
  const row = { mcid: 5, cphtid: 5, mcname: '分拣员', smsl: 1, smdw: '人', list: [], ...none }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
    as: 'member',
    query: { shid: 2209, hyid: 17 },
    data: { 'search/product/shnew': { list: [row] } },
  })
  expect(screen.text).toContain('分拣员 1人 立即沟通')
  expect(screen.text).not.toContain('￥')
})
