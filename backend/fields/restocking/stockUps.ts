/*
 * Keeps one list of goods that self-service stores and their suppliers want brought in or sent
 * back, and answers the calls of both sides on it. Goods enter through `put`, which merges
 * repeats, and are then shown, changed or removed by line id. Lines to come leave through
 * `deliver`, which makes one shipment for each store; lines that go back leave through `sendBack`,
 * which lowers the store's stock and files a record in `recalled`. The later handlers read those
 * records and the shipments for the histories, the choice of a driver and a report.
 */
import { round, sum, times } from '@/common/amount'
import { type Call, done, needs, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { findSpec, idsOf } from '../../records/cart'
import { merchantOf, timeText } from '../../records/orders'
import { people } from '../../records/people'
import { priceTerms } from '../../records/priceTerms'
import { MISSING, RECEIVED, REFUSED, receivingsOf, TO_RECEIVE } from '../../records/receivings'
import { PROVINCIAL, stockOf } from '../../records/stock'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { type Figures, stockFigures } from './stockFigures'
import { stockRecords } from './stockRecords'
import { storeShelves, unique } from './storeShelves'

/**
 * Ids for the `pl` of lines that are to come. Lines that go back keep an id from `destinations` in
 * the same field.
 */
const kinds = [
  { pl: 100, plName: '日常备货' },
  { pl: 102, plName: '指定日期' },
]
/** Suppliers bring the goods themselves. */
const OWN_DELIVERY = 30323
/**
 * The only destination for which `sendBack` also books the goods into the warehouse's stock.
 */
const WAREHOUSE = 103
const MERCHANT = 104
const destinations = [
  { pl: WAREHOUSE, plName: '仓库' },
  { pl: MERCHANT, plName: '商户' },
]

/** Goods that a store or its supplier has put on a list: to come, or to go back. */
interface Line {
  id: number
  /**
   * Held by reference: lines are matched by identity of this object, and `sendBack` lowers the
   * stock on it directly.
   */
  goods: StoreGoods
  num: number
  /**
   * One of `kinds` for goods to come, one of `destinations` when `back` is set.
   */
  pl: number
  /** The supplier who put it there; none for the store's own. */
  by?: number
  /**
   * True for goods that leave the store. Both directions share one list, so a search in it has to
   * test this too.
   */
  back: boolean
}

/** Orders of the self-service stores by their own lists, and those that suppliers prepare. */
export default function stockUps(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const receivings = receivingsOf(platform)
  const warehouse = stockOf(platform)
  const { classOf, costOf } = storeShelves(platform)
  const { drivers, staff, find: person } = people(platform)
  // `recalled` is shared with the figures: `sendBack` adds to it here.
  const { recalled, figures, figuresOf } = stockFigures(platform)
  const { storeOf, sellerOf, isNamed, within, arrived, dayOf, byDay, byDelivery, opened, ofKinds } =
    stockRecords(platform)
  // Lines of all stores, owners and directions. A line stays here until it is delivered, sent back
  // or deleted.
  const lines: Line[] = []
  // Raised before use, so the first line gets 330001. Ids run across both directions.
  let last = 330_000
  const store = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`experienceshopreplenishment/${path}`, answer)
  const supplier = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`supplierinventory/${path}`, answer)

  // What `sellerOf` finds goes before a merchantId in the call. A merchantId that is missing, zero
  // or not a number becomes undefined, and then the goods of all suppliers are kept.
  const sold = (call: Call) => {
    const seller = sellerOf(call) ?? (Number(call.data.merchantId) || undefined)
    return stores.heldAt(storeOf(call)).filter(({ shid }) => !seller || shid === seller)
  }
  // Goods to come are matched by who listed them, so without a seller only the store's own lines
  // fit, those with no `by`. Goods going back are matched by whose goods they are, and without a
  // seller all of the store's lines fit.
  const waiting = (call: Call, back = false) =>
    lines.filter(
      one =>
        one.back === back &&
        one.goods.storeId === storeOf(call) &&
        (back ? !sellerOf(call) || one.goods.shid === sellerOf(call) : one.by === sellerOf(call)),
    )
  const costs = ({ goods, num }: Pick<Line, 'goods' | 'num'>) => round(times(costOf(goods), num))
  // Adds to a line with the same goods, kind, direction and owner, or starts a new one. Putting 5
  // and later 3 leaves one line of 8; the same goods put by a supplier stay on a separate line.
  function put(goods: StoreGoods, sent: unknown, pl: number, back: boolean, by?: number) {
    const num = Number(sent)
    // Written as a negation so that NaN, from missing or unreadable input, is refused as well.
    if (!(num > 0)) refuse('数量必须大于0')
    const known = lines.find(
      one => one.goods === goods && one.pl === pl && one.back === back && one.by === by,
    )
    // What is already listed counts too: with 10 in stock and 6 on the list, another 5 makes 11
    // and is refused. Goods to come have no such limit.
    if (back && sum([num, known?.num]) > goods.stock) refuse(`${goods.name}库存不足`)
    if (known) known.num = sum([known.num, num])
    else lines.push({ id: ++last, goods, num, pl, by, back })
  }

  // What there is to choose from.
  const isHot = ({ cphtid }: StoreGoods) => priceTerms(platform).ofSpec(cphtid).hot === 100
  // An id other than the two shelf states, such as the '-1' of the first tab, lets everything
  // through.
  const inStatus = (one: StoreGoods, statusId: unknown) =>
    ![ON_SHELF, OFF_SHELF].includes(Number(statusId)) || one.sjzt === Number(statusId)
  const statuses = (call: Call) =>
    [
      { status: '全部', statusId: '-1' },
      { status: '上架中', statusId: String(ON_SHELF) },
      { status: '已下架', statusId: String(OFF_SHELF) },
    ].map(one => ({
      ...one,
      num: sold(call).filter(goods => inStatus(goods, one.statusId)).length,
    }))
  // The keys are the names of parameters in the call. Their order matters, since `found` takes the
  // first one that is set.
  const sorts: Record<string, (row: Figures) => number> = {
    xlsort: ({ zr }) => zr.xs,
    zrxlsort: ({ zr }) => zr.xs,
    jrxlsort: ({ jr }) => jr.xs,
    jhsort: ({ jr }) => jr.sh,
    jrbhsort: ({ jr }) => jr.bh,
    kcsort: row => row.goods.stock,
  }
  // Adds what is still on a list to what is in shipments not yet received, so 4 listed and 6
  // shipped give 10. `deliver` drops the lines it ships, which keeps them from being counted
  // twice.
  const onTheWay = (goods: StoreGoods) =>
    sum([
      ...lines.filter(one => one.goods === goods && !one.back).map(({ num }) => num),
      ...receivings
        .lines()
        .filter(one => one.goods === goods && one.state === TO_RECEIVE)
        .map(({ line }) => line.num),
    ])
  // Yes and no are sent as 100 and 101 here, as in `isBaoPing`.
  const row = (one: StoreGoods) => ({
    tydProductId: one.n000069,
    cphtid: one.cphtid,
    cphtId: one.cphtid,
    tydProductName: one.name,
    guige: one.spec,
    sjzt: one.sjzt,
    sfzh: 100,
    bhsx: one.bhsx,
    mdsy: one.stock,
    sqz: onTheWay(one),
    isBaoPing: isHot(one) ? 100 : 101,
  })
  // Each filter applies only when its parameter is set, so a call without parameters for class,
  // hot goods or subsidy gets everything that passes status and name.
  function found(call: Call) {
    const { data } = call
    const rows = sold(call)
      .filter(one => inStatus(one, data.statusId))
      .filter(one => isNamed(call, one))
      .filter(one => !data.dlid || classOf(one).big.id === Number(data.dlid))
      .filter(one => Number(data.sfKanBaopin ?? data.sfjkbp) !== 100 || isHot(one))
      .filter(one => Number(data.sfjkybt) !== 100 || one.shButie > 0)
    // Zero, missing or unreadable values count as not set; without a sort the rows keep the order
    // of the store's goods.
    const sort = Object.keys(sorts).find(name => Number(data[name]))
    if (!sort) return rows
    // The value 1 puts the highest first, other nonzero values the lowest first.
    const sign = Number(data[sort]) === 1 ? -1 : 1
    // The figures are worked out only when a sort needs them, and after filtering, so that they
    // cover no more goods than necessary.
    return figures(rows)
      .sort((a, b) => sign * (sorts[sort]!(a) - sorts[sort]!(b)))
      .map(({ goods }) => goods)
  }
  // Both sides get the same handlers. The difference lies in `sold` and `waiting`, which narrow
  // the result by the seller found in the call.
  for (const on of [store, supplier]) {
    on('getplandnum', call => kinds.map(kind => ({ ...kind, number: sold(call).length })))
    on('recordcategoryandnum', call =>
      kinds.map(({ pl, plName }) => ({
        pl,
        plName,
        number: waiting(call).filter(one => one.pl === pl).length,
      })),
    )
    on('productstatusandnum', statuses)
    on('getproduct', call => found(call).map(row))
  }
  store('selectdl1', call => {
    needs(call.data, 'pl', 'statusId', 'sfsj')
    const rows = sold(call).filter(one => inStatus(one, call.data.statusId))
    // `rows` holds one entry per goods, so the classes are reduced to one each before the goods in
    // them are counted.
    return unique(rows.map(one => classOf(one).big)).map(({ id, name }) => ({
      name,
      lbid: id,
      num: rows.filter(one => classOf(one).big.id === id).length,
    }))
  })
  // Of a store, or of all stores.
  store('selectgys', call => {
    needs(call.data, 'pl')
    // A supplier appears once even when the store sells many of its goods, because the entries are
    // made unique by shid.
    return unique(
      storeOf(call)
        ? sold(call).map(({ shid, supplier }) => ({ id: shid, name: supplier }))
        : platform.shop.shops
            .filter(({ hyid }) => hyid === 1)
            .map(({ shid, name }) => ({ id: shid, name })),
    )
      .filter(({ name }) => name.includes(call.data.keyword ?? ''))
      .map(({ id, name }) => ({ merchantId: id, supplierName: name }))
  })
  store('getbuhuomessage', call => {
    needs(call.data, 'keyWord', 'statusId', 'pl', 'pageNum', 'pageSize')
    const own = waiting(call)
    return {
      productNum: own.length,
      num: sum(own.map(({ num }) => num)),
      jine: sum(own.map(costs)),
    }
  })
  const named = (id: unknown) => storeGoodsOf(platform).find(id) ?? refuse('门店没有这个商品')
  for (const on of [store, supplier])
    on('getproductdetails', ({ data }) => figuresOf(named(data.tydProductId)))

  // On to the lists.
  type Sent = { tydProductId: number; cphtId: number; number: number }
  // No `by` is passed, so these lines belong to the store's own list and do not appear in a
  // supplier's.
  store('jiaru', ({ data }) => {
    for (const one of data.list as Sent[])
      put(
        stores.known(one.tydProductId, { storeId: data.tydId }),
        one.number,
        Number(data.pl),
        false,
      )
  })
  /** The supplier that a list belongs to. */
  const ownerOf = (call: Call) =>
    merchantOf(platform.shop, call.member, call.data.gysId) || undefined
  /** One goods in the chosen stores; all of them have to sell it. */
  function inStores(cphtId: unknown, tydIds: unknown) {
    const found = stores.everywhere(cphtId)
    // The result follows the order of `tydIds`. One store without the goods refuses the whole
    // call, so callers can rely on a full list.
    return (tydIds as unknown[]).map(id => {
      const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(id))
      const goods = found.find(({ storeId }) => storeId === Number(id))
      return (
        goods ?? refuse(`${store?.offlineStoreName ?? '门店'}不卖${found[0]?.name ?? '这个商品'}`)
      )
    })
  }
  supplier('jiaru1', call => {
    const { data } = call
    const by = ownerOf(call)
    // Everything is looked up before the first `put`, so an unknown goods or store leaves the list
    // unchanged. Each store gets the full number: 5 of one goods for three stores makes three
    // lines of 5.
    const wanted = (data.list as Sent[]).flatMap(({ cphtId, tydProductId, number }) =>
      (data.tydIds ? inStores(cphtId, data.tydIds) : [named(tydProductId)]).map(goods => ({
        goods,
        number,
      })),
    )
    for (const { goods, number } of wanted) put(goods, number, Number(data.pl), false, by)
  })
  store('diaohui', ({ data }) => {
    for (const one of data.list as Sent[]) {
      const goods = stores.known(one.tydProductId, { storeId: data.tydId })
      // Unless somebody says where to, goods go back to where they came from.
      put(goods, one.number, Number(data.pl) || (goods.weighed ? MERCHANT : WAREHOUSE), true)
    }
  })

  // The list of what is to come.
  const states = [
    { lx: 0, name: '全部', fits: () => true },
    { lx: 1, name: '无库存', fits: ({ goods }: Line) => !goods.stock },
    { lx: 2, name: '有库存', fits: ({ goods }: Line) => goods.stock > 0 },
  ]
  // Not narrowed by name, unlike `listed`; the tab counts use this one and so stay the same during
  // a search.
  const ofKind = (call: Call) => waiting(call).filter(({ pl }) => pl === Number(call.data.pl))
  const listed = (call: Call) => ofKind(call).filter(({ goods }) => isNamed(call, goods))
  store('selectbtmessage', call =>
    states.map(({ lx, name, fits }) => ({ lx, name, num: ofKind(call).filter(fits).length })),
  )
  const lineRow = ({ id, goods }: Line) => ({
    zkdId: id,
    tydProductId: goods.n000069,
    cphtId: goods.cphtid,
    tydProductName: goods.name,
    guige: goods.spec,
    kc1: goods.stock,
  })
  // An `lx` that matches none of the states, or none at all, shows every listed line.
  store('recordsousuo1', call =>
    listed(call)
      .filter(states.find(({ lx }) => lx === Number(call.data.lx))?.fits ?? (() => true))
      .map(line => ({ ...lineRow(line), number: line.num, jine: costs(line) })),
  )
  /** The same goods and kind in all stores that the supplier has put it up for. */
  const beside = ({ goods, pl, by }: Line) =>
    lines.filter(
      one => !one.back && one.by === by && one.pl === pl && one.goods.cphtid === goods.cphtid,
    )
  // The nested object covers all stores that the supplier has put these goods up for: lines of 5,
  // 5 and 8 give a `tydsl` of 3 and a `beibuozol` of 18 on each of the three rows. `js` is the
  // cost less `shButie`, so 12.5 and 2 give 10.5.
  supplier('recordsousuo', call =>
    listed(call).map(line => ({
      ...lineRow(line),
      bcbhsl: line.num,
      hongdian: isHot(line.goods) ? 100 : 101,
      danjia: costOf(line.goods),
      shbt: line.goods.shButie,
      js: round(costOf(line.goods) - line.goods.shButie),
      tydStockUpPuantityVo: {
        tydIds: beside(line).map(({ goods }) => ({ tydId: goods.storeId })),
        tydsl: beside(line).length,
        beibuozol: sum(beside(line).map(({ num }) => num)),
      },
    })),
  )
  // Serves both directions, since ids are not reused between them. An unknown id ends in a
  // refusal, so callers need no check of their own.
  const line = (id: unknown) => lines.find(one => one.id === Number(id)) ?? refuse('没有这条明细')
  store('selectdtjcpxq', ({ data }) => figuresOf(line(data.zkdId).goods))
  // Replaces the quantity, where `put` would add to it, and answers with the line's new cost.
  store('recordsave', ({ data }) => {
    const one = line(data.zkdId)
    if (!(Number(data.number) > 0)) refuse('数量必须大于0')
    one.num = Number(data.number)
    return costs(one)
  })
  // Changes `lines` in place, so the argument has to be a separate array; looping over `lines`
  // itself while splicing would skip entries.
  const drop = (gone: readonly Line[]) => {
    for (const one of gone) lines.splice(lines.indexOf(one), 1)
  }
  // One goods of one kind in all stores, as listed by the owner in the call. The result is a new
  // array that may be given to `drop`.
  function prepared(call: Call, cphtId: unknown) {
    const owner = ownerOf(call)
    return lines.filter(
      ({ back, by, goods, pl }) =>
        !back && by === owner && pl === Number(call.data.pl) && goods.cphtid === Number(cphtId),
    )
  }
  /** The quantity of a goods, and the stores that get it. */
  supplier('alter', call => {
    needs(call.data, 'cztydId')
    const { data } = call
    // Checked before anything is dropped, so a wrong quantity leaves the list as it was.
    if (!(Number(data.sl) > 0)) refuse('数量必须大于0')
    const own = prepared(call, data.cphtId)
    const wanted = inStores(data.cphtId, data.tydIds)
    if (!own.length || !wanted.length) refuse('没有这条明细')
    // Makes the lines match the chosen stores. With lines of 5 in stores A and B, and a call for B
    // and C with 8, A is removed, B becomes 8 and C gets a new line of 8.
    drop(own.filter(({ goods }) => !wanted.includes(goods)))
    for (const goods of wanted) {
      const known = own.find(one => one.goods === goods)
      // Set directly, because `put` would add 8 to the 5 already there and make 13.
      if (known) known.num = Number(data.sl)
      else put(goods, data.sl, Number(data.pl), false, ownerOf(call))
    }
  })
  // All ids are looked up before the first line is removed, so an unknown one refuses the call
  // with the list intact.
  store('recorddelete', ({ data }) => drop(idsOf(data.zkdIds).map(line)))
  store('moreShopRecordDelete', call => {
    for (const { cphtId } of call.data.list as Sent[]) drop(prepared(call, cphtId))
  })

  // Shared by both ways to submit. Lines for stores 6001, 6001 and 6002 become two shipments, the
  // first with two goods.
  function deliver(chosen: readonly Line[], { data, member }: Call) {
    if (!chosen.length) refuse('请先选择商品')
    for (const storeId of new Set(chosen.map(({ goods }) => goods.storeId))) {
      const own = chosen.filter(({ goods }) => goods.storeId === storeId)
      const shipment = receivings.deliver(storeId, '备货', own, member)
      // Only the first ten characters, the date, are kept; the report at the end compares `due`
      // with a day and uses the shipment's own day when there is none.
      if (data.smrq) shipment.due = String(data.smrq).slice(0, 10)
      // The member who submits is entered as driver; `appoint` can replace that later.
      if (Number(data.shfs ?? 0) === OWN_DELIVERY) shipment.driver = member.memberId
    }
    // Comes after the loop, when every store has its shipment. From then on the goods count as
    // shipped, not as listed.
    drop(chosen)
    return done('提交成功')
  }
  store('submit5', call => {
    const { zkdIds, tydId, pl } = call.data
    const chosen = (zkdIds as number[]).map(line)
    // One line of another store or kind refuses the whole submission, before any shipment is made.
    if (chosen.some(one => one.goods.storeId !== Number(tydId) || one.pl !== Number(pl)))
      refuse('本店没有这条明细')
    return deliver(chosen, call)
  })
  supplier('batchSubmit', call => {
    type Wanted = { cphtId: number; number: number; tyds: { tydId: number }[] }
    // The number sent along replaces that of each chosen store's line. Stores with nothing
    // prepared are passed over, and if no line is left at all, `deliver` refuses.
    const chosen = (call.data.list as Wanted[]).flatMap(({ cphtId, number, tyds }) => {
      const stores = tyds.map(({ tydId }) => Number(tydId))
      const own = prepared(call, cphtId).filter(({ goods }) => stores.includes(goods.storeId))
      for (const one of own) one.num = Number(number)
      return own
    })
    return deliver(chosen, call)
  })

  // What is to go back.
  store('diaohuiqingdan', call =>
    destinations.map(({ pl, plName }) => ({
      pl,
      plName,
      number: waiting(call, true).filter(one => one.pl === pl).length,
    })),
  )
  // Without a `pl` both destinations are shown together.
  const recalls = (call: Call) =>
    waiting(call, true)
      .filter(({ pl }) => !call.data.pl || pl === Number(call.data.pl))
      .filter(({ goods }) => isNamed(call, goods))
      .map(one => ({
        dhdId: one.id,
        tydProductId: one.goods.n000069,
        tydProductName: one.goods.name,
        gysjc: one.goods.supplier,
        guige: one.goods.spec,
        danjia: costOf(one.goods),
        number: one.num,
        jine: costs(one),
      }))
  store('diaohuiqingdansousuo', recalls)
  supplier('dhgetproduct', recalls)
  store('diaohuiSave', ({ data }) => {
    const one = line(data.dhdId)
    if (!(Number(data.number) > 0)) refuse('数量必须大于0')
    // `put` checks the stock as well, but this call sets the quantity without going through it.
    if (Number(data.number) > one.goods.stock) refuse(`${one.goods.name}库存不足`)
    one.num = Number(data.number)
  })
  store('diaohuiDelete', ({ data }) => drop(idsOf(data.dhdIds).map(line)))
  // Takes the line off the list whatever the number, so sending back 2 of a listed 5 leaves no
  // line for the other 3. `pl` can override the line's own destination.
  function sendBack(one: Line, num: number, { uname }: Member, pl = one.pl) {
    // The stock may have fallen since the line was listed, so it is checked again here.
    if (!(num > 0) || num > one.goods.stock) refuse('调回数量有误')
    one.goods.stock = round(one.goods.stock - num)
    if (pl === WAREHOUSE) {
      const { goods, spec } = findSpec(platform.shop, one.goods.cphtid)!
      // The warehouse counts in single units, the store in packs unless goods are weighed: 3 packs
      // with 12 units each are booked as 36, while 3 of weighed goods stay 3.
      const units = one.goods.weighed ? num : times(num, spec.units)
      warehouse.stockIn(warehouse.entry(PROVINCIAL, goods), units, null, uname)
    }
    // Added at the front, so the newest come first, and with the destination actually used, which
    // may differ from the line's.
    recalled.unshift({ goods: one.goods, num, pl, time: timeText(Date.now()) })
    drop([one])
  }
  store('xhdiaohuisubmit', ({ data, member }) =>
    sendBack(line(data.dhdIds), Number(data.number), member),
  )
  // A supplier takes the goods itself, so the line's destination is overridden and nothing is
  // booked into the warehouse.
  supplier('xhdiaohuisubmit', ({ data, member }) =>
    sendBack(line(data.dhdIds), Number(data.number), member, MERCHANT),
  )
  store('bpdiaohuisubmit', call => {
    const wanted = call.data.dhdIds ? idsOf(call.data.dhdIds) : undefined
    // Without ids all waiting lines go back. `waiting` returns a new array, so the loop below is
    // not disturbed when `sendBack` removes lines from the list.
    const chosen = waiting(call, true)
      .filter(({ id }) => !wanted || wanted.includes(id))
      .filter(({ pl }) => !call.data.pl || pl === Number(call.data.pl))
    if (!chosen.length) refuse('没有要调回的商品')
    for (const one of chosen)
      sendBack(one, one.num, call.member, sellerOf(call) ? MERCHANT : one.pl)
  })

  // What has been.
  const recallsOf = (call: Call) =>
    recalled
      .filter(({ goods, pl }) => goods.storeId === storeOf(call) && pl === Number(call.data.pl))
      .filter(({ goods }) => !sellerOf(call) || goods.shid === sellerOf(call))
      .filter(({ goods, time }) => isNamed(call, goods) && within(call, time))
  for (const on of [store, supplier]) {
    on('buhuojilibyriqi', byDay)
    // The two sides call the same handler under slightly different names.
    on(on === store ? 'buhuojili' : 'buhuojilu', byDelivery)
    on('buhuojilidetailsbyriqi', call =>
      opened(ofKinds(call).filter(one => dayOf(one) === call.data.riqi)),
    )
    on(on === store ? 'buhuojilixq1' : 'buhuojilixq', call =>
      opened(
        arrived(call).filter(
          ({ shipment }) => shipment.n000077Id === Number(call.data.receivingId),
        ),
      ),
    )
    on('diaohuijilu', call => {
      const all = recallsOf(call)
      // The set keeps the order of first appearance, and `recalled` starts with the newest, so the
      // days come newest first. `nums` counts the recalls of a day, not the pieces.
      return [...new Set(all.map(({ time }) => time.slice(0, 10)))].map(riqi => {
        const own = all.filter(({ time }) => time.startsWith(riqi))
        return { riqi, c8: riqi, nums: own.length, jine: sum(own.map(costs)) }
      })
    })
    on('diaohuijilumx', call =>
      recallsOf(call)
        .filter(({ time }) => time.startsWith(call.data.riqi))
        .map(one => ({
          tydProductName: one.goods.name,
          guige: one.goods.spec,
          dw: one.goods.unit,
          number: one.num,
          jine: costs(one),
        })),
    )
    on('zlyd', call => {
      const by = on === supplier ? ownerOf(call) : undefined
      // Puts goods from earlier shipments on the list again, with their old numbers and always as
      // kind 100.
      for (const { goods, line } of (call.data.mxIds as number[]).map(receivings.line))
        put(goods, line.num, 100, false, by)
      return done('已加入备货清单')
    })
  }

  // Who brings it.
  const shipmentOf = ({ data }: Call) =>
    receivings.lines().find(({ shipment }) => shipment.n000077Id === Number(data.receivingId))
      ?.shipment ?? refuse('没有这张备货单')
  // The two lists differ in the people they offer and in the name of the phone field.
  for (const [path, all, phone] of [
    ['getsiji', drivers, 'sjtel'],
    ['nbry', staff, 'tel'],
  ] as const)
    store(path, call => {
      // Looked up to mark the person already chosen with 100; the others get 101.
      const { driver } = shipmentOf(call)
      return all()
        .filter(({ name }) => name.includes(call.data.keyWord ?? ''))
        .map(one => ({
          id: one.id,
          name: one.name,
          [phone]: one.phone,
          checked: one.id === driver ? 100 : 101,
        }))
    })
  const appoint = (call: Call) => {
    // The id comes as `sjid` or `ryid`, and `sjid` is taken when both are there.
    const chosen = Number(call.data.sjid ?? call.data.ryid)
    // Tested before the shipment is touched, so an unknown person leaves the earlier driver in
    // place.
    if (!person(chosen).id) refuse('请选择配送人')
    shipmentOf(call).driver = chosen
    return done('安排成功')
  }
  store('appointdriver', appoint)
  store('zdnbry', appoint)

  // Each filter is skipped when its parameter is empty. A `state` of '100' asks for printed lines,
  // any other value for unprinted ones. The received number stays 0 unless the line's state is
  // `RECEIVED`, so missing or refused goods show 0.
  platform.on('report/gedianbeihuomingxi', ({ data }) =>
    receivings
      .lines()
      .filter(({ goods }) => !data.shid || goods.shid === Number(data.shid))
      .filter(({ shipment }) => !data.xqid || shipment.dianid === Number(data.xqid))
      .filter(one => (one.shipment.due ?? dayOf(one)) === data.riqi)
      .filter(({ printed }) => !data.state || printed === (data.state === '100'))
      .map(({ goods, line, received, shipment, state }) => ({
        店铺: offlineStores.find(one => one.offlineStoreId === shipment.dianid)?.offlineStoreName,
        产品名称: goods.name,
        规格: goods.spec,
        备货数量: line.num,
        收货数量: state === RECEIVED ? received : 0,
        状态: { [RECEIVED]: '已收货', [MISSING]: '没来', [REFUSED]: '拒收' }[state] ?? '待收货',
      })),
  )
}
