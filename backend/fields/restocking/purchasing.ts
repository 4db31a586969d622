/*
 * Fills in the day's purchase list, turns it into merchants' deliveries that the warehouse
 * confirms, and records the shelf counts of the stores. Numbers entered for the list are kept in
 * the shared restocks under a day and a product, and the supplier may come from that day's
 * selection, so a line means little without them. Beginning the purchase fixes the numbers, closes
 * them to editing for the day and passes the goods to `bring`, which puts them into an open order
 * of the merchant.
 */
import { divide, minus, round, sum, times } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Call, needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { timeText } from '../../records/orders'
import { REFUSED, receivingsOf, TO_RECEIVE } from '../../records/receivings'
import { storeOf } from '../../records/shipments'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { DIRECT, dayNumber, restocksOf } from './restockRecords'
import { selectionOf } from './selection'
import { shortagesOf } from './shortages'
import { stockFigures } from './stockFigures'
import { storeShelves, unique } from './storeShelves'

const OPEN = 102
const BEGUN = 103
/** How many 斤 of loose goods come in one package. */
const SACK = 10

/**
 * An empty `confirmer` means that the order is open and `bring` may still add goods to it. Once it
 * is confirmed, later goods start a new order.
 */
interface Incoming {
  id: number
  date: string
  merchant: number
  goods: { one: StoreGoods; num: number; stores: { offlineStoreName: string; num: number }[] }[]
  confirmer: string
  confirmTime: string
}
function makeIncoming(platform: Platform) {
  // Three orders for each of two days, with ids from 970001 for today and, as `days` is -1, from
  // 970011 for yesterday. The row sets the number, 12, 16 or 20, and how many stores report a
  // difference: none, one with -2, or two with -2 and 1. Yesterday's orders are confirmed already.
  const all = [0, -1].flatMap(days =>
    [2001, 2002, 2004].map(
      (merchant, place): Incoming => ({
        id: 970_001 + place - days * 10,
        date: shiftDays(today(), days),
        merchant,
        goods: storeGoodsOf(platform)
          .all.filter(one => one.shid === merchant && one.storeId === 6001)
          .slice(place, place + 3)
          .map((one, row) => ({
            one,
            num: 12 + row * 4,
            stores: offlineStores
              .slice(0, row)
              .map(({ offlineStoreName }, at) => ({ offlineStoreName, num: at ? 1 : -2 })),
          })),
        confirmer: days ? '仓库 老谭' : '',
        confirmTime: days ? `${shiftDays(today(), days)} 06:42:00` : '',
      }),
    ),
  )
  // Marks the end of the prepared orders. `bring` searches only behind it, so it adds nothing to
  // them even when merchant and day agree.
  const demo = all.length
  const asked = new Map<string, { restock: number; purchase: number }>()
  return {
    all,
    /** Goods are brought once, though they stand in the restocks of the stores and in the day's purchase. */
    bring(by: 'restock' | 'purchase', merchant: number, one: StoreGoods, num: number) {
      const date = today()
      const key = `${date} ${merchant} ${one.cphtid}`
      const known = asked.get(key) ?? { restock: 0, purchase: 0 }
      // Each way adds up for itself, and the larger total is what has to come. With 5 from
      // restocks and then 8 from the purchase, the maximum rises from 5 to 8 and 3 more are
      // ordered. Another 2 from restocks make 7, still below 8, so nothing is added.
      const wanted = { ...known, [by]: sum([known[by], num]) }
      // Stored before the early return, since a total that brings nothing now still counts in the
      // next call.
      asked.set(key, wanted)
      const more = minus(Math.max(...Object.values(wanted)), Math.max(...Object.values(known)))
      if (!more) return
      const isOpen = (order: Incoming) =>
        order.merchant === merchant && order.date === date && !order.confirmer
      let order = all.slice(demo).find(isOpen)
      if (!order) {
        order = {
          id: 970_101 + all.length,
          date,
          merchant,
          goods: [],
          confirmer: '',
          confirmTime: '',
        }
        all.push(order)
      }
      const there = order.goods.find(({ one: { cphtid } }) => cphtid === one.cphtid)
      if (there) there.num = sum([there.num, more])
      else order.goods.push({ one, num: more, stores: [] })
    },
  }
}
/** What merchants bring to the warehouse. */
export const incomingOf = (platform: Platform) => platform.later(makeIncoming)

/** What is bought for the stores in a day, what arrives of it, and what the stores count of that. */
export default function purchasing(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const { costOf } = storeShelves(platform)
  const { shops } = platform.shop
  const fresh = () => stores.at(6001).filter(({ weighed }) => weighed)

  // The list of the day.
  interface Line {
    recordId: number
    goods: StoreGoods
    /**
     * 0 while none is chosen. It counts only as long as the selection names the usual supplier.
     */
    merchant: number
    repair: number
    num: number
    /** Yuan for one unit. */
    price: number
  }
  /** The day whose purchase was begun last. */
  let begun = ''
  const line = (goods: StoreGoods, place: number): Line => ({
    recordId: 990_001 + place,
    goods,
    merchant: place % 3 ? goods.shid : 0,
    repair: 6 + ((place * 5) % 13),
    num: place % 2 ? 8 + place : 0,
    price: place % 2 ? costOf(goods) : 0,
  })
  const list = platform.later(() => ({ day: dayNumber(), lines: fresh().slice(0, 7).map(line) }))
  const restocks = restocksOf(platform)
  const receivings = receivingsOf(platform)
  /** What the stores have asked for, once one of them has: what is sent stands in its delivery. */
  function repairOf({ goods, repair }: Line, day: string) {
    // Sent lines are left out because they come back through the receivings below; counting both
    // would double them.
    const open = restocks.all
      .filter(({ date }) => date === day)
      .flatMap(({ lines }) => lines.filter(({ sent }) => !sent))
    const sent = receivings
      .lines()
      .filter(
        ({ shipment: { kind, arriveTime } }) =>
          kind === '补货' && arriveTime.replaceAll('-', '').startsWith(day),
      )
      .map(one => ({ goods: one.goods, num: one.line.num }))
    // A missing `num` becomes an empty array and drops out, while a 0 stays. The line's own
    // `repair` applies only when no number at all is left.
    const wanted = [...open, ...sent]
      .filter(one => one.goods.cphtid === goods.cphtid)
      .flatMap(({ num }) => num ?? [])
    return wanted.length ? sum(wanted) : repair
  }
  // Both can be decided beside this list, too: with the selection, and with what the stores want.
  let decided = dayNumber()
  const selected = ({ goods }: Line) => restocks.selectionOf(decided, goods)
  // The selection wins as soon as it names someone other than the usual supplier. For goods of
  // 2001, a selection of 2004 gives 2004, but a selection of 2001 gives the line's own merchant,
  // which may still be 0.
  const merchantOf = (one: Line) => {
    const { supplierId } = selected(one)
    return supplierId === one.goods.shid ? one.merchant : supplierId
  }
  const keyOf = ({ goods }: Line, day = decided) => `${day} ${goods.cphtid}`
  /** What was bought stays; another list that is left open past midnight goes on with the new day's. */
  const numOf = (one: Line, day = decided) =>
    restocks.purchases.get(keyOf(one, day === begun ? day : decided)) ?? one.num
  // The list goes on past midnight as it stood, unless all of it was bought.
  platform.eachMorning(() => {
    // Has to run before `decided` moves on, because `merchantOf` and `numOf` look up the day that
    // is ending. The merchant is written into the line to outlast that day's selection, and so is
    // the number, unless the purchase was begun and the line starts again at 0.
    for (const one of list.lines)
      Object.assign(one, { merchant: merchantOf(one), num: begun === decided ? 0 : numOf(one) })
    decided = dayNumber()
  })
  const isDone = (one: Line, day?: string) =>
    Boolean(merchantOf(one) && numOf(one, day) && one.price)
  const found = (id: unknown) =>
    list.lines.find(({ recordId }) => recordId === Number(id)) ?? refuse('没有这条采购明细')
  const isBegun = () => begun === dayNumber()
  const editable = () => isBegun() && refuse('采购已经开始，不能再修改')

  platform.on('offline/day/beginPurchaseFlag', () => (isBegun() ? BEGUN : OPEN))
  // The same lines answer for the day the list was made and for today; other days get an empty
  // list. Status -1 lets all lines through, 101 the unfinished ones and other values the finished
  // ones.
  platform.on('offline/day/purchaseList', ({ data }) =>
    ([list.day, dayNumber()].includes(data.date) ? list.lines : [])
      .filter(
        one =>
          Number(data.status) === -1 || isDone(one, data.date) === (Number(data.status) !== 101),
      )
      .filter(({ goods }) => goods.name.includes(data.keyword ?? ''))
      .map(one => ({
        recordId: one.recordId,
        merchant: shops.find(({ shid }) => shid === merchantOf(one))?.name ?? '',
        product: one.goods.name,
        repair: repairOf(one, data.date),
        reserveBaseNum: one.recordId % 7,
        num: numOf(one, data.date),
        amount: round(times(one.price, numOf(one, data.date))) || '',
        smallUnit: one.goods.unit,
        superFlag: one === list.lines[2] ? 100 : 101,
      })),
  )
  platform.on('offline/day/purchaseStatus', () => {
    const done = list.lines.filter(one => isDone(one)).length
    return [
      { value: '-1', num: list.lines.length },
      { value: '101', num: list.lines.length - done },
      { value: '100', num: done },
    ]
  })
  platform.on('offline/day/modifyPurchaseNum', ({ data }) => {
    editable()
    // The negated `> 0` also refuses text that is no number, as NaN fails the comparison, and it
    // keeps the division below from meeting a 0.
    if (!(Number(data.num) > 0) || !(Number(data.amount) > 0)) refuse('请输入正确的数量和价格')
    const one = found(data.recordId)
    // The amount is for the whole number: 36 for 12 units gives a price of 3, which the list
    // multiplies back.
    one.price = divide(data.amount, data.num)
    restocks.purchases.set(keyOf(one), Number(data.num))
  })
  platform.on('offline/day/modifyMerchant', ({ data }) => {
    const one = found(data.recordId)
    // `merchantOf` asks the selection first but falls back to `one.merchant` when the usual
    // supplier is picked. Without the assignment below, a line with merchant 0 would then stay
    // unfinished.
    selected(one).supplierId = Number(data.merchantId)
    // The usual one, should the selection go back to it.
    one.merchant = one.goods.shid
  })
  platform.on('offline/day/beginPurchase', () => {
    if (isBegun()) refuse('今日采购已经开始')
    // A line without a number takes what the stores want, and storing it keeps later changes of
    // their wishes from moving it. Lines without a merchant get a number too, but nothing is
    // brought for them.
    for (const one of list.lines) {
      const num = numOf(one) || repairOf(one, dayNumber())
      restocks.purchases.set(keyOf(one), num)
      // What its supplier brings to the stores never comes to the warehouse.
      if (merchantOf(one) && selected(one).source !== DIRECT)
        incoming.bring('purchase', merchantOf(one), one.goods, num)
    }
    begun = dayNumber()
  })
  const selection = selectionOf(platform)
  /** Whose goods are bought day by day. */
  const DAILY = 26
  platform.on('getListshangp', call => {
    if (Number(call.data.supplierId) !== DAILY) return selection(call)
    return fresh()
      .filter(({ name }) => !list.lines.some(({ goods }) => goods.name === name))
      .map(({ cphtid, name }) => ({ productId: cphtid, productName: name }))
  })
  platform.on('offline/day/addPurchaseProduct', ({ data }) => {
    for (const id of idsOf(data.cpmcIds)) {
      const goods = fresh().find(({ cphtid }) => cphtid === id) ?? refuse('没有这个商品')
      // The spread supplies the id and the `repair`; the rest is reset so that the new line starts
      // unfinished, whatever its place would give.
      list.lines.push({ ...line(goods, list.lines.length), merchant: 0, num: 0, price: 0 })
    }
  })

  // What merchants bring.
  const incoming = incomingOf(platform)
  const ofDay = ({ data }: Call) => incoming.all.filter(({ date }) => date === data.date)
  const isConfirmed = ({ confirmer }: Incoming) => Boolean(confirmer)
  platform.on('offline/confirm/statusList', call => [
    { value: 101, status: '未确认', num: ofDay(call).filter(one => !isConfirmed(one)).length },
    { value: 100, status: '已确认', num: ofDay(call).filter(isConfirmed).length },
  ])
  // Weighed goods count in started packages of 10, others by their number: 12, 16 and 20 of
  // weighed goods make 2 packages each, 6 in all.
  const order = ({ id, merchant, goods, ...rest }: Incoming) => {
    const shop = shops.find(({ shid }) => shid === merchant)
    return {
      orderId: id,
      merchant: shop?.name,
      tel: shop?.phone ?? '',
      productNum: goods.length,
      packNum: sum(goods.map(({ one, num }) => (one.weighed ? Math.ceil(num / SACK) : num))),
      abnormal: goods.filter(({ stores }) => stores.length).length,
      confirmer: rest.confirmer,
      confirmTime: rest.confirmTime,
    }
  }
  platform.on('offline/confirm/orderList', call =>
    ofDay(call)
      .filter(one => isConfirmed(one) === (Number(call.data.status) === 100))
      .map(order),
  )
  const details = ({ merchant, goods }: Incoming) =>
    goods.map(({ one, num, stores }) => ({
      merchant: shops.find(({ shid }) => shid === merchant)?.name,
      cphtId: one.cphtid,
      productName: one.name,
      productLevel: '一级',
      num,
      unit: one.unit,
      orderDetailList: stores.map(({ offlineStoreName, num: odd }) => ({
        offlineStoreName,
        packageNum: String(odd),
      })),
    }))
  // Joins three sources in one row shape: differences noted on the orders, shortages, and lines
  // that stores took in short. The last are picked by `time`, not by arrival, and without refused
  // or waiting ones. With 20 planned and 17 received, the store shows -3.
  platform.on('offline/confirm/abnormalSummary', call => [
    ...ofDay(call)
      .flatMap(details)
      .filter(({ orderDetailList }) => orderDetailList.length),
    ...shortagesOf(platform)
      .filter(({ date }) => date === call.data.date)
      .map(({ sender, goods, sent, storeName, missing }) => ({
        merchant: sender,
        cphtId: goods.cphtid,
        productName: goods.name,
        productLevel: '一级',
        num: sent,
        unit: goods.unit,
        orderDetailList: [{ offlineStoreName: storeName, packageNum: `-${missing}` }],
      })),
    ...receivings
      .lines()
      .filter(({ state, time }) => state !== TO_RECEIVE && time.startsWith(call.data.date))
      .filter(({ state, line, received }) => state !== REFUSED && received < line.num)
      .map(({ goods, line, received, shipment }) => ({
        merchant: shops.find(({ shid }) => shid === goods.shid)?.name,
        cphtId: goods.cphtid,
        productName: goods.name,
        productLevel: '一级',
        num: line.num,
        unit: goods.unit,
        orderDetailList: [
          {
            offlineStoreName: storeOf(shipment).offlineStoreName,
            packageNum: `-${minus(line.num, received)}`,
          },
        ],
      })),
  ])
  const named = ({ data }: Call) =>
    incoming.all.find(({ id }) => id === Number(data.orderId)) ?? refuse('没有这张来货单')
  platform.on('offline/confirm/orderDetail', call => details(named(call)))
  platform.on('offline/confirm/confirmOrder', call => {
    const one = named(call)
    if (isConfirmed(one)) refuse('已经确认过了')
    Object.assign(one, { confirmer: call.member.uname, confirmTime: timeText(Date.now()) })
  })

  // What a store counts of what came, shelf by shelf.
  const { unitsOf, placeOf, levelOf } = storeShelves(platform)
  const counted = new Map<number, { inventoryNum: number; notes: string }>()
  const shelvesAt = (storeId: unknown) =>
    unique(stores.at(storeId).map(({ hjId }) => ({ id: hjId })))
  platform.on('experienceshopreplenishment/shelvesSelect', ({ data }) =>
    shelvesAt(data.tydId).map(({ id }) => ({
      shelfId: id,
      shelfName: stores.shelves.find(({ hjId }) => hjId === id)?.hjmc ?? '',
    })),
  )
  platform.on('experienceshopreplenishment/pjSelect', () => [
    { pjId: 2471, pjName: '一级' },
    { pjId: 2472, pjName: '二级' },
  ])
  const { figures } = stockFigures(platform)
  /** A third of all goods, and what the store has taken in today. */
  const stream = (storeId: unknown) =>
    figures(stores.at(storeId)).filter(({ goods, jr }) => goods.cphtid % 3 === 0 || jr.sh)
  platform.on('offline/inventory/inventoryStatusSummary', ({ data }) => {
    const rows = stream(data.offlineStoreId)
    const done = rows.filter(({ goods }) => counted.has(goods.n000069)).length
    return [
      { status: '未清点', num: rows.length - done },
      { status: '已清点', num: done },
    ]
  })
  // A `pjId` that isn't above 0 leaves the level open. The stored count is spread after the empty
  // `inventoryNum` to replace it; for uncounted goods it is undefined and adds nothing.
  platform.on('offline/inventory/productStreamRecord', ({ data }) =>
    stream(data.offlineStoreId)
      .filter(({ goods }) => goods.hjId === Number(data.shelfId))
      .filter(({ goods }) => !(Number(data.pjId) > 0) || levelOf(goods) === Number(data.pjId))
      .filter(({ goods }) => counted.has(goods.n000069) === (Number(data.status) === 100))
      .map(({ goods: one, jr }) => {
        const { large, small, size } = unitsOf(one)
        return {
          n000115Id: one.n000069,
          productName: one.name,
          norms: one.spec,
          positionCode: placeOf(one).place,
          inventoryNum: '',
          receiveNum: jr.sh || times(size, 2),
          ...counted.get(one.n000069),
          bigUnit: large,
          smallUnit: small,
          smallNum: size,
          bigNum: divide(one.stock, size),
        }
      }),
  )
  platform.on('offline/inventory/updateStreamRecord', ({ data }) => {
    needs(data, 'receiveNum')
    const one = stores.all.find(({ n000069 }) => n000069 === Number(data.n000115Id))
    const inventoryNum = Number(data.inventoryNum)
    if (!one || !(inventoryNum >= 0)) return refuse('清点数量有误')
    // The count replaces the stock instead of being added to it, and 0 is valid. A refused count
    // changes neither record.
    one.stock = inventoryNum
    counted.set(one.n000069, { inventoryNum, notes: data.notes ?? '' })
  })
}
