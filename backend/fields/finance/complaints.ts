/*
 * Reports after-sales cases to merchants: the cases for one arrival day, totals by small class,
 * the cases within a class, and a single case in full. A case carries no seller of its own, so
 * every selection goes from the case to its order line and from there to the goods. The two period
 * reports share the same selection and the same cost rule, so a class total matches the rows
 * listed under it.
 */
import type { Platform } from '../../platform'
import { type AfterSalesCase, afterSalesOf, parties } from '../../records/afterSales'
import { fullLines } from '../../records/cart'
import { customerShopsOf } from '../../records/customerShops'
import { smallClasses } from '../../records/goods'
import { sumOf } from '../../records/merchantParcels'
import { arrivalOf, merchantOf } from '../../records/orders'

const states = { 100: '已通过', 101: '待处理', 102: '已拒绝' }
/**
 * A refused case costs nothing, whatever was claimed: with tkje 12 it counts 0 in state 102 and 12
 * in states 100 and 101. Pending cases therefore already weigh on the totals.
 */
const costOf = ({ chulistate, tkje }: AfterSalesCase) => (chulistate === 102 ? 0 : tkje)

/** What merchants see of the complaints about their goods. */
export default function complaints(platform: Platform) {
  const records = afterSalesOf(platform)
  const customers = customerShopsOf(platform)
  const sellerOf = (one: AfterSalesCase) => records.lineOf(one.ddmxid).goods.shid
  // Without a usable shid the cases of all sellers come back.
  const of = (shid: unknown, cases = records.cases) =>
    cases.filter(one => !Number(shid) || sellerOf(one) === Number(shid))
  // Both ends are included. Cutting the submission time to its date matters for the last day:
  // '2030-05-31 14:00' would sort after '2030-05-31' and drop out.
  const between = (start: string, end: string, shid: unknown) =>
    of(shid).filter(({ submitted }) => {
      const day = submitted.slice(0, 10)
      return day >= start && day <= end
    })

  // Selects by the day the order arrives, not the day of the complaint, which the two reports
  // below use.
  platform.on('business/AfterSalesSummary', ({ data, member }) =>
    of(merchantOf(platform.shop, member, data.shId))
      .filter(({ ddmxid }) => arrivalOf(records.lineOf(ddmxid).order) === data.psRq)
      .map(one => {
        const customer = customers.find(one.htid)
        return {
          sqId: one.shouhouid,
          khMc: customer?.dpmc,
          lxDh: customer?.lxdh,
          cpName: records.lineOf(one.ddmxid).name,
          wtLx: records.problemText(one.wtlx),
          pcJe: one.tkje,
          zt: states[one.chulistate],
          sqSj: one.submitted,
        }
      }),
  )

  platform.on('business/AfterSalesSummaryReport', ({ data }) => {
    // The period limits the cases only; buyersOf goes through all orders of the shop, so khs is
    // not bound to these dates or to this merchant.
    const cases = between(data.ksSj, data.jsSj, data.shId)
    const classOf = (one: AfterSalesCase) => records.lineOf(one.ddmxid).goods.smallClass
    /** Who buys it, whether they complain or not. */
    const buyersOf = (xlId: number) =>
      new Set(
        platform.shop.orders
          .filter(({ lines }) =>
            fullLines(platform.shop, lines).some(({ goods }) => goods.smallClass === xlId),
          )
          .map(({ memberId }) => memberId),
      )
    // Only classes with at least one case get a row. The large class is the small class id without
    // its last digit, so 34 is looked up under 3; own.length counts refused cases too, though they
    // add 0 to je.
    return [...new Set(cases.map(classOf))].map(xlId => {
      const own = cases.filter(one => classOf(one) === xlId)
      return {
        xlId,
        xl: smallClasses(Math.floor(xlId / 10)).find(({ id }) => id === xlId)?.text,
        je: sumOf(own, costOf),
        ks: own.length,
        khs: buyersOf(xlId).size,
      }
    })
  })
  platform.on('business/AfterSalesDetailedReport', ({ data }) =>
    between(data.ksSj, data.jsSj, data.shId)
      .filter(one => records.lineOf(one.ddmxid).goods.smallClass === Number(data.xl))
      .map(one => {
        const { name, quantity, unit } = records.lineOf(one.ddmxid)
        return {
          sqId: one.shouhouid,
          cpName: name,
          ssLx: records.problemText(one.wtlx),
          xdGg: `${quantity}${unit}`,
          pcJe: costOf(one),
          yy: one.remark,
          clFs: states[one.chulistate],
        }
      }),
  )

  platform.on('business/AfterSalesDetailed', ({ data }) => {
    const one = records.find({ shouhouid: data.asid })
    const line = records.lineOf(one.ddmxid)
    const customer = customers.find(one.htid)
    // Only the first share is shown. A case without shares gives undefined here, and data3 becomes
    // null.
    const [share] = one.shares
    // Customer fields are read with ?. because the shop may not be found; the rest of the answer
    // is still sent.
    return {
      data1: {
        khMc: customer?.dpmc,
        khBm: `KH${one.htid}`,
        zs: line.order.lines.length,
        lxr: customer?.lxr,
        gjr: platform.members.find(({ ccno }) => ccno === customer?.ryId)?.uname,
        dzMs: customer?.shdz,
        clr: one.handler,
        clSj: one.handled,
      },
      data2: {
        cpName: line.name,
        je: line.paid,
        xdZsl: line.quantity,
        dw: line.unit,
        wtLx: records.problemText(one.wtlx),
        qwPc: records.claimText(one),
        pcSl: one.bili ? 1 : 0,
        pcJe: one.tkje,
        wtBz: one.remark,
        tp: one.tp,
        clFs: states[one.chulistate],
        sfQh: one.back ? '是' : '否',
        zr: parties.find(({ id }) => id === one.party)?.text ?? '',
      },
      data3: share ? { zrr: records.payerOf(one), je: share.amount } : null,
    }
  })
}
