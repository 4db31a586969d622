/*
 * Drives the screens for shelves, numbered places and counting times, and compares what they show
 * with what they send and with the records behind them. Many tests let a colleague step in: once a
 * screen has loaded, a record or a reply is changed behind its back, and the next tap must bring a
 * question or a message instead of silently overwriting. The order therefore matters: open first,
 * change then, tap last. Passing one screen's backend to another lets the second see what the
 * first has done.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, topPage } from '@/common/navigation'
import { storeCalls } from '@/common/requests'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { changeShelves } from './shelves'

const page = '/pages/xuanshopingshezhi/xuanshopingshezhi'
const shelf = { hjid: 701, hjbh: 'D1', wzsl: 0 }

test('goods out of sight are placed only by name, and places are emptied only where there is one', async () => {
  const query = { titles: '批量选择', tydId: 6001, toubuQuyu: shelf }
  const screen = await openScreen(page, { as: 'store', query })
  await screen.tap('1. 金健长粒香大米 5kg')
  await screen.tap('确定')
  await screen.tap('取消')
  // Another class takes the chosen rice out of sight while it stays chosen, so the question has to
  // name it.
  await screen.tap('鲜肉')
  await screen.tap('确定')
  expect(screen.text).toContain('包括其他列表里的 金健长粒香大米 5kg')
  await screen.tap('取消')
  // Both questions were cancelled, so nothing may have been placed.
  expect(screen.sentTo('productSpace/positions')).toEqual([])
  await screen.tap('已选 1')
  await screen.tap('只保留当前列表里的')

  const rows = [
    { name: '有位置', htqkcpId: 1, hjwzbh: '3', hjwzdpId: 11 },
    { name: '没位置', htqkcpId: 2, hjwzbh: '', hjwzdpId: '' },
  ]
  // From here on the list gets these rows, one with a place and a link to it, one with neither.
  screen.reply('productSpace/details', { code: 200, data: rows })
  await screen.tap('调味')
  await screen.tap('全选')
  // A colleague has placed the other one meanwhile.
  const placed = { ...rows[1], hjwzbh: '7', hjwzdpId: 12 }
  // The reply changes after the list was loaded. That the question below counts 2 goods with a
  // place shows that it goes by the newer rows; the loaded ones would give 1.
  screen.reply('productSpace/details', { code: 200, data: [rows[0], placed] })
  await screen.tap('确定')
  expect(screen.text).toContain('其中 2 种已有位置号，会换到【D1】的空位：有位置、没位置')
  await screen.tap('取消')
  await screen.tap('置空')
  // The page has a 确定 of its own, so index 1 reaches the one of the question.
  await screen.tap('确定', 1)
  // Only link 11 goes out. The other goods had no place when they were listed, and the 12 they
  // have got since is left alone.
  expect(screen.sentTo('productSpace/deleteLocation')).toEqual([{ hjwzdpId: [11] }])
})

test('a shelf is added, and two goods are placed on it', async () => {
  const screen = await openScreen('shezhiweizhihao', { as: 'manager' })
  await screen.tap('河畔自助店')
  await screen.tap('新增区域')
  await screen.tap('添加')
  // Nothing is ticked yet, so the tap gives only this hint; the single call expected below proves
  // that it sent none.
  expect(screen.text).toContain('未选择区域')
  await screen.tap('【D1】')
  await screen.tap('添加')
  // xlId is empty because the shelf is added for the store itself and not for one of its classes.
  expect(screen.sentTo('productSpace/inserts')).toEqual([{ hjIds: [701], tydId: 6001, xlId: '' }])
  await screen.tap('【D1】 0/32')
  await screen.tap('批量选择')
  expect(screen.text).toContain('河畔自助店 【D1】')
  await screen.tap('1. 金健长粒香大米 5kg')
  await screen.tap('2. 金健长粒香大米 10kg')
  await screen.tap('确定')
  await screen.tap('确定', 1)
  // Placing the goods leads on to the page of the shelf, which counts both of them.
  expect(topPage.value!.address).toBe('/pages/chakanweizhihao/chakanweizhihao')
  expect(screen.text).toContain('【D1】2/32')

  await screen.tap(screen.root.querySelector('[aria-label=删除]')!)
  await screen.tap('确定')
  expect(screen.text).toContain('【D1】1/32')
  await goBack()
  // goBack is called past the screen helper, so the page needs time to settle before its text is
  // read.
  await screen.settle()
  // The page underneath was left at 0/32 and must show the new count on return.
  expect(screen.text).toContain('【D1】 1/32')

  // They are still kept as what they were, new ones as what they are, and once the shelf is gone it is none for their
  // class either.
  const { backend } = screen
  // Goods of the store that lie on no shelf yet, so that placing them is a change.
  const fresh = storeGoodsOf(backend).all.find(one => one.storeId === 6001 && !one.hjId)!
  const positions = [{ cpId: fresh.n000069 }]
  // This goes straight to the backend without a screen; the count opened next shares that backend
  // and sees the result.
  await storeCalls.post('productSpace/positions', { tydId: 6001, hjId: 701, hjbh: 'D1', positions })
  const count = await openScreen('Inventorypandian', { as: 'store', backend })
  expect(count.text).toContain('蔬菜 (7)')
  expect(count.text).toContain('粮油 (51)')
  expect(count.text).not.toContain('端架')
  const query = { tydId: 6001 }
  // Opened anew for each look, so the text comes from the backend as it is then and not from an
  // earlier page.
  const classes = () =>
    openScreen('/pages/fenleishezhiquyu/fenleishezhiquyu', { as: 'store', backend, query })
  await changeShelves('inserts', { tydId: 6001, place: '粮油', xlId: 680 }, [shelf])
  expect((await classes()).text).toContain('【D1】')
  // Without xlId the shelf is taken from the store as a whole, and the class that kept it must
  // lose it as well.
  await changeShelves('deletes', { tydId: 6001, place: '河畔自助店' }, [shelf])
  expect((await classes()).text).not.toContain('【D1】')
})

test('a store that has left the list of those without shelves after a lost answer still gets them', async () => {
  // Only the first insert loses its answer; later calls get theirs.
  let lost = false
  const screen = await openScreen('shezhiweizhihao', {
    as: 'manager',
    answer(response, path) {
      if (lost || !path.endsWith('productSpace/inserts')) return response
      lost = true
      // The response exists already, so the shelf has been added; the error is what fetch throws
      // when the network fails.
      throw new TypeError('Failed to fetch')
    },
  })
  await screen.tap('只看未设置')
  await screen.tap(screen.root.querySelector('article .store')!)
  await screen.tap('新增区域')
  await screen.tap('【D1】')
  await screen.tap('添加')
  // The store has a shelf now and drops out of the filtered list, yet the open form must still
  // know which store it is for.
  expect(screen.root.querySelector('article .store')).toBeNull()
  await screen.tap('添加')
  // The quoted text is the `once` entry that changeShelves builds from the store's name, 新增区域 and
  // the label of the shelf.
  expect(screen.text).toContain('上次没有收到“青禾联营店新增区域D1”的结果')
})

test('goods that a colleague has moved meanwhile lose their new place only after a question', async () => {
  const query = { titles: '设置位置号', tydId: 6001, toubuQuyu: [shelf] }
  const screen = await openScreen(page, { as: 'store', query })
  const goods = storeGoodsOf(screen.backend)
  const moved = goods.at(6001).find(({ place }) => place)!
  const name = `${moved.name} ${moved.spec}`
  await screen.tap(
    [...screen.root.querySelectorAll('.what')].find(one => one.textContent!.includes(name))!,
  )
  // Changed after the goods was opened, so the screen still holds the old place.
  moved.place = 'Z'
  await screen.tap('置空')
  expect(screen.text).toContain(`${name}刚被改为 Z，仍改为 空 吗？`)
  await screen.tap('取消')
  expect(moved.place).toBe('Z')

  // The name of a shelf begins with its label, and the part before the first space is what the
  // page expects as hjbh.
  const { hjId, hjmc } = goods.shelves.find(({ hjId }) => hjId === moved.hjId)!
  moved.place = '1'
  const area = { hjid: hjId, hjbh: hjmc.split(' ')[0], wzsl: 1 }
  const places = await openScreen('/pages/chakanweizhihao/chakanweizhihao', {
    as: 'store',
    query: { tydId: 6001, weizhijihe: [area], dangqian: area },
  })
  // Looked up in the backend of the second screen, because that is the one its taps reach.
  const there = storeGoodsOf(places.backend)
    .at(6001)
    .find(one => one.hjId === hjId && one.place === '1')!
  // The goods leaves place 1 after the page has listed it there. Deleting by the stale list would
  // wipe out Z, so the tap must end in a message.
  there.place = 'Z'
  await places.tap(places.root.querySelector('[aria-label=删除]')!)
  expect(places.text).toContain('已不在 1 号位')
  expect(there.place).toBe('Z')
})

test('the tapped goods gets the number that is chosen for it', async () => {
  const query = { titles: '设置位置号', tydId: 6001, toubuQuyu: [shelf] }
  const screen = await openScreen(page, { as: 'store', query })
  const numbers = () =>
    [...screen.root.querySelectorAll('[aria-label$=的位置号]')].map(one => one.textContent)
  const before = numbers()
  await screen.tap(screen.root.querySelectorAll('[aria-label$=的位置号]')[1]!)
  // Taken places are disabled, so this picks the first free one.
  await screen.tap(screen.root.querySelector('.slots button:not(:disabled)')!)
  await screen.tap([...screen.root.querySelectorAll('.sheet .van-button')].at(-1)!)
  // Gives the positions whose text has changed: 3, 4, 5 turned into 3, 9, 5 yields [1], so the
  // second goods alone may change.
  const changed = numbers().flatMap((text, place) => (text === before[place] ? [] : place))
  expect(changed).toEqual([1])
})

/** Taps a button, or holds it for so many milliseconds. */
async function press(screen: OpenedScreen, text: string, milliseconds = 0) {
  const buttons = [...screen.root.querySelectorAll('button')]
  // The first button containing the text wins, so the text must not occur in an earlier one.
  const button = buttons.find(({ textContent }) => textContent!.includes(text))!
  button.dispatchEvent(new Event('pointerdown'))
  await screen.wait(milliseconds)
  button.dispatchEvent(new Event('pointerup'))
  // The click follows a hold too, as it does in a browser, so a long press must not count as a tap
  // as well.
  await screen.tap(button)
}

test('a long press on a store copies its shelves, and of another one the ticked shelf goes', async () => {
  const screen = await openScreen('shezhiweizhihao')
  const shelves = () =>
    [...screen.root.querySelectorAll('article .store .detail')].map(one => one.textContent!.trim())
  expect(shelves()).toEqual(['6 个区域', '6 个区域', '未设置'])
  await press(screen, '河畔自助店', 600)
  // The copied store offers no paste onto itself, so index 1 is the third store, the one without
  // shelves.
  await screen.tap('粘贴“河畔自助店”的区域', 1)
  await screen.tap('确定')
  expect(shelves()).toEqual(['6 个区域', '6 个区域', '6 个区域'])

  await press(screen, '麓谷自助店')
  // The match gives the whole label to tap later, and the number of places taken on A1.
  const [shelf, taken] = /【A1】 (\d+)\/32/.exec(screen.text)!
  await screen.tap('删除区域')
  await screen.tap(shelf, 1)
  await screen.tap('【C2】 3/32', 1)
  // A colleague has placed another one there meanwhile.
  const goods = storeGoodsOf(screen.backend)
  const { hjId: A1 } = goods.shelves.find(({ hjmc }) => hjmc.startsWith('A1'))!
  const free = goods.at(6002).find(({ hjId, place }) => hjId === A1 && !place)!
  // One more place on A1 is taken after the page has shown its count.
  free.place = '32'
  await screen.tap('删除')
  // The 4 is made of the 3 on C2 and the one just placed on A1; with 5 on A1 before, the question
  // says 9.
  expect(screen.text).toContain(
    `从“麓谷自助店”删除【C2】【A1】吗？上面 ${Number(taken) + 4} 个商品的位置号会一起删除`,
  )
  await screen.tap('取消')
  // A second tap unticks A1, so only C2 is deleted and 6 shelves become 5.
  await screen.tap(shelf, 1)
  await screen.tap('删除')
  await screen.tap('确定')
  expect(shelves()).toEqual(['6 个区域', '5 个区域', '6 个区域'])
})

test('pasting onto a store without shelves counts those that it has got meanwhile', async () => {
  const screen = await openScreen('shezhiweizhihao')
  await press(screen, '河畔自助店', 600)
  await screen.tap('只看未设置')
  // The store is still listed as unset when it gets D1, so the question must count its shelves
  // afresh.
  await changeShelves('inserts', { tydId: 6003, place: '青禾联营店' }, [shelf])
  await screen.tap('粘贴“河畔自助店”的区域')
  expect(screen.text).toContain('它已有 1 个区域，可能会被替换')
})

test('a long press on a class copies its counting times to the one that is tapped then', async () => {
  const screen = await openScreen('pandianshijian')
  await press(screen, '叶菜类', 600)
  await press(screen, '豆制品')
  // 菌菇类 is still without times, so the copy went to the tapped class alone.
  expect(screen.text).toContain('菌菇类 请选择 ~ 请选择 豆制品 06:00:00 ~ 09:30:00')
})

test('a tap on a class that has other times replaces them only after a question', async () => {
  const window = { beginTime: '06:00:00', endTime: '08:00:00', flag: 100 }
  const screen = await openScreen('pandianshijian', {
    data: {
      'offline/param/inventoryTime': [
        { ...window, bigCateId: 1, bigCategory: '蔬菜' },
        { ...window, bigCateId: 2, bigCategory: '粮油', endTime: '09:00:00' },
      ],
    },
  })
  await press(screen, '蔬菜', 600)
  await press(screen, '粮油')
  // Old times come first, then the copied ones; they differ only in the end.
  expect(screen.text).toContain('粮油的盘点时间由 06:00:00~09:00:00 换成 06:00:00~08:00:00 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('offline/param/updateInventoryTime')).toEqual([])
})
