/*
 * Drives whole screens of the app: answers are canned under `data`, texts are tapped as a user
 * would, and then either the requests that went out or the labels on the simulated printer are
 * compared. Both the device and the print queue belong to their modules, so they outlive a single
 * case; the device is reset before each. Labels arrive there as time passes, hence the waits
 * before they are read.
 */
import { openScreen } from '@tests/screen'
import { beforeEach, expect, test } from 'vitest'
import { printer } from '@/common/labels/printer'
import { REPEATED } from '@/common/requests'
import { device } from '@/platform/simulatedPrinter'

const stored = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }
// Labels of an earlier case would otherwise be counted in the next, and a connection or fault set
// there would linger.
beforeEach(() => {
  Object.assign(device, { connected: false, labels: [], dropping: 0, gone: false, twice: false })
})

// The first tab adds up the totals, 7 + 7 = 14, the second what has been printed, 2 + 4 = 6. The
// package text of 王记 is its total with the count of the tab: 7/3, then 7/4.
test.each([
  ['未打印', '共14个包裹', '7/3', '打印', 1],
  ['已打印', '共6个包裹', '7/4', '补打', 2],
])('%s: %s, of which the second merchant has %s', async (tab, sum, packages, button, sfBd) => {
  const merchant = { 商户: '青禾', 总数: 7, 未打印: 5, 已打印: 2, 线路编码: 21 }
  const other = { ...merchant, 商户: '王记', 未打印: 3, 已打印: 4, 线路编码: 22 }
  const line = { 箱号: 'A1', 车号: '12-18', 重量: 5, 规格: '斤' }
  const screen = await openScreen('gongchangdabiaoqian', {
    as: 'warehouse',
    stored,
    data: {
      'FactoryLabeling/SelectShLabeLing': [merchant, other],
      'FactoryLabeling/SelectLabeLingBySh': [51, 52].map(排单明细id => ({ ...line, 排单明细id })),
    },
  })
  await screen.tap(tab)
  expect(screen.text).toContain(`合计商户2,${sum}`)
  await screen.tap(packages)
  // The lines of a merchant are asked for by 101 while they are unprinted and by 100 afterwards;
  // the order to print says 1 or 2 for the same difference.
  const zt = sfBd === 1 ? 101 : 100
  expect(screen.sentTo('FactoryLabeling/SelectLabeLingBySh')).toEqual([
    { rq: '2026-12-22', zt, shId: 22 },
  ])
  // Ticks the second of two lines, so that 52 alone may be sent; 51 in the request would mean that
  // ticks are ignored.
  await screen.tap(screen.root.querySelectorAll('.van-checkbox.card')[1]!)
  await screen.tap(button)
  await screen.tap('确定')
  expect(screen.sentTo('FactoryLabeling/Labeling')).toEqual([{ pdMxid: 52, sfBd }])
})

test('labels for enterprises, stores and families are counted, listed and printed apart', async () => {
  const row = { cphtid: 1, sl: 2, ggsl: 5, mcid: 100010, mflx: 3, cpname: '菜心' }
  const second = { ...row, cphtid: 8, sl: 3, ggsl: 10, mflx: 4, cpname: '菠菜' }
  const screen = await openScreen('dabiaoqian3', {
    as: 'supplier',
    stored,
    data: { 'labelprint/total': { qysl: 5, tydzl: 0, jiatingzl: 12, list: [row, second] } },
  })
  for (const tab of ['自助店(0)', '家庭(12)', '企业(5)', '自助店(0)']) await screen.tap(tab)
  // Four taps make five requests, because the screen asks for enterprises (1909) when it opens.
  // Stores are 1911 and families 1910.
  const types = screen.sentTo('labelprint/total').map(({ type }) => type)
  expect(types).toEqual(['1909', '1911', '1910', '1909', '1911'])
  await screen.tap('菠菜')
  await screen.tap('价签')
  expect(screen.text).toContain('商品标签请到那里打印')
  await screen.tap('取消')
  await screen.tap('打印')
  await screen.tap('确定')
  // The name is taken out of what is expected, and `toMatchObject` lets the request carry more
  // than is listed here.
  const { cpname: _, ...asked } = second
  expect(screen.sentTo('labelprint/doprint')).toMatchObject([
    { ...asked, type: '1911', state: 101 },
  ])
})

test('goods codes: weighed goods have those of the scales, and are printed if they can be sold', async () => {
  const goods = { cpName2: '菜心', pinji: '精选', price: 3.5, feiHuiyuanjia: 4, smdw: '斤' }
  const codes = { smguige: '1斤', shouyinCode: '2201', plucode: '017', productCode: 'CP9' }
  const on = { ...goods, ...codes, id: 1, shangjiaState: '已上架', dianKucunNew: 6 }
  // Three goods that differ in what decides about printing: the first is on sale with 6 in stock,
  // the second has none left, the third was taken off sale. Of the codes 017, 018 and 019 only the
  // first may come out.
  const rows = [
    on,
    { ...on, id: 2, dianKucunNew: 0, plucode: '018' },
    { ...on, id: 3, shangjiaState: '已下架', plucode: '019' },
  ]
  const screen = await openScreen('shangpingchaxun', {
    as: 'store',
    stored,
    data: { 'offline/label/goodsCode/list': rows },
  })
  expect(screen.text).toContain(
    '1. 精选 菜心 会员价: ￥3.50 /斤 已上架 原 价:￥4.00/斤 店库存:6 规格:1斤 收银编码:2201 PLU编码:017',
  )
  await screen.tap('打印编码')
  await screen.tap('取消')
  // It has only just told them.
  screen.reply('offline/label/goodsCode/list', { code: 500, msg: REPEATED[0] })
  await screen.tap('打印编码')
  await screen.wait(1000)
  await screen.tap('确定')
  // Gives the printer time to finish; the list must then hold exactly one label, in spite of the
  // refused repeat.
  await screen.wait(20_000)
  expect(device.labels.map(({ marks }) => marks.map(({ text }) => text))).toEqual([
    expect.arrayContaining(['(精选)菜心', '017']),
  ])
  // The tab carries a count, so its full text is read from the screen before it is tapped.
  await screen.tap(/不称重产品\d*/.exec(screen.text)![0])
  expect(screen.text).toContain('1. 菜心')
  expect(screen.text).toContain('商品编码:CP9')
  expect(screen.text).not.toContain('打印编码')
})

test('the labels of one store are printed, and some of them again', async () => {
  const label = { ggname: '5斤', riqi: '2026-12-22', mcname: '菜心', mcCode: 318, chehao: '12-18' }
  const labels = [1, 2, 3, 4].map(xuhao => ({ ...label, xuhao, zizhudian: '', bgxuhao: '' }))
  const screen = await openScreen('/pages/gongchangdabiaoqian/gongchangdabiaoqian', {
    as: 'warehouse',
    stored,
    data: {
      'labeling/list': [61, 62].map(n000067 => ({ n000067, name: `${n000067}号店`, sl: 4 })),
      'labeling/doPrintLabelList': labels,
    },
  })
  await screen.tap('全部')
  await screen.tap('订单')
  await screen.tap('标品')
  await screen.tap('称重')
  expect(screen.text).not.toContain('补打')
  await screen.tap('已打印')
  await screen.tap('补打', 1)
  const asked = { dbtype: '2', riqi: '2026-12-22', state: '100', type: '1', n000067: '62' }
  expect(screen.sentTo('labeling/doPrintLabelList')).toEqual([asked])
  // Both ends belong to the range: with 4 as the last number, 2 to 3 ends at min(3, 4) = 3 and
  // keeps two rows.
  await screen.type('开始序号', '2')
  await screen.type('结束序号', '3')
  await screen.tap('勾选')
  await screen.tap('打印')
  await screen.tap('确定')
  await screen.wait(20_000)
  expect(device.labels.map(({ marks }) => marks[2]!.text)).toEqual(['2', '3'])
})

test('a store takes one of the goods that it wants to order from its list, or all', async () => {
  const lines = [31, 32, 33].map(id => ({
    zkdUnSubmitId: id,
    fullPositionCode: `A1-${id}`,
    tydProductName: '盛湘丝苗米',
    replenishmentQuantity: 2,
    dw: '件',
  }))
  const screen = await openScreen('/pages/dayintiaojiashangpin/dayintiaojiashangpin', {
    as: 'store',
    data: { 'experienceshopreplenishment/unSubmitSelect': lines },
  })
  await screen.tap('补货清单')
  await screen.tap('删除', 1)
  expect(screen.text).toContain('是否确认删除\nA1-32.盛湘丝苗米')
  await screen.tap('确定')
  await screen.tap('清空')
  await screen.tap('确定')
  // The canned list still holds all three lines after the first deletion, so clearing it names 32
  // again.
  expect(screen.sentTo('experienceshopreplenishment/deleteUnSubmit')).toEqual([
    { zkdUnSubmitIds: '32' },
    { zkdUnSubmitIds: '31,32,33' },
  ])
})

test('the labels of the next goods follow those that are still being printed, and come out once', async () => {
  const row = { cphtid: 1, sl: 3, ggsl: 5, mcid: 100010, mflx: 3, cpname: '菜心' }
  const rows = [row, { ...row, cphtid: 8, mcid: 100011, cpname: '菠菜' }]
  const screen = await openScreen('dabiaoqian3', {
    as: 'supplier',
    stored,
    data: { 'labelprint/total': { qysl: 6, tydzl: 0, jiatingzl: 0, list: rows } },
    answer(response, path) {
      // Other paths must leave before `screen` is read: the calls made while the screen opens come
      // before that constant has its value, and reading it then would throw.
      if (path !== '/labelprint/doprint') return response
      const { cphtid } = screen.sentTo('labelprint/doprint').at(-1)!
      const { cpname } = rows.find(one => one.cphtid === cphtid)!
      const label = { cpname, guige: '5斤', riqi: '2026-12-23', total: 3 }
      return Response.json({
        code: 200,
        data: [1, 2, 3].map(danxuhao => ({ ...label, danxuhao })),
      })
    },
  })
  for (const name of ['菠菜', '菜心']) {
    await screen.tap(name)
    await screen.tap('打印')
    await screen.tap('确定')
    // The run has to be still going when the next goods are ordered, or nothing would queue up.
    expect(printer.run).toBeTruthy()
  }
  await screen.wait(600_000)
  const names = device.labels.map(({ marks }) =>
    ['菜心', '菠菜'].find(name => marks.some(({ text }) => text.includes(name))),
  )
  // Three labels of each in the order of the taps: neither mixed nor doubled.
  expect(names).toEqual(['菠菜', '菠菜', '菠菜', '菜心', '菜心', '菜心'])
  expect(printer.left).toBe(0)

  // What follows a run that was stopped would be counted as printed, and left with its rest.
  for (const tap of ['菠菜', '打印', '确定']) await screen.tap(tap)
  await screen.tap(screen.root.querySelector('button.printer')!)
  for (const tap of ['停止打印', '菜心', '打印']) await screen.tap(tap)
  expect(screen.text).toContain('上一批标签还在打印')
  // Two orders above and the one that was stopped make three; the refused one must not reach the
  // service.
  expect(screen.sentTo('labelprint/doprint')).toHaveLength(3)
})
