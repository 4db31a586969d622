/*
 * Turns price calls into new prices, at once or as a change booked for a day. Either way a price
 * ends up in terms.settle, for what the supplier is paid, or in sellAt, for what buyers pay.
 * Booked changes wait in held.scheduled until bringIn applies and removes them: each morning,
 * early when a call asks for tomorrow's changes, or right after booking when the day is today or
 * past. The remaining calls set flags on the same held terms.
 */
import { dateText, today } from '@/common/period'
import { done, type Platform, refuse } from '../../platform'
import { goodsTermsOf } from '../../records/goodsTerms'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { storeGoodsOf } from '../../records/storeGoods'
import { listOf, round, sideBySide, specsOf } from './specs'

/** Prices and ways to sell that a supplier changes, at once or from tomorrow on. */
export default function priceChanges(platform: Platform) {
  const { shop } = platform
  const { find, findOwn, unitsOf } = specsOf(platform)
  const terms = priceTerms(platform)
  const stores = storeGoodsOf(platform)

  /** What members, or all others, pay for a spec: in the stores, too. */
  function sellAt(
    kind: 'member' | 'original',
    price: number,
    goods: Goods,
    spec: Spec,
    who: string,
  ) {
    // The old prices must be read first, because the next line overwrites one of them and the note
    // needs them. A price arrives for the whole spec and is kept per unit in thousandths: 30 for 5
    // units becomes 6000. Each store gets its own figure, the price divided by unitsOf: 6 where
    // that is 5, 30 where it is 1.
    const before = terms.pricesOf(goods, spec)
    spec.prices[kind] = (price * 1000) / spec.units
    if (kind === 'member') delete spec.usual
    terms.note(goods, spec, kind, before, who)
    for (const one of stores.everywhere(spec.cphtid)) one[kind] = round(price / unitsOf(one))
  }
  /** What is booked for a day, or for one before it, comes into force. */
  function bringIn(day: string) {
    for (const goods of shop.fresh)
      for (const spec of goods.specs) {
        const held = terms.of(goods, spec)
        const due = held.scheduled.filter(({ riqi }) => riqi <= day)
        // Due changes leave the schedule before they are applied, so a second run for the same day
        // finds nothing to repeat.
        held.scheduled = held.scheduled.filter(change => !due.includes(change))
        // Oldest first, so the latest day wins when two due changes set the same price.
        for (const { jsjs, yuanjia, vip, by } of due.sort((a, b) => a.riqi.localeCompare(b.riqi))) {
          // A price of 0 leaves the present one alone: a change with 20, 0 and 30 settles at 20,
          // keeps the original price and sets the member price to 30.
          if (jsjs) terms.settle(goods, spec, jsjs, by)
          if (vip) sellAt('member', vip, goods, spec, by)
          if (yuanjia) sellAt('original', yuanjia, goods, spec, by)
        }
      }
  }
  platform.eachMorning(() => bringIn(today()))

  /** Prices that count from tomorrow on wait until then. */
  const tomorrow = () => dateText(Date.now() + 86_400_000)
  // Counts goods, not specs: one with two booked specs adds 1.
  platform.on(
    'business/findDaiTiaoshuliang',
    () => shop.fresh.filter(terms.booked(tomorrow(), '100')).length,
  )
  // Anything due earlier comes into force along with tomorrow's changes, and the next morning does
  // not apply them again.
  platform.on('business/updateShopPriceZhiYingDaianSx', () => bringIn(tomorrow()))
  platform.on('business/productpricedonewshop240203', ({ data, member }) => {
    sideBySide(data.cphtids, data.jsjs, data.shbuties, data.jdghjs, data.jdjsjs, data.jdmjs)
    const subsidies = listOf(data.shbuties)
    const prices = listOf(data.jsjs)
    const rivals = listOf(data.jdmjs)
    for (const [place, cphtid] of listOf(data.cphtids).entries()) {
      const { goods, spec } = findOwn(cphtid, data.shid)
      const price = Number(prices[place])
      // Negated so that text which is no number is refused too: NaN > 0 is false, just like 0 > 0.
      if (!(price > 0)) refuse('结算价必须大于0')
      if (Number(data.type) === 2)
        terms.book(goods, spec, tomorrow(), { jsjs: price }, member.uname)
      else terms.settle(goods, spec, price, member.uname)
      // What follows counts at once, even when the price itself waits for tomorrow. The rival's
      // price comes for the whole spec and is held per unit: 40 for 5 units gives 8.
      const held = terms.of(goods, spec)
      held.competitor = round(Number(rivals[place]) / spec.units)
      held.subsidy = Number(subsidies[place]) || 0
      held.fishEgg = Number(data.fishEgg ?? held.fishEgg)
    }
    return done('保存成功')
  })
  platform.on('business/productpricedoriqi', ({ data, member }) => {
    sideBySide(data.cphtid, data.jsjs, data.yuanjia, data.vipPrice, data.isyuding)
    const [settle, full, vip] = [data.jsjs, data.yuanjia, data.vipPrice].map(listOf)
    for (const [place, cphtid] of listOf(data.cphtid).entries()) {
      const { goods, spec } = findOwn(cphtid, data.shid)
      const prices = {
        jsjs: Number(settle![place]),
        yuanjia: Number(full![place]),
        vip: Number(vip![place]),
      }
      terms.book(goods, spec, data.riqi, prices, member.uname)
    }
    // For today it comes after the morning.
    if (data.riqi <= today()) bringIn(today())
    return done('保存成功')
  })
  platform.on('business/productpricedo', ({ data, member }) => {
    sideBySide(data.cphtids, data.jsjs, data.jdghjs, data.jdjsjs, data.jdmjs)
    const prices = listOf(data.jsjs)
    // One bad price refuses the batch before any row is settled.
    if (!prices.every(price => Number(price) > 0)) refuse('结算价必须大于0')
    const rivals = listOf(data.jdmjs)
    for (const [place, cphtid] of listOf(data.cphtids).entries()) {
      const { goods, spec } = find(cphtid)
      terms.settle(goods, spec, Number(prices[place]), member.uname)
      terms.of(goods, spec).competitor = round(Number(rivals[place]) / spec.units)
    }
    return done('保存成功')
  })
  platform.on('business/shopFhyPriceUpdateByN15069', ({ data, member }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    const price = Number(data.nonMemberPrices)
    if (!(price > 0)) refuse('原价必须大于0')
    if (Number(data.type) === 2)
      terms.book(goods, spec, tomorrow(), { yuanjia: price }, member.uname)
    else sellAt('original', price, goods, spec, member.uname)
    return done('保存成功')
  })
  platform.on('business/updateisChengzhong', ({ data }) => {
    const { goods, spec } = find(data.cphtid)
    terms.of(goods, spec).weighed = Number(data.iscz) === 100 ? 100 : 101
    return done()
  })
  platform.on('business/updateShouMaiLx', ({ data }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    if (goods.mcid !== Number(data.mcid)) refuse('没有这个商品')
    const held = terms.of(goods, spec)
    const state = Number(data.state)
    if (Number(data.type) === 4) held.hot = state === 100 ? 100 : 0
    else {
      // Types 1 to 3 pick a channel by position, so type 2 reads index 1, household. The order of
      // this array is part of the call's meaning.
      const channel = (['restaurant', 'household', 'stores'] as const)[Number(data.type) - 1]
      held.channels[channel!] = state
    }
    return done()
  })
  platform.on('business/updateproceguoye', ({ data }) => {
    for (const goods of shop.fresh.filter(({ mcid }) => mcid === Number(data.mcid)))
      for (const spec of goods.specs) terms.of(goods, spec).overnight = Number(data.state)
    // The price lists read isguoye from the store terms once a store carries the spec, and from
    // held.overnight otherwise, so both have to be set.
    goodsTermsOf(platform).setOvernight(data.mcid, data.state)
    return done()
  })
}
