/*
 * Answers the calls for counting a store's goods, listing them by stock state or as a daily task,
 * and noting what comes tomorrow. All handlers read the same goods records; `updateStock` writes
 * the counted figure into them and puts an entry at the head of the kept list of counts. The daily
 * lists look into that list to tell counted goods from waiting ones, and the history shows it as
 * it stands. Ids that a list hands out, such as those of suppliers and states, come back as
 * filters of later calls.
 */
import { today } from '@/common/period'
import { type Call, needs, type Platform, refuse } from '../../platform'
import { goodsTermsOf } from '../../records/goodsTerms'
import { storeUnits } from '../../records/losses'
import { timeText } from '../../records/orders'
import { storeDaysOf } from '../../records/storeDays'
import { type StoreGoods, shelfPlaces, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/**
 * The ranges don't overlap, so each stock has exactly one state: 7 is 在售, 6 and 1 are 库存少, 0 and
 * below are 缺货. A changed limit has to change in both neighbours, or goods fall into two states or
 * none.
 */
const states = [
  { statusId: 1, status: '在售', holds: (stock: number) => stock > 6 },
  { statusId: 2, status: '库存少', holds: (stock: number) => stock > 0 && stock <= 6 },
  { statusId: 3, status: '缺货', holds: (stock: number) => stock <= 0 },
]

const COUNTED = 100
const WAITING = 101

/** Stocktaking in the self-service stores. */
export default function storeCounts(platform: Platform) {
  const records = storeGoodsOf(platform)
  const terms = goodsTermsOf(platform)
  // Six counts from this morning, 07:40 to 07:45, so that the lists don't start empty. `place % 3
  // - 1` makes the earlier stock differ by -1, 0 or 1 from the counted one.
  const makeCounts = () =>
    records
      .at(6001)
      .slice(20, 26)
      .map((goods, place) => ({
        goods,
        before: goods.stock + (place % 3) - 1,
        total: goods.stock,
        notes: '',
        time: `${today()} 07:4${place}:00`,
        name: platform.member('store').uname,
      }))
  // `keep` goes by the identity of the function it gets, so it has to be this one `makeCounts`
  // each time. A function written inline here would build a new list per call and lose the counts
  // that were added.
  const counts = () => platform.keep(makeCounts)
  /** Goods that do not come tomorrow, and how many come of the others. */
  const missing = new Set<number>()
  const coming = new Map<number, number>()

  const find = (id: unknown) => records.find(id) ?? refuse('没有这个商品')
  // The goods are compared by identity, which works because counts hold the record itself and not
  // a copy. New counts go to the front, so the first match is the latest one.
  const countedToday = (one: StoreGoods) =>
    counts().filter(({ goods, time }) => goods === one && time.startsWith(today()))
  const shelfName = (hjId: unknown) =>
    records.shelves.find(shelf => shelf.hjId === Number(hjId))?.hjmc ?? ''
  const row = (one: StoreGoods) => {
    const { perBig, ...units } = storeUnits(one)
    return {
      n000069Id: one.n000069,
      ckId: one.storeId,
      cphtId: one.cphtid,
      cpName: one.name,
      gg: one.spec,
      img: one.img,
      stockNum: one.stock + 0.2,
      ...units,
      smallNum: perBig,
      hjwzbh: one.place ?? '',
    }
  }
  // A part of the name is enough, but the PLU has to match in full. Without a keyword everything
  // passes.
  const byWord = (goods: StoreGoods[], word = '') =>
    goods.filter(({ name, plu }) => name.includes(word) || String(plu) === word)

  const inState = ({ data }: Call) =>
    records
      .at(data.offlineStoreId)
      .filter(
        ({ stock }) =>
          !data.status ||
          states.find(({ statusId }) => statusId === Number(data.status))!.holds(stock),
      )
  platform.on('offline/inventory/productStatusList', ({ data }) => {
    const goods = records.at(data.offlineStoreId)
    return [
      { statusId: -1, status: '全部', num: goods.length },
      ...states.map(({ holds, ...state }) => ({
        ...state,
        num: goods.filter(({ stock }) => holds(stock)).length,
      })),
    ]
  })
  // Groups by `kindOf`, while the daily lists group by the goods' own `hjId`. Categories left
  // without goods in the chosen state are dropped, and the red point shows where some stock is
  // exactly 0.
  platform.on('offline/inventory/subCategoryList', call => {
    const goods = inState(call)
    return records.shelves
      .map(({ hjId, hjmc }) => ({ hjId, name: hjmc.split(' ')[1] }))
      .map(({ hjId, name }) => ({
        lbid: hjId,
        name,
        goods: goods.filter(one => records.kindOf(one) === hjId),
      }))
      .filter(({ goods }) => goods.length)
      .map(({ goods, ...shelf }) => ({
        ...shelf,
        num: goods.length,
        redpoint: goods.some(({ stock }) => !stock) ? 1 : 0,
      }))
  })
  platform.on('offline/inventory/InventoryList', call =>
    byWord(inState(call), call.data.keyword)
      .filter(one => records.kindOf(one) === Number(call.data.xlId))
      .map(row),
  )
  platform.on('offline/inventory/updateStock', ({ data, member }) => {
    const goods =
      records.all.find(
        one => one.storeId === Number(data.ckId) && one.cphtid === Number(data.cphtId),
      ) ?? refuse('没有这个商品')
    needs(data, 'photo')
    const total = Number(data.zshXsl)
    // Written as a negation so that NaN, from text that is no number, is refused along with
    // negative counts. Zero is a valid count.
    if (!(total >= 0)) refuse('盘点数量不正确')
    const time = timeText(Date.now())
    // The entry has to be made before the stock is overwritten below, since `before` is read from
    // the same record.
    counts().unshift({
      goods,
      time,
      name: member.uname,
      before: goods.stock,
      total,
      notes: data.bz,
    })
    goods.stock = total
    storeDaysOf(platform).did(goods.storeId, '库存盘点')
  })
  platform.on('offline/tomorrow', ({ data }) => {
    const { storeId, n000069 } = find(data.n000069)
    if (storeId !== Number(data.n15160)) refuse('该店没有这个商品')
    coming.set(n000069, Number(data.b000425))
    // An amount for tomorrow takes back an earlier note that the goods don't come.
    missing.delete(Number(data.n000069))
  })
  platform.on('offline/tomorrow/damie', ({ method, data }) => {
    const { n000069 } = find(data.zzdcpId)
    // GET only asks, 2 for goods that don't come and 1 for the others; any other method sets the
    // note.
    if (method === 'GET') return missing.has(n000069) ? 2 : 1
    missing.add(n000069)
  })

  // A supplier's id is 3001 plus its place in this list, and `daily` turns it back: 3002 gives
  // index 1, the second supplier. Both sides therefore need the same order, which is that of first
  // appearance in the records.
  const suppliers = () => [...new Set(records.all.map(({ supplier }) => supplier))]
  platform.on('riqingricun/getdianshanghu', () =>
    suppliers().map((name, index) => ({
      supplierId: 3001 + index,
      supplierName: `${name}有限公司`,
      supplierShortName: name,
    })),
  )
  // Each filter that is not sent lets everything pass. In the last one `> 0` binds before `===`:
  // 100 keeps goods counted today, and another `pdzt` such as 101 keeps those that were not.
  const daily = ({ data }: Call) =>
    records
      .at(data.dmid)
      .filter(({ supplier }) => !data.shid || supplier === suppliers()[Number(data.shid) - 3001])
      .filter(one => !data.gyzt || terms.of(one).isgy === Number(data.gyzt))
      .filter(one => !data.pdzt || countedToday(one).length > 0 === (Number(data.pdzt) === COUNTED))
  platform.on('riqingricun/riqingricunnewfrequencyS', ({ data }) => {
    needs(data, 'dmid', 'gyzt', 'shid')
    return [
      { status: '未盘点', statusId: WAITING },
      { status: '已盘点', statusId: COUNTED },
    ]
  })
  platform.on('riqingricun/riqingricunShelfBytydIdS', call =>
    [...new Set(daily(call).map(({ hjId }) => hjId))].map(hjId => ({
      huojiaid: hjId,
      hjmc: shelfName(hjId),
    })),
  )
  // Follows the order of `shelfPlaces`; goods without a place rank as 'Z'. A place that the list
  // doesn't know has index -1 and comes first.
  platform.on('riqingricun/riqingricunDetail', call =>
    byWord(daily(call), call.data.keyword)
      .filter(({ hjId }) => hjId === Number(call.data.shelfId))
      .sort((a, b) => shelfPlaces.indexOf(a.place ?? 'Z') - shelfPlaces.indexOf(b.place ?? 'Z'))
      .map(row),
  )
  platform.on(
    'riqingricun/riqingricunnewjrypS',
    ({ data }) => countedToday(find(data.cpid))[0]?.total ?? 0,
  )

  // Times are compared as text. The added " 24" sorts after each hour of the last day, up to
  // 23:59:59, so that day is included when `endTime` is a plain date.
  platform.on('offline/inventory/inventoryRecords', ({ data }) =>
    counts()
      .filter(({ goods }) => !data.offlineStoreId || goods.storeId === Number(data.offlineStoreId))
      .filter(({ time }) => time >= data.beginTime && time <= `${data.endTime} 24`)
      .filter(({ goods }) => goods.name.includes(data.keyword ?? ''))
      .map(({ goods, time, name, before, total, notes }) => ({
        time,
        cpName: goods.name,
        gg: goods.spec,
        before,
        total,
        name,
        bz: notes,
        storeName: offlineStores.find(({ offlineStoreId }) => offlineStoreId === goods.storeId)!
          .offlineStoreName,
      })),
  )
}
