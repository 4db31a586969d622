/*
 * Serves the big classes to choose from and two lists of goods on offer, the recommended and the
 * specially priced. Remainders of mcid decide which goods are in a list, so the choice stays the
 * same while the offer does. Both lists share one row shape, built from the first spec of the
 * goods alone.
 */
import { body, needs, type Platform, paged } from '../../platform'
import { priceOf, yuan } from '../../records/cart'
import { bigClasses, EVERYTHING } from '../../records/goods'
import type { Goods } from '../../records/shop'

/** Recommended fresh goods and today's trial prices; both are open to everybody. */
export default function specials(platform: Platform) {
  const { shop } = platform
  const row = (goods: Goods) => {
    const [spec] = goods.specs
    const { cphtid, smsl, smdw, zxdw, units, prices } = spec!
    const unit = yuan(prices.original)
    // What the cart takes for it.
    const price = yuan(priceOf(spec!, 'member'))
    // smzj and cxj are for the whole spec, zxdj and cxjmx for one unit. A unit of 5, 2 units and a
    // cart price of 8 give smzj 10.00, zxdj 5.00, cxj 8.00 and cxjmx 4.00, all as text.
    return {
      mcid: goods.mcid,
      cphtid,
      img: goods.img,
      shjc: shop.shops.find(({ shid }) => shid === goods.shid)?.name,
      djname: '',
      mcname: goods.name,
      smsl,
      smdw,
      smxl: smsl,
      smzj: (unit * units).toFixed(2),
      zxdj: unit.toFixed(2),
      zxdw,
      cxj: price.toFixed(2),
      cxjmx: (price / units).toFixed(2),
    }
  }
  const open = { open: true }

  platform.on(
    'web/tuijian',
    ({ data }) => {
      const [page, size] = [Number(data.pageNum), Number(data.pageSize)]
      const recommended = shop
        .offered(1)
        .filter(({ mcid }) => mcid % 3 === 0)
        .slice(0, 36)
      // Pages count from 1 and share the 36 goods kept above: with a size of 10, page 4 has at
      // most 6.
      return body({ code: 200, list: recommended.slice((page - 1) * size, page * size).map(row) })
    },
    open,
  )
  platform.on(
    'web/tehuifenlei',
    ({ data }) => {
      needs(data, 'type')
      // The class for everything is left out; web/tehui takes a dlid of -1 for that.
      const list = bigClasses
        .filter(({ id }) => id !== EVERYTHING)
        .map(({ id, text }) => ({ c1: id, b113: text }))
      return body({ code: 200, list })
    },
    open,
  )
  platform.on(
    'web/tehui',
    ({ data }) => {
      needs(data, 'type', 'ischangxian')
      const special = shop
        .offered(1)
        .filter(
          ({ mcid, bigClass }) =>
            mcid % 4 === 0 && (Number(data.dlid) === -1 || bigClass === Number(data.dlid)),
        )
      return body({ code: 200, list: paged(special, data).map(row) })
    },
    open,
  )
}
