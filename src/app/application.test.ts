/*
 * Checks how the application signs in, keeps its sockets, follows logins made in other windows and
 * reacts to pushed frames. Each test opens a screen with a demo backend, then acts through browser
 * events, frames or direct calls. Where results come later, `settle` or `wait` lets them arrive
 * before the test reads the recorded requests or the shared state, such as `session`, `feedback`,
 * `tabBar` and `topPage`.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { eventBus } from '@/common/events'
import { confirm, either, feedback } from '@/common/feedback'
import { pageStack, topPage } from '@/common/navigation'
import { memberService } from '@/common/requests'
import { getStored, removeStored, setStored } from '@/common/storage'
import { tabBar } from '@/common/tabBar'
import { grantLogin, session } from '@/state/session'
import { rightsOf } from '../../backend/records/rights'
import { application } from './application'
import { saveAccount } from './signIn'

// `application` is one object for all tests here, so sockets left open would carry over into the
// next test.
afterEach(() => application.closeSockets())

const nowhere = '/pages/nowhere'

test('a new device gets its id and is signed in without a user', async () => {
  const screen = await openScreen(nowhere, { as: 'nobody' })
  expect(getStored('xuniID')).toBeTruthy()
  // Only the first such login is looked at. Its header must carry the very id that was stored,
  // which proves that the id existed before the login was sent.
  const [login] = screen.sent.filter(({ path }) => path === '/member/login/uuid')
  expect(login!.headers.get('deviceId')).toBe(getStored('xuniID'))
  expect(login!.data).toEqual({ phoneUUID: getStored('uuid') })
  expect(session.token).toBeTruthy()
})

test('whoever opens the app on a device that is turned away reads why', async () => {
  const answer = (response: Response, path: string) =>
    path === '/member/login/uuid' ? Response.json({ code: 500, msg: '设备已停用' }) : response
  await openScreen(nowhere, { as: 'nobody', answer })
  expect(feedback.toast).toBe('设备已停用')
})

test.each([
  ['member', {}, [{ offlineStoreId: '6001' }]],
  // An old login, on a device that has its id.
  ['driver', { xuniID: 'D1', guoqi: 1, info: { ccno: 'VM100005' } }, []],
] as const)('the start of a %s', async (as, stored, ownStore) => {
  // Both rows must start without asking for a device id. They differ in the own store: the
  // member's start selects 6001 once, the driver's sends no such request.
  const screen = await openScreen(nowhere, { as, stored })
  expect(screen.sentTo('member/device_id')).toEqual([])
  expect(screen.sentTo('offline/switch/offlineStoreSelected')).toEqual(ownStore)
  expect(getStored('StyleId')).toBe(30184)
  expect(tabBar.badges[2]).toBe('2')
})

test('the cached login comes first; the anonymous one only when it brought nothing', async () => {
  const cached = JSON.stringify({ type: 'normal', data: { username: 'a', password: 'b' } })
  const screen = await openScreen(nowhere, {
    as: 'nobody',
    stored: { 'file:vlmconfig.json': cached },
  })
  // Comparing the whole list checks the order and also that no third login follows.
  const logins = screen.sent.filter(({ path }) => path.startsWith('/member/login'))
  expect(logins.map(({ path }) => path)).toEqual(['/member/login/app', '/member/login/uuid'])
})

test('each login brings its own sockets and member record', async () => {
  const screen = await openScreen(nowhere, { as: 'restaurant' })
  const { backend } = screen
  expect(backend.sockets.addresses).toHaveLength(2)

  const grant = backend.grant(backend.member('driver'))
  // The login has to be granted before the sockets are connected, because their addresses end with
  // its token.
  grantLogin(grant)
  application.connectall()
  application.connectliaotian()
  await screen.settle()
  // Still two, and both with the new token: the earlier pair must have been closed rather than
  // joined by another.
  expect(backend.sockets.addresses).toHaveLength(2)
  expect(backend.sockets.addresses.every(address => address.endsWith(grant.token))).toBe(true)
  expect(session.info.uname).toBe('罗师傅')
  expect(session.customerFlag).toBe(101)
})

test('who is employed while the app is open finds the services, until their last day', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { roles } = rightsOf(screen.backend)
  const { memberId, ccno } = screen.backend.member('member')
  // The list replaces the member's roles instead of adding to them. That is why 204 is sent
  // together with the earlier roles, and why sending those alone takes it away again.
  const setRoles = (...roleIds: number[]) =>
    memberService.post('member/connect/role', { ccno, roleIds: roleIds.join() })
  // Mimics coming back to the app: the visibility event makes it ask for the rights again, and the
  // text of the tab bar shows the result.
  async function look() {
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    return screen.text.includes('服务 我的')
  }
  expect(await look()).toBe(false)
  const before = roles.filter(({ members }) => members.includes(memberId)).map(({ c1 }) => c1)
  await setRoles(...before, 204)
  expect(await look()).toBe(true)
  // A busy service says nothing about anybody's rights.
  screen.reply('member/customerFlag', { code: 500, msg: '系统繁忙' })
  expect(await look()).toBe(true)
  await setRoles(...before)
  expect(await look()).toBe(false)
})

test('whoever gets a merchant while the app is open acts for it at once', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  expect(session.shid).toBeFalsy()
  // Changes the backend's own record, so the session can learn of the merchant only by asking
  // again.
  screen.backend.member('member').gysId = 2004
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(session.shid).toBe(2004)
})

test('whoever signs in in another window is followed here, and their merchant with them', async () => {
  const screen = await openScreen('/pages/my/shezhi', { as: 'restaurant' })
  // Browsers fire `storage` only in the other windows, so a test with one window has to dispatch
  // the event itself.
  const hear = () => dispatchEvent(new StorageEvent('storage', { key: 'info' }))
  // Nothing has changed yet, so this event must leave the page where it is.
  hear()
  expect(topPage.value!.address).toBe('/pages/my/shezhi')

  const left = either('还要再买吗？', { confirm: '再买一份', cancel: '去支付' })
  const supplier = screen.backend.member('supplier')
  const { token } = screen.backend.grant(supplier)
  setStored('cookie', token)
  setStored('info', { ccno: supplier.ccno, uname: supplier.uname })
  hear()
  await screen.settle()
  // The question was put to the previous user. It must end without either choice, or the answer
  // would count for the supplier.
  expect(await left).toBeUndefined()
  expect(feedback.question!.message).toContain(supplier.uname)
  expect(topPage.value!.address).toBe('/pages/index/index_xinban')
  expect(session.shid).toBe(supplier.gysId)
  const own = screen.backend.sockets.addresses.filter(address => address.endsWith(token))
  expect(own).toHaveLength(2)
})

test('whoever signs out in another window is told so here, until somebody signs in there', async () => {
  const screen = await openScreen('/pages/my/shezhi', { as: 'restaurant' })
  const hear = async (key: string) => {
    dispatchEvent(new StorageEvent('storage', { key }))
    await screen.settle()
  }
  // Storage tells of one change after the other.
  removeStored('info')
  await hear('info')
  // With only `info` gone the change is half told, so nothing may be announced until the token is
  // gone too.
  expect(feedback.question).toBeNull()
  removeStored('cookie')
  await hear('cookie')
  expect(feedback.question!.message).toContain('另一个窗口退出了登录')
  expect(topPage.value!.address).toBe('/pages/login/login')

  const { ccno, uname } = screen.backend.member('supplier')
  setStored('cookie', screen.backend.grant(screen.backend.member('supplier')).token)
  setStored('info', { ccno, uname })
  await hear('info')
  expect(feedback.question!.message).toContain(uname)
  expect(topPage.value!.address).toBe('/pages/index/index_xinban')
})

// The second column picks how the new user becomes known: 'there' has the other window store the
// name, 'here' has this one ask for it, 'late' just waits ten seconds. For 'never' the network
// stays silent, and after thirteen seconds the user counts as signed out.
test.each([
  ['until that window names them', 'there', '/pages/index/index_xinban', '另一个窗口登录了'],
  ['until a screen here has read it', 'here', '/pages/index/index_xinban', '另一个窗口登录了'],
  ['or this one has asked', 'late', '/pages/index/index_xinban', '另一个窗口登录了'],
  ['and counts as signed out without', 'never', '/pages/login/login', '另一个窗口退出了登录'],
])('nobody acts for whoever has signed in elsewhere %s', async (_, name, address, told) => {
  const screen = await openScreen('/pages/my/shezhi', { as: 'restaurant' })
  const left = confirm('确定付款吗？')
  const hear = async (key: string) => {
    dispatchEvent(new StorageEvent('storage', { key }))
    await screen.settle()
  }
  const { ccno, uname } = screen.backend.member('supplier')
  removeStored('info')
  setStored('cookie', screen.backend.grant(screen.backend.member('supplier')).token)
  // When these events arrive the token is already the supplier's but no name is stored, so the
  // window knows that the user changed and not to whom.
  for (const key of ['info', 'cookie']) await hear(key)
  // The open payment question is answered with no, and a firm mask stands until the user is known
  // or given up.
  expect(await left).toBe(false)
  expect(feedback.masks).toMatchObject([{ firm: true }])
  screen.network.silent = name === 'never'
  if (name === 'here') await application.getuserinfo()
  else if (name === 'there') {
    setStored('info', { ccno, uname })
    await hear('info')
  } else await screen.wait(name === 'late' ? 10_000 : 13_000)
  await screen.settle()
  expect(feedback.masks).toEqual([])
  expect(feedback.question!.message).toContain(told)
  expect(topPage.value!.address).toBe(address)
})

test('a count of unread messages that comes late does not bring back what was read since', async () => {
  await openScreen(nowhere, { as: 'restaurant' })
  const answers: ((unReadMessageNum: number) => void)[] = []
  // Each call leaves its resolver in `answers`, in the order of the calls, so that the test can
  // decide which reply arrives first.
  const post = vi.spyOn(memberService, 'post').mockImplementation(
    () =>
      new Promise(resolve => {
        answers.push(unReadMessageNum =>
          resolve({ code: 200, msg: '', data: { unReadMessageNum } } as never),
        )
      }),
  )
  // Both calls must reach `post` before they first pause, since the mock is removed on the next
  // line and `answers` is read right after.
  const counts = [application.getNoReadMessage(), application.getNoReadMessage()]
  post.mockRestore()
  // The later request is answered first, with 0. The older reply of 1 then has to be dropped, or
  // the badge would return.
  answers[1]!(0)
  answers[0]!(1)
  await Promise.all(counts)
  expect(tabBar.badges[2]).toBe('')
})

test('a changed ride opens its page, unless that page is already there', async () => {
  const screen = await openScreen(nowhere, { as: 'restaurant' })
  // Its number may come as one that is too long for a binary one.
  const change = (handler: number) =>
    screen.backend.sockets.push(
      `{"type":2009,"message":{"order":{"handler":${handler},"takeTaxiOrderId":1893456789012345679}}}`,
    )
  const place = { longitude: 112.9, latitude: 28.1 }
  // The '&' would split a query that is not encoded, so the end of the ride must come back whole
  // from the page's address.
  const ride = { toLocation: place, realStartLocation: place, endLocation: '火车站&东', status: 9 }
  const detail = { code: 200, msg: '', data: { basicOrderVO: ride } }

  // A change with handler 6 must not even ask for the ride, whereas handler 1 does.
  change(6)
  await screen.settle()
  expect(screen.sentTo('taketaxi/gettaketaxiorderdetail')).toEqual([])

  screen.reply('taketaxi/gettaketaxiorderdetail', detail)
  change(1)
  await screen.settle()
  expect(topPage.value!.address).toBe('/pages/webViewFives/chexingxuanze')
  expect(topPage.value!.query).toMatchObject({ name: '火车站&东', locjd: '28.1', waiting: 'true' })

  // The id exceeds what a double holds exactly, so a plain `JSON.parse` would alter its last
  // digits. The frame is therefore pushed as text, and the id must be sent on digit for digit.
  expect(screen.sentTo('taketaxi/gettaketaxiorderdetail')[0].orderId).toBe('1893456789012345679')
  const asked = () => screen.sentTo('taketaxi/gettaketaxiorderdetail').length
  // The page is on top by now, so another change must open nothing and cause no further request.
  const before = asked()
  change(1)
  await screen.settle()
  expect(asked()).toBe(before)
})

test('a changed ride waits until a question is answered, and opens one page', async () => {
  const screen = await openScreen(nowhere, { as: 'restaurant' })
  const place = { longitude: 112.9, latitude: 28.1 }
  const ride = { toLocation: place, fromLocation: place }
  // Looks through the whole stack and not just its top, so that a second page underneath would be
  // noticed.
  const pages = () => pageStack.pages.filter(({ address }) => address.endsWith('chexingxuanze'))
  const change = (status: number) => {
    const data = { basicOrderVO: { ...ride, status } }
    screen.reply('taketaxi/gettaketaxiorderdetail', { code: 200, msg: '', data })
    screen.backend.sockets.push({
      type: 2009,
      message: { order: { handler: 1, takeTaxiOrderId: 'T1', extOrderId: 'E1' } },
    })
  }
  const answer = confirm('用余额支付 20 元？')
  await screen.settle()
  // Two changes come in while the question is open. Neither may cover it, and once it is answered
  // they must lead to one page, not two.
  change(9)
  change(12)
  await screen.settle()
  expect(pages()).toHaveLength(0)
  feedback.question!.answer('')
  expect(await answer).toBe(true)
  await screen.settle()
  expect(pages()).toHaveLength(1)
})

test('a ride with a driver opens as running', async () => {
  const screen = await openScreen(nowhere, { as: 'restaurant' })
  const place = { longitude: 112.9, latitude: 28.1 }
  const driverInfoVo = { phone: '13800000000' }
  screen.reply('taketaxi/gettaketaxiorderdetail', {
    code: 200,
    data: { basicOrderVO: { toLocation: place, fromLocation: place }, driverInfoVo },
  })
  // Called directly, without a frame. The reply has driver details but no status, and those
  // details travel to the page as JSON text.
  application.getdacheorderdetail('T1', 'E1')
  await screen.settle()
  expect(topPage.value!.query).toMatchObject({
    ing: 'true',
    driverInfo: JSON.stringify(driverInfoVo),
  })
})

test('a logout ends the sockets; lost ones come back at once with the network', async () => {
  const screen = await openScreen(nowhere, { as: 'store' })
  const opened: { readyState: number; onclose?(): void }[] = []
  vi.stubGlobal(
    'WebSocket',
    class {
      static CLOSED = 3
      readyState = 1
      constructor() {
        opened.push(this)
      }
      close() {
        this.readyState = 3
      }
    },
  )
  grantLogin(screen.backend.grant(screen.backend.member('store')))
  // Goes through a copy, since a handler may open a new socket and so lengthen the list. The state
  // is set before `onclose` runs, as with a real socket.
  for (const socket of [...opened]) {
    socket.readyState = 3
    socket.onclose?.()
  }
  const alive = () => opened.filter(({ readyState }) => readyState === 1).length
  expect(alive()).toBe(0)
  dispatchEvent(new Event('online'))
  // Read without any waiting, so the `online` event itself has to reconnect both.
  expect(alive()).toBe(2)

  // The same order as in `forgetUser`: storage is emptied first, then the event is emitted, so its
  // listeners already find no login.
  localStorage.clear()
  eventBus.emit('zhuangtai', Date.now())
  expect(alive()).toBe(0)
})

test('a login that was renewed in another window brings new sockets here', async () => {
  const { backend } = await openScreen(nowhere, { as: 'store' })
  application.connectdache('7001')
  const { token } = backend.grant(backend.member('store'))
  setStored('cookie', token)
  // Kept before the stub takes its place, otherwise `connect` would call itself without end.
  const Open = WebSocket
  const connect = vi.fn(function connect(address: string) {
    return new Open(address)
  })
  vi.stubGlobal('WebSocket', connect)
  dispatchEvent(new StorageEvent('storage', { key: 'cookie' }))
  const ends = connect.mock.calls.map(([address]) => address.split('/').at(-1))
  // The two sockets of the login take the new token, while the ride's socket is opened again with
  // its own number.
  expect(ends).toEqual([token, token, '7001'])
})

test('lost sockets whose login has run out come back with a new one', async () => {
  const screen = await openScreen(nowhere, { as: 'store' })
  const { backend } = screen
  // Without a saved account there would be nothing to sign in with again once the token has run
  // out.
  await saveAccount({ type: 'onekey', data: { telephone: backend.member('store').phone } })
  const { token } = backend.grant(backend.member('store'))
  const Open = WebSocket
  const refused = () => {
    const socket = { readyState: 3, onclose() {}, close() {} }
    // Closes only after the running code has finished, which gives the caller time to set its own
    // `onclose` on the returned object.
    queueMicrotask(() => socket.onclose())
    return socket
  }
  // A plain function, since an arrow cannot be called with `new`. The object it returns becomes
  // the result: a dead socket for the old token, a real one for any other.
  const connect = vi.fn(function connect(address: string) {
    return address.endsWith(token) ? refused() : new Open(address)
  })
  vi.stubGlobal('WebSocket', Object.assign(connect, { OPEN: 1, CLOSING: 2 }))
  grantLogin({ token, exp: '2026-12-22 09:00:00' })
  await screen.settle()
  expect(backend.sockets.addresses).toEqual([])

  // Up to here the token was valid and only its sockets failed. Now a retry has to notice the
  // expiry, sign in anew and connect with another token.
  backend.expire(token)
  await screen.wait(5000)
  await screen.wait(5000)
  expect(session.token).not.toBe(token)
  expect(backend.sockets.addresses).toHaveLength(2)
})

test.each([
  ['houseKeepingOrders', 'supplier', 'homemarking/getmerchanthomemarkinglist'],
  ['/pages/xiaoxi2/xiaoxixinban', 'driver', 'message/pullGroupMessageList'],
] as const)('%s asks for what came while its socket was lost', async (name, as, path) => {
  const screen = await openScreen(name, { as })
  const opened: { onclose?: (() => void) | null }[] = []
  const Socket = WebSocket
  vi.stubGlobal(
    'WebSocket',
    class extends Socket {
      constructor(address: string) {
        super(address)
        opened.push(this as never)
      }
    },
  )
  // A fresh login makes the application open its sockets through the recording class; those opened
  // by `openScreen` are not in `opened`.
  grantLogin(screen.backend.grant(screen.backend.member(as)))
  await screen.settle()
  // Counted once everything has settled, so that the one further request can only come from the
  // reconnection.
  const before = screen.sentTo(path).length
  for (const socket of [...opened]) socket.onclose?.()
  await screen.wait(5000)
  expect(screen.sentTo(path)).toHaveLength(before + 1)
})

test('pick-up orders are announced, and a broken frame breaks nothing', async () => {
  const speak = vi.fn()
  vi.stubGlobal('speechSynthesis', { speak })
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
  const { backend } = await openScreen(nowhere, { as: 'store' })
  // Comes first on purpose: the frames after it must still be heard. Of those, 2006 stays
  // unspoken.
  backend.sockets.push('not json')
  for (const type of [2005, 2006, 2007]) backend.sockets.push({ type, describe: `${type}` })
  expect(speak.mock.calls.map(([{ text }]) => text)).toEqual(['2005', '2007'])
})
