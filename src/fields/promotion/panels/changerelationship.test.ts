/*
 * Checks who gets the fee of an order, and that it is paid and taken back once even if answers get
 * lost or colleagues act meanwhile. The tests change the backend's records behind an open screen,
 * or drop an answer, and then go on tapping. What counts is the calls sent, the questions asked
 * and the movements on the promoter's bill.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { promotionOf } from '../../../../backend/records/promotion'

test('the fee of an order goes to its new promoter once, and comes back once', async () => {
  /** The call whose answer gets lost. */
  let lost = ''
  const screen = await openScreen('changerelationship', {
    answer(reply, path) {
      // The backend has already carried out the call when this runs, so throwing loses just the
      // answer. Matching the end of the path keeps fanyongQuxiao_tixian apart from its longer
      // namesake that ends in updatecode.
      if (!lost || !path.endsWith(lost)) return reply
      // Cleared before the throw, so that one call fails and a repeat gets through.
      lost = ''
      throw new TypeError('Failed to fetch')
    },
  })
  /** The newest movements of the new promoter, as their bill shows them. */
  async function bill(): Promise<{ money: number; balance: number }[]> {
    // Reads the bill as the service account straight from the backend, without a second screen.
    // With a page size of 2, one new movement pushes the former newest into second place.
    const { token } = screen.backend.grant(screen.backend.member('service'))
    const answer = await screen.backend.fetch(
      new Request('http://x/promotion/GetIncomeReflectBill', {
        method: 'POST',
        headers: { Authorization: token, 'Content-Type': 'application/json' },
        body: JSON.stringify({ times: '2026-12-01', typeId: '', pageNum: 1, pageSize: 2 }),
      }),
    )
    return (await answer.json()).data
  }
  const before = await bill()

  await screen.tap('修改', 1)
  const change = () => screen.root.querySelector('.sheet .van-button--primary')!
  await screen.tap(change())
  expect(screen.text).toContain('请输入推荐人会员号')
  await screen.type('推荐人会员号', 'VM999999')
  await screen.tap(change())
  await screen.tap('确定')
  expect(screen.text).toContain('没有这个会员号')

  // The change to VM100007 is stored, but the screen sees a failure. The next attempt must
  // therefore name VM100007 as the former promoter, not the one it showed at first.
  lost = 'updatecode'
  await screen.type('推荐人会员号', 'VM100007')
  await screen.tap(change())
  await screen.tap('确定')
  await screen.type('推荐人会员号', 'VM100008')
  await screen.tap(change())
  await screen.tap('确定')
  expect(screen.text).toContain('推荐人:VM100008')
  // The former one is who stands there by now.
  expect(screen.sentTo('order/fanyongQuxiao_tixian_updatecode').at(-1).gqcode).toBe('VM100007')
  // Naming another promoter moves no money by itself.
  expect(await bill()).toEqual(before)

  async function act(name: string) {
    await screen.tap(name, 1)
    await screen.tap('确定')
  }
  lost = 'fanyong'
  await act('重发')
  // Nobody pays again what has been paid without an answer.
  expect(screen.root.querySelectorAll('article')[1]!.textContent).toContain('发放状态:已发放')
  // The fee is paid already, so a further attempt has to be asked for expressly, and even then it
  // ends in a message instead of a second payment.
  await act('重发')
  await screen.tap('再来一次')
  expect(screen.text).toContain('该订单的推广费已发放')
  const [issued, ...rest] = await bill()
  // Of the two newest movements the second is the one that was newest before, which proves that
  // exactly one was added.
  expect(rest).toEqual(before.slice(0, 1))
  expect(issued!.money).toBeGreaterThan(0)

  // The same for taking back: the first call works but its answer is lost, and the repeats must
  // not take the money again.
  lost = 'fanyongQuxiao_tixian'
  await act('撤回')
  await act('撤回')
  await screen.tap('再来一次')
  const [withdrawn] = await bill()
  expect(withdrawn).toMatchObject({ money: -issued!.money, balance: before[0]!.balance })
  // The payment stands directly below the withdrawal, so there was just one withdrawal, and the
  // balance is what it was at the start.
  expect((await bill())[1]).toEqual(issued)
})

test('a fee that a colleague has just paid or given to another promoter is looked at again', async () => {
  const screen = await openScreen('changerelationship')
  const [, second] = screen.root.querySelectorAll('article h2 .name')
  // The heading holds the order number among other text; dropping all but digits leaves the
  // number.
  const orderid = second!.textContent!.replace(/\D/g, '')
  const promotion = promotionOf(screen.backend)
  const order = promotion.orders().find(({ ddid }) => ddid === Number(orderid))!
  // Done directly in the records after the screen has read its list, which is now out of date.
  promotion.refer(order, 'VM100008')
  await screen.tap('重发', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('订单有变动，请核对后再继续')
  // The first attempt stops before paying and has the order looked at again; the second then goes
  // through with a single call.
  expect(screen.sentTo('order/fanyong')).toEqual([])
  await screen.tap('重发', 1)
  await screen.tap('确定')
  expect(screen.sentTo('order/fanyong')).toHaveLength(1)

  await screen.tap('修改', 1)
  // This time the change happens while the sheet is open, so the question has to name both the
  // promoter just set and the one typed.
  promotion.refer(order, 'VM100007')
  await screen.type('推荐人会员号', 'VM100006')
  await screen.tap(screen.root.querySelector('.sheet .van-button--primary')!)
  expect(screen.text).toContain('的推荐人刚被改为 VM100007，仍改为 VM100006 吗？')
})

test('an order counts for somebody else once staff have chosen so, for the tapped buyer', async () => {
  const query = { id: 100801, type: 1 }
  const screen = await openScreen('/pages/goodscount/detail', { query })
  // Two buyers on the same goods, both still without anybody of their own, let the test see which
  // of them is sent.
  const buyers = [11, 12].map(xdManId => ({
    xdManId,
    xdMan: `买家${xdManId}`,
    fxMan: '平台',
    isBD: 101,
  }))
  screen.reply('promotion/GetBDRelationshipDD', { code: 200, data: buyers })
  await screen.tap('绑定人员')
  await screen.tap('买家归属')
  await screen.tap('添加归属', 1)
  const taken = { ...buyers[1], fxMan: '谭志强' }
  // Before the question and after it.
  for (let time = 0; time < 2; time++)
    screen.reply('promotion/GetBDRelationshipDD', { code: 200, data: [taken] })
  await screen.tap('陈静')
  expect(screen.text).toContain('买家12的订单刚被改为 谭志强，仍改为 陈静 吗？')
  await screen.tap('确定')
  // Just the tapped buyer 12 may be in the list, not 11.
  expect(screen.sentTo('promotion/UpdateBDRelationship')).toMatchObject([{ bdidList: [12] }])
})

test.each([
  ['refunded', true],
  ['done', false],
] as const)('who pays the fee of an order that is %s is warned: %s', async (state, warned) => {
  const screen = await openScreen('changerelationship')
  const [, second] = screen.root.querySelectorAll('article h2 .name')
  const id = Number(second!.textContent!.replace(/\D/g, ''))
  // The state changes after the screen has opened, so the warning can't come from what was read at
  // the start.
  screen.backend.shop.orders.find(({ ddid }) => ddid === id)!.state = state
  await screen.tap('重发', 1)
  expect(screen.text).toContain('是否确定重分配推广费')
  expect(screen.text.includes('这个订单已退款')).toBe(warned)
})

test('an order counts for whom staff, and then its buyer, have named, until its fee is paid', async () => {
  const { backend } = await openScreen('changerelationship')
  const order = backend.shop.orders.find(({ ddid }) => ddid === 100102)!
  // Staff and buyer work on the same backend as the readers, so each change is visible to the next
  // screen opened.
  const query = { id: order.lines[0]!.cphtid, type: 1 }
  /** What others read of it. */
  async function read(name: string, code: string) {
    const records = await openScreen('/pages/goodscount/detail', { as: 'service', backend, query })
    // Checks the name in the order records and the code in the fee records, which have to agree
    // after each change.
    expect(records.text).toMatch(new RegExp(`${name} 下单：1次30斤 \\S+ \\S+ 分享给湘味小馆 刘姐`))
    await records.tap('绑定人员')
    await records.tap('买家归属')
    expect(records.text).toContain(`.${name}分享给湘味小馆 刘姐`)
    const fees = await openScreen('changerelationship', { as: 'service', backend })
    expect(fees.text).toContain(`订单号:100102 发放状态:未发放 推荐人:${code}`)
    // Order 100108 has had its fee paid and keeps VM100002 through all three readings.
    expect(fees.text).toMatch(/订单号:100108 发放状态:已发放 推荐人:VM100002/)
  }
  await read('陈静', 'VM100002')

  const staff = await openScreen('/pages/goodscount/detail', { backend, query })
  await staff.tap('绑定人员')
  await staff.tap('买家归属')
  await staff.tap('更换归属', 1)
  await staff.tap('刘大勇')
  await staff.tap('确定')
  await read('刘大勇', 'VM100111')

  // The buyer names somebody after staff did, and the later choice replaces the earlier one.
  const naming = { Know: -1, dindan: { orderId: order.ddid, tradeId: 1 } }
  const page = '/pages/quanHangyedingdan/quanHangyedingdan'
  const buyer = await openScreen(page, { as: 'restaurant', backend, query: naming })
  await buyer.tap('推荐人')
  await buyer.type('推荐人的手机号或会员号', 'VM100007')
  await buyer.tap('确定')
  await buyer.tap('提交')
  await read('业务员 彭宇', 'VM100007')
})
