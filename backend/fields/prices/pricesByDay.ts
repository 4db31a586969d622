/*
 * Answers suppliers' price lists for a chosen day by setting today's figures from the price lines
 * beside the change scheduled for that day. The specs helper finds the goods and spec behind a
 * line, and the terms of that spec hold its scheduled changes. Another call takes a scheduled
 * change out again, and a third works out a price from a number and a count.
 */
import { done, type Platform, refuse } from '../../platform'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { priceLines } from './priceLines'
import { round, specsOf } from './specs'

/** Prices for a day to come. */
export default function pricesByDay(platform: Platform) {
  const { find } = specsOf(platform)
  const entries = priceLines(platform)
  const terms = priceTerms(platform)
  const suppliers = supplierGoodsOf(platform)

  platform.on('business/productpricelistnewRiqi240513', call => {
    const { riqi, tjstate } = call.data
    // At most one change is taken per spec, the first in its list whose day equals the asked one
    // as text.
    const changeOf = (goods: Goods, spec: Spec) =>
      terms.of(goods, spec).scheduled.find(change => change.riqi === riqi)
    return entries(call, terms.booked(riqi, tjstate)).map(lines => ({
      mcid: lines[0]!.mcid,
      name: lines[0]!.name,
      priceVoRiqiList: lines.map(one => {
        const { goods, spec } = find(one.cphtid)
        const change = changeOf(goods, spec)
        return {
          cphtid: one.cphtid,
          mcid: one.mcid,
          name: one.name,
          mfname: one.mfname,
          jishu: one.jishu,
          state: one.state,
          jiesuanjia: one.jiesuanjia,
          ydyuanjia: one.ydyuanjia,
          ydvipPrice: one.ydvipPrice,
          ghjiesuanjia: change?.jsjs || '',
          ghydyuanjia: change?.yuanjia || '',
          ghydvipPrice: change?.vip || '',
          n0000135id: change?.id ?? '',
        }
      }),
    }))
  })
  platform.on('business/findvippirce', ({ data }) => {
    suppliers.find(data.n15146)
    // A price of 10 gives 11.2. The count must be above zero but does not change the result, and
    // text that is no number is refused too.
    return Number(data.num) > 0 ? round(Number(data.price) * 1.12) : refuse('请输入正确的数量')
  })
  platform.on('business/productpricedoriqiDelete', ({ data }) => {
    for (const goods of suppliers.own(data.shid))
      for (const spec of goods.specs) {
        const held = terms.of(goods, spec)
        held.scheduled = held.scheduled.filter(({ id }) => id !== Number(data.n000135id))
      }
    return done('删除成功')
  })
}
