/*
 * Opens the goods page as a member, a restaurant or a guest and follows what its visitors do:
 * choose a size, buy, share, keep as a favourite or contact the shop. The tests compare the
 * visible text with the requests sent, above all those that set the price or credit a sharer.
 * Sharing is tried through the browser, where navigator.share is replaced, and through WeChat's
 * menu, where wechatMenu supplies the card to inspect. The default choice of a spec is also
 * checked directly on preselected.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { wechatMenu } from '@tests/wechatMenu'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getuserinfo } from '@/app/member'
import { goBack, openPage, topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { beginVisit, grantLogin } from '@/state/session'
import { preselected } from '../../catalogue/useGoodsDetail'
import type { GoodsSpec } from '../../goods'

/**
 * The given query comes last, so a test can replace the default goods as well as add the sharer or
 * the mode.
 */
const open = (query: object, as: 'member' | 'restaurant' | 'nobody' = 'member') =>
  openScreen('/pages/index/shangpinxiangqing', { as, query: { mcid: 10002, hyid: 1, ...query } })

test('buys the chosen spec at purchase prices, each call as a restaurant purchase', async () => {
  const screen = await open({ titleName: '餐馆买菜' }, 'restaurant')
  expect(screen.text).toContain('进货价')
  expect(screen.text).not.toMatch(/会员价|原\s价/)

  await screen.tap('10斤')
  await screen.tap('立即加购')
  await screen.tap(screen.root.querySelector('[aria-label=增加]')!)
  expect(screen.backend.shop.cart).toMatchObject([{ cphtid: 100021, shuliang: 2 }])
  // operator marks a call as a restaurant purchase. It has to be on the goods, the cart and the
  // total alike, or the prices on one page would not agree.
  for (const path of ['web/item', 'web/addcart', 'web/carttotal'])
    expect(screen.sentTo(path).at(-1).operator).toBeDefined()

  // The other spec has its own quantity.
  await screen.tap('5斤')
  expect(screen.text).toContain('立即加购')
})

test.each([
  ['/pages/index/shangpinxiangqing', { mcid: 10002 }],
  ['/pages/jinhuodan/dianpuIndex', { shid: 2001 }],
])('%s, shared by a restaurant, costs a member what members pay', async (address, query) => {
  const link = { ...query, hyid: 1, titleName: '餐馆买菜' }
  const screen = await openScreen(address, { as: 'member', query: link })
  expect(screen.text).toContain('会员价')
  await screen.tap('立即加购')
  expect(screen.sentTo('web/addcart')).toMatchObject([{ num: '1' }])
  // The mode in the link comes from the restaurant that shared it. It must not carry over to a
  // member, whose purchase goes without operator.
  expect(screen.sentTo('web/addcart')[0]).not.toHaveProperty('operator')
})

test('sizes with a point keep it, and goods without pictures of their own show the main one', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    query: { mcid: 10002 },
    async answer(response) {
      // Reading the body uses it up, so each reply is built anew below, including those that have
      // no goods list and stay as they were.
      const reply = await response.json()
      if (reply.result?.goodsList) {
        Object.assign(reply.result, { productMainPictures: null, productDescriptionPictures: null })
        reply.result.goodsList[0].smsl = 2.5
      }
      return Response.json(reply)
    },
  })
  expect(screen.text).toMatch(/10\.900 \/2\.5斤/)
  expect(screen.root.querySelectorAll('.gallery img')).toHaveLength(1)
})

test('a mini program says who looks at its page, and whom its sharer is credited with', async () => {
  vi.stubGlobal('navigator', Object.create(navigator, { userAgent: { value: 'miniProgram' } }))
  // Each of these two calls fails once, and only after the restaurant's login is stored. Its entry
  // is then removed from the list, so the repetition gets through.
  const lost = ['member/info', 'offline/bindSalesTeam']
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'nobody',
    query: { mcid: 10002, hyid: 1, ccno: 'VM100002', vipId: 5002, cphtid: 7 },
    answer(response, path) {
      const place = getStored<string>('cookie')?.startsWith('restaurant')
        ? lost.findIndex(each => path.endsWith(each))
        : -1
      if (place < 0) return response
      lost.splice(place, 1)
      throw new TypeError('Failed to fetch')
    },
  })
  expect(screen.sentTo('member/gettoken')).toMatchObject([
    { thirdurl: expect.stringMatching(/^\/pages\/index\/shangpinxiangqing\?mcid=10002&hyid=1&/) },
  ])
  expect(getStored('info')).toMatchObject({ account: 'restaurant' })
  await screen.wait(10_000)
  // Taken from the whole record of requests because the headers are needed: they tell under whose
  // login each call was made.
  const bound = screen.sent.filter(({ path }) => path.endsWith('offline/bindSalesTeam'))
  // Never the device's own login, and again after the lost answer.
  expect(bound.map(({ headers }) => headers.get('Authorization')?.split('-')[0])).toEqual([
    'restaurant',
    'restaurant',
  ])
  expect(screen.sentTo('promotion/UserPromoteCountADD')).toHaveLength(1)
})

const specs = [
  { cphtid: 1 },
  { cphtid: 2, hdname: '限时秒抢' },
  { cphtid: 3, hdname: '打折商品' },
] as GoodsSpec[]
test.each([
  ['3', 2],
  ['1', 1],
  [undefined, 1],
])('opens with the spec in a campaign or a later one asked for (%s)', (cphtid, place) => {
  // Index 1 is the spec in a campaign. Asked for '3', the later place 2 wins; asked for '1', place
  // 0 comes before the campaign, so 1 stays. The link gives text while the specs hold numbers, so
  // the two have to be matched across types.
  expect(preselected(specs, cphtid)).toBe(place)
  expect(preselected([{ cphtid: 1 } as GoodsSpec], cphtid)).toBe(0)
  // With true as third argument the campaign no longer counts: '3' still gives 2, the others fall
  // back to 0.
  expect(preselected(specs, cphtid, true)).toBe(cphtid === '3' ? 2 : 0)
})

test('the shared link names the spec and its sharer', async () => {
  const shared: ShareData[] = []
  vi.stubGlobal('navigator', {
    ...navigator,
    userAgent: '',
    share: async (data: ShareData) => shared.push(data),
  })
  const screen = await open({})
  // The same was asked just before, for WeChat's own menu.
  screen.reply('web/getShareMsg', { code: 500, msg: '请勿重复操作' })
  await screen.tap('分享')
  await screen.wait(1000)
  await screen.tap('微信好友')
  // The price for one 斤 is the price of the size divided by 5: 10.90 gives 2.18, and 11.77 gives
  // 2.354, shown as 2.35.
  expect(shared[0]!.text).toBe(
    '会员价:¥10.90/5斤|2.18/斤\n原\u00a0\u00a0\u00a0\u00a0价:¥11.77/5斤|2.35/斤',
  )
  const query = new URLSearchParams(shared[0]!.url!.split('?')[1])
  expect(Object.fromEntries(query)).toMatchObject({
    mcid: '10002',
    titleName: '生鲜',
    ccno: 'VM100002',
    vipId: '5002',
    cphtid: '100020',
    mcname: '小白菜',
  })
})

test('whoever has no share id still shares the chosen size', async () => {
  const share = vi.fn()
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share })
  const screen = await open({})
  // The reply succeeds but holds no share id. The link must still name 100021, the 10斤 size tapped
  // below.
  screen.reply('web/getShareMsg', { code: 200, data: {} })
  await screen.tap('10斤')
  await screen.tap('分享')
  await screen.wait(1000)
  await screen.tap('微信好友')
  expect(share.mock.calls[0]![0].url).toContain('cphtid=100021')
})

test('a link that took its time is shared at another tap', async () => {
  // Browsers allow sharing only shortly after a tap. The first call fails as if the link had taken
  // too long, and the later one succeeds.
  const share = vi.fn().mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share })
  const screen = await open({})
  await screen.tap('分享')
  await screen.tap('微信好友')
  expect(screen.text).toContain('链接已准备好')
  const buttons = [...screen.root.querySelectorAll('button')]
  // Several buttons may read 分享; the last one belongs to the prepared link.
  await screen.tap(buttons.filter(({ textContent }) => textContent?.trim() === '分享').at(-1)!)
  expect(share).toHaveBeenCalledTimes(2)
})

const openInWechat = () =>
  openScreen('/pages/index/shangpinxiangqing', {
    as: 'member',
    query: { mcid: 10002 },
    stored: { info: { ccno: 'VM100002' } },
  })

test('inside WeChat the card is left to its own menu', async () => {
  const card = wechatMenu()
  const screen = await openInWechat()
  await screen.tap('分享')
  // The same was asked just before, for the menu.
  screen.reply('web/getShareMsg1', { code: 500, msg: '请勿重复操作' })
  await screen.tap('微信好友')
  await screen.wait(1000)
  expect(card).toHaveBeenCalledWith(expect.objectContaining({ title: '小白菜' }))
  expect(screen.text).toContain('点击右上角')
})

test('a chat shows the goods with its prices, and nothing is sent where that picture is refused', async () => {
  const card = wechatMenu()
  const screen = await openInWechat()
  class Loaded {
    onload?: () => void
    set src(_: string) {
      // Deferred by a microtask, so that onload also runs if it is assigned just after src.
      queueMicrotask(() => this.onload?.())
    }
  }
  vi.stubGlobal('Image', Loaded)
  const draw = vi.spyOn(HTMLCanvasElement.prototype, 'toBlob')
  draw.mockImplementation(drawn => drawn(new Blob(['card'])))
  // The prototype is shared by all canvases, so the replaced method has to be restored for the
  // tests that follow.
  onTestFinished(() => draw.mockRestore())
  await screen.tap('分享')
  await screen.wait(1000)
  // Cards handed over before this point must not count, since the check below demands that none
  // follows the failed upload.
  card.mockClear()
  screen.reply('upload/img_file', { code: 500, msg: '太大' })
  await screen.tap('微信好友')
  expect(screen.text).toContain('上传失败')
  expect(card).not.toHaveBeenCalled()
  screen.reply('upload/img_file', { code: 200, data: [{ img_name: 'drawn.png' }] })
  await screen.tap('微信好友')
  await screen.wait(1000)
  expect(card.mock.lastCall![0].imgUrl).toMatch(/drawn\.png$/)
})

test('what is kept here is found among the favourites', async () => {
  const screen = await open({})
  await screen.tap('收藏')
  const { shop } = screen.backend
  const kept = shop.favourites
  await screen.tap('收藏')
  // The member's other phone has kept it meanwhile.
  shop.favourites = kept
  // The page still takes the goods for not kept and asks to keep them, though the service already
  // has them. They must be among the favourites all the same.
  await screen.tap('收藏')
  await openPage('/pages/my/shoucang')
  await screen.wait(3000)
  await screen.tap('商品/服务')
  expect(screen.text).toContain('小白菜')
})

test('the chosen size stays chosen when another one is taken off the shelf meanwhile', async () => {
  const screen = await open({})
  const { specs } = screen.backend.shop.goods.find(({ mcid }) => mcid === 10002)!
  const chosen = () => /已选 (\S+)/.exec(screen.text)?.[1]
  await screen.tap(screen.root.querySelectorAll('.goods button')[1]!)
  const size = chosen()
  // Takes away the first spec of another size. A choice remembered by its place in the list could
  // now point to a different one.
  specs.splice(
    specs.findIndex(({ smsl, smdw }) => `${smsl}${smdw}` !== size),
    1,
  )
  await screen.tap('收藏')
  expect(chosen()).toBe(size)
})

test('whoever signs in on the way keeps the size that they have chosen', async () => {
  const screen = await open({}, 'nobody')
  await screen.tap('10斤')
  // Favourites are a member's.
  await screen.tap('收藏')
  expect(topPage.value!.address).toBe('/pages/login/login')
  // Signs in beneath the open login page: the login is granted first, then the visit begins, and
  // the member is read with it before going back.
  grantLogin(screen.backend.grant(screen.backend.member('member')))
  beginVisit()
  await getuserinfo()
  goBack()
  await screen.settle()
  expect(screen.text).toContain('已选 10斤')
})

test('a visit by a shared link counts for its sharer, and a shop without a phone is not called', async () => {
  // A separate backend serves only to look up the number of the goods, which the query needs
  // before the screen exists.
  const fish = createBackend().shop.goods.find(({ name }) => name === '草鱼')!
  const screen = await open({ mcid: fish.mcid, ccno: 'VM100002', vipId: 5002, cphtid: 7 })
  expect(screen.sentTo('offline/bindSalesTeam')).toEqual([{ cphtId: '7', sharerId: 'VM100002' }])
  expect(screen.sentTo('promotion/UserPromoteCountADD')).toEqual([{ cphtid: '7', vipid: '5002' }])
  // A renewed login is the same person, a new one may be whom the link has brought.
  const grant = screen.backend.grant(screen.backend.member('member'))
  grantLogin(grant)
  beginVisit()
  grantLogin(grant)
  await screen.settle()
  // One call came from opening the link and one from beginVisit. Granting the login again adds
  // none by itself.
  expect(screen.sentTo('offline/bindSalesTeam')).toHaveLength(2)
  await screen.tap('电话')
  expect(screen.text).toContain('店铺未绑定手机号')
  await screen.tap('客服')
  expect(decodeURI(location.hash)).toContain(
    '/pages/xiaoxi2/liaotian?mingcheng=洞庭水产&groupId=2005',
  )
})

test.each([
  { way: ['常购'] },
  // An empty cart leads on, too.
  { way: ['去结算', '去买菜', '搜索'] },
])(
  'whoever looks for other goods by $way still names who has shared the first',
  async ({ way }) => {
    const screen = await open({ ccno: 'VM100007', vipId: 5007 }, 'member')
    for (const button of way) await screen.tap(button)
    await screen.tap('去结算')
    // The sharer arrives as vipId 5007 and has to reach the checkout as refrenseId, whichever
    // pages lie between.
    expect(topPage.value).toMatchObject({
      address: '/pages/jinhuodan/jinhuodan',
      query: { refrenseId: '5007' },
    })
  },
)

test.each([
  [100, '会员价'],
  [101, '原'],
])('with the membership %i the price that stands out is the %s', async (vipFlag, label) => {
  const screen = await openScreen('/pages/pinlei/fenlei2', {
    as: 'member',
    query: { hyid: 1, name: '生鲜' },
    data: { 'web/carttotal': { xdje: 0, vipFlag } },
  })
  const line = screen.root.querySelector('.detail .money')!.closest('.detail')!
  // The pattern is tied to the start of the line, so it is the order of the prices that is checked
  // and not merely that both are there.
  expect(line.textContent!.trim()).toMatch(RegExp(`^${label}`))
})
