/*
 * Covers the rules of the chat pages and of the notices, orders and shops around them, one small
 * story per test. A test opens a page under a role, often with canned answers by request path,
 * then taps and types as a user would. It judges the visible text, the page on top with its query,
 * and the requests that went out. Values from a query are compared as strings, even where the test
 * passed in numbers. Taps on a text that occurs more than once take an index counted from zero.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { goBack, openPage, topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

const chat = {
  groupName: '青禾蔬菜',
  groupMemberNum: 3,
  merchantId: 2001,
  merchantTel: '13900002001',
  customerCcno: '8807',
  shhyid: 1,
  lastMessageContext: '几点到？',
  lastMessageTime: '2026-12-22 08:05:07',
}

// The kind decides who is named: 1 the customer, 2 the shop, 3 both joined by a dot. An empty
// customer name falls back to the number, so 8807 reads 用户8807. For kind 3 the title still names
// the shop alone.
test.each([
  [1, '', '用户8807 客户 08:05:07 青禾蔬菜 用户8807 :几点到？', '与用户8807洽谈中'],
  [1, '刘姐', '刘姐 客户 08:05:07', '与刘姐洽谈中'],
  [2, '刘姐', '青禾蔬菜 店铺 08:05:07 刘姐 用户8807 :几点到？', '与青禾蔬菜洽谈中'],
  [3, '刘姐', '青禾蔬菜 • 刘姐 08:05:07', '与青禾蔬菜洽谈中'],
])('a chat of kind %d with %s reads %s', async (groupMemberType, customerName, row, title) => {
  const group = { ...chat, groupId: 12, groupMemberType, customerName }
  // Two chats that differ in number and unread count make sure that the tapped row, the second,
  // opens group 12 and not the first one in the list.
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'store',
    data: { 'message/pullGroupMessageList': [{ ...group, groupId: 11, unReadNum: 4 }, group] },
  })
  expect(screen.text).toContain(row)
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(screen.text).toContain(title)
  // The group's shhyid travels on under the name hyid.
  expect(topPage.value!.query).toMatchObject({ groupId: '12', merchantId: '2001', hyid: '1' })
})

test('a guest is offered the login in place of chats', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'nobody' })
  // An empty list on the screen would not be enough: without a login the request must not go out
  // at all.
  expect(screen.sentTo('message/pullGroupMessageList')).toEqual([])
  await screen.tap('去登录')
  expect(topPage.value!.address).toBe('/pages/login/login')
})

test('unread chats are read once the service says so', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'store',
    data: { 'message/pullGroupMessageList': [{ ...chat, groupId: 12, unReadNum: 4 }] },
    // The refusal comes with HTTP status 200 and its failure in the body's code, so a check of the
    // status alone would take it for a success and drop the count of 4.
    answer: (response, path) =>
      path.endsWith('clearUnReadMessage')
        ? Response.json({ code: 500, msg: '稍后再试' })
        : response,
  })
  await screen.tap('全部已读')
  await screen.tap('确定')
  expect(screen.text).toMatch(/ 4 .*青禾蔬菜/)
})

test('one list of orders does not pass for all of them while the other has failed', async () => {
  const lost = new Set(['/chatwindow/myOrder'])
  const screen = await openScreen('/pages/xiaoxi2/myGoodsList', {
    as: 'restaurant',
    // Set.delete is true just the first time, so the first request for this path fails and later
    // ones pass. The page asks the path once for each of its two lists: one is lost, the other
    // arrives, and the retry gets both.
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  // The list that did arrive is held back too, since alone it would look like all the orders there
  // are.
  expect(screen.text).not.toContain('下单时间')
  await screen.tap('重新加载')
  expect(screen.text).toMatch(/进行中 .*下单时间.* 已完成/)
})

test('payments come by tens, and each leads to its own order', async () => {
  const notice = { notes: '支付成功', payTime: '2026-12-21 20:00:00', payAmount: 12.5 }
  const screen = await openScreen('/pages/xiaoxi2/jiaoyitonzhi', {
    as: 'restaurant',
    data: { 'message/transactionNotice': [61, 62].map(orderId => ({ ...notice, orderId })) },
  })
  expect(screen.text).toContain('支付成功 2026-12-21 20:00:00 ¥12.50 付费金额')
  expect(screen.sentTo('message/transactionNotice')[0]).toMatchObject({
    pageNum: '1',
    pageSize: '10',
  })
  // Index 1 is the second notice, order 62. Both read the same, so a page that opened the first
  // match would show up as 61.
  await screen.tap('支付成功', 1)
  expect(topPage.value).toMatchObject({
    address: '/pages/index/tuisongdingdan',
    query: { rid: '62' },
  })
})

test('offers lead to their shop; handled cases say when', async () => {
  const offers = [2001, 2002].map(merchantId => ({ merchantId, title: '满50减5' }))
  const goods = { cpmc: '莲藕', danjia: 3, fenshu: 2, shifujine: 6, shenqingshijian: '2026-12-20' }
  // Both pages get the same data and pick their own path from it. The second case has no handling
  // time, as it is still being handled.
  const data = {
    'message/preferentialNotice': offers,
    'message/AftersaleMessage': [
      { ...goods, cpid: 1, chulistate: '已处理', chulishijian: '2026-12-21 09:30:00' },
      { ...goods, cpid: 2, chulistate: '处理中' },
    ],
  }
  let screen = await openScreen('/pages/xiaoxi2/youhuitonzhi', { as: 'restaurant', data })
  await screen.tap('满50减5', 1)
  expect(topPage.value).toMatchObject({
    address: '/pages/jinhuodan/dianpuIndex',
    query: { shid: '2002' },
  })
  screen = await openScreen('/pages/xiaoxi2/shouhoutonzhi', { as: 'restaurant', data })
  // Of the handling time 2026-12-21 09:30:00 the clock part is expected, next to the date of the
  // request as it was sent.
  expect(screen.text).toContain('您申请的售后已处理 09:30:00 提交时间:2026-12-20')
  await screen.tap('点击查看更多', 1)
  expect(topPage.value!.query).toEqual({ type: '101' })
})

test('an order on its way shows what its lines and base units cost, and what is left to pay', async () => {
  const line = {
    sjlx: 'dd',
    cpmc: '草鱼',
    gg: '2斤',
    sl: 3,
    je: 20,
    重量费: 1,
    规格转换数量: 2,
    jcdw: '斤',
  }
  // Goods come to 20 + 1 = 21, the voucher makes that 18, and the balance of 12 leaves 6.00 to pay
  // online. The "yf" row is neither goods nor voucher and must not enter the sum or the count of
  // goods.
  const rows = [
    { ...line, vipPrice: 12, noVipPrice: null },
    { sjlx: 'dkj', je: -3 },
    { sjlx: 'yf', je: 9 },
  ]
  const sets = [[{ 商户: '鲜鱼铺' }], rows, [], [], [], [{ 余额支付: 12 }], [{ 商品金额: 21 }]]
  const screen = await openScreen('/pages/index/goumaixiangqing', {
    as: 'restaurant',
    query: { rid: 7 },
    data: { 'pc/wxtsgmxq': sets },
  })
  // The member price of 12 for a spec of 2 gives 6.00 a unit, and 12 x 3 = 36.00 for the line. A
  // price of null shows as a dash, not as 0.00.
  expect(screen.text).toMatch(/会员价:￥12.00\/2斤 \| ￥6.00\/斤 原\s价:￥—.*36 ?.00 原\s价: ?—/)
  expect(screen.text).toMatch(
    /优惠券 ￥-3.00 .*余额支付 ￥12.00 .*共 1 种商品，在线支付 ￥ ?6 ?.00/,
  )
})

test('what was pushed to a shop on a day is added up', async () => {
  const query = { shid: 2001, htid: 9, date: '2026-12-21' }
  const screen = await openScreen('/pages/index/shanghutuisong', {
    as: 'supplier',
    query,
    data: {
      'pc/tuisondd': [
        { 金额: '10.1', 重量: '2', 商品: '莲藕' },
        { 金额: '0.2', 重量: '1.5' },
      ],
    },
  })
  expect(screen.text).toContain('总重量 3.5 合计 ￥10.30')
  // The date of the page's address goes to the service under the name time.
  expect(screen.sentTo('pc/tuisondd')).toEqual([{ shid: '2001', htid: '9', time: '2026-12-21' }])
})

test('whoever is first on a side of a chat changes who is on it', async () => {
  const as = 'restaurant'
  const first = await openScreen('/pages/xiaoxi2/groupPeopleList', { as })
  // A first screen is opened just to learn the user's own number, which the lists below need in
  // order to put the user in a certain place.
  const { ccno } = first.backend.member(as)
  const staff = [{ ccno: '71', name: '周老板' }, { ccno: '72' }]
  const open = (demander: object[], supplier: object[]) =>
    openScreen('/pages/xiaoxi2/groupPeopleList', {
      as,
      query: { groupId: 12 },
      data: { 'message/groupInfo': { groupName: '青禾', demander, supplier, servicer: null } },
    })
  // The user stands second among the buyers and so gets no button for adding, though the page
  // still lists both sides. The first of the staff is marked as the one in charge.
  let screen = await open([{ ccno: '99' }, { ccno }], staff)
  expect(screen.text).toMatch(
    /新·用户99 .*查看成员 2人 供方 · 青禾店服务人员 .*周老板 负责人 .*用户72/,
  )
  expect(screen.root.querySelector('[aria-label=添加成员]')).toBeNull()

  // Now the user stands first among the buyers. Removing leads to the choice of family accounts
  // with flag 2, the same flag that the next test opens that page with.
  screen = await open([{ ccno }, { ccno: '99' }], staff)
  await screen.tap(screen.root.querySelector('[aria-label=移除成员]')!)
  expect(topPage.value).toMatchObject({
    address: '/pages/xiaoxi2/xuanzqinqihao',
    query: { groupId: '12', flag: '2' },
  })

  // First on the shop's side, the user is led to a different page for adding: the one for staff,
  // not the one for family accounts.
  screen = await open([{ ccno: '99' }], [{ ccno }, ...staff])
  await screen.tap(screen.root.querySelector('[aria-label=添加成员]')!)
  expect(topPage.value!.address).toBe('/pages/xiaoxi2/selectPerson')
  expect(screen.text).toContain('周老板')
})

// Account 82 is already in the chat. With flag 1 it is listed beside 81 but a tap leaves the
// choice at 0; with flag 2 it is the one account offered, and the tap chooses it.
test.each([
  [1, ['添加亲情号', '陈静', '用户82']],
  [2, ['移除亲情号', '用户82']],
])('flag %d offers the family accounts that can be chosen', async (flag, texts) => {
  const screen = await openScreen('/pages/xiaoxi2/xuanzqinqihao', {
    as: 'restaurant',
    query: { groupId: 12, flag },
    data: {
      'message/familyNumber': [
        { familyId: 1, ccno: '81', name: '陈静' },
        { familyId: 2, ccno: '82' },
      ],
      'message/groupInfo': { demander: [{ ccno: '82' }] },
    },
  })
  for (const text of texts) expect(screen.text).toContain(text)
  expect(screen.text.includes('陈静')).toBe(flag === 1)
  await screen.tap('用户82')
  expect(screen.text).toContain(flag === 1 ? '已选择(0)' : '已选择(1)')
})

// The names are equal, so the question has to add the number. Index 1 lets go of the second
// account, 82.
test('of two family accounts of one name, the question tells which one is let go', async () => {
  const screen = await openScreen('/pages/xiaoxi2/selectqinqing', {
    as: 'restaurant',
    data: {
      'message/familyNumber': [81, 82].map(ccno => ({ familyId: ccno, ccno, name: '微信用户' })),
    },
  })
  await screen.tap('解绑', 1)
  expect(screen.root.querySelector('.van-dialog')!.textContent).toContain('微信用户 编号 82')
})

test('nobody blocks or calls themselves', async () => {
  const open = (ryId: string) =>
    openScreen('/pages/xiaoxi2/userinfo', {
      as: 'restaurant',
      query: { groupId: 12, ryId },
      data: { 'message/personInfo': { ryId, tel: '', htid: 9 } },
    })
  // Number 71 is somebody else, so blocking, complaining and calling are on offer. With an empty
  // telephone number the call ends in a hint.
  let screen = await open('71')
  expect(screen.text).toMatch(/用户71 用户ID:71 .*加入黑名单 .*投诉 .*联系TA/)
  await screen.tap('联系TA')
  expect(screen.text).toContain('用户暂未绑定手机号')
  await screen.tap('用户71')
  expect(topPage.value).toMatchObject({ query: { htid: '9' } })
  // The same page with the user's own number must offer neither blocking nor calling.
  screen = await open(screen.backend.member('restaurant').ccno)
  expect(screen.text).not.toMatch(/加入黑名单|联系TA/)
})

test('a red packet is kept as typed', async () => {
  const screen = await openScreen('/pages/xiaoxi2/HM-hand/HM-hand', { as: 'restaurant' })
  // The text occurs twice on the page, and the second one is what submits the form.
  await screen.tap('发红包', 1)
  expect(screen.text).toContain('金额不能为空')
  await screen.type('总金额', '10')
  // Zero is a number but no valid count, so the form must refuse it and not merely check that
  // something was typed.
  await screen.type('红包个数', '0')
  await screen.tap('发红包', 1)
  expect(screen.text).toContain('数量填写大于0的整数')
  await screen.type('红包个数', '3')
  await screen.tap('发红包', 1)
  // Number and money stay strings, just as they were typed; whoever reads the draft has to convert
  // them.
  const draft = { type: 'luck', number: '3', blessing: '恭喜发财', money: '10' }
  expect(getStored('redEnvelopeData')).toEqual(draft)
  // Changing the kind keeps the count and the blessing. The amount is now asked for one packet
  // instead of the total, so it is typed anew, and the stored draft is replaced.
  await screen.tap('普通红包')
  await screen.type('单个金额', '2')
  await screen.tap('发红包', 1)
  expect(getStored('redEnvelopeData')).toEqual({ ...draft, type: 'normal', money: '2' })
})

test('a new fan group opens its chat; the older message page its panels', async () => {
  let screen = await openScreen('/pages/creategroup/creategroup', { as: 'supplier' })
  await screen.type('群名称', '爱吃鱼')
  await screen.tap('确定')
  expect(topPage.value).toMatchObject({
    address: '/pages/xiaoxi2/liaotian2',
    query: { num: '500' },
  })
  expect(screen.text).toContain('爱吃鱼')
  // A fan group has no single partner, so its title carries the bare name without the words for a
  // talk with somebody.
  expect(screen.text).not.toContain('洽谈中')

  screen = await openScreen('/pages/xiaoxi2/xiaoxi', { as: 'supplier' })
  await screen.tap('您申请的售后已处理')
  expect(screen.text).toContain('退款已退回原支付方式')
  await screen.tap('返回')
  await screen.tap('好的，谢谢')
  expect(screen.text).toContain('与老街牛肉粉洽谈中')
})

test('a chat shows what is said in it, and nothing of others', async () => {
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query: { groupId: 12 },
    data: { 'message/pullGroupMessageDetail': [] },
  })
  // Messages for both groups reach the open page through the same socket; messageGroupId is what
  // tells them apart. Number 13 comes last, so it would also show if the page took the latest one.
  for (const messageGroupId of [12, 13]) {
    const message = { msgId: messageGroupId, msgType: 'text', content: `来自${messageGroupId}` }
    screen.backend.sockets.push(JSON.stringify({ type: 2003, messageGroupId, message }))
  }
  await screen.settle()
  expect(screen.text).toContain('来自12')
  expect(screen.text).not.toContain('来自13')
})

// Staying in place sends the voice with its length; sliding up by 100 cancels it. Nothing sent
// means an empty list, which joins to an empty text and so fits the second pattern.
test.each([
  [0, /voice\S*\?01:15"/],
  [100, /^$/],
])('a voice whose finger slid up by %d is sent as %s', async (slid, sent) => {
  // Takes the place of the browser's recorder. Its stop() calls onstop at once, so the page's
  // handler has to be set before the recording ends.
  class Recorder {
    static isTypeSupported = () => true
    mimeType = 'audio/webm'
    onstop = () => {}
    start() {}
    stop() {
      this.onstop()
    }
  }
  vi.stubGlobal('MediaRecorder', Recorder)
  const getUserMedia = async () => ({ getTracks: () => [] })
  // It is defined as configurable because the clean-up below could not delete it otherwise, and it
  // would leak into later tests.
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: { getUserMedia } })
  // Registered before the screen opens, so the globals are put back even if the test fails
  // halfway.
  onTestFinished(() => {
    vi.unstubAllGlobals()
    Reflect.deleteProperty(navigator, 'mediaDevices')
  })
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query: { groupId: 12 },
    data: {
      'message/pullGroupMessageDetail': [],
      'upload/voice_file': [{ voice_name: 'voice-1.webm' }],
    },
  })
  const button = screen.root.querySelector('[aria-label=按住说话]')!
  // clientY grows downwards, so a finger that slides up by 100 moves from 500 to 400.
  const touch = async (type: string, clientY: number) => {
    button.dispatchEvent(new PointerEvent(type, { isPrimary: true, clientY, bubbles: true }))
    await screen.settle()
  }
  await touch('pointerdown', 500)
  // The time passes while the finger is down: 75,000 ms are 75 seconds, which the message states
  // as 01:15.
  await screen.wait(75_000)
  await touch('pointermove', 500 - slid)
  await touch('pointerup', 500 - slid)
  const frames = screen.backend.sockets.received.filter(({ text }) => text.includes('1001'))
  expect(frames.map(({ text }) => text).join()).toMatch(sent)
})

test('the platform sees whose chat with a shop it is, and which answer it has begun', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'service' })
  await screen.tap('老周鲜肉铺 • 罗师傅')
  expect(screen.text).toContain('老周鲜肉铺 • 罗师傅')
  // The text is typed and never sent; going back has to keep it as a draft of this chat.
  await screen.type('消息', '马上帮您查')
  await goBack()
  await screen.settle()
  // Between the two names no 草 may occur, so the draft mark cannot stand in the first chat's row.
  // It has to follow the second name, whose chat was opened.
  expect(screen.text).toMatch(/陈静 [^草]*罗师傅 .*\[草稿\] 马上帮您查/)
})

test('whoever serves a customer calls the customer', async () => {
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'supplier',
    query: { groupId: 12, groupMemberType: 1, tel: '13800002001' },
    data: { 'message/groupInfo': { demander: [{ ccno: '81' }] }, 'message/personInfo': {} },
  })
  await screen.tap(screen.root.querySelector('[aria-label=拨打电话]')!)
  // The call goes by the first buyer of the group, 81, and gysId carries the number of the group.
  // The telephone number in the page's query is not used: the empty answer leads to the hint
  // instead.
  expect(screen.sentTo('message/personInfo')).toEqual([{ gysId: '12', ryId: '81' }])
  expect(screen.text).toContain('用户暂未绑定手机号')
})

const front = '/pages/jinhuodan/dianpuIndex'
// An empty address means that the tap leads nowhere and the chat stays on top. A hyid of 2 chooses
// other pages for shop and goods than 1 or none, and ids 2 shuts the links. For an after-sales
// case the member's kind decides the page, and without a kind it opens none.
test.each([
  ['进入店铺', { hyid: 2 }, '/pages/dinedianpuIndex/dianpuIndex', { shid: '2001', hyid: '2' }],
  ['进入店铺', { hyid: 1, titleName: '生鲜' }, front, { shid: '2001', titleName: '生鲜' }],
  ['进入店铺', {}, front, { shid: '2001' }],
  ['进入店铺', { ids: 2 }, '', {}],
  ['菜心', { hyid: 2 }, '/pages/index/dineshangpinxiangqiang', { mcid: '31', hyid: '2' }],
  ['菜心', { ids: 2 }, '', {}],
  ['订单 6', { groupMemberType: 3 }, '/pages/index/tuisongdingdan', { rid: '6' }],
  ['订单 6', { groupMemberType: 2 }, '/pages/index/tuisongdingdan', { rid: '6', own: '1' }],
  ['售后 5', { groupMemberType: 2 }, '/pages/index/shouhoufuwu', { type: '101', ddid: '5' }],
  ['售后 5', { groupMemberType: 3 }, '/pages/index/shanghushouhou', { type: '101' }],
  ['售后 5', { groupMemberType: 1 }, '/pages/index/shouhou2', {}],
  ['售后 5', { groupMemberType: 2, ids: 2 }, '', {}],
  ['售后 5', {}, '', {}],
])('%s in a chat with %j leads to "%s"', async (text, query, address, opened) => {
  const chat = '/pages/xiaoxi2/liaotian'
  // The shouhouid makes this card read 售后 5, whereas the third message has none and reads 订单 6.
  const order = { orderId: 5, shouhouid: 7, state: 101 }
  const screen = await openScreen(chat, {
    as: 'restaurant',
    query: { groupId: 12, merchantId: 2001, ...query },
    data: {
      'message/pullGroupMessageDetail': [
        { msgId: 1, fromUserType: 1, msgType: 'order', order },
        { msgId: 2, fromUserType: 1, msgType: 'product', product: { mcid: 31, mcname: '菜心' } },
        { msgId: 3, fromUserType: 1, msgType: 'order', order: { orderId: 6 } },
      ],
      'message/AftersaleDetailMessage': { shouhouid: 7, ddid: 5 },
    },
  })
  await screen.tap(text)
  expect(topPage.value).toMatchObject({ address: address || chat, query: opened })
})

test('whoever has just left a chat with a shop gets back into it', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  // The service refuses because the chat was built a moment ago. The page has to swallow that
  // message and reach the chat within a second, without another tap.
  screen.reply('groupchat/build', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('咨询')
  expect(screen.text).not.toContain('重复操作')
  await screen.wait(1000)
  expect(topPage.value!.address).toBe('/pages/xiaoxi2/liaotian')

  // Unless they have gone on while it was coming.
  await goBack()
  screen.reply('groupchat/build', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('咨询')
  await openPage('/pages/my/shezhi')
  // As long as in the first round, so that a late jump into the chat would have happened by now.
  await screen.wait(1000)
  expect(topPage.value!.address).toBe('/pages/my/shezhi')
})

// The second chat is the member's own and shows no customer name, in the list or when opened. The
// first belongs to another account, so its name is added to tell the two apart.
test('a family account tells its own chat with a shop from the one that it shares', async () => {
  const chat = { groupName: '老周鲜肉铺', groupMemberType: 2, merchantId: 2002 }
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'member',
    data: {
      'message/pullGroupMessageList': [
        { ...chat, groupId: 1, customerCcno: 'VM100001', customerName: '刘姐' },
        { ...chat, groupId: 2, customerCcno: 'VM100002', customerName: '陈静' },
      ],
    },
  })
  expect(screen.text).toMatch(/老周鲜肉铺 店铺 刘姐 .*老周鲜肉铺 店铺/)
  expect(screen.text).not.toContain('陈静')

  const chats = [...screen.root.querySelectorAll('article')]
  await screen.tap(chats[1]!)
  expect(screen.text).not.toContain('陈静')
  await goBack()
  await screen.tap(chats[0]!)
  expect(screen.text).toContain('老周鲜肉铺 • 刘姐')
})

test('a picture whose address is none leaves the rest of its message', async () => {
  // The first address cannot be parsed as a URL, and the URL constructor throws on it. The text on
  // both sides of that picture must survive, and of the two pictures just the second is shown.
  const content = '<p>到了</p><img src="http://["><p>在后门</p><img src="a.png">'
  const screen = await openScreen('/pages/xiaoxi2/message', {
    query: { groupId: 12, msgId: 7 },
    data: { 'message/singleMessageDetail': { fromUserName: '刘姐', content } },
  })
  expect(screen.text).toMatch(/到了 在后门/)
  expect(screen.root.querySelectorAll('img.shown')).toHaveLength(1)
})
