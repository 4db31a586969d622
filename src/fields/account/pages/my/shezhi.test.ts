/*
 * Covers the settings page: signing out and switching accounts, the check for updates, and the
 * switch for the logistics fee. Leaving has to work whatever the network does, and has to clear
 * what belonged to the user. The tests therefore disturb the calls once the page is open, then
 * look at the storage, the sockets and the page on top.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { eventBus } from '@/common/events'
import { feedback } from '@/common/feedback'
import { goBack, openPage, topPage } from '@/common/navigation'
import { getStored, setStored } from '@/common/storage'

const settings = '/pages/my/shezhi'
const login = '/pages/login/login'

/**
 * Confirms the question, too. Ten seconds are ample for waits such as the three of patiently() to
 * run out when nothing answers.
 */
async function leave(screen: OpenedScreen, action: string) {
  await screen.tap(action)
  await screen.tap('确定')
  await screen.wait(10_000)
}

test('a logout leaves nothing but a new device id, and closes the sockets', async () => {
  const cached = JSON.stringify({ type: 'normal', data: { username: 'a' } })
  const stored = { xuniID: 'old', 'file:vlmconfig.json': cached }
  const screen = await openScreen(settings, { as: 'member', stored })
  const heard: unknown[] = []
  eventBus.on('add-to-cart', id => heard.push(id))
  // Makes sure that there are sockets to close, or the empty list below would prove nothing.
  expect(screen.backend.sockets.addresses.length).toBeGreaterThan(0)

  await leave(screen, '退出登录')
  expect(topPage.value!.address).toBe(login)
  expect(Object.keys(localStorage)).toEqual(['xuniID'])
  // Listeners get the new id, once, and it is the one in storage by then.
  expect(heard).toEqual([getStored('xuniID')])
  expect(getStored('xuniID')).not.toBe('old')
  expect(screen.backend.sockets.addresses).toEqual([])
  // The logout must go out while the member's token is still at hand; cleared storage first would
  // send it without one.
  expect(
    screen.sent.find(({ path }) => path === '/member/logout')!.headers.get('authorization'),
  ).toMatch(/^member-/)
})

test.each([
  ['/pages/management/newlybuilt', {}],
  ['/pages/xiaoxi2/liaotian', { groupId: 20_011_001, groupMemberType: 2 }],
])('who signs out learns that what was typed on %s goes', async (address, query) => {
  const screen = await openScreen(address, { as: 'manager', query })
  // Works for a form and for a chat, whose field may be a textarea; readonly inputs are passed
  // over, as they cannot be typed in.
  const field = screen.root.querySelector<HTMLInputElement>('input:not([readonly]), textarea')!
  field.value = '城南仓'
  field.dispatchEvent(new Event('input'))
  // The page with the text stays beneath the settings, so its content is still at stake.
  await openPage(settings)
  await screen.settle()
  await screen.tap('退出登录')
  expect(feedback.question!.message).toContain('还没有提交的内容会清除')
})

test.each<[string, (screen: OpenedScreen) => unknown]>([
  ['an expired login', () => setStored('cookie', 'expired')],
  ['no network', ({ network }) => Object.assign(network, { down: true })],
  ['a silent network', ({ network }) => Object.assign(network, { silent: true })],
  ['a refused device id', ({ reply }) => reply('member/device_id', { code: 500, msg: 'no' })],
])('%s does not keep the user from switching accounts', async (_, prepare) => {
  const screen = await openScreen(settings, { as: 'member' })
  // Runs once the page has loaded, since the page itself needs its answers to be shown in full.
  await prepare(screen)
  await leave(screen, '切换账号')
  expect(topPage.value!.address).toBe(login)
  expect(getStored('cookie')).toBeUndefined()
})

test('a service that never answers does not hide the way out', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  screen.network.silent = true
  // Not awaited: with a silent network the opening may take as long as the page is willing to
  // wait.
  openPage(settings)
  await screen.wait(3100)
  expect(screen.text).toContain('退出登录')
})

test('who is asked for twice within a moment is still signed in', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  // A refusal of this kind says nothing about the login, so the page neither treats the member as
  // a guest nor shows them the text.
  screen.reply('member/info', { code: 500, msg: '操作已生效，请勿重复操作！' })
  openPage(settings)
  await screen.settle()
  expect(screen.text).toContain('退出登录')
  expect(screen.text).not.toContain('重复操作')
})

test('a browser has the newest version, also after a check that failed', async () => {
  const screen = await openScreen(settings)
  screen.reply('getversion', { code: 500, msg: '稍后再试' })
  // A failed check must leave the button usable, as the second tap shows.
  await screen.tap('检查更新')
  expect(screen.text).toContain('暂无版本号')
  await screen.tap('检查更新')
  expect(screen.text).toContain('当前为最新版本')

  // One for the packaged apps is nothing to a browser.
  screen.reply('getversion', { code: 200, data: { version: '9.0.0' } })
  await screen.tap('检查更新')
  expect(feedback.question).toBe(null)
})

test('the logistics fee is switched for the whole app', async () => {
  const screen = await openScreen(settings, { as: 'supplier' })
  const heard: unknown[] = []
  eventBus.on('wuliuban', shown => heard.push(shown))
  // Finds the switch anew at each tap, because the page is left and returned to between the two.
  const change = () => screen.tap(screen.root.querySelector('[role=switch]')!)
  await change()
  await openPage('/pages/pinlei/fenlei2')
  await screen.settle()
  // Another page shows price and freight apart, so the setting reaches beyond this one.
  expect(screen.text).toContain('商品价:￥4.370/斤 包邮费:￥0.230/斤')
  goBack()
  await screen.settle()
  await change()
  expect(heard).toEqual([true, false])
  expect(getStored('wuliuban')).toBe(false)
  // A member is not offered the switch that a supplier has.
  expect((await openScreen(settings, { as: 'member' })).text).not.toContain('显示物流费')
})
