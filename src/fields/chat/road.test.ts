/*
 * Walks through chat pages as a user would, against a backend that answers requests and keeps
 * orders and members. Screens are opened with a role, tapped by their text, and judged by what
 * they show, which page is on top and which requests went out. Where two sides take part, the
 * second screen is given the backend of the first, so that it finds what the first one did.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, topPage } from '@/common/navigation'

test('a customer shows the shop an order and what was wrong, and the shop opens that case', async () => {
  const customer = await openScreen('/pages/xiaoxi2/myGoodsList', { as: 'restaurant' })
  await customer.tap('已完成')
  const orders = [...customer.root.querySelectorAll('article')]
  await customer.tap(orders.find(one => one.textContent.includes('莲藕'))!.querySelector('button')!)
  expect(customer.text).toContain('与青禾蔬菜洽谈中')
  await customer.tap(customer.root.querySelector('[aria-label=更多]')!)
  // Index 1 is the second entry of the sheet and -1 its last one. The sending order matters, as
  // the shop's side takes the last two messages apart by position.
  for (const place of [1, -1]) {
    await customer.tap('订单')
    await customer.tap([...customer.root.querySelectorAll('.sheet li')].at(place)!)
  }

  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'supplier',
    backend: customer.backend,
  })
  await screen.tap(screen.root.querySelector('article')!)
  expect(screen.text).toMatch(/订单 100101 .* 售后 100111 已处理/)
  const [order, wrong] = [...screen.root.querySelectorAll('.message')].slice(-2)
  await screen.tap(wrong!)
  expect(screen.sentTo('message/AftersaleDetailMessage')).toMatchObject([{ ddid: 100_111 }])
  expect(topPage.value!.address).toBe('/pages/index/shouhou3')
  expect(screen.text).toContain('莲藕')
  await goBack()
  await screen.settle()

  // No pointerup follows, so the finger still rests on the message during the 600 ms, which makes
  // it a long press and brings up the menu.
  order!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  await screen.wait(600)
  await screen.tap('谁已读')
  expect(screen.text).toMatch(/\[订单\] 2人已读 0人未读 .* 客户 .* 供应商/)
})

test.each([
  [
    'order',
    'myGoodsList',
    { 'chatwindow/myOrder': [{ orderId: 1, gysid: 2203, productName: '山泉水' }] },
    ['发送', '进入店铺'],
  ],
  [
    'offer',
    'youhuitonzhi',
    { 'message/preferentialNotice': [{ merchantId: 2203, merchantName: '湘江水站' }] },
    ['进店'],
  ],
])('an %s of water leads to the front of its shop', async (_, page, data, taps) => {
  // The rows hold no hyid, yet the address must carry 70: the page has to learn it from elsewhere
  // by the shop's number.
  const screen = await openScreen(`/pages/xiaoxi2/${page}`, { as: 'restaurant', data })
  for (const text of taps) await screen.tap(text)
  expect(topPage.value).toMatchObject({
    address: '/pages/dinedianpuIndex/dianpuIndex',
    query: { shid: '2203', hyid: '70' },
  })
})

test('a message counts as read once somebody can see it', async () => {
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query: { groupId: 12 },
    data: { 'message/pullGroupMessageDetail': [], 'message/groupInfo': {} },
  })
  // Requests for the group's details are the measure of reading here: their number must stay the
  // same while a message arrives unseen and go up by one when it comes into view.
  const reads = () => screen.sentTo('message/groupInfo').length
  const say = (msgId: number) => {
    const message = { msgId, msgType: 'text', content: '到了', fromUser: 'x' }
    screen.backend.sockets.push(JSON.stringify({ type: 2003, messageGroupId: 12, message }))
    return screen.settle()
  }
  await say(1)
  expect(reads()).toBe(1)
  // Another page now covers the chat, which still receives message 2 but may not count it until
  // the user is back.
  await openPage('/pages/xiaoxi2/myGoodsList')
  await say(2)
  expect(reads()).toBe(1)
  await goBack()
  await screen.settle()
  expect(reads()).toBe(2)

  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  await say(3)
  expect(reads()).toBe(2)
  hidden.mockRestore()
  // Changing what document.hidden returns fires no event, so it is sent by hand, and after the
  // mock is gone, or a listener would still find the page hidden.
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(reads()).toBe(3)
})

test('an account becomes family by its user id and as what it is; news lead to their own order', async () => {
  const screen = await openScreen('/pages/xiaoxi2/addqinqing', { as: 'restaurant' })
  await screen.type('账号', '138000000022')
  await screen.tap('发送绑定邀请')
  expect(screen.text).toContain('没有找到这个账号')
  // The number is taken from the backend's own member, so the second search finds an account where
  // the first one failed.
  const { ccno } = screen.backend.member('driver')
  await screen.tap('身份选择')
  await screen.tap('店员')
  await screen.tap('用户ID')
  await screen.type('账号', ccno)
  await screen.tap('发送绑定邀请')
  await openPage('/pages/xiaoxi2/selectqinqing')
  await screen.settle()
  expect(screen.text).toContain('罗师傅 店员')
  await openPage('/pages/xiaoxi2/wuliuxinxi')
  await screen.settle()
  await screen.tap('点击查看更多', 1)
  expect(screen.text).toMatch(/下单时间：2026-12-21 .* 草鱼 x3/)
})

test('an order that was paid back is under way no more', async () => {
  const { backend } = await openScreen('/pages/my/my', { as: 'restaurant' })
  const ids = async (type: number) => {
    const { data } = await send(backend, 'restaurant', 'chatwindow/myOrder', { type })
    return data.map(({ orderId }: { orderId: number }) => orderId)
  }
  const [ddid] = await ids(101)
  // The state is changed in the backend's data behind the page's back; the next two requests must
  // sort the same order out of type 101 and into type 100.
  backend.shop.orders.find(order => order.ddid === ddid)!.state = 'refunded'
  expect(await ids(101)).not.toContain(ddid)
  expect(await ids(100)).toContain(ddid)
})
