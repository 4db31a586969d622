/*
 * Plays goods screens against a simulated backend and checks what they send, show and leave behind
 * for another role. Each test opens its own screen; where a second role has to see the result, the
 * first screen's `backend` is handed on, so that what was saved there is still known. The other
 * tests either look at the requests that filters bring about or put canned replies in `data` and
 * read the text made of them.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { customerShopsOf } from '../../../backend/records/customerShops'

test('a spec for renovated stores is told how they are restocked', async () => {
  const query = { mcid: 10_002, shid: 2001 }
  const name = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
  const screen = await openScreen(name, { as: 'supplier', query })
  await screen.tap('新增卖法')
  for (const [label, text] of Object.entries({ 数量: '4', 结算单价: '2', 原价单价: '3' }))
    await screen.type(label, text)
  await screen.tap(screen.root.querySelector('[aria-label=同时上架改造店]')!)
  await screen.tap('确定')
  expect(screen.text).toContain('请选择补货类型')
  // The first confirmation was refused for want of a restocking type, so the form is still open
  // and needs only that choice before it is confirmed again. The list of requests below holds a
  // single entry, which also proves that the refused try sent nothing.
  for (const text of ['补货类型', '供应商直送', '确定']) await screen.tap(text)
  expect(screen.sentTo('AddReplenishment')).toEqual([{ n15146Id: '10002', type: '2' }])
  const { text } = await openScreen('JiaGeTiaoZheng3', { backend: screen.backend })
  // `[^店]+` can't run past the first 店, so both counts of stores must belong to the 4斤 spec and
  // not to a later one.
  expect(text).toMatch(/ 4斤 上架 [^店]+ 3店上架 0店下架/)
})

test('a spec that companies can’t buy is offered to households alone until somebody changes that', async () => {
  const query = { mcid: 10_001, shid: 2001 }
  const page = '/pages/baihuoshangjia/huojiashezhi'
  const { backend, ...supplier } = await openScreen(page, { as: 'supplier', query })
  await supplier.tap('新增卖法')
  await supplier.type('数量', '4')
  await supplier.tap(supplier.root.querySelector('[aria-label=企业可购]')!)
  await supplier.tap('确定')
  const manager = await openScreen('JiaGeTiaoZheng3', { backend })
  await manager.tap('更多', 1)
  expect(manager.text).toMatch(/改为餐馆售卖 取消家庭售卖/)
  // Opens the detail page anew for each question, because a page that is already open wouldn't
  // show what has changed in the backend since.
  const isOffered = async (as: 'restaurant' | 'member') => {
    const asked = { as, backend, query: { mcid: '10001' } }
    return (await openScreen('/pages/index/shangpinxiangqing', asked)).text.includes('4斤')
  }
  expect([await isOffered('restaurant'), await isOffered('member')]).toEqual([false, true])
  // The same people order for their home, too.
  for (const one of customerShopsOf(backend).bindings) one.current = one.htid === 4012
  // The spec itself is untouched; only the binding that counts as current has changed, and the
  // answer has to change with it.
  expect(await isOffered('restaurant')).toBe(true)
})

test('listings of three months are asked for from midnight to midnight', async () => {
  const screen = await openScreen('goodsreview')
  for (const text of ['筛选', '更多筛选', '近3个月']) await screen.tap(text)
  // Only the latest request counts, since the list may have been asked for before the filter was
  // set. The dates are literals and match only while the screen takes the same day for today.
  expect(screen.sentTo('FreshFoodReview/GetAllN15069CPshenhe').at(-1)).toMatchObject({
    startTime: '2026-09-22 00:00:00',
    endTime: '2026-12-22 23:59:59',
  })
})

test('goods that are chosen together show from what to what their specs cost', async () => {
  // The dearer spec comes first on purpose: 5 and 3 must become 3.00~5.00, and 6 and 4 must become
  // 4.00~6.00, whatever their order.
  const priceVoList = [
    { cphtid: 1, ydvipPrice: 5, ydyuanjia: 6 },
    { cphtid: 2, ydvipPrice: 3, ydyuanjia: 4 },
  ]
  const data = {
    'business/productpricelistnew240604': [{ mcid: 1, name: '菜心', state: 1, priceVoList }],
  }
  const screen = await openScreen('/pages/goodsshelves/shelvesbatch', { as: 'supplier', data })
  expect(screen.text).toContain('会员价 ￥3.00~5.00 原价 ￥4.00~6.00')
})

// Editing needs both industry 2 and at least one spec; the second and third rows each lack one of
// the two.
test.each([
  [2, true, [{ cphtid: 1 }]],
  [2, false, []],
  [1, false, [{ cphtid: 1 }]],
])('a merchant of industry %i edits dishes on the shelf: %s', async (industryNum, can, specs) => {
  const data = {
    'goods/getmerbelongindustry/2001': { industryNum },
    'business/productpricelistnew240604': [{ mcid: 1, name: '菜心', state: 1, priceVoList: specs }],
  }
  const screen = await openScreen('goodsshelvesnew', { as: 'supplier', data })
  await screen.tap('更多')
  expect(screen.text.includes('编辑餐品')).toBe(can)
})

test('another big class takes the small one back', async () => {
  const screen = await openScreen('xiajiaguanli')
  for (const text of ['大类', '叶菜类', '小类']) await screen.tap(text)
  const [, small] = screen.root.querySelectorAll('.van-dropdown-item:last-child .van-cell')
  await screen.tap(small!)
  await screen.tap('搜索')
  for (const text of ['叶菜类', '根茎类', '搜索']) await screen.tap(text)
  const asked = screen.sentTo('admin/goods/offList')
  // Exactly two requests, one for each search: choosing a class must not ask by itself. The second
  // has an empty `xlid`, because the small class belonged to the big one that was replaced.
  expect(asked.map(({ xlid }) => xlid !== '')).toEqual([true, false])
})
