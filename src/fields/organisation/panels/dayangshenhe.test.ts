/*
 * Checks how requests of stores are approved or refused, from the list and from the detail of one
 * request. Decisions go to storemanager/handlerapprovablerecord, and the tests change the
 * backend's approvals in between to play a colleague who was faster. Together they demand that a
 * verdict is never sent for something decided meanwhile, that it covers what is ticked, and that a
 * typed remark isn't lost when sending fails.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, topPage } from '@/common/navigation'
import { storeDaysOf } from '../../../../backend/records/storeDays'

test('a decision is about what is ticked, and says so', async () => {
  const screen = await openScreen('dayangshenhe')
  expect(screen.text).toContain('待审核 2')
  await screen.tap(screen.root.querySelector('[aria-label="麓谷自助店"]')!)
  // The number picks one of several matches for the text. The tick settles what is decided: 1001
  // alone goes out, two waiting requests become one, and the selection is emptied.
  await screen.tap('审核', 0)
  expect(screen.text).toContain('已选 1 条')
  await screen.tap('通过')
  expect(screen.sentTo('storemanager/handlerapprovablerecord')).toMatchObject([
    { status: '1', storeStaskFlowIds: '1001' },
  ])
  expect(screen.text).toContain('待审核 1')
  expect(screen.text).toContain('已选 0')
})

test('after a lost answer the next tap decides nothing else', async () => {
  const screen = await openScreen('dayangshenhe', {
    answer(response, path) {
      // The backend has already handled the decision when its answer is thrown away, so the list
      // shows one request fewer although the page saw a failure.
      if (path.endsWith('handlerapprovablerecord')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap(screen.root.querySelector('[aria-label="麓谷自助店"]')!)
  await screen.tap('审核', 0)
  await screen.tap('通过')
  expect(screen.text).toContain('待审核 1')
  await screen.tap('通过')
  const sent = screen.sentTo('storemanager/handlerapprovablerecord')
  // A single entry proves that the second tap sent nothing, neither 1001 again nor the request
  // that is still waiting.
  expect(sent.map(({ storeStaskFlowIds }) => storeStaskFlowIds)).toEqual(['1001'])
  expect(screen.text).toContain('麓谷自助店的申请已经审核过了')
})

test('what a colleague has decided meanwhile doesn’t keep the others from being decided', async () => {
  const screen = await openScreen('dayangshenhe')
  await screen.tap('全选')
  await screen.tap('批量审核')
  await screen.type('请输入备注', '明早八点前补齐')
  // Decided by a colleague after the selection was made. The next tap drops this one and names
  // what is left; the tap after that sends 1001 with the remark typed before.
  storeDaysOf(screen.backend).approvals[0]!.approveStat = '审批驳回'
  await screen.tap('通过')
  expect(screen.text).toContain('已选 1 条: 麓谷自助店')
  await screen.tap('通过')
  expect(screen.sentTo('storemanager/handlerapprovablerecord').at(-1)).toMatchObject({
    remark: '明早八点前补齐',
    storeStaskFlowIds: '1001',
  })
})

test('a colleague’s verdict is not replaced from a page that was left open', async () => {
  const screen = await openScreen('dayangshenhe')
  await screen.tap('麓谷自助店')
  const [, approval] = storeDaysOf(screen.backend).approvals
  // Changes the record while the detail is open, so the page still offers a decision that is out
  // of date. The tap must show the colleague's verdict instead of replacing it.
  Object.assign(approval!, { approveStat: '审批驳回' })
  await screen.tap('通过')
  expect(screen.sentTo('storemanager/handlerapprovablerecord')).toEqual([])
  expect(screen.text).toContain('审批驳回')
})

test('a request that a leader has passed on is decided in the name of whoever opens it', async () => {
  const leader = await openScreen('dayangshenhe')
  await leader.tap('麓谷自助店')
  const { address, query } = topPage.value!
  const ryid = leader.backend.member('manager').ccno
  // The address still carries the leader's account in `ryid`, but somebody else is signed in. The
  // request has to name the reader as operator, not the account from the address.
  const screen = await openScreen(address, { as: 'service', query: { ...query, ryid } })
  await screen.tap('通过')
  const { ccno } = screen.backend.member('service')
  expect(screen.sentTo('storemanager/handlerapprovablerecord')).toMatchObject([
    { operatoruserid: ccno },
  ])
})

test('a request that was decided offers no decision', async () => {
  const screen = await openScreen('dayangshenhe')
  await screen.tap('麓谷自助店')
  expect(screen.text).toContain('驳回')
  await screen.tap('通过')
  await screen.tap('已审核 1')
  await screen.tap('麓谷自助店')
  expect(screen.text).toMatch(/商品陈列.*审批通过/)
  // The button 驳回 was there before the decision, so its absence now is due to the verdict.
  expect(screen.text).not.toContain('驳回')
})

test('a leader who may not see the day of a store reads what it asks', async () => {
  const screen = await openScreen('dayangshenhe')
  // The detail needs two sources. When the store's day is refused, the task count and the remark
  // must still come from the request itself.
  screen.reply('storemanager/getstopproofingstarted', { code: 500, msg: '您不是该店员工' })
  await screen.tap('麓谷自助店')
  expect(screen.text).toMatch(/完成任务 \d+\/\d+/)
  expect(screen.root.querySelector('textarea')!.value).toBeTruthy()
})

test('a reason that was not sent from the detail is offered again, in the list too', async () => {
  const screen = await openScreen('dayangshenhe')
  await screen.tap('麓谷自助店')
  await screen.type('请输入备注', '请补拍冷柜照片')
  screen.network.down = true
  await screen.tap('驳回')
  // The network is back before the list is opened, so the reason can only reappear if it was kept
  // when sending failed.
  screen.network.down = false
  await goBack()
  await screen.settle()
  await screen.tap('审核', 1)
  expect(screen.root.querySelector('textarea')!.value).toBe('请补拍冷柜照片')
})

test('whoever has chosen no store is asked for one, not told that it has no requests', async () => {
  // With two stores and none chosen the page can't know whose requests to show. An empty list
  // would be a wrong answer, so it has to ask first.
  const stores = [6001, 6002].map(id => ({ offlineStoreId: id, offlineStoreName: `${id} 店` }))
  const screen = await openScreen('dayangshenhe', {
    data: { 'offline/switch/offlineStoreList': stores },
  })
  await screen.tap('本店申请')
  expect(screen.text).toContain('请先选择自助店')
  expect(screen.text).not.toContain('没有申请')
})

test('what one’s own store asks is shown, not decided', async () => {
  const screen = await openScreen('dayangshenhe')
  await screen.tap('本店申请')
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  await screen.tap('盘点差两箱，明早补')
  expect(screen.text).toMatch(/申请时完成任务 8\/20.*申请审批/)
  expect(screen.text).not.toContain('通过')
})

test('whoever closes a store from its request reads that this still waits for a decision', async () => {
  const screen = await openScreen('dayangshenhe')
  const days = storeDaysOf(screen.backend)
  // Gives the store's day a start, as closing is tried from the request below.
  days.dayOf(6002).startTime = '2026-12-22 07:30:00'
  await screen.tap('麓谷自助店')
  const waits = '打烊申请仍需点“通过”或“驳回”'
  await screen.tap('打烊')
  expect(screen.text).toContain(waits)
  await screen.tap('取消')
  // The request is decided elsewhere while the page is open. Tapping 驳回 lets the page find out,
  // after which the closing question must no longer mention a pending decision.
  Object.assign(days.approvals[1]!, { approveStat: '审批通过' })
  await screen.tap('驳回')
  await screen.tap('打烊')
  expect(screen.text).toMatch(/是否确定打烊？\s麓谷自助店/)
  expect(screen.text).not.toContain(waits)
})
