/*
 * Follows the page of one shared goods and the income page of one sharer through their tabs,
 * sorting, filters and dialogs. Several tests take a backend from sharedSpec and hand the same one
 * to openScreen, so the records that they read or change are those from which the screen is
 * answered. Sorting and scope are codes sent to the service, so these are checked by the requests
 * in their order, and the rest by the text on the screen.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { newOrder } from '../../../backend/records/orders'
import { promotionOf } from '../../../backend/records/promotion'

const DETAIL = '/pages/goodscount/detail'

/** A spec that several people have bought who came by a share. */
function sharedSpec() {
  const backend = createBackend()
  // The id comes from the first share on record, so there has to be at least one share whose
  // purchase has a line.
  const [share] = promotionOf(backend).shares()
  return { backend, id: share!.purchase.lines[0]!.cphtid }
}

// View 1 is about everybody and sends isZiJi 101; view 2 is about the user's own shares and sends
// 100. Just the first offers the analysis and lets a buyer be given to somebody else.
test.each([
  [1, 'GetBindingPeople', 101, true],
  [2, 'GetUserBindingQuery', 100, false],
])('what sharing a goods has brought, as view %d: %s', async (type, path, isZiJi, everybody) => {
  const { backend, id } = sharedSpec()
  const screen = await openScreen(DETAIL, { as: 'sales', backend, query: { id, type } })
  expect(screen.sentTo('promotion/NewNewGetShareRecords')).toMatchObject([
    { isZiJi, cphtid: String(id) },
  ])
  expect(screen.text.includes('统计分析')).toBe(everybody)
  expect(screen.text.startsWith('我分享的')).toBe(!everybody)
  await screen.tap('绑定人员')
  // Checked before the tap as well, as otherwise finding the same text after it would prove
  // nothing.
  expect(screen.text).not.toContain('团队)')
  await screen.tap('团队')
  expect(screen.sentTo(`promotion/${path}`).map(one => one.type)).toEqual([100, 101])
  expect(screen.text).toContain('团队)')
  await screen.tap('买家归属')
  expect(/更换归属|添加归属/.test(screen.text)).toBe(everybody)
  expect(screen.text).toContain('分享时间:2026-')
  expect(screen.text).not.toContain('分享时间:无分享人')
})

test('columns are sorted by the service: one at a time, down, up and not at all', async () => {
  const { backend, id } = sharedSpec()
  const screen = await openScreen(DETAIL, { backend, query: { id, type: 1 } })
  await screen.tap('统计分析')
  // Name and amount of the first entry in the analysis; the list must show the same person with
  // the same amount in its first row.
  const [, person, amount] = /1\.(\S+) ¥([\d.]+)/.exec(screen.text)!
  await screen.tap('列表')
  expect(screen.text).toMatch(new RegExp(` 1 ${person} .*${amount}`))
  // 下单人 three times, then 收益 while it sorts.
  for (const [arrow, nth] of [
    ['↕', 1],
    ['↓', 0],
    ['↑', 0],
    ['↕', 3],
    ['↕', 0],
  ] as const)
    await screen.tap(arrow, nth)
  // The analysis asks with type 101 and the list with 102. Three taps on one column give 105, 106
  // and none. The next column gives 107, and a tap on another one while 107 sorts goes back to
  // none instead of starting with a code of its own.
  const asked = screen.sentTo('promotion/GetUserPromoteCountAnalysis')
  expect(asked.map(({ type, paixu }) => `${type} ${paixu}`)).toEqual([
    '101 ',
    '102 ',
    '102 105',
    '102 106',
    '102 ',
    '102 107',
    '102 ',
  ])
})

test('a sharer’s team has figures and an order of its own', async () => {
  const query = { id: 1007 }
  const screen = await openScreen('/pages/goodscount/incomecount', { as: 'sales', query })
  await screen.tap('↕', 2)
  await screen.tap('团队统计')
  await screen.tap('按商户')
  const family = 'ProfitAnalysis/GetAnalysisCount'
  const sent = (path: string) => screen.sentTo(`${family}${path}`)
  expect(sent('GeRenFx').map(({ type, paixu }) => [type, paixu])).toEqual([
    [105, ''],
    [105, 104],
  ])
  // The order 104 chosen for the person does not pass to the team, which starts without one. The
  // change to merchants asks for the team as 107 and leaves the person's figures unread, as the
  // two requests above show.
  expect(sent('TeamFx').map(({ type, paixu }) => [type, paixu])).toEqual([
    [105, ''],
    [107, ''],
  ])
  expect(sent('Type').map(({ type }) => type)).toEqual([100, 101])
})

// Each case gives the tabs to tap first, the label that the filter bears until then, the option to
// choose, and a pattern that each row left must match.
test.each([
  [[], '全部', '已下单', /下单：\d+次/],
  [[], '全部', '未下单', /未下单/],
  [['绑定人员', '买家归属'], '全部分享', '有分享人', /更换归属/],
  [['绑定人员', '买家归属'], '全部订单', '待核销', /待核销$/],
])('of what sharing has brought %j shows %s narrowed to %s', async (way, filter, option, row) => {
  const { backend, id } = sharedSpec()
  const screen = await openScreen(DETAIL, { backend, query: { id, type: 1 } })
  for (const tab of way) await screen.tap(tab)
  await screen.tap(filter)
  await screen.tap(option)
  const rows = [...screen.root.querySelectorAll('article')].map(one => one.textContent)
  // Without this an empty list would pass the comparison below, which then has nothing to match.
  expect(rows.length).toBeGreaterThan(0)
  expect(rows).toEqual(rows.map(() => expect.stringMatching(row)))
})

test('a buyer whom a colleague has given to somebody is told, though the search finds them no more', async () => {
  const { backend, id } = sharedSpec()
  const screen = await openScreen(DETAIL, { backend, query: { id, type: 1 } })
  await screen.tap('绑定人员')
  await screen.tap('买家归属')
  // A name such as "1.甲分享给乙" loses all up to its last dot and is split into the sharer 甲 and the
  // buyer 乙.
  const [sharer, buyer] = screen.root
    .querySelector('article .name')!
    .textContent!.replace(/^.*\./, '')
    .split('分享给') as [string, string]
  await screen.type('搜索姓名', sharer)
  await screen.tap('搜索')
  await screen.tap('更换归属')
  const promotion = promotionOf(backend)
  // Two people who are neither sharer nor buyer: the first gets the buyer from a colleague, the
  // second is the one tapped on the screen.
  const [taken, other] = promotion.people.filter(({ name }) => ![sharer, buyer].includes(name))
  const { id: bought } = promotion.people.find(({ name }) => name === buyer)!
  // Changes the records while the dialog is open, so the screen still knows the former sharer and
  // has to learn of the new one before it saves.
  promotion.attribute(id, bought, taken!)
  expect(screen.text).toContain(`${other!.name} 编号 ${other!.id}`)
  await screen.tap(other!.name)
  expect(screen.text).toContain(`${buyer}的订单刚被改为 ${taken!.name}，仍改为 ${other!.name} 吗？`)
})

test('what somebody orders who came by a shared link stands among what its sharer has shared', async () => {
  const { backend } = await openScreen('/pages/index/index', { as: 'member' })
  const { mcid, specs } = backend.shop.goods.find(({ name }) => name === '菜心')!
  const { cphtid } = specs[0]!
  // Puts the order straight into the records, in front of the others. It is called twice with the
  // same content, so just the moment tells the two orders apart.
  const order = () => {
    const line = {
      gwcid: 1,
      memberId: 1002,
      cphtid,
      shuliang: 2,
      sfgx: 100,
      day: 'tomorrow',
    } as const
    const more = { state: 'underWay' } as const
    backend.shop.orders.unshift(newOrder(backend.shop, 1002, [line], 20, more))
  }
  // This order precedes the visit by the link and must not count: the sharer's page below shows
  // one order, not two.
  order()
  const query = { mcid, cphtid, hyid: 1, ccno: 'VM100001', vipId: 5001 }
  await openScreen('/pages/index/shangpinxiangqing', { as: 'member', backend, query })
  order()
  const sharer = await openScreen(DETAIL, {
    as: 'restaurant',
    backend,
    query: { id: cphtid, type: 2 },
  })
  expect(sharer.text).toMatch(/^我分享的菜心 .*湘味小馆 刘姐 下单：1次10斤 .* 分享给陈静/)
})

test('a report that was only just closed opens again at the tap', async () => {
  const query = { id: 1007 }
  const screen = await openScreen('/pages/goodscount/incomecount', { as: 'sales', query })
  // The service refuses the request as a repeated one. A single tap and a second of waiting must
  // still end in the report, with the refusal shown nowhere.
  screen.reply('ProfitAnalysis/GetAnalysisReport', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('报告')
  await screen.wait(1000)
  expect(screen.text).toContain('收益报告 全部时间')
  expect(screen.text).not.toContain('重复操作')
})
