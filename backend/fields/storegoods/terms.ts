/*
 * Serves the pages on which the terms of store goods are listed, changed, locked and approved.
 * Some values sit on the store goods record itself, others on a separate terms record reached
 * through it, and rows are put together from both plus the agreed settlement price. Batch changes
 * go through one table of settings keyed by number, some of which refuse while a matching lock is
 * set. A new store subsidy does not take effect at once: it needs an end date first, then waits on
 * the terms record until a review moves it to the goods or turns it down.
 */
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { bigClasses, classCounts, smallClasses } from '../../records/goods'
import { type GoodsTerms, goodsTermsOf } from '../../records/goodsTerms'
import { timeText } from '../../records/orders'
import { priceTerms } from '../../records/priceTerms'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/**
 * Lock 1 guards baoyoufei, 2 fwf, 3 dianButie, 4 the regular fee and 5 the regular subsidy. These
 * numbers are not those of the settings below: setting 6 checks lock 1, setting 4 checks lock 2
 * and setting 5 checks lock 3.
 */
const LOCKS = [1, 2, 3, 4, 5]
/**
 * 100 stands for yes and 101 for no in answers and in most switches that callers send.
 */
const flag = (on: boolean) => (on ? 100 : 101)
/**
 * Rounds to two decimals: 3.456 becomes 345.6, then 346, then 3.46.
 */
const cents = (value: number) => Math.round(value * 100) / 100

/** The terms on which the self-service stores sell their goods. */
export default function terms(platform: Platform) {
  const { shop } = platform
  const stores = storeGoodsOf(platform)
  const settled = goodsTermsOf(platform)
  const agreed = priceTerms(platform)
  const find = (id: unknown) => stores.find(id) ?? refuse('没有这个商品')
  const goodsOf = (one: StoreGoods) => stores.goodsOf(one)

  /** What finance has to look at stands beside what holds. */
  function waitingOf(one: StoreGoods, { waiting }: GoodsTerms) {
    // With nothing waiting the state is 100 and the proposed subsidy falls back to the one in
    // force, so a reader sees no difference between the two. A waiting request has state 101, a
    // rejected one 102.
    return {
      dianButieIsShenhe: waiting?.state ?? 100,
      ghMdjg: one.member,
      noVipGhMdjg: one.original,
      ghDianButiejia: waiting?.subsidy ?? one.dianButie,
      applyTime: waiting?.time ?? '',
    }
  }
  // Joins the goods, their terms and the settlement price into one line. The service fee share is
  // a percentage of the member price, so a fee of 2 on a price of 8 shows as 25; a price of 0
  // gives 0 instead of a division by zero.
  function row(one: StoreGoods) {
    const more = settled.of(one)
    const settlement = agreed.settlementOf(one)
    return {
      tydProductId: one.n000069,
      cphtid: one.cphtid,
      cpid: one.mcid,
      merchantId: one.shid,
      tydProductName: one.name,
      guige: one.spec,
      shName: one.supplier,
      kc1: one.stock,
      mdjg: one.member,
      noVipPrice: one.original,
      shjsj: settlement,
      shishiShjs: settlement,
      shButie: one.shButie,
      fwf: one.fwf,
      baoyoufei: one.baoyoufei,
      fuwufeiBili: one.member ? cents((one.fwf / one.member) * 100) : 0,
      shishiBaoyoufei: one.baoyoufei,
      noVipServiceFee: more.regularFee,
      dianButie: one.dianButie,
      noVipStoreSubsidy: more.regularSubsidy,
      noVipGhDianButiejia: more.waiting?.regular ?? more.regularSubsidy,
      ...waitingOf(one, more),
      baoyoufeiIsSuoding: flag(one.locked.has(1)),
      fuwufeiIsSuoding: flag(one.locked.has(2)),
      butieIsSuoding: flag(one.locked.has(3)),
      noVipServiceFeeLock: flag(one.locked.has(4)),
      noVipStoreSubsidyLock: flag(one.locked.has(5)),
      mrxg: one.mrxg,
      bhsx: one.bhsx,
      bhxx: one.bhxx,
      isgy: more.isgy,
      iskxg: more.iskxg,
      isJiesuan: more.isJiesuan,
      ischengzhong: flag(one.weighed),
      sjzt: one.sjzt,
      shangjiaState: one.sjzt === ON_SHELF ? '已上架' : '已下架',
      // Ordered ahead is what the supplier has on the shelf.
      reserveSjzt: findSpec(shop, one.cphtid)?.spec.state ?? 2,
    }
  }

  // A missing store id turns into NaN and matches nothing, so the answer is empty and not a list
  // across stores.
  const at = (store: unknown) => stores.all.filter(({ storeId }) => storeId === Number(store))
  platform.on('experienceshopset/queryDl', ({ data }) =>
    classCounts(bigClasses, at(data.tydid).map(goodsOf)),
  )
  platform.on('experienceshopset/queryXl_new', ({ data }) =>
    classCounts(smallClasses(Number(data.dlid)), at(data.tydid).map(goodsOf)),
  )

  // The keyword matches a part of the name or the whole id: 12 finds goods 12 by id, but not goods
  // 120. An absent keyword or class leaves that condition out, whereas the store has to match in
  // any case.
  const isIn = (one: StoreGoods, { data }: Call) =>
    one.storeId === Number(data.xqId ?? data.tydId) &&
    (!data.keyWord || one.name.includes(data.keyWord) || String(one.n000069) === data.keyWord) &&
    (!data.dlid || goodsOf(one).bigClass === Number(data.dlid)) &&
    (!data.xlid || goodsOf(one).smallClass === Number(data.xlid))
  // Goods count as new when their id is divisible by 11, such as 22 or 33; no date is involved.
  const isNew = ({ n000069 }: StoreGoods) => n000069 % 11 === 0
  // -1 lifts the filter. A value left out becomes NaN and matches no goods, so a caller who wants
  // everything has to send -1.
  const wanted = (value: unknown, state: number) => Number(value) === -1 || Number(value) === state
  platform.on('experienceshopset/SousuoList_new', call => {
    needs(
      call.data,
      'riqi',
      'sfKanButie',
      'sfKanml',
      'sfKantj',
      'sfKanBaopin',
      'fwfSuodingState',
      'btSuodingState',
      'byfSuodingState',
      'byfIsKong',
      'fwfIsKong',
    )
    // The present panel names the states of both shelves.
    if (call.data.offlineStoreShelves) needs(call.data, 'reserveShelves')
    // The new-goods switch works differently from the others: only 100 narrows the list, and any
    // other value, or none, leaves it alone.
    const { statusId, sfXinzeng, sfSuoding, sfKanGuoye, butieShenheState } = call.data
    return paged(
      at(call.data.xqId)
        .filter(one => isIn(one, call))
        .filter(one => wanted(statusId, one.sjzt))
        .filter(one => wanted(butieShenheState, settled.of(one).waiting?.state ?? 100))
        .filter(one => Number(sfXinzeng) !== 100 || isNew(one))
        .filter(one => wanted(sfSuoding, flag(one.locked.size > 0)))
        .filter(one => wanted(sfKanGuoye, settled.of(one).isgy)),
      call.data,
    ).map(row)
  })
  // The groups overlap, since one goods can be on the shelf, new and locked at once, so their
  // numbers do not add up to the first one. Only the pairs for shelf, lock and overnight split the
  // rows between them.
  platform.on('experienceshopset/ExperienceShopProductNum', call => {
    const rows = at(call.data.tydId).filter(one => isIn(one, call))
    const count = (name: string, holds: (one: StoreGoods) => boolean) => ({
      name,
      num: rows.filter(holds).length,
    })
    return [
      count('全部', () => true),
      count('已上架', ({ sjzt }) => sjzt === ON_SHELF),
      count('已下架', ({ sjzt }) => sjzt === OFF_SHELF),
      count('新增', isNew),
      count('已锁定', ({ locked }) => locked.size > 0),
      count('未锁定', ({ locked }) => !locked.size),
      count('可过夜', one => settled.of(one).isgy === 100),
      count('不可过夜', one => settled.of(one).isgy === 101),
    ]
  })
  // The number is the stock of the first record found for the id, not a sum over stores, and 0
  // when no store has it.
  platform.on('experienceshopset/pinleiNum', ({ data }) =>
    String(data.cphtids)
      .split(',')
      .map(id => ({ cphtid: id, 数量: stores.everywhere(id)[0]?.stock ?? 0 })),
  )

  /** 100 for those who may not change terms. */
  platform.on('experienceshopset/caiwurenyuan', () => 101)
  platform.on('experienceshopset/suocaozo_type', ({ data }) => {
    const { locked } = stores.known(data.tydcpId, { cphtid: data.cphtid })
    // Checked before the set is touched, so no unknown number gets into it. Setting a lock twice
    // or removing one that is absent changes nothing.
    if (!LOCKS.includes(Number(data.type))) refuse('没有这种锁')
    if (Number(data.state) === 100) locked.add(Number(data.type))
    else locked.delete(Number(data.type))
  })

  // One line of a batch change. Settings 4, 5 and 6 read their value from fwf, the others from
  // shuzhi, so fwf may carry a subsidy or a delivery amount as well as a fee.
  interface Entry {
    tydProductId: number
    shuzhi?: string
    fwf?: string
  }
  /** By the number of the setting. */
  const settings: Record<number, (one: StoreGoods, entry: Entry, call: Call) => void> = {
    1: (one, { shuzhi }) => {
      one.mrxg = Number(shuzhi)
    },
    2: (one, { shuzhi }) => {
      one.bhsx = Number(shuzhi)
    },
    3: (one, { shuzhi }) => {
      one.bhxx = Number(shuzhi)
    },
    4: (one, { fwf }) => {
      if (one.locked.has(2)) refuse(`${one.name}的返佣已锁定`)
      one.fwf = Number(fwf)
    },
    // Only files a request: dianButie keeps its value until review approves it. The whole waiting
    // object is replaced, so an earlier request, including any regular subsidy held in it, is
    // dropped.
    5: (one, { fwf }, { member }) => {
      if (one.locked.has(3)) refuse(`${one.name}的补贴已锁定`)
      const terms = settled.of(one)
      // The end date is set by setButieEndTime, which therefore has to be called first.
      if (!terms.subsidyEnds) refuse('请先设置补贴结束时间')
      terms.waiting = {
        subsidy: Number(fwf),
        state: 101,
        by: member.uname,
        time: timeText(Date.now()),
      }
    },
    6: (one, { fwf }) => {
      if (one.locked.has(1)) refuse(`${one.name}的包邮费已锁定`)
      one.baoyoufei = Number(fwf)
    },
    // Anything other than 100 is stored as 101, so the field holds just these two values.
    7: (one, { shuzhi }) => {
      settled.of(one).isgy = Number(shuzhi) === 100 ? 100 : 101
    },
    8: (one, { shuzhi }) => {
      settled.of(one).isJiesuan = Number(shuzhi) === 100 ? 100 : 101
    },
    // Goes through the store records instead of setting a field here, unlike the other settings.
    9: (one, { shuzhi }) => {
      stores.weigh(one, Number(shuzhi) === 100)
    },
  }
  // One type applies to the whole list. The setting is looked up before the loop, so an unknown
  // number is refused before any goods change.
  function save(call: Call) {
    const { list, type, tydid: storeId } = call.data
    const set = settings[Number(type)] ?? refuse('没有这种设置')
    for (const entry of list as Entry[])
      set(stores.known(entry.tydProductId, { storeId }), entry, call)
  }
  platform.on('experienceshopset/ProductBatchSetting', save)
  platform.on('offline/ProductBatchSetting', save)
  platform.on('experienceshopset/setButieEndTime', ({ data }) => {
    for (const id of String(data.tydcpid).split(',')) settled.of(find(id)).subsidyEnds = data.date
  })
  // Decides on a waiting store subsidy. The caller sends the amount being decided, and it must
  // equal the waiting one: with 1.5 waiting, 1.5 goes through and 1.2 is refused. That keeps a
  // decision from landing on an amount replaced in the meantime.
  function review({ data }: Call) {
    const one = stores.known(data.tydcpId, { cphtid: data.cphtid })
    const terms = settled.of(one)
    // With nothing waiting the left side is undefined, which differs from any number, so the lines
    // below can rely on a request being there.
    if (terms.waiting?.subsidy !== Number(data.butie)) refuse('没有待审核的补贴')
    // Approval moves the amount to the goods and clears the request. Otherwise the request stays
    // with state 102, so lists can still show what was turned down.
    if (Number(data.type) === 100) {
      one.dianButie = terms.waiting!.subsidy
      terms.waiting = undefined
    } else terms.waiting!.state = 102
  }
  platform.on('offline/butieShenhe', review)
  platform.on('experienceshopset/butieShenhe', review)
  platform.on('offline/product/checkNoVipSubsidy', ({ data }) => {
    const terms = settled.of(find(data.tydcpId))
    const asked = terms.waiting?.regular
    // The return also narrows asked to a number for the assignment that follows.
    if (asked !== Number(data.butie)) return refuse('没有待审核的补贴')
    if (Number(data.type) === 100) terms.regularSubsidy = asked
    // Cleared after either decision, while the store subsidy waiting in the same object is left
    // for its own review.
    terms.waiting!.regular = undefined
  })

  // The answer suggests a service fee of two percent of the member price, 0.25 for a price of
  // 12.5, in the list and type form that setting 4 takes. Nothing is written to fwf here; that
  // needs a separate batch call, which also checks the lock.
  platform.on('offline/product/vipPriceModify', ({ data, member }) => {
    const one = find(data.tydProductId)
    if (!(Number(data.vipPrice) > 0)) refuse('请输入正确的会员价')
    settled.price(one, 'member', Number(data.vipPrice), member.uname)
    return { list: [{ fwf: cents(one.member * 0.02), tydProductId: one.n000069 }], type: 4 }
  })
  // The negated test refuses zero, negative prices and text that is no number.
  platform.on('offline/product/noVipPriceModify', ({ data, member }) => {
    if (!(Number(data.noVipPrice) > 0)) refuse('请输入正确的原价')
    settled.price(find(data.tydProductId), 'original', Number(data.noVipPrice), member.uname)
  })
  platform.on('offline/product/setSingleNoVipServiceFee', ({ data }) => {
    needs(data, 'deliveryPrice', 'noVipStoreSubsidy', 'settlePrice')
    settled.of(find(data.tydProductId)).regularFee = Number(data.noVipServiceFee)
  })
  // Sets the subsidy directly, without a review. A regular amount still waiting is withdrawn,
  // since approving it later would overwrite the value set here.
  platform.on('offline/product/setSingleNoVipStoreSubsidy', ({ data }) => {
    for (const entry of Object.values(data) as Record<string, number>[]) {
      const terms = settled.of(find(entry.tydProductId))
      terms.regularSubsidy = Number(entry.noVipStoreSubsidy)
      if (terms.waiting) terms.waiting.regular = undefined
    }
  })
  // The rate is a percentage of each goods' own original price, so one rate gives different fees:
  // 4 on a price of 15 gives 0.6.
  platform.on('offline/product/setNoVipServiceFee', ({ data }) => {
    for (const entry of Object.values(data) as Record<string, number>[]) {
      const one = find(entry.tydProductId)
      settled.of(one).regularFee = cents((one.original * Number(entry.rate)) / 100)
    }
  })
  platform.on('experienceshopset/updateGuoye', ({ data }) =>
    settled.setOvernight(data.cpid, data.guoyeState),
  )

  // Takes a single id or a list. Any status other than the one for on the shelf takes the goods
  // off it.
  platform.on('offline/product/onOffShelf', ({ data }) => {
    for (const id of [data.tydProductId].flat())
      find(id).sjzt = Number(data.status) === ON_SHELF ? ON_SHELF : OFF_SHELF
  })
  platform.on('experienceshopset/delete', ({ data }) => {
    const gone = find(data.tydProductId)
    // Compares the record itself, so the same goods in other stores stay.
    stores.remove(one => one === gone)
  })

  // ptj is five percent below the member price for ids divisible by 3 and equal to it otherwise:
  // at a price of 20, id 9 shows 19 and id 10 shows 20.
  platform.on('experienceshopset/experienceStoreReceiving/labelPrinting_tydcpid', ({ data }) =>
    (data.list as { tydcpid: number }[]).map(({ tydcpid }) => {
      const one = find(tydcpid)
      return {
        cpName: one.name,
        dw: one.spec,
        stdId: one.n000069,
        mdj: one.member,
        ptj: cents(one.member * (one.n000069 % 3 ? 1 : 0.95)),
        cpHtId: one.cphtid,
        rq: timeText(Date.now()).slice(0, 10),
        sh: one.supplier,
        shNums: one.stock,
        tydName: offlineStores.find(store => store.offlineStoreId === one.storeId)!
          .offlineStoreName,
      }
    }),
  )

  // One goods in all of its stores.
  function summary(cphtId: unknown, group: (one: StoreGoods) => object) {
    const rows = stores.everywhere(cphtId)
    const groups = new Map<string, number>()
    for (const one of rows) {
      // A map compares objects by identity, so the group is turned into text to make equal values
      // meet. Stores with subsidies 1, 1 and 2 give two entries, with num 2 and 1.
      const key = JSON.stringify(group(one))
      groups.set(key, (groups.get(key) ?? 0) + 1)
    }
    return {
      productName: rows[0]?.name ?? '',
      cphtId: Number(cphtId),
      storeSubsidySummary: [...groups].map(([key, num]) => ({ ...JSON.parse(key), num })),
    }
  }
  platform.on('offline/product/storeSubsidySummary', ({ data }) =>
    summary(data.cphtId, ({ dianButie }) => ({ storeSubsidy: dianButie })),
  )
  platform.on('offline/product/storeSubsidySummary_2', ({ data }) =>
    summary(data.cphtId, ({ member }) => ({ vipPrice: String(member) })),
  )
  // Looks up terms and store once per record, then filters, so the store name can be searched.
  // Filters that are absent or empty are skipped; the text 0 still filters, because it is not
  // empty. The applicant appears only while a request is in state 101, whereas its time and amount
  // also stay visible after a rejection.
  function detail({ data }: Call) {
    return stores
      .everywhere(data.cphtId)
      .map(one => ({ one, more: settled.of(one), store: storeOf(one) }))
      .filter(({ store }) => store.offlineStoreName.includes(data.keyword ?? ''))
      .filter(({ one }) => !data.status || one.sjzt === Number(data.status))
      .filter(({ one }) => !data.storeSubsidy || one.dianButie === Number(data.storeSubsidy))
      .filter(({ one }) => !data.vipPrice || one.member === Number(data.vipPrice))
      .map(({ one, more, store }) => ({
        tydProductId: one.n000069,
        cpId: one.mcid,
        cphtId: one.cphtid,
        offlineStoreId: one.storeId,
        offlineStoreName: store.offlineStoreName,
        vipPrice: one.member,
        noVipPrice: one.original,
        settlementPrice: agreed.settlementOf(one),
        deliveryPrice: one.baoyoufei,
        serviceFee: one.fwf,
        storeSubsidy: one.dianButie,
        noVipServiceFee: more.regularFee,
        noVipStoreSubsidy: more.regularSubsidy,
        purchaseLimit: one.mrxg,
        bhsx: one.bhsx,
        bhxx: one.bhxx,
        deliveryPriceLock: flag(one.locked.has(1)),
        serviceFeeLock: flag(one.locked.has(2)),
        storeSubsidyLock: flag(one.locked.has(3)),
        noVipServiceFeeLock: flag(one.locked.has(4)),
        noVipStoreSubsidyLock: flag(one.locked.has(5)),
        overnightFlag: more.isgy,
        modifyFlag: more.iskxg,
        isJiesuan: more.isJiesuan,
        weighFlag: flag(one.weighed),
        status: one.sjzt === ON_SHELF ? '已上架' : '已下架',
        applicant: more.waiting?.state === 101 ? more.waiting.by : '',
        noVipApplicant: '',
        applyTime: more.waiting?.time ?? '',
        modifiedStoreSubsidy: more.waiting?.subsidy ?? '',
      }))
  }
  // Relies on every store id in the goods records being in the list of offline stores.
  const storeOf = ({ storeId }: StoreGoods) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === storeId)!
  platform.on('offline/product/storeProductDetail', detail)
  platform.on('offline/product/storeProductDetail_2', detail)
  platform.on('offline/product/offlineStoreList', ({ data }) =>
    stores.everywhere(data.cphtId).map(one => {
      const { offlineStoreId, offlineStoreName } = storeOf(one)
      return { offlineStoreId, offlineStoreName }
    }),
  )
  // Zero is a valid fee, unlike a price, and the goods must be held by at least one store.
  const fee = ({ data }: Call) => {
    if (!(Number(data.fee) >= 0)) refuse('请输入正确的费用')
    if (!stores.everywhere(data.cphtId).length) refuse('没有这个商品')
  }
  platform.on('offline/product/reserve/updateDeliveryFee', fee)
  platform.on('offline/product/reserve/updateServiceFee', fee)
}
