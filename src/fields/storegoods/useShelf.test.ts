/*
 * Drives whole pages by taps and typed text, then compares what the screen says with the requests
 * it has sent. Each test opens its own screen; an `answer` hook can hold back, replace or lose a
 * response, and `sentTo` gives what went to a path, in order. Steps are awaited one by one, since
 * a tap needs what the one before has put on the page. Where timing or a lost answer matters, the
 * hook shares a flag or a set with the test's body, so that only the intended request is
 * disturbed.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack } from '@/common/navigation'

test('goods that are chosen for a store stand on its shelf, and are labelled once they are sold', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'manager' })
  await screen.tap('河畔自助店')
  await screen.tap('003--青禾联营店')
  await screen.tap(screen.root.querySelector('[aria-label=新增商品]')!)
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  await screen.tap('选择')
  expect(screen.text).toContain('请与商户确认，是否统一调价时间')
  await screen.tap('同意统一调价')
  expect(screen.sentTo('experiencestoreaddproduct/tongyitiaojia')).toEqual([
    { cphtId: 100010, tytj: '100' },
  ])
  // The first tap on 选择 only brought up the question about the common price time. With the consent
  // sent, the same tap goes through.
  await screen.tap('选择')
  // What was chosen is kept by the service: another visit can confirm it.
  await screen.tap('临时清单')
  await screen.tap('确定 1')
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopset/qieding')).toEqual([{ products: '100010', xqId: '6003' }])

  // No tap asks the shelf to refresh: the count in 已下架 1 has to include the new goods just because
  // the page is shown again.
  goBack()
  await screen.settle()
  await screen.tap('已下架 1')
  await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  await screen.tap('打印')
  expect(screen.text).toContain('已下架商品不允许打印')
  // The refused print changes nothing, so the goods can still be put on the shelf. That moves both
  // counts: 已下架 goes from 1 to 0.
  await screen.tap(screen.root.querySelector('[aria-label=上海青上架]')!)
  expect(screen.text).toMatch(/已上架 70 已下架 0/)
})

test('goods that are chosen while the list is read again by itself are shown as chosen', async () => {
  // Set once a list request is being held, so it serves both as the way to let it go and as the
  // sign that it is under way.
  let arrive: (() => void) | undefined
  let isSlow = false
  const screen = await openScreen('/pages/tiyandianshangpinxuanze/shangpinxuanze', {
    query: { xiaoquid: 6003 },
    async answer(response, path) {
      if (!isSlow) return response
      // The list was read before the choice, and arrives before its answer.
      if (path.endsWith('getproduct1'))
        await new Promise<void>(resolve => {
          arrive = resolve
        })
      if (path.endsWith('xuanze')) {
        // The outdated list is let go first, and nine turns of the event loop give the page time
        // to take it in before the choice is answered.
        arrive!()
        for (let task = 0; task < 9; task++) await new Promise(setImmediate)
      }
      return response
    },
  })
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  for (const place of [0, 1]) await screen.tap('同意统一调价', place)
  await screen.tap('选择', 1)
  // Only from here on are answers held back; the reads that open the page would otherwise hang.
  isSlow = true
  document.dispatchEvent(new Event('visibilitychange'))
  // Choosing before the list request is held would miss the race, and `arrive` would still be
  // undefined when the hook calls it.
  while (!arrive) await new Promise(setImmediate)
  await screen.tap('选择')
  // One was chosen before the list was read again and one during it. If the outdated list won,
  // only the first would still offer 取消选择.
  expect(screen.text.match(/取消选择/g)).toHaveLength(2)
})

test('goods that were chosen without an answer stay chosen at the next tap', async () => {
  const lost = new Set(['/experiencestoreaddproduct/xuanze'])
  const screen = await openScreen('/pages/tiyandianshangpinxuanze/shangpinxuanze', {
    query: { xiaoquid: 6003 },
    // `delete` is true only while the path is in the set: the first choice gets a 502, later
    // requests pass untouched.
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  await screen.tap('同意统一调价', 1)
  await screen.tap('选择', 1)
  await screen.tap('取消选择')
  expect(screen.text).toContain('取消选择小白菜 5斤吗？')
  // The second tap ends in a question that nobody confirms, so the only request is the one whose
  // answer was lost.
  expect(screen.sentTo('experiencestoreaddproduct/xuanze')).toHaveLength(1)
})

test('goods of several classes that did not reach the store are added together at the next try', async () => {
  const screen = await openScreen('/pages/tiyandianshangpinxuanze/shangpinxuanze', {
    query: { xiaoquid: 6003 },
  })
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  await screen.tap('选择', 1)
  await screen.tap('叶菜类(98)')
  await screen.tap('瓜果类(98)')
  // This goods is of another class than the first, so the count of 2 below has to span both
  // classes.
  await screen.tap('选择')
  screen.reply('experienceshopset/qieding', '')
  await screen.tap('确定 2')
  await screen.tap('确定')
  // The goods are still waiting after the failed try, including the one whose class is no longer
  // shown.
  expect(screen.text).toContain('确定 2')
})

test('with 隐藏已选, goods behind the first page are listed although some before them were chosen', async () => {
  const chosen = new Set<number>()
  const goods = Array.from({ length: 25 }, (_, place) => ({
    cphtId: place,
    name: `商品${place}号`,
    tytj: 100,
  }))
  const selection = 'experiencestoreaddproduct'
  const screen = await openScreen('/pages/tiyandianshangpinxuanze/shangpinxuanze', {
    query: { xiaoquid: 6003 },
    answer(response, path) {
      // A function, because the last request to this path is only worth reading for the two paths
      // that are handled here.
      const asked = () => screen.sentTo(path.slice(1)).at(-1)
      if (path.endsWith(`${selection}/xuanze`)) chosen.add(asked().cphtId)
      if (!path.endsWith(`${selection}/getproduct1`)) return response
      const { pageNum, pageSize, ycyx } = asked()
      // Chosen goods drop out before the page is cut, so those behind them move up. With pages of
      // 20, for example, two choices leave 商品2号 to 商品24号, and page 2 would begin with 商品22号: 20
      // and 21 would never be listed.
      const left = goods.filter(({ cphtId }) => ycyx !== 100 || !chosen.has(cphtId))
      const data = left.slice((pageNum - 1) * pageSize, pageNum * pageSize)
      return Response.json({ code: 200, data })
    },
  })
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  for (const text of ['筛选', '隐藏已选', '确定']) await screen.tap(text)
  for (const _ of [1, 2]) await screen.tap('选择')
  // The rest may have been loaded already, and then there is no such button to tap.
  if (screen.text.includes('加载更多')) await screen.tap('加载更多')
  expect(screen.text).toContain('商品20号')
  expect(screen.text).toContain('商品24号')
})

test('what was ticked for one batch is not part of the next one', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli')
  const tick = (place: number) =>
    screen.tap(screen.root.querySelectorAll('.card .van-checkbox')[place]!)
  // The card puts a running number before the name, such as "2."; it is cut off, as the question
  // doesn't show it.
  const name = (place: number) =>
    screen.root.querySelectorAll('.card h3 .name')[place]!.textContent!.replace(/^\s*\d+\./, '')
  await tick(0)
  await screen.tap('限量')
  await screen.type('每人限购', '3')
  await screen.tap('保存')
  await tick(1)
  await screen.tap(screen.root.querySelector('[aria-label=删除所选]')!)
  // A tick left over from the first batch would make this 2 种.
  expect(screen.text).toMatch(/删除这 1 种商品吗？\s.+\s其中 1 种在河畔自助店还有剩余/)
  expect(screen.text).toContain(name(1).trim())
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopset/deletebatch')[0].cphtIds).toHaveLength(1)
})

test('a limit that is typed before those of the goods are here is saved with them', async () => {
  let isTyped = false
  const screen: OpenedScreen = await openScreen('tiyandianhuojiaguanli', {
    answer(response, path) {
      // The hook runs before the page gets the response, so the limit is typed while the details
      // are still on their way. `isTyped` confines this to their first request.
      if (path === '/experienceshopset/xiangqing' && !isTyped) screen.type('每人限购', '3')
      isTyped ||= path === '/experienceshopset/xiangqing'
      return response
    },
  })
  await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  await screen.tap('限量')
  await screen.tap('保存')
  // Only the 3 was typed. The 60 has to come from what the page was given, which must fill in the
  // other fields without replacing the 3.
  expect(screen.sentTo('experienceshopset/batchSetting')).toMatchObject([{ mrxg: '3', bhsx: '60' }])
})

test('a membership that is ended in one store is not opened there with the next ones', async () => {
  const screen = await openScreen('diankaihuiyuan')
  for (const [place, choice] of ['关闭会员', '开通会员'].entries()) {
    await screen.tap(screen.root.querySelectorAll('.card .van-checkbox')[place]!)
    await screen.tap('批量设置')
    await screen.tap(choice)
  }
  const sent = screen.sentTo('offline/param/batchSetStoreVip')
  // If the first store stayed ticked, this would be [1, 2], and the second request would open the
  // membership that the first has ended.
  expect(sent.map(({ offlineStoreIds }) => offlineStoreIds.length)).toEqual([1, 1])
  expect(sent.map(({ enableVip }) => enableVip)).toEqual([101, 100])
})

test.each([
  ['只有这家关闭会员', 1],
  ['和已选的2家一起关闭会员', 3],
])(
  'a store whose membership is switched takes the ticked ones along if asked to: %s',
  async (choice, stores) => {
    const screen = await openScreen('diankaihuiyuan')
    // The ticks are on the first and third store, the switch on the second: asked to take them
    // along, the request names 1 + 2 = 3 stores.
    for (const place of [0, 2])
      await screen.tap(screen.root.querySelectorAll('.card .van-checkbox')[place]!)
    await screen.tap(screen.root.querySelectorAll('.card .van-switch')[1]!)
    await screen.tap(choice)
    const [sent, ...more] = screen.sentTo('offline/param/batchSetStoreVip')
    // The switched store comes first, and `more` has to be empty: all stores go in a single
    // request.
    expect([sent.offlineStoreIds[0], sent.offlineStoreIds.length, more]).toEqual([6002, stores, []])
  },
)

test('goods that are in the store by now are not sent again with the next ones', async () => {
  const lost = new Set(['/experienceshopset/qieding'])
  const screen = await openScreen('/pages/tiyandianshangpinxuanze/shangpinxuanze', {
    query: { xiaoquid: 6003 },
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  await screen.tap('选择供应商')
  await screen.tap('青禾蔬菜')
  await screen.tap('专供待选')
  // The first round loses its answer, the second is answered. 确定 1 in both shows that the first
  // goods isn't counted again.
  for (const _ of [1, 2]) {
    await screen.tap('同意统一调价', 1)
    await screen.tap('选择', 1)
    await screen.tap('确定 1')
    await screen.tap('确定')
  }
  const [first, second] = screen.sentTo('experienceshopset/qieding')
  // Digits alone mean a single id, and the next line makes sure that it isn't the first one.
  expect(second.products).toMatch(/^\d+$/)
  expect(second.products).not.toBe(first.products)
})

test.each([
  ['tiyandianhuojiaguanli', '限量'],
  ['shangpinguanli2', '批量设置'],
])('in %s goods that were found one after the other are set together', async (panel, button) => {
  const screen = await openScreen(panel)
  for (const name of ['小白菜', '菜心']) {
    await screen.type('搜索商品', name)
    // Vant's search field starts its search on a keypress with keyCode 13; typing alone doesn't do
    // it.
    screen.root
      .querySelector('.van-search input')!
      .dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter', keyCode: 13 }))
    await screen.settle()
    await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  }
  await screen.tap(button)
  // The list shows only what the second search found, so 小白菜 has to be named as ticked elsewhere.
  // The `s` flag lets the pattern run across line breaks.
  expect(screen.text).toMatch(/已选 2 [项种].*包括其他列表里的 小白菜/s)
})

test('in the evening a supplier labels 1斤 and 1箱 of one goods for the next day, though both ask the same', async () => {
  const label = 'IncreaseInventory/VegetableLabelsPrinting'
  const goods = { cpId: 10003, ggSl: 1, tydProductName: '菜心', sjzt: 30136 }
  // Both sizes share `cpId` and `ggSl`, and differ only in `guige` and `tydProductId`.
  const sizes = ['1斤', '1箱'].map((guige, tydProductId) => ({ ...goods, guige, tydProductId }))
  let isBusy = true
  const screen = await openScreen('tiyandiangongyingshanghuojia', {
    as: 'supplier',
    stored: { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } },
    data: { 'experienceshopsupplier/sousuo': sizes },
    answer(response, path) {
      // Only the second label request is refused, and only once: the next try finds `isBusy` false
      // and passes.
      if (!path.endsWith(label) || screen.sentTo(label).length < 2 || !isBusy) return response
      isBusy = false
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
    },
  })
  vi.setSystemTime(new Date('2026-12-23T18:00:00'))
  for (const text of ['全选', '打印', '打印', '确定']) await screen.tap(text)
  await screen.wait(1000)
  // Two sizes and one repeated request make three, all dated the day after the 23rd.
  expect(screen.sentTo(label).map(({ rq }) => rq)).toEqual(Array(3).fill('2026-12-24'))
  expect(screen.text).not.toContain('重复操作')
})

test('what a supplier’s labels lack after a lost answer is named and stays ticked; the others come out once', async () => {
  const label = 'IncreaseInventory/VegetableLabelsPrinting'
  const goods = { cpId: 10003, tydProductName: '菜心', sjzt: 30136 }
  const sizes = [1, 2, 3].map(ggSl => ({ ...goods, ggSl, guige: `${ggSl}斤`, tydProductId: ggSl }))
  const screen = await openScreen('tiyandiangongyingshanghuojia', {
    as: 'supplier',
    stored: { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } },
    data: { 'experienceshopsupplier/sousuo': sizes },
    answer(response, path) {
      // The first label arrives; each later request fails as fetch does when the connection
      // breaks.
      if (path.endsWith(label) && screen.sentTo(label).length > 1) throw new TypeError('lost')
      return response
    },
  })
  for (const text of ['全选', '打印', '打印', '确定']) await screen.tap(text)
  await screen.wait(1000)
  expect(screen.text).toContain('没有取到标签：菜心 2斤、菜心 3斤')
  await screen.tap('知道了')
  // Even a minute later the two goods without labels are still ticked, and 菜心 1斤 isn't among them.
  await screen.wait(60_000)
  expect(screen.text).toContain('已选 2')
  expect(screen.text).not.toContain('没打印')
})

test('goods off the shelf that keep the others from being labelled are named', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli')
  const second = [...screen.root.querySelectorAll('.card')][1]!
  await screen.tap(second.querySelector('.van-switch')!)
  for (const place of [0, 1])
    await screen.tap(screen.root.querySelectorAll('.card .van-checkbox')[place]!)
  await screen.tap('打印')
  const name = second
    .querySelector('h3 .name')!
    .textContent!.replace(/^\s*\d+\./, '')
    .trim()
  // After the name only its spec may follow, without a 、: the goods that is still on the shelf
  // must not be named.
  expect(screen.text).toMatch(new RegExp(`包含已下架商品不允许打印：${name} [^、]+$`))
})
