/*
 * Serves the customer of the self-service stores, from choosing a store and filling a cart to
 * placing an order and reading it back. Carts and orders are held by the till records, which the
 * handlers here read and change. Cart changes pass through put, which checks the terms and the
 * daily limit before it touches a line. An order is made from the chosen lines of the member's
 * cart in one store, and may then be opened at a merchant's till. The chosen store is kept for
 * each member in platform.chosenStores. Flags in the answers use 100 for yes and 101 for no.
 */
import { round, sum, times } from '@/common/amount'
import { today } from '@/common/period'
import { body, type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { idsOf } from '../../records/cart'
import { errandsOf } from '../../records/errands'
import { goodsTermsOf } from '../../records/goodsTerms'
import { membershipsOf } from '../../records/memberships'
import { regions } from '../../records/regions'
import { type StoreGoods, sizedName, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { tillRecords } from '../../records/till'

/** The customer's side of the self-service stores: cart, orders, and the choice of a store. */
export default function storeCart(platform: Platform) {
  const till = tillRecords(platform)
  const goodsOf = storeGoodsOf(platform)
  const errands = errandsOf(platform)
  const terms = goodsTermsOf(platform)

  // Turns a cart line into the row shown to the customer. smzj and nonMemberPrices are prices for
  // one unit, hyzj and fhyzj the same prices times the quantity: 2 at 5.5 make 11. Rounding
  // happens on the product, since weighed goods can have fractional quantities.
  const lineOf = ({ id, n000069, sl }: (typeof till.carts)[number]) => {
    const goods = goodsOf.named(n000069)
    const { member, original } = till.pricesOf({ n000069 })
    return {
      gwcid: id,
      n000069,
      sl,
      sfcz: goods.weighed ? 100 : 101,
      isupdate: 100,
      mcname: sizedName(goods),
      cpbm: String(n000069),
      djname: '',
      // Packed goods come in several sizes.
      ...(goods.weighed ? { smsl: 1, smdw: goods.unit } : { smdw: goods.spec }),
      img: goods.img,
      hyzj: round(times(member, sl)),
      smzj: member,
      fhyzj: round(times(original, sl)),
      nonMemberPrices: original,
    }
  }
  // Both names get the same handler, so a change reaches either.
  for (const path of ['shopcartlist', 'shopcartlistnew'])
    platform.on(`shop/${path}`, ({ data, member }) => till.cartOf(member, data.hdid).map(lineOf))
  for (const path of ['shoplistJinevip', 'shoplistJinevipNew'])
    platform.on(`shop/${path}`, ({ data, member }) => {
      // Ids are matched against the member's own cart in this store; those not found there are
      // left out without a refusal.
      const ids = idsOf(data.ids)
      const lines = till.cartOf(member, data.hdid).filter(({ id }) => ids.includes(id))
      // The same lines totalled twice, the second time at the full price.
      const [total, full] = [till.total(lines, true), till.total(lines, false)]
      const yue = till.buyer(member).balance
      // The coupon and the errand fee are reported beside the sums, not worked into payable here.
      // Payable is what the balance leaves open and never goes below 0: a total of 50 with a
      // balance of 20 leaves 30, with a balance of 80 it leaves 0. Without a coupon the id is -1
      // and the amount 0.
      const coupon = till.couponFor({ member, lines })
      return [
        {
          money: total,
          fhyMoney: full,
          yue,
          payable: Math.max(0, round(total - yue)),
          fhyPayable: Math.max(0, round(full - yue)),
          isvip: till.isMember(member) ? 100 : 101,
          paotuifei: errands.feeFor(lines),
          ptyhqMoney: coupon?.amount ?? 0,
          ptyhqid: coupon?.id ?? -1,
          count: lines.length,
          ids: data.ids,
        },
      ]
    })
  /** What a customer has taken of a goods today, and not given back. */
  const boughtToday = ({ memberId }: Member, n000069: number) =>
    till.storeOrders
      .filter(({ member, payTime }) => member.memberId === memberId && payTime.startsWith(today()))
      .flatMap(({ lines }) => lines)
      .flatMap(line => (line.n000069 === n000069 && !line.refunded ? line.sl : []))
  // Changes the quantity of one goods in a cart. With add the number comes on top of what is held,
  // otherwise it replaces it. All refusals come before till.put, so a refused request leaves the
  // cart as it was.
  function put({ data, member }: Call, add: boolean) {
    const storeId = Number(data.hdid)
    const lines = till.cartOf(member, storeId)
    // The number sent is resolved for this store first; the goods, the held line and the limit are
    // all looked up by the result.
    const n000069 = terms.numberOf(data.n000069, storeId)
    const make = { memberId: member.memberId, storeId, n000069, sl: Number(data.num) }
    const goods = goodsOf.find(n000069)
    // Goods that aren't found get a limit of 0, and 0 means no limit.
    const { mrxg: most = 0, unit } = goods ?? {}
    const held = lines.find(line => line.n000069 === n000069)?.sl ?? 0
    // With 2 held and 3 sent, adding wants 5 and setting wants 3.
    const wanted = sum([make.sl, add ? held : 0])
    // Checked only when the quantity grows, so a customer can still reduce or remove goods that
    // may no longer be added.
    if (goods && wanted > held && terms.of(goods).addCart === 101) refuse('该商品不可加购')
    // Today's purchases count along with the cart. With a limit of 5 and 3 bought today, wanting 2
    // passes and wanting 3 is refused. Refunded lines don't count, and as above a reduction always
    // passes.
    if (most && wanted > held && sum([wanted, ...boughtToday(member, n000069)]) > most)
      refuse(`每人限购${most}${unit}`)
    // A line that comes back is pushed as a new one. Quantities already in the cart have to be
    // changed in place, since the next step looks at the lines fetched earlier.
    const line = till.put(lines, make, add)
    if (line) till.carts.push(line)
    // Setting a quantity to 0 is how a line leaves the cart; this sweeps out whatever stands at 0.
    till.dropLines(lines.filter(({ sl }) => !sl).map(({ id }) => id))
    return done(add ? '加购成功' : '操作成功')
  }
  platform.on('shop/addcartShop2ByN15150', call => {
    needs(call.data, 'type', 'n15150')
    return put(call, false)
  })
  platform.on('shop/addcartShop1', call => {
    needs(call.data, 'type')
    return put(call, false)
  })
  // Unlike the two routes above, this one adds to the quantity held.
  platform.on('shop/addcartShop2', call => {
    needs(call.data, 'type', 'qrcode')
    const goods = goodsOf.find(terms.numberOf(call.data.n000069, Number(call.data.hdid)))
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === goods?.storeId)
    // Goods whose store isn't found go on to put as well; only goods of another known store stop
    // here. Those leave the cart untouched, and the answer carries code 230 with that store's
    // details so that the caller can offer it.
    if (!store || store.offlineStoreId === Number(call.data.hdid)) return put(call, true)
    const data = {
      n000067id: store.offlineStoreId,
      shopName: store.offlineStoreName,
      dizhi: store.address,
      shopid: store.shopid,
    }
    return body({ code: 230, msg: '商品不属于当前自助店', data })
  })
  platform.on('web/deleten15150', ({ data }) => {
    till.dropLines(idsOf(data.n15150id))
    return done('删除成功')
  })
  platform.on('shop/runerrands', ({ data }) => errands.optionsAt(data.n000067id))
  // Places an order from the chosen cart lines. Stock is checked before anything is created.
  for (const path of ['doorderShowVip', 'doorderShowVipdazhe'])
    platform.on(`shop/${path}`, ({ data, member }) => {
      const ids = idsOf(data.ids)
      const lines = till.cartOf(member, data.hdid).filter(({ id }) => ids.includes(id))
      // Whoever pays at a merchant's code has the goods in hand.
      const short = lines.find(
        ({ n000069, sl }) => !data.shid && (goodsOf.find(n000069)?.stock ?? 0) < sl,
      )
      // Names the first line that exceeds the stock, even if several do.
      if (short) refuse(`${sizedName(goodsOf.named(short.n000069))}库存不足`, 10106)
      // Without a matching option both errand and visitTime stay undefined, and the order is
      // placed without a delivery. With one, its price and the fee for the lines add up: 6 and 3
      // make 9.
      const option = errands.optionsAt(data.hdid).find(({ id }) => id === Number(data.paotuiid))
      const errand = option && sum([option.money, errands.feeFor(lines)])
      // A missing shid becomes NaN, which equals no shop and counts as false, so neither a
      // discount nor a till follows.
      const shid = Number(data.shid)
      // What a store's own merchant gives there is the store's discount.
      const own = offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(data.hdid))
      // Leaves merchant undefined when the shid is that of the store itself, so no merchant
      // discount is passed on for it.
      const merchant = platform.shop.shops.find(one => one.shid === shid && shid !== own?.shopid)
      const way = { errand, visitTime: option?.name }
      // Must come before the till is opened, which takes its lines and storeId from the finished
      // order.
      const order = till.place(member, data.hdid, lines, way, merchant?.discount)
      // Waits at the till of the merchant who gives a discount.
      if (shid) till.open(order.storeId, { lines: order.lines, member, bought: order, shid })
      return done('下单成功', { orderid: order.orderId })
    })
  platform.on('experienceshovip/isvip', ({ member }) => (till.isMember(member) ? 100 : 101))

  // Everything past the unpaid state counts, so the list follows any state added later.
  const paid = (member: Member, storeId: unknown) =>
    till.storeOrders.filter(
      order =>
        order.state !== 'unpaid' &&
        order.member.memberId === member.memberId &&
        order.storeId === Number(storeId),
    )
  // Pages count from 1: page 2 with a size of 10 takes the entries 10 to 19.
  platform.on('offline/orderGoodsIdList', ({ data, member }) =>
    paid(member, data.offlineStoreId)
      .slice((data.from - 1) * data.size, data.from * data.size)
      .map(({ orderId }) => orderId),
  )
  // The member is part of the search, so another customer's order looks like one that doesn't
  // exist.
  platform.on('offline/orderGoodsDetail', ({ data, member }) => {
    const order = till.storeOrders.find(
      one => one.orderId === Number(data.orderId) && one.member.memberId === member.memberId,
    )
    return order ? till.detail(order) : refuse('没有这个订单')
  })

  // Goods of a store.
  const cardOf = (member: Member, storeId: unknown) => (goods: StoreGoods) => ({
    mcid: goods.mcid,
    n000069: goods.n000069,
    img: goods.img,
    level: '',
    productName: goods.name,
    sellNum: 1,
    sellUnit: goods.unit,
    norms: goods.spec,
    vipPrice: goods.member,
    noVipPrice: goods.original,
    sfcz: goods.weighed ? 100 : 101,
    sl: till.cartOf(member, storeId).find(({ n000069 }) => n000069 === goods.n000069)?.sl ?? 0,
    buhuo: 1,
    stockNum: goods.stock,
  })
  // The filters run before paging, so pages are cut from the matches alone. An absent keyword,
  // class or stock leaves its filter open, but shid must match. For stock, 100 keeps goods in
  // stock and any other value given keeps those sold out. The cards also show how many the member
  // already has in the cart.
  platform.on('shop/storeGoods', ({ data, member }) =>
    paged(
      goodsOf
        .at(data.hdid)
        .filter(({ name }) => name.includes(data.keyword ?? ''))
        .filter(({ shid }) => shid === Number(data.shid))
        .filter(one => !data.classId || goodsOf.goodsOf(one).smallClass === Number(data.classId))
        .filter(({ stock }) => !data.stock || stock > 0 === (Number(data.stock) === 100)),
      data,
    ).map(cardOf(member, data.hdid)),
  )
  platform.on(
    'shop/item',
    ({ data }) => {
      const goods = goodsOf.find(data.n000069id) ?? refuse('没有这个商品')
      // Both numbers must belong together; a mismatch is answered like unknown goods.
      if (goods.mcid !== Number(data.mcid)) refuse('没有这个商品')
      // Goods of the same name in the same store are taken as sizes of one product.
      const same = goodsOf.at(goods.storeId).filter(({ name }) => name === goods.name)
      // The goods asked for come first, and the filter by identity keeps them from appearing
      // twice. The spec is split into number and unit: 500g gives 500 and g.
      return {
        shid: goods.shid,
        shPhone: platform.shop.shops.find(({ shid }) => shid === goods.shid)?.phone ?? '',
        n15078EntityList: [],
        name: goods.name,
        goodsShopEntityList: [goods, ...same.filter(one => one !== goods)].map(one => ({
          cphtid: one.cphtid,
          n000069: one.n000069,
          mcname: one.name,
          buhuo: one.stock > 0 ? 1 : 0,
          cpbm: String(one.n000069),
          smzj: one.member,
          nonMemberPrices: one.original,
          smsl: Number.parseFloat(one.spec),
          smdw: one.spec.replace(/^[\d.]+/, ''),
          zxdw: one.spec.replace(/^[\d.]+/, ''),
          ydvip: one.member,
          ydvipmx: one.member,
          yuanjia: one.original,
          yuanjiamx: one.original,
        })),
      }
    },
    { open: true },
  )

  // The choice of a store.
  const recordOf = (store: (typeof offlineStores)[number], data: Record<string, string>) => ({
    storeId: store.offlineStoreId,
    storeName: store.offlineStoreName,
    storeAddress: store.address,
    storeHY: '生鲜超市',
    storeDiscount: store.discount ?? '',
    doorstepPhoto: '🏪',
    storeDistance: data.latitude
      ? round(
          Math.hypot(
            (store.latitude - Number(data.latitude)) * 111,
            (store.longitude - Number(data.longitude)) * 98,
          ),
          3,
        )
      : '',
    latitude: store.latitude,
    longitude: store.longitude,
    storePhone: store.offlineStoreId === 6003 ? '' : '073188886001',
  })
  platform.on('SelectStore/GetNowStore', ({ data, member }) => {
    // The store picked by the member goes before the one recorded with the buyer.
    const id = platform.chosenStores.get(member.memberId) ?? till.buyer(member).storeId
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === id)
    return store ? recordOf(store, data) : refuse('还没有选择自助店')
  })
  platform.on('SelectStore/GetAllOrganizationStoreList', ({ data }) => {
    needs(data, 'type')
    // Province and city must be sent, empty for no choice; any value other than the listed ones,
    // or none at all, empties the result. Without a latitude the distances are empty texts, which
    // count as 0 in the sort, so the stores keep their listed order. Sorting comes before paging
    // so that the nearest stores are on the first page.
    const found = offlineStores
      .filter(({ offlineStoreName, address }) =>
        `${offlineStoreName}${address}`.includes(data.keyWord ?? ''),
      )
      .filter(() => ['', '湖南省'].includes(data.sheng) && ['', '长沙市'].includes(data.shi))
      .map(store => recordOf(store, data))
      .sort((one, other) => Number(one.storeDistance) - Number(other.storeDistance))
    return paged(found, data)
  })
  // Stores the choice under the member and returns the store. An unknown id is refused before the
  // earlier choice is overwritten.
  const select = (member: Member, id: unknown) => {
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(id))
    if (!store) return refuse('没有这家自助店')
    platform.chosenStores.set(member.memberId, store.offlineStoreId)
    return store
  }
  platform.on('SelectStore/SelectN112Store', ({ data, member }) => {
    select(member, data.storeId)
    return done('切换成功')
  })

  // By the community that somebody lives in.
  platform.on(
    'offline/community/cityOrAreaList',
    ({ data }) => {
      // One route serves all levels: -1 asks for the provinces, a province's id for its cities, a
      // city's id for its areas. An id found at neither level gives an empty list.
      if (Number(data.pid) === -1) return regions.map(({ id, name }) => ({ id, name }))
      const province = regions.find(({ id }) => id === Number(data.pid))
      const city = regions.flatMap(({ parts }) => parts).find(({ id }) => id === Number(data.pid))
      return (province?.parts ?? city?.parts ?? []).map(({ id, name }) => ({ id, name }))
    },
    { open: true },
  )
  // Spreads the stores over the areas of one city by their place in the list: with 3 areas, the
  // fourth store falls into the first area again. Reordering the stores therefore moves them to
  // other areas. The regions must contain this city, with at least one area.
  const communities = () => {
    const city = regions.flatMap(({ parts }) => parts).find(({ name }) => name === '长沙市')!
    return offlineStores.map((store, place) => ({
      store,
      city,
      area: city.parts[place % city.parts.length]!,
    }))
  }
  platform.on(
    'offline/community/communityList',
    ({ data }) =>
      communities()
        .filter(({ area }) => area.id === Number(data.pid))
        .map(({ store }) => ({ id: store.communityId, name: store.communityName })),
    { open: true },
  )
  // Here pid is the id of a community, whereas in the list of communities it is that of an area.
  platform.on(
    'offline/community/storeList',
    ({ data }) =>
      offlineStores
        .filter(({ communityId }) => communityId === Number(data.pid))
        .map(({ offlineStoreId, offlineStoreName }) => ({
          id: offlineStoreId,
          name: offlineStoreName,
        })),
    { open: true },
  )
  // Returns area and city with each match, so the caller needn't walk down the levels.
  platform.on('offline/community/searchCommunity', ({ data }) =>
    communities()
      .filter(({ store }) => store.communityName.includes(data.keyword))
      .map(({ store, city, area }) => ({
        communityName: store.communityName,
        communityId: store.communityId,
        areaName: area.name,
        areaId: area.id,
        cityName: city.name,
        cityId: city.id,
      })),
  )
  platform.on('offline/community/communitySelectedVip', ({ data, member }) => {
    // Without an offlineStoreId no choice is changed, and the answer says that no store is nearby
    // yet.
    const store = data.offlineStoreId ? select(member, data.offlineStoreId) : undefined
    if (store && store.communityId !== Number(data.communityId)) refuse('小区没有这家自助店')
    const own = membershipsOf(platform).of(member)
    // A membership carries a store of its own, which is moved along with the choice. Customers
    // without one have only the choice.
    if (store && own) own.storeId = store.offlineStoreId
    return store ? `已选择${store.offlineStoreName}` : '小区已选择，附近还没有自助店'
  })
}
