/*
 * Shows and changes what stores ask for their goods, and lists the records of those changes, of
 * sales and of receipts. One group of requests treats all stores but 6003 together, with one row
 * for each spec; another works on a single store. Changes by hand go through terms.price, and
 * terms.records then decides which goods count as adjusted. Suppliers' changes are read from the
 * records of priceTerms instead. Sales and receipts are not stored but worked out from ids and
 * days, so asking again gives the same figures.
 */
import { divide } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, paged, refuse } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import { goodsTermsOf } from '../../records/goodsTerms'
import { priceTerms } from '../../records/priceTerms'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { supplierGoodsOf } from '../../records/supplierGoods'

const cents = (value: number) => Math.round(value * 100) / 100

/** Prices of the self-service stores: those that used to be the platform's, changes by hand, records. */
export default function prices(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const terms = goodsTermsOf(platform)
  const agreed = priceTerms(platform)
  const { platformPrice } = agreed
  const find = (id: unknown) => stores.find(id) ?? refuse('没有这个商品')
  const goodsOf = (one: StoreGoods) => stores.goodsOf(one)
  // A goods can have several sizes; cphtid picks the one this store sells. It may find nothing,
  // and unitsOf then counts 1 unit.
  const specOf = (one: StoreGoods) => goodsOf(one).specs.find(({ cphtid }) => cphtid === one.cphtid)
  /** Scales sell by the unit, whatever the supplier packs. */
  const unitsOf = (one: StoreGoods) => (one.weighed ? 1 : (specOf(one)?.units ?? 1))
  /** What a renovated store pays for it. */
  const supplyPrice = (one: StoreGoods) => {
    const goods = goodsOf(one)
    // It is set for the first size, and the others cost as much more as they do anywhere else.
    const first = agreed.of(goods, goods.specs[0]!).settlement
    // With a supply price of 6, a first size settled at 8 and this size at 12, the result is 6 *
    // 12 / 8 = 9.
    return supplierGoodsOf(platform).supplyOf(goods).price * divide(agreed.settlementOf(one), first)
  }
  const nameOf = ({ storeId }: StoreGoods) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === storeId)!.offlineStoreName

  // The stores that the platform has handed to its own people: one row for each spec.
  const converted = () => {
    // The Map keeps the order in which specs turn up and each list the order of the stores. The
    // first goods of a row speaks for it: filters, name and prices in the list come from that one.
    const specs = new Map<number, StoreGoods[]>()
    for (const one of stores.all)
      if (one.storeId !== 6003) specs.set(one.cphtid, [...(specs.get(one.cphtid) ?? []), one])
    return [...specs.values()]
  }
  // Without a day, startsWith('') is true for any time, so one record from whenever is enough.
  // With a day, the record has to be from that day.
  const adjusted = (one: StoreGoods, day = '') =>
    terms.records.some(({ n000069, time }) => n000069 === one.n000069 && time.startsWith(day))
  // tjstate 100 asks for rows adjusted on riqi, or on any day if riqi is missing; another value
  // asks for the rest. shtiaojia also demands a record from any day, so with it the rest means
  // goods adjusted, but not on riqi.
  const wanted = (data: Record<string, string>) =>
    converted()
      .filter(([one]) => one!.sjzt === Number(data.states))
      .filter(([one]) => one!.name.includes(data.keys ?? ''))
      .filter(([one]) => (Number(data.tjstate) === 100) === adjusted(one!, data.riqi))
      .filter(([one]) => !data.shtiaojia || adjusted(one!))
  // The total counts rows of specs, not the goods of each store. A class with a total of 0 drops
  // out, since filter takes 0 for false.
  platform.on('business/zyshoopricecountDaLei', ({ data }) =>
    bigClasses
      .map(({ id, text }) => ({
        id,
        name: text,
        total: wanted(data).filter(([one]) => goodsOf(one!).bigClass === id).length,
      }))
      .filter(({ total }) => total),
  )
  platform.on('business/zyshoopricecount', ({ data }) =>
    smallClasses(Number(data.dlid))
      .map(({ id, text }) => ({
        id,
        name: text,
        total: wanted(data).filter(([one]) => goodsOf(one!).smallClass === id).length,
      }))
      .filter(({ total }) => total),
  )
  platform.on('business/zyshoopriceList', ({ data }) =>
    paged(
      wanted(data)
        .filter(([one]) => !data.dlid || goodsOf(one!).bigClass === Number(data.dlid))
        .filter(([one]) => !data.xlid || goodsOf(one!).smallClass === Number(data.xlid)),
      data,
    ).map(rows => {
      // converted starts a row only when it has a goods to put in, so there is a first one to
      // take.
      const [one] = rows as [StoreGoods]
      // Prices in this list are for one unit: a usual price of 30 for a pack of 12 shows as 2.5.
      const jichus = unitsOf(one)
      return {
        n000069ids: rows.map(({ n000069 }) => n000069).join(','),
        cphtid: one.cphtid,
        name: one.name,
        ggname: one.spec,
        jichus,
        vipPrice: cents(one.usual / jichus),
        yuanjia: cents(one.original / jichus),
      }
    }),
  )
  /** What a row stands for. The first says what its prices are for: another store may weigh the goods, or not. */
  function inStores({ n000069ids, n15069 }: Record<string, string>) {
    // This takes back the joined ids that zyshoopriceList gave out. Their order matters, because
    // the first id sets the unit for all the others.
    const rows = String(n000069ids)
      .split(',')
      .map(id => stores.known(id, { cphtid: n15069 }))
    // If the first store sells packs of 10 and another weighs the goods, times is 10 / 10 = 1 for
    // the first and 10 / 1 = 10 for the other. A store's own price multiplied by times is in the
    // first one's terms; dividing by times leads back.
    return rows.map(one => ({ one, times: unitsOf(rows[0]!) / unitsOf(one) }))
  }
  platform.on('business/updateShopPrice', ({ data, member }) => {
    // With times 10, a vipPrice of 25 is stored as 2.5 for the store that weighs the goods. Both
    // prices are written for each store of the row, so both have to be sent.
    for (const { one, times } of inStores(data)) {
      terms.price(one, 'member', cents(Number(data.vipPrice) / times), member.uname)
      terms.price(one, 'original', cents(Number(data.yuanjia) / times), member.uname)
    }
  })
  platform.on('business/zyshoopriceListShopMx', ({ data }) =>
    inStores(data).map(({ one, times }) => ({
      shopName: nameOf(one),
      // Both prices come back when one is changed: a sale's must not outlast it.
      vipPrice: cents(one.usual * times),
      yuanjia: cents(one.original * times),
      zxjhj: cents(supplyPrice(one) * times),
      stateName: one.sjzt === ON_SHELF ? '已上架' : '已下架',
    })),
  )
  // A record whose goods can't be found any more has no cphtid to match and drops out, which is
  // why one! holds further down. Each record is about one price only; the other pair of columns
  // gets the price of today, the same before and after.
  platform.on('business/tiaojiajilu', ({ data }) =>
    paged(
      terms.records
        .map(record => ({ ...record, one: stores.find(record.n000069) }))
        .filter(({ one }) => one?.cphtid === Number(data.n15069)),
      data,
    ).map(({ one, time, member, before, after, by }) => ({
      time,
      shopName: nameOf(one!),
      operator: by,
      gqvipPrice: member ? before : one!.member,
      ghVipPrice: member ? after : one!.member,
      gqyuanjia: member ? one!.original : before,
      ghyuanjia: member ? one!.original : after,
    })),
  )

  // The platform's prices beside those of one store.
  const changed = (one: StoreGoods) =>
    terms.records.some(
      ({ n000069, time }) => n000069 === one.n000069 && time >= shiftDays(today(), -7),
    )
  // Empty filters let everything through. isTj 100 keeps goods with a record from the last seven
  // days, another value those without. The days are compared as text, which works because the year
  // comes first.
  const lines = (data: Record<string, string>) =>
    stores.all
      .filter(({ storeId }) => storeId === Number(data.shopid))
      .filter(({ name }) => name.includes(data.keys ?? ''))
      .filter(one => !data.dlid || goodsOf(one).bigClass === Number(data.dlid))
      .filter(one => !data.xlid || goodsOf(one).smallClass === Number(data.xlid))
      .filter(one => !data.isTj || (Number(data.isTj) === 100) === changed(one))
  // No state means both, 1 means on the shelf, and another value means off it.
  const inState = ({ sjzt }: StoreGoods, state: unknown) =>
    !state || sjzt === (Number(state) === 1 ? ON_SHELF : OFF_SHELF)
  // Only shopid is handed to lines, so the classes on offer don't shrink with the search words or
  // the other filters.
  platform.on('shopprice/listTotaldalei', ({ data }) =>
    bigClasses
      .filter(({ id }) => lines({ shopid: data.shopid }).some(one => goodsOf(one).bigClass === id))
      .map(({ id, text }) => ({ dlid: id, name: text })),
  )
  platform.on('shopprice/listTotalxiaolei', ({ data }) =>
    smallClasses(Number(data.dlid))
      .filter(({ id }) =>
        lines({ shopid: data.shopid }).some(one => goodsOf(one).smallClass === id),
      )
      .map(({ id, text }) => ({ xlid: id, name: text })),
  )
  platform.on('shopprice/listTotal', ({ data }) => {
    needs(data, 'states')
    return [
      { name: '上架', sl: lines(data).filter(one => inState(one, 1)).length },
      { name: '下架', sl: lines(data).filter(one => inState(one, 2)).length },
    ]
  })
  platform.on('shopprice/list', ({ data }) => {
    // Goods are grouped by mcid before paging, so a page counts goods and not sizes, and the sizes
    // of one goods stay together on one page.
    const rows = new Map<number, StoreGoods[]>()
    for (const one of lines(data).filter(one => inState(one, data.states)))
      rows.set(one.mcid, [...(rows.get(one.mcid) ?? []), one])
    // The store prices are 0 for goods whose n000069 divides by four, until a record exists for
    // them: 12 shows 0 before its first change, while 13 shows the platform's price from the
    // start.
    return paged([...rows.values()], data).map(specs => ({
      name: specs[0]!.name,
      shopProductPriceVoList: specs.map(one => ({
        n000069: one.n000069,
        mfname: one.spec,
        jishu: unitsOf(one),
        state: one.sjzt,
        vlmghj: agreed.settlementOf(one),
        // For some goods the store has none of its own until it sets them.
        shopVipPrice: one.n000069 % 4 || adjusted(one) ? platformPrice(one, 'member') : 0,
        shopYuanPrice: one.n000069 % 4 || adjusted(one) ? platformPrice(one, 'original') : 0,
        // Both prices come back when one is changed: a sale's must not outlast it.
        vipPrice: one.usual,
        yuanjia: one.original,
      })),
    }))
  })
  // Like updateShopPrice this writes both prices, but for a single store, so there is no unit to
  // convert between.
  platform.on('shopprice/doTiaoJia', ({ data, member }) => {
    const one = stores.known(data.n000069, { storeId: data.n000067 })
    terms.price(one, 'member', Number(data.vipPrice), member.uname)
    terms.price(one, 'original', Number(data.yuanjia), member.uname)
  })
  // member tells which of the two prices a record is about, and the columns of the other stay
  // blank.
  platform.on('shopprice/tiaojiaList', ({ data }) =>
    terms.records
      .filter(({ n000069 }) => n000069 === Number(data.n000069))
      .map(({ time, member, before, after, by }) => ({
        time,
        operator: by,
        shopVipPrice: member ? before : '',
        vipPrice: member ? after : '',
        shopYuanPrice: member ? '' : before,
        yuanjia: member ? '' : after,
      })),
  )

  // When merchants' prices change everywhere.
  let window: [week: number, begin: string, end: string] = [3, '08:00:00', '10:00:00']
  platform.on('offline/param/modifyPriceShow', () => window)
  platform.on('offline/param/updateModifyPriceTime', ({ data }) => {
    // The times are compared as text, which follows the clock as long as hours have two digits:
    // '10:00:00' comes after '08:00:00'. Equal times are refused too.
    if (data.endTime <= data.beginTime) refuse('结束时间要晚于开始时间')
    window = [Number(data.week), data.beginTime, data.endTime]
    return '设置成功'
  })

  // What has happened to one goods of a store.
  const ofMerchant = ({ cphtid, startTime, endTime, ...page }: Record<string, string>) =>
    paged(
      agreed.records.filter(
        record =>
          record.cphtid === Number(cphtid) && record.shsj >= startTime! && record.shsj <= endTime!,
      ),
      page,
    ).map(({ shsj, after, sqr }) => ({
      shijian: shsj,
      novipJa: after.original,
      vipJa: after.member,
      jiesuan: after.settlement,
      caozuoren: sqr,
    }))
  platform.on('Department/getPriceRecords', ({ data }) => ofMerchant(data))
  // Type 1 looks up the supplier's changes by cphtid, with three prices in each row. Otherwise the
  // store's own changes are found by tydcpid, one price to a row, and vipFlag says whether it is
  // the member price (100) or the original one (101).
  platform.on('experienceshopset/adjustPriceRecord', ({ data }) =>
    Number(data.type) === 1
      ? ofMerchant(data)
      : paged(
          terms.records
            .filter(({ n000069 }) => n000069 === Number(data.tydcpid))
            .filter(({ time }) => time >= data.startTime && time <= data.endTime),
          data,
        ).map(({ time, member, after, by }) => ({
          shijian: time,
          vipFlag: member ? 100 : 101,
          daodianjia: after,
          caozuoren: by,
        })),
  )
  /** Every store sells some of everything each day. */
  const sales = (cphtid: unknown, day: string) =>
    ['会员', '非会员', '预订'].map((kind, place) => ({
      kind,
      riqi: day,
      num: (Number(cphtid) + Number(day.slice(-2)) * (place + 2)) % 5,
    }))
  // Without a store, the first one that has the spec gives the price. If none has it, the price is
  // 0 and so is the money.
  const priceOf = (store: unknown, cphtid: unknown) =>
    stores.everywhere(cphtid).find(({ storeId }) => !store || storeId === Number(store))?.member ??
    0
  platform.on('experienceshopset/SaleflowCollect', ({ data }) => {
    const kinds = String(data.type).split(',').map(Number)
    // Sorting puts the earlier day first, so an endTime in the future is cut back to today. The
    // days then run backwards from there, newest first, and reach over 60 days at most, however
    // early startTime is.
    const [last] = [data.endTime, today()].sort()
    const days = Array.from({ length: 60 }, (_, ago) => shiftDays(last, -ago))
    return paged(
      days.filter(day => day >= data.startTime),
      data,
    ).map(riqi => {
      // For cphtid 7 on the 12th of a month the three kinds give 31 % 5 = 1, 43 % 5 = 3 and 55 % 5
      // = 0. A type of "1,2" adds the first two and makes num 4. SaleflowDetail uses the same
      // sales, so its rows add up to this.
      const num = sales(data.cphtid, riqi)
        .filter((_, place) => kinds.includes(place + 1))
        .reduce((all, row) => all + row.num, 0)
      return { riqi, num, money: cents(num * priceOf(data.tydid, data.cphtid)) }
    })
  })
  // Kinds that sold nothing that day are left out, so a day can have fewer than three rows or
  // none.
  platform.on('experienceshopset/SaleflowDetail', ({ data }) =>
    sales(data.cphtid, data.time)
      .filter(({ num }) => num)
      .map(row => ({ ...row, money: cents(row.num * priceOf(data.tydid, data.cphtid)) })),
  )
  // One receipt for each of the last seven days, today first. The number lies between 3 and 8: for
  // n000069 10 and four days ago it is 3 + 14 % 6 = 5.
  const receipts = (id: unknown, type: unknown) => {
    const one = find(id)
    return Array.from({ length: 7 }, (_, ago) => ({
      time: `${shiftDays(today(), -ago)} 07:40:00`,
      num: 3 + ((one.n000069 + ago) % 6),
      receiver: ['孙店长', '小林'][ago % 2]!,
      store: Number(type) === 100 ? '麓谷自助店' : one.supplier,
      offlineStoreId: Number(type) === 100 ? 6002 : '',
    }))
  }
  // time has the hour in it, so it is cut to its day before it meets endTime. Compared whole, it
  // would sort after the bare day, and the receipts of the last day would be lost.
  const received = ({ tydProductId, type, beginTime, endTime }: Record<string, string>) =>
    receipts(tydProductId, type).filter(
      ({ time }) => time >= beginTime! && time.slice(0, 10) <= endTime!,
    )
  platform.on('offline/product/receiveRecord', ({ data }) =>
    paged(
      received(data)
        .filter(({ receiver }) => !data.receiver || receiver === data.receiver)
        .filter(
          ({ offlineStoreId }) =>
            !data.offlineStoreId || offlineStoreId === Number(data.offlineStoreId),
        ),
      data,
    ),
  )
  platform.on('offline/product/receiverSearch', ({ data }) => {
    const found = received(data).map(({ receiver, offlineStoreId, store }) =>
      Number(data.position) === 1
        ? { id: receiver, name: receiver }
        : { id: offlineStoreId, name: store },
    )
    // The Map leaves one entry for each id, so seven receipts taken by two people offer two names
    // to choose from.
    return [...new Map(found.map(one => [one.id, one])).values()].filter(({ name }) =>
      name.includes(data.keyword),
    )
  })
}
