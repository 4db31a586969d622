/*
 * Drives the application list on a simulated screen and compares what it shows with what it sends.
 * Where a test takes the merchants from the screen's own backend, they are the live records: it
 * changes one behind the open list, as a colleague would, or looks there for the effect of a tap.
 * Refusals are checked twice where a call could have gone out, by the message and by an empty list
 * of sent calls.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { merchantsOf } from '../../../../backend/records/merchants'

test('confirms ticked applications together', async () => {
  const screen = await openScreen('externalInvestment', { as: 'sales' })
  expect(screen.text).toContain('全部 26')

  await screen.tap('批量')
  await screen.tap('确认')
  expect(screen.text).toContain('请先选择商户')
  expect(screen.sentTo('merchant/ratioConfirm')).toEqual([])

  await screen.tap('全选')
  // Selecting all ticks 10 of the 26 applications counted above, so exactly ten ids have to go
  // out, joined by commas in one string.
  expect(screen.text).toContain('已选 10')
  await screen.tap('确认')
  // Some of them are with the office already.
  expect(screen.text).toContain('不是待确认的申请，也要确认吗')
  await screen.tap('确定')
  // Nothing had been sent before the question was answered, so the first recorded call is the one
  // for these ten.
  const [{ merchantIds }] = screen.sentTo('merchant/ratioConfirm')
  expect(merchantIds.split(',')).toHaveLength(10)
  expect(screen.text).toContain('操作成功')
  expect(screen.text).not.toContain('全选')
})

test('an application is confirmed or removed alone', async () => {
  const screen = await openScreen('externalInvestment', { as: 'sales' })
  const { merchants } = merchantsOf(screen.backend)
  const states = () => new Map(merchants.map(({ merchantId, status }) => [merchantId, status]))
  // The statuses are copied into a map because the records change in place; the later comparison
  // needs the old values.
  const before = states()
  const waiting = [...screen.root.querySelectorAll('article')].filter(row =>
    row.querySelector('.van-button'),
  )
  // Indexes count from 0 here as in the tap below: the second row with a button belongs to the
  // second 确认.
  const named = waiting[1]!.querySelector('.name')!.textContent!
  await screen.tap('确认', 1)
  await screen.tap('确定')
  const changed = merchants.filter(one => one.status !== before.get(one.merchantId))
  expect(changed.map(({ status }) => status)).toEqual(['待处理'])
  expect(named).toContain(changed[0]!.detail.gysjc)

  await screen.tap('批量')
  await screen.tap(`${named} 审核中`)
  // The row was ticked while it read 审核中. The approval makes the first removal stop and the row
  // show 通过, so it has to be ticked again before the question with the count of approved ones
  // appears.
  changed[0]!.status = '通过'
  await screen.tap('移除')
  await screen.tap(`${named} 通过`)
  await screen.tap('移除')
  expect(screen.text).toMatch(
    new RegExp(`共 1 个，其中 1 个已通过，他们的店会一起关闭：\\s${changed[0]!.detail.gysjc}`),
  )
  await screen.tap('确定')
  expect(merchants).toHaveLength(before.size - 1)
  expect(merchants).not.toContain(changed[0])
})

test('an application that a colleague has approved meanwhile is not removed with those that wait', async () => {
  const screen = await openScreen('externalInvestment', { as: 'sales' })
  await screen.tap(screen.root.querySelectorAll('[role=tab]')[1]!)
  await screen.tap('批量')
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  const name = screen.root.querySelectorAll('article .name')[1]!.textContent!
  const { merchants } = merchantsOf(screen.backend)
  merchants.find(({ detail }) => name.endsWith(detail.gysjc))!.status = '通过'
  await screen.tap('移除')
  expect(screen.text).toContain('刚被别人处理')
  expect(screen.sentTo('merchant/deleteReject')).toEqual([])
})

test('a refused application that a colleague has corrected meanwhile is not corrected again', async () => {
  const screen = await openScreen('externalInvestment', { as: 'sales' })
  // The rows are looked up anew on each call, since the first tap may redraw the list.
  const refused = () =>
    [...screen.root.querySelectorAll('article')].filter(row => row.textContent!.includes('拒绝'))
  const name = refused()[1]!.querySelector('.name')!.textContent!
  const { merchants } = merchantsOf(screen.backend)
  merchants.find(({ detail }) => name.endsWith(detail.gysjc))!.status = '通过'
  await screen.tap(refused()[1]!)
  expect(screen.text).toContain('刚被别人处理')
  await screen.tap(refused()[0]!)
  expect(screen.text).toContain('驳回说明')
  expect(screen.text).toContain('下一步')
})

test('of two applications of one name the address tells which is confirmed', async () => {
  // The index becomes the id, so the second address belongs to merchant 1, whose button is tapped.
  const rows = ['书院路 88 号', '湘雅路 5 号'].map((address, merchantId) => ({
    merchantId,
    merchantName: '橘洲水站',
    status: '待确认',
    address,
  }))
  const screen = await openScreen('externalInvestment', { data: { 'merchant/merchantList': rows } })
  await screen.tap('确认', 1)
  expect(screen.text).toContain('是否确认?\n橘洲水站 湘雅路 5 号')
})
