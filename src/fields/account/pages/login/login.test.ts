/*
 * Runs the login page through its ways in: password, SMS code and WeChat, besides the reset of a
 * password. The helpers type into a form and submit it with a double click; the tests then look at
 * the page that is on top, at the session, at the calls that were sent and at the login that is
 * stored for the next start. Much of it pins down where enter() in logins.ts leads: back, to a
 * kept tab, or to a fresh start.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, pageStack, topPage } from '@/common/navigation'
import { memberService, tell } from '@/common/requests'
import { getStored } from '@/common/storage'
import { stepBack } from '@/components/useWayBack'
// Loaded here, since a test waits for calls but not for code.
import '@/platform/simulatedWechat'
import { session } from '@/state/session'

const login = '/pages/login/login'
const home = '/pages/index/index_xinban'
/** Taps the button of a form, and taps it again before anything has come back. */
async function submit(screen: OpenedScreen, form = 0) {
  // Forms count from 0 in page order: on the login page the password form is 0 and the SMS form 1,
  // while the reset shows its own form as 0.
  const button = screen.root.querySelectorAll<HTMLElement>('form .van-button--primary')[form]!
  button.click()
  button.click()
  await screen.settle()
}
/**
 * The stored value is itself JSON text; without one this gives an empty object, so a test can
 * compare either way.
 */
const cached = () => JSON.parse(getStored('file:vlmconfig.json') || '{}')

/**
 * The default number is that of 罗师傅, whose name the tests look for afterwards.
 */
async function typePassword(screen: OpenedScreen, password: string, name = '13800000005') {
  await screen.type('用户名或手机号', name)
  await screen.type('密码', password)
}
/**
 * Asks for a real code first, as one that was not sent could not expire. The backend takes 1234.
 */
async function typeCode(screen: OpenedScreen, code: string) {
  await screen.tap('验证码登录')
  await screen.type('请输入手机号', '13800000005')
  await screen.tap('获取验证码')
  await screen.type('请输入验证码', code)
}

test('a password login opens the home tab and is repeated at the next start', async () => {
  // A store chosen earlier is in storage, and enter() has to drop it.
  const screen = await openScreen(login, { as: 'nobody', stored: { dpId: { communityId: 1 } } })
  // Blanks around the password and within the number are typed on purpose: loginByPassword trims
  // the one before sealing it and tidies the other.
  await typePassword(screen, ' 123456 ', '138 0000 0005 ')
  await submit(screen)

  expect(topPage.value!.address).toBe(home)
  expect(session.info.uname).toBe('罗师傅')
  expect(getStored('dpId')).toBeUndefined()
  const [sent] = screen.sentTo('member/login/app')
  expect(sent.password).toMatch(/^[0-9A-F]{32}$/)
  // What is kept equals what was sent, so the password lies in storage sealed, not as typed.
  expect(cached()).toEqual({ type: 'normal', data: sent })

  // Starts again with nothing but the stored login, on an address that has no part in signing in.
  const restarted = await openScreen('/pages/nowhere', {
    as: 'nobody',
    stored: { 'file:vlmconfig.json': JSON.stringify(cached()) },
  })
  expect(session.info.uname).toBe('罗师傅')
  // The stored login was enough, so the start did not turn to the login by device.
  expect(restarted.sentTo('member/login/uuid')).toEqual([])
})

// With each answer of /member/info replaced by an error, the new name cannot arrive. The old one
// must be gone all the same, and the old number moves to formerMember.
test('who signs in does not read the name of whoever was here before, though their own does not come', async () => {
  const screen = await openScreen(login, {
    as: 'nobody',
    stored: { info: { ccno: 'VM1', uname: '上一位' } },
    answer: (response, path) => (path === '/member/info' ? Response.error() : response),
  })
  await typePassword(screen, '123456')
  await submit(screen)
  expect([session.info.uname, getStored('formerMember')]).toEqual([undefined, 'VM1'])
})

test('the tabs of whoever was here before are not there for who signs in after them', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  await openPage(login)
  await screen.settle()
  await typePassword(screen, '123456')
  await submit(screen)
  expect(session.info.uname).toBe('罗师傅')
  // enter() switches to a tab that is still there just for the same person. For anybody else it
  // relaunches, which leaves home as the single tab and /pages/my/my gone.
  expect(pageStack.tabs.map(({ address }) => address)).toEqual([home])
})

test('an invitation that led to the login holds though the phone has dropped the page beneath', async () => {
  const query = { nameid: '7', vipid: '5001' }
  await openScreen(home, { as: 'nobody', query })
  // A guest is led from home to the login, whose own query now carries the invitation.
  const { address, query: kept } = topPage.value!
  expect(address).toBe(login)
  // Opened by its address alone, the login has no home tab beneath it. enter() then falls back on
  // the query of the login page, takes `back` out and passes the rest to home.
  const reloaded = await openScreen(address, { as: 'nobody', query: kept })
  await typePassword(reloaded, '123456')
  await submit(reloaded)
  expect(reloaded.text).toContain('确定加入该推广人的团队吗？')
})

test('an invitation that was opened before the login still holds after it', async () => {
  const query = { nameid: '7', vipid: '5001' }
  const screen = await openScreen(home, { as: 'restaurant', query })
  // The question is declined as the restaurant, which must not settle it for the person who signs
  // in next.
  await screen.tap('取消')
  await openPage(login)
  await screen.settle()
  await typePassword(screen, '123456')
  await submit(screen)
  // This time there is a home tab, and its query counts before that of the login page; it outlives
  // the relaunch for a new person.
  expect(topPage.value).toMatchObject({ address: home, query })
  expect(screen.text).toContain('确定加入该推广人的团队吗？')
})

test('an SMS login is repeated as such', async () => {
  const screen = await openScreen(login, { as: 'nobody' })
  await typeCode(screen, '1234')
  await submit(screen, 1)
  expect(topPage.value!.address).toBe(home)
  // loginBySms stores its data under another type than a password login, so that the next start
  // repeats the right call.
  expect(cached()).toEqual({
    type: 'onekey',
    data: { telephone: '13800000005', captcha: '1234', phoneUUID: getStored('uuid') },
  })
})

// The first answer gives a code that loginByWechat exchanges; the second also gives a profile, and
// loginByProfile passes its own first page to enter().
test.each([
  ['同意', home],
  ['同意，并提供头像和昵称', '/pages/jinhuodan/fuwu'],
])('WeChat answers %s: its user is in, and the password is kept nowhere', async (answer, page) => {
  const earlier = JSON.stringify({ type: 'normal', data: { username: 'someone else' } })
  const screen = await openScreen(login, { as: 'nobody' })
  // Written to localStorage directly, so the JSON text is encoded once more, the way cached()
  // expects to find it.
  localStorage.setItem('file:vlmconfig.json', JSON.stringify(earlier))
  await screen.tap('微信登录')
  // The first tap comes before the consent and must end in this message.
  expect(screen.text).toContain('请阅读并勾选Velmora隐私政策')

  await screen.tap('我已阅读并同意')
  await screen.tap('微信登录')
  await screen.tap(answer)
  expect(topPage.value!.address).toBe(page)
  expect(session.info.uname).toBe('湘味小馆 刘姐')
  // Both ways call signedIn without a login to repeat, and the one stored earlier for someone else
  // has to go too.
  expect(cached()).toEqual({})
  expect(Object.values(localStorage).join()).not.toContain('123456')
})

const refusal = { code: 500, msg: '设备已停用' }

// Each row gives a name, what happens between typing and submitting, the password or code, the
// form and the message. For form 0 the secret is a password, for form 1 an SMS code.
test.each<[string, (screen: OpenedScreen) => unknown, string, 0 | 1, string]>([
  ['a wrong password', () => {}, '1234567', 0, '登录失败，请检查账号密码是否正确'],
  ['no network', ({ network }) => Object.assign(network, { down: true }), '123456', 0, '登录失败'],
  [
    'a refused device',
    screen => {
      // Without a stored id the login has to ask for one, and that call gets the refusal.
      localStorage.removeItem('xuniID')
      screen.reply('member/device_id', refusal)
    },
    '123456',
    0,
    '设备已停用',
  ],
  ['a wrong code', () => {}, '0000', 1, '验证码错误'],
  ['an old code', screen => screen.wait(6 * 60_000), '1234', 1, '验证码已过期，请重新获取'],
])('%s is said once, and what was typed stays', async (_, prepare, secret, form, message) => {
  const screen = await openScreen(login, { as: 'nobody' })
  await (form ? typeCode : typePassword)(screen, secret)
  // Comes after the typing, since the code must have been sent before six minutes pass, and the
  // count below starts after it.
  await prepare(screen)
  const before = screen.sent.length
  await submit(screen, form)
  expect(screen.root.querySelector('[role=alert]')!.textContent).toBe(message)
  const paths = screen.sent.slice(before).map(({ path }) => path)
  // The button was clicked twice; a path that occurs twice would mean that the second click went
  // through.
  expect(paths).toEqual([...new Set(paths)])
  expect(topPage.value!.address).toBe(login)
  const inputs = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(inputs).toEqual(expect.arrayContaining(['13800000005', secret]))
})

test('a code can be asked for again after a minute, or at once when none went out', async () => {
  const screen = await openScreen(login, { as: 'nobody' })
  await screen.tap('验证码登录')
  await screen.tap('获取验证码')
  expect(screen.text).toContain('请输入11位手机号')
  await screen.type('请输入手机号', '13800000005')
  await screen.tap('获取验证码')
  await screen.wait(30_000)
  // Either number will do, as the test does not depend on which side of a second it looks.
  expect(screen.text).toMatch(/(29|30) 重新获取/)
  // Nothing ticks while the user looks for the SMS in another app.
  vi.setSystemTime(Date.now() + 30_000)
  // 30 seconds were waited and 30 skipped by the clock. One more tick has to notice that the
  // minute is over, though the countdown had run for just half of it.
  await screen.wait(1000)
  screen.network.down = true
  await screen.tap('重新获取验证码')
  expect(screen.text).toContain('重新获取验证码')
  // The tap without a number sent nothing. The first code and the one that failed offline make
  // two, and after the failure no new minute starts.
  expect(screen.sentTo('message/send/captcha')).toHaveLength(2)
})

test('a number counts as it was meant, and a corrected one gets its code at once', async () => {
  const screen = await openScreen(login, { as: 'nobody' })
  await screen.tap('验证码登录')
  // Blanks and the country code are dropped: 19900000001 is what gets sent.
  await screen.type('请输入手机号', '+86 199 0000 0001')
  await screen.tap('获取验证码')
  await screen.type('请输入验证码', '1234')
  await submit(screen, 1)
  expect(screen.text).toContain('该手机号未注册，可以直接用微信登录')
  await screen.type('请输入手机号', '138 0000 0005')
  // No minute has passed since the first code, but that one went to another number.
  await screen.tap('获取验证码')
  expect(screen.sentTo('message/send/captcha')).toEqual([
    { telephone: '19900000001' },
    { telephone: '13800000005' },
  ])
})

test('a forgotten password is replaced, but not by an empty one', async () => {
  const screen = await openScreen(login, { as: 'nobody' })
  await typePassword(screen, 'forgotten')
  await screen.tap('忘记密码？')
  await screen.type('请输入手机号', '13800000005')
  await screen.tap('获取验证码')
  await screen.type('请输入验证码', '1234')
  // Nothing, two that differ in the last letter, and seven characters where six are allowed.
  for (const [first, second, problem] of [
    ['', '', '请输入新密码'],
    ['abc', 'abd', '两次密码不一致'],
    ['abcdefg', 'abcdefg', '新密码不能超过六位'],
  ] as const) {
    await screen.type('新密码，最多六位', first)
    await screen.type('再次输入新密码', second)
    await submit(screen)
    expect(screen.text).toContain(problem)
  }
  expect(screen.sentTo('member/resetPassword')).toEqual([])

  await screen.type('新密码，最多六位', 'abc123')
  await screen.type('再次输入新密码', 'abc123')
  await submit(screen)
  expect(screen.text).toContain('重置成功')
  await screen.wait(600)
  // The word typed before the reset, now outdated, is not left in the field.
  expect(screen.root.querySelector<HTMLInputElement>('[placeholder=密码]')!.value).toBe('')
  await typePassword(screen, 'abc123')
  await submit(screen)
  expect(topPage.value!.address).toBe(home)
})

test('a sign-in that a page waits for leads back to it', async () => {
  const screen = await openScreen('/pages/management/addcompany', { as: 'nobody' })
  await openPage(login)
  await screen.settle()
  await typePassword(screen, '123456')
  await submit(screen)
  // This address is in the list `waiting` of logins.ts, so enter() goes back to it instead of
  // opening home.
  expect(topPage.value!.address).toBe('/pages/management/addcompany')
})

// `who` picks the account that signs in by password; undefined stands for the way through WeChat.
test.each([
  ['the same person goes on where the login had run out', 'restaurant', '/pages/my/shezhi'],
  ['who signs in by WeChat goes on there, too', undefined, '/pages/my/shezhi'],
  ['somebody else starts at home', 'driver', '/pages/index/index_xinban'],
] as const)('%s', async (_, who, address) => {
  const screen = await openScreen('/pages/my/shezhi', {
    as: 'restaurant',
    stored: { liulan: [{ name: '青椒' }] },
    answer(response, path) {
      // Impatient by then, they would leave as a guest.
      if (path.startsWith('/member/login/')) stepBack()
      return response
    },
  })
  // The login ends on the service's side alone, so the app learns of it with its next call, which
  // follows here.
  screen.backend.expire(session.token)
  memberService.post('member/modify/returnOldTel').catch(tell)
  await screen.wait(2500)
  if (who) {
    const { phone, password } = screen.backend.member(who)
    await typePassword(screen, password, phone)
    await submit(screen)
  } else
    for (const text of ['我已阅读并同意', '微信登录', '同意，并提供头像和昵称'])
      await screen.tap(text)
  // enter() may wait for word of who has signed in before it leaves the page.
  await screen.wait(500)
  // The WeChat row answers with a profile, which otherwise opens /pages/jinhuodan/fuwu; going back
  // to the interrupted page comes first.
  expect(topPage.value!.address).toBe(address)
  // The list stays for the same person and is cleared for the driver.
  expect(Boolean(getStored('liulan'))).toBe(who !== 'driver')
})
