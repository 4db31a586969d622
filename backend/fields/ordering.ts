/*
 * Lets members browse fresh goods: big classes, the small classes within them, then a page of
 * goods. Each product passes through entry, which prices its specs with specFields and adds what
 * the asking member has in the cart.
 */
import { yuan } from '../cart'
import { bigClasses, EVERYTHING, smallClasses } from '../goods'
import { body, type Platform } from '../platform'
import type { Goods, Spec } from '../shop'

/** Fresh goods by class. */
export default function ordering(platform: Platform) {
  const { shop } = platform

  platform.on('role/checkpointpermissioin', ({ member }) => member.account === 'restaurant')

  platform.on('web/daleinew', ({ data }) =>
    body({ code: 200, msg: '', list: isFresh(data.hyid) ? bigClasses : [] }),
  )
  platform.on('web/xiaolei', ({ data }) =>
    body({ code: 200, msg: '', list: smallClasses(Number(data.dlid)) }),
  )

  for (const path of ['search/product/xlnew', 'search/product/list'])
    platform.on(path, ({ data, member }) => {
      // A missing class does not narrow the search, and EVERYTHING as the big class matches any
      // goods. `total_num` counts these matches before the page is cut.
      const found = shop.goods.filter(
        ({ hyid, bigClass, smallClass }) =>
          hyid === 1 &&
          (!data.dlid || [bigClass, EVERYTHING].includes(Number(data.dlid))) &&
          (!data.xlid || smallClass === Number(data.xlid)),
      )
      const start = (data.pageNum - 1) * data.pageSize
      return {
        total_num: found.length,
        list: found.slice(start, start + data.pageSize).map(goods => entry(goods, member.memberId)),
      }
    })

  function entry(goods: Goods, memberId: number) {
    const inCart = (spec: Spec) =>
      shop.cart.find(line => line.memberId === memberId && line.cphtid === spec.cphtid)?.shuliang
    const list = goods.specs.map(spec => ({
      ...specFields(goods, spec),
      sl: inCart(spec) ?? 0,
    }))
    // The first spec's fields are repeated at the top level as the product's own.
    return { ...list[0], list }
  }
}

/**
 * A missing or empty trade counts as fresh, just like 1.
 */
const isFresh = (hyid: string) => ['', '1'].includes(String(hyid ?? ''))

/**
 * Prices are per unit; fields without the ending multiply by `units`. With 6 units, `ydvip` covers
 * six and `ydvipmx` one.
 */
function specFields({ mcid, shid, name, img }: Goods, { prices, units, ...spec }: Spec) {
  const { member, original, purchase } = prices
  return {
    ...spec,
    mcid,
    shid,
    mcname: name,
    img,
    zxdj: yuan(member),
    ydvip: yuan(member * units),
    ydvipmx: yuan(member),
    yuanjia: yuan(original * units),
    yuanjiamx: yuan(original),
    supplierPrice: yuan(purchase * units),
    supplierPriceDetail: yuan(purchase),
    zdcxjmx: spec.hdname ? yuan(member) : 0,
    zxcxjmx: 0,
  }
}
