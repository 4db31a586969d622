/*
 * Follows what staff and members save on one page to the other places where it has to show.
 * Several tests hand the backend of one screen to the next, so that a second account or page works
 * on the same changed records. Others change those records directly and watch how a page that is
 * already open finds out. The results are read from the requests sent, the text shown and the
 * session.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { openPage, switchTab } from '@/common/navigation'
import { session } from '@/state/session'
import type { AccountName } from '../../../backend/records/accounts'
import { buyerOf, moveBalance } from '../../../backend/records/buyers'

test('staff give a merchant its two pictures, and name and move the groups of industries', async () => {
  const screen = await openScreen('shouyetanchuang')
  await screen.tap('商户名称')
  await screen.tap('老周鲜肉铺')
  for (const name of ['popup.png', 'banner.png']) {
    // The button is looked up anew in each round. The first picture ends up as img and the second
    // as img1, so the order of the names decides which is which.
    await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
    await screen.tap('从相册选择')
    await screen.pickFiles(new File([name], name, { type: 'image/png' }))
  }
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('offline/advertisement/add')).toEqual([
    { merchantId: '2002', img: '1-popup.png', img1: '2-banner.png' },
  ])
  // The form is empty again, the home page isn't.
  await screen.tap('商户名称')
  await screen.tap('老周鲜肉铺')
  // Nothing is chosen this time, but the merchant already has both pictures. Saving would take
  // them away, hence the question.
  await screen.tap('保存')
  expect(screen.text).toContain('没有选弹窗图片、轮播图片，首页上现有的会去掉')
  // Cancelling matters for the end of the test, where the home page must still show the first
  // picture.
  await screen.tap('取消')
  // Without a usable answer about the present pictures the page still asks before it saves. Only
  // the first half of the question is checked here.
  screen.reply('offline/advertisement/query', 'no answer')
  await screen.tap('保存')
  expect(screen.text).toContain('没有选弹窗图片、轮播图片')
  await screen.tap('取消')

  const componentDetail = { component: 'hangyeguanli', name: '行业管理' }
  await openPage('/pages/jinhuodan/yemian', { componentDetail })
  await screen.settle()
  await screen.tap('分组 2')
  await screen.tap('重命名', 1)
  await screen.type('请输入分类名称', '上门服务')
  await screen.tap('确定')
  await screen.tap('新增类型')
  await screen.type('请输入分类名称', '夜宵')
  await screen.tap('确定')
  expect(screen.text).toMatch(/分组 3 食品生鲜 重命名 上门服务 重命名 夜宵/)
  // The stub gives every element the same box, 165 high. A third of that is 55, so 75 lies in the
  // second third and 130 in the last: the drag takes the second of three groups to the third
  // place.
  const frame = vi.spyOn(Element.prototype, 'getBoundingClientRect')
  frame.mockReturnValue(new DOMRect(0, 0, 390, 165))
  const grip = screen.root.querySelectorAll('.grip')[1]!
  for (const [type, clientY] of Object.entries({ down: 75, move: 130, up: 130 })) {
    const finger = { bubbles: true, isPrimary: true, clientY }
    grip.dispatchEvent(new PointerEvent(`pointer${type}`, finger))
    await screen.settle()
  }
  // The stub sits on the prototype and would falsify whatever the home page measures later.
  frame.mockRestore()
  // The new group 39531 now stands before 39530, which was dragged behind it.
  expect(screen.sentTo('offline/sortIndustryCategory')).toEqual([{ lbIds: '1,39531,39530' }])
  // The buyer's screen gets the same backend. With one of its own it would show none of the
  // changes made above.
  const customer = { backend: screen.backend, as: 'restaurant' } as const
  const home = await openScreen('/pages/index/index_xinban', customer)
  expect(home.text).toContain('上门服务 打车')
  expect(home.root.querySelector<HTMLImageElement>('.posters img')?.src).toMatch(/1-popup\.png$/)
})

test('a banner is switched off by itself, and all of them get their distance', async () => {
  const screen = await openScreen('guanggaoshezhi')
  const texts = () => [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  await screen.tap('banner图')
  await screen.tap(screen.root.querySelectorAll('[aria-label=启用]')[1]!)
  await screen.type('投放间隔', '8')
  await screen.tap('保存')
  await screen.tap('确定')
  await screen.tap('停用')
  // The first field is the distance, the same 8 in both lists. The others are the texts of the
  // banners, so one enabled banner is left after the switch.
  expect(texts()).toEqual(['8', '水产专场', '预订已结束'])
  await screen.tap('启用')
  expect(texts()).toEqual(['8', '叶菜专场'])
})

test('a member changes what is known of them, leaves a shop, and sorts what they keep', async () => {
  const screen = await openScreen('/pages/my/gerenziliao', { as: 'restaurant' })
  for (const [name, text] of Object.entries({ 用户名: '刘记', 身份证号: '430102199001011234' })) {
    await screen.tap(name)
    await screen.type('请输入', text)
    await screen.tap('确定')
  }
  const { backend } = screen
  const own = await openScreen('/pages/my/my', { as: 'restaurant', backend })
  expect(own.text).toContain('刘记')
  const again = await openScreen('/pages/my/gerenziliao', { as: 'restaurant', backend })
  expect(again.text).toMatch(/用户名 刘记 .* 13800000001 身份证号 430102199001011234/)

  const show = async (address: string) => {
    await openPage(address)
    await again.settle()
  }
  await show('/pages/my/qiehuanmendian')
  // Pages opened earlier can still be in the document below an inert ancestor. Their names must
  // not be counted among those of the page on top.
  const names = () =>
    [...again.root.querySelectorAll('article .name')]
      .filter(one => !one.closest('[inert]'))
      .map(one => one.textContent)
  const [first, , third] = names()
  // Index 1 is the second shop, so the first and the third stay, in their old order.
  await again.tap('解绑', 1)
  expect(names()).toEqual([first, third])

  await show('/pages/my/shoucang')
  const [near, ...farther] = names().slice(0, 3)
  await again.tap('离我最近')
  await again.tap('时间从远到近')
  // The opposite order turns [a, b, c] into [c, b, a]: the one that was first comes last.
  expect(names().slice(0, 3)).toEqual([...farther.reverse(), near])
  await again.tap('全部')
  await again.tap('餐饮')
  expect(again.sentTo('mine/searchfavorites').at(-1)).toMatchObject({
    inudstyId: 2,
    searchType: 2,
    tablIdx: 1,
  })
})

test('what members set for themselves is there again, and leaves others as they are', async () => {
  const backend = createBackend()
  // All screens of this test share one backend and differ in account and page only. What one
  // account saves can therefore be looked up by another.
  const opened = (name: string, as: AccountName, query = {}) =>
    openScreen(name, { as, query, backend })

  const places = await opened('/pages/my/xiugaixinxi', 'restaurant')
  await places.tap(places.root.querySelectorAll('[aria-label=修改]')[2]!)
  await places.type('联系人', '陈小静')
  await places.tap('保存')
  // The address was changed by the other account. Both see the new contact, since they share the
  // place.
  const read = await opened('/pages/my/xiugaixinxi', 'member')
  expect(read.text).toContain('陈小静 默认 个人地址')

  const styles = '/pages/shoppingcartshezhi/shoppingcartshezhi'
  await (await opened(styles, 'restaurant')).tap('隐藏悬浮窗')
  // Unlike the address, the style belongs to the account: the one that changed it keeps the
  // change, and the other still has 购物车 checked.
  for (const [as, style] of [
    ['restaurant', '隐藏悬浮窗'],
    ['member', '购物车'],
  ] as const) {
    const { root } = await opened(styles, as)
    expect(root.querySelector('[aria-checked=true]')!.closest('.van-cell')!.textContent).toBe(style)
  }

  // Both order for the same place.
  moveBalance(buyerOf(backend.shop, 1001), 77, '充值')
  const points = await opened('/pages/pointsrecord/pointsrecord', 'restaurant', { dpId: 4012 })
  expect(points.text).toContain('+77')
})

test('whoever may act for a merchant no more is themselves again, and sees nothing of it', async () => {
  const screen = await openScreen('/pages/jinhuodan/fuwu', { as: 'sales' })
  const { shops } = screen.backend.shop
  expect(session.shid).toBe('')
  const { ccno, uname } = screen.backend.member('sales')
  const merchant = shops.find(({ shid }) => shid === 2003)!
  // The right is written straight into the records, so nothing tells the open page about it. A
  // minute passes and visibilitychange is fired, as on a return to the app, before the merchant is
  // looked for.
  merchant.people = [...(merchant.people ?? []), ccno]
  await screen.wait(60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap(uname)
  await screen.tap(merchant.name)
  expect(session.shid).toBe(2003)
  expect(screen.text).toContain(merchant.name)

  // The session still names 2003 when the right is gone. Switching to the tab has to notice that,
  // empty the session, say so in a toast and take the merchant's name off the screen.
  merchant.people = merchant.people.filter(one => one !== ccno)
  await switchTab('/pages/jinhuodan/fuwu')
  await screen.settle()
  expect([session.shid, feedback.toast]).toEqual(['', expect.stringContaining('不再管理')])
  expect(screen.text).not.toContain(merchant.name)
})

test.each([
  ['offline/UpdateSystem', { moduleId: 2, img: '🍲' }, 'offline/GetHanderAllIndustry', '🍲'],
  ['merchant/modifyEnableStatus', { merchantIds: 2001, status: 101 }, 'mine/guessyoulike', '青禾'],
])('what staff set by %s buyers see at once', async (path, data, seen, text) => {
  const backend = createBackend()
  // Searching the whole answer as text lets one check serve two services whose replies need not
  // look alike.
  const isThere = async () =>
    JSON.stringify(await send(backend, 'member', seen, { pageNum: 1, pageSize: 9 })).includes(text)
  const before = await isThere()
  await send(backend, 'manager', path, data)
  // What counts is that the answer changed, not in which direction. The same line thus covers
  // something that appears and something that goes away.
  expect(await isThere()).toBe(!before)
})
