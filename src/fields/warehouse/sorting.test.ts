/*
 * Plays the work of sorting meat, giving out classes, reporting losses and packing baskets on
 * their screens. The tests mostly check the request bodies, because the day, the kind of customer
 * and the class decide which goods are listed. Where a test does not move the clock, the day asked
 * for is 2026-12-22. Others set the time after opening and then signal a visibility change or
 * start the page anew, since moving the clock does not by itself tell a screen to look again. Two
 * tests use the answer hook to delay or spoil a reply.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'

test('a sum of meat opens into the weights of the same goods, of the next delivery first', async () => {
  const screen = await openScreen('rouqinfenjian', {
    as: 'supplier',
    data: {
      'meatAndPoultrySorting/selectPsrq': '2026-12-24',
      'meatAndPoultrySorting/meatAndPoultrySorting': {
        selectSummaryVos: [
          { cpId: 1, cpName: '五花肉', dw: '斤', zzl: 7 },
          { cpId: 2, cpName: '土鸡', dw: '只', zzl: 3 },
        ],
        selectDetailedVos: [
          { cpId: 1, cpName: '五花肉 去皮', zl: 7 },
          { cpId: '2', cpName: '土鸡 切块', zl: 1 },
          { cpId: 2, cpName: '土鸡 整只', zl: 2 },
        ],
      },
    },
  })
  // The day comes from the selectPsrq reply, so that call has to be answered before this one is
  // sent.
  expect(screen.sentTo('meatAndPoultrySorting/meatAndPoultrySorting')).toEqual([
    { psRq: '2026-12-24', shId: 2001 },
  ])
  await screen.tap('展开', 1)
  // The 3 只 of the sum open into 1 and 2. The parts have no unit of their own and take that of the
  // sum, and the id '2' belongs to the same goods as 2. The first sum stays closed.
  expect(screen.text).toContain('1. 五花肉 7斤 展开 2. 土鸡 3只 收起 土鸡 切块 1只 土鸡 整只 2只')
})

test('a class is given to the chosen person, or taken away again', async () => {
  const screen = await openScreen('/pages/renyuanshezhipinlei/renyuanshezhipinlei', {
    as: 'manager',
    data: {
      'riqingricun/getServicePeople': [
        { peopleid: 5, name: '何岚' },
        { peopleid: 8, name: '' },
      ],
      'riqingricun/getAllDl': [
        { dlid: 1, dlname: '蔬菜', state: 0 },
        { dlid: 2, dlname: '粮油', state: '1' },
      ],
    },
  })
  // A person without a name is shown as a dash and must still be selectable.
  await screen.tap('—')
  await screen.tap('蔬菜')
  await screen.tap('粮油')
  // Entry 0 was asked on opening; this one follows the choice of the person.
  expect(screen.sentTo('riqingricun/getAllDl')[1]).toEqual({ nameid: '8' })
  // State 0 means that 蔬菜 is not given yet, so the tap gives it. 粮油 has state '1' as a text and
  // goes to the other call, which takes it away.
  expect(screen.sentTo('riqingricun/getAdditionS')).toEqual([{ dlid: 1, nameid: 8 }])
  expect(screen.sentTo('riqingricun/getAddition')).toEqual([{ dlid: 2, nameid: 8 }])
})

test('the time to count is switched with its times, and changed without the switch', async () => {
  const times = { beginTime: '06:00:00', endTime: '09:30:00' }
  const screen = await openScreen('pandianshijian', {
    data: {
      'offline/param/inventoryTime': [
        { bigCateId: 1, bigCategory: '蔬菜', ...times, flag: 100 },
        { bigCateId: 2, bigCategory: '粮油', ...times, flag: '101' },
        { bigCateId: 3, bigCategory: '水果', beginTime: null, endTime: null, flag: 101 },
      ],
      'offline/param/updateInventoryTime': { data: '已切换' },
    },
  })
  // Queried again for each tap, so a switch that was drawn anew after the last one is still found.
  const switches = () => screen.root.querySelectorAll('[role=switch]')
  for (const place of [0, 1, 2]) await screen.tap(switches()[place]!)
  // The third class has no times, so its switch gives this hint and sends nothing; just three
  // calls are expected below, two from switches and one from the picker.
  expect(screen.text).toContain('请选择开始时间和结束时间')
  await screen.tap('06:00:00')
  await screen.tap('下一步')
  await screen.tap('确认')
  // The switch turns 100 into 101 and '101' into 100 and sends the times along. Confirming the
  // times by themselves sends an empty flag.
  expect(screen.sentTo('offline/param/updateInventoryTime')).toEqual([
    { ...times, bigCateId: 1, flag: 101 },
    { ...times, bigCateId: 2, flag: 100 },
    { ...times, bigCateId: 1, flag: '' },
  ])
  // The next class begins with its begin, too.
  await screen.tap('请选择')
  // The picker was left at its last step, which ends with 确认, and must start again at the first
  // one for the next class.
  expect(screen.text).toContain('下一步')
})

test('what was lost is asked for by warehouse and day, and each loss opens', async () => {
  const screen = await openScreen('baosunIndex', {
    as: 'warehouse',
    data: {
      'losses/getWarehouse': [
        { id: 6, name: '省仓' },
        { id: 7, name: '河西分仓' },
      ],
      'losses/getLossesList': [
        {
          id: 41,
          reportPeople: '老谭',
          dateTime: '12-22 08:10',
          name: '生抽',
          num: 0,
          smallUnit: '瓶',
        },
        {
          id: 42,
          reportPeople: '何岚',
          dateTime: '12-22 08:15',
          name: '陈醋',
          num: 2,
          smallUnit: '瓶',
        },
      ],
    },
  })
  await screen.tap('河西分仓')
  // The first warehouse is asked for on opening, without a tap.
  expect(screen.sentTo('losses/getLossesList')).toEqual([
    { date: '2026-12-22', warehouseId: '6' },
    { date: '2026-12-22', warehouseId: '7' },
  ])
  // An amount of 0 is a value to show and must not be dropped as if it were empty.
  expect(screen.text).toContain('0 瓶')
  await screen.tap('2 瓶')
  // The two losses differ in amount, so the tap on 2 瓶 has to open 42.
  expect(screen.sentTo('losses/getLossesDetail')).toEqual([{ id: '42' }])
})

test('losses are summed up for this month at first, whose end has no leading zeros', async () => {
  const screen = await openScreen('baosunIndex', { as: 'warehouse' })
  // Moved after opening, so the month must be worked out when the summary is opened; May 2027
  // gives the 1st to the 31st.
  vi.setSystemTime('2027-05-04T10:00:00')
  await screen.tap('查看汇总')
  expect(screen.sentTo('losses/getLossesSummary')).toEqual([
    { beginTime: '2027-05-01', endTime: '2027-5-31' },
  ])
})

test('packed goods are asked for by kind of customer, kind of day and class', async () => {
  const screen = await openScreen('biaopintoukuang', { as: 'warehouse' })
  // Reads the latest request and keeps only the fields that the filters decide.
  const asked = () => {
    const call = 'IncreaseInventory/StandardProductFraming/SelectCpMx'
    const { psRq, type, dateType, dlId, xlid } = screen.sentTo(call).at(-1)
    return { psRq, type, dateType, dlId, xlid }
  }
  // The class that the screen starts with is remembered, as the filters below must not change it.
  const [big] = [asked().dlId]
  expect(asked()).toEqual({ psRq: '2026-12-22', type: 0, dateType: 0, dlId: big, xlid: '' })
  await screen.tap('筛选')
  await screen.tap('自助店')
  await screen.tap('按下单日期')
  await screen.tap('确定')
  // 自助店 turns type from 0 to 2, and 按下单日期 turns dateType from 0 to 1; the day stays the same.
  expect(asked()).toEqual({ psRq: '2026-12-22', type: 2, dateType: 1, dlId: big, xlid: '' })
  await screen.tap(screen.root.querySelectorAll('.van-sidebar-item')[1]!)
  expect(asked()).toEqual({ psRq: '2026-12-22', type: 2, dateType: 1, dlId: big, xlid: 150 })
  await screen.tap(screen.root.querySelector('.mark')!)
  // The list is narrowed to one kind of customer, but marking goods as packed affects the others
  // too, so the first tap warns.
  expect(screen.text).toContain('全部客户的投框都会一起修改，不只是自助店的')
  await screen.tap('确定')
  // Who has read it packs on, one tap for each goods.
  await screen.tap(screen.root.querySelectorAll('.mark')[1]!)
  const packed = 'IncreaseInventory/StandardProductFraming/SortingProcessing'
  // The second goods is packed without another question. Counting different ids makes sure that
  // two goods were sent, not one of them twice.
  expect(new Set(screen.sentTo(packed).map(({ cpId }) => cpId)).size).toBe(2)
  await screen.tap('投框明细')
  const baskets = screen.sentTo('IncreaseInventory/StandardProductFraming/SelectTkMx')
  // The other tab takes over the day and the kind of day that were chosen here.
  expect(baskets).toMatchObject([{ psRq: '2026-12-22', dateType: 1 }])
  await screen.tap('标品投框')
  // Coming back must not reset the filters or the smaller class.
  expect(asked()).toEqual({ psRq: '2026-12-22', type: 2, dateType: 1, dlId: big, xlid: 150 })
})

test('in the evening the goods of the next morning are packed', async () => {
  const screen = await openScreen('biaopintoukuang', { as: 'warehouse' })
  vi.setSystemTime('2026-12-22T22:00:00')
  // The screen was opened before the clock moved; this event makes it look at the time again.
  document.dispatchEvent(new Event('visibilitychange'))
  const asked = () => {
    const call = 'IncreaseInventory/StandardProductFraming/SelectCpMx'
    const { psRq, dateType } = screen.sentTo(call).at(-1)
    return [psRq, dateType]
  }
  await screen.settle()
  // By day of delivery, the evening of the 22nd already packs for the 23rd.
  expect(asked()).toEqual(['2026-12-23', 0])
  await screen.tap('筛选')
  await screen.tap('按下单日期')
  await screen.tap('确定')
  // By day of order the same evening still belongs to the 22nd.
  expect(asked()).toEqual(['2026-12-22', 1])
})

test('while the classes of another tab are coming, nothing is said to be missing', async () => {
  const classes = 'SelectDlJsXiaolei'
  // Unset while the screen opens, so the first classes arrive at once; only calls made after it is
  // set have to wait.
  let slow: Promise<void> | undefined
  const screen = await openScreen('biaopintoukuang', {
    as: 'warehouse',
    answer: async (response, path) => {
      if (path.endsWith(classes)) await slow
      return response
    },
  })
  // The promise below replaces this at once, since its function runs while it is being made.
  let answer = () => {}
  slow = new Promise(resolve => {
    answer = resolve
  })
  // Clicked directly, because the answer is held back and the screen cannot settle yet.
  screen.root.querySelectorAll<HTMLElement>('.van-tab')[1]!.click()
  const asked = () => screen.sentTo(`IncreaseInventory/StandardProductFraming/${classes}`)
  // One call is from opening and one from this tab; the second shows that the wait has begun.
  await vi.waitFor(() => expect(asked()).toHaveLength(2))
  // Gives a message about missing goods a full second to appear wrongly.
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.text).not.toContain('没有要投框的商品')
  answer()
  await screen.settle()
  expect(screen.root.querySelector('.mark')).toBeTruthy()
})

test('goods whose packing got no answer are not taken out of the basket unasked', async () => {
  const path = 'IncreaseInventory/StandardProductFraming/SortingProcessing'
  const screen = await openScreen('biaopintoukuang', {
    as: 'warehouse',
    // It is done, but nobody hears of it.
    answer: (response, called) => (called.endsWith(path) ? new Response('<html>') : response),
  })
  // A primary mark belongs to goods that are not packed yet, so the first tap packs them.
  const card = [...screen.root.querySelectorAll('article')].find(one =>
    one.querySelector('.mark.van-button--primary'),
  )!
  await screen.tap(card.querySelector('.mark')!)
  // The reply could not be read, yet the goods are shown as packed, so the next tap would take
  // them out.
  expect(card.textContent).toContain('已投框')
  await screen.tap(card.querySelector('.mark')!)
  const name = `${card.querySelector('h3')!.textContent} ${card.querySelector('p')!.textContent}`
  // The question names the goods by heading and the text before the first dot: 生抽 with “500ml · 12
  // 瓶” would read 生抽 500ml.
  expect(screen.text).toContain(`“${name.split(' · ')[0]}”改为未投框吗？`)
  await screen.tap('取消')
  // The second tap led only to the question, and cancelling it sent nothing more.
  expect(screen.sentTo(path)).toHaveLength(1)
})

test('a search in the only class that has goods to pack offers no other one', async () => {
  const framing = 'IncreaseInventory/StandardProductFraming/'
  const screen = await openScreen('biaopintoukuang', {
    as: 'warehouse',
    data: {
      [`${framing}SelectDlJs`]: [{ dlId: 5, dlName: '粮油' }],
      [`${framing}SelectDlJsXiaolei`]: [{ id: 51, name: '大米' }],
      [`${framing}SelectCpMx`]: [],
    },
  })
  await screen.type('输入商品名称', '醋')
  expect(screen.text).toContain('没有名称含“醋”的商品要投框')
  await screen.tap('大米')
  // With 大米 chosen there is still a wider search to offer; after it the plain sentence must
  // return, since no other class is left.
  await screen.tap('在全部分类里找')
  expect(screen.text).toContain('没有名称含“醋”的商品要投框')
})

test('the goods of the chosen supplier are listed', async () => {
  const screen = await openScreen('gongyingshangxunaze', {
    as: 'warehouse',
    data: {
      'IncreaseInventory/SelectWarehouseMerchant': [
        // Branches are called like their company.
        { name: '青禾蔬菜', shi: 31 },
        { name: '青禾蔬菜', shi: 32 },
      ],
    },
  })
  // Both suppliers have the same name, so the number is what tells them apart.
  await screen.tap('青禾蔬菜 编号 32')
  await screen.tap('确定')
  // The choice is kept under this key as the number from the reply, not as a text.
  expect(getStored('shidxx')).toBe(32)
})

test('a part is put into the basket of its customer, and the rest follows', async () => {
  // Two parts of 1 箱 each make up the 2 箱 of customer 粉馆. They stand at 101 while their row says
  // '100', so the row has to go by its parts.
  const parts = [1, 2].map(czId => ({ czId, bm: 'KH4002', kh: '粉馆', sz: 1, dw: '箱', tkZt: 101 }))
  const goods = { cpName: '生抽', jcKc: 96, ddw: '瓶', dcksl: 24, dw: '箱' }
  const framing = 'IncreaseInventory/StandardProductFraming/'
  const screen = await openScreen('/pages/chanpinquyuweizhi/xiangqing/xiangqing', {
    as: 'warehouse',
    query: { mcId: 100_010, select_time: '2026-12-23', state: 1 },
    data: {
      [`${framing}SelectRkMx`]: [{ rkSj: '12-20', rkr: '老谭', syKc: 96, wzh: 'A7' }],
      [`${framing}SelectTkMxN15536`]: [
        { ...goods, n15536id: 7, bm: 'KH4001', kh: '小馆', sz: 3, tkZt: '101' },
        { ...goods, n15536id: 8, bm: 'KH4002', kh: '粉馆', sz: 2, tkZt: '100', list: parts },
      ],
      [`${framing}doSelectTkMxN15536`]: null,
      [`${framing}SingleCpSortingProcessing`]: null,
    },
  })
  expect(screen.text).toContain('剩余库存 96 · 位置号 A7')
  await screen.tap('展开明细', 1)
  await screen.tap(screen.root.querySelector('[aria-label=粉馆第2份]')!)
  await screen.tap(screen.root.querySelector('[aria-label=粉馆]')!)
  const sent = (path: string) => screen.sentTo(framing + path)
  // Values from the query arrive as texts, and `state` is sent on as dateType.
  expect(sent('SelectTkMxN15536')[0]).toEqual({ cpId: '100010', psRq: '2026-12-23', dateType: '1' })
  // The tapped part goes by its own id, czId 2; the customer's button then sends the id of the
  // whole row, 8, by another call.
  expect(sent('SingleCpSortingProcessing')).toEqual([{ mxId: 2, type: 100 }])
  expect(sent('doSelectTkMxN15536')).toEqual([{ mxId: 8, type: 100 }])
})

test('of the plans to fetch goods back the tapped one opens, and the tapped one is deleted', async () => {
  // The plans differ only in planId, so a mixed-up row would show in the ids sent.
  const plan = { planTime: '12-21 07:15', planner: '老周', kind: 3 }
  const screen = await openScreen('diaohuilishi', {
    as: 'supplier',
    data: {
      'plan/findRecallPlan': [
        { ...plan, planId: 1 },
        { ...plan, planId: 2 },
      ],
    },
  })
  await screen.tap('删除', 1)
  await screen.tap('确定')
  // The list is a fixed reply and still holds both plans after the deletion, so index 1 is plan 2
  // again.
  await screen.tap('查看', 1)
  expect(screen.sentTo('plan/deletePlan')).toEqual([{ planId: '2' }])
  expect(screen.sentTo('plan/findRecallPlanDetailed')).toEqual([{ recallPlanId: 2 }])
})

test('who sorts meat over midnight goes on with the delivery of that night', async () => {
  const screen = await openScreen('rouqinfenjian', { as: 'supplier' })
  const listed = () =>
    screen.sentTo('meatAndPoultrySorting/meatAndPoultrySorting').map(({ psRq }) => psRq)
  // Both moments are played on one open screen. At 00:30 the work goes on with the 23rd, the
  // delivery it was opened for; by 13:00 the 24th has been asked for as well.
  for (const [moment, days] of [
    ['2026-12-23T00:30:00', ['2026-12-23']],
    ['2026-12-23T13:00:00', ['2026-12-23', '2026-12-24']],
  ] as const) {
    vi.setSystemTime(new Date(moment))
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    // The same day may be asked for more than once, so repeats are dropped before comparing.
    expect([...new Set(listed())]).toEqual(days)
  }
})

test('who begins to sort meat after midnight finds the next delivery', async () => {
  const name = 'rouqinfenjian'
  const screen = await openScreen(name, { as: 'supplier' })
  vi.setSystemTime('2026-12-23T02:00:00')
  // Starting the page anew ends the work that was under way, so at 02:00 the next delivery, the
  // 24th, is asked for, where a screen left open at 00:30 stays with the 23rd.
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: name, name } })
  await screen.settle()
  const asked = screen.sentTo('meatAndPoultrySorting/meatAndPoultrySorting')
  expect(asked.at(-1)).toMatchObject({ psRq: '2026-12-24' })
})
