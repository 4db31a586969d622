/*
 * Plays the same story over a table of forms: open one, type, change its record in the backend
 * behind the form's back, save, and compare the record. A case says how to reach its form, how to
 * find the record, and which fields belong to either side. The backend has to be made and filled
 * before the screen opens, because the form shows what it reads then. Further tests take single
 * cases from the table by name and vary them.
 */
import { type Backend, createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { makeDeliveries } from '../../../backend/records/deliveries'
import { giftPacks } from '../../../backend/records/giftPacks'
import { merchantsOf } from '../../../backend/records/merchants'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

type Fields = Record<string, unknown>
/**
 * One form with its record. The fields in own and theirs must not overlap, as the first test
 * expects both sides to survive.
 */
interface Case {
  screen: string
  as?: 'supplier'
  query?: Fields
  /** What the record needs beforehand. */
  given?: Fields
  /** Tapped on the way to the form: what the second row shows. */
  way?: string[]
  /**
   * Has to return the object that the backend itself holds, because the tests write into it with
   * Object.assign. It is called again after saving rather than remembered, so a record that was
   * replaced is found too.
   */
  record: (backend: Backend) => object | undefined
  /**
   * Left out for a form that is saved untouched.
   */
  typed?: [field: string, text: string]
  save: string
  /**
   * How the typed text ends up in the record, which may differ from the text: a typed 2 becomes
   * 2000 for a room.
   */
  own?: Fields
  /** What a colleague changes between the opening and the saving. */
  theirs: Fields
}
const specOf = (backend: Backend) =>
  backend.shop.goods.find(({ name }) => name === '小白菜')!.specs[0]!
const taxi = (backend: Backend) =>
  merchantsOf(backend).drivers.find(({ driverId }) => driverId === 8012)
const applicant = (backend: Backend) => merchantsOf(backend).find(3102).detail

const cases: Record<string, Case> = {
  房间: {
    screen: 'jiudianhuojiaguanli',
    as: 'supplier',
    way: ['更多', '编辑'],
    // Only the prices of the spec are compared here, and they are held in thousandths: 2000 is
    // shown as 2, and 9000 is 9.
    record: backend => specOf(backend).prices,
    typed: ['会员价', '2'],
    save: '保存',
    own: { member: 2000 },
    theirs: { original: 9000 },
  },
  服务: {
    screen: 'houseKeepingShelves',
    as: 'supplier',
    way: ['更多', '修改全部'],
    given: { smdw: '次' },
    record: specOf,
    typed: ['会员价', '2'],
    save: '保存',
    own: { prices: expect.objectContaining({ member: 2000 }) },
    theirs: { buhuo: 3 },
  },
  会员礼包: {
    screen: '/pages/huodongshezhi/xinjianhuodong/xinjianhuodong',
    as: 'supplier',
    query: { detial: { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, yuanjia: 59 } },
    // Unlike the prices of a room, those of a pack are stored in the unit in which they are typed:
    // 38 stays 38.
    record: backend => backend.keep(giftPacks).packs[0],
    typed: ['会员价', '38'],
    save: '保存修改',
    own: { vipPrice: 38 },
    theirs: { noPrice: 70 },
  },
  商户申请: {
    screen: '/pages/addaMerchant/IwantShopUpload',
    query: { shopMerchant: { merchantId: 3102 } },
    given: {
      hzfsz: '0.05',
      discount: '0.95',
      dkqc: '长岭早餐铺',
      lhh: '313551080012',
      yhzh: '1',
      imgs: [1, 2, 4].map(type => ({ type, img: '📜' })),
    },
    record: applicant,
    typed: ['开户行', '长沙银行'],
    save: '保存并通过审核',
    own: { yhmc: '长沙银行' },
    theirs: { yhzh: '6222000012345678' },
  },
  司机资料: {
    screen: '/pages/addaMerchant/completeInformation',
    query: { keyIndex: 1, driverId: 8012, id: '430100' },
    record: taxi,
    typed: ['驾龄', '9'],
    save: '保存',
    own: { driverAge: '9' },
    theirs: { carNo: '湘B·D2000' },
  },
  司机入驻: {
    screen: '/pages/addaMerchant/addHireMerchants',
    query: { indexKey: 101, shid: 3112, driverId: 8012 },
    record: taxi,
    save: '提交审核',
    theirs: { carNo: '湘B·D2000' },
  },
  店铺风采: {
    screen: 'merchantFeatures',
    as: 'supplier',
    // The media is set back before it is returned, so that the object which the tests write into
    // is one the backend has been given.
    record(backend) {
      const { mediaOf, setMedia } = merchantsOf(backend)
      const media = mediaOf(2001)
      setMedia(2001, media)
      return media
    },
    typed: ['讲讲店铺的故事', '三代人种菜'],
    save: '保存',
    own: { shjj: '三代人种菜' },
    theirs: { lists: [{ type: 39524, img: '🥇' }] },
  },
  百货商品: {
    screen: '/pages/baihuo/xiugaibuilDings',
    as: 'supplier',
    query: { detail: 10002 },
    record: backend => supplierGoodsOf(backend).of(supplierGoodsOf(backend).find(10002)),
    typed: ['产地', '浏阳'],
    save: '保存',
    own: { origin: '浏阳' },
    theirs: { ppid: 511 },
  },
  配送员: {
    screen: '/pages/diqusuodin/peisongyuan/peisongyuan',
    way: ['修改'],
    // The second driver, to match the second row whose button is tapped on the way.
    record: backend => backend.keep(makeDeliveries).drivers[1],
    typed: ['住址', '书院路 9 号'],
    save: '确认',
    own: { home: '书院路 9 号' },
    theirs: { most: 77 },
  },
}
test.each(Object.entries(cases))(
  'of two who change a record at once neither undoes the other: %s',
  async (_, one) => {
    const { as, query } = one
    const backend = createBackend()
    // Assigning undefined changes nothing, so a case without given needs no branch.
    Object.assign(one.record(backend)!, one.given)
    const screen = await openScreen(one.screen, { as, query: query as never, backend })
    // The first text is tapped at index 1, in the second row. What opens after that shows its
    // buttons once, hence index 0.
    for (const text of one.way ?? []) await screen.tap(text, text === one.way![0] ? 1 : 0)
    if (one.typed) await screen.type(...one.typed)
    const record = one.record(backend)!
    // Guards the table: if the record already held the colleague's values, the last expectation
    // would prove nothing.
    expect(record).not.toMatchObject(one.theirs)
    // Happens after loading and typing, so the form still shows the old value. Sending the whole
    // form as it stands would undo this change.
    Object.assign(record, one.theirs)
    await screen.tap(one.save)
    expect(one.record(backend)).toMatchObject({ ...one.own, ...one.theirs })
  },
)

test.each(Object.entries(cases))(
  'a record that an answer lacks is not saved without what it holds: %s',
  async (_, one) => {
    const { as, query } = one
    const backend = createBackend()
    Object.assign(one.record(backend)!, one.given)
    let isBare = false
    const screen = await openScreen(one.screen, {
      as,
      query: query as never,
      backend,
      // A bare answer keeps its code and message but has null for data and list, so it looks like
      // a success that brings no record.
      answer: async response =>
        isBare ? Response.json({ ...(await response.json()), data: null, list: null }) : response,
    })
    for (const text of one.way ?? []) await screen.tap(text, text === one.way![0] ? 1 : 0)
    if (one.typed) await screen.type(...one.typed)
    // Names the fields that hold something. flat() treats a single value and a list alike, and
    // null, 0, '', '0' or an empty list count as nothing: { a: '0', b: [1], c: '' } gives ['b'].
    const filled = () =>
      Object.entries(one.record(backend)!).flatMap(([field, value]) =>
        [value].flat().some(part => part && part !== '0') ? field : [],
      )
    const before = filled()
    isBare = true
    await screen.tap(one.save)
    // More fields may be filled than before, but none may have been emptied. Names are compared,
    // not values, so the typed text does no harm.
    expect(filled()).toEqual(expect.arrayContaining(before))
    // Once it is read again by itself, what the form shows goes out whole.
    isBare = false
    // A minute passing and the online event both give the app an occasion to read the record
    // again.
    await screen.wait(60_000)
    dispatchEvent(new Event('online'))
    await screen.settle()
    // The button may be gone, because a form can close once it has saved.
    if (screen.text.includes(one.save)) await screen.tap(one.save)
    expect(filled()).toEqual(expect.arrayContaining(before))
  },
)

// The form stays open after saving, so the count of remove buttons goes from before to before + 1
// and back. Without a reload the form has to know that the new picture is now part of the record.
test.each([
  ['/pages/baihuo/xiugaibuilDings', 10_002],
  ['/pages/jiudian/xiugaibuilDings', 610_002],
])('a picture that was saved by mistake can be taken out at once: %s', async (name, detail) => {
  const screen = await openScreen(name, { as: 'supplier', query: { detail } })
  const all = (label: string) => [...screen.root.querySelectorAll(`[aria-label=${label}]`)]
  const before = all('删除').length
  await screen.tap(all('添加图片').at(-1)!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], 'wrong.png', { type: 'image/png' }))
  await screen.tap('保存')
  expect(all('删除')).toHaveLength(before + 1)
  await screen.tap(all('删除').at(-1)!)
  await screen.tap('保存')
  expect(all('删除')).toHaveLength(before)
})

// One case keeps a list of pictures and the other a single string, so the record is searched as
// JSON, which suits both.
test.each([
  ['店铺风采', 'lists', [{ type: 39524, img: 'theirs.png' }]],
  ['会员礼包', 'activityPhoto', 'theirs.png'],
])('pictures that two add at once all stay: %s', async (name, field, theirs) => {
  const { as, query, record, save } = cases[name]!
  const screen = await openScreen(cases[name]!.screen, { as, query: query as never })
  const kept = () => JSON.stringify(record(screen.backend))
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], 'own.png', { type: 'image/png' }))
  // Replaces the whole field while own.png is still only in the form; the save has to add to it
  // rather than overwrite it.
  Object.assign(record(screen.backend)!, { [field]: theirs })
  await screen.tap(save)
  expect(kept()).toContain('theirs.png')
  expect(kept()).toContain('own.png')
})

test('a typed member price does not go above the original price that a colleague has lowered', async () => {
  const { as, way = [], typed, save, record } = cases.房间!
  const screen = await openScreen('jiudianhuojiaguanli', { as })
  for (const text of way) await screen.tap(text, text === way[0] ? 1 : 0)
  await screen.type(...typed!)
  // The typed 2 was below the original price when the form opened, but 2000 is above 1000 now. The
  // check has to use the price as it is at saving, and nothing may be sent.
  Object.assign(record(screen.backend)!, { original: 1000 })
  await screen.tap(save)
  expect(screen.text).toContain('会员价不能高于原价')
  expect(screen.sentTo('hotelmanagement/modifyhotel')).toEqual([])
})

// Here the colleague changes the very field that is typed, so the two can't be merged and the user
// decides. The question shows stored prices as amounts: 1500 becomes 1.50.
test.each<[name: string, theirs: Fields, question: string, other?: Partial<Case>]>([
  ['房间', { member: 1500 }, '会员价刚被改为 1.50，仍改为 2 吗？'],
  ['会员礼包', { vipPrice: 30 }, '会员价刚被改为 30.00，仍改为 38 吗？'],
  [
    '商户申请',
    { yhzh: '62220001' },
    '银行卡号刚被改为 62220001，仍改为 62229999 吗？',
    {
      given: { ...cases.商户申请!.given, yhmc: '长沙银行' },
      typed: ['银行卡号', '62229999'],
      own: { yhzh: '62229999' },
    },
  ],
])(
  'a price or an account that a colleague has just set is replaced only after a question: %s',
  async (name, theirs, question, other) => {
    // The spread replaces whole fields, which is why the merchant's given repeats that of its case
    // before adding the bank's name.
    const one = { ...cases[name]!, ...other }
    const { as, query, given, way = [], typed, save, record, own } = one
    const backend = createBackend()
    Object.assign(record(backend)!, given)
    const screen = await openScreen(one.screen, { as, query: query as never, backend })
    for (const text of way) await screen.tap(text, text === way[0] ? 1 : 0)
    await screen.type(...typed!)
    Object.assign(record(screen.backend)!, theirs)
    await screen.tap(save)
    expect(screen.text).toContain(question)
    // Declining leaves the colleague's value, and does not count as an answer for later: the next
    // save asks again, and only then does the typed value win.
    await screen.tap('取消')
    expect(record(screen.backend)).toMatchObject(theirs)
    await screen.tap(save)
    await screen.tap('确定')
    expect(record(screen.backend)).toMatchObject(own!)
  },
)
