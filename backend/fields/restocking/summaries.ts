/*
 * Groups the restock lines of one date by goods, by class and by store, and then passes them on to
 * delivery. The summaries read the shared records through `linesOf` or `ofSupplier`, which narrow
 * them to a supplier. Confirming marks the wanted lines of finished stores and answers with them;
 * dispatch then names lines by id, which become shipments and are marked `sent`. Until that mark
 * is set, a line can be confirmed again. In a line's `num`, undefined means not yet decided and 0
 * means decided that none is needed.
 */
import { sum } from '@/common/amount'
import { type Call, type Platform, refuse } from '../../platform'
import { receivingsOf } from '../../records/receivings'
import { sizedName } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { incomingOf } from './purchasing'
import { CLOSED, DIRECT, DONE, type Restock, type RestockLine, restocksOf } from './restockRecords'
import { storeShelves, unique } from './storeShelves'

/** What all stores want on one day, by goods and by store, for the suppliers and for the platform. */
export default function summaries(platform: Platform) {
  const records = restocksOf(platform)
  const receivings = receivingsOf(platform)
  const incoming = incomingOf(platform)
  const { classOf, inUnits } = storeShelves(platform)

  const ofDay = ({ data }: Call) => records.all.filter(({ date }) => date === String(data.date))
  // Without a supplierId the lines of all suppliers are kept.
  const ofSupplier = ({ data }: Call, { lines }: Restock) =>
    data.supplierId
      ? lines.filter(({ selection }) => selection.supplierId === Number(data.supplierId))
      : lines
  const linesOf = (call: Call) => ofDay(call).flatMap(restock => ofSupplier(call, restock))
  // False for 0 as well as for undefined, unlike the progress counts, which take 0 as an answer.
  const isWanted = ({ num }: RestockLine) => Boolean(num)
  // A flag that is missing, zero or unreadable keeps everything, 100 keeps what is true, and other
  // numbers, such as 101, keep what is false.
  const fits = (flag: unknown, yes: boolean) => !Number(flag) || yes === (Number(flag) === 100)

  /** One entry for each goods that fits the filter: the lines of all stores. */
  function goodsOf(call: Call) {
    const { sfybh, status, bigCategoryId, smallCategoryId, keyWord = '' } = call.data
    // Keyed by `cphtid`, which is the same in all stores: two stores wanting 4 and 6 of one goods
    // make one entry with two lines.
    const byGoods = new Map<number, RestockLine[]>()
    for (const line of linesOf(call)) {
      const { big, small } = classOf(line.goods)
      if (bigCategoryId && big.id !== Number(bigCategoryId)) continue
      if (smallCategoryId && small.id !== Number(smallCategoryId)) continue
      if (!line.goods.name.includes(keyWord)) continue
      byGoods.set(line.goods.cphtid, [...(byGoods.get(line.goods.cphtid) ?? []), line])
    }
    // Goods count as wanted as soon as one store wants them. `status` is read only when `sfybh` is
    // absent.
    return [...byGoods.values()].filter(lines => fits(sfybh ?? status, lines.some(isWanted)))
  }
  const classes = (call: Call) => goodsOf(call).map(([line]) => classOf(line!.goods))
  const big = (call: Call) => unique(classes(call).map(one => one.big))
  const small = (call: Call) =>
    unique(
      classes(call)
        .filter(one => one.big.id === Number(call.data.categoryId))
        .map(one => one.small),
    ).map(({ id, name }) => ({ categoryId: id, categoryName: name }))

  function goods(call: Call) {
    // An entry has at least one line, so the first can stand for the goods; `inventory` is
    // therefore the stock of that line's store. `caigousl` is the number saved by
    // `updateCgslBuhuo`, even a 0, and otherwise the stores' total. `confirm` is 101 while a
    // wanted line has not been sent.
    const rows = goodsOf(call).map(lines => {
      const [{ goods }] = lines as [RestockLine]
      const num = sum(lines.map(line => line.num ?? 0))
      return {
        productId: goods.cphtid,
        cpId: goods.cphtid,
        productName: sizedName(goods),
        cpmc: `${goods.name}(${goods.spec})`,
        ...inUnits(goods, num),
        caigousl: records.purchases.get(`${call.data.date} ${goods.cphtid}`) ?? num,
        riqi: call.data.date,
        confirm: lines.some(line => isWanted(line) && !line.sent) ? 101 : 100,
        sales: (goods.cphtid % 9) * 3,
        purchasing: (goods.cphtid % 7) * 4,
        inventory: goods.stock,
      }
    })
    const sorts = { salesSort: 'sales', purchasingSort: 'purchasing', inventorySort: 'inventory' }
    // Highest first. With several sorts set, the last one decides and the earlier ones order the
    // ties, because sorting is stable.
    for (const [sort, field] of Object.entries(sorts) as [string, 'sales'][])
      if (Number(call.data[sort])) rows.sort((a, b) => b[field] - a[field])
    return rows
  }
  const progress = (call: Call) => {
    const lines = linesOf(call)
    // A line set to 0 counts as done: of 10 lines, 6 with a quantity, 1 at 0 and 3 open give 7 of
    // 10.
    return { yibuhuo: lines.filter(({ num }) => num !== undefined).length, zoshu: lines.length }
  }
  // A store without any lines is not counted as finished, although 0 of 0 would match; hence the
  // test for `zoshu > 0`.
  const stores = (call: Call) =>
    offlineStores
      .map(({ offlineStoreId, offlineStoreName }) => {
        const lines = ofSupplier(call, records.find(offlineStoreId, String(call.data.date)))
        const done = lines.filter(({ num }) => num !== undefined).length
        return { zzdId: offlineStoreId, zzdmc: offlineStoreName, pl: done, zoshu: lines.length }
      })
      .filter(({ pl, zoshu }) => fits(call.data.sfybh, zoshu > 0 && pl === zoshu))

  // Several paths share a handler. The prefix is joined to them without a slash, so
  // 'v4/byCommodity' becomes 'experienceshopreplenishmentv4/byCommodity'.
  const answers: [handler: (call: Call) => unknown, ...paths: string[]][] = [
    [big, 'forsupplier/searchcategoryforsupplier', 'v4/searchCategory', 'v3/searchCategory'],
    [
      small,
      'forsupplier/searchcategorysmallforsupplier',
      'v4/searchCategorySmall',
      'v3/searchCategorySmall',
    ],
    [goods, 'forsupplier/byCommodityforsupplier', 'v4/byCommodity', 'v3/byCommodity'],
    [
      progress,
      'forsupplier/replenishmentprogresssummaryforsupplier',
      'v4/replenishmentProgressSummary',
      'v2/replenishmentProgressSummary',
      'v4/searchByStoreQuery',
      'v2/searchByStoreQuery',
    ],
    [stores, 'v4/searchByStore', 'v3/searchByStore'],
  ]
  for (const [handler, ...paths] of answers)
    for (const path of paths) platform.on(`experienceshopreplenishment${path}`, handler)

  platform.on('experienceshopreplenishmentv3/getreplenishmentsupplierv2', () =>
    platform.shop.shops
      .filter(({ hyid, shid }) => hyid === 1 || shid === 2101)
      .map(({ shid, name }) => ({
        supplierId: shid,
        supplierName: name,
        supplierShortName: name.slice(0, 4),
      })),
  )

  platform.on('experienceshopreplenishmentv4/updateCgslBuhuo', ({ data }) => {
    // Zero is allowed and means that nothing is bought; the negated test also refuses NaN.
    if (!(Number(data.num) >= 0)) refuse('采购数量不能小于0')
    // The key has to be built exactly as in `goods`, date, space and product id, or the number is
    // not found there.
    records.purchases.set(`${data.riqi} ${data.productId}`, Number(data.num))
  })

  /**
   * Only what stores have finished; a supplier confirms its own goods. What dispatch has not taken is
   * answered again: its list may have been lost on the way.
   */
  platform.on('experienceshopreplenishmentv4/confirmbysmallcategoryId', call => {
    const { data, member } = call
    // The supplier in the call goes before the member's own. If there is neither, the lines of all
    // suppliers are confirmed.
    const supplierId = data.supplierId || member.gysId
    const finished = ofDay(call).filter(({ step }) => step === CLOSED || step === DONE)
    const confirmed = finished.flatMap(restock =>
      ofSupplier({ ...call, data: { ...data, supplierId } }, restock)
        .filter(line => isWanted(line) && !line.sent)
        .filter(({ goods }) => classOf(goods).small.id === Number(data.smallCategoryId))
        .map(line => ({ line, storeId: restock.storeId })),
    )
    if (!confirmed.length) refuse('已完成补货的门店没有待确认的商品')
    // The copy gives each line a `selection` of its own, so a later change to the object it shared
    // no longer reaches a confirmed line.
    for (const { line } of confirmed)
      Object.assign(line, { confirmed: true, selection: { ...line.selection } })
    // Runs after the marks are set, so that they are in place when `settle` looks at the restock.
    // It covers all finished stores of the day, not only those with lines confirmed here.
    for (const restock of finished) records.settle(restock)
    return confirmed.map(({ line, storeId }) => ({
      id: line.id,
      storeId,
      productId: line.goods.cphtid,
      productName: line.goods.name,
      num: line.num,
    }))
  })
  /** The supplier that brings it, if it doesn't come from the warehouse. */
  const bringer = ({ selection: { source, supplierId } }: RestockLine) =>
    source === DIRECT ? supplierId : 0
  platform.on('other/scheduling/dianbuhuo', ({ data, member }) => {
    // The ids are looked for in the records of all dates and stores; those that match nothing are
    // ignored.
    const wanted = new Set((data.list as { id: number }[]).map(({ id }) => id))
    for (const { storeId, lines } of records.all) {
      // What has been taken already is not sent twice.
      const taken = lines.filter(({ id, sent }) => wanted.has(id) && !sent)
      if (!taken.length) continue
      // One shipment for each supplier that delivers directly and one, under 0, for what comes
      // from the warehouse. Lines of suppliers 7, 7 and 0 make two shipments.
      for (const supplier of new Set(taken.map(bringer))) {
        const own = taken.filter(line => bringer(line) === supplier)
        const goods = own.map(({ goods, num }) => ({ goods, num: num! }))
        const shipment = receivings.deliver(storeId, '补货', goods, member)
        // A direct supplier is entered as the driver. For warehouse goods each line is also
        // announced as incoming from its supplier.
        if (supplier) shipment.driver = supplier
        else
          for (const { selection, goods, num } of own)
            incoming.bring('restock', selection.supplierId, goods, num!)
      }
      // Set once all shipments of the store exist; this mark is what makes a repeated call skip
      // the lines.
      for (const line of taken) line.sent = true
    }
  })
}
