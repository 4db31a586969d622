/*
 * Plays a user at the cart's pages against a simulated shop. Most tests tap or type, let the
 * screen settle, and then compare what the field shows with what the shop's cart holds, sometimes
 * also with the calls that were sent. In between, replies are refused, answers are lost or the
 * shop's cart is changed directly, as another phone would. The field for the quantity takes the
 * place of the start button, so a first piece is added before the taps on 增加.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { goBack, openPage, pageStack, topPage } from '@/common/navigation'
import { typedQuantity } from './cart'

const openGoods = (name = '生鲜') =>
  openScreen('/pages/pinlei/fenlei2', { as: 'restaurant', query: { hyid: 1, name } })

/**
 * Clicks without awaiting anything in between, so that no call can end before the last tap.
 */
function tapQuickly(root: Element, label: string, times: number) {
  const button = root.querySelector<HTMLElement>(`[aria-label=${label}]`)!
  for (let tap = 0; tap < times; tap++) button.click()
}
/**
 * Undefined while the goods has no field for its quantity.
 */
const shown = (root: Element) => root.querySelector<HTMLInputElement>('[aria-label=数量]')?.value

test('ten quick taps end on the right number, at once and in the cart', async () => {
  const screen = await openGoods('餐馆买菜')
  await screen.tap('立即加购')
  tapQuickly(screen.root, '增加', 10)
  // One microtask is enough for the new number to be drawn, but not for a call to be answered: 11
  // is shown ahead of the cart.
  await Promise.resolve()
  expect(shown(screen.root)).toBe('11')
  await screen.settle()

  expect(shown(screen.root)).toBe('11')
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([11])
  const sent = screen.sentTo('web/addcart')
  // The first turn takes all ten wishes together, 1 + 10 = 11, and the other nine turns find
  // nothing left to send. The values are texts because this cart is sent as a form.
  expect(sent.map(({ num, type, operator }) => [num, type, operator])).toEqual([
    ['1', '2', '1'],
    ['11', '2', '1'],
  ])
  // The bar follows: 11 × 21.16, at the purchase price.
  expect(screen.text).toContain('232 .76')
})

test('shows what the cart holds after a refusal, a lost connection and taps beyond the stock', async () => {
  const screen = await openGoods()
  await screen.tap('立即加购')
  // The outer code says success, the inner one refusal: `succeeded` lays `result` over the reply,
  // so 500 counts.
  screen.reply('web/addcart', { code: 200, result: { code: 500, msg: '商品已下架' } })
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  expect([shown(screen.root), screen.text]).toEqual(['1', expect.stringContaining('商品已下架')])

  screen.network.down = true
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  screen.network.down = false
  expect([shown(screen.root), screen.text]).toEqual(['1', expect.stringContaining('未能连接')])

  for (const goods of screen.backend.shop.goods) for (const spec of goods.specs) spec.buhuo = 3
  await screen.tap('根茎类')
  await screen.tap('立即加购')
  // From 1 the taps want 10. With a stock of 3 the first call asks for min(10, max(3, 2)) = 3, the
  // next for min(10, max(3, 4)) = 4. That one is refused, and 3 stays.
  tapQuickly(screen.root, '增加', 9)
  await screen.settle()
  expect([shown(screen.root), screen.text]).toEqual(['3', expect.stringContaining('库存不足')])

  tapQuickly(screen.root, '减少', 3)
  await screen.settle()
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1])
})

test('goods whose stock has not come are not sold out', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', {
    as: 'restaurant',
    query: { hyid: 1, name: '生鲜' },
    answer: async response =>
      new Response((await response.text()).replace(/"buhuo":\d+/g, '"buhuo":null'), response),
  })
  await screen.tap('立即加购')
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1])
})

test.each([
  ['/pages/pinlei/fenlei2', { hyid: 1, name: '生鲜' }, '立即加购'],
  ['xianshimiaosha', {}, '抢购'],
  ['/pages/houseKeeping/houseKeepingDetial', { hyid: 4, mcid: 22050 }, '立即预约'],
])('what %s has added without an answer is in the cart once', async (name, query, button) => {
  let away = false
  const screen = await openScreen(name, {
    as: 'restaurant',
    query,
    answer(response, path) {
      // The shop has already handled the call when its answer is thrown away. From then on the
      // repeat and the reading of the cart fail as well, so the page can't learn that the piece
      // has arrived.
      if (path.startsWith('/web/addcart')) away = true
      if (away) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap(button)
  away = false
  // Has to ask for the same piece again. `addPiece` takes max(held, 1) after an unanswered 1,
  // which stays 1, where held + 1 would make it 2.
  await screen.tap(button)
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1])
})

test('another page counts on from taps that are still on their way', async () => {
  const screen = await openGoods()
  await screen.tap('立即加购')
  // Kept before the stub replaces it, or the stub would call itself.
  const { fetch } = globalThis
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => {
    arrive = resolve
  })
  // Releases the held calls even if an expectation fails first.
  onTestFinished(() => arrive())
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (address.includes('web/addcart')) await arrival
    return fetch(address, init)
  })
  tapQuickly(screen.root, '增加', 3)
  const { cphtid } = screen.backend.shop.cart[0]!
  await openPage('/pages/index/shangpinxiangqing', { mcid: Math.trunc(cphtid / 10) })
  await screen.settle()
  // The page below stays in the document, inert, with a quantity field of its own.
  const detail = screen.root.querySelector('.page:not([inert])')!
  // 1 in the cart and 3 taps that wait: both pages count from the same wishes.
  expect(shown(detail)).toBe('4')

  tapQuickly(detail, '增加', 1)
  arrive()
  await screen.settle()
  expect(shown(detail)).toBe('5')
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([5])
})

test.each([
  ['/pages/pinlei/fenlei2', { hyid: 1, name: '生鲜' }],
  ['/pages/baihuo/shangpinxiangqing', { hyid: 5, mcid: 22061 }],
  ['/pages/dinedianpuIndex/dianpuIndex', { hyid: 2, shid: 2202 }],
])('%s counts on from what another phone has left in the cart', async (address, query) => {
  const screen = await openScreen(address, { as: 'restaurant', query })
  await screen.tap('立即加购')
  tapQuickly(screen.root, '增加', 2)
  await screen.settle()
  const [line] = screen.backend.shop.cart
  expect(line!.shuliang).toBe(3)
  await openPage('/pages/changgouqingdan/changgouqingdan')
  await screen.settle()
  line!.shuliang = 5

  // Before the cart is read again.
  await goBack()
  // The page may still be leaving when `goBack` ends.
  await vi.waitFor(() => expect(pageStack.pages).toHaveLength(1))
  // Changing the page has put the cart in doubt, so it is read before anything is sent: 5 + 1 = 6,
  // not 3 + 1 = 4.
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  expect([shown(screen.root), line!.shuliang]).toEqual(['6', 6])
})

test('a page that stays open counts on from another phone, and asks before it types over it', async () => {
  const screen = await openGoods()
  await screen.tap('立即加购', 1)
  const [line] = screen.backend.shop.cart
  line!.shuliang = 5
  // Far beyond `RECENT`, so the next change reads the cart first.
  await screen.wait(60_000)
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  expect([shown(screen.root), line!.shuliang]).toEqual(['6', 6])

  line!.shuliang = 9
  await screen.wait(60_000)
  const type = async (text: string) => {
    const field = screen.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
    field.value = text
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  await type('2')
  // Typing began at 6 while the cart holds 9, hence the question. The "5斤" belongs to the name of
  // the goods and is no quantity.
  expect(screen.text).toMatch(/\S 5斤在别的手机上已改为 9 份，仍改为 2 份吗？/)
  await screen.tap('取消')
  expect([shown(screen.root), line!.shuliang]).toEqual(['9', 9])
  // After the refusal the field shows 9, which is what the cart holds, so 2 goes out unasked.
  await type('2')
  expect(line!.shuliang).toBe(2)
})

test('a list read again between two taps, a lost answer and an emptied cart leave no old quantity', async () => {
  let lost = 0
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
    as: 'restaurant',
    query: { hyid: 2, shid: 2202 },
    async answer(response, path) {
      // Each call to this path counts down, so 2 loses the answers to the first attempt and to its
      // repeat.
      if (path === '/web/addcartNew' && lost-- > 0) throw new TypeError('Failed to fetch')
      // The list was put together before the first tap.
      if (path !== '/search/product/shnew') return response
      return new Response((await response.text()).replace(/"sl":\d+/g, '"sl":0'))
    },
  })
  await screen.tap('立即加购', 1)
  const [line] = screen.backend.shop.cart
  tapQuickly(screen.root, '增加', 1)
  await screen.tap('全部')
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  expect([shown(screen.root), line!.shuliang]).toEqual(['3', 3])

  lost = 2
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  // Both calls carried the total 4, so the cart holds 4 although neither was answered; reading it
  // again tells the page.
  expect([shown(screen.root), line!.shuliang]).toEqual(['4', 4])
  expect(screen.text).toContain('未能连接')

  await screen.tap(screen.root.querySelector('footer .sign')!)
  await screen.tap('清空')
  await screen.tap('确定')
  // Starts from nothing: a remembered 4 would make this 5.
  await screen.tap('立即加购', 1)
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1])
})

// The stock is 10. Whatever isn't at least 1 is caught first, so "0.5" is too small rather than a
// fraction; "2.5" keeps its whole part, and "12" falls back to 1.
test.each([
  ['', 1, '商品数量不能小于1'],
  ['0.5', 1, '商品数量不能小于1'],
  ['-3', 1, '商品数量不能小于1'],
  ['2.5', 2, '商品数量不能输入小数'],
  ['12', 1, '白菜剩余库存不足'],
  ['10', 10, ''],
])('a typed "%s" counts as %i', (text, num, problem) => {
  expect(typedQuantity(text, 10, '白菜')).toEqual({ num, problem })
})

test('a typed quantity goes out when the field is left, and the next tap counts from it', async () => {
  const screen = await openGoods()
  await screen.tap('立即加购')
  const field = screen.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
  field.value = '8'
  field.dispatchEvent(new Event('input'))
  // The first tap's start button goes meanwhile.
  await screen.wait(600)
  field.dispatchEvent(new Event('blur'))
  // Follows the blur at once, so 8 and the tap go along in one call, as 9.
  tapQuickly(screen.root, '增加', 1)
  await screen.settle()
  expect(screen.sentTo('web/addcart').map(({ num }) => num)).toEqual(['1', '9'])

  field.value = '0'
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await screen.settle()
  // A typed 0 counts as 1, and from 9 that is a step down, type 1.
  expect(screen.sentTo('web/addcart').at(-1)).toMatchObject({ num: '1', type: '1' })
  expect(screen.text).toContain('商品数量不能小于1')
})

test('a quick tap counts, and so does the sum, though the service refuses what is repeated', async () => {
  const screen = await openGoods()
  for (const path of ['web/addcart', 'web/carttotal'])
    screen.reply(path, { code: 500, msg: '请勿重复操作！', data: null })
  await screen.tap('立即加购')
  // Leaves time to try again: a refusal that stood would put the quantity back to 0.
  await screen.wait(2000)
  expect(shown(screen.root)).toBe('1')
  expect(screen.root.querySelector('footer .van-badge')!.textContent).toBe('1')
})

test('a burst of taps opens one cart', async () => {
  const screen = await openGoods()
  const checkout = screen.root.querySelector<HTMLElement>('footer .van-button')!
  // The clicks come before the first can have opened the cart; two pages, the list and one cart,
  // may remain.
  for (let tap = 0; tap < 3; tap++) checkout.click()
  await screen.wait(100)
  expect(decodeURI(location.hash)).toBe('#/pages/jinhuodan/jinhuodan?hyid=1&name=生鲜')
  expect(pageStack.pages).toHaveLength(2)
})

test('the way to the cart does not wait for minutes for a piece without an answer', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'member', query: { hyid: 1 } })
  screen.network.silent = true
  await screen.tap('立即加购')
  await screen.tap('去结算')
  expect(screen.text).not.toContain('去结算')
  // Just over three times `PATIENCE`: the cart opens although nothing was answered.
  await screen.wait(31_000)
  expect(topPage.value!.address).toBe('/pages/jinhuodan/jinhuodan')
  screen.network.silent = false
  // Lets the calls that are still waiting come to an end within this test.
  await screen.wait(60_000)
})

test.each([
  ['', '#/pages/jinhuodan/jinhuodan?hyid=&name=生鲜'],
  ['3', '#/pages/jiudian/jiudianzhifu?hyid=3'],
  ['4', '#/pages/houseKeeping/houseKeepingOrderOk?hyid=4'],
  ['70', '#/pages/pinlei/fenlei2?hyid=70'],
])('industry "%s" is paid at %s', async (hyid, address) => {
  const screen = await openScreen('/pages/pinlei/fenlei2', { as: 'member', query: { hyid } })
  await screen.tap('去结算')
  expect(decodeURI(location.hash)).toBe(address)
  // An empty cart of bottled water stays closed.
  expect(screen.text.includes('暂无商品,请先添加商品')).toBe(hyid === '70')
})

// The last two columns say whether the footer offers the checkout and the orders.
test.each([
  [{}, true, true],
  [{ StyleId: 30185 }, true, true],
  [{ StyleId: 30184 }, true, false],
  [{ StyleId: 30186, cartHidden: true }, false, false],
])('the cart of goods pages looks as the member has chosen: %o', async (stored, cart, orders) => {
  const { root } = await openScreen('/pages/index/shangpinxiangqing', {
    query: { mcid: 10002 },
    stored,
  })
  const foot = root.querySelector('footer')!.textContent!
  expect([foot.includes('去结算'), foot.includes('订单')]).toEqual([cart, orders])
})

test('a cart whose sum could not be read is not shown as empty', async () => {
  const screen = await openScreen('/pages/pinlei/fenlei2', {
    as: 'restaurant',
    answer(response, path) {
      if (path === '/web/carttotal') throw new TypeError('Failed to fetch')
      return response
    },
  })
  // A dash, as 0 would claim that the cart was read and found empty.
  expect(screen.root.querySelector('footer .sum')!.textContent).toBe('—')
})
