/*
 * Checks the page of goods classes: how its list moves from class to class, which prices a buyer
 * sees there and on the pages around it, and how it gets over failed or repeated requests. Prices
 * depend on the kind of user, on what was chosen last and on how a page was opened, so many tests
 * choose 进货 first and then relaunch a page to see whether the choice holds. Answers and network
 * failures are set up before the step that meets them.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, relaunch, topPage } from '@/common/navigation'
import { following, preceding } from '../../catalogue/useGoodsClasses'

/**
 * The first is asked for goods at member prices, the second at purchase prices, so the path of a
 * request tells which prices were wanted.
 */
const GOODS = ['search/product/xlnew', 'search/product/list']

test.each([
  // A middle class, the whole of a big class, the last small one, and the very last.
  [
    { big: 0, small: 1 },
    { big: 0, small: 2 },
    { big: 0, small: 0 },
  ],
  [{ big: 0, small: 0 }, { big: 1, small: 0 }, undefined],
  [
    { big: 0, small: 2 },
    { big: 1, small: 0 },
    { big: 0, small: 1 },
  ],
  [
    { big: 1, small: 0 },
    { big: 1, small: 1 },
    { big: 0, small: 0 },
  ],
  [{ big: 1, small: 2 }, undefined, { big: 1, small: 1 }],
])('from %o the end of the list leads to %o and its top to %o', (at, next, previous) => {
  // With 2 big classes of 3 small ones, small 0 is the whole of its big class. From big 0, small 0
  // the list therefore goes on to big 1, since small 1 and 2 have already been shown. From big 1,
  // small 2 nothing follows.
  expect(following(at, 2, 3)).toEqual(next)
  // Upwards, the first entry of a big class leads to the whole of the one before: from big 1,
  // small 0 to big 0, small 0. Above the very first there is nothing.
  expect(preceding(at)).toEqual(previous)
})

test.each([
  ['restaurant', '进货价', GOODS[1], 1],
  ['member', '会员价', GOODS[0], undefined],
] as const)(
  'a link to purchase prices opens for a %s at the %s',
  async (as, price, path, operator) => {
    const screen = await openScreen('/pages/pinlei/fenlei2', {
      as,
      query: { hyid: 1, name: '餐馆买菜' },
    })
    expect(screen.text).toContain(price)
    // Keeps the paths that were asked at least once, so asking for both kinds of prices would fail
    // too.
    expect(GOODS.filter(asked => screen.sentTo(asked).length)).toEqual([path])
    // The operator arrives as text. For a member it stays undefined, because the && passes that on
    // without turning it into a string.
    expect(screen.sentTo('web/carttotal').at(-1).operator).toBe(operator && String(operator))
  },
)

test('the prices chosen last are shown again, also after a question that came twice', async () => {
  const first = await openScreen('/pages/pinlei/fenlei2', { as: 'restaurant' })
  await first.tap('进货')
  // Both refusals say that the question came twice. The page has to ask again and may show neither
  // the message nor the other prices.
  first.reply('role/checkpointpermissioin', { code: 500, msg: '请勿重复操作！', data: null })
  first.reply('search/product/list', { code: 500, msg: '请勿重复操作！', data: null })
  await relaunch('/pages/pinlei/fenlei2', { hyid: 1, name: '生鲜' })
  await first.wait(2000)
  expect(first.text).toContain('进货价')
  expect(first.text).not.toMatch(/重复操作|会员价/)
  await relaunch('/pages/changgouqingdan/changgouqingdan')
  await first.settle()
  expect(first.text).toContain('进货价 ￥4.232/斤')

  // Without an answer about the permission, the prices known from before stay.
  first.reply('role/checkpointpermissioin', 'no answer')
  await relaunch('/pages/changgouqingdan/changgouqingdan')
  await first.settle()
  expect(first.text).toContain('进货价 ￥4.232/斤')

  // The same goods 10003 has its purchase price when opened as usual and its member price in a
  // group buy, so the way in decides, not the goods.
  for (const [address, query, prices] of [
    ['/pages/jinhuodan/jinhuodan', { hyid: 1 }, '进货单'],
    // As a search opens them, and a campaign.
    ['/pages/jinhuodan/dianpuIndex', { shid: 2001 }, '进货价'],
    ['/pages/index/shangpinxiangqing', { mcid: 10003, cphtid: 100030 }, '进货价'],
    ['/pages/index/shangpinxiangqing', { mcid: 10003, open_type: 'pintuan' }, '会员价'],
    // In a group buy, found by a search.
    ['/pages/index/shangpinxiangqing', { mcid: 10037 }, '会员价'],
  ] as const) {
    await relaunch(address, query)
    await first.settle()
    expect(first.text).toContain(prices)
  }
  // A group buy is ordered past the cart.
  await first.tap('去结算')
  expect(first.text).toContain('进货单')

  // Nor has it to do with the other goods of its shop, to which its chat leads.
  await relaunch('/pages/index/shangpinxiangqing', { mcid: 10037, open_type: 'pintuan' })
  await first.settle()
  await first.tap('客服')
  await first.tap(first.root.querySelector('button.shop')!)
  expect(first.text).toContain('进货价')

  // A shared link shows member prices even to a restaurant that chose purchase prices before.
  await relaunch('/pages/pinlei/fenlei2', { hyid: 1, name: '生鲜', isShare: 100 })
  await first.settle()
  expect(first.text).toContain('会员价')
})

test.each([
  ['/pages/pinlei/fenlei2', '去结算', '/pages/jinhuodan/jinhuodan'],
  ['/pages/pinlei/fenlei2', '搜索', '/pages/pinlei/sousuo'],
  ['/pages/changgouqingdan/changgouqingdan', '去结算', '/pages/jinhuodan/jinhuodan'],
])(
  'a restaurant that opens %s and taps %s at once stays at its own prices',
  async (address, way, leadsTo) => {
    const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'restaurant' })
    await screen.tap('进货')
    // Taken before the stub replaces fetch, so that all other requests still get through.
    const services = fetch
    // The question about the permission never gets an answer, which holds the page in the moment
    // in which a quick buyer taps.
    vi.stubGlobal('fetch', (path: string, init: RequestInit) =>
      path.includes('checkpointpermissioin') ? new Promise(() => {}) : services(path, init),
    )
    await relaunch(address, { hyid: 1, name: '生鲜' })
    await screen.settle()
    expect(screen.text).toContain('进货价')
    // It would take the place of 搜索 under a finger.
    if (address.includes('fenlei2')) expect(screen.text).toContain('搜索 买菜 进货')
    await screen.tap(way)
    // The page was opened under 生鲜, yet the next one gets the name that goes with purchase prices.
    expect(topPage.value).toMatchObject({ address: leadsTo, query: { name: '餐馆买菜' } })
  },
)

test.each([
  ['/pages/index/shangpinxiangqing?mcid=10003&titleName=餐馆买菜', 'role/checkpointpermissioin'],
  ['/pages/index/dingdan', 'web/myhome/store/list'],
])('a guest who looks at %s is not sent to the sign-in', async (address, refused) => {
  // An address without a page, so that the refusal can be set up before the page under test asks
  // anything.
  const screen = await openScreen('/pages/nowhere', { as: 'nobody' })
  screen.reply(refused, { code: 401, msg: '请先登录' })
  await relaunch(address)
  await screen.settle()
  // Leaves time for a sign-in page that would open with a delay.
  await screen.wait(2500)
  // Shows that the refused request was sent at all; without it the test would pass on a page that
  // never asks.
  expect(screen.sentTo(refused)).not.toEqual([])
  expect(topPage.value?.address).toBe(address.split('?')[0])
})

test('shows the goods of the tapped class, and says what failed', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'restaurant' })
  await screen.tap('根茎类')
  await screen.tap('薯芋')
  expect(screen.sentTo(GOODS[0]!).at(-1)).toMatchObject({ dlid: 12, xlid: 121, pageNum: 1 })
  expect(screen.text).toContain('紫薯')
  expect(screen.text).not.toContain('胡萝卜')

  screen.network.down = true
  await screen.tap('鲜肉')
  expect(screen.text).toContain('数据加载失败')
  screen.network.down = false
  await screen.tap('重新加载')
  expect(screen.text).toContain('五花肉')

  await screen.tap('进货')
  expect(screen.text).toMatch(/截单时间22:30 .*进货价/)
})

test('a goods whose first size is out shows those that are there', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'restaurant' })
  const { goods } = screen.backend.shop
  // Only the first size is out. The goods must stay in the list, with its second size still for
  // sale.
  goods.find(({ name }) => name === '菜心')!.specs[0]!.buhuo = 0
  await screen.tap('根茎类')
  await screen.tap('叶菜类')
  expect(screen.text).toMatch(/菜心 5斤 补货中 .*10斤 立即加购 .*西兰花 5斤\/10斤/)
})

test('a guest who signs in finds the class that they looked at, wherever it stands by now', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'nobody' })
  await screen.tap('根茎类')
  await screen.tap('薯芋')
  await openPage('/pages/login/login', { back: 1 })
  await screen.settle()
  // A new class now stands in front, so 根茎类 has moved from its place. It must be found by its id
  // 12, not by its position.
  const list = [
    { id: 99, text: '净菜' },
    { id: 12, text: '根茎类' },
  ]
  screen.reply('web/daleinew', { code: 200, msg: '', list })
  await screen.type('用户名或手机号', '13800000001')
  await screen.type('密码', '123456')
  await screen.tap(screen.root.querySelector('form .van-button--primary')!)
  expect(screen.text).toMatch(/净菜 根茎类 全部 .*紫薯/)
  // The list has to begin again at page 1 of the same small class, not merely mark it.
  expect(screen.sentTo(GOODS[0]!).at(-1)).toMatchObject({ dlid: 12, xlid: 121, pageNum: 1 })
  expect(screen.root.querySelector('.van-sidebar-item--select')!.textContent).toContain('根茎类')
  expect(screen.root.querySelector('.van-tab--active')!.textContent).toContain('薯芋')
})

test('a list goes on though it could not be read again by itself meanwhile', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'member' })
  const [row] = screen.backend.shop.offered()
  // Twelve rows, each with its own mcid and name. The screen shows ten at first, so the last two
  // need another page.
  const list = Array.from({ length: 12 }, (_, mcid) => ({
    ...row,
    mcid,
    mcname: `菜${mcid + 1}号`,
  }))
  const data = { list, total_num: 12 }
  screen.reply(GOODS[0]!, { code: 200, data })
  await screen.tap('根茎类')
  expect(screen.text).toContain('菜10号')

  screen.network.down = true
  // Two minutes on, the list is old enough to be read again when the buyer comes back, and this
  // attempt fails for want of a network.
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  screen.network.down = false
  screen.reply(GOODS[0]!, { code: 200, data })
  // The failed reading must not have ended the list or lost its place: the next page still comes.
  await screen.tap('加载更多')
  expect(screen.text).toContain('菜12号')
})

test('a goods whose first size runs out meanwhile shows the others', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'member' })
  // A function, not a value, since the row has to be read afresh after the list has changed.
  const row = () => screen.root.querySelector('article.goods')!.textContent
  expect(row()).toMatch(/菜心.*5斤\/10斤\/1箱/)
  screen.backend.shop.goods.find(({ name }) => name === '菜心')!.specs[0]!.buhuo = 0
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // The sizes were joined in one line while all were there. With the first one out they stand
  // apart, and only the others can be bought.
  expect(row()).toMatch(/5斤.*补货中.*10斤.*立即加购/)
})
