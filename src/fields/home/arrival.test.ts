/*
 * Drives the home page through the links it can be opened with, then checks three traces: which
 * requests were sent, which page is on top and what was stored. `arrive` prepares the address,
 * state and user agent for apps that vouch for the user by a code; tests about a plain browser or
 * a member already signed in open the screen directly. Answers are bent per test to play lost,
 * refused or repeated requests.
 */
import { refusesRepeated } from '@tests/refusesRepeated'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { pageStack, topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

const HOME = '/pages/index/index_xinban'

/** Opens the home page as WeChat and Alipay do: with a code in the address. */
async function arrive(
  search: string,
  query: object,
  userAgent: string,
  stored = {},
  answer = refusesRepeated(),
) {
  // The code belongs in the search part of the address, while the link's own fields reach the page
  // as its query. An empty `search` also clears what an earlier test had left there.
  history.replaceState(null, '', `/${search}`)
  // Has to be set before the screen opens: a code counts only with the state that was kept for it,
  // 77 here for WeChat and 78 in `stored` for Alipay.
  sessionStorage.setItem('wechat-state', '77')
  // An own property hides the inherited user agent; the rest still comes from the real navigator
  // through the prototype.
  vi.stubGlobal('navigator', Object.create(navigator, { userAgent: { value: userAgent } }))
  const screen = await openScreen(HOME, {
    as: 'nobody',
    query: { ...query },
    stored: { 'alipay-state': 78, ...stored },
    answer,
  })
  // What signs in is fetched only now.
  await vi.dynamicImportSettled()
  // What is refused as a repetition is asked again a moment later.
  await screen.wait(2000)
  // The sign-in code is imported only once the question of who is here has been answered, which
  // may have taken the wait above.
  await vi.dynamicImportSettled()
  await screen.settle()
  return screen
}
const exchanges = (screen: OpenedScreen) =>
  screen.sent.filter(({ path }) => path.endsWith('/getAccessToken'))

/**
 * The link's `id` and `shid` go out under other names: `id` 9 becomes `vipcode` 9, and `shid` 2001
 * becomes `merchantId` 2001.
 */
const sender = { id: '9', shid: '2001' }
const fromSender = { vipcode: '9', merchantId: '2001' }

// Each row holds the title, search, query, user agent, path before `/getAccessToken`, and what is
// sent besides the code. Only the mini program sends the sender along.
test.each([
  ['WeChat', '?code=simulated&state=77', sender, 'MicroMessenger', '/wechat', {}],
  ['Alipay', '?auth_code=simulated&state=78', sender, 'AlipayClient', '/wechat/xcx', {}],
  [
    'the mini program',
    '',
    { ...sender, code: 'simulated' },
    'MicroMessenger miniProgram',
    '/wechat/xcx',
    fromSender,
  ],
  [
    'the mini program with a phone number',
    '',
    { ...sender, code: 'simulated', phoneCode: 'p', nickName: '刘姐' },
    'MicroMessenger miniProgram',
    '/wechat/xcx',
    { phoneCode: 'p', nickName: '刘姐', ...fromSender },
  ],
])('%s signs in whoever follows a link, which then goes on', async (...row) => {
  const [, search, query, userAgent, way, sent] = row
  const screen = await arrive(search, query, userAgent)
  expect(exchanges(screen)).toMatchObject([{ path: `${way}/getAccessToken` }])
  expect(exchanges(screen)[0]!.data).toEqual({ code: 'simulated', ...sent })
  expect(getStored<object>('info')).toMatchObject({ ccno: 'VM100001' })
  // Without the password that came with it.
  const user = { b124: '13800000001', nickName: '湘味小馆 刘姐' }
  // Only the WeChat way stores what the sign-in answers; the other rows must leave `userData`
  // unset.
  expect(getStored('userData')).toEqual(way === '/wechat' ? user : undefined)
  expect(topPage.value).toMatchObject({
    address: '/pages/selfshouyin/selfshouyin',
    query: { shid: '2001' },
  })
})

// Signing in after another member clears what was left on the phone, the invitation included, so
// it has to be remembered a second time. The 9 is the link's `id`.
test('who has invited somebody is still known when another member had used the phone', async () => {
  const former = { formerMember: 'VM100009' }
  await arrive('?code=simulated&state=77', sender, 'MicroMessenger', former)
  expect(getStored<object>('info')).toMatchObject({ ccno: 'VM100001' })
  expect(getStored('huyuanids')).toBe('9')
})

test('a sign-in without an answer is tried again, and a refused one leads to the login with the link', async () => {
  let isLost = true
  const recruitment = { nameid: '1007', vipid: '5' }
  const screen = await arrive(
    '?code=simulated&state=77',
    recruitment,
    'MicroMessenger',
    {},
    async (response, path) => {
      if (!path.endsWith('/getAccessToken')) return response
      // A thrown error counts as no answer and brings the question whether to try again; the
      // refusal below is an answer, so it leads to the login instead.
      if (isLost) throw new TypeError('Failed to fetch')
      return Response.json({ code: 500, msg: '授权码已使用', data: null })
    },
  )
  expect(screen.text).toContain('还没有登录。再试一次吗？')
  isLost = false
  await screen.tap('确定')
  expect(screen.text).toContain('授权码已使用')
  expect(topPage.value).toMatchObject({ address: '/pages/login/login', query: recruitment })
})

test('a member whose name is refused as a repetition at first is no guest', async () => {
  let asked = 0
  const recruitment = { nameid: '1007', vipid: '5', code: 'simulated' }
  const screen = await arrive(
    '',
    recruitment,
    'MicroMessenger miniProgram',
    {},
    async (response, path) => {
      if (!path.endsWith('member/info')) return response
      // A refused call also restarts the second. After a call at 0 ms, one at 600 is refused, and
      // so is one at 1400, only 800 later; one at 2500 gets through.
      const isRepeated = Date.now() - asked < 1000
      asked = Date.now()
      if (!isRepeated) return response
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！', data: null })
    },
  )
  await screen.wait(3000)
  expect(screen.text).toContain('确定加入该推广人的团队吗？')
})

test('what the user came from waits for the sign-in of the mini program, but not for long', async () => {
  const signIn = (address: string, query: object, at = Date.now()) =>
    arrive('', { code: 'simulated' }, 'MicroMessenger miniProgram', {
      interrupted: { address, query, at },
    })
  const bill = ['/pages/friendpay/friendpay', { orderid: '7' }] as const
  // With `at` 0 the interrupted page is far too old to be returned to, so the user stays on the
  // home page. The next call uses the present time and is led to the bill.
  await signIn(...bill, 0)
  expect(topPage.value!.address).toBe(HOME)
  // Passed on with the page, the code would sign in a friend as its user.
  expect(location.hash).toBe(`#${HOME}`)
  await signIn(...bill)
  expect(topPage.value).toMatchObject({ address: bill[0], query: bill[1] })
  // Whoever has invited a new member is credited with them.
  expect(exchanges(await signIn(HOME, sender))[0]!.data).toMatchObject(fromSender)
  // The home page is opened again with the recruitment that was interrupted, so the question must
  // come up once, not once per opening.
  const screen = await signIn(HOME, { nameid: '1007', vipid: '5' })
  await screen.tap('取消')
  expect(screen.text).not.toContain('确定加入该推广人的团队吗？')
})

test('a code that nobody here asked for signs nobody in', async () => {
  const screen = await arrive('?auth_code=simulated&state=1', {}, 'AlipayClient')
  // The state 1 in the address differs from the stored 78, so the code must not even be sent.
  expect(exchanges(screen)).toEqual([])
})

test('a browser leads to the login first, then on', async () => {
  const screen = await openScreen(HOME, { as: 'nobody', query: sender })
  expect(topPage.value!.address).toBe('/pages/login/login')
  // Following the link has to wait for the login; otherwise the store would be looked up for
  // nobody.
  expect(screen.sentTo('experienceshovip/CodeIsStore')).toEqual([])
})

test('a link is followed once: the way back leads home', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant', query: sender })
  expect(topPage.value!.address).toBe('/pages/selfshouyin/selfshouyin')
  await screen.wayBack()
  // This event makes the home page load anew, as it does after a sign-in. The link must not be
  // followed again by that.
  pageEvents.emit('arcBlazer', 100)
  await screen.settle()
  expect(topPage.value!.address).toBe(HOME)
})

test('the way back leads home, too, once the browser has loaded the page anew', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant', query: sender })
  // Only the page on top is open by then.
  Object.assign(pageStack, { pages: [topPage.value], tabs: [] })
  // Lets the reduced stack take effect first, so that the way back finds no home page beneath.
  await screen.settle()
  await screen.wayBack()
  expect(topPage.value!.address).toBe(HOME)
})

// The text 'null' counts as no promoter, and the empty `id` and `shid` name no member, so the
// second row has nothing to follow.
test.each([
  ['1007', true],
  ['null', false],
])('recruitment by %s asks before it joins the team', async (nameid, asks) => {
  const screen = await openScreen(HOME, {
    as: 'restaurant',
    query: { nameid, vipid: '5', id: '', shid: '' },
  })
  expect(screen.text.includes('确定加入该推广人的团队吗？')).toBe(asks)
  if (!asks) return
  screen.network.down = true
  await screen.tap('确定')
  // The connection must be back before the second tap, or the join would be lost again.
  screen.network.down = false
  expect(screen.text).toContain('您可能还没有加入团队。再试一次吗？')
  await screen.tap('确定')
  const joined = { nameId: '1007', vipId: '5' }
  // The lost try may be among the sent requests as well, so the last one is compared.
  expect(screen.sentTo('promotion/UpdatezhaoshangTeam').at(-1)).toEqual(joined)
  expect(screen.text).toContain('发展成功')
})

test('a link that is opened where the app is open already is followed once', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant' })
  history.pushState(null, '', `#${HOME}?nameid=1007&vipid=5`)
  // `pushState` fires no `popstate` by itself, so the event is dispatched by hand.
  dispatchEvent(new PopStateEvent('popstate'))
  await screen.settle()
  await screen.tap('取消')
  expect(screen.text).not.toContain('确定加入该推广人的团队吗？')
})

test.each([['member/info'], ['experienceshovip/CodeIsStore']])(
  'a link that %s left unanswered can be opened again',
  async path => {
    let isLost = true
    const screen = await openScreen(HOME, {
      as: 'restaurant',
      query: sender,
      answer(response, asked) {
        // Each row loses a different step: finding out who is here, or looking up the store. Both
        // must end in the same offer to try again.
        if (isLost && asked.endsWith(path)) throw new TypeError('Failed to fetch')
        return response
      },
    })
    expect(screen.text).toContain('链接还没有打开')
    isLost = false
    await screen.tap('确定')
    expect(topPage.value!.address).toBe('/pages/selfshouyin/selfshouyin')
  },
)

test('who has invited somebody is still known when the question about it is left by the way back', async () => {
  const screen = await openScreen(HOME, { as: 'store', query: { id: '1005' } })
  expect(screen.text).toContain('是否绑定该会员为您的推广人？')
  await screen.wayBack()
  // The invitation is stored before anything is asked, so leaving the question unanswered doesn't
  // lose it.
  expect(getStored('huyuanids')).toBe('1005')
})

test('a link that names only a member leads to their store', async () => {
  const screen = await openScreen(HOME, { as: 'restaurant', query: { id: '1002' } })
  // The link carries no `shid`; 2101 has to be found through member 1002.
  expect(screen.sentTo('experienceshovip/CodeIsStore')).toEqual([{ shid: '2101' }])
})

test('whoever would rather not sign in goes on as a guest, and is not asked again', async () => {
  const screen = await openScreen(HOME, { as: 'nobody', query: sender })
  expect(topPage.value!.address).toBe('/pages/login/login')
  await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
  // Leaves time for a second trip to the login to show itself before the page on top is checked.
  await screen.wait(3500)
  expect(topPage.value!.address).toBe(HOME)
})
