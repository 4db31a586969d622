/*
 * Tests the cart itself: ticks, quantities, deleting, signing in, and the ways in and out of it.
 * The thread through them is that the service has the last word, so a test often compares the page
 * with `cart.shop`, or sets a refusal with `cart.reply` before the tap that meets it. `ticks` and
 * `quantity` read the page in front, passing over pages that are marked inert. The greens of the
 * default cart are 10 pieces at 23 each, which the expected amounts build on.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { BROCCOLI, LETTUCE, openCart } from '../cart/testCart'

/**
 * Gives each box as its name and state, in the order of the page. A box without text of its own
 * goes by its label.
 */
const ticks = ({ root }: { root: Element }) =>
  [...root.querySelectorAll('.page:not([inert]) [role=checkbox]')].map(
    box =>
      `${box.textContent || box.getAttribute('aria-label')} ${box.getAttribute('aria-checked')}`,
  )

test('a day, a shop and the cart are ticked with their last line, and stay so', async () => {
  // The broccoli starts unticked, and with it its shop, its day and 全选, although the greens beside
  // it are ticked.
  const cart = await openCart({
    lines: [{}, { cphtid: BROCCOLI, sfgx: 101 }, { cphtid: LETTUCE, day: 'afterTomorrow' }],
  })
  const before = [
    '明天送达 false',
    '青禾蔬菜 false',
    '菜心 true',
    '西兰花 false',
    '后天送达 true',
    '青禾蔬菜 true',
    '罗马生菜 true',
    '全选 false',
  ]
  expect(ticks(cart)).toEqual(before)

  // Unticking a day takes its shop and line along; ticking the broccoli completes the shop and the
  // day above it. 全选 stays off, as the lettuce is out by now.
  await cart.tap('后天送达')
  await cart.tap(cart.root.querySelector('[aria-label=西兰花]')!)
  const after = [
    '明天送达 true',
    '青禾蔬菜 true',
    '菜心 true',
    '西兰花 true',
    '后天送达 false',
    '青禾蔬菜 false',
    '罗马生菜 false',
    '全选 false',
  ]
  expect(ticks(cart)).toEqual(after)
  expect(cart.sentTo('web/huizongjine').at(-1)).toMatchObject({ gwcmxids: '1,2' })

  // The page starts afresh, so the same ticks can only come from what the service has stored.
  await relaunch('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  expect(ticks(cart)).toEqual(after)
})

test('a choice that the service refuses does not stay ticked', async () => {
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI, sfgx: 101 }] })
  const before = ticks(cart)
  cart.reply('shopping/gxGwcByid', { code: 500, msg: '商品已下架' })
  await cart.tap(cart.root.querySelector('[aria-label=西兰花]')!)
  expect(ticks(cart)).toEqual(before)
  expect(cart.text).toContain('商品已下架')
})

test('stores that could not be loaded are asked for again by a tap', async () => {
  const cart = await openCart()
  cart.network.down = true
  cart.root.querySelector<HTMLElement>('.page:not([inert]) .van-icon-shop-o')!.click()
  await cart.settle()
  // A list that failed to load must not pass for an empty one.
  expect(cart.text).not.toContain('暂无数据')
  cart.network.down = false
  await cart.tap('加载失败，点此重试')
  expect(cart.text).toContain('麓谷自助店')
})

const quantity = ({ root }: { root: Element }) =>
  root.querySelector<HTMLInputElement>('.page:not([inert]) [aria-label=数量]')?.value

test('quantities end on what the service holds, and the amount belongs to them', async () => {
  const cart = await openCart()
  const more = cart.root.querySelector<HTMLElement>('.page:not([inert]) [aria-label=增加]')!
  // Five clicks with no pause between them: none may get lost, so 10 becomes 15, and 15 × 23 =
  // 345.
  for (let tap = 0; tap < 5; tap++) more.click()
  await cart.settle()
  expect([quantity(cart), cart.shop.cart[0]!.shuliang]).toEqual(['15', 15])
  expect(cart.text).toContain('345 .00')

  cart.reply('web/addcartgwc', { code: 500, msg: '库存不足' })
  // The service holds 4 by now while the page shows 15. After the refusal the field must show
  // neither 16 nor 15 but 4, and the amount 4 × 23 = 92.
  cart.shop.cart[0]!.shuliang = 4
  await cart.tap(more)
  expect([quantity(cart), cart.text]).toEqual(['4', expect.stringContaining('库存不足')])
  expect(cart.text).toContain('92 .00')
})

test('a cart that was read before a change does not undo it', async () => {
  const cart = await openCart()
  const { fetch } = globalThis
  let arrive = () => {}
  // Catches one reading of the cart and gives the real `fetch` back at once, so later requests
  // pass. The reply was fetched before it is held, and therefore still says 10 when it arrives
  // after the change to 11.
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    if (!address.includes('shoppingCart')) return reply
    vi.stubGlobal('fetch', fetch)
    return new Promise(resolve => {
      arrive = () => resolve(reply)
    })
  })
  await openPage('/pages/pinlei/fenlei2')
  await goBack()
  await cart.settle()
  await cart.tap(cart.root.querySelector('.page:not([inert]) [aria-label=增加]')!)
  arrive()
  await cart.settle()
  expect([quantity(cart), cart.shop.cart[0]!.shuliang]).toEqual(['11', 11])
})

// The first two are refused and the field returns to 10; the third is taken, and 3 × 23 = 69.
test.each([
  ['0', '商品数量不能小于1', '10'],
  ['2.5', '数量不能输入小数', '10'],
  ['3', '￥69.00', '3'],
])('a typed quantity of %s', async (text, shown, left) => {
  const cart = await openCart()
  const field = cart.root.querySelector<HTMLInputElement>('.page:not([inert]) [aria-label=数量]')!
  field.value = text
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await cart.settle()
  expect([cart.text, quantity(cart)]).toEqual([expect.stringContaining(shown), left])
})

test('one less than one asks to delete; in between, a repeated question is asked again', async () => {
  const cart = await openCart({ lines: [{ shuliang: 1 }, { cphtid: BROCCOLI }] })
  await cart.tap(cart.root.querySelector('.page:not([inert]) [aria-label=减少]')!)
  expect(cart.text).toContain('确定要删除该商品吗?')
  // Deleting makes the page ask for the sum again, and this answer calls that a repetition. The
  // page has to ask once more within the second, without showing the refusal; ten broccoli at
  // 20.75 make 207.50.
  cart.reply('web/huizongjine', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await cart.tap('确定')
  expect(cart.text).toContain('删除成功')
  expect(cart.shop.cart.map(({ cphtid }) => cphtid)).toEqual([BROCCOLI])
  await cart.wait(1000)
  expect(cart.text).toContain('207 .50')
  expect(cart.text).not.toContain('重复操作')
})

test('whoever comes from WeChat is signed in once, and not with a code from elsewhere', async () => {
  // The page takes itself to be inside WeChat, and `location.replace` is kept from really leaving,
  // so that the address it was given can be read.
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger/8')
  const leave = vi.spyOn(location, 'replace').mockImplementation(() => {})
  // Runs even if the test fails; otherwise the false browser and the stored session would reach
  // the tests after it.
  onTestFinished(() => {
    browser.mockRestore()
    leave.mockRestore()
    sessionStorage.clear()
  })
  const open = () => openScreen('/pages/jinhuodan/jinhuodan', { as: 'nobody' })
  await open()
  const asked = new URL(leave.mock.calls[0]![0] as string, location.href).searchParams
  expect(asked.get('redirect_uri')).toContain('#/pages/jinhuodan/jinhuodan')

  // Stands for the return from WeChat, with a code and a state in the address.
  const openWith = (state: string) => {
    history.replaceState(null, '', `/?code=simulated&state=${state}`)
    return open()
  }
  const signedIn = await openWith(asked.get('state')!)
  expect(signedIn.text).toContain('授权成功')
  expect(signedIn.text).toContain('湘味小馆')
  // This state is not the one that was handed out, so its code signs nobody in. Neither return
  // leads to WeChat a second time.
  const stranger = await openWith('1')
  expect(stranger.text).toContain('添加收货地址')
  expect(leave).toHaveBeenCalledTimes(1)
})

test('in the list by shops, what else a supplier sells joins the cart and is ordered with it', async () => {
  const cart = await openCart({ balance: 300 })
  const componentDetail = { component: 'jinhuodan', name: '购物车' }
  await relaunch('/pages/jinhuodan/yemian', { componentDetail })
  await cart.settle()
  await cart.tap('加购')
  await cart.tap('立即加购')
  // It is in the cart once its field is left: the sheet has nothing to ask.
  const quantity = cart.root.querySelector<HTMLInputElement>('.sheet [aria-label=数量]')!
  quantity.value = '3'
  quantity.dispatchEvent(new Event('input', { bubbles: true }))
  quantity.dispatchEvent(new Event('blur'))
  await cart.settle()
  // A tap beside the sheet closes it; the 3 pieces are in the cart all the same.
  await cart.tap(cart.root.querySelector('.van-overlay')!)
  expect(cart.shop.cart.map(({ shuliang }) => shuliang)).toEqual([10, 3])
  await cart.tap('去支付')
  await cart.tap('确认支付')
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay' }])
  expect(cart.shop.cart).toEqual([])
})

// Both open the same address with `hyid` 1. The title and the `operator` that is sent depend on
// who is signed in: a member's request carries none, a restaurant's carries 1.
test.each([
  ['member', '购物车'],
  ['restaurant', '进货单'],
] as const)('a cart that a restaurant has passed on is to a %s their own %s', async (as, title) => {
  const query = { hyid: 1, name: '餐馆买菜' }
  const screen = await openScreen('/pages/jinhuodan/jinhuodan', { as, query })
  expect(document.title).toBe(title)
  expect(screen.sentTo('shopping/shoppingCart').at(-1).operator).toBe(
    as === 'member' ? undefined : '1',
  )
})

test('goods in the cart lead to their page, at the prices of the cart', async () => {
  const cart = await openCart({ mode: '餐馆买菜', lines: [{}, { cphtid: BROCCOLI }] })
  // The second picture belongs to the broccoli, so a link that took the first line instead would
  // show in `mcid`.
  await cart.tap(cart.root.querySelectorAll('.picture')[1]!.firstElementChild!)
  expect(topPage.value!.query).toMatchObject({ mcid: '10006', titleName: '餐馆买菜' })
})
