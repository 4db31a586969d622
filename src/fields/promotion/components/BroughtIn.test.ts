/*
 * Checks what the promoter's screens send to the service when lists are sorted, limited to days or
 * opened for one member.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

const page = (name: string) => `/pages/xuanchuantuiguangyuangongduan/${name}`

test('the service sorts: up, down, and as it likes', async () => {
  const screen = await openScreen(page('index'), { as: 'sales' })
  for (const arrow of ['↕', '↑', '↓']) await screen.tap(arrow)
  const sent = screen.sentTo('promotion/GetMyMerchant').map(({ type }) => type)
  // The first request comes from opening the screen; the three taps then lead to 1, 2 and back to
  // no order.
  expect(sent).toEqual(['', '1', '2', ''])
})

test('members are asked for by whole days, level and order together', async () => {
  const query = { starttime: '2026-03-01', endtime: '2026-03-31' }
  const screen = await openScreen(page('dangrishouyimingxi'), { as: 'sales', query })
  const days = { startTime: '2026-03-01 00:00:00', endTime: '2026-03-31 23:59:59' }
  expect(screen.sentTo('promotion/GetNewNewGetMyVip')).toEqual([{ ...days, vipid: '', type: '1' }])
  expect(screen.text).toContain('03-01 至 03-31')
  await screen.tap('一级')
  await screen.tap('↕', 1)
  // The second ↕ sets only money; the other two orders stay empty, and the days are kept from the
  // query.
  expect(screen.sentTo('promotion/NewNewGetTwoMyVip').at(-1)).toEqual({
    ...days,
    price: '',
    money: '1',
    fishEgg: '',
    types: '1',
    word: '',
    vipid: '',
    type: '1',
    pageNum: '1',
    pageSize: '50',
  })
})

test('a member’s own members are not called those of the user', async () => {
  const screen = await openScreen(page('xinkaikehu'), { as: 'sales' })
  await screen.tap('谭志强')
  expect(screen.text).toMatch(/^谭志强的会员/)
  // The tapped member's id goes along, and the heading bears that member's name.
  expect(screen.sentTo('promotion/NewNewGetTwoMyVip')).toMatchObject([{ vipid: '1101' }])
})
