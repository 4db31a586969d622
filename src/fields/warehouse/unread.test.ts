/*
 * Checks that nothing is overwritten unseen: before saving, a page reads again what stands on the
 * server by now. The table of cases says how to fill each page, which button saves, and which
 * calls read and save. The first test breaks the reading call in several ways and expects a
 * message and no saving. The second lets it answer without data and expects a question first.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { beforeEach, expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { listed, listedNow } from './counted'

// These two values belong to the module and outlive a test, so what one test had listed would
// otherwise still be there in the next.
beforeEach(() => {
  listed.value = undefined
  listedNow.value = undefined
})

/**
 * Functions, because the body of a `Response` can be read only once. The three differ in kind: an
 * answer with the server's own message, a body that isn't JSON, and a stream that never ends.
 */
const faults = {
  refused: () => Response.json({ code: 500, msg: '系统繁忙' }),
  lost: () => new Response('<html>'),
  'never answered': () => new Response(new ReadableStream()),
}
type Fault = keyof typeof faults
/**
 * The order of the keys counts: `unanswered` leaves out the first one, `refused`.
 */
const all = Object.keys(faults) as Fault[]
/** The provincial warehouse refuses to tell the place of goods that it doesn't have. */
const unanswered = all.slice(1)

const checks = 'IncreaseInventory/StockChecks/'
const plans = 'IncreaseInventory/Warehousing/'
const counted = '/pages/pandian/pandianxiangqing'
const goods = {
  cpId: '100010',
  ckId: '6',
  n000069Id: '700010',
  cpName: '上海青',
  jlDw: '斤',
  xh: '箱',
}
/**
 * The list's chosen warehouse, 7, differs from the `ckId` 6 of the goods above.
 */
const inWest = { 'select-item': { ckId: 7, ckName: '河西分仓' } }

/**
 * `fill` does everything up to the last tap and must not save; `tap` is the button that does.
 * `ways` narrows the faults, and without it all of them are tried.
 */
interface Case {
  name: string
  opening?: Parameters<typeof openScreen>[1]
  fill(screen: OpenedScreen): Promise<unknown>
  tap: string
  read: string
  save: string
  ways?: Fault[]
}
const cases: Record<string, Case> = {
  'a received quantity': {
    name: 'factoryReceipt',
    async fill(screen) {
      await screen.tap('填写', 3)
      await screen.type('实际数', '5')
      await screen.wait(11_000)
    },
    tap: '确定',
    read: 'receivegoods/getinitreceivegoodsinfo',
    save: 'receivegoods/singlereceGoodsconfirm',
  },
  'a quantity of a plan': {
    name: 'daibaoguan',
    async fill(screen) {
      await screen.tap('待入库')
      await screen.tap('异常', 1)
      await screen.type('实收数量', '3')
    },
    tap: '确定',
    read: `${plans}FindPlanDetailed`,
    save: `${plans}updateReceiptQuantity`,
  },
  'a place in a plan': {
    name: 'daibaoguan',
    async fill(screen) {
      await screen.tap('待入库')
      await screen.tap(screen.root.querySelectorAll('article .place')[1]!)
      await screen.tap('标品1')
      await screen.tap('305')
    },
    tap: '确定',
    read: `${plans}FindPlanDetailed`,
    save: `${plans}UpdateWzh`,
  },
  'a count from the list': {
    name: 'chanpinliebiao',
    async fill(screen) {
      await screen.tap(screen.root.querySelector('article .count')!)
      // The field is found by whatever label it has, so the unit's name isn't fixed here. A typed
      // 0 is a real count and has to be treated like any other.
      await screen.type(
        screen.root.querySelector('.fields input')!.getAttribute('aria-label')!,
        '0',
      )
    },
    tap: '提交盘点',
    read: `${checks}SelectCommodity`,
    save: `${checks}UpdatePd`,
  },
  'a count after a restart': {
    name: counted,
    opening: { query: { ...goods, jcKcs: 20 } },
    fill: screen => screen.type('数量（箱）', '4'),
    tap: '提交盘点',
    read: `${checks}SelectInventoryRecords`,
    save: `${checks}UpdatePd`,
  },
  'the place of counted goods': {
    name: counted,
    opening: { query: goods },
    async fill(screen) {
      await screen.tap('日期和位置')
      await screen.type('位置号', '12')
    },
    tap: '保存位置',
    read: `${checks}SelectPdMx`,
    save: `${checks}UpdateWz`,
  },
  'the place in another warehouse': {
    name: counted,
    opening: { query: goods, stored: inWest },
    async fill(screen) {
      await screen.tap('位置')
      await screen.type('位置号', '12')
    },
    tap: '保存位置',
    read: `${checks}SelectPdMx`,
    save: `${checks}UpdateWz`,
    ways: unanswered,
  },
  'the place from the list': {
    name: 'chanpinliebiao',
    async fill(screen) {
      await screen.tap('位置', 1)
      await screen.type('请输入位置', 'A7')
    },
    tap: '确定',
    read: `${checks}SelectPdMx`,
    save: `${checks}UpdateWz`,
    ways: unanswered,
  },
}

// One run for each pair of case and fault: six cases with three faults and two with two make 22.
test.each(
  Object.entries(cases).flatMap(([what, one]) =>
    (one.ways ?? all).map(fault => [what, fault, one] as const),
  ),
)(
  '%s waits, and its user reads why, while what stands there by now is %s',
  async (_, fault, one) => {
    // Switched on only after the page is filled; otherwise the page could not load what `fill`
    // needs.
    let fails = false
    const screen = await openScreen(one.name, {
      as: 'warehouse',
      ...one.opening,
      answer: (response, path) => (fails && path === `/${one.read}` ? faults[fault]() : response),
    })
    await one.fill(screen)
    fails = true
    await screen.tap(one.tap)
    // An answer that never comes ends only by the page's own time limit, so the clock has to pass
    // it.
    if (fault === 'never answered') await screen.wait(60_000)
    expect([feedback.toast, screen.sentTo(one.save)]).toEqual([
      fault === 'refused' ? '系统繁忙' : expect.stringContaining('未能连接'),
      [],
    ])
  },
)

test.each(
  ['a received quantity', 'a quantity of a plan', 'the place of counted goods'].map(
    what => [what, cases[what]!] as const,
  ),
)('%s is saved only after a question where an answer comes without it', async (_, one) => {
  // Code 200 with `data: null` is a successful answer that says nothing about the current value,
  // unlike the faults above.
  let isEmpty = false
  const screen = await openScreen(one.name, {
    as: 'warehouse',
    ...one.opening,
    answer: (response, path) =>
      isEmpty && path === `/${one.read}` ? Response.json({ code: 200, data: null }) : response,
  })
  await one.fill(screen)
  isEmpty = true
  await screen.tap(one.tap)
  expect([screen.text, screen.sentTo(one.save)]).toEqual([
    expect.stringMatching(/没有查到.*，仍改为/),
    [],
  ])
  // Where the dialog's own button also reads 确定, the question's button is the second on the
  // screen, place 1; otherwise it is the first.
  await screen.tap('确定', one.tap === '确定' ? 1 : 0)
  expect(screen.sentTo(one.save)).toHaveLength(1)
})
