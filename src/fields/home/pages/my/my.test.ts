/*
 * Checks the member page with its order badges, member code and avatar, above all when answers
 * fail or the login changes. Lost networks and server errors must leave the shown member alone,
 * whereas a refused login removes them. Lookups are set off by `eventBus`, by going back or by the
 * visibility event, and `settle()` has to follow before the text is read. Some requests are held
 * for a few seconds, so one test waits before it asks again.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { eventBus } from '@/common/events'
import { feedback } from '@/common/feedback'
import { goBack, openPage, topPage } from '@/common/navigation'
import { beginVisit, grantLogin } from '@/state/session'

test('shows the member, the order figures and a code that leads to the member', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  expect(screen.text).toContain('湘味小馆 刘姐')
  await screen.tap('会员码')
  expect(screen.root.querySelector('[aria-label=二维码]')).toBeTruthy()
  await screen.tap('退款/售后')
  expect(topPage.value).toMatchObject({
    address: '/pages/myOrders/myOrders',
    query: { index: '4' },
  })
})

// The code depends on both requests, so losing either one has to offer the retry.
test.each(['createVipCode', 'memberinfo'])(
  'a member code can be asked for again here, too, after a lost answer of %s',
  async lost => {
    let isLost = true
    const screen = await openScreen('/pages/my/my', {
      as: 'restaurant',
      answer: (response, path) =>
        path.endsWith(lost) && isLost ? new Response('', { status: 502 }) : response,
    })
    isLost = false
    await screen.tap('重试会员码')
    await screen.tap('会员码')
    expect(screen.root.querySelector('[aria-label=二维码]')).toBeTruthy()
  },
)

test('whoever comes back without a network is not told so unasked', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  await openPage('/pages/my/shezhi')
  // Cut after the page has loaded, so the refresh on going back fails and must do so without a
  // toast.
  screen.network.down = true
  await goBack()
  await screen.settle()
  expect([feedback.toast, screen.text]).toEqual(['', expect.stringContaining('湘味小馆 刘姐')])
})

test('whoever signs in next never shows the code of the member before, though their own is late', async () => {
  let isLost = false
  const screen = await openScreen('/pages/my/my', {
    as: 'restaurant',
    answer: (response, path) =>
      path.endsWith('memberinfo') && isLost ? new Response('', { status: 502 }) : response,
  })
  isLost = true
  // The visit begins anew before the next login is granted, and the member data is lost from then
  // on.
  beginVisit()
  grantLogin(screen.backend.grant(screen.backend.member('member')))
  await screen.settle()
  // The new member's name stands beside a retry button, so the earlier code is neither shown nor
  // passed off as theirs.
  expect(screen.text).toMatch(/陈静.*重试会员码/)
})

test.each([
  ['/pages/my/my', '会员码'],
  ['/pages/my/huiyuanzhongxin', '放大会员码'],
])('%s keeps the screen on as long as somebody may scan the code', async (address, button) => {
  const release = vi.fn()
  const request = vi.fn(async () => ({ release }))
  const { userAgent } = navigator
  const known = { userAgent: { value: userAgent }, wakeLock: { value: { request } } }
  // An object that merely inherits from `navigator` can not run its native getters, so `userAgent`
  // is given as an own value beside the faked wake lock.
  vi.stubGlobal('navigator', Object.create(navigator, known))
  const screen = await openScreen(address, { as: 'restaurant' })
  expect(request).not.toHaveBeenCalled()
  await screen.tap(button)
  expect(request).toHaveBeenCalledOnce()
  // The lock is requested with the tap and held while the code is open. It is released once, when
  // the user goes back.
  expect(release).not.toHaveBeenCalled()
  await screen.wayBack()
  expect(release).toHaveBeenCalledOnce()
})

test('only a refused lookup takes the member off the page', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  // First the network is gone, then the server answers with 500. Neither says anything about the
  // login, so the member stays.
  screen.network.down = true
  eventBus.emit('zhuangtai')
  await screen.settle()
  screen.network.down = false
  screen.reply('member/info', { code: 500, msg: '操作已生效，请勿重复操作！' })
  eventBus.emit('zhuangtai')
  await screen.settle()
  expect(screen.text).toContain('湘味小馆 刘姐')

  // What a login has asked for holds for three seconds.
  await screen.wait(3000)
  // A queued reply serves one request, so two are needed for a second lookup to be refused as
  // well.
  for (const _ of [1, 2]) screen.reply('member/info', { code: 401, msg: '请先登录' })
  eventBus.emit('zhuangtai')
  await screen.settle()
  expect(screen.text).not.toContain('湘味小馆 刘姐')
  await screen.tap('登录')
  expect(topPage.value?.address).toBe('/pages/login/login')
})

test('a new avatar is stored in its small form; a refused one changes nothing', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  // Whoever comes back from the camera has just been looked up.
  screen.reply('member/info', { code: 500, msg: '操作已生效，请勿重复操作！' })
  const change = async (name: string) => {
    await screen.tap(screen.root.querySelector('[aria-label=更换头像]')!)
    await screen.tap('从相册选择')
    await screen.pickFiles(new File(['face'], name))
  }
  await change('face.png')
  // Exactly one change has been sent, with the address that the upload gave and not the local file
  // name alone.
  expect(screen.sentTo('mine/modifymypicture')).toEqual([
    { imgurl: expect.stringMatching(/Corvid\/1-face\.png$/) },
  ])
  const shown = () => screen.root.querySelector<HTMLImageElement>('.avatar img')!.src
  expect(shown()).toContain('1-face.png')
  screen.reply('upload/img_file', { code: 500, msg: '图片过大' })
  await change('large.png')
  expect(screen.text).toContain('图片过大')
  // Still one: a refused upload must not be followed by a change of the picture.
  expect(screen.sentTo('mine/modifymypicture')).toHaveLength(1)
})

test('what was done on another phone counts once the user comes back to the app', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  const { orders } = screen.backend.shop
  // Reads the badges from the DOM at each call, so the second call sees the new figures.
  const waiting = () => [...screen.root.querySelectorAll('.van-badge')].map(one => one.textContent)
  const [unpaid, ...others] = waiting()
  expect(unpaid).toBe('1')
  // Changes the order in the backend without telling the page, as another device would.
  orders.find(({ state }) => state === 'unpaid')!.state = 'cancelled'
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // The badge of the unpaid order disappears rather than showing 0, and the others keep their
  // figures and order.
  expect(waiting()).toEqual(others)
})
