/*
 * Drives cart pages through their own fields and buttons against a test backend. Each test puts
 * lines straight into the backend's cart, relaunches the page so that it reads them, then types or
 * taps and compares what the backend holds or was sent with what the screen says. Changing the
 * backend's lines while a page is open plays the part of a second phone.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { tillRecords } from '../../../../backend/records/till'
import { BROCCOLI, openCart } from './testCart'

/**
 * The page takes the text over through events, so setting the value alone would change nothing;
 * `place` counts the quantity fields from the top, from 0.
 */
async function typeInto(screen: OpenedScreen, place: number, text: string) {
  const field = screen.root.querySelectorAll<HTMLInputElement>('[aria-label=数量]')[place]!
  field.value = text
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await screen.settle()
}

// Where a cart lets zero remove, a typed 0 takes the line of 5 out and leaves [4]; an emptied
// field also converts to 0 but must only warn.
test.each([
  ['/pages/dinedianpuIndex/jinhuodan', 5, '0', [4], ''],
  ['/pages/dinedianpuIndex/jinhuodan', 5, '', [4, 5], '商品数量不能小于1'],
  ['/pages/dinedianpuIndex/jinhuodan', 5, '-1', [4, 5], '请输入正确数量'],
  ['/pages/baihuo/jinhuodan', 5, '0', [4], ''],
  ['/pages/jinhuodan/jinhuodan', 1, '0', [4, 5], '商品数量不能小于1'],
])('%s of industry %i after a typed "%s"', async (address, hyid, text, left, problem) => {
  const screen = await openScreen(address, { as: 'member', query: { shid: 2206, hyid } })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const sold = shop.offered(hyid).filter(({ shid }) => hyid === 1 || shid === 2206)
  shop.cart = [4, 5].map((shuliang, place) => {
    const { cphtid } = sold[place]!.specs[0]!
    return { gwcid: 900 + place, memberId, cphtid, shuliang, sfgx: 100, day: 'tomorrow' }
  })
  await relaunch(address, { shid: 2206, hyid })
  await screen.settle()
  await typeInto(screen, 1, text)
  expect(shop.cart.map(({ shuliang }) => shuliang)).toEqual(left)
  expect(screen.root.querySelectorAll('[aria-label=数量]')).toHaveLength(left.length)
  expect(screen.text).toContain(problem)
})

test('an open cart counts on from another phone, and asks before it types over it', async () => {
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI, shuliang: 3 }] })
  const line = cart.shop.cart[1]!
  // The page still shows 3. One more has to count from the 7 held by now, giving 8 and not 4.
  line.shuliang = 7
  await cart.wait(60_000)
  const page = cart.root.querySelector('.page:not([inert])')!
  await cart.tap(page.querySelectorAll('[aria-label=增加]')[1]!)
  expect(line.shuliang).toBe(8)
  line.shuliang = 20
  await cart.wait(60_000)
  await typeInto(cart, 1, '9')
  expect(cart.text).toContain('在别的手机上已改为 20 份，仍改为 9 份吗？')
  await cart.tap('取消')
  expect(cart.text).toContain('￥ 645 .00')
  expect(line.shuliang).toBe(20)
  // One more on a line that is gone must not bring it back: a held 0 stays 0, and the reload drops
  // the line.
  cart.shop.cart.pop()
  await cart.wait(60_000)
  await cart.tap(page.querySelectorAll('[aria-label=增加]')[1]!)
  expect(cart.shop.cart).toHaveLength(1)
  expect(page.querySelectorAll('[aria-label=数量]')).toHaveLength(1)
})

test('in the cart of a store less than one becomes one, and a typed weight is told as such', async () => {
  const address = '/pages/tiyandiangouwuche/tiyandiangouwuche'
  const query = { dpId: { communityId: 6001 }, index: 0 }
  const screen = await openScreen(address, { as: 'member', query })
  const { memberId } = screen.backend.member('member')
  const { carts } = tillRecords(screen.backend)
  const weighed = { memberId, storeId: 6001, n000069: 69001, sl: 0.6 }
  carts.push({ ...weighed, id: 1, n000069: 68007, sl: 2 }, { ...weighed, id: 2 })
  await relaunch(address, query)
  await screen.wait(1000)
  await screen.tap(screen.root.querySelectorAll('[aria-label=增加]')[1]!)
  // Only 2.5 is sent; the emptied and the mistyped text end in a message. The tap before raised
  // 0.6 to 1, not 1.6.
  for (const text of ['2.5', '', '2..5']) await typeInto(screen, 1, text)
  const sent = screen.sentTo('shop/addcartShop2ByN15150')
  expect(sent.map(({ n15150, num, type }) => [n15150, num, type])).toEqual([
    [2, 1, 2],
    [2, 2.5, 1],
  ])
})
