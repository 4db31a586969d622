/*
 * Answers the sales reports of the self-service stores and the lookup lists for their filters. The
 * reports start from find, which narrows the sales by period, store and the other filters; groups
 * then gathers them by a key where rows cover several sales, and line or ofMerchants shapes the
 * shared columns. Descriptive fields come from the first sale of a group, so the key has to fix
 * whatever the row names. Periods without sales are answered differently: by the marker row of
 * rowsOrNone, by refuse, or by the bare list.
 */
import { divide } from '@/common/amount'
import { body, type Call, type Platform, refuse } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import { amount, fees, groups, payments, type Sale, salesBetween, total } from '../../records/sales'
import type { Shop } from '../../records/shop'
import { offlineStores } from '../../records/stores'

/** Numbered procedures answer bare rows, and say in the first one that there are none. */
export const rowsOrNone = (rows: object[]) =>
  body(rows.length ? rows : [{ RET: 101, MSG: '无数据' }])

export const merchantsOf = (shops: Shop[]) =>
  shops.map(({ shid, name }) => ({ shid: String(shid), shjc: name, shmc: `长沙${name}商行` }))

/** The sales reports of the self-service stores, and the lists that their filters offer. */
export default function statistics(platform: Platform) {
  const { shops } = platform.shop
  const merchants = () => merchantsOf(shops)
  // Ids are compared as text because merchantsOf turns shid into a string. The lookup assumes that
  // the goods' merchant is among the shops; the class lookups below assume the same of their
  // lists.
  const merchantOf = ({ goods }: Sale) =>
    merchants().find(({ shid }) => shid === String(goods.shid))!
  const bigClass = ({ goods }: Sale) => bigClasses.find(({ id }) => id === goods.bigClass)!.text
  const smallClass = ({ goods }: Sale) =>
    smallClasses(goods.bigClass).find(({ id }) => id === goods.smallClass)!.text

  /** Each report names its period, and some their store, in its own way. */
  function find({ data }: Call, start: string, end: string, stores = data.tydid) {
    // Stores come as a comma-separated list: '3,5' asks for both, while an empty text leaves no
    // entries and so means every store.
    const wanted = String(stores ?? '')
      .split(',')
      .filter(Boolean)
    const is = (filter: unknown, value: unknown) => !filter || String(filter) === String(value)
    // Only the first ten characters of the bounds count, so a time of day in them is ignored, but
    // they must be strings. Type 101 keeps ordered sales, 102 or no type keeps both kinds, and any
    // other number keeps the rest.
    return salesBetween(platform, start.slice(0, 10), end.slice(0, 10)).filter(
      sale =>
        (!wanted.length || wanted.includes(String(sale.store.offlineStoreId))) &&
        is(data.shid, sale.goods.shid) &&
        is(data.dlid, sale.goods.bigClass) &&
        is(data.xlid, sale.goods.smallClass) &&
        is(data.zffs, sale.payment) &&
        sale.goods.name.includes(data.cpname ?? data.searchValue ?? '') &&
        (!data.type || Number(data.type) === 102 || sale.ordered === (Number(data.type) === 101)),
    )
  }

  /** What the summary and the detail say alike of some sales of one goods. */
  function line(sales: Sale[]) {
    // The first sale supplies names, spec and merchant, so the list must not be empty and should
    // hold one spec.
    const [sale] = sales as [Sale]
    const quantity = total(sales, ({ quantity }) => quantity)
    const sold = total(sales, amount)
    const cost = total(sales, ({ cost, quantity }) => cost * quantity)
    // Unit prices are averages weighted by quantity: 18 taken for 3 pieces gives 6. A quotient of
    // zero falls back to the price or cost of the first sale.
    return {
      大类: bigClass(sale),
      小类: smallClass(sale),
      产品编码: sale.spec.cphtid,
      产品名称: sale.goods.name,
      规格: `${sale.spec.smsl}${sale.spec.smdw}`,
      销售总价: sold,
      销售单价: divide(sold, quantity) || sale.price,
      数量: quantity,
      结算单价: divide(cost, quantity) || sale.cost,
      结算总价: cost,
      ...fees(sales),
      商户: merchantOf(sale).shjc,
    }
  }

  platform.on('PurchaseCollect_tyd', call => {
    const sales = find(call, call.data.startTime, call.data.endTme)
    return rowsOrNone(
      groups(sales, ({ spec }) => spec.cphtid)
        .map(line)
        .sort((a, b) => b.销售总价 - a.销售总价),
    )
  })

  platform.on('PurchaseDetails_tyd', call => {
    const sales = find(call, call.data.startTime, call.data.endTme)
    const size = Number(call.data.pageSize)
    // Pages count from 1: page 2 with a size of 20 starts at index 20 and ends at 39.
    const start = (Number(call.data.pageNum) - 1) * size
    // Sorting in place is fine here because find returns a fresh array from filter.
    const rows = sales
      .sort((a, b) => b.time.localeCompare(a.time))
      .slice(start, start + size)
      .map(sale => ({
        时间: sale.time,
        ...line([sale]),
        支付方式: payments.find(({ id }) => id === sale.payment)!.value,
        体验店: sale.store.offlineStoreName,
      }))
    // The last element is no sale but the number of pages, 3 for 45 sales at 20 a page. It is sent
    // even when there are no rows.
    return body([...rows, { total: Math.ceil(sales.length / size) }])
  })

  platform.on('queryTotalSales', call => {
    const sales = find(call, call.data.startRiqi, call.data.endRiqi, call.data.tydId)
    if (!sales.length) refuse('无数据')
    return groups(sales, ({ time }) => time.slice(0, 10)).map(day => {
      const price = total(day, amount)
      const { 服务费, 包邮费, 补贴费 } = fees(day)
      // The rates apply to the day's sales before fees: a price of 1000 gives 8 for tuig1, 12 for
      // tuig2 and 10 for shui. On Wednesdays, day 3 of getDay, tuig2 is null and not 0.
      return {
        times: day[0]!.time.slice(0, 10),
        price,
        fy: 服务费 + 包邮费,
        butie: 补贴费,
        tuig1: price * 0.008,
        // Nobody outside promotes in the middle of the week.
        tuig2: new Date(day[0]!.time).getDay() === 3 ? null : price * 0.012,
        shui: price * 0.01,
      }
    })
  })

  // One row per key, merchant and big class. The spaces in the joined key keep merchant 1 with
  // class 12 apart from merchant 11 with class 2. The fields of row are spread last and would win
  // over a column of the same name.
  const ofMerchants = (sales: Sale[], key: (sale: Sale) => string, row: (sale: Sale) => object) =>
    rowsOrNone(
      groups(sales, sale => `${key(sale)} ${sale.goods.shid} ${sale.goods.bigClass}`).map(group => {
        const { 服务费, 包邮费, 补贴费 } = fees(group)
        return {
          商户: merchantOf(group[0]!).shjc,
          大类: bigClass(group[0]!),
          销售额: total(group, amount),
          总费: 服务费 + 包邮费 + 补贴费,
          服务费,
          包邮费,
          补贴费,
          ...row(group[0]!),
        }
      }),
    )

  // A constant key merges the whole period into one row per merchant and class.
  platform.on('queryTotalSales_MerchantCollect', call =>
    ofMerchants(
      find(call, call.data.startRiqi, call.data.endRiqi, call.data.tydId),
      () => '',
      ({ goods }) => ({ shid: goods.shid }),
    ),
  )
  // The date as key splits the same figures by day.
  platform.on('queryTotalSales_MerchantDetail', call =>
    ofMerchants(
      find(call, call.data.startRiqi, call.data.endRiqi, call.data.tydId),
      ({ time }) => time.slice(0, 10),
      ({ time }) => ({ 日期: time.slice(0, 10) }),
    ),
  )

  // Sets what was taken beside what is owed at cost, per merchant and class. The store filter is
  // the default tydid of find, as none is passed.
  platform.on('offline/GetShangHuJieSuan', call =>
    groups(
      find(call, call.data.startTime, call.data.endTime),
      ({ goods }) => `${goods.shid} ${goods.bigClass}`,
    ).map(group => ({
      shName: merchantOf(group[0]!).shjc,
      dlName: bigClass(group[0]!),
      price: total(group, amount),
      jiesuan: total(group, ({ cost, quantity }) => cost * quantity),
    })),
  )

  // Drops the last big class, so the result depends on the order of bigClasses.
  platform.on('offline/getShengxianDL', () =>
    body(
      bigClasses.slice(0, -1).map(({ id, text }) => ({ RET: 100, MSG: '成功', id, name: text })),
    ),
  )
  // Without dlid the small classes of every big class follow one another.
  platform.on('991303', ({ data }) =>
    rowsOrNone(
      bigClasses
        .filter(({ id }) => !data.dlid || id === Number(data.dlid))
        .flatMap(({ id }) => smallClasses(id))
        .map(({ id, text }) => ({ RET: 100, MSG: '成功', id, name: text })),
    ),
  )
  platform.on('MerchantList', () => body(merchants()))
  platform.on('zhifufangshi', () => body(payments))

  for (const path of ['NewManPermissionStore', 'experienceStoreList/getExperienceStoreListByRole'])
    platform.on(path, ({ data }) =>
      offlineStores
        .filter(({ offlineStoreName }) => offlineStoreName.includes(data.keyword ?? ''))
        .map(store => ({
          communityId: store.offlineStoreId,
          communityName: store.offlineStoreName,
        })),
    )
}
