/*
 * Follows a buyer through the cart of packages, from what is counted and ticked to the order and
 * to ordering the same again. The tests change the simulated records through
 * `screen.backend.keep(packages)`, where 5501 is the package on offer, and then relaunch the page
 * or leave it and come back, since an open page does not see such a change by itself.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { packages } from '../../../../backend/records/packages'

test('what is over is neither counted nor ordered; more than one may have becomes one', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  expect(screen.text).toContain('活动已结束')
  expect(screen.text).toContain('积分抵扣 −￥49.32')
  expect(screen.sentTo('web/huizongjine').at(-1)).toMatchObject({ activityId: '5501' })

  const field = screen.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
  // The input event hands over the typed 99 and the blur ends the typing. Two requests follow: 99,
  // then 1, which is what the buyer is left with.
  field.value = '99'
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await screen.settle()
  const sent = screen.sentTo('activity/packageSection/addCart')
  expect(sent.map(({ num }) => num)).toEqual([99, 1])

  // The 1 picks the 删除 of the package that is over: its note is gone afterwards, while 家常小炒套餐
  // stays.
  await screen.tap('删除', 1)
  expect(screen.text).not.toContain('活动已结束')
  expect(screen.text).toContain('家常小炒套餐')

  await screen.tap('去支付')
  await screen.tap('确认支付')
  const [{ ids }] = screen.sentTo('web/doorder_taocan')
  // The ids ordered all begin with 5501, so nothing of another package is among them.
  expect(ids).toMatch(/^5501\d+(,5501\d+)*$/)
})

test('a package for which the service names no end is not over', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  screen.backend.keep(packages).find(5501).endTime = ''
  await relaunch('/pages/jinhuodan/packageBuyCar')
  await screen.settle()
  await screen.tap('去支付')
  expect(screen.text).toContain('确认支付')
})

test('a package that is ordered again is a package again, as long as it is offered', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  // Enough to pay with, as ordering again needs an order that went through.
  screen.backend.shop.buyers.find(({ memberId }) => memberId === 1002)!.balance = 500
  await screen.tap('去支付')
  await screen.tap('确认支付')
  openPage('/pages/myOrders/myOrders', { index: 2 })
  await screen.settle()
  await screen.tap('再来一单')
  expect(topPage.value!.address).toBe('/pages/jinhuodan/packageBuyCar')
  expect(screen.text).toContain('家常小炒套餐')

  // The end is moved into the past after the order, so the same button now has to answer that the
  // offer is over.
  screen.backend.keep(packages).find(5501).endTime = '2026-12-22 09:00:00'
  await goBack()
  await screen.settle()
  await screen.tap('再来一单')
  expect(screen.text).toContain('家常小炒套餐活动已结束')
})

test('an empty cart says so while it is read again', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'driver' })
  const EMPTY = '还没有选套餐'
  expect(screen.text).toContain(EMPTY)
  openPage('/pages/myOrders/myOrders')
  await screen.settle()
  // Set before going back, so that it meets the second reading of the cart. Until an answer comes,
  // the page has to keep what it knew from the first.
  screen.network.silent = true
  await goBack()
  await screen.settle()
  expect(screen.text).toContain(EMPTY)
})

test('a package that joins others is bought only if the buyer ticks it', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  const held = screen.backend.keep(packages)
  const { parts, startTime } = held.find(5501)
  const sent = {
    name: '清炒套餐',
    merchantId: 2201,
    parts,
    startTime,
    endTime: '2027-12-01 00:00:00',
  }
  // Put into the cart of member 1002 behind the page's back. Leaving for the orders and returning
  // makes the page read it.
  held.put(1002, held.add(sent), 1)
  openPage('/pages/myOrders/myOrders')
  await screen.settle()
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('清炒套餐')
  // The new package is shown, yet the sum is still asked for 5501 alone.
  expect(screen.sentTo('web/huizongjine').at(-1)).toMatchObject({ activityId: '5501' })
})
