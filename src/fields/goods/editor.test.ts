/*
 * Opens the screens on which a supplier edits an existing goods, and reads and changes the records
 * of the backend behind them directly. A typical test opens a screen, types, lets something change
 * behind its back, and then saves. The change comes through `records` or through an `answer` hook
 * that replaces a reply. What counts at the end is the request that went out, the record that
 * results, or what the screen shows. Flags such as `lost`, `missing` and `isLost` are flipped
 * between two taps, so their place in the sequence matters.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

test('an attribute that its class has lost meanwhile takes no other one along', async () => {
  let lost = false
  const screen = await openScreen('goodsshelvesnew', {
    as: 'supplier',
    async answer(response, path) {
      // Replies pass untouched until `lost` is set, so the editor first loads all attributes and
      // only the readings after that miss the first one.
      if (!lost || !path.endsWith('goods/shuxing')) return response
      const { list, ...reply } = await response.json()
      return Response.json({ ...reply, list: list.slice(1) })
    },
  })
  const goods = screen.backend.shop.goods.filter(({ shid }) => shid === 2001)[1]!
  await openPage('/pages/goodsshelves/basicinformation', { cpid: goods.mcid })
  await screen.settle()
  await screen.tap('完善资料')
  await screen.type('口感', '脆嫩')
  await screen.type('商品介绍', '当天采摘')
  lost = true
  await screen.tap('保存')
  const [sent] = screen.sentTo('goods/shuxingxiugai').map(Object.values)
  // 口感, typed above, is attribute 1, the one that has gone. Only 2, 3 and 4 may go out, and the
  // last must still carry the text of 商品介绍. Values matched by position would slip onto a
  // neighbour.
  expect(sent.map(({ shuxingid }: { shuxingid: number }) => shuxingid)).toEqual([2, 3, 4])
  expect(sent.at(-1)).toMatchObject({ shuxingzhi: '当天采摘' })
})

test('a goods that a colleague has moved to another big class keeps its grade', async () => {
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
  })
  const records = supplierGoodsOf(screen.backend)
  const goods = records.find(10_002)
  await screen.type('重量', '7')
  // Written after the screen has read the goods, so the editor still holds the old class and grade
  // when it saves.
  records.write(goods, { dlid: 12, xlid: 120, pinji: 2473 })
  await screen.tap('保存')
  await screen.tap('保存')
  // The weight is what was typed here, the grade what the colleague set. Sending back the grade
  // that was first read would overwrite 2473.
  expect(records.of(goods)).toMatchObject({ zl: 7, pinji: 2473 })
})

test('the editor of a goods keeps what is typed behind its tabs, and deletes a picture without a number', async () => {
  let told = 0
  const screen = await openScreen('goodsshelvesnew', {
    as: 'supplier',
    answer(response, path) {
      // Refuses a check that comes less than 1000 ms after one that passed. A refused one does not
      // extend the time, because `told` is set only on passing: after a pass at 0, a check at 400
      // fails and one at 1000 passes.
      if (path !== '/goods/check') return response
      // What the picture goes back with is what it has just been compared with.
      if (Date.now() - told < 1000)
        return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
      told = Date.now()
      return response
    },
  })
  const goods = screen.backend.shop.goods.filter(({ shid }) => shid === 2001)[1]!
  goods.specs = []
  const records = supplierGoodsOf(screen.backend)
  records.addPicture(goods, 2, '🥦')
  // Reads the record anew at each call. The empty list drops pictures of another kind, so
  // filtering and mapping are one step.
  const shown = (kind: number) =>
    records.of(goods).pictures.flatMap(one => (one.paramType === kind ? one.img : []))
  // Taken after the second picture of kind 2 was added, but keeps only the first of that kind,
  // which is the state expected once the added one is deleted.
  const before = [shown(2)[0], shown(3)]
  await openPage('/pages/goodsshelves/basicinformation', { cpid: goods.mcid })
  await screen.settle()
  await screen.type('商品名称', '上海青 精品')
  await screen.tap('新增')
  await screen.type('品牌名称', '河谷')
  await screen.tap('确定')
  await screen.tap('完善资料')
  await screen.type('口感', '脆嫩')
  await screen.tap('图片上传')
  await screen.wait(1000)
  const banners = [...screen.root.querySelectorAll('.pictures')].find(one =>
    one.textContent!.includes('详情主图'),
  )!
  // Index 1 is the second picture in this group, the one added above, and the question that
  // follows names it as 第2张.
  await screen.tap(banners.querySelectorAll('[aria-label=删除]')[1]!)
  expect(screen.text).toContain('主图第2张')
  await screen.tap('确定')
  // Longer than the 1000 ms for which the hook refuses a repeated check, so a later try can pass.
  await screen.wait(3000)
  // Spreading kind 2 makes its number count, too: a picture left over would lengthen the list, and
  // a wrong deletion would change its first entry.
  expect([...shown(2), shown(3)]).toEqual(before)

  await screen.tap('完善资料')
  await screen.type('商品介绍', '当天采摘')
  const { attributes } = records.of(goods)
  // A colleague is at it, too.
  attributes.set(3, { text: '0-5', id: -1 })
  await screen.tap('保存')
  // Attribute 3 was changed behind the editor and not touched in it, so saving 口感 must not write
  // back the older value of 3.
  expect([1, 3].map(id => attributes.get(id)?.text)).toEqual(['脆嫩', '0-5'])
  // Changes the same field a second time without reopening the page, so a value that has just been
  // saved must be open to another change.
  await screen.type('口感', '清甜爽脆')
  await screen.tap('保存')
  expect(attributes.get(1)?.text).toBe('清甜爽脆')
  await screen.tap('基础资料', 1)
  await screen.tap('保存')
  await screen.wait(1000)
  // The name was typed before the other tabs were opened, so it arrives only if the first tab has
  // kept its draft meanwhile.
  expect(goods.name).toBe('上海青 精品')
})

// `toEqual` treats an undefined field like an absent one. An empty object therefore means that
// none of the three fields is sent, while an empty `ggid` means that it is sent without a value.
test.each([
  [
    '/pages/shanghu/HuoJiaGuanLi/shangpinxinxi',
    { sfby: '100', productDescription: '', ggid: '801' },
  ],
  // This goods may not change its spec model any more.
  ['/pages/baihuoshangjia/shangpinxinxi', { ggid: '' }],
  ['shangpinxinxi', {}],
  ['/pages/shezhiguanjianzi/gaunjianzishangpinxinxi', {}],
])('%s sends of delivery, description and spec model %o', async (name, own) => {
  const id = 10_002
  // The same number is given as `id`, as `info` and in `commit`, so that one setup serves all four
  // screens.
  const query = { id, info: id }
  const commit = { huojiaindexId: id }
  const screen = await openScreen(name, { as: 'supplier', query, commit })
  await screen.tap('保存')
  const [{ sfby, productDescription, ggid }] = screen.sentTo('goods/updatecp')
  expect({ sfby, productDescription, ggid }).toEqual(own)
})

test('the name of a goods is shown with its brand while it is typed, and once it is stored', async () => {
  const query = { id: 10_002 }
  const page = '/pages/shanghu/HuoJiaGuanLi/shangpinxinxi'
  const screen = await openScreen(page, { as: 'supplier', query })
  // Looks the field up at each call, so it reads the value shown now even if the form was drawn
  // again.
  const preview = () =>
    [...screen.root.querySelectorAll('.van-field')]
      .find(field => field.textContent!.includes('名称预览'))!
      .querySelector('input')!.value
  expect(preview()).toBe('青禾 小白菜')
  await screen.type('商品名称', '鸡毛菜')
  expect(preview()).toBe('青禾 鸡毛菜')
  await screen.tap('保存')
  await screen.wait(1000)
  // After the save the brand must still stand there once, and not be put before a name that
  // already has it.
  expect(preview()).toBe('青禾 鸡毛菜')
})

test('buyers read what the supplier has saved of a goods, and find it by its keyword', async () => {
  const supplier = await openScreen('/pages/baihuoshangjia/shangpinxinxi', {
    as: 'supplier',
    query: { id: 10_002 },
  })
  const { backend } = supplier
  const records = supplierGoodsOf(backend)
  const goods = records.find(10_002)
  // Changed while the editor is open. The model that is read after all the saves shows that none
  // of them has put an older one back.
  records.write(goods, { ggxh: 803 })
  await supplier.type('关键字', '鸡毛菜')
  for (const text of ['冷冻', '保存', '完善资料']) await supplier.tap(text)
  await supplier.type('口感', '脆嫩')
  await supplier.type('商品介绍', '当天采摘')
  for (const text of ['保存', '图片上传']) await supplier.tap(text)
  await supplier.tap(supplier.root.querySelector('[aria-label=添加图片]')!)
  await supplier.tap('从相册选择')
  await supplier.pickFiles(new File(['x'], 'field.png', { type: 'image/png' }))
  expect(records.modelOf(goods).TEXT).toBe('20斤/箱')

  // Shares the supplier's backend, so this buyer sees what was saved above and not fresh records.
  const buyer = await openScreen('/pages/pinlei/sousuo', {
    as: 'restaurant',
    backend,
    query: { hyid: 1, name: '生鲜' },
  })
  await buyer.type('商品名称', '鸡毛菜')
  await buyer.tap('搜索')
  await buyer.tap('小白菜')
  // 冷冻, 脆嫩 and 当天采摘 come from the supplier's input, the rest was there before. The pattern also
  // fixes the order of the attributes.
  expect(buyer.text).toMatch(
    /储存方式 冷冻 口感 脆嫩 种植方式 露天 储存温度 -2至8℃ 商品介绍 当天采摘/,
  )
  expect(buyer.root.querySelector('.gallery img[src*="field.png"]')).toBeTruthy()

  const inStores = storeGoodsOf(backend).everywhere(goods.specs[0]!.cphtid)
  records.write(goods, { img: 'list.png' })
  // Two stores carry this goods, and a new list picture has to reach the copies in both.
  expect(inStores.map(({ img }) => img)).toEqual(['list.png', 'list.png'])
  const activity = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member', backend })
  expect(activity.root.innerHTML).toContain('list.png')
})

test('an attribute that is being chosen while all are read again takes the choice', async () => {
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
  })
  await screen.tap('完善资料')
  const field = () =>
    [...screen.root.querySelectorAll('.van-field')].find(one =>
      one.textContent!.includes('种植方式'),
    )!
  // Opens the choice before the attributes are read again. The new reading may replace the row
  // that was tapped, and the choice must land in the one now shown.
  await screen.tap(field())
  const records = supplierGoodsOf(screen.backend)
  records.of(records.find(10_002)).attributes.set(1, { text: '脆嫩', id: -1 })
  await screen.wait(60_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  await screen.tap('水培')
  expect(field().querySelector('input')!.value).toBe('水培')
})

test('a goods that is missing right before it is saved does not go back as it was seen', async () => {
  let missing = false
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
    // Answers with success but without any goods, which is not the same as a failed request.
    answer: (response, path) =>
      missing && path.endsWith('goods/check') ? Response.json({ code: 200 }) : response,
  })
  await screen.type('重量', '7')
  missing = true
  await screen.tap('保存')
  // An empty list proves that the save stopped, instead of sending the fields the editor had read
  // earlier.
  expect(screen.sentTo('goods/updatecp')).toEqual([])
})

test('a goods is not said to lack its brand while the brands are missing', async () => {
  let isLost = true
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
    answer: (response, path) =>
      isLost && path.endsWith('goods/brand')
        ? Response.json({ code: 500, msg: '服务繁忙' })
        : response,
  })
  await screen.type('重量', '7')
  await screen.wait(3000)
  await screen.tap('保存')
  // The failure of the brand list must be told as such, since a missing list does not show that
  // the goods has no brand.
  expect(screen.text).toContain('服务繁忙')
  isLost = false
  // The same editor saves once the brands can be read, with the weight typed before the failure.
  await screen.tap('保存')
  const records = supplierGoodsOf(screen.backend)
  expect(records.of(records.find(10_002))).toMatchObject({ zl: 7 })
})

test('a goods whose class has no grades is saved without one', async () => {
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
    answer: (response, path) =>
      path.endsWith('goods/pinji') ? Response.json({ code: 101, msg: '暂无数据' }) : response,
  })
  await screen.tap('保存')
  // With no grades `startTests` skips its test and `goodsFields` puts 0 in place of the grade. It
  // is compared as text here, the form in which the request is recorded.
  expect(screen.sentTo('goods/updatecp')).toMatchObject([{ pinji: '0' }])
})

test('a goods keeps the new brand that a colleague has given it meanwhile', async () => {
  const screen = await openScreen('/pages/goodsshelves/basicinformation', {
    as: 'supplier',
    query: { cpid: 10_002 },
  })
  const records = supplierGoodsOf(screen.backend)
  const file = records.of(records.find(10_002))
  await screen.type('重量', '7')
  // The brand is created after the screen has opened, so number 599 is not in any list the editor
  // read at the start.
  records.brands.push({ ID: 599, TEXT: '河谷' })
  file.ppid = 599
  await screen.tap('保存')
  expect(file).toMatchObject({ zl: 7, ppid: 599 })
})
