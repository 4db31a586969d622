/*
 * Opens after-sales and customer-service screens under a given role and checks what they show
 * against what they send. Answers are replaced through `data`, keyed by path, or through an
 * `answer` callback that hands the response back when it has nothing of its own. The tests on
 * applying share `lines` and `orderOf`, so the same four goods show what buyers and staff may do.
 * `screen.reply` sets up a failure after opening, and the test then follows how the screen
 * recovers. Comparisons of `sentTo` take in the whole list of calls, so they also pin how many
 * went out.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

test('the after-sales of converted stores are asked by month and goods, and opened one at a time', async () => {
  const one = { time: '2026-12-20', problem: '腐烂', amount: 3, state: 101, img: 'a.jpg,b.jpg' }
  const cases = [
    { ...one, productName: '莲藕', remark: '两根发黑' },
    { ...one, productName: '菜心', remark: '黄叶', state: 102 },
  ]
  const screen = await openScreen('gaizaodianshouhouchakan', {
    as: 'store',
    data: {
      'offline/afterSales/byMonth': [{ num: 2, money: 6 }],
      'offline/afterSales/byMonthDetail': cases,
    },
  })
  // State 101 reads 处理中 and 102 reads 已驳回. The two cases of 3 agree with the month's 6, which is
  // answered by a call of its own.
  expect(screen.text).toMatch(/全月次数 2次 全月金额 .*6.* 莲藕 处理中 .*菜心 已驳回/)
  await screen.tap('菜心')
  expect(screen.text).toContain('黄叶')
  // With 菜心 open, the remark of 莲藕 must stay hidden. Both cases carry the same two pictures,
  // joined by a comma, so finding exactly two images also shows that one case is open.
  expect(screen.text).not.toContain('两根发黑')
  expect(screen.root.querySelectorAll('[aria-label=图片] img')).toHaveLength(2)
  await screen.type('商品名称', '莲藕')
  await screen.tap('搜索')
  const date = '2026-12'
  // The first call comes from opening and the second from the search. The month goes along both
  // times although nobody has typed it.
  expect(screen.sentTo('offline/afterSales/byMonthDetail')).toEqual([
    { date, keyword: '' },
    { date, keyword: '莲藕' },
  ])
  // A search narrows the goods but not the month's totals, so these are asked for once.
  expect(screen.sentTo('offline/afterSales/byMonth')).toEqual([{ date }])
})

test('every service number can be called', async () => {
  const screen = await openScreen('zixun', {
    as: 'restaurant',
    data: { 'business/customer_service': [{ tel: '4001' }, { tel: '4002' }] },
  })
  expect(screen.text).toContain('服务1：4001 服务2：4002')
})

test('a restaurant is told by what it ordered, complained of and was paid', async () => {
  const data = {
    'kefushouhou/kesufenxikhxx': {
      dpmc: '湘味小馆',
      xiadanzongjine: 8640,
      xiadanzongcishu: 24,
      pingjunje: 360,
      peichangzongjine: 64,
      buquanjine: 20,
      tousuzongcishu: 3,
    },
    'kefushouhou/kesufenxiqtxx': [{ type: '质量问题', neirong: '莲藕发黑' }],
    'kefushouhou/kesumingxi': {
      dict_list: [{ title: '商品', value: 'cpmc' }],
      data_list: [
        { cpmc: '莲藕', peichangzongjine: 0, xiadanzongjine: 30, zhifujine: 30 },
        { cpmc: '菜心', peichangzongjine: 10, xiadanzongjine: 30, zhifujine: 30 },
      ],
    },
  }
  const screen = await openScreen('/pages/kefushouhou1/chakankesu/chakankesu', {
    as: 'service',
    query: { params: { htid: 9 } },
    data,
  })
  expect(screen.text).toContain(
    '客户名称 湘味小馆 下单总金额 8640.00元 下单总次数 24 平均金额 360.00元 赔偿总金额 64.00元 补偿券总金额 20.00元 投诉总数 3',
  )
  // The query names no period, so the screen itself asks for the full month, from the first second
  // to the last.
  expect(screen.sentTo('kefushouhou/kesufenxikhxx')).toEqual([
    { htid: 9, kaishishijian: '2026-12-01 00:00:00', jieshushijian: '2026-12-31 23:59:59' },
  ])
  await screen.tap('查看明细')
  // Shares are parts of what was paid: 30 / 30 gives 1.00 for what was ordered. A compensation of
  // 0 leaves its share blank, which is why the next label follows at once.
  expect(screen.text).toMatch(/商品 莲藕 赔偿金额占比 下单金额占比 1.00/)
  await screen.tap('下一页')
  // 10 / 30 is shown as 0.33, rounded to two decimals.
  expect(screen.text).toMatch(/商品 菜心 赔偿金额占比 0.33/)
})

/** An order of four goods: what has become of each one's case. */
const line = { mfsl: 5, dw: '斤', zhehoujine: 3, danjia: 3.2, fenshu: 2, jine: 6, shName: '青禾' }
/**
 * One line for each situation: 100 has passed, 101 waits, 102 was rejected, and the last has no
 * case. The second also carries the counts for today and this month, 1 and 4.
 */
const lines = [
  { ...line, ddmxid: 1, cpmc: '莲藕', chulizt: 100, zbid: 71 },
  { ...line, ddmxid: 2, cpmc: '菜心', chulizt: 101, zbid: 72, dtcs: 1, bycs: 4 },
  { ...line, ddmxid: 3, cpmc: '菠菜', chulizt: 102, zbid: 73 },
  { ...line, ddmxid: 4, cpmc: '苋菜' },
]
const answers: Record<string, object[]> = {
  shouhoudd: [{ xdsj: '2026-12-21', xdje: 24, spsl: 4, baoyoufei: 0, psr: '罗师傅', psrdh: '1' }],
  shouhouddmx: lines,
}
/**
 * Looks up the last part of the path, so the two order calls are found under whatever prefix a
 * screen uses. Other calls keep the answer they had.
 */
const orderOf = (response: Response, path: string) => {
  const list = answers[path.split('/').at(-1)!]
  return list ? Response.json({ code: 200, list }) : response
}
/**
 * Keeps one list of button texts per row, so a check can tell which line offers what. Buyers' rows
 * are flattened where that doesn't matter.
 */
const buttonsOf = ({ root }: OpenedScreen) =>
  [...root.querySelectorAll('article')].map(row =>
    [...row.querySelectorAll('.van-button')].map(button => button.textContent.trim()),
  )

test('buyers apply for what has no case that waits or has passed', async () => {
  const screen = await openScreen('/pages/index/shenqingshouhou', {
    as: 'restaurant',
    query: { ddid: 5 },
    // The query has no `htid`; the 77 that is sent on below comes from this answer.
    answer: (response, path) =>
      path.endsWith('shouhoumk/shouhoucp')
        ? Response.json({ code: 200, list: [{ htid: 77 }] })
        : orderOf(response, path),
  })
  expect(buttonsOf(screen).flat()).toEqual(['已添加', '已添加', '添加售后', '添加售后'])
  // Which ones are late is a matter of the order's shop, whichever the buyer orders for by now.
  expect(screen.sentTo('shouhoumk/AvailableApplyAftersales')).toEqual([{ htid: 77 }])
})

test.each(['可申请', '处理中'])(
  '%s comes without a word though it was just looked at',
  async tab => {
    const screen = await openScreen('/pages/index/shouhoufuwu', { as: 'restaurant' })
    await screen.tap('指南')
    // Set up after the first load, so it is the repeated look that is turned down. The message
    // must not reach the user, and after a wait the list has to be there all the same.
    for (const path of ['AvailableApplyAftersales', 'ProcessedCustomerSalesInfo'])
      screen.reply(`shouhoumk/${path}`, { code: 500, msg: '操作已生效，请勿重复操作！' })
    await screen.tap(tab)
    expect(screen.text).not.toContain('重复操作')
    await screen.wait(1000)
    expect(screen.text).toMatch(/￥|个/)
  },
)

test('a line of an order takes a case unless one waits or has passed', async () => {
  const screen = await openScreen('/pages/kefushouhou1/shenqingshouhou', {
    as: 'service',
    query: { params: { ddid: 5, yhje: 2, htid: '9' } },
    answer: orderOf,
  })
  // The count and the free delivery, a `baoyoufei` of 0, come from the order, while the coupon's 2
  // is handed over in the query as `yhje`.
  expect(screen.text).toContain('共4种商品 · 包邮 · 优惠券:2')
  expect(screen.text).toContain('今天已发生1次售后，本月累计已发生4次售后')
  // Staff get 去处理 beside the waiting line. A rejected case leaves the line as open to a new
  // application as one without a case.
  expect(buttonsOf(screen)).toEqual([['已添加'], ['去处理', '已添加'], ['添加售后'], ['添加售后']])
  // Two lines offer 添加售后; the search leaves 苋菜 alone, so the tap can't hit 菠菜.
  await screen.type('输入商品名称搜索', '苋')
  await screen.tap('搜索')
  await screen.tap('添加售后')
  expect(topPage.value!.query).toMatchObject({ open_type: 'add' })
  // The chosen line travels through storage, while the query just says that a case is added.
  expect(getStored('shouhoushuju')).toMatchObject({ ddmxid: 4 })
})

test.each([
  [100, '已通过'],
  [102, '已驳回'],
  [101, ''],
])('a case in state %d reads %s and what the order came to', async (chulistate, state) => {
  const found = { chulistate, jine: 20, yhqje: 2.5, shuliang: 3, gg: '斤', wtlx: '腐烂' }
  const screen = await openScreen('/pages/index/yichulidetail', {
    as: 'service',
    query: {
      ddid: 5,
      shid: 2001,
      cpmc: '菜心',
      shifujine: '20.00',
      chulistate: String(chulistate),
      shouhoutype: '腐烂',
    },
    // Goods alone don't identify a case. The entries differ from the query in goods, amount, state
    // or kind of complaint, and the last one alone fits in all four. Its amount is the number 20
    // where the query has the text '20.00', so the two can't be compared as they stand.
    answer: (response, path) =>
      path.endsWith('yichulixq')
        ? Response.json({
            code: 200,
            list: [
              { ...found, cpmc: '莲藕' },
              { ...found, cpmc: '菜心', jine: 2 },
              // Applied for twice.
              { ...found, cpmc: '菜心', chulistate: chulistate === 102 ? 100 : 102 },
              { ...found, cpmc: '菜心', wtlx: '少称', yhqje: 1 },
              { ...found, cpmc: '菜心' },
            ],
          })
        : response,
  })
  // What was payable is the paid 20.00 plus the coupon's 2.50, so 22.50; the 少称 entry with its
  // coupon of 1 would give 21.00. State 101 has no word, and its blank is dropped with it.
  expect(screen.text).toMatch(
    new RegExp(`菜心 ${state && `${state} `}应付金额 22.50元 优惠券 2.50元 下单金额 20.00元`),
  )
})

test('a coupon is asked for the restaurant that was found, with a reason', async () => {
  const restaurant = { dpmc: '湘味小馆', dengji: 'A', lxr: '刘姐', lxdh: '1390' }
  const coupon = { quanmc: '5元券', jine: 5, beizhu: '满50可用' }
  const screen = await openScreen('/pages/kefushouhou-2/canguanxuanze', {
    as: 'service',
    answer(response, path) {
      const data = {
        hetongxz: [
          { ...restaurant, htid: 8 },
          { ...restaurant, htid: 9, dpmc: '老街牛肉粉' },
        ],
        quankh: { ...restaurant, yhqid: 0 },
        quanxinxi: [
          { ...coupon, yhqid: 31 },
          { ...coupon, yhqid: 32, quanmc: '8元券' },
        ],
        zengquan: null,
      }[path.split('/').at(-1)!]
      // Compares with `undefined` because `zengquan` is answered with null on purpose; a plain
      // truth test would pass that call on to the backend.
      return data === undefined ? response : Response.json({ code: 100, data })
    },
  })
  await screen.type('合同餐馆名称搜索', '牛肉')
  await screen.tap('搜索')
  await screen.tap('老街牛肉粉')
  // Sent too early: no coupon is chosen yet. The single call expected at the end shows that this
  // try went no further than the message.
  await screen.tap('发送')
  expect(screen.text).toContain('请选择优惠券')
  await screen.tap('8元券')
  await screen.type('请在此输入申请理由或其他备注信息', '晚到')
  await screen.tap('发送')
  expect(screen.sentTo('quanshenqing/zengquan')).toEqual([
    { htid: '9', yhqid: '32', beizhu: '晚到' },
  ])
})

test('a new service number is complete', async () => {
  const screen = await openScreen('addphonetankuang', { as: 'service' })
  await screen.tap('确定')
  expect(screen.text).toContain('请填写完整信息')
})

// Each pair spoils one field. 101 exceeds the range, 0 counts as no quantity, three decimals and a
// minus sign are refused for money, and a reason of blanks is as good as none.
test.each([
  [{ 补偿数量: '101' }, '请输入比例范围为0-100'],
  [{ 补偿数量: '0' }, '请输入补偿数量'],
  [{ 运费: '1.234' }, '金额和数量请填写 0 以上的数字，最多两位小数'],
  [{ 商户: '-4' }, '金额和数量请填写 0 以上的数字，最多两位小数'],
  [{ 备注原因: '' }, '请输入备注原因'],
  [{ 取回原因: ' ' }, '请输入取回原因'],
])('no case is settled with %j: %s', async (typed, problem) => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  await screen.tap('去处理')
  await screen.tap('取回')
  // `typed` is spread last so that it replaces a valid default. The other reasons stay filled in,
  // and the expected message can't be caused by them.
  const fields = { 取回原因: '客户要求', 备注原因: '客户来电', ...typed }
  for (const [field, text] of Object.entries(fields)) await screen.type(field, text)
  await screen.tap('提交')
  expect(screen.text).toContain(problem)
  expect(screen.sentTo('other/992817')).toEqual([])
})

test('nobody is charged for a case that is still open', async () => {
  const screen = await openScreen('/pages/kefushouhou1/xiangqing3/xiangqing3', {
    as: 'service',
    query: { params: { shouhouid: 880_004 } },
  })
  // The details stop at this notice, and confirming it must not uncover the fields for who bears
  // the cost.
  expect(screen.text).toContain('客服还没有处理这个售后')
  await screen.tap('确定')
  expect(screen.text).not.toContain('责任方')
})

test('of two sorters of one name the number tells who bears the cost', async () => {
  // The first two share post and name, so the number has to tell them apart. The third has the
  // same name at another post and is shown without a number.
  const named = { gw: '分拣', name: '王伟', ccno: 'VM81' }
  const screen = await openScreen('/pages/kefushouhou1/xiangqing3/xiangqing3', {
    as: 'service',
    query: { params: { shouhouid: 880_001 } },
    data: {
      'kefushouhou/zerenren': [named, { ...named, ccno: 'VM82' }, { ...named, gw: '配送' }],
    },
  })
  expect(screen.text).toContain('分拣 王伟 编号 VM81 配送 王伟 投框')
})

test('no share is charged to nobody while the names have not come', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  screen.reply('kefushouhou/zerenren', { code: 500, msg: '系统繁忙' })
  // The share of 5 is typed while nobody can be named for it. Submitting is held back until the
  // names are loaded by the retry; the amount is not typed again, so it must survive. One call in
  // total shows that the first try sent nothing.
  await screen.tap('去处理')
  await screen.type('分拣', '5')
  await screen.tap('提交')
  expect(screen.text).toContain('责任人还没有加载')
  await screen.tap('责任人加载失败，点此重试')
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.sentTo('other/992817')).toMatchObject([{ ryids: 'VM100006', jines: '5' }])
})
