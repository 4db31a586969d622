/*
 * Registers the handlers through which staff and merchants read and change merchant data. Merchant
 * records come from `records`, their goods from `supplied`, and shop fronts and class limits from
 * the shared `shop`. A change to a profile first builds a new `detail` from the sent fields and
 * the old one, then hands the merchant to `records.show`. Recruiting materials and joining texts
 * live in variables of this closure, so a change made by one call is seen by the later ones.
 */
import type { Sent } from '../../calls'
import { body, done, needs, type Platform, refuse } from '../../platform'
import { idsOf, yuan } from '../../records/cart'
import { bigClasses, smallClasses } from '../../records/goods'
import { type Detail, merchantsOf } from '../../records/merchants'
import { warehouses } from '../../records/stock'
import { supplierGoodsOf } from '../../records/supplierGoods'

/** What staff and merchants keep about merchants: goods, classes, files, profiles, materials. */
export default function files(platform: Platform) {
  const { shop } = platform
  const records = merchantsOf(platform)
  // Evaluated anew on each call, so a merchant whose status becomes or stops being 通过 enters or
  // leaves the lists without further work.
  const sellers = () => records.merchants.filter(({ status }) => status === '通过')
  const supplied = supplierGoodsOf(platform)

  platform.on('other/999246', ({ data }) => {
    needs(data, 'shi')
    // The type filter comes after the mapping because it compares finished labels. The button
    // names the action on offer, which is the opposite of the present state: enableFlag 100 gives
    // the button 禁用. Type 103 therefore picks merchants that are enabled now, and 102 those that
    // are disabled. A merchant without goods gets undefined instead of 0 as its 产品数量.
    const rows = sellers()
      .filter(({ detail }) => String(detail.gysmc).includes(data.gysmc ?? ''))
      .map(({ merchantId, detail, enableFlag }) => ({
        gysid: merchantId,
        供应商名称: detail.gysmc,
        行业: records.tradeOf(detail.tradeId),
        产品数量: supplied.own(merchantId).length || undefined,
        按钮: enableFlag === 100 ? '禁用' : '开启',
        是否禁用: enableFlag === 100 ? '未禁用' : '已禁用',
        RET: 100,
        MSG: '成功',
      }))
      .filter(row => {
        // A type that is missing or not among these keys finds undefined, and the fallback to true
        // then keeps the row.
        const kinds: Record<string, boolean> = {
          100: row.行业 === '生鲜',
          101: row.行业 !== '生鲜',
          102: row.按钮 === '开启',
          103: row.按钮 === '禁用',
        }
        return kinds[data.type] ?? true
      })
    // An empty result still goes out as one row, and its RET of 101 is what sets it apart from
    // data rows with 100.
    return body(rows.length ? rows : [{ RET: 101, MSG: '无数据' }])
  })
  platform.on('other/999247', ({ data }) => {
    records.enable(records.find(data.shid), data.state)
    return body({ code: 200, msg: Number(data.state) === 101 ? '已禁用' : '已开启' })
  })
  platform.on('other/999257', ({ data }) => {
    const rows = supplied.own(data.shid).map(goods => {
      const [spec] = supplied.specsOf(goods)
      const stock = supplied.stockOf(goods)
      // Stock is valued at the purchase price of the first spec, times the units in it; goods
      // without a spec count as 0. The amount is rounded to two decimals below, since a product
      // such as 3 * 0.1 would otherwise show as 0.30000000000000004.
      const price = spec ? yuan(spec.prices.purchase * spec.units) : 0
      return {
        产品名称: goods.name,
        库存数量: stock,
        库存总数量: stock,
        金额: Math.round(stock * price * 100) / 100,
        RET: 100,
        MSG: '成功',
      }
    })
    return body(rows.length ? rows : [{ RET: 101, MSG: '无数据' }])
  })

  // Which big classes a merchant sells.
  const household = { id: 501, text: '日用品' }
  // A saved limit wins over the classes derived from the merchant's goods. Because `??` passes
  // over only null and undefined, a saved empty list counts too: that merchant then holds no
  // class, and is not put back on the derived ones.
  const held = (id: number) =>
    shop.limits.get(id) ?? [...new Set(supplied.own(id).map(({ bigClass }) => bigClass))]
  platform.on('large_category_setting/merchant/list', ({ data }) =>
    sellers()
      .filter(({ detail }) => String(detail.gysmc).includes(data.gysmc ?? ''))
      .map(({ merchantId, detail }) => ({
        gysid: merchantId,
        gysmc: detail.gysmc,
        dl: [...bigClasses, household]
          .filter(({ id }) => held(merchantId).includes(id))
          .map(({ text }) => text)
          .join(','),
      })),
  )
  platform.on('large_category_setting/large_category/list', ({ data }) => {
    // Shows the whole set with a state for each class, 100 when held and 101 when not, so that
    // unheld classes can still be switched on.
    const listed = (some: readonly { id: number; text: string }[]) =>
      some.map(({ id, text }) => ({
        dlid: id,
        dlmc: text,
        zt: held(Number(data.gysid)).includes(id) ? 100 : 101,
      }))
    return [
      { hyid: 1, hyName: '生鲜', dlList: listed(bigClasses) },
      { hyid: 5, hyName: '百货', dlList: listed([household]) },
    ]
  })
  platform.on('large_category_setting/setting', ({ data }) => {
    // Empty pieces are dropped before the conversion, because Number('') is 0 and would be stored
    // as a class. '501,3' becomes [501, 3] and '' becomes [].
    const ids = String(data.dlids).split(',').filter(Boolean).map(Number)
    shop.limits.set(Number(data.gysid), ids)
    return body({ code: 200, msg: '保存成功' })
  })

  const warehouseRows = warehouses.map(({ ckId, ckName }) => ({
    warehouse_id: ckId,
    warehouse_name: ckName,
  }))
  platform.on('merchant/base/warehouse/list', () => warehouseRows)
  // An id without a warehouse still gets a row, named after the id, so a merchant's stored
  // warehouse does not vanish from its details.
  const warehouseOf = (id: number) =>
    warehouseRows.find(one => one.warehouse_id === id) ?? {
      warehouse_id: id,
      warehouse_name: `仓库 ${id}`,
    }
  // A big class without known small ones gets two made-up ones: 7 yields 71 and 72. The details
  // handler depends on this numbering, as it finds the big class of a small one by dividing by
  // ten.
  const smallTypes = (id: number) => {
    const known = smallClasses(id)
    const types = known.length ? known : [1, 2].map(n => ({ id: id * 10 + n, text: `小类${n}` }))
    return types.map(({ id, text }) => ({ small_type_id: id, small_type_name: text }))
  }
  platform.on('merchant/base/small_type/list', ({ data }) =>
    idsOf(data.big_type_id).flatMap(smallTypes),
  )
  platform.on('merchant/base/platform/list', () => [
    { platform_id: '2143', platform_name: 'Velmora 商城' },
    { platform_id: '2144', platform_name: '自助店' },
  ])
  // The first six members are left out by position, so the order of `platform.members` matters
  // here.
  platform.on('merchant/base/attract_investment_user/list', () =>
    platform.members
      .slice(6)
      .map(({ memberId, uname }) => ({ user_id: memberId, user_name: uname })),
  )

  platform.on('merchant/desktop/info/list', ({ data }) => {
    needs(
      data,
      'ht_end_time',
      'ht_start_time',
      'ht_status',
      'purchase_type',
      'small_type',
      'status',
      'type',
    )
    // Goes over merchants in whatever status, unlike the lists built on sellers(), and sends ids
    // alone; the fields come from the details call.
    return records.merchants
      .filter(({ detail }) => String(detail.gysmc).includes(data.key))
      .map(({ merchantId }) => ({ id: merchantId }))
  })
  platform.on('merchant/desktop/info/detail', ({ data }) => {
    const { detail } = records.find(data.id)
    // Without stored small classes the first one of the big class is assumed: class 5 gives 51,
    // and no class at all gives 11. Below, 51 leads back to class 5, whose small types are
    // searched for 51; an id that is not among them adds nothing to the list.
    const smallIds = idsOf(detail.small_type_ids || Number(detail.bigCategoryId || 1) * 10 + 1)
    // Order matters in `basic`: a stored `sssc` replaces the default above the spread, while
    // `peopleId` stands after it and replaces whatever the detail holds under that name.
    return {
      basic: {
        sssc: '马王堆市场',
        ...detail,
        peopleId: detail.fzr ?? 1007,
      },
      cooperation: {
        big_type_id: detail.bigCategoryId || 1,
        small_type_list: smallIds.flatMap(id =>
          smallTypes(Math.floor(id / 10)).filter(one => one.small_type_id === id),
        ),
        warehouse_list: idsOf(detail.warehouse_ids || '6').map(warehouseOf),
        sfykc: detail.stockFlag,
        jgsdq: '2140',
        hzflx: String(detail.hzflx ?? 2134),
        hzfsz: detail.hzfsz ?? '0.05',
        jszq: detail.jszq ?? '1',
        kssj: String(detail.beginTime ?? '').slice(0, 10),
        jssj: String(detail.endTime ?? '').slice(0, 10),
      },
      payment: {
        sfbh: '101',
        yhmc: detail.yhmc,
        yhzh: detail.yhzh,
        dkqc: detail.dkqc,
        lhh: detail.lhh,
      },
      qualification: detail.imgs ?? [],
    }
  })
  platform.on('merchant/desktop/info/add', ({ data, member }) => {
    // Names are compared exactly, and before anything is added. In the next line `type: 2` follows
    // the spread, so it overrides a type sent along.
    if (records.merchants.some(({ detail }) => detail.gysmc === data.gysmc)) refuse('供应商已存在')
    records.approve(records.add({ ...data, type: 2 }, member.ccno))
    return body({ code: 200, msg: '添加成功' })
  })
  platform.on('merchant/desktop/997203', ({ data }) => {
    const merchant = records.find(data.gysid)
    // The form and the record use different names for these eight fields, so they are taken out
    // and passed on under the record's names; the rest goes through unchanged. Sending them on in
    // `same` would leave the value under the form's name as well.
    const { gysjc, lxdh, dzms, sheng, shi, qu, tradeId, jyxkz, ...same } = data
    merchant.detail = records.detailOf(
      {
        ...same,
        shjc: gysjc,
        lxrdh: lxdh,
        address: dzms,
        province_id: sheng,
        city_id: shi,
        county_id: qu,
        hyid: tradeId,
        qt: jyxkz,
      },
      merchant.detail,
    )
    // Has to follow the assignment, so that the merchant is passed on with its new detail.
    records.show(merchant)
    return body([{ RET: 100, MSG: '修改成功' }])
  })

  // A merchant's own profile and media.
  const profileOf = (id: number): Detail => {
    const { detail } = records.find(id)
    const shown = shop.shops.find(({ shid }) => shid === id)
    return {
      gysid: id,
      gysmc: detail.gysmc,
      shjc: detail.gysjc || shown?.name,
      mcjc: detail.mcjc ?? '',
      kljc: detail.kljc ?? '',
      chsjc: detail.chsjc ?? '',
      shjj: records.mediaOf(id).shjj,
      gyslx: { 1831: '直供供应商', 1832: 'Velmora自营' }[Number(detail.gyslxid)] ?? '入驻',
      dl: '蔬菜豆品',
      lxr: detail.lxr,
      lxdh: detail.lxrdh,
      zdms: detail.address,
      sheng: detail.province_name,
      shi: detail.city_name,
      xian: detail.county_name,
      shengid: detail.province_id,
      shiid: detail.city_id,
      xianid: detail.county_id,
      longitude: detail.longitude ?? '',
      latitude: detail.latitude ?? '',
      locationAddress: detail.locationAddress ?? '',
      businessHours: shown?.businessHours ?? '',
      yhzh: detail.yhzh,
      yhmc: detail.yhmc,
      jszq: detail.jszq,
      sfxs: detail.sfxs ?? 100,
      tx: shown?.img ?? '',
      qualification: detail.imgs ?? [],
      workingEnvironmentImages: detail.workingEnvironmentImages ?? [],
    }
  }
  platform.on('merchant/summary/info/query', ({ data }) => {
    const id = Number(data.gysid)
    // Existence is checked first, so an unknown id is answered with null and does not reach the
    // lookup in profileOf.
    return records.merchants.some(({ merchantId }) => merchantId === id) ? profileOf(id) : null
  })
  platform.on('merchant/summary/info/modify', ({ data, member }) => {
    const merchant = records.find(data.gysid)
    // The id and `shjj` are kept out of the detail, because the introduction is stored with the
    // media. Spreading the present media below keeps their lists when the introduction changes.
    const { gysid: id, shjj, ...sent } = data
    merchant.detail = records.detailOf(sent, merchant.detail)
    records.setMedia(Number(id), { ...records.mediaOf(Number(id)), shjj })
    records.show(merchant)
    records.record(merchant, member.ccno, '修改了基本资料')
  })

  platform.on('updatemerchant/GetMerchantQualification', ({ data }) =>
    records.mediaOf(Number(data.shid)),
  )
  platform.on('updatemerchant/SavaMerchantQualification', ({ data }) => {
    // Replaces the lists and the introduction together, so a caller has to send both, unlike in
    // the profile change above.
    records.setMedia(Number(data.shid), { lists: data.list, shjj: data.shjj })
  })

  platform.on(
    'web/addmerchant',
    ({ data }) => {
      needs(data, 'B30012', 'B11025', 'B113', 'B15070')
      return body({ code: 200, msg: '提交成功' })
    },
    { open: true },
  )

  // Materials for recruiters.
  let lastMaterial = 4
  // Ids continue from `lastMaterial`, which must not be below the highest id here; the next upload
  // gets 5. The counter never goes back, so the id of a deleted material is not given out again.
  let materials = [
    { id: 1, typeId: 39514, name: '入驻指南', path: '/📄入驻指南.pdf' },
    { id: 2, typeId: 39514, name: '费率说明', path: '/📄费率说明.pdf' },
    { id: 3, typeId: 39515, name: '招商海报', path: '📣' },
    { id: 4, typeId: 39516, name: '平台介绍', path: '/video/intro.mp4' },
  ]
  // Used for the counts as well as the list, so the two agree for the same keyword. With 海报 the
  // counts are 0, 1 and 0; an absent keyword matches everything.
  const found = (keyword = '') => materials.filter(({ name }) => name.includes(keyword))
  platform.on('merchant/promotionInformationType', ({ data }) =>
    [
      [39514, '文档'],
      [39515, '海报'],
      [39516, '视频'],
    ].map(([typeId, typeName]) => ({
      typeId,
      typeName,
      num: found(data.keyword).filter(material => material.typeId === typeId).length,
    })),
  )
  platform.on('merchant/promotionInformationList', ({ data }) =>
    found(data.keyword).filter(({ typeId }) => typeId === Number(data.typeId)),
  )
  platform.on('merchant/addPromotionInformation', ({ data }) => {
    // Names and paths belong together by position: names 'a,b' with paths 'x,y' add a with x and b
    // with y. A comma inside a name would shift the pairs after it.
    const paths = String(data.paths).split(',')
    for (const [place, name] of String(data.names).split(',').entries())
      materials.push({ id: ++lastMaterial, typeId: Number(data.typeId), name, path: paths[place]! })
    return body({ code: 200, msg: '上传成功' })
  })
  platform.on('merchant/modifyPromotionInformation', ({ data }) => {
    // Here three lists run in step, with the ids leading. Each id must still exist, since
    // Object.assign throws when its target is undefined.
    const [names, paths] = [data.names, data.paths].map(list => String(list).split(','))
    for (const [place, id] of String(data.ids).split(',').entries())
      Object.assign(materials.find(material => material.id === Number(id))!, {
        name: names![place],
        path: paths![place],
      })
  })
  platform.on('merchant/delPromotionInformation', ({ data }) => {
    // Assigns a new array, which the other handlers see because they read the variable when
    // called.
    materials = materials.filter(({ id }) => id !== Number(data.id))
  })

  // What is said to those who want to join.
  let lastEntry = 8
  // The seven texts get the ids 1 to 7 from their position. The counter above starts beyond them,
  // so the first added text gets 9; more seeds would need a higher start.
  let entries = [
    [30338, 30341, '文案说明', '加盟条件', '有 30 平米以上的临街店面，愿意服务小区。'],
    [30338, 30342, '广告词', '零库存', '货卖完再结账'],
    [30338, 30342, '广告词', '有人带', '开业前三个月驻店指导'],
    [30338, 30343, '视频', '', '🏪'],
    [30338, 30344, '电话', '加盟热线', '13800000007'],
    [30339, 30341, '文案说明', '招商品类', '蔬菜、肉禽、水产、粮油，产地优先。'],
    [30339, 30344, '电话', '供货热线', '13800000007'],
  ].map(([bigType, smallType, smallTypeName, title, description], place) => ({
    n000116Id: place + 1,
    bigType,
    smallType,
    smallTypeName,
    title,
    description,
  }))
  // Returns a handler that reads `entries` at call time. Filtering once at registration would miss
  // later additions and deletions.
  const side = (bigType: number) => () => entries.filter(entry => Number(entry.bigType) === bigType)
  platform.on('offline/storeInvestment/show', side(30338))
  platform.on('offline/productInvestment/show', side(30339))
  const kinds: Record<string, string> = {
    30341: '文案说明',
    30342: '广告词',
    30343: '视频',
    30344: '电话',
  }
  // An unknown small type is refused while the entry is still being built, so nothing is pushed,
  // though its number is used up.
  const add = (data: Sent, description: unknown) => {
    entries.push({
      n000116Id: ++lastEntry,
      bigType: Number(data.bigType),
      smallType: Number(data.smallType),
      smallTypeName: kinds[data.smallType] ?? refuse('没有这种内容'),
      title: data.title ?? '',
      description: String(description ?? ''),
    })
    return done('保存成功')
  }
  // Changes the entry in place and leaves its big and small type as they are.
  const write = (id: unknown, title: string, description: string) => {
    const entry = entries.find(({ n000116Id }) => n000116Id === Number(id))
    Object.assign(entry ?? refuse('没有这条内容'), { title, description })
    return done('保存成功')
  }
  platform.on('offline/investment/addCopywriting', ({ data }) => add(data, data.description))
  platform.on('offline/investment/updateCopywriting', ({ data }) =>
    write(data.n000116Id, data.title, data.description),
  )
  // An id means replacing, no id means adding. Either way the file is kept in `description`, the
  // same field that holds the text of other entries.
  platform.on('offline/investment/updateFile', ({ data }) =>
    data.n000116Id ? write(data.n000116Id, data.title, data.file) : add(data, data.file),
  )
  platform.on('offline/investment/delCopywriting', ({ data }) => {
    entries = entries.filter(({ n000116Id }) => n000116Id !== Number(data.n000116Id))
    return body({ code: 200, msg: '已删除' })
  })
}
