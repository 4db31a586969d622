/*
 * Runs `share` with a user agent and a `wx` object that make it take the mini program's path, then
 * compares two results: the address left in the location bar and the `shareUrl` posted to the mini
 * program. The first test calls `share` on a bare address. The others open screens first, so that
 * navigation and the replaced address meet.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, pageStack, switchTab } from '@/common/navigation'
import { share } from './share'

// Only the first link contains `#/`, so only there is the address rebuilt: id=1 stays, and picture
// and title join it as img and mcname. `#wechat_redirect` has no slash after its hash and counts
// as leading out.
test.each([
  ['https://velmora.example/#/pages/my/index?id=1', '#/pages/my/index?id=1&img=p&mcname=T'],
  // The platform's own page at WeChat, and a file.
  ['https://mp.example/profile?scene=124#wechat_redirect', '#/pages/my/my'],
  ['https://files.example/a.pdf', '#/pages/my/my'],
])('in the mini program %s leaves the page at %s', async (link, page) => {
  const postMessage = vi.fn()
  vi.stubGlobal('navigator', { userAgent: 'miniProgram' })
  vi.stubGlobal('wx', { miniProgram: { postMessage } })
  history.replaceState(null, '', '/#/pages/my/my')
  await share({ title: 'T', text: '', link, picture: 'p' })
  expect(location.pathname + location.hash).toBe(`/${page}`)
  expect(postMessage.mock.lastCall![0].data.shareUrl).toBe(link)
})

test('the page that a mini program has opened passes on its link, not its own address', async () => {
  vi.stubGlobal('navigator', Object.create(navigator, { userAgent: { value: 'miniProgram' } }))
  vi.stubGlobal('wx', { miniProgram: { postMessage() {} } })
  const query = { shid: 2001, hyid: 1, ccno: 'VM100003' }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'member', query })
  await screen.tap(screen.root.querySelector('[aria-label=分享]')!)
  expect(screen.text).toContain('点击右上角')
  // The new address is built from the card's link alone, so the ccno that the page was opened with
  // drops out.
  expect(location.hash).toContain('orb=101')
  expect(location.hash).not.toContain('ccno')
})

test('an invitation that a mini program passes on stays out of the pages that follow', async () => {
  const postMessage = vi.fn()
  vi.stubGlobal('navigator', Object.create(navigator, { userAgent: { value: 'miniProgram' } }))
  vi.stubGlobal('wx', { miniProgram: { postMessage } })
  const screen = await openScreen('/pages/index/index', { as: 'member' })
  await switchTab('/pages/my/my')
  const link = 'https://velmora.example/#/pages/index/index_xinban?id=9&shid=2001'
  await share({ title: 'T', text: '', link, picture: 'p' })
  await screen.settle()
  // `share` replaces the browser's address without touching the page stack, so id and shid reach
  // neither tab's query.
  expect(pageStack.tabs.map(({ query }) => query)).toEqual([{}, {}])

  await openPage('/pages/myOrders/myOrders')
  await screen.settle()
  expect(location.hash).toBe('#/pages/myOrders/myOrders')
  expect(postMessage.mock.lastCall![0].data.shareUrl).toBe(location.href)
})
