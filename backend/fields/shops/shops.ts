/*
 * Answers the app's requests about a shop: its front, its goods, the member's cart, delivery
 * choices and after-sales figures. Everything is set up once per platform, and the handlers share
 * small helpers that read the shop's records afresh on each request. A shop passes through record,
 * a goods through row and a cart line through lineRecord, which turn stored data into the field
 * names the client expects. Prices stay raw numbers until yuan formats them at the very end, so
 * sums and differences have to be taken before that. The after-sales handlers all build on
 * casesOf, ordersOf and figures.
 */
import { divide, money, sum } from '@/common/amount'
import { body, type Platform, paged, refuse } from '../../platform'
import { type AfterSalesCase, afterSalesOf } from '../../records/afterSales'
import { buyerOf } from '../../records/buyers'
import { cartOf, type FullLine, priceOf, total, yuan } from '../../records/cart'
import { couponsOf, REDUCTION } from '../../records/coupons'
import { isSurcharge, surcharges } from '../../records/demoShops'
import { deliverySlots, frontOf } from '../../records/fronts'
import { bigClasses, PURCHASE_END, smallClasses } from '../../records/goods'
import { merchantsOf } from '../../records/merchants'
import { soldAmount, soldOrders } from '../../records/orders'
import type { Goods, Shop, Spec } from '../../records/shop'
import { JOBS, supplierGoodsOf } from '../../records/supplierGoods'

/** Shops of every industry but fresh produce: their fronts, goods and carts. */
export default function shops(platform: Platform) {
  const { shop } = platform
  const { mediaOf, merchants } = merchantsOf(platform)
  const fileOf = (shid: number) => merchants.find(one => one.merchantId === shid)?.detail
  // Picks the first image of type 1 in the merchant's file. A merchant without a file or without
  // such an image gets the scroll sign, so the path built in record always has a last part.
  const licence = (shid: number) =>
    fileOf(shid)?.imgs.find(({ type }: { type: number }) => type === 1)?.img ?? '📜'
  const buyer = (memberId: number) => buyerOf(shop, memberId)
  const shopOf = (shid: unknown) => shop.shops.find(one => one.shid === Number(shid))

  /** Fresh shops sort their goods into the platform's small classes. */
  const platformClasses = (shid: number) => {
    // Gathers the small classes of this shop's goods as a set, so a class sold many times is
    // listed once. Goods of other shops yield an empty array, which flatMap drops.
    const sold = new Set(
      shop.offered(1).flatMap(goods => (goods.shid === shid ? goods.smallClass : [])),
    )
    // Walking all classes and keeping the sold ones gives the platform's own order, not the order
    // in which the goods happen to lie.
    return bigClasses
      .flatMap(({ id }) => smallClasses(id))
      .filter(({ id }) => sold.has(id))
      .map(({ id, text }) => ({ c1: id, B113: text, jhEndTime: PURCHASE_END }))
  }

  // A shop's own classes win, and only when it has none are they derived from its goods. A
  // discount of 0 becomes an empty string. The media fields are spread last, so they override any
  // field of the same name above them.
  const record = ({ shid, hyid, name, phone, img, ...rest }: Shop) => ({
    shid,
    hyid,
    shjc: name,
    shName: name,
    b20021: img,
    b105: `${name}，${rest.kind}`,
    b20211: fileOf(shid)?.gysmc ?? name,
    b80049: rest.kind,
    // Licences lie beside the folder of the other pictures.
    b50054: `Corvid/${licence(shid)}`,
    n163list: rest.classes.length ? rest.classes : platformClasses(shid),
    storeAddress: [],
    businessHours: rest.businessHours,
    latitude: rest.latitude,
    longitude: rest.longitude,
    address: rest.address,
    telephone: phone,
    shPhone: phone,
    zhekou: rest.discount || '',
    ...mediaOf(shid),
  })

  platform.on('web/dpweb', ({ data, member: { memberId } }) => {
    const found = shopOf(data.shid)
    // A favourite with an mcid doesn't count here, even if it names this shop: only entries for
    // the shop as a whole do.
    const isKept = shop.favourites.some(
      one => one.memberId === memberId && one.shid === found?.shid && !one.mcid,
    )
    const favorites = isKept ? 1 : 0
    // For an unknown shop the answer still has code 200, but its bean is undefined, so callers
    // must test bean rather than code.
    return body({ code: 200, msg: '', bean: found && { ...record(found), favorites } })
  })
  platform.on('web/findShbyid', ({ data }) => {
    const found = shopOf(data.shid)
    // The hyid is an optional second check. If it is sent and differs from the shop's, the answer
    // is an empty list, just as for an unknown shop.
    return found && (!data.hyid || found.hyid === Number(data.hyid)) ? [record(found)] : []
  })

  // A spec that isn't in the member's cart counts as 0, so rows and surcharge options can always
  // show a number.
  const inCart = (memberId: number, cphtid: number) =>
    shop.cart.find(line => line.memberId === memberId && line.cphtid === cphtid)?.shuliang ?? 0

  /** Free delivery is a twentieth of the price. */
  const feeOf = (spec: Spec) => Math.round(priceOf(spec, 'member') / 200) * 10
  // Here spjg and byf split the member price in two. For a price of 1290, feeOf gives
  // Math.round(6.45) * 10 = 60, which leaves 1230 for spjg, so both parts add up to the price
  // again. Fields ending in mx or Detail hold the price per unit; where they start from a whole
  // price, it is divided by spec.units and rounded before formatting.
  const row = (goods: Goods, memberId: number) => {
    const list = goods.specs.map(spec => ({
      mcid: goods.mcid,
      mcname: goods.name,
      img: goods.img,
      cphtid: spec.cphtid,
      smsl: spec.smsl,
      smdw: spec.smdw,
      zxdw: spec.zxdw,
      buhuo: spec.buhuo,
      hdname: spec.hdname,
      djname: goods.hyid === 5 ? '一等品' : '',
      sl: inCart(memberId, spec.cphtid),
      ydvip: yuan(priceOf(spec, 'member')),
      ydvipmx: yuan(Math.round(priceOf(spec, 'member') / spec.units)),
      yuanjia: yuan(priceOf(spec, 'original')),
      yuanjiamx: yuan(spec.prices.original),
      supplierPrice: yuan(priceOf(spec, 'purchase')),
      supplierPriceDetail: yuan(Math.round(priceOf(spec, 'purchase') / spec.units)),
      spjg: yuan(priceOf(spec, 'member') - feeOf(spec)),
      byf: yuan(feeOf(spec)),
    }))
    // The first spec's fields are repeated at the top level, so a client can show the goods
    // without opening its list. The order of goods.specs therefore decides which price and picture
    // appear first.
    return { ...list[0]!, zdcxjmx: 0, zxcxjmx: 0, list }
  }
  // Jobs come from the supplier goods, everything else from the offered goods, and both then pass
  // the same filters. Surcharge goods are left out here, as merchantProductSurcharge hands them
  // out. Without an xlid every small class passes.
  platform.on('search/product/shnew', ({ data, member }) => ({
    list: (Number(data.vlmid) === JOBS ? supplierGoodsOf(platform).openJobs() : shop.offered())
      .filter(({ shid, mcid }) => shid === Number(data.shid) && !isSurcharge(mcid))
      .filter(({ smallClass }) => !data.xlid || smallClass === Number(data.xlid))
      .filter(goods => supplierGoodsOf(platform).isFoundBy(goods, data.keyword))
      .map(goods => row(goods, member.memberId)),
  }))

  const lineRecord = ({ line, goods, spec }: FullLine) => ({
    gwcid: line.gwcid,
    cphtid: line.cphtid,
    mcid: goods.mcid,
    shid: goods.shid,
    shuliang: line.shuliang,
    cpname: goods.name,
    img: goods.img,
    norms: `${spec.smsl}${spec.smdw}`,
    daguige: `${spec.smsl}${spec.smdw}`,
    cpmcdw: spec.smdw,
    jcdw: spec.zxdw,
    vipPrice: yuan(priceOf(spec, 'member')),
    noVipPrice: yuan(priceOf(spec, 'original')),
    zxvipPrice: yuan(Math.round(priceOf(spec, 'member') / spec.units)),
    zxggdjNoVip: yuan(spec.prices.original),
    activityPrice: 0,
  })
  platform.on('web/cartListNew', ({ data, member }) => {
    const lines = cartOf(shop, member.memberId, data)
    // The set keeps one entry per shop in the order of its first cart line, so shops don't jump
    // around while lines are added at the end. Reductions are those among the member's coupons
    // that belong to the same shop.
    return [...new Set(lines.map(({ goods }) => goods.shid))].map(shid => ({
      shid,
      shname: shopOf(shid)?.name,
      fullReductions: couponsOf(shop, member.memberId)
        .filter(({ type, merchantId }) => type === REDUCTION && merchantId === shid)
        .map(({ threshold, amount }) => `满${threshold}减${amount}`),
      data: lines.filter(({ goods }) => goods.shid === shid).map(lineRecord),
    }))
  })
  platform.on('web/carttotalnew', ({ data, member: { memberId } }) => {
    const lines = cartOf(shop, memberId, data)
    // Collects the shop's required goods that have no line in the cart yet. With 12 and 15
    // required and only 12 in the cart, cpmcIds becomes "15"; once nothing is lacking it is an
    // empty string.
    const lacking = shop
      .offered()
      .filter(({ shid }) => shid === Number(data.shid))
      .filter(goods => supplierGoodsOf(platform).of(goods).required === 100)
      .filter(({ mcid }) => !lines.some(({ goods }) => goods.mcid === mcid))
    const { vipFlag } = buyer(memberId)
    // The amount due uses member prices only for a vipFlag of 100, while yuanjiajine always uses
    // original prices, so for everybody else both totals are equal. The xdcs field counts lines,
    // not pieces.
    return {
      xdje: total(lines, vipFlag === 100 ? 'member' : 'original'),
      yuanjiajine: total(lines, 'original'),
      xdcs: lines.length,
      deliveryAmount: 0,
      vipFlag,
      cpmcIds: lacking.map(({ mcid }) => mcid).join(),
    }
  })

  platform.on('eating/bottledWater/merchantProductSurcharge', ({ data, member }) => {
    // A merchant without surcharges gets an empty object, which becomes an empty surcharge in the
    // answer instead of a failure.
    const kinds = surcharges[Number(data.merchantId)] ?? {}
    const option = (mcid: number) => {
      // Each id listed in surcharges must exist among shop.goods and have at least one spec, since
      // both are read without a check. Only the first spec is offered.
      const goods = shop.goods.find(one => one.mcid === mcid)!
      const [spec] = goods.specs
      return {
        name: goods.name,
        cphtId: spec!.cphtid,
        cpId: mcid,
        vipPrice: yuan(spec!.prices.member),
        noVipPrice: yuan(spec!.prices.original),
        cartNum: inCart(member.memberId, spec!.cphtid),
      }
    }
    return {
      surcharge: Object.fromEntries(
        Object.entries(kinds).map(([kind, ids]) => [kind, ids.map(option)]),
      ),
      vipFlag: buyer(member.memberId).vipFlag,
    }
  })

  // Slots are numbered from 1 by their place in deliverySlots, so reordering that list changes
  // what a timeId means. A missing tradeId becomes NaN, equals no hyid and is refused like an
  // unknown shop.
  platform.on('eating/expectTimeList', ({ data }) =>
    shopOf(data.merchantId)?.hyid === Number(data.tradeId)
      ? deliverySlots.map((timeSlot, place) => ({ timeSlot, timeId: place + 1 }))
      : refuse('没有这个店铺'),
  )
  // 4: the shop delivers.
  platform.on('common/getindustrytransporttype', ({ data }) => {
    if (!shopOf(data.merchantId)) refuse('没有这个店铺')
    // The type follows from the industryId in the request, not from the shop's own hyid; a missing
    // one becomes NaN and yields 1.
    return { type: [5, 6, 7].includes(Number(data.industryId)) ? 4 : 1 }
  })
  platform.on('eating/restaurantList', ({ data }) => {
    // Without a longitude no starting point is passed on.
    const from = data.longitude
      ? { longitude: Number(data.longitude), latitude: Number(data.latitude) }
      : undefined
    // Filtering and sorting are done before paging, otherwise each page would be sorted only
    // within itself. A front without a distance counts as 0 and comes first; if none has one, the
    // stable sort leaves the order as it was.
    return paged(
      supplierGoodsOf(platform)
        .shopsIn(Number(data.tradeId))
        .filter(({ closed }) => !closed)
        .filter(({ kind }) => !data.bigCategory || kind === data.bigCategory)
        .filter(
          ({ classes }) => !data.subCategory || classes.some(({ c1 }) => c1 === data.subCategory),
        )
        .filter(({ name }) => name.includes(data.keyword ?? ''))
        .map(one => frontOf(shop, one, from))
        // Jobs stand behind their company.
        .map(one => (Number(data.tradeId) === JOBS ? { ...one, hyid: JOBS, list: [] } : one))
        .sort((one, other) => (one.distance ?? 0) - (other.distance ?? 0)),
      data,
    )
  })

  // How a shop does after its sales.
  const { cases, lineOf, problemText } = afterSalesOf(platform)
  // A case doesn't name its shop directly: the order line behind its ddmxid leads to the goods,
  // and these to the shop.
  const casesOf = (shid: unknown) =>
    cases.filter(({ ddmxid }) => lineOf(ddmxid).goods.shid === Number(shid))
  const ordersOf = (shid: unknown) =>
    soldOrders(shop, Number(shid)).filter(({ state }) => !['unpaid', 'cancelled'].includes(state))
  // The argument some narrows the cases but not the sales, so the loss ratio of one problem type
  // is still measured against all the shop sold. Every case counts towards aftersaleNumber, but
  // only those with chulistate 100 add to amountPaid. With 15 paid back on sales of 300 the ratio
  // is 1500 / 300 = 5 percent.
  function figures(shid: unknown, some = casesOf(shid)) {
    const passed = some.filter(({ chulistate }) => chulistate === 100)
    const amountPaid = sum(passed.map(({ tkje }) => tkje))
    const sold = sum(ordersOf(shid).map(order => soldAmount(shop, order, Number(shid))))
    return {
      aftersaleNumber: some.length,
      amountPaid,
      lossRatio: `${money(divide(amountPaid * 100, sold))}%`,
    }
  }
  // Types come in the order of their first case and never with an empty group, as they are taken
  // from the cases themselves.
  const byType = (some: AfterSalesCase[]) =>
    [...new Set(some.map(({ wtlx }) => wtlx))].map(type => ({
      type,
      own: some.filter(({ wtlx }) => wtlx === type),
    }))
  platform.on('MerchantAftersale/Collect', ({ data: { merchantId } }) => {
    const own = figures(merchantId)
    // Relates cases to orders, so an order with two cases weighs twice: 3 cases on 60 orders give
    // 5 percent.
    const rate = divide(own.aftersaleNumber * 100, ordersOf(merchantId).length)
    return { ...own, aftersalesRate: `${money(rate)}%` }
  })
  platform.on('MerchantAftersale/Statisticalchart', ({ data: { merchantId } }) => {
    // An order counts as normal only if no case at all carries its ddid, whichever shop that case
    // is against.
    const orders = ordersOf(merchantId).filter(({ ddid }) => !cases.some(one => one.ddid === ddid))
    // The number of normal orders stands on the first row alone. It belongs to the shop, not to a
    // problem type, and repeating it would multiply it for anyone adding up the rows.
    return byType(casesOf(merchantId)).map(({ type, own }, place) => ({
      ...figures(merchantId, own),
      aftersaleTypeId: type,
      aftersalesType: problemText(type),
      normalorderNumber: place ? undefined : orders.length,
    }))
  })
  platform.on('MerchantAftersale/GoodsDetail', ({ data }) => {
    const own = casesOf(data.merchantId).map(one => ({ one, ...lineOf(one.ddmxid) }))
    const specs = [...new Set(own.map(({ line }) => line.cphtid))]
    // Only the spec ids are paged, and the figures are worked out afterwards for the specs of that
    // page. As each id was taken from own, some has at least one entry.
    return paged(specs, data).map(cphtid => {
      const some = own.filter(({ line }) => line.cphtid === cphtid)
      const { name, img } = some[0]!.goods
      return {
        cphtid,
        productPicture: img,
        pinji: '精选',
        productName: name,
        children: byType(some.map(({ one }) => one)).map(({ type, own: alike }) => ({
          ...figures(data.merchantId, alike),
          aftersaleType: problemText(type),
        })),
      }
    })
  })
}
