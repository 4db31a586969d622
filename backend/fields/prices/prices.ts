/*
 * Answers price calls for suppliers and staff, from the lists and price changes down to single
 * stores, daily sales plans and ways of selling. A spec keeps its selling prices per unit in
 * thousandths, its settlement price for the whole spec, and a store prices by unit or by spec, so
 * sellAt, storeRow and shopButieUpdate convert between them. List calls run through goodsOf, line
 * and entries, which pages by goods. Changes for a later day wait in held.scheduled until the
 * morning run applies them. The maps follows, plans and modes belong to one run of prices and
 * start out empty.
 */
import { dateText, today } from '@/common/period'
import { body, type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec, yuan } from '../../records/cart'
import { bigClasses, smallClasses } from '../../records/goods'
import { merchantOf } from '../../records/orders'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * Missing text still gives one entry, the empty string, so a loop over the result runs at least
 * once.
 */
const listOf = (text: unknown) => String(text ?? '').split(',')
/** Lists that travel side by side have an entry for each row. */
function sideBySide(...lists: unknown[]) {
  // A list that was not sent counts 0 and an empty one counts 1. Leaving one list out is therefore
  // refused as soon as another is there.
  const lengths = lists.map(list => (list === undefined ? 0 : listOf(list).length))
  if (new Set(lengths).size > 1) refuse('提交的数据不完整')
}
/** How a goods earns against its competitor, unless it was told otherwise. */
const COMMISSION = 20_039
/**
 * Rounds to two decimals on binary numbers, so an apparent half may fall down: 1.005 * 100 is
 * slightly under 100.5 and gives 1, not 1.01.
 */
const round = (value: number) => Math.round(value * 100) / 100

/** Suppliers' settlement prices against their competitors, by day and by store. */
export default function prices(platform: Platform) {
  const { shop } = platform
  const terms = priceTerms(platform)
  const stores = storeGoodsOf(platform)
  const suppliers = supplierGoodsOf(platform)
  // An unknown id ends the call here, so callers can use goods and spec without a check of their
  // own.
  const find = (cphtid: unknown) => findSpec(shop, Number(cphtid)) ?? refuse('没有这个规格')
  // For calls that name a supplier: the goods found is checked against shid before the caller gets
  // to change it.
  const findOwn = (cphtid: unknown, shid: unknown) => {
    const found = find(cphtid)
    suppliers.check(shid, found.goods)
    return found
  }

  // The word All takes in the goods of every supplier. Anything else must match shid as a number,
  // so a call without shid finds nothing.
  const goodsOf = ({ data }: Call) =>
    shop.fresh.filter(({ shid }) => data.shid === 'All' || shid === Number(data.shid))
  // A state that is blank, 0 or no number lets any spec through.
  const isIn = (state: unknown, spec: Spec) => !Number(state) || spec.state === Number(state)

  const counted = (call: Call) => {
    // The figures are for specs: a goods with three specs on state 1 adds 3.
    const states = goodsOf(call).flatMap(({ specs }) => specs.map(({ state }) => state))
    const count = (state: number) => states.filter(one => one === state).length
    return [
      { name: '上架', count: count(1) },
      { name: '下架', count: count(2) },
    ]
  }
  platform.on('business/productpricecount', counted)
  const smallNames = new Map(
    bigClasses.flatMap(({ id }) => smallClasses(id)).map(({ id, text }) => [id, text]),
  )
  const bigNames = new Map(bigClasses.map(({ id, text }) => [id, text]))
  // Counts goods by small class. One fitting spec is enough for a goods to count, and further ones
  // do not count it again.
  const classes = (call: Call) => {
    const ids = new Map<number, number>()
    for (const goods of goodsOf(call))
      if (goods.specs.some(spec => isIn(call.data.states, spec)))
        ids.set(goods.smallClass, (ids.get(goods.smallClass) ?? 0) + 1)
    return [...ids].map(([xlid, sl]) => ({
      xlid,
      name: smallNames.get(xlid) ?? '',
      sl,
    }))
  }
  platform.on('business/productpricecountxl', call => {
    const list = classes(call)
    return body({ code: 200, msg: '', data: list, data1: list, data2: [], data3: [] })
  })
  platform.on('business/productpricecountxlRiqi', call => {
    needs(call.data, 'riqi', 'tjstate')
    return classes(call)
  })
  const competitors = [
    { id: 20_040, name: '同行 A' },
    { id: 20_041, name: '同行 B' },
    { id: 20_042, name: '不跟随' },
  ]
  platform.on(
    'business/productsetjingduifs',
    () => body({ code: 200, msg: '', data: competitors, data2: [] }),
    { open: true },
  )

  // One row of a price list. The member price, fwf and jdmaijia are per unit, while jiesuanjia,
  // ydyuanjia and ydvipPrice are for the whole spec.
  function line(goods: Goods, spec: Spec) {
    const held = terms.of(goods, spec)
    const inStores = stores.everywhere(spec.cphtid)
    const [first] = inStores
    const member = yuan(spec.prices.member)
    /** What lies between the settlement price and the member price, as the screens work it out. */
    const fee = round(member - held.settlement / spec.units + held.subsidy)
    // With a member price of 7, a settlement of 25 for 5 units and a subsidy of 1, fwf is 7 - 5 +
    // 1 = 3. The stock and n000069id shown come from the first store alone, while sjcount and
    // xjcount look at all stores that carry the spec. A scheduled change with both jsjs and
    // yuanjia gives two entries in daiSxTiaojiaVoList, and a price of 0 gives none.
    return {
      cphtid: spec.cphtid,
      cpid: goods.mcid,
      mcid: goods.mcid,
      shid: goods.shid,
      name: goods.name,
      mfname: `${spec.smsl}${spec.smdw}`,
      xlid: goods.smallClass,
      state: spec.state,
      jiesuanjia: held.settlement,
      jishu: spec.units,
      jdmaijia: held.competitor || '',
      bili: held.ratio,
      jdjiesuanjia: held.competitor
        ? round(held.competitor * (1 - held.ratio / 100) * spec.units).toFixed(2)
        : '',
      jdghj: 0,
      wlf: 0.5,
      shbutie: held.subsidy,
      dianbutie: 0,
      fwf: fee,
      byf: 0,
      mdj: member,
      ydyuanjia: yuan(spec.prices.original * spec.units),
      ydvipPrice: yuan(spec.prices.member * spec.units),
      iscz: held.weighed,
      isguoye: held.overnight,
      isbp: held.hot,
      isShop: held.channels.stores,
      isCanguan: held.channels.restaurant,
      isJiaTing: held.channels.household,
      lockTime: 0,
      gzdjiesuanjia: suppliers.of(goods).gzdjiesuanjia,
      gzdghj: held.settlement,
      priceShopVoList: first
        ? [
            {
              kucun: first.stock,
              byf: 0,
              fwf: fee,
              shbutie: held.subsidy,
              dianbutie: 0,
              mdj: member,
              n000069id: first.n000069,
            },
          ]
        : [],
      productTydPriceVo: {
        fhyPriceMin: yuan(spec.prices.original * spec.units),
        hyPriceMin: yuan(spec.prices.member * spec.units),
        sjcount: inStores.filter(({ sjzt }) => sjzt === ON_SHELF).length,
        xjcount: inStores.filter(({ sjzt }) => sjzt === OFF_SHELF).length,
      },
      daiSxTiaojiaVoList: held.scheduled.flatMap(({ riqi, jsjs, yuanjia }) => [
        ...(jsjs ? [{ type: 1, jsjs, riqi }] : []),
        ...(yuanjia ? [{ type: 2, yuanjia, riqi }] : []),
      ]),
    }
  }
  // Gives one array of rows for each goods. The filters by name and class work on goods, those by
  // state, shop and isbp on finished rows.
  const entries = (call: Call, fits: (goods: Goods) => boolean = () => true) => {
    const { keys = '', states, xlid, lockShop, isbp } = call.data
    // The page is cut last, after goods without a matching row are gone. Otherwise a page could
    // come out short or empty while later ones still had rows.
    return paged(
      goodsOf(call)
        .filter(fits)
        .filter(
          ({ name, smallClass }) => name.includes(keys) && (!xlid || smallClass === Number(xlid)),
        )
        .map(goods => goods.specs.map(spec => line(goods, spec)))
        .map(lines =>
          lines.filter(
            one =>
              (!Number(states) || one.state === Number(states)) &&
              (!lockShop || one.isShop === Number(lockShop)) &&
              (!isbp || one.isbp === Number(isbp)),
          ),
        )
        .filter(lines => lines.length),
      { pageNum: 1, pageSize: 20, ...call.data },
    )
  }
  platform.on('business/productpricelistnew240203', call =>
    entries(call).map(priceVoList => ({ priceVoList })),
  )
  // Here the groups are dissolved, so a page may hold more rows than pageSize, which counts goods.
  platform.on('business/productpricelistnew', call =>
    body({ code: 200, msg: '', data1: entries(call).flat(), data2: [], data3: [] }),
  )

  platform.on('business/productpricelist', call => {
    // The larger page size replaces the caller's, so that the three groups are split from up to
    // 1000 goods instead of one screenful.
    const lines = entries({ ...call, data: { ...call.data, pageSize: 1000 } }).flat()
    // Goods without an entry in follows count as COMMISSION. The map is declared further down,
    // which works because this runs when a call comes in, after prices has set everything up.
    const ofKind = (kind: number) =>
      lines.filter(({ mcid }) => (follows.get(mcid)?.cylx ?? COMMISSION) === kind)
    return body({
      code: 200,
      msg: '',
      data1: ofKind(COMMISSION),
      data2: ofKind(20_040),
      data3: ofKind(20_041),
    })
  })

  function sellAt(price: number, goods: Goods, spec: Spec, who: string) {
    // The note must come before the assignment, as it works out the old price for the whole spec
    // from the value that is about to be replaced.
    terms.note(goods, spec, yuan(spec.prices.original * spec.units), price, who)
    spec.prices.original = (price * 1000) / spec.units
    // Rounding happens per store unit and can show later: 10 for a weighed spec of 3 units is
    // stored as 3.33, and storeRow turns that back into 9.99.
    for (const one of stores.everywhere(spec.cphtid)) one.original = round(price / unitsOf(one))
  }
  platform.eachMorning(() => {
    for (const goods of shop.fresh)
      for (const spec of goods.specs) {
        const held = terms.of(goods, spec)
        // Changes from earlier days are taken too, so a day on which this did not run is made up
        // for the next time.
        const due = held.scheduled.filter(({ riqi }) => riqi <= today())
        // Taken off the schedule before they are applied, so that the next morning does not apply
        // them again.
        held.scheduled = held.scheduled.filter(change => !due.includes(change))
        // Sorted by day, so that of two due changes to the same price the later one stands. A
        // price of 0 is skipped and leaves the present one as it is.
        for (const { jsjs, yuanjia, vip, by } of due.sort((a, b) => a.riqi.localeCompare(b.riqi))) {
          if (jsjs) terms.settle(goods, spec, jsjs, by)
          if (vip) spec.prices.member = (vip * 1000) / spec.units
          if (yuanjia) sellAt(yuanjia, goods, spec, by)
        }
      }
  })

  /** Prices that count from tomorrow on wait until then. */
  const tomorrow = () => dateText(Date.now() + 86_400_000)
  platform.on('business/productpricedonewshop240203', ({ data, member }) => {
    sideBySide(data.cphtids, data.jsjs, data.shbuties, data.jdghjs, data.jdjsjs, data.jdmjs)
    const subsidies = listOf(data.shbuties)
    const prices = listOf(data.jsjs)
    for (const [place, cphtid] of listOf(data.cphtids).entries()) {
      const { goods, spec } = findOwn(cphtid, data.shid)
      const price = Number(prices[place])
      // Refuses 0, negative numbers and text that is no number, since a comparison with NaN is
      // false.
      if (!(price > 0)) refuse('结算价必须大于0')
      // Type 2 puts the price on the schedule for the morning run, with 0 for the two prices it
      // does not touch. With other types it is settled straight away.
      if (Number(data.type) === 2)
        terms.of(goods, spec).scheduled.push({
          id: terms.nextId(),
          riqi: tomorrow(),
          jsjs: price,
          yuanjia: 0,
          vip: 0,
          by: member.uname,
        })
      else terms.settle(goods, spec, price, member.uname)
      // Subsidy and fishEgg do not wait, even if the price does. A subsidy that cannot be read
      // becomes 0, while a fishEgg that was not sent keeps its former value.
      const held = terms.of(goods, spec)
      held.subsidy = Number(subsidies[place]) || 0
      held.fishEgg = Number(data.fishEgg ?? held.fishEgg)
    }
    return done('保存成功')
  })
  platform.on('business/productpricedo', ({ data, member }) => {
    sideBySide(data.cphtids, data.jsjs, data.jdghjs, data.jdjsjs, data.jdmjs)
    const prices = listOf(data.jsjs)
    for (const [place, cphtid] of listOf(data.cphtids).entries()) {
      const { goods, spec } = find(cphtid)
      terms.settle(goods, spec, Number(prices[place]), member.uname)
    }
    return done('保存成功')
  })
  platform.on('business/shopFhyPriceUpdateByN15069', ({ data, member }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    const price = Number(data.nonMemberPrices)
    if (!(price > 0)) refuse('原价必须大于0')
    // A booked price goes through sellAt as well, only later, so the note and the stores' prices
    // follow on the day it comes into force.
    if (Number(data.type) === 2)
      terms.of(goods, spec).scheduled.push({
        id: terms.nextId(),
        riqi: tomorrow(),
        jsjs: 0,
        yuanjia: price,
        vip: 0,
        by: member.uname,
      })
    else sellAt(price, goods, spec, member.uname)
    return done('保存成功')
  })
  platform.on('business/updateisChengzhong', ({ data }) => {
    const { goods, spec } = find(data.cphtid)
    // Two values are kept, 100 and 101. Whatever is not 100 is stored as 101.
    terms.of(goods, spec).weighed = Number(data.iscz) === 100 ? 100 : 101
    return done()
  })
  platform.on('business/updateShouMaiLx', ({ data }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    // The spec must belong to the goods the call names, or a flag would land on another goods.
    if (goods.mcid !== Number(data.mcid)) refuse('没有这个商品')
    const held = terms.of(goods, spec)
    const state = Number(data.state)
    if (Number(data.type) === 4) held.hot = state === 100 ? 100 : 0
    else {
      // Type 1 is restaurant, 2 household and 3 stores, by position in the array. Type 4 was dealt
      // with above, as it is a flag of its own and no channel.
      const channel = (['restaurant', 'household', 'stores'] as const)[Number(data.type) - 1]
      held.channels[channel!] = state
    }
    return done()
  })
  platform.on('business/updateproceguoye', ({ data }) => {
    // The state is sent for a goods but held by spec, so it is written to each of its specs.
    for (const goods of shop.fresh.filter(({ mcid }) => mcid === Number(data.mcid)))
      for (const spec of goods.specs) terms.of(goods, spec).overnight = Number(data.state)
    return done()
  })
  platform.on('business/shnamelist', () =>
    shop.shops
      .filter(({ hyid }) => hyid === 1)
      .map(({ shid, name, phone }) => ({ shid, shname: name, dianhua: phone, jiancheng: name })),
  )

  // Which competitor a goods follows, and how it earns against it.
  const follows = new Map<number, { jdlx: number; cylx: number; bili: number }>()
  // The saved choice is spread last and replaces the defaults. For a goods without one the spread
  // adds nothing, and the defaults stand.
  platform.on('business/productsetchanpin', call =>
    goodsOf(call)
      .filter(goods => goods.specs.some(spec => isIn(call.data.states, spec)))
      .map(({ mcid, name }) => ({
        mcid,
        name,
        jdlx: 20_040,
        cylx: COMMISSION,
        bili: 8,
        ...follows.get(mcid),
      })),
  )
  platform.on('business/productsetdo', ({ data }) => {
    const [ratios, kinds, rivals] = [data.bilis, data.ccfss, data.jdlxs].map(listOf)
    // The position ties the lists together: the second goods takes the second ratio, kind and
    // rival. Saving again replaces a goods' entire entry.
    for (const [place, mcid] of listOf(data.mcids).entries())
      follows.set(Number(mcid), {
        jdlx: Number(rivals![place]),
        cylx: Number(kinds![place]),
        bili: Number(ratios![place]),
      })
    return done('保存成功')
  })

  // Prices for a day to come.
  platform.on('business/productpricelistnewRiqi240513', call => {
    const { riqi, tjstate } = call.data
    // Only a change for exactly this day is shown. The first match is taken, which is why
    // productpricedoriqi removes an older booking for the day before it adds a new one.
    const changeOf = (goods: Goods, spec: Spec) =>
      terms.of(goods, spec).scheduled.find(change => change.riqi === riqi)
    const isChanged = (goods: Goods) => goods.specs.some(spec => changeOf(goods, spec))
    // Without tjstate all goods pass. With '100' those with a change for the day pass, with any
    // other value those without one.
    const fits = (goods: Goods) => !tjstate || isChanged(goods) === (tjstate === '100')
    // Reading the first row is sound because entries drops goods that have none left, and the rows
    // of a group share one goods.
    return entries(call, fits).map(lines => ({
      mcid: lines[0]!.mcid,
      name: lines[0]!.name,
      priceVoRiqiList: lines.map(one => {
        // A row does not carry its schedule by day, so the spec is looked up again from its id.
        const { goods, spec } = find(one.cphtid)
        const change = changeOf(goods, spec)
        return {
          cphtid: one.cphtid,
          mcid: one.mcid,
          name: one.name,
          mfname: one.mfname,
          jishu: one.jishu,
          state: one.state,
          jiesuanjia: one.jiesuanjia,
          ydyuanjia: one.ydyuanjia,
          ydvipPrice: one.ydvipPrice,
          ghjiesuanjia: change?.jsjs || '',
          ghydyuanjia: change?.yuanjia || '',
          ghydvipPrice: change?.vip || '',
          n0000135id: change?.id ?? '',
        }
      }),
    }))
  })
  platform.on('business/findvippirce', ({ data }) => {
    suppliers.find(data.n15146)
    // The quantity only has to be above 0 and does not enter the result: a price of 10 gives 11.2
    // for 1 as well as for 3.
    return Number(data.num) > 0 ? round(Number(data.price) * 1.12) : refuse('请输入正确的数量')
  })
  platform.on('business/productpricedoriqi', ({ data, member }) => {
    sideBySide(data.cphtid, data.jsjs, data.yuanjia, data.vipPrice, data.isyuding)
    // A blank place in a list becomes 0 further down, which the morning run skips. So '12,,15'
    // changes the first and third spec and leaves that price of the second alone.
    const [settle, full, vip] = [data.jsjs, data.yuanjia, data.vipPrice].map(listOf)
    for (const [place, cphtid] of listOf(data.cphtid).entries()) {
      const { goods, spec } = findOwn(cphtid, data.shid)
      const held = terms.of(goods, spec)
      // A new booking replaces whatever the spec had for that day, including prices the new one
      // leaves at 0. Other days stay booked.
      held.scheduled = held.scheduled.filter(({ riqi }) => riqi !== data.riqi)
      held.scheduled.push({
        id: terms.nextId(),
        riqi: data.riqi,
        jsjs: Number(settle![place]),
        yuanjia: Number(full![place]),
        vip: Number(vip![place]),
        by: member.uname,
      })
    }
    return done('保存成功')
  })
  platform.on('business/productpricedoriqiDelete', ({ data }) => {
    // The search stays within the supplier's own goods, so an id booked for another supplier is
    // not removed. An id that matches nothing changes nothing, and the answer is the same.
    for (const goods of suppliers.own(data.shid))
      for (const spec of goods.specs) {
        const held = terms.of(goods, spec)
        held.scheduled = held.scheduled.filter(({ id }) => id !== Number(data.n000135id))
      }
    return done('删除成功')
  })

  // What was changed, by day and by goods.
  platform.on('business/getshtjjl', ({ data }) => {
    const { pageNum = 1, pageSize = 20 } = data
    // Two ways to ask: without a day, the history of one spec or goods in pages; with a day, all
    // matching records of one supplier at once. If neither spec nor goods is given, the first way
    // looks for goods 0.
    if (!data.sj)
      return paged(
        terms.records.filter(({ cphtid, mcid }) =>
          data.cphtid ? cphtid === Number(data.cphtid) : mcid === Number(data.mcid ?? 0),
        ),
        { pageNum, pageSize },
      )
    return terms.records.filter(
      ({ shid, shsj, cpmc }) =>
        shid === Number(data.shid) && shsj.startsWith(data.sj) && cpmc.includes(data.ssval ?? ''),
    )
  })
  platform.on('business/getshtjjlname', ({ data }) => {
    needs(data, 'cphtid', 'shid', 'pageNum', 'pageSize')
    // An unknown goods gives an empty list, not a refusal.
    return (shop.fresh.find(({ mcid }) => mcid === Number(data.mcid))?.specs ?? []).map(spec => ({
      mcid: data.mcid,
      cphtid: spec.cphtid,
      gg: `${spec.smsl}${spec.smdw}`,
    }))
  })
  platform.on('business/cphtshoumailist', ({ data }) =>
    data.pageNum > 1
      ? []
      : [1, 2, 3].map(day => ({
          riqi: `2026-12-${22 - day}`,
          shuliang: 12 - day,
          jine: (128.5 / day).toFixed(2),
        })),
  )

  // One spec in every self-service store.
  const nameOf = (storeId: number) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === storeId)!
  /** Stores price what they weigh by the smallest unit, suppliers by the spec. */
  const unitsOf = ({ weighed, cphtid }: StoreGoods) => (weighed ? find(cphtid).spec.units : 1)
  // Turns a store's figures back into prices for the whole spec, the form shopButieUpdate takes
  // them in. A weighed spec of 5 units with a member price of 6 shows 30, one that is not weighed
  // shows its price unchanged.
  const storeRow = (one: StoreGoods) => {
    const { goods, spec } = find(one.cphtid)
    const perSpec = (price: number) => round(price * unitsOf(one))
    return {
      n000069id: one.n000069,
      dpcode: nameOf(one.storeId).serialNum,
      dpname: nameOf(one.storeId).offlineStoreName,
      jckcsl: one.stock,
      state: one.sjzt,
      jsj: terms.of(goods, spec).settlement,
      shbutie: perSpec(one.shButie),
      mdj: perSpec(one.member),
      nonMemberPrices: perSpec(one.original),
      shopvlmVip: '',
      shopvlmYuanjia: '',
      ggname: one.spec,
    }
  }
  // Rows are built after the page is cut, so the look-ups in storeRow are made for the stores
  // shown and no others.
  platform.on('business/productpricelistnewTyd', ({ data }) =>
    paged(
      stores
        .everywhere(data.cphtid)
        .filter(({ sjzt }) => !data.states || sjzt === Number(data.states))
        .filter(({ storeId }) => nameOf(storeId).offlineStoreName.includes(data.keys ?? '')),
      data,
    ).map(storeRow),
  )
  platform.on('business/productpricelistnewTydTotal', ({ data }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    const price = yuan(spec.prices.original * spec.units)
    // All stores that carry the spec are counted under the spec's own original price, whatever
    // each has stored. The settlement price is given per unit: 20 for 5 units shows 4.
    return {
      productTydPriceFhyVoList: [{ fhyPrice: price, total: stores.everywhere(spec.cphtid).length }],
      b30054: round(terms.of(goods, spec).settlement / spec.units),
      fhyPriceMin: price,
    }
  })
  platform.on('business/productpricelistnewTydweishezhi', ({ data }) => {
    needs(data, 'states')
    const { spec } = findOwn(data.cphtid, data.shid)
    // The ids of stores that already carry the spec, to be left out of the list below.
    const held = stores.everywhere(spec.cphtid).map(({ storeId }) => storeId)
    return paged(
      offlineStores
        .filter(({ offlineStoreId }) => !held.includes(offlineStoreId))
        .filter(({ offlineStoreName }) => offlineStoreName.includes(data.keys)),
      data,
    ).map(store => ({
      n000069id: `new-${spec.cphtid}-${store.offlineStoreId}`,
      dpcode: store.serialNum,
      dpname: store.offlineStoreName,
    }))
  })
  platform.on('business/shopButieUpdate', ({ data }) => {
    const subsidies = listOf(data.newButies)
    const prices = listOf(data.nonMemberPrices)
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    for (const [place, id] of listOf(data.n000069ids).entries()) {
      // For 'new-88-12' this gives storeId '12'. The id of an existing record does not match,
      // which leaves storeId undefined and leads to the update below.
      const [, storeId] = /^new-\d+-(\d+)$/.exec(id) ?? []
      const sent = { shButie: Number(subsidies[place]), original: Number(prices[place]) }
      // A store that takes up the spec begins off the shelf and without stock, so saving a price
      // does not yet put it on sale.
      if (storeId)
        stores.add(Number(storeId), goods, spec, { ...sent, sjzt: OFF_SHELF, stock: 0, hjId: 0 })
      else {
        const one = stores.find(id)!
        // The ids come from the call, so each record is compared with the spec that passed the
        // supplier check.
        if (one.cphtid !== spec.cphtid) refuse('该店没有这个规格')
        // The subsidy is kept unrounded, so storeRow gets back what was sent: 1 over 3 units shows
        // as 1 again. The price is rounded to two decimals before it is stored.
        one.shButie = sent.shButie / unitsOf(one)
        one.original = round(sent.original / unitsOf(one))
      }
    }
    return done('保存成功')
  })
  platform.on('business/shopButiedelete', ({ data }) => {
    // Both the record and its supplier must match, so a supplier cannot remove the record of
    // another.
    const place = stores.all.findIndex(
      ({ n000069, shid }) => n000069 === Number(data.n000069id) && shid === Number(data.shid),
    )
    if (place < 0) refuse('该店没有这个规格')
    stores.all.splice(place, 1)
    return done('删除成功')
  })
  const shelve = (ids: string[], state: unknown) => {
    // Ids arrive as text while n000069 is a number, hence the conversion. Ids that match no record
    // are passed over.
    for (const one of stores.all.filter(({ n000069 }) => ids.includes(String(n000069))))
      one.sjzt = Number(state) === ON_SHELF ? ON_SHELF : OFF_SHELF
    return done(Number(state) === 30136 ? '上架成功' : '下架成功')
  }
  platform.on('business/shopshangxiajia', ({ data }) => {
    const { spec } = findOwn(data.cphtid, data.shid)
    const held = stores.everywhere(spec.cphtid).map(({ n000069 }) => String(n000069))
    const ids = listOf(data.n000069ids)
    // One id that does not belong to the spec refuses the whole call, before any store has
    // changed.
    return ids.every(id => held.includes(id)) ? shelve(ids, data.state) : refuse('该店没有这个规格')
  })
  platform.on('experienceshopset/shangxiajia', ({ data }) =>
    shelve([String(data.tydProductId)], data.status),
  )

  // How much of each goods is sold on a day.
  const plans = new Map<string, number>()
  platform.on('business/SalesPlan', call => {
    const { riqi, ssVal = '', state } = call.data
    return paged(
      shop.fresh
        .filter(({ shid, name }) => shid === Number(call.data.shId) && name.includes(ssVal))
        .filter(goods => isIn(state, goods.specs[0]!)),
      { pageNum: 1, pageSize: 10_000, ...call.data },
    ).map(({ mcid, name, specs: [spec] }) => {
      // No plan and a plan of 0 are different: the first shows a blank, the second shows 0 and has
      // a difference worked out.
      const planned = plans.get(`${riqi} ${mcid}`)
      const sold = riqi === today() ? mcid % 7 : 0
      // The difference is what must still come in to meet the plan: 50 planned, 2 sold and 30 in
      // buhuo leave 18. It is negative when there is more than the plan needs.
      return {
        cpId: mcid,
        cpName: name,
        kc: spec!.buhuo,
        kcShuZhi: spec!.buhuo,
        todaySellable: planned ?? '',
        todaySold: sold,
        kcDifference: planned === undefined ? '' : planned - sold - spec!.buhuo,
      }
    })
  })
  platform.on('business/SalesPlanSave', ({ data }) => {
    sideBySide(data.cpIds, data.drJhs, data.drYss, data.kcCs, data.kcSls)
    const wanted = listOf(data.drJhs)
    for (const [place, id] of listOf(data.cpIds).entries()) {
      suppliers.check(data.shId, suppliers.find(id))
      // The key is the day and the goods id with a space between. SalesPlan builds the same text
      // to find the plan, so the two must change together.
      const key = `${data.riqi} ${id}`
      // Sending -1 withdraws the plan, while a blank becomes 0 and is stored as a plan of 0.
      if (Number(wanted[place]) === -1) plans.delete(key)
      else plans.set(key, Number(wanted[place]))
    }
    return done('保存成功')
  })

  // Staff read what suppliers are paid.
  platform.on('suppliermanage/getmajorclass', ({ data }) =>
    [...new Set(shop.fresh.map(({ bigClass }) => bigClass))]
      .filter(id => !data.majorClassId || id === Number(data.majorClassId))
      .map(id => ({ majorClassId: id, majorClassName: bigNames.get(id) })),
  )
  platform.on('suppliermanage/getsubclass', ({ data }) =>
    smallClasses(Number(data.majorClassId)).map(({ id, text }) => ({
      subClassId: id,
      subClassName: text,
    })),
  )
  platform.on('suppliermanage/getsettlementpricelists', ({ data }) => {
    needs(data, 'startTime', 'deadLine')
    // One row for each goods, with the size and settlement price of its first spec. Class and
    // supplier filters count only when they are given.
    return {
      lists: paged(
        shop.fresh
          .filter(({ bigClass }) => !data.mainClassId || bigClass === Number(data.mainClassId))
          .filter(({ smallClass }) => !data.subbClassId || smallClass === Number(data.subbClassId))
          .filter(({ shid }) => !data.supplierId || shid === Number(data.supplierId))
          .filter(({ name }) => name.includes(data.search)),
        data,
      ).map(goods => ({
        cpId: goods.mcid,
        productName: goods.name,
        img: goods.img,
        norms: `${goods.specs[0]!.smsl}${goods.specs[0]!.smdw}`,
        supplierName: shop.shops.find(({ shid }) => shid === goods.shid)!.name,
        settlementPrice: terms.of(goods, goods.specs[0]!).settlement,
        shelfTime: '2026-11-03',
      })),
    }
  })

  // Suppliers ask to sell by stock, openly or a fixed number.
  const modes = new Map<number, { type: number; specifyNum: number; lowSellNum: number }>()
  // Goods nobody has applied for sell by stock, with a lowest number of 1. The default is made on
  // the spot and not stored in the map.
  const modeOf = (mcid: number) => modes.get(mcid) ?? { type: 1684, specifyNum: 0, lowSellNum: 1 }
  platform.on('apply/sellApplyBigCategory', () => [
    { name: '长沙市' },
    [...new Set(shop.fresh.map(({ bigClass }) => bigClass))].map(id => ({
      id,
      name: bigNames.get(id),
    })),
  ])
  platform.on('apply/sellApplySmallCategory', ({ data }) =>
    smallClasses(Number(data.bigCateId)).map(({ id, text }) => ({ id, name: text })),
  )
  function ofClass({ data, member }: Call) {
    // The supplier is worked out from the member together with merchantId, and the goods are then
    // limited to that supplier. The big class is required, the small one is optional.
    const merchant = merchantOf(shop, member, data.merchantId)
    return shop.fresh.filter(
      ({ shid, bigClass, smallClass }) =>
        shid === merchant &&
        bigClass === Number(data.bigCateId) &&
        (!data.smallCateId || smallClass === Number(data.smallCateId)),
    )
  }
  const modeNames: Record<number, string> = { 1684: '库存售卖', 1683: '敞开卖', 1685: '指定数量' }
  // Object.entries puts whole-number keys in ascending order, so the answer runs 1683, 1684, 1685
  // however modeNames is written. The modes are counted within the chosen class.
  platform.on('apply/sellApplyClassifyNum', call =>
    Object.entries(modeNames).map(([id, text]) => ({
      id: Number(id),
      text,
      sl: ofClass(call).filter(({ mcid }) => modeOf(mcid).type === Number(id)).length,
    })),
  )
  platform.on('apply/sellApplyDetail', call =>
    ofClass(call)
      .filter(({ name }) => name.includes(call.data.keyword ?? ''))
      .filter(
        ({ mcid }) => !(call.data.sellType > 0) || modeOf(mcid).type === Number(call.data.sellType),
      )
      .map(({ mcid, name }) => ({ cpid: mcid, name, planPresale: 0, ...modeOf(mcid) })),
  )
  platform.on('apply/submitSellApply', ({ data }) => {
    needs(data, 'processId', 'type')
    // The former way and number are only checked for their length here and are not compared with
    // what is stored.
    sideBySide(data.cpmcId, data.beforeWay, data.beforeNum, data.way, data.num, data.lowSellNum)
    const [ways, numbers, lows] = [data.way, data.num, data.lowSellNum].map(listOf)
    // The new mode is stored right away, so the counts and details read through modeOf show it on
    // the next call.
    for (const [place, id] of listOf(data.cpmcId).entries())
      modes.set(Number(id), {
        type: Number(ways![place]),
        specifyNum: Number(numbers![place]),
        lowSellNum: Number(lows![place]),
      })
    return done('申请已提交')
  })
}
