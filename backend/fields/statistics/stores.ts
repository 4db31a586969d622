/*
 * Compares the self-service stores by category, day, receipt, stock and profit. Two sources feed
 * the reports: sold narrows sales by the usual filters for the category and day reports, and stock
 * asks storeStock for balances per store and spec. Pure helpers such as shares, dayFigures and
 * worth then shape the figures, and paths with the same answer share a handler. Ratios come in two
 * scales, percent from share and plain fractions from part, so the two must not be swapped.
 */
import { shiftDays, today } from '@/common/period'
import { body, type Call, needs, type Platform } from '../../platform'
import { idsOf, inStock } from '../../records/cart'
import { bigClasses, EVERYTHING, smallClasses } from '../../records/goods'
import { sumOf } from '../../records/merchantParcels'
import {
  amount,
  fees,
  groups,
  payments,
  profit,
  type Sale,
  salesBetween,
  total,
} from '../../records/sales'
import { type Moved, type StockRow, storeStock } from '../../records/storeStock'
import { offlineStores } from '../../records/stores'
import { tradesBetween } from '../../records/trades'
import { rowsOrNone } from './statistics'

/**
 * A missing value becomes an empty string and a time of day is cut off, so request bounds and sale
 * times can be compared alike.
 */
const day = (text: unknown) => String(text ?? '').slice(0, 10)
/**
 * An empty, zero or missing filter accepts everything. Comparing as text lets '12' from a request
 * match the number 12.
 */
const is = (filter: unknown, value: unknown) => !filter || String(filter) === String(value)

/** How the self-service stores do: shares of the categories, days side by side, stock, profit. */
export default function storeReports(platform: Platform) {
  const { shops, fresh: goods } = platform.shop
  const merchantOf = (shid: number) => shops.find(one => one.shid === shid)?.name ?? ''
  const weightOf = (sales: Sale[]) => total(sales, ({ quantity, spec }) => quantity * spec.units)
  const classes = bigClasses.filter(({ id }) => id !== EVERYTHING)

  // Gives percent, so 25 of 200 is 12.5. A whole of zero gives 0 and not NaN, which matters for
  // periods without fees or sales.
  const share = (part: number, whole: number) => (whole ? (100 * part) / whole : 0)
  function shares(sales: Sale[]) {
    // Totals cover the filtered sales only, so a report narrowed to one class shows that class at
    // 100 percent.
    const all = total(sales, amount)
    // Adds up every value that fees returns, whereas each row below adds three by name. The fee
    // shares make up 100 only while these are the same set.
    const feesOfAll = sumOf(Object.values(fees(sales)), fee => fee)
    return rowsOrNone(
      groups(sales, ({ goods }) => goods.bigClass).map(own => {
        const { 服务费, 包邮费, 补贴费 } = fees(own)
        // A group's weight is its quantities times the units of each spec; a weight of zero would
        // break the fee per weight below, hence the check there.
        const [sold, fee, weight] = [total(own, amount), 服务费 + 包邮费 + 补贴费, weightOf(own)]
        const id = own[0]!.goods.bigClass
        return {
          c24907: classes.find(one => one.id === id)?.text,
          c24905: sold,
          c24901: share(sold, all),
          物流费: fee,
          物流占比: share(fee, feesOfAll),
          单斤物流费: weight ? fee / weight : 0,
          重量: weight,
          i_总金额: sold,
          服务费,
          服务费占比: share(服务费, sold),
          包邮费,
          包邮费占比: share(包邮费, sold),
          大类id: id,
          小类id: '',
        }
      }),
    )
  }
  // Shared by the category and day reports. The period comes as separate arguments because each
  // report names it differently; the other filters are read from the call. xiaoquid goes before
  // tydId when both are sent.
  const sold = (start: unknown, end: unknown, { data }: Call) =>
    salesBetween(platform, day(start), day(end)).filter(
      ({ store, goods, ordered }) =>
        is(data.xiaoquid ?? data.tydId, store.offlineStoreId) &&
        is(data.dlid, goods.bigClass) &&
        is(data.xlid, goods.smallClass) &&
        is(data.shid, goods.shid) &&
        (!data.type || Number(data.type) === 102 || ordered === (Number(data.type) === 101)),
    )
  platform.on('08hz03_tyd', call => shares(sold(call.data.c24778, call.data.c24779, call)))
  platform.on('08hz03', call => shares(sold(call.data.c24778, call.data.c24779, call)))

  /** Which of the fixed series each class of goods belongs to. */
  const series = [7, 7, 9, 7, 7, 8, 6, 10, 4, 1]
  // Days without sales are missing from the result, and reverse turns the order in which groups
  // met the days.
  const perDay = (sales: Sale[]) =>
    groups(sales, ({ time }) => day(time))
      .map(own => ({ 日期: day(own[0]!.time), 金额: total(own, amount) }))
      .reverse()
  const trend = (lists: number) => (call: Call) => {
    // Today and the six days before it make seven.
    const sales = sold(shiftDays(today(), -6), today(), call)
    // The table starts at class 11: class 13 has index 2 and so belongs to series 9. A class
    // outside the table finds undefined and lands in no series.
    const own = (number: number) =>
      perDay(sales.filter(({ goods }) => series[goods.bigClass - 11] === number))
    // Numbers the lists from data1 on. A series to which no class belongs still gets its empty
    // list, so the answer keeps its full set of keys.
    return body(
      Object.fromEntries(
        Array.from({ length: lists }, (_, place) => [`data${place + 1}`, own(place + 1)]),
      ),
    )
  }
  platform.on('10u906_tyd', trend(14))
  platform.on('10u906', trend(12))
  platform.on('daleitjt_tyd', call =>
    rowsOrNone(
      perDay(sold(shiftDays(today(), -6), today(), call)).map(row => ({ RET: 100, ...row })),
    ),
  )

  platform.on('offline/getConditionZongshu', ({ data }) => {
    needs(data, 'kssj', 'jssj')
    // The answer is a pair whose order matters: first the merchants with hyid 1, then the classes
    // without EVERYTHING.
    return [
      shops.filter(({ hyid }) => hyid === 1).map(one => ({ 商户id: one.shid, 商户名称: one.name })),
      classes.map(({ id, text }) => ({ 大类id: id, 大类名称: text })),
    ]
  })
  platform.on('offline/GetCategoryEveryDay', call =>
    groups(sold(call.data.kssj, call.data.jssj, call), ({ time }) => day(time)).map(own => {
      const [金额, 总费] = [total(own, amount), sumOf(Object.values(fees(own)), fee => fee)]
      // In percent: fees of 50 on sales of 1000 give 5.
      const 总费占比 = sumOf([share(总费, 金额)], one => one)
      return { 时间: day(own[0]!.time), 金额, 总费, 总费占比, 重量: weightOf(own) }
    }),
  )

  function dayFigures(sales: Sale[]) {
    const { 服务费, 包邮费, 补贴费 } = fees(sales)
    // Customers are counted by distinct receipts, so three lines on one receipt are one customer.
    const customers = new Set(sales.map(({ receipt }) => receipt)).size
    const income = total(sales, amount)
    return { 服务费, 包邮费, fee: 服务费 + 包邮费 + 补贴费, customers, income, kg: weightOf(sales) }
  }
  // The newest day comes first. Each entry also holds the day before it, so sales are queried
  // twice per day, 14 times for a week, with the same filters throughout. Days without sales stay
  // in as zero customers.
  const lastDays = (days: number, call: Call) =>
    Array.from({ length: days }, (_, back) => {
      const date = shiftDays(today(), -back)
      const yesterday = shiftDays(date, -1)
      const now = dayFigures(sold(date, date, call))
      return { date, now, before: dayFigures(sold(yesterday, yesterday, call)) }
    })
  // The fraction counterpart of share: 25 of 200 is 0.125. It also serves for averages per
  // customer or weight, where a zero divisor likewise gives 0.
  const part = (fee: number, income: number) => (income ? fee / income : 0)
  // The total amounts include the fees, while the goods amounts and the average per customer leave
  // them out. The ratios here are fractions; 包邮费占比 alone is rounded to four places, so 0.12346
  // becomes 0.1235.
  platform.on('Near7DayData_tyd', call =>
    lastDays(7, call).map(({ date, now, before }) => ({
      日期: date,
      当前客数: now.customers,
      昨天总客: before.customers,
      当前总金额: now.income + now.fee,
      昨天总金额: before.income + before.fee,
      当前总费: now.fee,
      总费占比: part(now.fee, now.income),
      昨天总费: before.fee,
      昨天总费占比: part(before.fee, before.income),
      当前包邮费: sumOf([now.包邮费], one => one),
      当前服务费: now.服务费,
      昨天总包邮费: sumOf([before.包邮费], one => one),
      昨天总服务费: before.服务费,
      当前商品额: now.income,
      昨天总商品额: before.income,
      客单量: part(now.income, now.customers),
      重量: now.kg,
      客单包邮费: sumOf([part(now.包邮费, now.customers)], one => one),
      客单服务费: part(now.服务费, now.customers),
      单斤包邮费: part(now.包邮费, now.kg),
      单价服务费: part(now.服务费, now.kg),
      包邮费占比: Math.round(part(now.包邮费, now.income) * 1e4) / 1e4,
      服务费占比: part(now.服务费, now.income),
    })),
  )
  // Five days with figures like those above, except that c10086 is in percent and not a fraction.
  platform.on('pc/wtsjbb', call =>
    lastDays(5, call).map(({ date, now, before }) => ({
      c51371: date,
      c51396: now.customers,
      c52335: before.customers,
      重量: now.kg,
      客单量: part(now.income, now.customers),
      客单服务费: part(now.服务费, now.customers),
      c51373: now.income,
      c12345: now.income + now.fee,
      c67890: now.服务费 + now.包邮费,
      c10086: 100 * part(now.服务费 + now.包邮费, now.income),
    })),
  )
  // Reversed to run from the oldest day to today. lastDays yields seven entries whatever was sold,
  // so the marker row of rowsOrNone does not arise.
  platform.on('02D104', call =>
    rowsOrNone(
      lastDays(7, call)
        .reverse()
        .map(({ date, now }) => ({ 日期: date, 金额: now.income, 数量: now.customers })),
    ),
  )

  platform.on('OrderDateDetail_tyd', call => {
    needs(call.data, 'ccno', 'companyid', 'suoid')
    // One row per receipt. Time, clerk and payment are read from its first line, which holds only
    // if all lines of a receipt share them; the payment must also be listed in payments.
    return rowsOrNone(
      groups(
        sold(call.data.c24778, call.data.c24779, call).filter(
          ({ payment, clerk }) =>
            is(call.data.zhifufangshi, payment) && is(call.data.shouyinyuan, clerk),
        ),
        ({ receipt }) => receipt,
      ).map(lines => ({
        支付时间: lines[0]!.time,
        收银员: lines[0]!.clerk,
        实收金额: total(lines, amount),
        产品数: total(lines, ({ quantity }) => quantity),
        支付方式: payments.find(({ id }) => id === lines[0]!.payment)!.value,
      })),
    )
  })

  /** Two sizes of one goods lie side by side. */
  const nameOf = ({ goods, spec }: Moved) => `${goods.name} ${spec.smsl}${spec.smdw}`
  // Cuts both bounds to dates, so the handlers can pass request values on as they are.
  const stock = (start: unknown, end: unknown, isWanted: (sale: Moved) => boolean) =>
    storeStock(platform, [day(start), day(end)], isWanted)
  // Takes the sale out of the row and names the figures for the client. The counted stock fills
  // both jrkc and pds. The picture fields depend on amounts: bszp needs something broken, and shzp
  // needs more than 3 to have come, so 3 leaves it empty.
  const stockFields = ({ sale, ...row }: StockRow) => ({
    spmc: nameOf(sale),
    dmm: sale.store.offlineStoreName,
    cyz: row.difference,
    zrkc: row.before,
    sjlh: row.came,
    xssl: row.sold,
    xse: row.income,
    jrkc: row.counted,
    yssl: row.remains,
    bssl: row.broken,
    pds: row.counted,
    bszp: row.broken ? '📦,🧺' : '',
    shzp: row.came > 3 ? '🚚' : '',
    pdzp: '📋',
    n146: sale.spec.cphtid,
    n67: sale.store.offlineStoreId,
  })
  // Serves both supplier paths below, so a change here reaches the two of them.
  const merchantStock = ({ data }: Call) =>
    stock(
      data.kssj,
      data.jssj,
      ({ store, goods }) =>
        is(data.dmid, store.offlineStoreId) &&
        is(data.supplier, goods.shid) &&
        is(data.dlid, goods.bigClass) &&
        is(data.xlid, goods.smallClass) &&
        goods.name.includes(data.spmc ?? ''),
    ).map(stockFields)
  platform.on('offline/supplierSales', merchantStock)
  platform.on('offline/supplierSalesS', merchantStock)
  // Lists single sales and not balances; a sale without a member is shown as 散客.
  platform.on('offline/getDetail', ({ data }) =>
    salesBetween(platform, day(data.kssj), day(data.jssj))
      .filter(
        ({ store, spec }) => is(data.dmid, store.offlineStoreId) && is(data.cpid, spec.cphtid),
      )
      .map(sale => ({
        spmc: nameOf(sale),
        xse: amount(sale),
        xssl: sale.quantity,
        sj: sale.time,
        gmr: sale.member ? `会员 ${sale.member}` : '散客',
      })),
  )

  // dlid may be one id, a list or missing: flat turns 11 into [11], keeps [11, 12] and makes an
  // empty list of nothing. In the answer, dlid and dlname carry the small class.
  platform.on('offline/getduogexl', ({ data }) =>
    [data.dlid ?? []]
      .flat()
      .flatMap((id: unknown) => smallClasses(Number(id)))
      .map(({ id, text }: { id: number; text: string }) => ({ dlid: id, dlname: text })),
  )
  function balance({ data }: Call) {
    // Only the first element of dmid counts, and it may itself be a list. Each filter is flattened
    // and joined to one comma-separated text before idsOf reads it, so a single id and a list end
    // up in the same form.
    const [stores, big, small] = [data.dmid?.[0], data.dlid, data.xlid].map(ids =>
      idsOf([ids ?? ''].flat().join(',')),
    )
    // The same day is both start and end, so the balance covers one day. An empty id list puts no
    // limit on its field.
    return stock(
      data.sj,
      data.sj,
      ({ store, goods }) =>
        (!stores!.length || stores!.includes(store.offlineStoreId)) &&
        (!big!.length || big!.includes(goods.bigClass)) &&
        (!small!.length || small!.includes(goods.smallClass)) &&
        is(data.shid, goods.shid),
    )
  }
  /** Yuan or packages. */
  const worth = (rows: StockRow[], figure: (row: StockRow) => number, lx: unknown) =>
    sumOf(rows, row => figure(row) * (Number(lx) === 100 ? row.sale.price : 1))
  // One row per big class. With lx 100, worth multiplies each figure by the price of its row: 4
  // packages at 5 count as 20, and with any other lx as 4.
  platform.on('offline/inventoryAndsalesAndInventory', call => {
    const { lx } = call.data
    return groups2(balance(call), ({ sale }) => sale.goods.bigClass).map(rows => ({
      大类: classes.find(({ id }) => id === rows[0]!.sale.goods.bigClass)?.text,
      收货: worth(rows, ({ came }) => came, lx),
      销售额: worth(rows, ({ sold }) => sold, lx),
      盘剩: worth(rows, ({ counted }) => counted, lx),
      报损: worth(rows, ({ broken }) => broken, lx),
      差异: worth(rows, ({ difference }) => difference, lx),
    }))
  })
  // The same balance, gathered by store. hj1 is what was there before plus what came, and tl turns
  // the sign of the difference, so -2 is shown as 2.
  platform.on('offline/getSybdtj', call => {
    const { lx } = call.data
    return groups2(balance(call), ({ sale }) => sale.store.offlineStoreId).map(rows => {
      const zry = worth(rows, ({ before }) => before, lx)
      const jrj = worth(rows, ({ came }) => came, lx)
      return {
        dm: rows[0]!.sale.store.offlineStoreName,
        zry,
        jrj,
        hj1: zry + jrj,
        ml: worth(rows, ({ sold }) => sold, lx),
        sx: worth(rows, ({ counted }) => counted, lx),
        sh: worth(rows, ({ broken }) => broken, lx),
        tl: worth(rows, ({ difference }) => -difference, lx),
      }
    })
  })

  platform.on('offline/GetStoreRepair7Day', ({ data }) => {
    // Values what came into a store on one date at cost and not at the selling price.
    const cost = (date: string, store: number) =>
      sumOf(
        storeStock(platform, [date, date], sale => sale.store.offlineStoreId === store),
        ({ came, sale }) => came * sale.cost,
      )
    const days: string[] = []
    // Walks back from the end, so the newest day comes first and an end before the start gives no
    // days.
    for (let date = day(data.endTime); date >= day(data.startTime); date = shiftDays(date, -1))
      days.push(date)
    // Keeps the newest 31 days at most. That bounds the work, since every pair of day and store
    // needs two stock balances and one sales query.
    return days.slice(0, 31).flatMap(times =>
      offlineStores.map(({ offlineStoreId, offlineStoreName }) => {
        const yesterday = shiftDays(times, -1)
        const before = salesBetween(platform, yesterday, yesterday).filter(
          ({ store }) => store.offlineStoreId === offlineStoreId,
        )
        // price is the revenue of the day before times, while toDay and yesterDay are the costs of
        // goods that came on either day.
        return {
          times,
          storeName: offlineStoreName,
          price: total(before, amount),
          toDay: cost(times, offlineStoreId),
          yesterDay: cost(yesterday, offlineStoreId),
        }
      }),
    )
  })
  platform.on('10q004', () =>
    body(
      shops
        .filter(({ hyid }) => hyid === 1)
        .map(({ shid, name }) => ({ RET: 100, ID: shid, TEXT: name })),
    ),
  )
  platform.on('10q002', ({ data }) => {
    // The period reaches from 20 days ago through today and is grouped by goods, so the quantities
    // of all their specs fall together.
    const lately = groups(
      tradesBetween(platform, shiftDays(today(), -20), today()),
      sale => sale.goods.mcid,
    )
    // This local map hides the outer function sold within the handler. Goods without trades are
    // not in it and show 0 below.
    const sold = new Map(
      lately.map(sales => [sales[0]!.goods.mcid, total(sales, ({ quantity }) => quantity)]),
    )
    // Stock, state and unit come from the first spec alone. kucun is an upper limit: 10 keeps
    // goods with 10 or fewer left. The cut to 300 follows the filters, so it drops only goods that
    // matched.
    return rowsOrNone(
      goods
        .filter(
          one =>
            is(data.c51371, one.shid) &&
            is(data.pinlei, one.bigClass) &&
            is(data.shangjia, one.specs[0]!.state) &&
            (!data.kucun || inStock(one.specs[0]!) <= Number(data.kucun)),
        )
        .slice(0, 300)
        .map(one => ({
          供应商: merchantOf(one.shid),
          品类: classes.find(({ id }) => id === one.bigClass)?.text,
          产品名称: one.name,
          库存: inStock(one.specs[0]!),
          近20天售卖: sold.get(one.mcid) ?? 0,
          单位: one.specs[0]!.smdw,
        })),
    )
  })

  platform.on('offline/GetDianRiQiJieSuan', ({ data }) =>
    groups(salesBetween(platform, day(data.startTime), day(data.endTime)), ({ time }) =>
      day(time),
    ).map(sales => {
      const row: Record<string, string | number> = { 日期: day(sales[0]!.time), 店id_1: 6001 }
      // Column names carry a running number after 店id_1: the first store gets 2 and 3, the second
      // 4 and 5. They shift with the order of offlineStores, and a store gets its pair even on a
      // day when it sold nothing.
      for (const [place, { offlineStoreId, offlineStoreName }] of offlineStores.entries()) {
        const own = sales.filter(({ store }) => store.offlineStoreId === offlineStoreId)
        row[`${offlineStoreName}_营业额_${place * 2 + 2}`] = total(own, amount)
        row[`${offlineStoreName}_盈亏_${place * 2 + 3}`] = total(own, profit)
      }
      return row
    }),
  )

  // Uses the same balances as the supplier reports under other field names; remains fills both
  // shengyu and dangqiankc.
  platform.on('statistics/stock', ({ data }) =>
    stock(
      data.startTime,
      data.endTime,
      ({ store, goods }) => is(data.storeId, store.offlineStoreId) && is(data.shid, goods.shid),
    ).map(({ sale, ...row }) => ({
      xqname: sale.store.offlineStoreName,
      spname: nameOf(sale),
      zuorikc: row.before,
      chayi: row.difference,
      shouhuosl: row.came,
      xiaoshousl: row.sold,
      shengyu: row.remains,
      pandian: row.counted,
      baosun: row.broken,
      dangqiankc: row.remains,
      n146: sale.spec.cphtid,
      n67: sale.store.offlineStoreId,
    })),
  )
}

/**
 * Groups by a numeric key in the order in which the keys first appear. A group is created with its
 * first row and so is never empty, which is what lets the callers read rows[0]. The key is
 * computed twice per row and must give the same number both times.
 */
function groups2<Row>(rows: Row[], key: (row: Row) => number) {
  const found = new Map<number, Row[]>()
  for (const row of rows) found.set(key(row), [...(found.get(key(row)) ?? []), row])
  return [...found.values()]
}
