/*
 * Runs the logins of the start, the member lookups and the state they share against a simulated
 * backend. Most tests put a person on a screen, then let a login, a lost answer or a change of
 * person come in between, and check what storage and session hold afterwards. The order of steps
 * matters throughout: a request has to be under way before it can be overtaken, and what was kept
 * is judged only once getuserinfo has told whose it is.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { awaitLogin, memberService } from '@/common/requests'
import { getStored, removeStored, setStored } from '@/common/storage'
import { tabBar } from '@/common/tabBar'
import { resetStore } from '@/state'
import { actFor, beginVisit, grantLogin, session } from '@/state/session'
import { getCustomerFlag, getuserinfo, hideMember, huoqugongyingshang } from './member'
import { huoquuuid, loginByCache, saveAccount, signIn } from './signIn'

test.each([
  ['the repeated login', loginByCache],
  ['the login of the device', huoquuuid],
])('%s gives way to what the user did meanwhile', async (_, signIn) => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  // A onekey login is repeated through member/login/uuid, the path the device login takes too, so
  // the loop below can wait for either.
  await saveAccount({ type: 'onekey', data: { telephone: '13800000005' } })

  const late = signIn()
  // Waits just until the request has gone out. By then the login has noted the token it started
  // from, and removing the cookie counts as signing out in the middle of it.
  while (!screen.sentTo('member/login/uuid').length) await Promise.resolve()
  removeStored('cookie')
  await screen.settle()
  await late
  expect(getStored('cookie')).toBeUndefined()

  // The counterpart: with nothing changed meanwhile, the same login must replace the cookie, so
  // the check above can't pass merely because nothing is ever granted.
  setStored('cookie', 'old')
  await signIn()
  await screen.settle()
  expect(getStored('cookie')).not.toBe('old')
})

test('what the old login was refused at the start is asked again with the new one', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'driver' })
  await saveAccount({ type: 'onekey', data: { telephone: '13800000005' } })
  setStored('cookie', 'expired')
  awaitLogin(signIn)
  const info = memberService.post<{ uname: string }>('member/info')
  await screen.settle()
  expect((await info).data.uname).toBe('罗师傅')
})

test('a start without a network is made up for by the next call', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'nobody' })
  localStorage.clear()
  awaitLogin(signIn)
  // Turns the outcome into true or false, so that the early failure is a value to compare and not
  // an unhandled rejection.
  const ask = () =>
    memberService.get('member/style/shoppingCart').then(
      () => true,
      () => false,
    )
  screen.network.down = true
  const early = ask()
  await screen.settle()
  expect(await early).toBe(false)

  screen.network.down = false
  const late = ask()
  await screen.settle()
  expect(await late).toBe(true)
  expect(session.token).toBeTruthy()
})

test('whoever signs in after a guest sees nothing of the person before', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  await getuserinfo()
  setStored('searched', ['菜心'])
  // The device login hides the member, so the guest has no ccno although the member's record was
  // loaded a moment ago.
  await huoquuuid()
  expect(session.info.ccno).toBeUndefined()
  grantLogin(screen.backend.grant(screen.backend.member('driver')))
  await getuserinfo()
  expect(session.info.uname).toBe('罗师傅')
  expect(getStored('searched')).toBeUndefined()
})

test('searches, drafts and unsent messages wait until it is known whose they are', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  await getuserinfo()
  const things = ['dineValue', 'drafts', 'unsentMessages', 'receipts', 'ridePlaces']
  const kept = () => things.map(key => getStored<object>(key)).filter(Boolean)
  // Each key gets its own name as content, so a value restored under the wrong key would show in
  // drafts.
  for (const key of things) setStored(key, { 1: key })
  hideMember()
  expect(kept()).toEqual([])
  // A guest's draft is merged with the ones set aside when the same member returns: entry 1 comes
  // back and entry 2 stays.
  setStored('drafts', { 2: 'of a guest' })
  await getuserinfo()
  expect(kept()).toHaveLength(things.length)
  expect(getStored('drafts')).toEqual({ 1: 'drafts', 2: 'of a guest' })
  hideMember()
  grantLogin(screen.backend.grant(screen.backend.member('driver')))
  await getuserinfo()
  expect(kept()).toEqual([])
})

test('a chosen merchant stays until its person has left, whatever another window does', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'supplier' })
  const data = { username: '13800000003', password: '123456' }
  await saveAccount({ type: 'normal', data })
  const own = session.shid
  actFor(2003)
  await loginByCache()
  await screen.settle()
  // The repeated login looks the merchant up once, and that answer must not replace the chosen
  // 2003.
  expect(screen.sentTo('business/SelectGysByRyID')).toHaveLength(1)
  expect(session.shid).toBe(2003)

  // In another window they go back to their own, which counts here from the next start on.
  setStored('chosenMerchant', own)
  // The same person comes back after being hidden, so the choice held in memory outlasts the
  // changed storage. Only resetStore, standing for a new start, takes up the stored merchant.
  hideMember()
  await getuserinfo()
  expect(session.shid).toBe(2003)
  resetStore()
  expect(session.shid).toBe(own)

  actFor(2003)
  beginVisit()
  hideMember()
  grantLogin(screen.backend.grant(screen.backend.member('driver')))
  await screen.settle()
  expect(session.shid).toBe('')
})

test.each([
  ['goodsshelvesnew', 'business/productpricelistnew240604', 'shid'],
  ['jiagetiaozhengxin', 'business/productpricecount', 'shid'],
  ['pricechange', 'business/productpricecount', 'shid'],
  ['ShouMaiJiHindex', 'business/SalesPlan', 'shId'],
  ['scanCodeverification', 'eating/merchant/orderList', 'merchantId'],
])(
  'a merchant whom a lost answer has left unknown is looked up again, and theirs with them: %s',
  async (name, path, field) => {
    const screen = await openScreen(name, { as: 'supplier', stored: { shid: '' } })
    screen.reply('business/SelectGysByRyID', 'no record')
    huoqugongyingshang().catch(() => {})
    await screen.wait(10_000)
    const gysId = String(screen.backend.member('supplier').gysId)
    // The field that carries the merchant differs by service, hence the third column. The first
    // request goes out with an empty one, the second with the id found by the repeated lookup.
    const asked = screen.sentTo(path).map(sent => String(sent[field]))
    expect(asked).toEqual(['', gysId])
  },
)

test('staff whose first answer is lost find their services a little later', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'driver' })
  setStored('customerFlag', 100)
  screen.reply('member/customerFlag', 'no record')
  getCustomerFlag()
  await screen.settle()
  expect(tabBar.services).toBe(false)
  await screen.wait(10_000)
  expect(tabBar.services).toBe(true)
})

// Neither a dead network nor a refused repetition says whether the person is staff, so what was
// known before has to stand.
test.each<[string, (screen: OpenedScreen) => unknown]>([
  ['the services can not be reached', ({ network }) => Object.assign(network, { down: true })],
  [
    'the same is asked twice within a moment',
    ({ reply }) => reply('member/customerFlag', { code: 500, msg: '操作已生效，请勿重复操作！' }),
  ],
])('staff keep the services tab while %s', async (_, prepare) => {
  const screen = await openScreen('/pages/nowhere', { as: 'driver' })
  prepare(screen)
  getCustomerFlag()
  await screen.settle()
  expect(tabBar.services).toBe(true)
})
