/*
 * Checks what a page may still do to the stack once it is covered or gone, and that coming back
 * without a network raises no message. The first two tests register bare pages that draw nothing
 * and put a function of their `useScreen` into an array, which lets the test call it even after
 * its page has closed. The last one opens the app's own screens and watches the toast and the
 * number of requests.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { keepScreen } from '@/app/screens'
import { feedback } from '@/common/feedback'
import { goBack, openPage, pageStack, topPage } from '@/common/navigation'
import { useScreen } from './useScreen'

test('a screen that the user has left closes no other one', async () => {
  const backs: (() => void)[] = []
  const page = { setup: () => void backs.push(useScreen().back), render: () => null }
  for (const address of ['/pages/list', '/pages/editor']) keepScreen(address, page)
  const screen = await openScreen('/pages/list')
  await openPage('/pages/editor', { id: 1 })
  await openPage('/pages/editor', { id: 2 })
  await screen.settle()
  const [, first, second] = backs

  // Covered, on top, gone; each time there are two reasons to go.
  for (const [back, depth] of [
    [first!, 2],
    [second!, 1],
    [second!, 1],
  ] as const) {
    back()
    // Comes before the first call has finished: `leaving` is still set, so one page goes and the
    // depth falls from 2 to 1, no further.
    back()
    await screen.settle()
    expect(topPage.value!.depth).toBe(depth)
  }
  await goBack()
  expect(topPage.value!.address).toBe('/pages/list')
})

test('what a payment leads to takes the place of its own page, not of one that was returned to', async () => {
  const leads: ((address: string) => unknown)[] = []
  const page = { setup: () => void leads.push(useScreen().leadOn), render: () => null }
  for (const address of ['/pages/form', '/pages/bill', '/pages/receipt']) keepScreen(address, page)
  const screen = await openScreen('/pages/form')
  const open = () => pageStack.pages.map(({ address }) => address)

  await openPage('/pages/bill')
  await screen.settle()
  await leads.at(-1)!('/pages/receipt')
  await screen.settle()
  expect(open()).toEqual(['/pages/form', '/pages/receipt'])

  await goBack()
  await openPage('/pages/bill')
  await screen.settle()
  await goBack()
  await screen.settle()
  // The bill has closed by now, so its `leadOn` opens the receipt on top. Replacing would remove
  // the form that the user went back to.
  await leads.at(-1)!('/pages/receipt')
  expect(open()).toEqual(['/pages/form', '/pages/receipt'])
})

test.each([
  '/pages/xiaoxi2/xiaoxixinban',
  '/pages/my/shoucang',
  '/pages/fuwudianhua/fuwudianhuaindex',
  '/pages/webViewFives/dache',
  '/pages/ditutiyandian/xiaoqutiyandian',
  '/pages/jinhuodan/jinhuodan',
  'tiyandiangouwuche',
])('whoever comes back to %s without a network is not told so unasked', async name => {
  const screen = await openScreen(name, { as: 'restaurant' })
  await openPage('/pages/my/liulan')
  await screen.wait(61_000)
  screen.network.down = true
  const { length } = screen.sent
  await goBack()
  await screen.settle()
  expect(feedback.toast).toBe('')
  // A screen that asked for nothing would pass the toast check as well, so a new request has to be
  // seen.
  if (!name.includes('xiaoqu')) expect(screen.sent.length).toBeGreaterThan(length)
})
