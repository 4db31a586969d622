/*
 * Drives the page on which sales staff tick customers and hand them a coupon package, and checks
 * what it shows against what it sends. A batch goes to khtc/AddkhquanData with ids joined by
 * commas; a customer chosen alone goes to khtc/EditTaocan under the tchzid of a group. Tests
 * change the backend's records through couponPackagesOf, or replace answers by `data`, `answer`
 * and `screen.reply`, which has to be called before the tap that sends the request.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { couponPackagesOf } from '../../../../../backend/records/couponPackages'

const PAGE = '/pages/kehuchixuanzekehu/kehuchixuanzekehu'
const query = { tcid: 9501, tchzid: 9601 }

test('whoever stays ticked gets the package, in one group', async () => {
  const screen = await openScreen(PAGE, { as: 'sales', query })
  // Customers are ticked from the start, so a tap on a box takes one out: 13 - 1 leaves the 12 ids
  // expected below.
  expect(screen.text).toContain('已选 13')
  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  // Only looked at.
  await screen.tap('条件')
  await screen.tap('查看客户')
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  const [sent] = screen.sentTo('khtc/AddkhquanData')
  expect(sent.htids.split(',')).toHaveLength(12)
  expect(sent.htids).not.toContain('4023')
  // The package's id may be repeated in this list, so the distinct values are compared.
  expect(new Set(sent.tcids.split(','))).toEqual(new Set(['9501']))
  expect(sent.quyu).toBe('全部区域')
})

test('whoever is left out stays so when the conditions change', async () => {
  const screen = await openScreen(PAGE, { as: 'sales', query })
  await screen.tap('区域')
  await screen.tap('岳麓区')
  const name = screen.root.querySelector('article .link')!.textContent!.trim()
  // A function, so that the box is looked up in the list as it stands after each change of region.
  const box = () => screen.root.querySelector(`[aria-label="${name}"]`)!
  await screen.tap(box())
  // The filter is labelled with the region chosen last, so each round opens it by `from` and picks
  // `to`.
  for (const [from, to] of [
    ['岳麓区', '天心区'],
    ['天心区', '全部'],
  ] as const) {
    await screen.tap(from)
    await screen.tap(to)
  }
  // With all regions back in view the customer is listed again, still without a tick: 13 - 1 = 12.
  expect(box().getAttribute('aria-checked')).toBe('false')
  expect(screen.text).toContain('已选 12')
})

test('a refusal keeps the page with its ticks; without a package or customers nothing is sent', async () => {
  // No query here, so the page starts without a chosen package, and the first 确定 has nothing to
  // hand out.
  const screen = await openScreen(PAGE, { as: 'sales' })
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('保存失败，未选择套餐')
  await screen.tap('请选择套餐')
  await screen.tap('新客三连券')
  screen.reply('khtc/AddkhquanData', { code: 500, msg: '套餐已停用' })
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  expect(screen.text).toMatch(/选择客户.*已选 13.*套餐已停用/)
  // Everybody is ticked at this point, so 全选 clears the ticks. The next tap is turned down before
  // any question comes up, hence no 确定 after it.
  await screen.tap('全选')
  await screen.tap('添加到套餐', 1)
  expect(screen.text).toContain('请先勾选客户')
  // The one request is the one that the service refused; the attempts without a package and
  // without customers add none.
  expect(screen.sentTo('khtc/AddkhquanData')).toHaveLength(1)
})

test('a search leaves out nobody and brings back nobody; who got the package alone gets it once', async () => {
  const screen = await openScreen(PAGE, { as: 'sales', query: { tcid: 9501, tchzid: 9602 } })
  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  await screen.tap('搜索')
  await screen.type('店铺名称', '罗记')
  await screen.tap('确定')
  expect(screen.text).not.toContain('徐记小炒')
  await screen.tap('选择')
  await screen.tap('确定')
  expect(screen.sentTo('khtc/EditTaocan')).toMatchObject([{ tchzid: '9602', htids: '4014' }])
  // The search is labelled with its present word, so this tap opens it again to empty it.
  await screen.tap('罗记')
  await screen.type('店铺名称', '')
  await screen.tap('确定')
  // Neither the customer unticked by hand nor 4014, who has just got the package, is ticked again
  // once the search is empty: 13 - 2 = 11.
  expect(screen.text).toContain('已选 11')
})

test('without an answer nobody gets the package twice unasked', async () => {
  // The package's name comes late.
  const lost = new Set(['/drainage/GetKhTClist'])
  const screen = await openScreen(PAGE, {
    as: 'sales',
    query,
    // `delete` returns true just once for a path, so its first request gets a 502 and a repeated
    // one gets the real answer.
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  // This is no answer that the page can read, so it can't know whether the package was handed out.
  screen.reply('khtc/AddkhquanData', 'Bad gateway')
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  // Coming back online makes the page load what it lacks, here the package's name.
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(screen.text).toContain('新客三连券')
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  // What is unanswered is remembered by customer, not by request: 13 items. That is why 徐记小炒 is
  // recognised below, though a single customer goes through another call.
  expect(screen.text).toMatch(/上次没有收到“给.*的券套餐、.* 等 13 项”的结果/)
  await screen.tap('先核对')
  expect(screen.sentTo('khtc/AddkhquanData')).toHaveLength(1)
  // Nor does one of them who is chosen alone.
  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  await screen.tap('选择')
  await screen.tap('确定')
  expect(screen.text).toContain('上次没有收到“给徐记小炒(4023)的券套餐”的结果')
  await screen.tap('先核对')
  expect(screen.sentTo('khtc/EditTaocan')).toEqual([])
})

test('whoever is chosen before the packages are here gets into the record of theirs', async () => {
  const lost = new Set(['/drainage/GetKhTClist'])
  // The query names no group and the first list of packages is lost, so 9601 has to come from a
  // list that is read later.
  const screen = await openScreen(PAGE, {
    as: 'sales',
    query: { tcid: 9501 },
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  await screen.tap('选择')
  expect(screen.text).toContain('把徐记小炒加入新客三连券？')
  await screen.tap('确定')
  expect(screen.sentTo('khtc/EditTaocan')).toMatchObject([{ tchzid: '9601', htids: '4023' }])
})

test('a package that nobody has got yet gets its first customers', async () => {
  const screen = await openScreen(PAGE, { as: 'sales' })
  const { packages, groups } = couponPackagesOf(screen.backend)
  // The copy gets an id for which there is no group record. The first customer has to create that
  // record and the second has to join it, instead of starting another.
  packages.push({ ...packages[0]!, couponPackageId: 9502, packageName: '新套餐' })
  await screen.tap('请选择套餐')
  await screen.tap('新套餐')
  for (const name of ['徐记小炒', '江边鱼庄']) {
    await screen.tap(screen.root.querySelector(`[aria-label="${name}"]`)!)
    await screen.tap('选择')
    await screen.tap('确定')
  }
  const records = groups().filter(one => one.couponPackageId === 9502)
  expect(records).toMatchObject([{ htids: [4023, 4004] }])
})

test('who got one package can get another one, and the region is told by its name', async () => {
  const packages = [
    { tcid: 9501, tchzid: 9601, 套餐名称: '新客券' },
    { tcid: 9502, tchzid: 9603, 套餐名称: '老客券' },
  ]
  const data = {
    'drainage/GetKhTClist': packages,
    'khtc/EditTaocan': null,
    'khtc/AddkhquanData': null,
  }
  const screen = await openScreen(PAGE, { as: 'sales', query, data })
  await screen.tap('区域')
  await screen.tap('岳麓区')
  const row = () => screen.root.querySelector('article')!
  const lookElsewhere = async () => {
    // The taps come in pairs: open the filter by its present label, then pick. It goes to 天心区 and
    // back, so the row is listed anew.
    for (const region of ['岳麓区', '天心区', '天心区', '岳麓区']) await screen.tap(region)
  }
  await screen.tap(row().querySelector('[role=checkbox]')!)
  await lookElsewhere()
  await screen.tap('选择')
  await screen.tap('确定')
  expect(row().textContent).toMatch(/已选$/)
  await lookElsewhere()
  await screen.tap('新客券')
  await screen.tap('老客券')
  // Who was left out is not ticked for it, either.
  expect(row().textContent).toMatch(/选择 *$/)
  await screen.tap('添加到套餐', 1)
  await screen.tap('确定')
  // The filter's name is sent, where a page without a chosen region sends 全部区域.
  expect(screen.sentTo('khtc/AddkhquanData')).toMatchObject([{ quyu: '岳麓区' }])
})

test('of two packages of one name the chosen one is named, and handed out', async () => {
  const screen = await openScreen(PAGE, { as: 'sales' })
  const { packages } = couponPackagesOf(screen.backend)
  // Only the id differs from the first package, so the picker and the question have to add 编号 9502
  // to the name.
  packages.push({ ...packages[0]!, couponPackageId: 9502 })
  await screen.tap('请选择套餐')
  await screen.tap('新客三连券 编号 9502')
  await screen.tap('添加到套餐', 1)
  expect(screen.text).toContain('家客户\n新客三连券 编号 9502')
  await screen.tap('确定')
  expect(screen.sentTo('khtc/AddkhquanData')[0].tcids).toMatch(/^9502(,9502)*$/)
})

test('of two customers of one name the question tells which one gets the package', async () => {
  const rows = [4001, 4002].map(htid => ({ htid, 店铺: '沙县小吃' }))
  const screen = await openScreen(PAGE, { query, data: { 'khtc/GetKhckhlist': rows } })
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  await screen.tap('选择')
  expect(screen.text).toContain('把沙县小吃 编号 4002加入')
})
