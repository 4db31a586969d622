/*
 * Compares what suppliers plan to sell on a day with what is sold and in stock, and saves those
 * plans. Plans are kept per goods in a map from day to number, which the list reads and the save
 * writes. Goods with a plan are counted again each morning, and also at once when today's plan
 * changes.
 */
import { today } from '@/common/period'
import { done, type Platform, paged } from '../../platform'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { isIn, listOf, sideBySide } from './specs'

/** How much of each goods is sold on a day. */
export default function salesPlan(platform: Platform) {
  const { shop } = platform
  const suppliers = supplierGoodsOf(platform)
  platform.eachMorning(() => {
    for (const goods of shop.fresh) if (suppliers.of(goods).plans.size) suppliers.count(goods)
  })
  platform.on('business/SalesPlan', call => {
    const { riqi, ssVal = '', state } = call.data
    // The call's own page values are spread last and win; without them the first 10,000 goods come
    // back.
    return paged(
      shop.fresh
        .filter(({ shid, name }) => shid === Number(call.data.shId) && name.includes(ssVal))
        .filter(goods => isIn(state, goods.specs[0]!)),
      { pageNum: 1, pageSize: 10_000, ...call.data },
    ).map(goods => {
      const planned = suppliers.of(goods).plans.get(riqi)
      const [sold, stock] = [suppliers.soldOn(goods, riqi), suppliers.stockOf(goods)]
      // With 50 planned, 20 sold and 25 in stock the difference is 5. Without a plan it stays
      // empty, whereas a plan of 0 is a real number.
      return {
        cpId: goods.mcid,
        cpName: goods.name,
        kc: stock,
        kcShuZhi: stock,
        todaySellable: planned ?? '',
        todaySold: sold,
        kcDifference: planned === undefined ? '' : planned - sold - stock,
      }
    })
  })
  platform.on('business/SalesPlanSave', ({ data }) => {
    sideBySide(data.cpIds, data.drJhs, data.drYss, data.kcCs, data.kcSls)
    const wanted = listOf(data.drJhs)
    for (const [place, id] of listOf(data.cpIds).entries()) {
      const goods = suppliers.find(id)
      suppliers.check(data.shId, goods)
      const { plans } = suppliers.of(goods)
      // Sending -1 removes the plan for that day.
      if (Number(wanted[place]) === -1) plans.delete(data.riqi)
      else plans.set(data.riqi, Number(wanted[place]))
      // Counted anew, what is sold by number would begin from the start.
      if (data.riqi === today()) suppliers.count(goods)
    }
    return done('保存成功')
  })
}
