/*
 * Keeps which competitor each goods follows, how it earns and at what ratio, and groups the price
 * lines by that choice. Saving fills a map that the other handlers read, with defaults for goods
 * not in it, and also writes the ratio into the price terms.
 */
import { body, done, type Platform } from '../../platform'
import { priceTerms } from '../../records/priceTerms'
import { priceLines } from './priceLines'
import { isIn, listOf, specsOf } from './specs'

/** How a goods earns against its competitor, unless it was told otherwise. */
const COMMISSION = 20_039

/** Which competitor a goods follows, and how it earns against it. */
export default function competition(platform: Platform) {
  const { goodsOf } = specsOf(platform)
  const entries = priceLines(platform)

  const competitors = [
    { id: 20_040, name: '同行 A' },
    { id: 20_041, name: '同行 B' },
    { id: 20_042, name: '不跟随' },
  ]
  platform.on(
    'business/productsetjingduifs',
    () => body({ code: 200, msg: '', data: competitors, data2: [] }),
    { open: true },
  )
  const follows = new Map<number, { jdlx: number; cylx: number; bili: number }>()
  platform.on('business/productpricelist', call => {
    // The page size is raised in a copy of the request, so that the lines are grouped together and
    // not just one short page of them.
    const lines = entries({ ...call, data: { ...call.data, pageSize: 1000 } }).flat()
    // Goods without a saved choice count as commission. A kind other than the three asked for
    // below appears in none of the lists.
    const ofKind = (kind: number) =>
      lines.filter(({ mcid }) => (follows.get(mcid)?.cylx ?? COMMISSION) === kind)
    return body({
      code: 200,
      msg: '',
      data1: ofKind(COMMISSION),
      data2: ofKind(20_040),
      data3: ofKind(20_041),
    })
  })
  // One matching spec is enough to list a goods. Saved values are spread last and so override the
  // defaults.
  platform.on('business/productsetchanpin', call =>
    goodsOf(call)
      .filter(goods => goods.specs.some(spec => isIn(call.data.states, spec)))
      .map(({ mcid, name }) => ({
        mcid,
        name,
        jdlx: 20_040,
        cylx: COMMISSION,
        bili: 8,
        ...follows.get(mcid),
      })),
  )
  platform.on('business/productsetdo', ({ data }) => {
    // The lists run parallel to mcids: the second goods takes the second ratio, kind and rival, so
    // all four need the same length.
    const [ratios, kinds, rivals] = [data.bilis, data.ccfss, data.jdlxs].map(listOf)
    for (const [place, mcid] of listOf(data.mcids).entries()) {
      const bili = Number(ratios![place])
      follows.set(Number(mcid), {
        jdlx: Number(rivals![place]),
        cylx: Number(kinds![place]),
        bili,
      })
      const goods = platform.shop.goods.find(one => one.mcid === Number(mcid))
      // The ratio is set on each spec; an unknown goods has none, so only its entry in the map is
      // kept.
      for (const spec of goods?.specs ?? []) priceTerms(platform).of(goods!, spec).ratio = bili
    }
    return done('保存成功')
  })
}
