/*
 * Adds up after-sales cases by shop, by month and by a period that the caller chooses. Money is
 * counted from passed cases only, while the numbers of cases include open and rejected ones, so
 * the two don't describe the same set. The monthly figures add the complaints of stores, which
 * have records of their own, and narrow everything to a supplier's goods when a supplier asks.
 * Orders, cases and coupons of a period are selected in one place, `period`, on which the three
 * complaint handlers build.
 */
import { divide, round, sum, times } from '@/common/amount'
import type { Call, Platform } from '../../platform'
import { type AfterSalesCase, afterSalesOf, parties } from '../../records/afterSales'
import { customerShopsOf } from '../../records/customerShops'
import { storeCasesOf, storeProblems } from '../../records/storeCases'

/** What the cases of a shop or of a month come to. */
export default function figures(platform: Platform) {
  const records = afterSalesOf(platform)
  const { lineOf, problemText } = records
  const customers = customerShopsOf(platform)
  const passed = (cases: AfterSalesCase[]) => cases.filter(({ chulistate }) => chulistate === 100)
  // Open and rejected cases may carry a `tkje`, too; `passed` keeps it out of the sum.
  const paid = (cases: AfterSalesCase[]) => round(sum(passed(cases).map(({ tkje }) => tkje)))
  // Ids may come as text and are turned into numbers; one that isn't a number becomes NaN and
  // matches no case.
  const ofShop = (htid: unknown) => records.cases.filter(one => one.htid === Number(htid))

  // `shtc` counts open cases as well and can exceed `tg` plus `wtg`: of five cases with two passed
  // and one rejected, two are still open. Parties that bear nothing are left out of `zrr`.
  platform.on('store/afterSalesRecords', ({ data }) => {
    const cases = ofShop(data.htid)
    return {
      shtc: cases.length,
      tg: passed(cases).length,
      wtg: cases.filter(({ chulistate }) => chulistate === 102).length,
      ljpf: paid(cases),
      zrr: parties
        .map(({ id, text }) => ({ mc: text, je: paid(cases.filter(({ party }) => party === id)) }))
        .filter(({ je }) => je)
        .map(({ mc, je }) => ({ mc, pfmx: [{ lx: '退款', je }] })),
      shjlmx: cases.map(one => {
        const line = lineOf(one.ddmxid)
        return {
          sj: one.submitted,
          spmc: line.name,
          guige: line.size,
          danjia: line.price,
          zl: `${round(times(line.quantity, one.bili, 0.01))}${line.unit}`,
          bcbl: one.bili,
          tkje: one.tkje,
          chuliren: one.handler || '—',
          zerenren: records.payerOf(one) ?? '—',
          shzt: one.chulistate,
          shyy: one.remark,
        }
      }),
    }
  })

  /** Suppliers see what is about their own goods. */
  const isFor = ({ member }: Call, { shid }: { shid: number }) =>
    !member.gysId || member.gysId === shid
  // `date` is the beginning of a time, such as '2026-03' for a month. A missing one becomes the
  // text 'undefined', with which no time begins.
  const inMonth = (call: Call) =>
    records.cases.filter(
      ({ submitted, ddmxid }) =>
        submitted.startsWith(String(call.data.date)) && isFor(call, lineOf(ddmxid).goods),
    )
  // `ofStores` is declared further down as a constant. That works because the handler runs only
  // once `figures` has finished.
  platform.on('offline/afterSales/byMonth', call => {
    const cases = inMonth(call)
    // Complaints of stores raise the number but not the money, since they are reported as
    // undecided.
    return [{ num: cases.length + ofStores(call).length, money: paid(cases) }]
  })
  /** What the stores have complained of is not decided yet. */
  const ofStores = (call: Call) =>
    storeCasesOf(platform)
      .filter(
        ({ submitTime, line }) =>
          submitTime.startsWith(String(call.data.date)) && isFor(call, line.goods),
      )
      .map(({ line, problemType, submitTime: time, refundAmount: amount, notes: remark, img }) => ({
        productName: line.goods.name,
        time,
        amount,
        state: 101,
        remark,
        img,
        problem: storeProblems.find(({ ID }) => ID === problemType)?.TEXT ?? '',
      }))
  // Brings both sources into the same fields, stores first, and searches the goods' names only
  // after that, so the keyword applies to both.
  platform.on('offline/afterSales/byMonthDetail', call =>
    [
      ...ofStores(call),
      ...inMonth(call).map(one => ({
        productName: lineOf(one.ddmxid).name,
        time: one.submitted,
        problem: problemText(one.wtlx),
        amount: one.tkje,
        state: one.chulistate,
        remark: one.remark,
        img: one.tp,
      })),
    ].filter(({ productName }) => productName.includes(call.data.keyword ?? '')),
  )

  // The complaints of a restaurant.
  const period = (data: Record<string, string>) => {
    // Compares texts, with both ends included. An end given as a bare day would leave out the
    // times on that day, because '2026-03-14 09:00' sorts after '2026-03-14'.
    const isIn = (time: string) => data.kaishishijian! <= time && time <= data.jieshushijian!
    // Coupons belong to members, not to restaurants, so the way to them leads through the
    // bindings, of which only current ones count.
    const buyers = customers.bindings
      .filter(({ htid, current }) => htid === Number(data.htid) && current)
      .map(({ memberId }) => memberId)
    // Each kind goes by its own time: orders by when they were placed, coupons by when they were
    // issued, cases by when they were submitted. A case can thus fall into the period while its
    // order doesn't.
    return {
      orders: records.arrivedOrders(Number(data.htid)).filter(({ placed }) => isIn(placed)),
      coupons: platform.shop.coupons.filter(
        ({ memberId, issued }) =>
          issued?.compensation && buyers.includes(memberId) && isIn(issued.time),
      ),
      cases: ofShop(data.htid).filter(({ submitted }) => isIn(submitted)),
    }
  }
  platform.on('kefushouhou/kesufenxikhxx', ({ data }) => {
    const { orders, cases, coupons } = period(data)
    // Used for the average as well: 300 over four orders gives 75.
    const ordered = round(sum(orders.map(({ amount }) => amount)))
    return {
      dpmc: customers.find(data.htid)?.dpmc ?? '',
      xiadanzongjine: ordered,
      xiadanzongcishu: orders.length,
      pingjunje: round(divide(ordered, orders.length)),
      peichangzongjine: paid(cases),
      buquanjine: round(sum(coupons.map(({ amount }) => amount))),
      tousuzongcishu: cases.length,
    }
  })
  // One row for each case, so a problem that occurs three times is listed three times.
  platform.on('kefushouhou/kesufenxiqtxx', ({ data }) =>
    period(data).cases.map(({ wtlx, ddmxid }) => ({
      type: '客诉类别',
      neirong: `${problemText(wtlx)}：${lineOf(ddmxid).name}`,
    })),
  )
  platform.on('kefushouhou/kesumingxi', ({ data }) => {
    // The filters on type, party and `dlid` apply to the cases alone. `xiadanzongjine` repeats the
    // total of all the period's orders in each row, whatever is filtered, whereas `zhifujine` is
    // the amount of the case's own line.
    const { orders, cases } = period(data)
    return {
      dict_list: [
        { title: '商品', value: 'cpmc' },
        { title: '问题类型', value: 'wtlx' },
        { title: '投诉时间', value: 'sj' },
        { title: '说明', value: 'beizhu' },
        { title: '赔偿金额', value: 'peichangzongjine' },
      ],
      data_list: cases
        .filter(({ wtlx }) => !data.wtlx || wtlx === Number(data.wtlx))
        .filter(({ party }) => !data.gangweiid || party === Number(data.gangweiid))
        .map(one => ({ one, line: lineOf(one.ddmxid) }))
        .filter(({ line }) => !data.dlid || line.dlid === Number(data.dlid))
        .map(({ one, line }) => ({
          cpmc: line.name,
          wtlx: problemText(one.wtlx),
          sj: one.submitted,
          beizhu: one.remark,
          peichangzongjine: one.chulistate === 100 ? one.tkje : 0,
          xiadanzongjine: round(sum(orders.map(({ amount }) => amount))),
          zhifujine: line.paid,
        })),
    }
  })
}
