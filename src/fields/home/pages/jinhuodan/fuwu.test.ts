/*
 * Drives the services page in several roles: its menu tabs, store switch, search, and the merchant
 * for whom somebody acts. Refusals and lost answers are queued before the tap or relaunch that
 * triggers the request. Coming back to the app is imitated by `outdate()` and `newMoment()`
 * followed by `settle()`, which lets the new requests finish. The acting merchant lives in the
 * shared `session`, so some tests set it with `actFor` and others read it after choosing in the
 * page.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { pageStack, relaunch } from '@/common/navigation'
import { newMoment, outdate } from '@/components/useFresh'
import { actFor, session } from '@/state/session'
import { rightsOf } from '../../../../../backend/records/rights'

const SERVICES = '/pages/jinhuodan/fuwu'
const refusal = (code: number, msg: string) => ({ code, msg, data: null })

test('of quick taps the first opens its function, at once', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  await screen.tap('商户')
  // Both clicks are fired in one go without waiting, unlike `screen.tap`. The second one thus
  // arrives before the first function has opened.
  for (const name of ['行业添加', '招商申请'])
    [...screen.root.querySelectorAll<HTMLElement>('button')]
      .find(({ textContent }) => textContent?.trim() === name)!
      .click()
  await screen.settle()
  // The services page and the first function: a third entry would mean that the second click got
  // through.
  expect(pageStack.pages).toHaveLength(2)
  expect(screen.text).toContain('行业名称')
})

test('a refused switch keeps the store', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  // Holds for the first switch only. The same taps are repeated below and then succeed.
  screen.reply('offline/switch/offlineStoreSelected', refusal(500, '您没有这家门店的权限'))
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  expect(screen.text).toContain('您没有这家门店的权限')
  expect(screen.text).toContain('河畔自助店')

  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  expect(screen.sentTo('offline/switch/offlineStoreSelected').at(-1)).toEqual({
    offlineStoreId: '6002',
  })
  expect(screen.text).toContain('已切换到麓谷自助店')
  expect(screen.text).not.toContain('河畔自助店')
})

test('searches the menu, and opens what was found', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  await screen.tap(screen.root.querySelector('[aria-label=搜索功能]')!)
  await screen.tap('搜索')
  expect(screen.text).toContain('请输入服务功能名称')
  // An empty search is stopped in the page with a hint and sends no request.
  expect(screen.sentTo('member/menuSearch')).toEqual([])

  await screen.type('请输入服务功能名称', '弹窗')
  await screen.tap('搜索')
  await screen.wait(500)
  expect(screen.sentTo('member/menuSearch')).toHaveLength(1)
  await screen.tap('首页弹窗设置')
  expect(screen.text).toContain('商户弹窗图片')
})

test('leaves with an expired login', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  screen.reply('member/menuDetail', refusal(401, '登录已过期'))
  await screen.tap('商户')
  expect(pageStack.pages.at(-1)?.address).toBe('/pages/my/my')
  expect(screen.text).not.toContain('服务 我的')
})

test('an expired login closes nothing that was opened meanwhile', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  // The refusal is still on its way when the next click opens a page. Leaving because of it must
  // not take that page along, so the stack has to keep two entries.
  screen.reply('member/menuDetail', refusal(401, '登录已过期'))
  for (const name of ['商户', '今日数据'])
    [...screen.root.querySelectorAll<HTMLElement>('.van-tab, button')]
      .find(({ textContent }) => textContent?.trim() === name)!
      .click()
  await screen.settle()
  expect(pageStack.pages).toHaveLength(2)
})

test('a group that panels share with pages stands once, and holds both', async () => {
  const screen = await openScreen(SERVICES, { as: 'restaurant' })
  // Tapping the group once must bring up entries of both kinds. Were it listed twice, the first
  // tab would show just one of them.
  await screen.tap('采购')
  for (const name of ['活动商品', '购物车']) expect(screen.text).toContain(name)
})

test('a menu whose groups did not come is no empty one, and comes with the next try', async () => {
  // Starting at another address leaves time to queue the refusal. Opened directly, the services
  // page would have asked for its groups before that.
  const screen = await openScreen('/pages/nowhere', { as: 'manager' })
  screen.reply('member/menuList', refusal(500, '系统繁忙'))
  await relaunch(SERVICES)
  await screen.settle()
  // A failed request must not read like a menu without functions.
  expect(screen.text).not.toContain('还没有可用的功能')
  await screen.tap('重新加载')
  expect(screen.text).toContain('自助店商品设置')
})

test('whoever comes back to the app finds the functions that they may use by now', async () => {
  const screen = await openScreen(SERVICES, { as: 'sales' })
  await screen.tap('客户')
  const { roles } = rightsOf(screen.backend)
  const { memberId } = screen.backend.member('sales')
  // Takes the member out of the roles in the backend while the page is open, so the tab that was
  // chosen above has to vanish on return.
  for (const role of roles) role.members = role.members.filter(id => id !== memberId)
  outdate()
  newMoment()
  await screen.settle()
  expect(screen.text).toContain('购物车')
  expect(screen.text).not.toContain('客户')
})

test('panels of a merchant name the one that somebody has chosen to act for', async () => {
  const screen = await openScreen(SERVICES, { as: 'supplier' })
  await screen.tap(screen.root.querySelector('.who .name')!)
  await screen.tap('湘味小馆')
  await screen.tap('商品货架')
  // The pattern is anchored at the start: the panel's title comes first, and directly after it the
  // merchant who was chosen.
  expect(screen.text).toMatch(/^商品货架 湘味小馆/)
})

test('a manager who has helped a merchant gets back to themselves', async () => {
  const screen = await openScreen(SERVICES, { as: 'manager' })
  await screen.tap(screen.root.querySelector('.who .name')!)
  // The way back to oneself is offered only while acting for somebody, so it is missing at first
  // and present after the choice.
  expect(screen.text).not.toContain('我自己')
  await screen.tap('湘味小馆')
  expect(session.shid).toBe(2201)
  await screen.tap('湘味小馆')
  await screen.tap('我自己')
  // An empty `shid` stands for acting for nobody, where 2201 stood for the chosen merchant.
  expect(session.shid).toBe('')
  expect(screen.text).toContain('运 运营经理 何岚')
})

// After a refusal as a repeated request the figures must still appear. With no reply at all the
// merchant's name is enough, since it is known from `actFor`.
test.each([
  ['comes back at once', refusal(500, '操作已生效，请勿重复操作！'), '湘味小馆 营业中 今日销售'],
  ['has a weak signal', 'no reply', '湘味小馆'],
])('whoever %s still reads for which merchant they act', async (_, reply, shown) => {
  const screen = await openScreen(SERVICES, { as: 'supplier' })
  actFor(2201, '湘味小馆')
  for (const path of ['business/selectInformation', 'member/merchantSaleData'])
    screen.reply(path, reply)
  await relaunch('/pages/jinhuodan/fuwushangjia')
  await screen.wait(1000)
  expect(screen.text).toContain(shown)
})

test('the figures of a merchant outlast a weak signal, but not the change to another one', async () => {
  const screen = await openScreen(SERVICES, { as: 'supplier' })
  const paths = ['business/selectInformation', 'member/merchantSaleData']
  const comeBack = async () => {
    // Neither request gets an answer, so whatever shows afterwards was kept from before.
    for (const path of paths) screen.reply(path, 'no reply')
    outdate()
    newMoment()
    await screen.settle()
  }
  await comeBack()
  expect(screen.text).toContain('青禾蔬菜 营业中 今日销售')
  actFor(2201, '湘味小馆')
  await comeBack()
  expect(screen.text).toContain('湘味小馆')
  // Figures kept under the new name would belong to the merchant before, so they must go even
  // though no new ones have come.
  expect(screen.text).not.toMatch(/青禾蔬菜|今日销售/)
})
