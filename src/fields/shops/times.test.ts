/*
 * Visits a page twice with the same cart, the second time with the reply about times held back.
 * The first visit leaves a day behind, and a tap made before the reply must lead to that day once
 * `arrive` lets it through.
 */
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage } from '@/common/navigation'

// The first text of `again` is tapped before the times arrive, the others after. The table's
// second visit picks only new hours, so 明天 must come from the first.
test.each([
  {
    what: 'a table',
    page: '/pages/orderConfirmation/orderConfirmation',
    query: { shid: 2201, hyid: 2 },
    choose: ['用餐时间', '明天(周三)', '17:00-19:00'],
    again: ['用餐时间', '19:00-21:00'],
    shown: '明天(周三) 19:00-21:00',
  },
  {
    what: 'water',
    page: '/pages/dinedianpuIndex/waterPayCart',
    query: { shid: 2203, hyid: 70 },
    choose: [],
    again: ['预约送货时间', '确定'],
    shown: '预约送货时间 2026-12-22',
  },
])(
  '$what: whoever taps before the times are here finds the same day chosen as later',
  async ({ page, query, choose, again: [row, ...rest], shown }) => {
    const screen = await openScreen('/pages/my/my', { as: 'member' })
    const { shop } = screen.backend
    const { memberId } = screen.backend.member('member')
    const [spec] = shop.goods.find(({ shid }) => shid === query.shid)!.specs
    const line = { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 2 }
    shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
    openPage(page, query)
    await screen.settle()
    for (const text of choose) await screen.tap(text)
    await goBack()
    await screen.settle()

    // Set before the page opens, or its request would already be answered.
    const arrive = holdBack('eating/expectTimeList')
    openPage(page, query)
    await screen.settle()
    await screen.tap(row!)
    arrive()
    await screen.settle()
    for (const text of rest) await screen.tap(text)
    expect(screen.text).toContain(shown)
  },
)
