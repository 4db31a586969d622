/*
 * Answers the calls by which a supplier's goods are listed, priced, restocked, put on or off the
 * shelf and given temporary prices. The handlers share record objects fetched once per platform:
 * they find goods or specs there, mostly check who owns them, then either change them in place or
 * shape them into reply rows. Prices are kept for one unit and multiplied up to the spec being
 * sold. The last step registers the handlers for trial prices and offers, which keep their own
 * list in memory and also write the current offer onto the spec.
 */
import { shiftDays, today } from '@/common/period'
import type { Sent } from '../../calls'
import { body, type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec, idsOf, yuan } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import { timeText } from '../../records/orders'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { ON_SHELF, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * Keeps two decimals, so 1.239 becomes 1.24. Sums are built up unrounded and passed through here
 * once at the end, which keeps rounding errors from adding up.
 */
const round = (value: number) => Math.round(value * 100) / 100

/** A supplier's shelf: what lies on it, in which specs, at which prices. */
export default function shelf(platform: Platform) {
  const { shop } = platform
  const records = supplierGoodsOf(platform)
  const terms = priceTerms(platform)
  const stores = storeGoodsOf(platform)
  const tree = classTreeOf(platform)
  // Callers take the result apart at once, so refuse has to break off the call when the id is
  // unknown.
  const find = (cphtid: unknown) => findSpec(shop, Number(cphtid)) ?? refuse('没有这个规格')
  // The price of one unit is multiplied by the spec's units before rounding. Rounding the unit
  // price first would multiply its error by the pack size.
  const whole = (spec: Spec, kind: keyof Spec['prices']) =>
    round(yuan(spec.prices[kind] * spec.units))

  // State 3 is decided by stock alone and does not consult stateOf. A missing, zero or non-numeric
  // state lets all goods pass, because NaN is falsy just like 0.
  const isIn = (state: unknown) => (goods: Goods) => {
    if (Number(state) === 3) return records.stockOf(goods) === 0
    return !Number(state) || records.stateOf(goods) === Number(state)
  }
  // Case-sensitive substring match. Without the fallback, missing keys would be searched for as
  // the text "undefined".
  const named =
    (keys: unknown) =>
    ({ name }: Goods) =>
      name.includes(String(keys ?? ''))

  // The whole goods with its ways to sell it.
  const LOGISTICS = 0.05
  // The delivery fee is split out of the member price, not added to it, so spjg and byf together
  // give that price again. With a member price of 40 and smsl 10, byf is 2, spjg 38, zxdj 4 and
  // byfmx 0.2.
  function card({ shid }: Goods, spec: Spec) {
    const byf = round(whole(spec, 'member') * LOGISTICS)
    return {
      cphtid: spec.cphtid,
      shid,
      state: spec.state,
      smsl: spec.smsl,
      smdw: spec.smdw,
      zxdj: round(whole(spec, 'member') / spec.smsl),
      spjg: round(whole(spec, 'member') - byf),
      byf,
      byfmx: round(byf / spec.smsl),
    }
  }
  // dsl is read from the last spec and xsl from the first, so both depend on the order in which
  // specsOf returns them. Goods with a single spec show the same number twice.
  function shelfRow(goods: Goods) {
    const { bigUnit: ddw, smallUnit: xdw } = records.modelOf(goods)
    const specs = records.specsOf(goods)
    return {
      mcid: goods.mcid,
      name: goods.name,
      shid: goods.shid,
      ddw,
      xdw,
      kc: records.stockOf(goods),
      kcmc: `${records.stockOf(goods)}${xdw}`,
      dsl: specs.at(-1)?.smsl ?? '',
      xsl: specs[0]?.smsl ?? '',
      state: records.stateOf(goods),
      isqy: records.of(goods).isqy,
      list: specs.map(spec => card(goods, spec)),
    }
  }
  platform.on('business/list', ({ data }) => {
    needs(data, 'changxian', 'date')
    const rows = records
      .own(data.shid)
      .filter(goods => !data.mcid || goods.mcid === Number(data.mcid))
      .filter(goods => named(data.keys)(goods) && isIn(data.state)(goods))
    // Only the requested page is turned into rows, while total counts the matches before paging so
    // that the caller can work out how many pages there are.
    const pageInfo = { list: paged(rows, data).map(shelfRow), total: rows.length }
    return body({ code: 200, msg: '', pageInfo })
  })
  platform.on('business/spglshuliang', ({ data }) => {
    const own = records.own(data.shid)
    return {
      quanbu_sl: own.length,
      sjz_sl: own.filter(isIn(1)).length,
      yxj_sl: own.filter(isIn(2)).length,
      warehouseList: [],
    }
  })

  function price(goods: Goods, spec: Spec) {
    // The prices agreed for this pair of goods and spec; the handler that adds a spec writes its
    // channels into the same kind of record.
    const held = terms.of(goods, spec)
    return {
      cphtid: spec.cphtid,
      mfname: `${spec.smsl}${spec.smdw}`,
      ydyuanjia: whole(spec, 'original'),
      ydvipPrice: whole(spec, 'member'),
      jiesuanjia: held.settlement,
      state: spec.state,
      jishu: spec.units,
      jdmaijia: held.competitor || '',
      jdghj: 0,
      shbutie: held.subsidy,
      fishEgg: held.fishEgg,
    }
  }
  // Shared by the detail view and the newer list, so a field added to price shows up in both.
  const pricesOf = (goods: Goods) => records.specsOf(goods).map(spec => price(goods, spec))
  platform.on('business/listDetail', ({ data }) => {
    needs(data, 'pageNum', 'pageSize', 'state', 'changxian', 'shid', 'date', 'keys')
    const goods = records.find(data.mcid)
    const { mcid, shid, ddw, xdw } = shelfRow(goods)
    const { gzdjiesuanjia } = records.of(goods)
    // This price is the supply price and hides the function of the same name within the handler.
    // The rows below still reach that function because pricesOf is defined outside.
    const { price, fee } = records.supplyOf(goods)
    return {
      mcid,
      shid,
      ddw,
      xdw,
      gzdjiesuanjia: gzdjiesuanjia || '',
      gzdghj: price,
      gzdghf: fee,
      productPriceVoList: pricesOf(goods),
    }
  })

  // The newer list sorts and narrows down by itself.
  const first = (goods: Goods) => records.specsOf(goods)[0]
  // Goods are ranked by the whole member price of their first spec. Without specs they cost 0, so
  // they lead the ascending order and end the descending one.
  const cost = (goods: Goods) => (first(goods) ? whole(first(goods)!, 'member') : 0)
  // The time is compared as text, which follows the calendar only as long as it is written from
  // the largest part to the smallest.
  const shelved = (goods: Goods) => records.of(goods).onShelfTime
  // Keyed by the paixu value of the request. Subtracting other from one sorts upwards, and
  // swapping them sorts downwards.
  const sorts: Record<string, (one: Goods, other: Goods) => number> = {
    1: (one, other) => shelved(other).localeCompare(shelved(one)),
    2: (one, other) => shelved(one).localeCompare(shelved(other)),
    3: (one, other) => cost(other) - cost(one),
    4: (one, other) => cost(one) - cost(other),
    6: (one, other) => records.stockOf(other) - records.stockOf(one),
    5: (one, other) => records.stockOf(one) - records.stockOf(other),
  }
  // One spec on the shelf in one store is enough for 100. Goods without specs give 101. These are
  // the codes that zizhudian is compared with.
  const inStores = (goods: Goods) =>
    records
      .specsOf(goods)
      .some(({ cphtid }) => stores.everywhere(cphtid).some(({ sjzt }) => sjzt === ON_SHELF))
      ? 100
      : 101
  platform.on('business/productpricelistnew240604', ({ data }) => {
    needs(data, 'isbp', 'lockShop')
    // The filters produce a new array, so sorting does not disturb the supplier's own list. An
    // unknown paixu leaves sort without a comparator; plain objects then all compare as the same
    // text and keep their order.
    const rows = records
      .own(data.shid)
      .filter(goods => named(data.keys)(goods) && isIn(data.states)(goods))
      .filter(({ smallClass }) => !data.xlid || smallClass === Number(data.xlid))
      .filter(goods => !data.zizhudian || inStores(goods) === Number(data.zizhudian))
      .sort(sorts[data.paixu])
    return paged(rows, data).map(goods => ({
      mcid: goods.mcid,
      cpmcId: goods.mcid,
      name: goods.name,
      img: goods.img,
      state: records.stateOf(goods),
      cphtid: first(goods)?.cphtid,
      stockNum: records.stockOf(goods),
      priceVoList: pricesOf(goods),
    }))
  })
  // Counts cover everything the supplier owns, whatever search or class the list is narrowed to.
  // The sold-out count goes by stock and the other two by state, so the three need not add up to
  // total.
  platform.on('business/productpricelistnew240604Total', ({ data }) => {
    const own = records.own(data.shid)
    const count = (state: number) => own.filter(isIn(state)).length
    return { total: own.length, stateNum: count(1), xiajiaNum: count(2), shouqin: count(3) }
  })
  // The Set leaves each class once, in the order of its first goods, and goods without a class are
  // dropped before a name is looked up.
  platform.on('eating/subCategoryList', ({ data }) =>
    [...new Set(records.own(data.merchantId).map(({ smallClass }) => smallClass))]
      .filter(Boolean)
      .map(id => ({ subCategoryId: id, subCategory: tree.nameOf(id) })),
  )

  // On the shelf and off it: one spec, one goods, or all of a supplier.
  const ownSpecs = (shid: unknown) => records.own(shid).flatMap(records.specsOf)
  platform.on('business/dostate', ({ data }) => {
    const { goods, spec } = find(data.cphtid)
    if (data.shid) records.check(data.shid, goods)
    // State 1 puts the spec on the shelf; any other value takes it off.
    return done(records.shelve([spec], Number(data.state) === 1))
  })
  platform.on('business/dostatePl', ({ data }) => {
    return done(records.shelve(ownSpecs(data.shid), Number(data.type) === 1))
  })
  // Handles goods sold by spec and goods that carry a job instead. Both may be mixed in one
  // request, and each goods is switched through whichever of the two it has.
  const shelveGoods = (ids: number[], on: boolean) => {
    const goods = ids.map(records.shelved)
    const specs = goods.flatMap(records.specsOf)
    // The empty array makes flatMap skip goods without a job, so the loop below needs no test.
    const jobs = goods.flatMap(one => records.of(one).job ?? [])
    for (const job of jobs) job.closed = !on
    // Only putting on the shelf needs something to sell; taking off goes through with nothing to
    // switch. The refusal can stand after the loop because it requires that there were no jobs, so
    // none has been altered.
    if (on && !specs.length && !jobs.length) refuse('请先添加售卖规格')
    return done(records.shelve(specs, on))
  }
  platform.on('business/dostateN15146', ({ data }) => {
    const ids = idsOf(data.mcidList)
    // Ownership of all the ids is checked in one go before the first goods is switched.
    records.check(data.shid, ...ids.map(records.find))
    return shelveGoods(ids, Number(data.type) === 1)
  })
  // The ids come under either of two names, and cpid wins when both are filled.
  platform.on('goods/onoffshelvesoperation', ({ data }) =>
    shelveGoods(idsOf(data.cpid || data.productIds), Number(data.operation) === 1),
  )
  platform.on('goods/getmerbelongindustry/:shid', ({ data }) => ({
    industryNum: shop.shops.find(({ shid }) => shid === Number(data.shid))?.hyid ?? '',
  }))
  platform.on('business/delmcid', ({ data }) => {
    const goods = records.find(data.mcid)
    records.check(data.shid, goods)
    records.remove(goods)
    return done('删除成功')
  })

  platform.on('business/delcphtid', ({ data }) => {
    const { goods, spec } = find(data.cphtid)
    records.check(data.shid, goods)
    // Through this call a goods keeps at least one spec; removing the goods itself is a separate
    // call.
    if (records.specsOf(goods).length === 1) refuse('至少保留一个规格')
    // The spec is only flagged and stays in its goods.
    spec.deleted = true
    return done('删除成功')
  })
  platform.on('business/addGoodsnew', ({ data }) => {
    const goods = records.find(data.cpmcid)
    records.check(data.shid, goods)
    needs(data, 'qiye', 'jiating')
    // Read before the spec is added, because the new spec could itself influence the state worked
    // out for the goods. It decides further down whether the spec goes on the shelf.
    const on = records.stateOf(goods) === 1
    // This makes the stores' shelves, if nobody has yet: made after the spec, they would hold it already.
    const { add } = stores
    const spec = records.addSpec(goods, data)
    // The channels are changed inside the record that terms hands out, so later readers see them
    // only if terms hands out that same record. A missing or zero isShop counts as 101.
    Object.assign(terms.of(goods, spec).channels, {
      restaurant: Number(data.qiye),
      household: Number(data.jiating),
      stores: Number(data.isShop) || 101,
    })
    // Only an explicit 100 passes the spec on to the stores. Each store then gets it on the shelf
    // with a stock of 0, ready to be filled.
    if (Number(data.addShop ?? 101) === 100)
      for (const { offlineStoreId } of offlineStores)
        add(offlineStoreId, goods, spec, { sjzt: ON_SHELF, stock: 0, hjId: 0 })
    // A spec with a member price follows its goods, on or off the shelf. Without one it stays as
    // addSpec left it, so nothing unpriced is put up here.
    if (spec.prices.member) records.shelve([spec], on)
    return done('添加成功')
  })
  platform.on('business/updateBusinessShow', ({ data }) => {
    records.of(records.find(data.cpid)).isqy = Number(data.type)
    return done('修改成功')
  })
  // shsj is matched from its beginning, so a shorter sj selects a wider span of time. Both sj and
  // ssval must be sent, since undefined would be searched for as text.
  platform.on('business/getdptjjl', ({ data }) =>
    terms.records.filter(
      ({ mcid, shid, shsj, cpmc }) =>
        mcid === Number(data.cpid) &&
        shid === Number(data.shid) &&
        shsj.startsWith(data.sj) &&
        cpmc.includes(data.ssval),
    ),
  )
  platform.on('business/updatejinhuojia20240703', ({ data }) => {
    // Written as a negated comparison so that NaN is refused too; a test for zero or less would
    // let text through.
    if (!(Number(data.jsj) > 0)) refuse('请输入正确的改造店结算价')
    const goods = records.find(data.mcid)
    records.check(data.shid, goods)
    records.of(goods).gzdjiesuanjia = Number(data.jsj)
    return done('保存成功')
  })
  /** A price from tomorrow on, for every spec of the goods. */
  platform.on('business/productpricedonewshop20250301', ({ data, member }) => {
    if (!(Number(data.jsj) > 0)) refuse('请输入正确的预定结算价')
    const goods = records.find(data.mcid)
    records.check(data.shid, goods)
    const specs = records.specsOf(goods)
    for (const spec of specs) {
      // The price entered belongs to the first spec, and the others follow in proportion to their
      // units. With 12 entered, 2 units in the first spec and 10 in another, that one gets 12 × 10
      // / 2 = 60. Inside the loop a first spec surely exists.
      const jsjs = round((Number(data.jsj) * spec.units) / specs[0]!.units)
      // Booked from the next day under the member's uname, so the terms in force today are not
      // overwritten here.
      terms.book(goods, spec, shiftDays(today(), 1), { jsjs }, member.uname)
    }
    return done('保存成功，次日生效')
  })
  platform.on('AddReplenishment', ({ data }) => {
    // The goods found is not used; the lookup stands here for its check of the id.
    records.find(data.n15146Id)
    if (!data.type) refuse('请选择补货类型')
    return done('添加成功')
  })
  platform.on('experienceshopreplenishmentv2/getSourceOfGoods', () => [
    { lxid: 1, lxname: '仓库配送' },
    { lxid: 2, lxname: '供应商直送' },
  ])
  platform.on('eating/updateStock', ({ data }) => {
    // One stock figure is given to all the goods named, not shared out among them.
    for (const mcid of idsOf(data.cpmcIds)) records.setStock(records.find(mcid), data.stockNum)
    return done('修改成功')
  })

  // What came and went.
  platform.on('business/getProductById', ({ data }) => {
    const goods = records.find(data.cpid)
    records.check(data.shid, goods)
    // Times are compared as text. A bare date has 10 characters and would sort before any time on
    // that day, so the last second is added to keep the final day's orders in.
    const end = data.end.length > 10 ? data.end : `${data.end} 23:59:59`
    // Flattens orders into one entry per matching line, keeping the order's time. Goods are
    // compared by identity, so findSpec and records.find must return the same object.
    const moved = shop.orders
      .filter(({ placed }) => placed >= data.begin && placed <= end)
      .flatMap(({ lines, placed }) =>
        lines
          .filter(({ cphtid }) => findSpec(shop, cphtid)?.goods === goods)
          .map(({ shuliang, cphtid }) => ({ shuliang, placed, spec: find(cphtid).spec })),
      )
    const sold = moved.reduce((sum, { shuliang }) => sum + shuliang, 0)
    // Each quantity is valued at the settlement price now held for its spec, not at one saved with
    // the order. For example, 3 at 4.5 and 2 at 10 give 33.5.
    const money = round(
      moved.reduce(
        (sum, { shuliang, spec }) => sum + shuliang * terms.of(goods, spec).settlement,
        0,
      ),
    )
    // The reply is read by position: goods, quantities, money, then the single movements. The
    // fixed 120 stands both in the quantities and in the first movement, so the two must be
    // changed together. Sales are listed with negative numbers.
    return [
      {
        productName: goods.name,
        unit: records.modelOf(goods).smallUnit,
        stock: records.stockOf(goods),
      },
      { buhuoruku: 120, shoumaichuku: sold, tuihuoruku: 0 },
      { totalMoney: money, yijiesuan: 0, weijiesuan: money },
      [
        { time: `${today()} 06:30:00`, number: 120, notes: '补货入库' },
        ...moved.map(({ shuliang, placed }) => ({
          time: placed,
          number: -shuliang,
          notes: '售卖出库',
        })),
      ],
    ]
  })
  platform.on('offline/productStock', ({ data }) => {
    const goods = storeGoodsOf(platform).all.filter(({ mcid }) => mcid === Number(data.productId))
    // Whether a store is listed depends on its having a record of the goods, not on the amount, so
    // a store with a stock of 0 still appears.
    return offlineStores.flatMap(({ offlineStoreId, offlineStoreName }) => {
      const here = goods.filter(({ storeId }) => storeId === offlineStoreId)
      const stockNum = here.reduce((sum, { stock }) => sum + stock, 0)
      return here.length ? { offlineStoreName, stockNum } : []
    })
  })

  activities(platform)
}

/**
 * The type that marks a trial price. Any other type is handled as a special offer, without a limit
 * and left out of the trial lists.
 */
const TRIAL = 20_033
/**
 * One run of a temporary price for one spec. A spec may have many past runs, which the history
 * handlers group by cphtid.
 */
interface Activity {
  cphtid: number
  type: number
  /**
   * For one smdw, unlike offer.price, which covers the whole spec.
   */
  price: number
  /**
   * A trial with 0 or no number here puts no limit on the buyer.
   */
  num: number
  started: string
  /**
   * Missing while the activity runs; this is the only mark that tells running from past.
   */
  ended?: string
  /** What buyers are offered by it. */
  offer?: Spec['offer']
}

/** Trial prices and special offers of single specs. */
function activities(platform: Platform) {
  const { shop } = platform
  const records = supplierGoodsOf(platform)
  // New activities are put in front, so those started here are listed newest first.
  const all: Activity[] = []
  // Up to six goods get a sample run, and those at odd places are already over. Place 1 costs 2.99
  // with num 3, began 11 days ago and ended 9 days ago. Samples carry no offer, so closing one
  // leaves the spec's offer alone.
  for (const [place, goods] of records.own(2001).slice(2, 8).entries())
    all.push({
      cphtid: goods.specs[0]!.cphtid,
      type: TRIAL,
      price: 1.99 + place,
      num: 2 + place,
      started: `${shiftDays(today(), place - 12)} 09:00:00`,
      ended: place % 2 ? `${shiftDays(today(), place - 10)} 18:00:00` : undefined,
    })
  const find = (cphtid: unknown) => findSpec(shop, Number(cphtid)) ?? refuse('没有这个规格')
  // Because a new activity is refused while one is running, the first match is the current one.
  const running = (cphtid: number) => all.find(one => one.cphtid === cphtid && !one.ended)

  platform.on('business/sethd', ({ data }) => {
    const cphtid = Number(data.cphtid)
    if (!(Number(data.price) > 0)) refuse('请输入正确的活动价')
    const { goods, spec } = find(cphtid)
    records.check(data.shid, goods)
    // The second test also catches an offer that did not come from this list, such as one put on
    // the spec elsewhere.
    if (running(cphtid) || spec.offer) refuse('该规格正在活动中')
    const type = Number(data.type)
    const price = Number(data.price)
    const num = Number(data.num)
    // The price is for one unit; special offers may be taken any number of times.
    const most = type === TRIAL && num ? num : undefined
    const started = timeText(Date.now())
    // Stored prices count in thousandths. Rounding to hundredths first and then multiplying by 10
    // keeps the offer at two decimals: 2.5 for each of 10 gives 25000.
    const offer = { price: Math.round(price * spec.smsl * 100) * 10, most, start: started }
    // Both sides are for the whole spec and on the same scale. An equal price is refused as well,
    // and this comes before the spec is touched so that a refusal leaves no offer behind.
    if (offer.price >= spec.prices.member * spec.units) refuse('活动价应低于会员价')
    Object.assign(spec, { offer, hdname: type === TRIAL ? '尝鲜价' : '特惠价' })
    // The activity keeps the very object given to the spec, which lets closing recognise its own
    // offer.
    all.unshift({ cphtid, type, price, num, offer, started })
    return body({ code: 200, msg: '操作成功' })
  })
  platform.on('business/closehd', ({ data }) => {
    needs(data, 'shid', 'type')
    for (const cphtid of idsOf(data.cphtid)) {
      const activity = running(cphtid) ?? refuse('该活动已结束')
      activity.ended = timeText(Date.now())
      const { spec } = find(cphtid)
      // An offer is cleared only if it is the one this activity set. Without the first test, a
      // sample run and a spec without offer would match as undefined and hdname would be wiped.
      if (spec.offer && spec.offer === activity.offer)
        Object.assign(spec, { offer: undefined, hdname: '' })
    }
    return body({ code: 200, msg: '操作成功' })
  })

  // Joins each trial with its goods and spec so that it can be filtered by supplier and name.
  // Offers of other types do not get through.
  const trials = ({ data }: Call, ended: boolean) =>
    all
      .filter(one => one.type === TRIAL && Boolean(one.ended) === ended)
      .map(one => ({ ...one, ...find(one.cphtid) }))
      .filter(({ goods }) => goods.shid === Number(data.shid))
      .filter(({ goods }) => goods.name.includes(data.ssval ?? ''))
  // Cutting the start to 16 characters drops the seconds.
  platform.on('business/getcxszjxz', call =>
    trials(call, false).map(({ goods, spec, price, num, started }) => ({
      cphtid: spec.cphtid,
      cpname: goods.name,
      smsl: spec.smsl,
      dw: spec.smdw,
      cxdj: price,
      cxxgsl: num,
      kssj: started.slice(0, 16),
      jssj: '手动结束',
    })),
  )
  // Sales are derived from the activity's num, not counted from orders: num 3 at 2.99 gives 18
  // sold for 53.82.
  const figures = (activity: Activity) => ({
    xssl: activity.num * 6,
    xsje: round(activity.num * 6 * activity.price),
  })
  const within = ({ kssj, jssj }: Sent) => {
    // As text, a day followed by " 24" sorts after 23:59:59 of that day and before the next one,
    // so the whole last day is included. Either bound may be missing, and it is the start of a run
    // that is tested, not its end.
    const end = jssj && `${jssj.slice(0, 10)} 24`
    return (one: Activity) => (!kssj || one.started >= kssj) && (!end || one.started < end)
  }
  platform.on('business/getcxszls', call => {
    const past = trials(call, true).filter(within(call.data))
    // One row for each spec, however many runs it had. The ids come from past itself, so the first
    // run below is sure to exist.
    return [...new Set(past.map(({ cphtid }) => cphtid))].map(cphtid => {
      const runs = past.filter(one => one.cphtid === cphtid)
      const sum = (of: 'xssl' | 'xsje') =>
        round(runs.reduce((total, run) => total + figures(run)[of], 0))
      const { goods, spec } = runs[0]!
      return {
        cphtid,
        cpname: goods.name,
        dw: spec.smdw,
        hdcs: runs.length,
        xssl: sum('xssl'),
        xsje: sum('xsje'),
      }
    })
  })
  platform.on('business/getcxjhdlsmx', ({ data }) => {
    const { goods, spec } = find(data.cphtid)
    // Unlike the summary above, this takes ended activities of every type, special offers
    // included.
    const runs = all.filter(one => one.cphtid === spec.cphtid && one.ended).filter(within(data))
    return [
      [{ cpname: goods.name, smsl: spec.smsl, dw: spec.smdw }],
      [
        {
          hdcs: runs.length,
          xssl: runs.reduce((sum, run) => sum + figures(run).xssl, 0),
          xsje: round(runs.reduce((sum, run) => sum + figures(run).xsje, 0)),
        },
      ],
      runs.map(run => ({
        kssj: run.started,
        jssj: run.ended,
        cxdj: run.price,
        cxxgsl: run.num,
        ...figures(run),
      })),
    ]
  })
}
