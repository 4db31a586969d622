/*
 * Registers what buyers use to claim for delivered goods and what is read about orders and their
 * cases. The handlers share the records of `afterSalesOf(platform)`, so a claim opened by
 * 'shouhoumk/shouhoutj' shows up in the lists of the others. A case holds little about its goods;
 * `lineOf` leads from its `ddmxid` to the order line with name, price and quantity. Buyers'
 * handlers select by the caller's `memberId`, while those that start from an order call
 * `readableOrder` with the call. Times are texts that begin with the day, so days and months are
 * compared as prefixes.
 */
import { round, sum, times } from '@/common/amount'
import { today } from '@/common/period'
import { compensation, isByPieces } from '@/fields/aftersales/compensation'
import { body, needs, type Platform, refuse } from '../../platform'
import { type AfterSalesCase, afterSalesOf } from '../../records/afterSales'
import { ordersOf, readableOrder } from '../../records/orders'

/**
 * The rows go into `list` beside `code`, not into `data`.
 */
const list = (rows: unknown[]) => body({ code: 200, msg: '', list: rows })
const states = { 100: '已通过', 101: '处理中', 102: '已驳回' }

/** What buyers apply for after their goods have arrived, and what staff read of the same orders. */
export default function applications(platform: Platform) {
  const { shop } = platform
  const records = afterSalesOf(platform)
  const { lineOf, linesOf, caseOf, problems, excluded } = records

  // 101 marks the problem types found in `excluded.types` and 100 the rest, the same two numbers
  // that 'shouhoumk/shouhoutj' passes on as `typeDoubles`.
  platform.on('shouhoumk/problem', () =>
    list(
      problems.map(([ID, TEXT]) => ({ ID, TEXT, isShuangbu: excluded.types.has(ID) ? 101 : 100 })),
    ),
  )

  // Narrows the caller's orders of one shop to the lines that are still in time and not claimed
  // yet, then drops orders left without lines. Count and amount are taken after that, so they
  // cover the remaining lines only: three lines, one of them claimed, give a `cpsl` of 2. The time
  // of delivery is the last entry of the timeline, which therefore must not be empty.
  platform.on('shouhoumk/AvailableApplyAftersales', ({ data, member }) =>
    ordersOf(shop, member.memberId)
      .filter(order => order.hyid === 1 && records.htidOf(order) === Number(data.htid))
      .map(order => ({
        xdsj: order.placed,
        children: linesOf(order)
          .filter(line => records.isInTime(line) && !records.isClaimed(line.ddmxid))
          .map(({ goods, name, size, price, portions, unit, quantity, paid, coupon, ...line }) => ({
            ddid: line.ddid,
            ddmxid: line.ddmxid,
            dlid: line.dlid,
            xlid: line.xlid,
            cpmc: name,
            tupian: goods.img,
            shoumaiguige: size,
            danjia: price,
            fenshu: portions,
            danwei: unit,
            xiadanliang: quantity,
            shifujine: paid,
            youhuiquanjine: coupon,
            peisongshijian: order.timeline.at(-1)!.time,
            isShuangbu: line.isShuangbu,
          })),
      }))
      .filter(({ children }) => children.length)
      .map(order => ({
        ...order,
        cpsl: order.children.length,
        je: sum(order.children.map(({ shifujine }) => shifujine)),
      })),
  )

  // One case as its buyer sees it. The weight is quantity × share in percent × 0.01 × the factor
  // of the case: 20 ordered at 50 percent with a factor of 1 make 10.
  const record = (one: AfterSalesCase) => {
    const line = lineOf(one.ddmxid)
    return {
      ddid: one.ddid,
      shid: line.goods.shid,
      tupian: line.goods.img,
      cpmc: line.name,
      shouhoutype: records.problemText(one.wtlx),
      shoumaiguige: line.size,
      danjia: line.price,
      fenshu: line.portions,
      shifujine: line.paid,
      chulistate: states[one.chulistate],
      shouhoubili: one.bili,
      shouhouzhongliang: round(times(line.quantity, one.bili, 0.01, records.factorOf(one))),
      beizhu: one.remark,
      shouhoutupian: one.tp,
      tuikuanjine: one.tkje,
    }
  }
  platform.on('shouhoumk/ProcessedCustomerSalesInfo', ({ data, member }) => {
    // Several states may come at once, joined by commas: '100,102' asks for passed and rejected
    // cases.
    const wanted = String(data.type).split(',')
    const own = records.cases
      .filter(one => one.memberId === member.memberId && one.htid === Number(data.htid))
      .filter(({ chulistate }) => wanted.includes(String(chulistate)))
    // The first ten characters are the day, and the set leaves each day once. Sorting them as text
    // gives the order of time because year, month and day stand in this sequence; reversed, the
    // newest day comes first.
    const days = [...new Set(own.map(({ submitted }) => submitted.slice(0, 10)))].sort().reverse()
    return days.map(shijian => ({
      shijian,
      children: own.filter(({ submitted }) => submitted.startsWith(shijian)).map(record),
    }))
  })

  // Checks the owner, the shop, the time limit and the block in this order, and opens the case
  // only when all four have passed, so a refused claim leaves nothing behind.
  platform.on('shouhoumk/shouhoutj', ({ data, member }) => {
    needs(data, 'czlx', 'tkfs', 'dlid', 'dw', 'pssj', 'xlid', 'yddz', 'yhqje', 'yje')
    const line = lineOf(data.ddmx, data.ddid)
    if (line.order.memberId !== member.memberId) refuse('没有这个订单商品')
    // `htid1` has precedence when it is sent. If neither field comes, `Number` yields NaN, which
    // equals no shop, and the claim is refused.
    if (line.htid !== Number('htid1' in data ? data.htid1 : data.htid)) refuse('没有这家店铺的订单')
    if (!records.isInTime(line)) refuse('已超过售后申请时间')
    if (records.blocked.has(line.htid)) refuse('当前店铺不能申请售后，请联系客服')
    const claim = { ddmxid: line.ddmxid, wtlx: Number(data.wtlx), bili: Number(data.bili) }
    // From an order's line no amount is sent: it is what the buyer was shown.
    const { xlid, pinji, quantity: ordered, paid } = line
    const { wtlx: type, bili: share } = claim
    // `compensation` gets both flags as 101 or 100: one worked out from the problem type, the
    // other taken from the line as it stands.
    const flags = {
      typeDoubles: excluded.types.has(type) ? 101 : 100,
      lineDoubles: line.isShuangbu,
    }
    const claimed = { type, share, ordered, paid, xlid, pinji, ...flags }
    // Serves only when the call brings no `tuikuanjine`. The `??` below lets a sent 0 stand as the
    // amount.
    const worth = compensation('orderLine', claimed).refund
    const { lsh } = records.open({
      ...claim,
      remark: data.wtbz,
      tp: data.tp,
      tkje: Number(data.tuikuanjine ?? worth),
    })
    return body({ code: 200, msg: '提交成功', lsh })
  })

  platform.on('shouhoumk/shouhoudd', call => {
    // Reads the order through the call rather than straight from the shop, so that `readableOrder`
    // can judge by who is asking.
    const order = readableOrder(shop, call, call.data.ddid)
    return list([
      {
        xdsj: order.placed,
        spsl: order.lines.length,
        xdje: order.amount,
        baoyoufei: 0,
        xuanchuan: '业务员 彭宇',
        psr: platform.member('driver').uname,
        psrdh: platform.member('driver').phone,
        psrq: order.timeline.at(-1)!.time.slice(0, 10),
        remark: order.remark,
      },
    ])
  })
  platform.on('shouhoumk/shouhouddmx', call => {
    const order = readableOrder(shop, call, call.data.ddid)
    // The cases of the order's buyer across all orders, in whatever state; the two counters of
    // each row draw on them.
    const past = records.cases.filter(({ memberId }) => memberId === order.memberId)
    const day = today()
    return list(
      linesOf(order).map(line => {
        // Undefined for a line without a case: the state is then left blank, and the three ids
        // drop out of the JSON.
        const one = caseOf(line.ddmxid)
        // Compared by name, since each order has line ids of its own and the same goods bought
        // twice would not meet otherwise. From these, `dtcs` counts today's and `bycs` this
        // month's: on 2026-03-14 the prefixes are '2026-03-14' and '2026-03'. The line's own case
        // counts, too.
        const ofGoods = past.filter(({ ddmxid }) => lineOf(ddmxid).name === line.name)
        const seller = shop.shops.find(({ shid }) => shid === line.goods.shid)
        return {
          ddid: line.ddid,
          ddmxid: line.ddmxid,
          cpmc: line.name,
          mfsl: round(line.quantity / line.portions),
          dw: line.unit,
          fenshu: line.portions,
          danjia: line.price,
          zhehoujine: line.price,
          jine: line.paid,
          chulizt: one?.chulistate ?? '',
          zbid: one?.shouhouid,
          mxid: one?.shouhoumxid,
          lsh: one?.lsh,
          dtcs: ofGoods.filter(({ submitted }) => submitted.startsWith(day)).length,
          bycs: ofGoods.filter(({ submitted }) => submitted.startsWith(day.slice(0, 7))).length,
          shName: seller?.name,
          shDianhua: seller?.phone,
        }
      }),
    )
  })
  platform.on('shouhoumk/shouhoucp', call => {
    const line = lineOf(call.data.ddmx)
    // The call names just the line, so the order comes from there. The result isn't used; the step
    // is there for the check of who is asking.
    readableOrder(shop, call, line.ddid)
    return list([
      {
        ddid: line.ddid,
        ddmxid: line.ddmxid,
        htid: line.htid,
        xlid: line.xlid,
        pinji: line.pinji,
        xiadanliang: line.quantity,
        ddw: line.unit,
        jine: line.paid,
        youhuijine: line.coupon,
        psrq: line.order.timeline.at(-1)!.time.slice(0, 10),
      },
    ])
  })

  platform.on('shouhoumk/yichulixq', call => {
    const { data } = call
    readableOrder(shop, call, data.ddid)
    // The decided cases of one order and one seller: anything but 101. One order can hold goods of
    // several sellers, hence the comparison with the goods' `shid`.
    const closed = records.cases.filter(
      ({ ddid, ddmxid, chulistate }) =>
        ddid === Number(data.ddid) &&
        chulistate !== 101 &&
        lineOf(ddmxid).goods.shid === Number(data.shid),
    )
    return list(
      closed.map(one => {
        // By weight, a line of 30 for which 90 was paid gives, at 20 percent, a quantity of 6 and
        // an amount of 18. By pieces, the quantity stays blank and the amount is the case's own
        // `tkje`. `tuikuan` is `tkje` in both ways, but 0 unless the case has passed.
        const line = lineOf(one.ddmxid)
        // Nobody knows what a piece weighs.
        const pieces = isByPieces(one.wtlx)
        return {
          cpmc: line.name,
          chulistate: one.chulistate,
          jine: line.paid,
          yhqje: line.coupon,
          shuliang: pieces ? `${line.quantity}${line.unit}` : line.quantity,
          gg: pieces ? '' : line.unit,
          wtlx: records.problemText(one.wtlx),
          qiwangpeichangbili: records.claimText(one),
          peichangshuliang: pieces ? '' : round(times(line.quantity, one.bili, 0.01)),
          peichanjine: pieces ? one.tkje : round(times(line.paid, one.bili, 0.01)),
          wentibz: one.remark,
          tuikuan: one.chulistate === 100 ? one.tkje : 0,
          chulifangshi: one.chulistate === 100 ? '退款' : '',
          psr: platform.member('driver').uname,
          chuliren: one.handler,
          chulishijian: one.handled,
        }
      }),
    )
  })
}
