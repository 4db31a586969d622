/*
 * Covers the figures and texts that staff read about customers, partly by calling the functions
 * directly and partly through screens with prepared answers. The first tests deal with the wording
 * of contacts and with choosing filters. Those that follow check totals, paging and the conditions
 * under which a package is handed out. The last ones concern the daily limit, where a value that
 * failed to load, is empty, was changed elsewhere or comes late must each be treated differently.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { narrowedTo, toggled } from './pool'
import { contactText } from './profile'
import { BY_ORDERS, COMBINED, handPackage, newCondition, ofKind, withPeriod } from './targets'

const profile = '/pages/dianpuziliao/dianpuziliao'

// The content takes a different place for each kind: inside the sentence for 抢 and 丢, as the mark
// for 发券, and nowhere for 回收, which leaves both parts empty.
test.each([
  ['抢', '彭宇【从客户池】徐记小炒【到我的客户】', ''],
  ['丢', '彭宇【从我的客户】徐记小炒【回客户池】', ''],
  ['发券', '彭宇 联系发券 标记对方为', '徐记小炒'],
  ['回收', '', ''],
])('a contact of the kind %s', (type, text, mark) => {
  const record = { time: '', type, name: '彭宇', content: '徐记小炒' }
  expect(contactText(record)).toEqual({ text, mark })
})

// A null must leave a gap in the sentence and not appear as a word.
test('a contact leaves blank whom its record lacks', () => {
  const record = { time: '', type: '抢', name: null, content: null }
  expect(contactText(record).text).toBe('【从客户池】【到我的客户】')
})

// The empty id stands for 全部 and never remains beside another choice. New choices are appended, so
// 2 and then 1 gives [2, 1], but the names are listed in the order of the options.
test('全部 gives way to the first choice and comes back after the last one', () => {
  const options = [
    { id: '', text: '全部' },
    { id: 1, text: '岳麓区' },
    { id: 2, text: '芙蓉区' },
  ]
  const group = { key: 'region', title: '区域', options }
  const after = (chosen: (string | number)[], id: string | number, one = false) =>
    toggled({ ...group, chosen, one }, id)
  expect(after([''], 2)).toEqual([2])
  expect(after([2], 1)).toEqual([2, 1])
  expect(after([2, 1], 2)).toEqual([1])
  expect(after([1], 1)).toEqual([''])
  expect(after([2, 1], '')).toEqual([''])
  expect(after([2], 1, true)).toEqual([1])
  expect(narrowedTo({ ...group, chosen: [2, 1] })).toBe('岳麓区、芙蓉区')
  expect(narrowedTo({ ...group, chosen: [''] })).toBe('')
})

test('a customer of the pool ordered today or not; the packages tell how many nobody has taken', async () => {
  // The ids are offset by 4000 and given as strings. The second row has no count of days, which
  // must read as 0, and its '0' for today is a text that must not pass for an order.
  const row = (id: number, more: object) => ({ id, htid: `${4000 + id}`, dpmc: `店${id}`, ...more })
  const screen = await openScreen('qiangquansongquan', {
    as: 'sales',
    data: {
      'drainage/kehuchi': {
        keHuMessageVoList: [row(1, { yzlxds: 5, jrwxd: 3 }), row(2, { jrwxd: '0' })],
      },
      'drainage/GetKhTClist': [
        { tcid: 1, tchzid: 11, 套餐名称: '新客券', 人数: 9, 未抢: '3' },
        { tcid: 2, tchzid: 12, 套餐名称: '老客券', 人数: 6, 未抢: 4 },
      ],
    },
  })
  expect(screen.text).toMatch(/店1 7天内下单5天 · 今日已下单.*店2 7天内下单0天 · 今日未下单/)
  await screen.tap('券套餐')
  // One count comes as the text '3' and the other as the number 4: they have to be added to 7, not
  // joined to 34.
  expect(screen.text).toContain('共 7 家客户未抢')
  expect(screen.text).toContain('6家客户，4家未抢')
  await screen.tap('只看这些', 1)
  await screen.tap('今日下单')
  await screen.tap('今天已下单')
  expect(screen.sentTo('drainage/kehuchi').at(-1)).toMatchObject({ taocanid: 2, xdzt: '1' })
})

test('the profile of a shop: orders ever and of late, and the share of each class', async () => {
  // Each order has three goods of which the folded view leaves out the last, so 香菜 tells whether
  // an order is unfolded.
  const order = (day: number) => ({
    ...{ xdsj: `2026-12-${day}`, je: day },
    spmx: ['菜心', '莲藕', '香菜'].map(mc => ({ mc, sl: 2 })),
  })
  const screen = await openScreen(profile, {
    as: 'sales',
    query: { htid: 4023 },
    data: {
      'store/orderingSituation': {
        ...{ dpmc: '徐记小炒', yxdcs: 6, yje: 61.5, zxdcs: 80, zje: 900, wxdts: 4 },
        zjxdsj: '2026-12-18',
      },
      'store/recordOfLast7Orders': [10, 11, 12, 13, 14, 15, 16].map(order),
      'store/purchaseCategory': [{ mc: '叶菜类', je: 12, zb: 0.256 }],
    },
  })
  expect(screen.text).toMatch(/近30天下单 6次 近30天金额 ￥61.50 累计下单 80次 累计金额 ￥900.00/)
  expect(screen.text).toMatch(/最近下单 2026-12-18 未下单 4天/)

  await screen.tap('下单明细')
  await screen.tap('上一页')
  expect(screen.text).toContain('已经是第一页了')
  expect(screen.text).not.toContain('香菜')
  await screen.tap('展开', 1)
  // Splitting into two parts means that the word occurs once: one order is open and the others
  // stay folded.
  expect(screen.text.split('香菜')).toHaveLength(2)
  // The next page brings a single order, fewer than the seven asked for, which marks it as the
  // last. The second tap on 下一页 therefore sends no request, and the list of requests below has
  // just two entries.
  screen.reply('store/recordOfLast7Orders', { code: 200, data: [order(9)] })
  await screen.tap('下一页')
  await screen.tap('下一页')
  expect(screen.text).toMatch(/第 2 页.*已经是最后一页/)
  expect(screen.sentTo('store/recordOfLast7Orders')).toMatchObject([
    { htid: '4023', pageNum: 1, pageSize: 7 },
    { pageNum: 2 },
  ])

  await screen.tap('购买品类')
  expect(screen.text).toContain('25.60%')
})

test('a package goes with what its customers have in common, and to all of them', async () => {
  const screen = await openScreen('/pages/kehuchixuanzekehu/kehuchixuanzekehu', {
    as: 'sales',
    data: { 'khtc/AddkhquanData': null },
  })
  // Hands the package to the given number of made-up customers and returns the period and the text
  // of the last request sent.
  const hand = async (condition = newCondition(), count = 1) => {
    const customers = Array.from({ length: count }, (_, htid) => ({ htid, 店铺: '徐记小炒' }))
    await handPackage({ tcid: 9501 }, customers, { condition }, () => {})
    const { kssj, jssj, timexd } = screen.sentTo('khtc/AddkhquanData').at(-1)!
    return [kssj, jssj, timexd]
  }
  const orders = { ...ofKind(newCondition(), BY_ORDERS), xdcs: 3, wxdtstype: 102, wxdts: 7 }
  const last = withPeriod(orders, '最后下单时间', ['2026-12-05', '2026-12-06'])
  const text = '下单次数大于3，未下单天数小于7'
  const lastText = '最后下单时间2026-12-05至2026-12-06'
  expect(await hand()).toEqual(['', '', ''])
  // With no other period set, the one of the last order fills both date fields. Once an order
  // period is added, that one takes the fields and the last order remains only in the text.
  expect(await hand(last)).toEqual(['2026-12-05', '2026-12-06', `${text}，${lastText}`])
  expect(await hand(withPeriod(last, '下单时间', ['2026-12-01', '2026-12-02']))).toEqual([
    ...['2026-12-01', '2026-12-02'],
    `${text}，下单时间2026-12-01至2026-12-02，${lastText}`,
  ])
  // Customers go out in lots of at most 400, so 401 make two requests. One customer more than a
  // lot is the smallest number that shows the split.
  await hand(last, 401)
  const lots = screen.sentTo('khtc/AddkhquanData').slice(-2)
  expect(lots.map(({ htids }) => htids.split(',').length)).toEqual([400, 1])
  // What is no longer seen no longer counts.
  expect(ofKind(last, COMBINED)).toEqual({ ...newCondition(), zuhetjtype: COMBINED })
})

test('a limit that never came is not saved as none', async () => {
  const screen = await openScreen('/pages/faquanshezhi/faquanshezhi', {
    as: 'sales',
    // Only the request for the limit fails, so the page opens but has no stored value to show.
    // Saving must then ask for a number instead of sending an empty one.
    answer: (response, path) =>
      path === '/drainage/getWokhMaxNum' ? new Response('', { status: 502 }) : response,
  })
  await screen.tap('保存')
  expect(screen.text).toContain('请输入上限数')
  expect(screen.sentTo('drainage/setWokhMaxNum')).toEqual([])
})

test('a daily limit that a colleague has changed is replaced only after a question', async () => {
  const data = { 'drainage/getWokhMaxNum': 30 }
  const screen = await openScreen('/pages/faquanshezhi/faquanshezhi', { as: 'sales', data })
  await screen.type('输入上限数', '50')
  await screen.tap('保存')
  // Changes the answer of the service after the first save. The form believes in 50 and now finds
  // 20, so it has to ask; after 取消 the request with 60 must be missing.
  data['drainage/getWokhMaxNum'] = 20
  await screen.type('输入上限数', '60')
  await screen.tap('保存')
  expect(screen.text).toContain('今日未打上限刚被改为 20，仍改为 60 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('drainage/setWokhMaxNum')).toEqual([{ num: '50' }])
})

test('the first limit replaces nobody’s', async () => {
  // Here the service does answer, and says that no limit is set. There is nothing to replace, so
  // the save goes through without a question.
  const data = { 'drainage/getWokhMaxNum': null }
  const screen = await openScreen('/pages/faquanshezhi/faquanshezhi', { as: 'sales', data })
  await screen.type('输入上限数', '50')
  await screen.tap('保存')
  expect(screen.sentTo('drainage/setWokhMaxNum')).toEqual([{ num: '50' }])
})

test('a limit that is typed before the stored one comes stays', async () => {
  const screen = await openScreen('/pages/index/kehudiaoyan', { as: 'sales' })
  // Taken after the screen is open, so this is the fetch that the screen works with. The limit
  // page is opened only afterwards, which lets the replacement below catch its request.
  const { fetch } = globalThis
  let come = () => {}
  globalThis.fetch = async (...given) => {
    // Holds back the answer for the limit alone, until come is called; other requests pass at
    // once.
    if (String(given[0]).includes('getWokhMaxNum')) await new Promise<void>(done => (come = done))
    return fetch(...given)
  }
  await openPage('/pages/faquanshezhi/faquanshezhi')
  await screen.settle()
  await screen.type('输入上限数', '50')
  globalThis.fetch = fetch
  // The stored limit arrives after the typing and must not overwrite the 50 in the field.
  come()
  await screen.settle()
  await screen.tap('保存')
  expect(screen.sentTo('drainage/setWokhMaxNum')).toEqual([{ num: '50' }])
})
