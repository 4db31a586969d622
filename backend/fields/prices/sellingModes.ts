/*
 * Lets suppliers see how their goods are sold and ask for another way. The class calls give the
 * choices, ofClass narrows the goods to one merchant and class for both the counts and the detail
 * list, and the submit call writes the new mode straight into the object that modeOf returns. A
 * submitted mode applies at once, with no step of approval in between.
 */
import { type Call, done, needs, type Platform } from '../../platform'
import { smallClasses } from '../../records/goods'
import { merchantOf } from '../../records/orders'
import type { Goods } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { bigNames, listOf, sideBySide } from './specs'

/** Suppliers ask to sell by stock, openly or a fixed number. */
export default function sellingModes(platform: Platform) {
  const { shop } = platform
  const suppliers = supplierGoodsOf(platform)
  const modeOf = (goods: Goods) => suppliers.of(goods).selling

  platform.on('apply/sellApplyBigCategory', () => [
    { name: '长沙市' },
    [...new Set(shop.fresh.map(({ bigClass }) => bigClass))].map(id => ({
      id,
      name: bigNames.get(id),
    })),
  ])
  platform.on('apply/sellApplySmallCategory', ({ data }) =>
    smallClasses(Number(data.bigCateId)).map(({ id, text }) => ({ id, name: text })),
  )
  // The big class must match, while a small class left out or empty lets the whole big class
  // through.
  function ofClass({ data, member }: Call) {
    const merchant = merchantOf(shop, member, data.merchantId)
    return shop.fresh.filter(
      ({ shid, bigClass, smallClass }) =>
        shid === merchant &&
        bigClass === Number(data.bigCateId) &&
        (!data.smallCateId || smallClass === Number(data.smallCateId)),
    )
  }
  // Whole-number keys are walked in ascending order whatever order they are written in, so the
  // counts come as 1683, 1684, 1685.
  const modeNames: Record<number, string> = { 1684: '库存售卖', 1683: '敞开卖', 1685: '指定数量' }
  platform.on('apply/sellApplyClassifyNum', call =>
    Object.entries(modeNames).map(([id, text]) => ({
      id: Number(id),
      text,
      sl: ofClass(call).filter(goods => modeOf(goods).type === Number(id)).length,
    })),
  )
  platform.on('apply/sellApplyDetail', call => {
    const rows = ofClass(call)
      .filter(({ name }) => name.includes(call.data.keyword ?? ''))
      .filter(
        goods => !(call.data.sellType > 0) || modeOf(goods).type === Number(call.data.sellType),
      )
      .map(goods => ({ cpid: goods.mcid, name: goods.name, planPresale: 0, ...modeOf(goods) }))
    // The rows are a new array by now, so reversing them leaves the shop's own order alone.
    return Number(call.data.orderNum) === 2 ? rows.reverse() : rows
  })
  platform.on('apply/submitSellApply', ({ data }) => {
    needs(data, 'processId', 'type')
    // Row n of every list belongs to the same goods. Lists of unequal length are refused here,
    // before the first goods is changed.
    sideBySide(data.cpmcId, data.beforeWay, data.beforeNum, data.way, data.num, data.lowSellNum)
    const [ways, numbers, lows] = [data.way, data.num, data.lowSellNum].map(listOf)
    for (const [place, id] of listOf(data.cpmcId).entries()) {
      const goods = suppliers.find(id)
      Object.assign(modeOf(goods), {
        type: Number(ways![place]),
        specifyNum: Number(numbers![place]),
        lowSellNum: Number(lows![place]),
      })
      // Comes after the new mode is written, so the count works with that mode.
      suppliers.count(goods)
    }
    return done('申请已提交')
  })
}
