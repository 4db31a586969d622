/*
 * Walks through the ways into the app and out of it: password, SMS and WeChat logins, renewal,
 * expiry, logout, and what a second tab notices of them. The tests drive the login forms through
 * `byPassword`, `bySms` and `byWechat`, and judge the outcome by the page that `shown` reads and
 * `opens` waits for. State lives in the browser's local storage, which the tests alter directly to
 * imitate an expired login. A reload then makes the app start from what is stored.
 */
import type { Page, WebSocket } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, told } from './app'

/**
 * Pages that are covered are `inert`, so this finds the one in use; two matches would make the
 * locator throw.
 */
const shown = (page: Page) => page.locator('.page:not([inert])').getAttribute('data-page')
const opens = (page: Page, address: string) => expect.poll(() => shown(page)).toBe(address)

/** Opens another page of the running app, as a link in it does. */
const goTo = (page: Page, address: string) =>
  page.evaluate(address => {
    // The document stays loaded, so what the app holds in memory survives, unlike with a reload.
    location.hash = address
  }, address)

const login = '/pages/login/login'
const home = '/pages/index/index_xinban'

/**
 * The default is the number that `bySms` uses too, which is why both logins show the same name.
 */
async function byPassword(page: Page, username = '13800000005') {
  await page.getByPlaceholder('用户名或手机号').fill(username)
  await page.getByPlaceholder('密码').fill('123456')
  await page.getByPlaceholder('密码').press('Enter')
}

async function bySms(page: Page) {
  await page.getByText('验证码登录').tap()
  await page.getByPlaceholder('请输入手机号').fill('13800000005')
  await page.getByText('获取验证码').tap()
  await page.getByPlaceholder('请输入验证码').fill('1234')
  await page.getByRole('button', { name: '登录', exact: true }).tap()
}

/**
 * The last tap needs `exact`, or '同意' would also match '我已阅读并同意'.
 */
async function byWechat(page: Page) {
  await page.getByText('我已阅读并同意').tap()
  await page.getByText('微信登录').tap()
  await page.getByText('同意', { exact: true }).tap()
}

test.each([
  ['password', byPassword, '罗师傅'],
  ['SMS', bySms, '罗师傅'],
  ['WeChat', byWechat, '湘味小馆 刘姐'],
])('a login by %s opens the home tab and outlives a restart', async (_, signIn, name) => {
  const page = await openApp('nobody', login)
  await signIn(page)
  await opens(page, home)
  await page.reload()
  await opens(page, home)
  await goTo(page, '/pages/my/shezhi')
  await page.getByText(name).waitFor()
})

test('a password login is renewed by the next start; a logout ends it for good', async () => {
  const page = await openApp('nobody', login)
  await byPassword(page)
  await opens(page, home)
  // Only this entry is spoilt; whatever else the login has stored is left for the next start to
  // renew it from.
  await page.evaluate(() => localStorage.setItem('cookie', '"expired"'))
  const sockets: WebSocket[] = []
  // Listening begins before the reload, so sockets opened during the start are counted too.
  page.on('websocket', socket => {
    if (socket.url().includes('vlm-ecology')) sockets.push(socket)
  })
  // Those of the page before are never said to be closed.
  page.once('framenavigated', () => sockets.splice(0))
  await page.reload()
  await expect.poll(() => page.evaluate(() => localStorage.getItem('cookie'))).toMatch(/driver-/)

  await goTo(page, '/pages/my/shezhi')
  // Counted anew at each poll. More than one must be open before the logout, or the zero after it
  // would prove nothing.
  const open = () => sockets.filter(socket => !socket.isClosed()).length
  await expect.poll(open).toBeGreaterThan(1)
  await page.getByText('退出登录').tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await opens(page, login)
  await expect.poll(open).toBe(0)
  // One more start shows that nothing is left in storage from which the login could be renewed.
  await page.reload()
  await goTo(page, '/pages/my/shezhi')
  await page.getByText('未登录').waitFor()
})

test('an expired login leads to the login page, and from there back to work', async () => {
  const page = await openApp('sales')
  await opens(page, home)
  // The order matters: the app must know its user before the cookie is spoilt, and only the reload
  // makes it use the spoilt one.
  const expire = async () => {
    // Whoever is not known yet starts as a guest.
    await page.waitForFunction(() => localStorage.getItem('info'))
    await page.evaluate(() => localStorage.setItem('cookie', '"expired"'))
    await page.reload()
    // In the words of the service or of the app, whichever call hears of it first.
    await told(page, '过期，请')
    await opens(page, login)
  }
  await expire()
  await byPassword(page, '13800000007')
  await opens(page, home)

  // Without a login, the home page is there for guests.
  await page.evaluate(() => localStorage.removeItem('file:vlmconfig.json'))
  // This time nobody logs in; going back from the login page has to show the home page with its
  // goods.
  await expire()
  await page.getByText('密码登录').waitFor()
  await page.goBack()
  await opens(page, home)
  await page.getByText('老长沙米粉').waitFor()
})

test('a tab says who has signed out and in in another one, and starts afresh', async () => {
  const page = await openApp('sales', '/pages/my/shezhi')
  await page.getByText('彭宇').waitFor()
  // A page of the same context shares local storage with the first one, as two tabs of one browser
  // do.
  const other = await page.context().newPage()
  await other.goto(`${new URL(page.url()).origin}/#/pages/my/shezhi`)
  await other.getByText('退出登录').tap()
  await other.getByRole('button', { name: '确定' }).tap()
  await page.getByText('另一个窗口退出了登录').waitFor()
  await byPassword(other)
  await opens(other, home)
  await page.getByText('另一个窗口登录了罗师傅的账号').waitFor()
  await page.getByText('知道了').tap()
  await opens(page, home)
  // The tab in which the login was made gets no notice of it.
  expect(await other.getByText('知道了').count()).toBe(0)
})

test("WeChat's own page leads back to where the user was, without a trace of its code", async () => {
  const page = await openApp('nobody', '/pages/my/shezhi')
  const landing = '/pages/index/check_wx_login/check_wx_login'
  await page.getByText('未登录').waitFor()
  await goTo(page, landing)
  await page.getByText('允许').tap()
  await page.getByText('湘味小馆 刘姐').waitFor()
  // Read once without polling, as the name awaited above already shows that the login is through.
  expect(await shown(page)).toBe('/pages/my/shezhi')
  expect(page.url()).not.toContain('code=')

  // Who declines is not asked again and again, and goes on from there by another way.
  await goTo(page, landing)
  await page.getByText('拒绝').tap()
  await opens(page, login)
  // The page left before the detour is still remembered, so this login ends there and not on the
  // home page.
  await byPassword(page, '13800000001')
  await opens(page, '/pages/my/shezhi')

  // A link with somebody else's code signs nobody in.
  await page.goto(`${page.url().split('#')[0]}?code=simulated&state=2#${landing}`)
  await opens(page, login)
})
