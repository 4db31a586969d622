/*
 * Answers read-only questions about one shop, found by its htid on each request: order totals,
 * paged orders, spending by class, contacts and notes. The figures are computed from the shop's
 * purchases every time and nothing is stored here. Purchases are expected newest first, because
 * the first one is taken as the latest order.
 */
import { divide, money, round, sum } from '@/common/amount'
import { shiftDays, toDate, today } from '@/common/period'
import { type Platform, paged, refuse } from '../../platform'
import { classTreeOf } from '../../records/classTree'
import { customerPoolOf, type Purchase } from '../../records/customerPool'

/**
 * Rounds the finished sum rather than each amount, so rounding differences don't pile up.
 */
const amountOf = (list: { amount: number }[]) => round(sum(list.map(({ amount }) => amount)))

/** One customer's shop as sales staff see it: how it orders, what it buys, who was in touch with it. */
export default function profile(platform: Platform) {
  const records = customerPoolOf(platform)
  const classes = classTreeOf(platform)
  const entryOf = (htid: unknown) => records.ofShop(htid) ?? refuse('没有这家店铺')

  platform.on('store/orderingSituation', ({ data }) => {
    const { shop } = entryOf(data.htid)
    const purchases = records.purchasesOf(shop)
    const month = purchases.filter(({ time }) => time > shiftDays(today(), -30))
    // Without purchases this is an empty string, and the && below then passes it on as wxdts
    // instead of a number of days.
    const last = purchases[0]?.time ?? ''
    return {
      dpmc: shop.dpmc,
      lxr: shop.lxr,
      lxdh: shop.lxdh,
      dz: shop.shdz,
      zxdcs: purchases.length,
      zje: amountOf(purchases),
      yxdcs: month.length,
      yje: amountOf(month),
      zjxdsj: last,
      wxdts: last && Math.floor((Date.now() - toDate(last).getTime()) / 86_400_000),
    }
  })

  // The phone belongs to the shop rather than the purchase, so it is bound first and the returned
  // function fits map.
  const order = (lxdh: string) => (purchase: Purchase) => ({
    xdsj: purchase.time,
    je: purchase.amount,
    lxdh,
    spmx: purchase.lines.map(({ name, spec, num, amount }) => ({
      mc: name,
      guige: spec,
      sl: num,
      je: amount,
    })),
  })
  platform.on('store/recordOfLast7Orders', ({ data }) => {
    const { shop } = entryOf(data.htid)
    return paged(records.purchasesOf(shop), data).map(order(shop.lxdh))
  })

  platform.on('store/purchaseCategory', ({ data }) => {
    const lines = records.purchasesOf(entryOf(data.htid).shop).flatMap(purchase => purchase.lines)
    // Each purchased mcid must be present in the shop's goods, because the lookup result is read
    // without a check.
    const classOf = ({ mcid }: { mcid: number }) =>
      classes.nameOf(platform.shop.goods.find(one => one.mcid === mcid)!.smallClass)
    // Sorting happens on the plain numbers, before money is applied. The share is measured against
    // all lines, so 30 out of 120 is divide(30, 120).
    return [...new Set(lines.map(classOf))]
      .map(mc => ({ mc, amount: amountOf(lines.filter(line => classOf(line) === mc)) }))
      .sort((a, b) => b.amount - a.amount)
      .map(({ mc, amount }) => ({ mc, je: money(amount), zb: divide(amount, amountOf(lines)) }))
  })

  platform.on('store/contactRecords', ({ data }) => entryOf(data.htid).contacts)
  platform.on('drainage/getBeiZhu', ({ data }) => entryOf(data.htid).notes)
}
