/*
 * Lets merchants list, add and edit housekeeping services, hotel rooms and jobs, which are all
 * goods in the records of supplierGoodsOf. Reads join the loose fields kept in more with values
 * worked out from the goods, and the latter are spread last so that they win. Writes share their
 * helpers: sell for unit and prices, list and show for pictures, records.write for name and class.
 * A job entry keeps goods out of the service and room lists. Services are addressed by mcid, rooms
 * by the id from roomIdOf.
 */
import { sum } from '@/common/amount'
import { today } from '@/common/period'
import { body, type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { fullLines, idsOf, yuan } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import { soldOrders } from '../../records/orders'
import type { Goods } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * The repertoryProperties id for goods without a stock limit; 1684 is its counterpart for goods
 * sold by stock.
 */
const UNLIMITED = 1683
/**
 * Pairs of id and name by targetType. The table belongs to the module and goods/operatortag adds
 * to it, so new tags are shared by all callers and last as long as the module stays loaded. The
 * name 钟点房 is also what the hourly times in bookings compare with, so both must change together.
 */
const tags: Record<number, [number, string][]> = {
  258: [
    [25_801, '小时'],
    [25_802, '台'],
    [25_803, '次'],
  ],
  259: [
    [25_901, '大床房'],
    [25_902, '双床房'],
    [25_903, '套房'],
    [25_904, '钟点房'],
  ],
  353: [
    [35_301, '急招'],
    [35_302, '不急'],
  ],
  500: [[50_001, '包吃住']],
  1701: [
    [1684, '按库存售卖'],
    [UNLIMITED, '不限库存'],
  ],
}

/** Rooms and services as their merchants keep them: the same goods that customers book. */
export default function catalogue(platform: Platform) {
  const records = supplierGoodsOf(platform)
  const tree = classTreeOf(platform)
  // Hands out the stored object, not a copy: assigning to the result is how the functions below
  // save loose fields.
  const moreOf = (goods: Goods) => records.of(goods).more

  platform.on('goods/getoperatortag', ({ data }) => {
    needs(data, 'targetName')
    return body({
      code: 200,
      msg: '',
      datas: (tags[Number(data.targetType)] ?? []).map(([targetId, targetName]) => ({
        targetId,
        targetName,
      })),
    })
  })

  /** Jobs are goods of their merchant, too, but nobody buys them. */
  const ownOf = (shid: unknown) =>
    records.own(shid as number).filter(goods => !records.of(goods).job)
  // Kind 2 holds the main pictures and kind 3 those of the detailed description.
  const pictures = (goods: Goods, kind: number) =>
    records
      .of(goods)
      .pictures.filter(({ paramType }) => paramType === kind)
      .map(({ img }) => img)
  // Reads the first spec only, as sell writes only that one; goods without a spec count as price
  // 0.
  const price = (goods: Goods, kind: 'member' | 'original') =>
    yuan(records.specsOf(goods)[0]?.prices[kind] ?? 0).toFixed(2)
  // The merchant itself serves as the main category, so its shid is looked up in the class tree
  // like a class.
  const classesOf = (goods: Goods) => ({
    mainCategory: goods.shid,
    mainCategoryName: tree.nameOf(goods.shid),
    subCategory: goods.smallClass,
    subCategoryName: tree.nameOf(goods.smallClass),
  })
  // The fallback to goods.img applies only while no list was ever stored; a stored empty list
  // stays empty. Blank names are dropped.
  const common = (goods: Goods) => ({
    ...classesOf(goods),
    listPictures: (moreOf(goods).listPictures ?? [goods.img]).filter(Boolean),
    originalPrice: price(goods, 'original'),
    membershipPrice: price(goods, 'member'),
    upAndDownId: records.stateOf(goods),
    createDate: records.of(goods).onShelfTime,
  })

  /** Writes what is sold: one spec, at the typed prices. */
  function sell(goods: Goods, sent: Call['data'], unit: string) {
    const [member, original] = [Number(sent.membershipPrice), Number(sent.originalPrice)]
    // Written as a negated comparison so that NaN is refused too, along with zero, blanks and
    // negative numbers. It stands before the first write, so a bad price leaves no new spec
    // behind.
    if (!(member > 0) || !(original > 0)) refuse('价格必须大于0')
    const spec =
      records.specsOf(goods)[0] ??
      records.addSpec(goods, { num: 1, mflx: 1, danwei: unit, price: member })
    // A blank unit keeps the present one, which is what a mere price change relies on.
    spec.smdw = unit || spec.smdw
    spec.zxdw = spec.smdw
    // Must run before prices is replaced, since price reads the old member price from the spec. An
    // unchanged member price keeps usual.
    if (member !== Number(price(goods, 'member'))) delete spec.usual
    // Prices are kept in thousandths: 88.5 becomes 88500. Rounding is needed because 1.005 * 1000
    // gives 1004.9999999999999. The purchase price follows the member price.
    spec.prices = {
      member: Math.round(member * 1000),
      original: Math.round(original * 1000),
      purchase: Math.round(member * 1000),
    }
    return spec
  }
  // Replaces the pictures of the named kinds and leaves other kinds alone. Old ones go first, so
  // saving the same form twice doesn't double them, and an empty list clears its kind.
  function show(goods: Goods, groups: [number, unknown][]) {
    const file = records.of(goods)
    for (const [kind, names] of groups) {
      file.pictures = file.pictures.filter(({ paramType }) => paramType !== kind)
      for (const img of namesIn(names)) records.addPicture(goods, kind, img)
    }
  }
  /** Forms send them as one text. */
  const namesIn = (sent: unknown) =>
    [sent]
      .flat()
      .flatMap(name => String(name ?? '').split(','))
      .filter(Boolean)
  // The first picture also becomes the goods' own img, or a blank when none is sent.
  function list(goods: Goods, sent: Call['data']) {
    const listPictures = namesIn(sent.listPictures)
    goods.img = listPictures[0] ?? ''
    moreOf(goods).listPictures = listPictures
  }

  // Adds up quantities, not orders: two orders of 2 and 3 give 5. Unpaid orders don't count.
  const soldToday = ({ mcid, shid }: Goods) =>
    sum(
      soldOrders(platform.shop, shid)
        .filter(({ placed, state }) => placed.startsWith(today()) && state !== 'unpaid')
        .flatMap(({ lines }) => fullLines(platform.shop, lines))
        .filter(({ goods }) => goods.mcid === mcid)
        .map(({ line }) => line.shuliang),
    )

  // Housekeeping.
  const ofClass = ({ data }: Call) =>
    ownOf(data.shid).filter(
      ({ smallClass }) => !Number(data.categoryId) || smallClass === Number(data.categoryId),
    )
  // Tag 0, a blank or a missing tag lets all goods through; 1 means on the shelf and 2 taken down,
  // as the counts below use them.
  const inState = (goods: Goods, tag: unknown) =>
    !Number(tag) || records.stateOf(goods) === Number(tag)
  const found = (call: Call) =>
    paged(
      ofClass(call).filter(
        goods => inState(goods, call.data.tag) && goods.name.includes(call.data.productName ?? ''),
      ),
      call.data,
    )

  platform.on('homemarking/getmerchantcategory/:shid', ({ data, member }) => {
    // Asking for the categories also writes: it notes this shop as the member's desk.
    platform.shop.desks.set(member.memberId, Number(data.shid))
    // Each class appears once, and goods without a class add none. Id 0 goes in front, which
    // ofClass takes as no restriction.
    const ids = [...new Set(ownOf(data.shid).map(({ smallClass }) => smallClass))]
    const classes = ids.filter(Boolean).map(categoryId => ({
      categoryId,
      categoryName: tree.nameOf(categoryId),
    }))
    return body({
      code: 200,
      msg: '',
      categorys: [{ categoryId: 0, categoryName: '全部服务' }, ...classes],
    })
  })
  // The counts follow the chosen category but not the tag or search text, so they hold still while
  // the merchant switches between them.
  platform.on('homemarking/getHomemakingListCount/:shid', call => {
    const count = (tag: number) => ofClass(call).filter(goods => inState(goods, tag)).length
    return body({
      code: 200,
      msg: '',
      all: count(0),
      putOnTheShelf: count(1),
      takeDownFromTheShelf: count(2),
    })
  })
  platform.on('homemarking/getHomemakingList/:shid', call =>
    body({
      code: 200,
      msg: '',
      total: ofClass(call).length,
      productids: found(call).map(({ mcid }) => String(mcid)),
    }),
  )
  platform.on('homemarking/getsinglehomemakingdetail/:id', ({ data }) => {
    const goods = records.find(data.id)
    const { unlimited } = records.of(goods)
    const [spec] = records.specsOf(goods)
    // The default applies only if no unitName was stored; the unit of the first spec then stands
    // in.
    const { unitName = spec?.smdw ?? '' } = moreOf(goods)
    return body({
      code: 200,
      msg: '',
      homemakingDetail: {
        homemarkingId: String(goods.mcid),
        homemakingTitle: goods.name,
        serviceContent: '',
        serviceExplain: '',
        specifications: `1${unitName}`,
        ...moreOf(goods),
        ...common(goods),
        unit: tags[258]!.find(([, name]) => name === unitName)?.[0] ?? '',
        unitName,
        repertoryProperties: unlimited ? UNLIMITED : 1684,
        repertoryPropertiesName: unlimited ? '不限库存' : '按库存售卖',
        repertoryNum: unlimited ? 0 : records.stockOf(goods),
        mainPictures: pictures(goods, 2),
        pictureTextDetail: pictures(goods, 3),
        todaySales: soldToday(goods),
      },
    })
  })
  // Each section writes one part of a service from a sent form. They share one signature, so the
  // batch changes can pick a section by name and adding a service can run all three.
  const sections = {
    spec(goods: Goods, sent: Call['data']) {
      const unitName = tags[258]!.find(([id]) => id === Number(sent.unit))?.[1] ?? ''
      const { specifications } = sent
      // Comes first because it settles spec.smdw, the fallback for a text that isn't a number with
      // a unit.
      const spec = sell(goods, sent, unitName)
      // "3小时" is what customers book; other texts stand beside the unit.
      const [, smsl = 1, smdw = spec.smdw] = /^([\d.]+)(\D+)$/.exec(specifications) ?? []
      // "3小时" gives smsl 3 and smdw 小时, replacing the unit that sell has just set. A text such as
      // "大号" doesn't match and leaves 1 with the unit from sell.
      Object.assign(spec, { smsl: Number(smsl), smdw, zxdw: smdw })
      Object.assign(moreOf(goods), { specifications, unitName })
      const unlimited = Number(sent.repertoryProperties) === UNLIMITED
      records.setStock(goods, sent.repertoryNum, unlimited)
    },
    pictures(goods: Goods, sent: Call['data']) {
      list(goods, sent)
      show(goods, [
        [2, sent.mainPictures],
        [3, sent.pictureTextDetail],
      ])
    },
    basics(goods: Goods, sent: Call['data']) {
      records.write(goods, { cpmc: sent.homemakingTitle, xlid: sent.subCategory })
      const { serviceContent, serviceExplain } = sent
      Object.assign(moreOf(goods), { serviceContent, serviceExplain })
    },
  }
  // Registers one path that applies the chosen section to each listed id, with the same sent
  // values for all of them.
  const change = (path: string, section: keyof typeof sections) =>
    platform.on(`homemarking/${path}`, ({ data }) => {
      for (const id of idsOf(data.homemakingIds)) sections[section](records.find(id), data)
      return done('修改成功')
    })
  change('batchmodifysellingspecification', 'spec')
  change('batchmodifylistpictures', 'pictures')
  change('batchmodifynasicinformation', 'basics')
  // Uses the same sections as the batch changes, so new and edited services are stored alike. The
  // new id goes back as text through done.
  platform.on('goods/addhomemaking', ({ data }) => {
    const goods = records.create({ cpmc: data.homemakingTitle, shid: data.merchantId })
    needs(data, 'mainCategory', 'mainCategoryName', 'subCategoryName')
    needs(data, 'unitName', 'repertoryPropertiesName')
    sections.spec(goods, data)
    sections.pictures(goods, data)
    sections.basics(goods, data)
    return done(String(goods.mcid))
  })
  platform.on('homemarking/batchmodifyrepertory', ({ data }) => {
    for (const id of idsOf(data.homemakingIds))
      records.setStock(records.find(id), data.repertoryNum)
    return done('修改成功')
  })

  // Jobs: goods with a salary in place of a price.
  function keepJob(goods: Goods, { minWage, maxWage, customTags }: Call['data']) {
    const file = records.of(goods)
    // Jobs borrow fields of ordinary goods: the lower wage goes into zdkc, the upper one into
    // maxInventory.
    file.zdkc = Number(minWage)
    // customTags may be a list or one text; flattening and joining turn both into "50001,50002"
    // for idsOf. An id without a known tag gets a blank name.
    const customTagMaps = idsOf([customTags].flat().join()).map(customTagId => ({
      customTagId,
      customTagName: tags[500]!.find(([id]) => id === customTagId)?.[1] ?? '',
    }))
    // Spreads the old entry first, so its other fields survive an edit. Having a job entry is what
    // makes ownOf leave the goods out.
    file.job = { ...file.job, customTagMaps, maxInventory: Number(maxWage) }
  }
  platform.on('goods/operatortag', ({ data }) => {
    if (!data.categoryId && !data.subcategoryId) refuse('请选择品类')
    if (!data.val) refuse('请输入标签')
    const kind = tags[Number(data.targetType)] ?? refuse('没有这类标签')
    const known = kind.find(([, name]) => name === data.val)
    // A known name returns its present id, so typing it again adds no duplicate. Otherwise the id
    // grows with the length of the list: with one tag under 500 the next is 50002. Ids don't
    // repeat within a list because tags are only ever added.
    const [tagId, tagName] = known ?? [50_001 + kind.length, String(data.val)]
    // kind is the array inside tags, so the new tag is at once there for goods/getoperatortag and,
    // under 500, for keepJob.
    if (!known) kind.push([tagId, tagName])
    return { tagId, tagName }
  })
  platform.on('goods/insertdefault', ({ data }) => {
    const goods = records.create(data)
    keepJob(goods, data)
    return done('发布成功')
  })
  platform.on('goods/updatedefultproduct', ({ data }) => {
    const goods = records.find(data.cpid)
    records.write(goods, data)
    keepJob(goods, data)
    return done('修改成功')
  })

  // Hotels.
  platform.on('hotelmanagement/gethotellistcount/:shid', ({ data }) =>
    ['全部', '已上架', '已下架'].map((statusName, statusID) => ({
      statusName,
      statusID,
      number: ownOf(data.shid).filter(goods => inState(goods, statusID)).length,
    })),
  )
  // Gives room ids instead of mcid; the detail below looks rooms up by them.
  platform.on('hotelmanagement/getHomemakingList/:shid', call => ({
    productids: found(call).map(records.roomIdOf),
  }))
  // The values in front are defaults for rooms that never stored their own; stored fields override
  // them, and computed ones override both. hotelId carries the room id, n15146 the mcid.
  platform.on('hotelmanagement/getsinglehoteldetail/:id', ({ data }) => {
    const goods = records.room(data.id)
    return {
      hotelDetail: {
        hotelTitle: goods.name,
        startTime: '14:00',
        closingTime: '23:30',
        units: '间',
        housingTypeId: tags[259]!.find(([, name]) => name === moreOf(goods).housingTypeName)?.[0],
        pointsCertificate: '',
        ...moreOf(goods),
        ...common(goods),
        hotelId: records.roomIdOf(goods),
        n15146: goods.mcid,
        merchantId: goods.shid,
        pictureTextDetail: pictures(goods, 3),
      },
    }
  })
  // Serves adding and modifying alike. The required fields are checked before the first write, and
  // list pictures are stored a second time as main pictures.
  function writeRoom(goods: Goods, sent: Call['data']) {
    // The form sends the whole room back.
    needs(sent, 'mainCategory', 'mainCategoryName', 'subCategoryName', 'merchantName', 'createDate')
    needs(sent, 'threeLevelCategory', 'threeLevelCategoryName', 'todaySales')
    needs(sent, 'upAndDownName', 'upAndDownId')
    records.write(goods, { cpmc: sent.hotelTitle, xlid: sent.subCategory })
    sell(goods, sent, sent.units)
    list(goods, sent)
    // Guests see all of them.
    show(goods, [
      [2, sent.listPictures],
      [3, sent.pictureTextDetail],
    ])
    const { startTime, closingTime, housingTypeId, housingTypeName, pointsCertificate } = sent
    // startTime, closingTime and housingTypeName are read back in bookings to offer hourly times,
    // so these names must stay the same in both places.
    Object.assign(moreOf(goods), {
      startTime,
      closingTime,
      housingTypeId,
      housingTypeName,
      pointsCertificate,
      units: sent.units,
    })
  }
  // Looks up all rooms and checks them against the merchant before returning, so a caller changes
  // none of them if one is refused.
  const roomsOf = (hotelIds: unknown, shid: unknown) => {
    const rooms = idsOf(hotelIds).map(records.room)
    records.check(shid, ...rooms)
    return rooms
  }
  platform.on('hotelmanagement/addhotel', ({ data }) => {
    needs(data, 'hotelId')
    const goods = records.create({ cpmc: data.hotelTitle, shid: data.merchantId })
    writeRoom(goods, data)
    return done('保存成功')
  })
  platform.on('hotelmanagement/modifyhotel', ({ data }) => {
    writeRoom(roomsOf(data.hotelId, data.merchantId)[0]!, data)
    return done('保存成功')
  })
  // The blank unit makes sell keep the room's present one.
  platform.on('hotelmanagement/modifyprice', ({ data }) => {
    sell(records.room(data.hotelId), data, '')
    return done('调价成功')
  })
  platform.on('hotelmanagement/batchmodifypoint', ({ data }) => {
    for (const goods of roomsOf(data.hotelIds, data.merchantId))
      moreOf(goods).pointsCertificate = data.discount
    return done('修改成功')
  })
  // A heading row without data, for merchants to fill in. It is a plain Response, not the usual
  // body.
  platform.on('common/downproducttemplate', () => new Response('名称,单位,原价,会员价\n'), {
    open: true,
  })
  platform.on('Department/GetShoppingmf', ({ data }) => {
    needs(data, 'n15146')
    return { fanyong: 0.1 }
  })
}
