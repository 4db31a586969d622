/*
 * Answers the calls with which a store fills in its restock of a day, and those for quotas and the
 * deadline. The state lives in the records shared through restocksOf: a restock goes from BEFORE
 * to OPEN when begun, or straight to DONE when nothing is wanted, and completing it closes it.
 * Quantities change here only while it is OPEN, each change being tested against the store's
 * quota. Most handlers are registered under both a v4 and a v3 path, which differ in step numbers
 * and in how a quantity is sent.
 */
import { sum } from '@/common/amount'
import { type Call, type Platform, refuse } from '../../platform'
import { storeDaysOf } from '../../records/storeDays'
import { offlineStores } from '../../records/stores'
import {
  BEFORE,
  CLOSED,
  DONE,
  dayNumber,
  OPEN,
  type Restock,
  type RestockLine,
  restocksOf,
} from './restockRecords'
import { storeShelves, unique } from './storeShelves'

/** The older family has its own numbers for the same steps. */
const older: Record<number, number> = { [BEFORE]: 99, [OPEN]: 102, [CLOSED]: 103, [DONE]: 101 }
/**
 * Zero counts as done: the store wants none of the goods. Only undefined means that it has not
 * gone through them yet.
 */
const isDone = ({ num }: RestockLine) => num !== undefined
const isAll = (value: unknown) => ['', '-1', 'undefined'].includes(String(value))

/** The restock of a store and day, in the present family of calls and in the older one. */
export default function restocks(platform: Platform) {
  const records = restocksOf(platform)
  const { classOf, placeOf, inUnits, inSmall, costOf } = storeShelves(platform)
  // Even a mere query creates the restock if the store has none for that day, in step BEFORE and
  // without lines.
  const restockOf = ({ data }: Call) => records.find(data.storeId, String(data.date))
  const open = (restock: Restock) => {
    if (restock.step !== OPEN) refuse('补货已提交，不能再修改')
    return restock
  }
  // The line id alone leads to its restock, since one counter numbers the lines of all stores and
  // days.
  const lineOf = ({ data }: Call) => {
    for (const restock of records.all) {
      const line = restock.lines.find(({ id }) => id === Number(data.id))
      if (line) return { restock: open(restock), line }
    }
    return refuse('没有这条补货明细')
  }
  // The new quantity is written first, because the residue is summed from the lines as they stand,
  // and put back if it can't stay. With a quota of 3000 and 2990 spent on other lines, a line
  // costing 15 leaves -5, so it gets its former quantity again; one costing 10 leaves 0 and is
  // kept. NaN and fractions fail the integer test.
  function order(call: Call, num: (line: RestockLine) => number) {
    const { restock, line } = lineOf(call)
    const before = line.num
    line.num = num(line)
    const wrong = line.num < 0 || !Number.isInteger(line.num)
    if (!wrong && records.residue(restock) >= 0) return
    line.num = before
    refuse(wrong ? '补货数量有误' : '您的补货额度不足')
  }

  /** The stores' own shop sells for many brands. */
  const supplierOf = ({ goods, selection: { supplierId } }: RestockLine) =>
    supplierId === goods.shid
      ? goods.supplier
      : platform.shop.shops.find(({ shid }) => shid === supplierId)?.name

  // All filters must hold together. For status and types, 100 asks for the done or new lines and
  // another number for the rest.
  function rows(call: Call) {
    const { status, keyWord = '', bigCategoryId, smallCategoryId, supplierId, types } = call.data
    const found = restockOf(call).lines.filter(line => {
      const { big, small } = classOf(line.goods)
      return (
        (isAll(status) || isDone(line) === (Number(status) === 100)) &&
        (isAll(bigCategoryId) || big.id === Number(bigCategoryId)) &&
        (isAll(smallCategoryId) || small.id === Number(smallCategoryId)) &&
        (isAll(supplierId) || line.selection.supplierId === Number(supplierId)) &&
        (isAll(types) || isNew(line) === (Number(types) === 100)) &&
        line.goods.name.includes(keyWord)
      )
    })
    // A line not gone through shows empty text instead of 0. The blanks for largeQuantity and
    // smallQuantity come last in the row so that they win over what inUnits gives.
    return found.map(line => {
      const { goods, num } = line
      const { shelf, code } = placeOf(goods)
      return {
        id: line.id,
        productName: goods.name,
        supplierShortName: supplierOf(line),
        locationCode: code,
        shelfCode: shelf,
        img: goods.img,
        unit: goods.weighed ? '' : goods.spec,
        newFlag: isNew(line) ? 100 : 101,
        purchasing: (goods.cphtid % 7) * 4,
        sales: (goods.cphtid % 9) * 3,
        inventory: goods.stock,
        jhj: costOf(goods),
        premium: [0, 0.3, -0.2][goods.cphtid % 3],
        price: costOf(goods),
        quantity: num ?? '',
        ...inUnits(goods, num ?? 0),
        ...(num === undefined && { largeQuantity: '', smallQuantity: '' }),
      }
    })
  }
  // A cphtid of 20 is new, as 20 % 17 is 3; 21 is not.
  const isNew = ({ goods }: RestockLine) => goods.cphtid % 17 === 3

  for (const family of ['experienceshopreplenishmentv4', 'experienceshopreplenishmentv3']) {
    const isOlder = family.endsWith('3')
    const on = (path: string, handler: (call: Call) => unknown) =>
      platform.on(`${family}/${path}`, handler)
    on('getcurrentstate', call => {
      const { step } = restockOf(call)
      return isOlder ? older[step] : step
    })
    on('beginRestocking', call => {
      const restock = restockOf(call)
      if (restock.step !== BEFORE) refuse('今天的补货已经开始')
      records.begin(restock)
    })
    on('norestocking', call => {
      const restock = restockOf(call)
      if (restock.step !== BEFORE) refuse('今天的补货已经开始')
      restock.step = DONE
    })
    on('completereplenishment', call => complete(call))
    on('refresh', call => {
      const restock = restockOf(call)
      if (restock.step === CLOSED) refuse('补货已提交，不能再修改')
      // Beginning again keeps the lines with their quantities and adds goods selected since. It
      // also sets the step to OPEN, so it must not run for a restock that is BEFORE or DONE; those
      // are left as they are.
      if (restock.step === OPEN) records.begin(restock)
    })
    on('getreplenishmentproducts', call => {
      const sorts = ['purchasingSort', 'salesSort', 'inventorySort', 'pickSort'] as const
      const fields = ['purchasing', 'sales', 'inventory', 'jhj'] as const
      // The first sort with a number other than 0 wins, and its place picks the field, so both
      // lists must keep the same order. A salesSort of 1 gives place 1 and sorts by sales, largest
      // first; 2 sorts smallest first. With no sort given, the shelf code decides.
      const place = sorts.findIndex(sort => Number(call.data[sort]))
      const found = rows(call)
      if (place < 0) return found.sort((a, b) => a.shelfCode.localeCompare(b.shelfCode))
      const sign = Number(call.data[sorts[place]!]) === 1 ? -1 : 1
      return found.sort((a, b) => sign * (a[fields[place]!] - b[fields[place]!]))
    })
    on('querytypesandquantities', call => {
      const { lines } = restockOf(call)
      const done = lines.filter(isDone).length
      return [
        { statusId: '-1', num: lines.length },
        { statusId: '100', num: done },
        { statusId: '101', num: lines.length - done },
      ]
    })
    on('getLeftCategory', call =>
      unique(restockOf(call).lines.map(({ goods }) => classOf(goods).big)).map(named),
    )
    on('searchSmallCategory', call =>
      unique(
        restockOf(call)
          .lines.map(({ goods }) => classOf(goods))
          .filter(({ big }) => big.id === Number(call.data.categoryId))
          .map(({ small }) => small),
      ).map(named),
    )
  }
  // The handlers above use this only when called, by which time the setup has passed this line.
  const named = ({ id, name }: { id: number; name: string }) => ({
    categoryId: id,
    categoryName: name,
  })
  function complete(call: Call) {
    const restock = open(restockOf(call))
    // What was left open isn't wanted.
    for (const line of restock.lines) line.num ??= 0
    // This has to come before settle, which acts only on a CLOSED restock. Lines with 0 need no
    // confirming, so a restock with nothing but zeros goes on to DONE at once.
    restock.step = CLOSED
    storeDaysOf(platform).did(restock.storeId, '门店补货')
    records.settle(restock)
  }
  platform.on('updatemerchant/NewCompletereplenishment', complete)
  platform.on('updatemerchant/GetIsZYD', ({ data }) => (Number(data.storeId) === 6001 ? 100 : 101))

  platform.on('experienceshopreplenishmentv4/updatereplenishmentquantity', call =>
    order(call, ({ goods }) => inSmall(goods, call.data.largeQuantity, call.data.smallQuantity)),
  )
  // A missing quantity is taken as 0, which marks the line as done.
  platform.on('experienceshopreplenishmentv3/updatereplenishmentquantity', call =>
    order(call, () => Number(call.data.quantity ?? 0)),
  )
  // An unknown store has a quota of 0.
  platform.on('N146Parameters/GetDinQuota', ({ data }) => ({
    residue: records.residue(records.find(data.tydid, dayNumber())),
    taday: records.quotas.get(Number(data.tydid)) ?? 0,
  }))
  platform.on(
    'experienceshopreplenishmentv2/getstorequota',
    ({ data }) => records.quotas.get(Number(data.storeId)) ?? 0,
  )

  platform.on('experienceshopreplenishmentv4/restockSettings', () => ({
    deadline: records.settings.deadline,
    stores: offlineStores.map(({ offlineStoreId, offlineStoreName }) => ({
      zzdId: offlineStoreId,
      zzdmc: offlineStoreName,
      quota: records.quotas.get(offlineStoreId),
    })),
  }))
  platform.on('experienceshopreplenishmentv4/saveDeadline', ({ data }) => {
    // Times are compared as text, which works for two-digit hours; 9:30 without its zero sorts
    // after 21:01 and is refused. Both limits themselves are allowed.
    if (data.deadline < '09:01' || data.deadline > '21:01') refuse('截止时间须在09:01至21:01之间')
    records.settings.deadline = data.deadline
  })
  platform.on('experienceshopreplenishmentv4/saveStoreQuotas', ({ data }) => {
    // Written as a negation so that NaN is refused too; 0 is a valid quota.
    if (!(Number(data.quota) >= 0)) refuse('请输入正确的额度')
    // Existing lines stay as they are. If 1500 is spent and the quota drops to 1000, a later
    // change is refused unless it brings the spending down to 1000 or less.
    for (const storeId of data.storeIds) records.quotas.set(Number(storeId), Number(data.quota))
    return sum(data.storeIds.map(() => 1))
  })
}
