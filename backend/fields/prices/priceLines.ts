/*
 * Builds the rows of the price lists from a spec, its held terms and the stores that carry it. The
 * function returned here picks goods, turns each spec into a row, filters the rows and cuts the
 * page, so a caller gets one group of rows for each goods. It reads the records afresh on each
 * call and changes none of them.
 */
import { type Call, type Platform, paged } from '../../platform'
import { yuan } from '../../records/cart'
import { goodsTermsOf } from '../../records/goodsTerms'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { OFF_SHELF, ON_SHELF, storeGoodsOf } from '../../records/storeGoods'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { round, specsOf } from './specs'

/** Goods with the prices of each spec, as the price lists show them. */
export function priceLines(platform: Platform) {
  const { goodsOf, unitsOf } = specsOf(platform)
  const terms = priceTerms(platform)
  const stores = storeGoodsOf(platform)
  const storeTerms = goodsTermsOf(platform)
  const suppliers = supplierGoodsOf(platform)

  function line(goods: Goods, spec: Spec) {
    const held = terms.of(goods, spec)
    const inStores = stores.everywhere(spec.cphtid)
    const [first] = inStores
    // The first store's price is brought back to one unit: a store price of 30 with unitsOf 1 and
    // 5 units in the spec gives 6. Without a store the spec's own price counts.
    const member = first
      ? round((first.member * unitsOf(first)) / spec.units)
      : yuan(spec.prices.member)
    /** What lies between the settlement price and the member price, as the screens work it out. */
    const fee = round(member - held.settlement / spec.units + held.subsidy)
    // Some fields are per unit, such as mdj and fwf, others for the whole spec, such as jiesuanjia
    // and ydvipPrice. With a member price of 6, a settlement of 20 for 5 units and a subsidy of
    // 0.5, fwf is 6 - 4 + 0.5 = 2.5. A competitor at 8 with a ratio of 8 gives jdjiesuanjia 8 *
    // 0.92 * 5 = 36.80.
    return {
      cphtid: spec.cphtid,
      cpid: goods.mcid,
      mcid: goods.mcid,
      shid: goods.shid,
      name: goods.name,
      mfname: `${spec.smsl}${spec.smdw}`,
      xlid: goods.smallClass,
      state: spec.state,
      jiesuanjia: held.settlement,
      jishu: spec.units,
      jdmaijia: held.competitor || '',
      bili: held.ratio,
      jdjiesuanjia: held.competitor
        ? round(held.competitor * (1 - held.ratio / 100) * spec.units).toFixed(2)
        : '',
      jdghj: 0,
      wlf: 0.5,
      shbutie: held.subsidy,
      dianbutie: 0,
      fwf: fee,
      byf: 0,
      mdj: member,
      ydyuanjia: yuan(spec.prices.original * spec.units),
      ydvipPrice: yuan(spec.prices.member * spec.units),
      iscz: held.weighed,
      isguoye: first ? storeTerms.of(first).isgy : held.overnight,
      isbp: held.hot,
      isShop: held.channels.stores,
      isCanguan: held.channels.restaurant,
      isJiaTing: held.channels.household,
      lockTime: 0,
      gzdjiesuanjia: suppliers.of(goods).gzdjiesuanjia,
      gzdghj: held.settlement,
      priceShopVoList: first
        ? [
            {
              kucun: first.stock,
              byf: 0,
              fwf: fee,
              shbutie: held.subsidy,
              dianbutie: 0,
              mdj: member,
              n000069id: first.n000069,
            },
          ]
        : [],
      productTydPriceVo: {
        fhyPriceMin: yuan(spec.prices.original * spec.units),
        hyPriceMin: yuan(spec.prices.member * spec.units),
        sjcount: inStores.filter(({ sjzt }) => sjzt === ON_SHELF).length,
        xjcount: inStores.filter(({ sjzt }) => sjzt === OFF_SHELF).length,
      },
      daiSxTiaojiaVoList: held.scheduled.flatMap(({ riqi, jsjs, yuanjia }) => [
        ...(jsjs ? [{ type: 1, jsjs, riqi }] : []),
        ...(yuanjia ? [{ type: 2, yuanjia, riqi }] : []),
      ]),
    }
  }
  const entries = (call: Call, fits: (goods: Goods) => boolean = () => true) => {
    const { keys = '', states, xlid, lockShop, isbp } = call.data
    // Goods left without a row are dropped before the page is cut, so pageSize counts goods that
    // have something to show. The text '0' means no filter for states, but for lockShop and isbp
    // it is truthy and selects rows holding 0.
    return paged(
      goodsOf(call)
        .filter(fits)
        .filter(
          ({ name, smallClass }) => name.includes(keys) && (!xlid || smallClass === Number(xlid)),
        )
        .map(goods => goods.specs.map(spec => line(goods, spec)))
        .map(lines =>
          lines.filter(
            one =>
              (!Number(states) || one.state === Number(states)) &&
              (!lockShop || one.isShop === Number(lockShop)) &&
              (!isbp || one.isbp === Number(isbp)),
          ),
        )
        .filter(lines => lines.length),
      { pageNum: 1, pageSize: 20, ...call.data },
    )
  }
  return entries
}
