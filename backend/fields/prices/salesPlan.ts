import { today } from '@/common/period'
import { done, type Platform, paged } from '../../platform'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { isIn, listOf, sideBySide } from './specs'

/** How much of each goods is sold on a day. */
export default function salesPlan(platform: Platform) {
  const { shop } = platform
  const suppliers = supplierGoodsOf(platform)

  const plans = new Map<string, number>()
  platform.on('business/SalesPlan', call => {
    const { riqi, ssVal = '', state } = call.data
    return paged(
      shop.fresh
        .filter(({ shid, name }) => shid === Number(call.data.shId) && name.includes(ssVal))
        .filter(goods => isIn(state, goods.specs[0]!)),
      { pageNum: 1, pageSize: 10_000, ...call.data },
    ).map(({ mcid, name, specs: [spec] }) => {
      const planned = plans.get(`${riqi} ${mcid}`)
      const sold = riqi === today() ? mcid % 7 : 0
      return {
        cpId: mcid,
        cpName: name,
        kc: spec!.buhuo,
        kcShuZhi: spec!.buhuo,
        todaySellable: planned ?? '',
        todaySold: sold,
        kcDifference: planned === undefined ? '' : planned - sold - spec!.buhuo,
      }
    })
  })
  platform.on('business/SalesPlanSave', ({ data }) => {
    sideBySide(data.cpIds, data.drJhs, data.drYss, data.kcCs, data.kcSls)
    const wanted = listOf(data.drJhs)
    for (const [place, id] of listOf(data.cpIds).entries()) {
      suppliers.check(data.shId, suppliers.find(id))
      const key = `${data.riqi} ${id}`
      if (Number(wanted[place]) === -1) plans.delete(key)
      else plans.set(key, Number(wanted[place]))
    }
    return done('保存成功')
  })
}
