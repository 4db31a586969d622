/*
 * Drives the supplier's screens for specs, prices and shelf state through taps and typing, against
 * a backend whose records a test can read and change. Most checks look at three places: the text
 * on the screen, the requests that sentTo lists by address, and the records or what buyers are
 * offered. A colleague's change is played by writing to a record after the screen has loaded, so
 * the order of typing, writing and saving decides what a test proves. An empty sentTo shows that a
 * refusal or a cancelled question stopped the save.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { priceTerms } from '../../../backend/records/priceTerms'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

/**
 * A goods that isn't offered at all reads as one without specs, so a caller needn't tell the two
 * apart.
 */
const offered = (screen: Awaited<ReturnType<typeof openScreen>>, mcid: number) =>
  screen.backend.shop.offered(1).find(goods => goods.mcid === mcid)?.specs ?? []

test('a new spec costs what its units come to; off the shelf, nobody can order it', async () => {
  const screen = await openScreen('goodsshelvesnew', { as: 'supplier' })
  // The first one of the list.
  const { mcid } = screen.backend.shop.goods.find(({ name }) => name === '西兰花 通货')!
  await openPage('/pages/shanghu/HuoJiaGuanLi/huojiashezhi', { mcid, shid: 2001 })
  await screen.settle()
  await screen.tap('新增卖法')
  await screen.type('数量', '4')
  await screen.type('结算单价', '2.5')
  // Points equal to the settlement price: 2.5 against 2.5 must be refused further down, as they
  // have to be less. Emptied, they no longer stand in the way.
  await screen.type('积分', '2.5')
  await screen.tap('确定')
  expect(screen.text).toContain('请输入正确原价')
  await screen.type('原价单价', '2.6')
  expect(screen.text).toContain('会员价 2.80元 高于原价 2.60元')
  await screen.type('原价单价', '3')
  expect(screen.text).not.toContain('高于原价')
  await screen.tap('确定')
  expect(screen.text).toContain('积分必须小于结算价')
  await screen.type('积分', '')
  await screen.tap('确定')
  // Unit prices are typed, but totals are sent: 4 × 2.5 gives 10.00 and 4 × 3 gives 12.00. The
  // type 1 is the small unit, here 斤.
  expect(screen.sentTo('business/addGoodsnew')).toMatchObject([
    { cpmcid: mcid, mflx: 1, danwei: '斤', num: '4', price: '10.00', yuanjia: '12.00' },
  ])
  expect(offered(screen, mcid).map(({ smsl }) => smsl)).toContain(4)

  await screen.tap('￥10.00 改')
  // 12.5 is above the original price of 12.00. At once that is refused outright; for the next day,
  // below, the same figures lead to a question that can be confirmed.
  await screen.type('结算价/4斤', '12.5')
  await screen.tap('保存', 2)
  expect(screen.text).toContain('原价不能小于结算价')
  expect(screen.sentTo('business/productpricedonewshop240203')).toEqual([])
  // Both prices may rise overnight.
  await screen.tap(screen.root.querySelector('[aria-label=次日生效]')!)
  await screen.tap('保存', 2)
  expect(screen.text).toContain('结算价 12.50元 高于原价 12.00元')
  await screen.tap('确定')
  expect(screen.sentTo('business/productpricedonewshop240203')).toMatchObject([{ type: 2 }])

  // The label names the switch and not what a tap does: this spec is on the shelf, so the tap
  // takes it off.
  await screen.tap(screen.root.querySelector('[aria-label="4斤上架"]')!)
  expect(offered(screen, mcid).map(({ smsl }) => smsl)).not.toContain(4)
  // The list has been asked for once so far, before the spec existed. What it shows after going
  // back must therefore have been brought up to date since. The goods itself stays on the shelf,
  // with one spec off it.
  expect(screen.sentTo('business/productpricelistnew240604')).toHaveLength(1)
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('4斤 已下架 上架')
  expect(screen.text).toContain('西兰花 通货 已上架')
})

test('what was ticked under another filter is not touched', async () => {
  const screen = await openScreen('/pages/goodsshelves/shelvesbatch', { as: 'supplier' })
  // Looked up anew at each call, because another filter puts other rows on the screen.
  const rows = () => [...screen.root.querySelectorAll('article')]
  for (const row of rows().slice(0, 3)) await screen.tap(row)
  expect(screen.text).toContain('已选 3')
  await screen.tap('全部 213')
  await screen.tap(/已上架 \d+/.exec(screen.text)![0])
  await screen.tap('下架')
  // The three ticks from before the filter no longer count, so there is nothing to take off the
  // shelf yet.
  expect(screen.text).toContain('请先选择产品')
  for (const row of rows().slice(0, 2)) await screen.tap(row)
  await screen.tap('下架')
  await screen.tap('确定')
  const [{ mcidList, type }] = screen.sentTo('business/dostateN15146')
  // Two goods and not five: those ticked under the former filter must not travel along. The type 2
  // takes goods off the shelf.
  expect([mcidList.length, type]).toEqual([2, 2])
  for (const mcid of mcidList) expect(offered(screen, mcid)).toEqual([])
})

test('a spec without prices gets one after the other, and buyers see its special offer', async () => {
  const screen = await openScreen('goodsshelvesnew', { as: 'supplier' })
  const { mcid, specs } = screen.backend.shop.goods.find(({ name }) => name === '西兰花 通货')!
  const [spec] = specs
  // The spec starts off the shelf and without any price. The settlement price is kept in a record
  // of its own, so it has to be emptied separately.
  Object.assign(spec!, { prices: { member: 0, original: 0, purchase: 0 }, state: 2 })
  priceTerms(screen.backend).of(screen.backend.shop.goods[0]!, spec!).settlement = 0
  await openPage('/pages/shanghu/HuoJiaGuanLi/huojiashezhi', { mcid, shid: 2001 })
  await screen.settle()
  await screen.tap(screen.root.querySelector('[aria-label="5斤上架"]')!)
  expect(screen.text).toContain('请先设置价格')
  // The order matters for the texts: at first both prices read ￥0.00 and the settlement price
  // comes first; once it is 20, the one ￥0.00 left is the original price. A price that is still 0
  // doesn't speak against the other.
  for (const [price, yuan] of Object.entries({ '结算价/5斤': '20', '原价/5斤': '30' })) {
    await screen.tap('￥0.00 改')
    await screen.type(price, yuan)
    await screen.tap('保存', 2)
  }
  await screen.tap('活动设置')
  await screen.tap('特惠价')
  await screen.type('特惠价', '3.6')
  await screen.tap('确定')
  await screen.tap('确定')
  // 3.6 is typed for one 斤, so 5斤 come to 18 yuan, which the record holds in thousandths as
  // 18_000.
  expect(spec).toMatchObject({ offer: { price: 18_000 } })
  expect(screen.sentTo('business/sethd')).toMatchObject([{ num: '1' }])

  // Members, whose price follows the settlement price, would pay more than everybody else.
  await screen.tap('￥30.00 改')
  // 21 is still above the settlement price of 20, so nothing is refused as a loss. The member
  // price of 22.40 is what raises the question.
  await screen.type('原价/5斤', '21')
  await screen.tap('保存', 2)
  expect(screen.text).toContain('会员价 22.40元 高于原价 21.00元')
  await screen.tap('取消')
  // The one request is that of the 30 yuan saved earlier; the cancelled 21 sent none.
  expect(screen.sentTo('business/shopFhyPriceUpdateByN15069')).toHaveLength(1)
})

test('whoever raises only the settlement price reads that members would pay more than others', async () => {
  const query = { mcid: 10_040, shid: 2001 }
  const address = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
  const screen = await openScreen(address, { as: 'supplier', query })
  await screen.tap(screen.root.querySelector('.figures .link')!)
  // 18 stays below the original price of 19.27, so the check for a loss passes and the question
  // about members is the one that must stop the save.
  await screen.type('结算价/5斤', '18')
  await screen.tap('保存', 2)
  expect(screen.text).toContain('会员价 20.15元 高于原价 19.27元')
  await screen.tap('取消')
  expect(screen.sentTo('business/productpricedonewshop240203')).toEqual([])
})

test('a settlement price that a colleague has just set is replaced only after a question', async () => {
  const query = { mcid: 10_002, shid: 2001 }
  const address = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
  const screen = await openScreen(address, { as: 'supplier', query })
  const goods = screen.backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
  await screen.type('改造店结算价', '9')
  // Written after the 9 was typed, so that field now rests on a figure that is out of date. It is
  // asked about at the very end.
  supplierGoodsOf(screen.backend).of(goods).gzdjiesuanjia = 8
  await screen.tap(screen.root.querySelector('.figures .link')!)
  await screen.type('结算价/5斤', '1.23')
  const terms = priceTerms(screen.backend).of(goods, goods.specs[0]!)
  Object.assign(terms, { settlement: 1.11, subsidy: 0.3 })
  await screen.tap('保存', 2)
  expect(screen.text).toContain('刚被改为 1.11，仍改为 1.23 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('business/productpricedonewshop240203')).toEqual([])
  // Cancelling settles nothing: the same save has to ask again before it may replace the price.
  await screen.tap('保存', 2)
  await screen.tap('确定')
  // The colleague's subsidy of 0.3 survives, so saving must not write back the other figures as
  // they were loaded.
  expect(terms).toMatchObject({ settlement: 1.23, subsidy: 0.3 })
  // What was typed beside it is still there.
  await screen.tap('保存')
  expect(screen.text).toContain('改造店结算价刚被改为 8，仍改为 9 吗？')
})

test.each([false, true])(
  'so are the prices that are changed together; typed before the app was closed: %s',
  async isOld => {
    const address = '/pages/goodsshelves/salesspecifications'
    const query = { mcid: 10_002 }
    const screen = await openScreen(address, { as: 'supplier', query })
    const goods = screen.backend.shop.goods.find(({ mcid }) => mcid === 10_002)!
    const [input] = screen.root.querySelectorAll<HTMLInputElement>('article input')
    input!.value = '1.23'
    // Setting the value by script fires no events, so both that a field may listen to are sent by
    // hand.
    for (const type of ['input', 'change']) input!.dispatchEvent(new Event(type))
    await screen.settle()
    const terms = priceTerms(screen.backend).of(goods, goods.specs[0]!)
    Object.assign(terms, { settlement: 1.11, subsidy: 0.3 })
    if (isOld) {
      // The reopened screen loads 1.11 as the current price. The question can still come only if
      // the draft has kept the price that the typing started from.
      await relaunch(address, query)
      await screen.settle()
      await screen.tap('继续填写')
    }
    await screen.tap('保存（1）')
    expect(screen.text).toContain('结算价刚被改为 1.11，仍改为 1.23 吗？')
    await screen.tap('取消')
    await screen.tap('保存（1）')
    await screen.tap('确定')
    expect(terms).toMatchObject({ settlement: 1.23, subsidy: 0.3 })
  },
)

test('the goods that is named in the question is deleted', async () => {
  const screen = await openScreen('goodsshelvesnew', { as: 'supplier' })
  // Taken before the deletion, so that goods which were deleted from the start can't be mistaken
  // for the one deleted here.
  const own = screen.backend.shop.goods.filter(({ shid, deleted }) => shid === 2001 && !deleted)
  const named = screen.root.querySelectorAll('article .name')[1]!.textContent
  // Places count from 0, so this button belongs to the same row as the name read above.
  await screen.tap('更多', 1)
  await screen.tap('删除')
  expect(screen.text).toContain(`确定删除${named}(5斤、10斤)吗？`)
  await screen.tap('确定')
  const gone = own.filter(({ deleted }) => deleted)
  expect(gone.map(({ name }) => name)).toEqual([named])
})

test('who has searched all goods isn’t sent on to other classes', async () => {
  const screen = await openScreen('goodsshelvesnew', { as: 'supplier' })
  await screen.type('搜索商品名称', '榴莲')
  const field = screen.root.querySelector('input[type=search]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter', keyCode: 13, bubbles: true }))
  await screen.settle()
  expect(screen.text).toContain('没有找到商品')
  // With a state chosen, goods may be hidden by the filter, so here the hint to look elsewhere
  // makes sense.
  await screen.tap('已下架(8)')
  expect(screen.text).toContain('看看其他分类和状态')
})
