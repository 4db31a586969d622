/*
 * Lists the day's deliveries, books what was received into provincial stock, sums progress per
 * merchant, and supplies weights for sorting meat. Delivery lines are created the first time a day
 * is asked for and then stay in one shared array, where confirmations change them in place. Both
 * ways of confirming go through take, which keeps stock and line in step. A line can be confirmed
 * only after its day has been listed, because the lookup searches that array alone.
 */
import { shiftDays, today } from '@/common/period'
import { done, needs, type Platform, refuse } from '../../platform'
import { PROVINCIAL, type StockedGoods, stockOf } from '../../records/stock'

/** What a merchant delivers to the warehouse against one purchase. */
interface ReceiptLine {
  receivingGoodId: number
  day: string
  goods: StockedGoods
  planned: number
  supplied: number
  /**
   * An empty string until the goods are received, as are net and gross, so that 0 remains a real
   * amount.
   */
  received: number | ''
  net: number | ''
  gross: number | ''
  done: boolean
}

/**
 * The target value that asks for received lines; another nonzero number asks for open ones, and 0
 * or nothing for both.
 */
const DONE = 2

/** Purchased goods come to the warehouse, and meat is weighed for its customers. */
export default function receipts(platform: Platform) {
  const stock = stockOf(platform)
  const lines: ReceiptLine[] = []
  const merchant = ({ shid }: StockedGoods) =>
    platform.shop.shops.find(one => one.shid === shid)!.name

  /** Each day brings its deliveries when it is first asked for. */
  function ofDay(day: string) {
    // The day of the month picks every 23rd product: day 25 leaves 2, so positions 2, 25, 48 and
    // so on. Days 1 and 24 bring the same goods.
    if (!lines.some(line => line.day === day))
      for (const [place, goods] of stock
        .in(PROVINCIAL)
        .filter((_, place) => place % 23 === Number(day.slice(-2)) % 23)
        .entries()) {
        // Position 2 gives 20 planned and 18 supplied; position 5 gives 35.5 for both.
        const planned = 10 + (place % 6) * 5 + (place % 4 === 1 ? 0.5 : 0)
        const supplied = planned - (place % 5 === 2 ? 2 : 0)
        // Every fourth line starts out received, without a stock change being made for it here.
        const done = place % 4 === 3
        const received = done ? supplied : ''
        lines.push({
          receivingGoodId: 310_001 + lines.length,
          day,
          goods,
          planned,
          supplied,
          received,
          net: received,
          gross: received,
          done,
        })
      }
    return lines.filter(line => line.day === day)
  }
  const find = (id: unknown) =>
    lines.find(({ receivingGoodId }) => receivingGoodId === Number(id)) ?? refuse('没有这条收货')
  function take(line: ReceiptLine, received: number, name: string) {
    // Only the difference reaches stock, so a line can be confirmed again with a corrected amount:
    // from 20 to 18 books -2.
    const before = line.done ? Number(line.received) : 0
    stock.change(line.goods, received - before, '入库', name)
    Object.assign(line, { received, net: received, gross: received, done: true })
  }

  const PER_WEIGHT = 1
  platform.on('receivegoods/getinitreceivegoodsinfo', ({ data }) => {
    needs(data, 'operuserId')
    return ofDay(data.startTime)
      .filter(({ done }) => !Number(data.target) || done === (Number(data.target) === DONE))
      .filter(({ goods }) => !data.bigClassId || goods.bigClass === Number(data.bigClassId))
      .filter(({ goods }) => !data.distributorName || merchant(goods) === data.distributorName)
      .filter(({ goods }) => goods.name.includes(data.productName ?? ''))
      .map(({ receivingGoodId, goods, planned, supplied, received, net, gross }) => ({
        receivingGoodId,
        purchaseId: receivingGoodId + 5000,
        distributorName: merchant(goods),
        productName: goods.name,
        unitsName: goods.spec,
        purchaseNum: planned,
        distributorNum: supplied,
        actualNum: received,
        netWeight: net,
        grossWeight: gross,
        overlay: goods.smallUnit === '斤' ? PER_WEIGHT : 0,
      }))
  })
  platform.on('receivegoods/singlereceGoodsconfirm', ({ data, member }) => {
    needs(data, 'purchaseId', 'distributorNum')
    const line = find(data.receivingGoodId)
    take(line, Number(data.actualNum), member.uname)
    // Must follow take, which sets both weights to the received amount. An empty weight stays
    // empty instead of turning into 0.
    line.net = data.netWeight && Number(data.netWeight)
    line.gross = data.grossWeight && Number(data.grossWeight)
    return done('保存成功')
  })
  platform.on('receivegoods/receivegoodsconfirm', ({ data, member }) => {
    // Every id is looked up and checked before the first line is taken, so a refusal books
    // nothing.
    const wanted = String(data.receivingGoodIds).split(',').map(find)
    const over = wanted.find(({ done }) => done)
    if (over) refuse(`${over.goods.name}已收货`)
    // An open line is booked with the supplied amount. An id given twice moves stock by 0 the
    // second time.
    for (const line of wanted)
      take(line, line.received === '' ? line.supplied : line.received, member.uname)
  })
  platform.on('receivegoods/getservideptreceivegoods', () => {
    const all = ofDay(today())
    return [...new Set(all.map(({ goods }) => merchant(goods)))].map(distributorName => {
      const own = all.filter(({ goods }) => merchant(goods) === distributorName)
      const done = own.filter(line => line.done)
      // The expected weight adds up what was supplied, while the received weight adds net, where
      // an empty one counts as 0.
      const weigh = (some: ReceiptLine[]) => some.reduce((sum, { supplied }) => sum + supplied, 0)
      return {
        distributorName,
        allproduct: own.length,
        receiveProduct: done.length,
        allReceiveWeight: weigh(own),
        receiveWeight: done.reduce((sum, { net }) => sum + Number(net), 0),
      }
    })
  })

  platform.on('meatAndPoultrySorting/selectPsrq', () => shiftDays(today(), 1))
  platform.on('meatAndPoultrySorting/meatAndPoultrySorting', ({ data }) => {
    // The day of the month is the starting position: a date ending in 05 takes the merchant's
    // goods 5 to 12, counted from 0.
    const start = Number(String(data.psRq).slice(-2))
    const goods = stock
      .in(PROVINCIAL)
      .filter(({ shid }) => shid === Number(data.shId))
      .slice(start, start + 8)
    // Products get one to four portions by position: the second has two, 4.2 and 5.7, which total
    // 9.9.
    const weights = goods.flatMap(({ cphtid, name }, place) =>
      Array.from({ length: 1 + (place % 4) }, (_, index) => ({
        cpId: cphtid,
        cpName: name,
        zl: 3.2 + index * 1.5 + place,
      })),
    )
    // Totals are rounded to one decimal, since adding such fractions leaves floating-point
    // residue.
    return {
      selectSummaryVos: goods.map(({ cphtid, name, smallUnit }) => ({
        cpId: cphtid,
        cpName: name,
        dw: smallUnit,
        zzl:
          Math.round(
            10 * weights.reduce((sum, one) => sum + (one.cpId === cphtid ? one.zl : 0), 0),
          ) / 10,
      })),
      selectDetailedVos: weights,
    }
  })
}
