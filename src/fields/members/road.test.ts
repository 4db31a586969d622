/*
 * Follows membership from buying a card to using it: payment, the daily benefit, binding a
 * referrer, topping up, choosing a store or merchant, and gifts. Each case opens a screen on a
 * simulated backend and then disturbs it: `reply` queues an answer for the next request to a path,
 * `answer` alters responses as they arrive, and records are changed directly as if another phone
 * had done so. What counts is usually how many requests went out, since money or gifts must not be
 * booked twice. Logging in as someone else keeps the same backend, so one case can play customer
 * and staff.
 */
import { createBackend } from '@backend'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { feedback } from '@/common/feedback'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { shiftDays, today } from '@/common/period'
import { reportCalls } from '@/common/requests'
import { getStored } from '@/common/storage'
import { scanner } from '@/platform/scan'
import { grantLogin } from '@/state/session'
import { membershipCards, membershipsOf } from '../../../backend/records/memberships'
import { tillRecords } from '../../../backend/records/till'

async function scan(screen: OpenedScreen, code: string) {
  // Hands the code to whichever scanner is open. If none is, this throws, so a scan also proves
  // that the screen was ready for it.
  scanner.value!.handle(code)
  await screen.settle()
}

test('a card is bought for a community; its member then has the benefit once a day', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'driver' })
  const { backend } = screen
  expect(screen.text).toContain('未开通')
  // The button carries the price, so the tap finds nothing unless the card is still offered at
  // 9.90.
  const buy = () => screen.tap('立即开通 ￥9.90')
  await screen.tap('已阅读并同意')
  await buy()
  expect(screen.text).toContain('请选择小区')
  await screen.tap('选好了')
  await screen.wait(2000)
  // The bill is dearer than the card on the screen, 19.90 against 9.90, which calls for a question
  // before anything is paid.
  const bill = { orderNo: '1', orderMoney: '19.90' }
  screen.reply('experienceshovip/memberships1', { code: 200, data: bill })
  await buy()
  await screen.tap('确认支付')
  expect(screen.text).toContain('会员卡现在是 19.90 元，是否继续支付？')
  await screen.tap('取消')
  await buy()
  await screen.tap('确认支付')
  await screen.tap('取消付款')
  expect(screen.text).toContain('取消支付')
  // Someone who has cancelled at the payment sheet hasn't paid, so the order isn't looked up.
  expect(screen.sentTo('wecharpay/showorderpay')).toEqual([])

  // The cancelled payment has cleared the tick of the agreement, which must be given again before
  // the next attempt.
  await buy()
  expect(screen.text).toContain('请阅读并勾选Velmora会员服务协议')
  await screen.tap('已阅读并同意')
  await screen.tap('年卡')
  await screen.tap('立即开通 ￥99.00')
  await screen.tap('确认支付')
  await screen.tap('付款成功')
  expect(screen.text).toContain('开通成功')
  expect(screen.text).toContain('VC1005X7')
  // Only the last request counts, as the abandoned attempts have sent theirs, too. Card 2 is the
  // one for a year.
  expect(screen.sentTo('experienceshovip/memberships1').at(-1)).toMatchObject({
    cardId: 2,
    payType: -1084,
    reference: 'VM100008',
    communityId: expect.any(Number),
  })

  // From here on the store is logged in, on the same backend, where the card bought above now
  // exists.
  grantLogin(backend.grant(backend.member('store')))
  await openPage('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'huiyuanfuli', name: '会员福利' },
  })
  await screen.settle()
  const claim = async () => {
    await screen.tap('扫会员码')
    await scan(screen, 'https://x/#/pages/index/index_xinban?id=1005&jiamibianma=VC1005X7&shid=1')
  }
  await claim()
  expect(screen.text).toContain('罗师傅 VM100005')
  await screen.tap('扫付款码收 ￥1.00')
  await scan(screen, '134500001')
  await screen.wait(2000)
  expect(screen.text).toContain('支付成功')
  // The same member on the same day: refused, and without an offer to take the money.
  await claim()
  expect(screen.text).toContain('每天最多领取一次')
  expect(screen.text).not.toContain('扫付款码收')
})

test('who confirms the payment after its sheet was closed is told so; without any left nobody pays', async () => {
  // `left` and `benefit` are changed between the steps below; each answer is built from what they
  // hold at that moment.
  let left = 1
  const benefit = { n000101Id: 5301, name: '土鸡蛋', price: 1 }
  const screen = await openScreen('huiyuanfuli', {
    as: 'store',
    answer: (response, path) =>
      path.endsWith('benefits/today')
        ? Response.json({ code: 200, data: { ...benefit, left } })
        : response,
  })
  const claim = async (code = 'VC1002X7') => {
    await screen.tap('扫会员码')
    await scan(screen, `https://x/#/pages/index/index_xinban?id=1002&jiamibianma=${code}&shid=1`)
  }
  await claim()
  // The last one goes after the code was scanned but before payment, so the stock has to be asked
  // for again at the tap.
  left = 0
  await screen.tap('扫付款码收 ￥1.00')
  expect(screen.text).toContain('今天的福利已经领完')
  left = 1
  await screen.tap('扫付款码收 ￥1.00')
  // What it costs by the time that the customer has found their code isn't what was asked for.
  benefit.price = 2
  // Coming back after more than a minute makes the screen read its data again, which now says 2.
  // The amount stays at the 1 that the customer was asked for.
  await screen.wait(61_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await scan(screen, '134500001')
  expect(screen.sentTo('wecharpay/paymentcodenewjidan')).toMatchObject([{ amount: 1 }])
  await screen.tap('关闭')
  // The customer confirms it only now.
  const { paymentsOf } = await import('../../../backend/records/payments')
  // Settled in the backend after the sheet was closed, so the screen can learn of it only by
  // looking the payment up.
  paymentsOf(screen.backend).settle(screen.backend.shop.payments.at(-1)!)
  left = 0
  // Opened afresh with nothing left: the paid benefit must still be recognised, although a new one
  // could not be sold.
  await openPage('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'huiyuanfuli', name: '会员福利' },
  })
  await screen.settle()
  // Whoever opens their code again shows a new one.
  await claim('VC1002Y8')
  expect(screen.text).toContain('支付成功')
  await screen.tap('扫会员码')
  expect(screen.text).toContain('今天的福利已经领完')
  // Without stock the scanner must not even open, so that no further customer is asked for a code.
  expect(scanner.value).toBeNull()
})

test('a payment that is not confirmed is looked up before the next one, and on return', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  const unpaid = { code: 500, msg: '未支付' }
  const renew = async () => {
    await screen.tap('会员卡')
    await screen.tap('已阅读并同意')
    await screen.tap('支付 ￥9.90')
    await screen.tap('确认支付')
  }
  await renew()
  // Eleven answers in turn, six "unpaid" and five lost ones. Neither kind may end the search
  // early: "unpaid" may only mean not yet.
  for (let look = 0; look < 11; look++)
    screen.reply('wecharpay/showorderpay', look % 2 ? 'no reply' : unpaid)
  await screen.tap('没有回音，未付款')
  await screen.wait(11_000)
  expect(screen.text).toContain('请不要重复付款')
  expect(screen.sentTo('wecharpay/showorderpay')).toHaveLength(11)
  await screen.tap('知道了')

  // One answer for the look on return and, further down, another for the look before the next
  // payment. Both say unpaid, which leaves the matter open.
  screen.reply('wecharpay/showorderpay', unpaid)
  await relaunch('/pages/my/huiyuanzhongxin')
  await screen.settle()
  screen.reply('wecharpay/showorderpay', unpaid)
  await renew()
  expect(screen.text).toContain('再付可能会重复扣款')
  await screen.tap('取消')
  // Still the one from the first attempt: the question has held back a second bill.
  expect(screen.sentTo('experienceshovip/memberships1')).toHaveLength(1)

  // Now the payment is confirmed, and returning to the page is enough to finish the purchase.
  screen.reply('wecharpay/showorderpay', { code: 200, msg: '' })
  await relaunch('/pages/my/huiyuanzhongxin')
  await screen.settle()
  expect(screen.text).toContain('开通成功')
})

// It may have been paid: while nobody can be asked, it is looked up again before the next card.
test.each(['down', 'silent'] as const)('a card that WeChat calls cancelled: %s', async fault => {
  // Makes the app take the way of WeChat's own browser, where payment goes through the bridge that
  // is stubbed below.
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger/8')
  onTestFinished(() => browser.mockRestore())
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  vi.stubGlobal('WeixinJSBridge', {
    invoke(_request: string, _order: object, answer: (reply: object) => void) {
      // The network fails before the cancellation is reported, so the app cannot check with the
      // service whether that is true.
      screen.network[fault] = true
      answer({ err_msg: 'get_brand_wcpay_request:cancel' })
    },
  })
  await screen.tap('会员卡')
  await screen.tap('已阅读并同意')
  await screen.tap('支付 ￥9.90')
  await screen.tap('确认支付')
  await screen.wait(15_000)
  expect(screen.text).toContain('请不要重复付款')
  await screen.tap('知道了')
  // The network is back, but the earlier order is still unsettled and has to lead to a question
  // instead of a second bill.
  screen.network[fault] = false
  await screen.tap('已阅读并同意')
  await screen.tap('支付 ￥9.90')
  await screen.tap('确认支付')
  expect(screen.text).toContain('再付可能会重复扣款')
  expect(screen.sentTo('experienceshovip/memberships1')).toHaveLength(1)
})

test.each([
  ['member', '已开通'],
  ['store', '已到期'],
] as const)('the card of the %s account reads %s', async (as, state) => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as })
  expect(screen.text).toContain(state)
})

test('a referrer is bound by a link or a code, never oneself', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'store' })
  await screen.tap('扫码绑定')
  // This link carries the id of the very account that is logged in.
  await scan(screen, 'https://x/#/pages/index/index_xinban?id=1004&jiamibianma=VC1004X7')
  expect(screen.text).toContain('这是您自己的会员码')
  await screen.tap('扫码绑定')
  await scan(screen, 'VM100007')
  expect(screen.text).toContain('绑定会员 VM100007 为推广人吗？')
  // Recognising the code sends nothing; the binding waits for the confirmation.
  expect(screen.sentTo('offline/updateVipPid')).toEqual([])
  await screen.tap('确定')
  // A plain member code comes with neither a QR code nor a merchant, so both go out empty.
  expect(screen.sentTo('offline/updateVipPid')).toEqual([
    { dpVipId: 5004, qrcodeId: '', vipcode: 'VM100007', merchantId: '' },
  ])
  expect(screen.text).toContain('业务员 彭宇 VM100007')
})

test('a referrer who was bound without an answer is there', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', {
    as: 'store',
    answer(response, path) {
      // The backend has already handled the request when this runs, so only its answer is lost.
      // The referrer is bound, and the screen has to find that out by reading again.
      if (path.endsWith('updateVipPid')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('扫码绑定')
  await scan(screen, 'VM100007')
  await screen.tap('确定')
  expect(screen.text).toContain('业务员 彭宇 VM100007')
})

test('whoever opens the app here by an invitation is asked about it, by their name', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', {
    as: 'store',
    stored: { huyuanids: 'VM100007' },
  })
  expect(screen.text).toContain('是否绑定邀请您的会员 VM100007 为推广人？')
  expect(screen.text).toContain('河畔自助店 小吴')
})

test.each([
  ['', true],
  ['13800000004', false],
])('who has the phone number "%s" is advised to bind one: %s', async (phone, isAdvised) => {
  const backend = createBackend()
  // Set before the screen opens, since the advice is given on arrival.
  backend.member('store').phone = phone
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'store', backend })
  expect(screen.text.includes('您当前还没有绑定手机号')).toBe(isAdvised)
  if (!isAdvised) return
  await screen.tap('暂不绑定')
  await screen.tap('扫码绑定')
  await scan(screen, 'VM100007')
  await screen.tap('确定')
  expect(screen.text).toContain('业务员 彭宇 VM100007')
  // Binding a referrer refreshes the page, but advice that was declined must not come back with
  // it.
  expect(screen.text).not.toContain('您当前还没有绑定手机号')
})

test('whoever leaves to bind a phone number is asked for the referrer only once they are back', async () => {
  const backend = createBackend()
  backend.member('store').phone = ''
  const stored = { huyuanids: 'VM100007' }
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'store', backend, stored })
  await screen.tap('去绑定')
  // The question about the referrer must not cover the page for the phone number; it waits until
  // the way back.
  expect(screen.text).not.toContain('推广人')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('是否绑定邀请您的会员 VM100007 为推广人？')
})

test('an amount is typed in yuan', async () => {
  const screen = await openScreen('topUpYourAccount', { as: 'store' })
  await screen.type('输入会员名/会员号查找', '小')
  await screen.tap('搜索')
  await screen.tap('充值', 1)
  // Nothing typed, less than the smallest amount, and a fraction of a cent. Each is refused with
  // words of its own, and the form stays open for the next try.
  for (const [amount, problem] of [
    ['', '请输入充值金额'],
    ['0.5', '充值金额不能小于1'],
    ['10.005', '请输入正确的充值金额'],
  ] as const) {
    await screen.type('金额', amount)
    // Two members are listed with a button each, so the third of that name is the form's.
    await screen.tap('充值', 2)
    expect(screen.text).toContain(problem)
  }
  await screen.type('金额', '10.50')
  await screen.tap('充值', 2)
  expect(screen.text).toContain('充值成功')
  expect(screen.text).toContain('编号 5004 当前余额 ￥10.50')
})

test('money that a colleague has just paid in is not paid in again without a question', async () => {
  const screen = await openScreen('topUpYourAccount', { as: 'store' })
  const path = 'experienceshovip/vipinfochongzhi'
  await screen.type('输入会员名/会员号查找', '小')
  await screen.tap('搜索')
  await screen.tap('充值', 1)
  await screen.type('金额', '20')
  // Stands for the colleague: it goes straight to the service while the form is open, which still
  // believes in a balance of 0.00.
  await reportCalls.post(path, { dpVipId: 5004, money: '20' })
  await screen.tap('充值', 2)
  expect(screen.text).toContain('（编号 5004）的余额刚从 ￥0.00 变为 ￥20.00，仍充值 ￥20.00 吗？')
  await screen.tap('取消')
  // The one request is the colleague's; the screen has sent none of its own.
  expect(screen.sentTo(path)).toHaveLength(1)
})

// The last column counts the bills. A membership that has appeared meanwhile stops the purchase,
// and so does no reply, as nobody can tell then. A refusal as a repeat doesn't stop it, and the
// payment sheet opens.
test.each([
  [{ code: 200, data: { memberId: 1005, dpVipId: 5005 } }, '您已在别的手机上开通会员', 0],
  ['no reply', '未能连接到服务', 0],
  [{ code: 500, msg: '操作已生效，请勿重复操作！' }, '付款成功', 1],
] as const)('a card that may have been bought on another phone: %j', async (reply, text, bills) => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'driver' })
  await screen.tap('立即开通 ￥9.90')
  await screen.tap('选好了')
  await screen.wait(2000)
  await screen.tap('已阅读并同意')
  await screen.tap('立即开通 ￥9.90')
  // Queued only now, so that it meets the check made right before payment and not an earlier
  // reading of the member.
  screen.reply('experienceshovip/memberinfo', reply)
  await screen.tap('确认支付')
  await screen.wait(1000)
  expect(screen.text).toContain(text)
  expect(screen.sentTo('experienceshovip/memberships1')).toHaveLength(bills)
})

test('a member code whose answer was lost can be asked for again at the till', async () => {
  let isLost = true
  const screen = await openScreen('/pages/my/huiyuanzhongxin', {
    as: 'member',
    answer: (response, path) =>
      path.endsWith('createVipCode') && isLost ? new Response('', { status: 502 }) : response,
  })
  // The first answer fails while the screen opens; from here on the service works, and a tap must
  // be enough to recover.
  isLost = false
  await screen.tap('会员码没有取到，点此重试')
  await screen.tap('放大会员码')
  expect(screen.root.querySelector('.enlarged svg')).not.toBeNull()
})

test('a merchant that is refused for the code leaves the one chosen before', async () => {
  const code = { qrcodeId: 'VC1002X7', merchantId: 2101, merchantName: '邻鲜自助店', hyid: 1 }
  const data = { 'experienceshovip/createVipCode': code }
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member', data })
  await screen.tap('商户')
  await screen.tap('青禾蔬菜')
  // Refuses the second choice only. The screen must go on showing the first one, as that is what
  // the service still holds.
  screen.reply('promotion/GetMerchantZhong', { code: 500, msg: '商户已停业' })
  await screen.tap('商户')
  await screen.tap('春晖酒店')
  expect(screen.text).toContain('商户 青禾蔬菜')
})

test('a merchant that was chosen on another phone since is the one that the code leads to', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  const { backend } = screen
  await screen.tap('商户')
  await screen.tap('青禾蔬菜')
  // Changes the record as another phone would; the event below makes the page read it again.
  membershipsOf(backend).of(backend.member('member'))!.shid = 2204
  pageEvents.emit('getvipmessage')
  await screen.wait(3000)
  expect(screen.text).toContain('商户 春晖酒店')
})

test('of two merchants of one name the right one is chosen for the code', async () => {
  const data = { 'promotion/GetMerchant': [2001, 2002].map(shid => ({ shid, shName: '老周鲜肉' })) }
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member', data })
  await screen.tap('商户')
  // The number is shown in the list because the names are equal; it decides which of the two is
  // sent.
  await screen.tap('老周鲜肉 编号 2002')
  expect(screen.sentTo('promotion/GetMerchantZhong')).toEqual([{ shid: '2002' }])
  // The lookahead demands that the number is gone again once the merchant is chosen.
  expect(screen.text).toMatch(/商户 老周鲜肉(?! 编号)/)
})

test('a card that is no longer on offer gives way to no other one', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  await screen.tap('会员卡')
  await screen.tap('已阅读并同意')
  await screen.tap('年卡')
  await screen.tap('支付 ￥99.00')
  await screen.wait(61_000)
  // Queued twice, so that a second reading gives the same offer, which no longer has the card for
  // a year.
  for (let time = 0; time < 2; time++)
    screen.reply('experienceshovip/membershipcard', { code: 200, data: [membershipCards[0]] })
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // The payment sheet was for a card that is gone, so it has to close. The remaining card must not
  // slip into its place, as the member never agreed to its price.
  expect(screen.text).not.toContain('确认支付')
  await screen.tap('支付')
  expect(screen.text).toContain('请重新选择会员卡')
})

test('the store of the next card stays while it is read again without an answer', async () => {
  const path = 'offline/community/myCommunity'
  const home = { communityId: 9102, communityName: '湘江花园', storeId: 6002, storeName: '二店' }
  const screen = await openScreen('/pages/my/huiyuanzhongxin', {
    as: 'driver',
    data: { [path]: home },
  })
  expect(screen.text).toContain('湘江花园 二店')
  await screen.wait(61_000)
  // Counted beforehand: the increase by one proves that the store was read again and that the text
  // below has survived a lost answer.
  const { length } = screen.sentTo(path)
  screen.reply(path, 'no reply')
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.sentTo(path)).toHaveLength(length + 1)
  expect(screen.text).toContain('湘江花园 二店')
})

test('the store that was just chosen is asked for again when its answer was lost', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'driver' })
  await screen.tap('小区门店')
  // Spoils the reading that follows the choice; the page has to ask once more to show the new
  // store.
  screen.reply('offline/community/myCommunity', 'no reply')
  await screen.tap('选好了')
  await screen.wait(2000)
  expect(screen.text).toContain('小区门店 河畔花园 河畔自助店')
})

test('a member stays with the store of the last card, or that was chosen since', async () => {
  const backend = createBackend()
  const store = '/pages/pinlei/selfServiceStore'
  // Opens a new screen each time on the same backend, so what it shows comes from the records and
  // not from an earlier screen.
  const reads = async (name: string) => (await openScreen(name, { as: 'member', backend })).text
  membershipsOf(backend).open(backend.member('member'), 6003, membershipCards[0]!)
  expect(await reads(store)).toContain('青禾联营店')
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member', backend })
  await screen.tap('小区门店')
  await screen.tap('天心区')
  await screen.tap('选好了')
  // The later choice wins over the store of the card, on the member's page as well as on the store
  // page.
  for (const name of ['/pages/my/huiyuanzhongxin', store])
    expect(await reads(name)).toContain('麓谷自助店')
})

test('a card that was renewed on another phone is renewed again only after a question', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  const { backend } = screen
  await screen.tap('会员卡')
  await screen.tap('已阅读并同意')
  // Renewed behind the open page, which still knows the old date. The check before payment has to
  // notice the difference.
  membershipsOf(backend).open(backend.member('member'), 6001, membershipCards[0]!)
  await screen.tap('支付 ￥9.90')
  await screen.tap('确认支付')
  expect(screen.text).toContain(`会员有效期刚变为 ${shiftDays(today(), 150)}，仍续费吗？`)
  await screen.tap('取消')
  expect(screen.sentTo('experienceshovip/memberships1')).toEqual([])
})

test('after a lost reply only the member who may have the money is asked about, whoever shares the name', async () => {
  const backend = createBackend()
  // With equal names only the number tells the two apart, so a warning that went by the name would
  // stop the wrong one as well.
  for (const name of ['store', 'member'] as const) backend.member(name).uname = '张伟'
  const screen = await openScreen('topUpYourAccount', { as: 'manager', backend })
  await screen.type('输入会员名/会员号查找', '张伟')
  await screen.tap('搜索')
  const fill = async (place: number) => {
    await screen.tap('充值', place)
    // Every top-up is 20, so the amount cannot tell the two members apart either.
    await screen.type('金额', '20')
    await screen.tap('充值', 2)
  }
  screen.reply('experienceshovip/vipinfochongzhi', 'no reply')
  await fill(0)
  // The other member is topped up without a question: the lost reply concerns the first one alone.
  await fill(1)
  expect(screen.text).toContain('充值成功')
  await fill(0)
  // Which of the two stands first is left to the list, so the number is taken from the request
  // itself.
  const [first] = screen.sentTo('experienceshovip/vipinfochongzhi')
  expect(screen.text).toContain(`上次没有收到“张伟（编号 ${first.dpVipId}）充值”的结果`)
  await screen.tap('先核对')
  // One whose reply was lost and one that succeeded; the third is held back by the question.
  expect(screen.sentTo('experienceshovip/vipinfochongzhi')).toHaveLength(2)
})

test('the next one at the desk is asked, too, before money that may have been paid in is paid in again', async () => {
  const path = 'experienceshovip/vipinfochongzhi'
  const fill = async (screen: OpenedScreen) => {
    await screen.type('输入会员名/会员号查找', '陈静')
    await screen.tap('搜索')
    await screen.tap('充值')
    await screen.type('金额', '20')
    await screen.tap('充值', 1)
  }
  const first = await openScreen('topUpYourAccount', { as: 'store' })
  first.reply(path, 'no reply')
  await fill(first)
  // Carries over what the device remembers of unanswered requests. The warning belongs to the
  // desk, not to the account that is logged in.
  const stored = { unanswered: getStored('unanswered') }
  const next = await openScreen('topUpYourAccount', { as: 'manager', stored })
  await fill(next)
  expect(next.text).toContain('没有收到“陈静（编号 5002）充值”的结果')
  expect(next.sentTo(path)).toEqual([])
})

// The last column says how often the question appears on the next visit: a refused code is
// forgotten, while a lost answer or leaving without an answer keeps it.
test.each([
  ['a code that is refused is not offered again', { code: 500, msg: '推广人不存在' }, 0],
  ['who has invited is asked about again after a lost answer', 'no reply', 1],
  ['whoever leaves the question by the way back is asked again', undefined, 1],
])('%s', async (_, reply, times) => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', {
    as: 'store',
    stored: { huyuanids: 'VM100007' },
  })
  if (reply) {
    screen.reply('offline/updateVipPid', reply)
    await screen.tap('确定')
  } else await screen.wayBack()
  await relaunch('/pages/my/huiyuanzhongxin')
  await screen.settle()
  // Counts the occurrences, so that a question asked twice would fail as well as one not asked.
  const questions = screen.text.split('是否绑定邀请您的会员 VM100007 为推广人？').length - 1
  expect(questions).toBe(times)
})

test('gifts are scanned once each, and what is unticked does not pass', async () => {
  const screen = await openScreen('wuzizengsong', { as: 'store' })
  const { backend } = screen
  const { storeGoodsOf } = await import('../../../backend/records/storeGoods')
  const [first, second] = storeGoodsOf(backend)
    .at(6001)
    .filter(({ weighed }) => weighed)
  // The number on the scales, padded to four digits, and five more: 3 becomes 000300750. Nine
  // digits are too few for a barcode, and the first four give 3 again.
  const label = (goods: typeof first) => `${String(goods!.plu).padStart(4, '0')}00750`
  await screen.tap('扫码添加')
  // Thirteen digits are a barcode, which names no single piece, so it is turned down.
  await scan(screen, '6901234567890')
  expect(screen.text).toContain('商品条码不能赠送')
  screen.reply('giftOfGoods/toBeSubmitted', { code: 500, msg: '系统繁忙' })
  await scan(screen, label(first))
  expect(screen.text).toContain('系统繁忙')
  // What was refused can be scanned again.
  await scan(screen, label(first))
  await scan(screen, label(first))
  expect(screen.text).toContain('该商品已加购')
  await scan(screen, label(second))
  scanner.value!.close()
  await screen.settle()
  await screen.tap('提交审核')

  grantLogin(backend.grant(backend.member('manager')))
  await openPage('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'wuzishenhe', name: '物资审核' },
  })
  await screen.settle()
  // Takes the tick off the first gift; the second keeps its own and is the only one to pass.
  await screen.tap(first!.name, 0)
  await screen.tap('通过', 2)
  expect(screen.text).toContain('有1种商品未进行勾选')
  await screen.tap('确认')
  await screen.tap('已审核 1')
  // Cut off in front, so that the names are looked for in the details of the reviewed request and
  // not further up the page.
  const lines = screen.text.slice(screen.text.indexOf('联系申请人'))
  expect(lines).toContain(`${first!.name} 未通过`)
  expect(lines).toContain(`${second!.name} 通过`)
})

test('a gift that may stand in the list already is not added again before the list was read', async () => {
  const screen = await openScreen('wuzizengsong', { as: 'store' })
  const { storeGoodsOf } = await import('../../../backend/records/storeGoods')
  const weighed = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(goods => goods.weighed)
  const label = `${String(weighed[1]!.plu).padStart(4, '0')}00750`
  const { fetch } = globalThis
  let lost = 2
  globalThis.fetch = async (...given) => {
    // The request goes through before its answer is thrown away: the gift stands in the list
    // although the screen hears of a failure.
    const answer = await fetch(...given)
    // The count goes down only for these two paths, as the test of the path comes first. It covers
    // the answer to the adding and that of the list read after it.
    if (!/toBeSubmitted|inquireSubmitted/.test(String(given[0])) || lost-- <= 0) return answer
    throw new TypeError('Failed to fetch')
  }
  await screen.tap('扫码添加')
  for (let time = 0; time < 2; time++) await scan(screen, label)
  // The second scan must read the list first and find the gift there instead of adding it again.
  expect(screen.sentTo('giftOfGoods/toBeSubmitted')).toHaveLength(1)
  expect(screen.text).toContain(`1. ${weighed[1]!.name}`)
})

test('no list of gifts is submitted before what was scanned last stands in it', async () => {
  let arrive = () => {}
  const signal = new Promise<void>(resolve => {
    // A promise runs its function at once, so `arrive` can already release the answer when the
    // screen opens.
    arrive = resolve
  })
  const screen = await openScreen('wuzizengsong', {
    as: 'store',
    async answer(response, path) {
      if (path.includes('findcode')) await signal
      return response
    },
  })
  await screen.tap('扫码添加')
  // Not awaited: it cannot finish until the answer is released, and the state in between is what
  // matters.
  const scanned = scan(screen, '000300750')
  // While the goods are being looked up a firm mask lies over the screen, which keeps the list
  // from being submitted without them.
  await expect.poll(() => feedback.masks).toMatchObject([{ firm: true }])
  arrive()
  await scanned
  expect(feedback.masks).toEqual([])
  expect(screen.text).toContain('加购成功')
})

test('gifts whose list has not come are not said to be none', async () => {
  const screen = await openScreen('wuzizengsong', {
    as: 'store',
    // The list fails at each attempt. Not knowing it is different from its being empty, and the
    // message must not confuse the two.
    answer: (response, path) =>
      path.includes('inquireSubmitted') ? new Response('', { status: 502 }) : response,
  })
  await screen.tap('提交审核')
  expect(screen.text).not.toContain('还没有赠送商品')
})

test('who fetches a gift pack is said of the tapped member', async () => {
  const screen = await openScreen('zengsongduixiang')
  await screen.type('礼包数', '3')
  await screen.tap('生成')
  await screen.tap('待联系', 1)
  await screen.tap('来店取')
  const states = [...screen.root.querySelectorAll('.card .van-tag')].map(tag => tag.textContent)
  // Only the middle one of three may change: the answer belongs to the member whose state was
  // tapped.
  expect(states).toEqual(['待联系', '来店取', '待联系'])
})

test('a member has another code, and says of a gift what it was like; staff take back what was given', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  const { backend, root } = screen
  // Opens a component inside the common page; the name in its title is not what is checked here.
  const panel = (component: string) =>
    relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.tap('商户')
  await screen.tap('湘味小馆')
  expect(screen.sentTo('promotion/GetMerchantZhong')).toEqual([{ shid: '2201' }])
  expect(screen.text).toContain('商户 湘味小馆 推广人')
  await screen.tap('积分记录')
  expect(screen.text).toMatch(/可用积分 86.4 /)

  await panel('zengsongfankui')
  await screen.settle()
  await screen.tap('评价')
  await screen.tap('一般')
  await screen.type('我要反馈', '有点软')
  await screen.type('联系电话', '13800000002')
  await screen.tap('提交')
  expect(screen.sentTo('giftOfGoods/feedback')).toEqual([
    { fknr: '有点软', lxdh: '13800000002', pj: 3, tupian: [] },
  ])
  await screen.tap('确定')

  grantLogin(backend.grant(backend.member('store')))
  const { storeGoodsOf } = await import('../../../backend/records/storeGoods')
  const till = tillRecords(backend)
  const goods = storeGoodsOf(backend).at(6001)
  // Two sales, W0 with one piece of the first goods and W1 with two of the second.
  for (const [place, { n000069 }] of goods.slice(0, 2).entries())
    till.finish(
      till.place(backend.member('member'), 6001, [{ id: place, n000069, sl: place + 1 }]),
      `W${place}`,
    )
  await panel('huiyuanchaxun')
  await screen.settle()
  await screen.type('会员名/会员号/手机号', '陈静')
  await screen.tap('搜索')
  // The newest stands first.
  await screen.tap(root.querySelectorAll('article')[1]!)
  const [{ name, member, original }] = goods as [(typeof goods)[0]]
  const [paid, usual] = [member, original].map(price => `¥${price.toFixed(2)}`)
  expect(screen.text).toMatch(
    new RegExp(`${name} .*会员价 ${paid} 原.价 ${usual} .*原价总额 ${usual} .*订单编号 W0 `),
  )

  await relaunch('/pages/zengsongjilu/zengsongjilu')
  await screen.settle()
  await screen.tap('删除')
  await screen.tap('确定')
  // The entries left behind are numbered from 1 again.
  expect(screen.text).toMatch(/ 1. VM100002 赠送30天 .* 2. VM100003 赠送7天 /)

  await panel('wuzizengsong')
  await screen.settle()
  await screen.tap('扫码添加')
  const weighed = goods.filter(one => one.weighed).slice(0, 3)
  for (const { plu } of weighed) await scan(screen, `${String(plu).padStart(4, '0')}00750`)
  scanner.value!.close()
  await screen.settle()
  await screen.tap('删除', 1)
  await screen.tap('确定')
  const left = [...root.querySelectorAll('article .name')].map(one => one.textContent)
  // The second of three was deleted; the third has moved up and is now number 2.
  expect(left).toEqual([`1. ${weighed[0]!.name}`, `2. ${weighed[2]!.name}`])
})
