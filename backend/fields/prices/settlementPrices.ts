/*
 * Lists for staff the settlement price of suppliers' goods, with the big and small classes to
 * filter by. The class calls take their choices from the goods on hand and the class table, and
 * the price list applies the chosen classes, supplier and name before it cuts out a page. Prices
 * come from the terms of a goods' first spec.
 */
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, paged } from '../../platform'
import { smallClasses } from '../../records/goods'
import { priceTerms } from '../../records/priceTerms'
import { bigNames } from './specs'

/** Staff read what suppliers are paid. */
export default function settlementPrices(platform: Platform) {
  const { shop } = platform
  const terms = priceTerms(platform)

  // The set gives each class once, in the order the goods first show it.
  platform.on('suppliermanage/getmajorclass', ({ data }) =>
    [...new Set(shop.fresh.map(({ bigClass }) => bigClass))]
      .filter(id => !data.majorClassId || id === Number(data.majorClassId))
      .map(id => ({ majorClassId: id, majorClassName: bigNames.get(id) })),
  )
  platform.on('suppliermanage/getsubclass', ({ data }) =>
    smallClasses(Number(data.majorClassId)).map(({ id, text }) => ({
      subClassId: id,
      subClassName: text,
    })),
  )
  // A class or supplier left empty does not filter. The page is cut before the rows are built, so
  // terms are read just for the goods shown. Goods need at least one spec and a known shop, or
  // building the row fails.
  platform.on('suppliermanage/getsettlementpricelists', ({ data }) => {
    needs(data, 'startTime', 'deadLine')
    return {
      lists: paged(
        shop.fresh
          .filter(({ bigClass }) => !data.mainClassId || bigClass === Number(data.mainClassId))
          .filter(({ smallClass }) => !data.subbClassId || smallClass === Number(data.subbClassId))
          .filter(({ shid }) => !data.supplierId || shid === Number(data.supplierId))
          .filter(({ name }) => name.includes(data.search)),
        data,
      ).map(goods => ({
        cpId: goods.mcid,
        productName: goods.name,
        img: goods.img,
        norms: `${goods.specs[0]!.smsl}${goods.specs[0]!.smdw}`,
        supplierName: shop.shops.find(({ shid }) => shid === goods.shid)!.name,
        settlementPrice: terms.of(goods, goods.specs[0]!).settlement,
        shelfTime: shiftDays(today(), -49),
      })),
    }
  })
}
