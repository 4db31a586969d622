/*
 * Answers the calls that list settlement prices and count what there is to choose from, by shelf
 * state and by small class. The supplier in the call decides through goodsOf which goods take
 * part, and priceLines makes the rows. Nothing is changed here.
 */
import { body, type Call, needs, type Platform } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import { priceTerms } from '../../records/priceTerms'
import type { Goods } from '../../records/shop'
import { priceLines } from './priceLines'
import { isIn, specsOf } from './specs'

/** Suppliers' settlement prices beside their competitors', and the classes to choose from. */
export default function priceLists(platform: Platform) {
  const { shop } = platform
  const { goodsOf } = specsOf(platform)
  const entries = priceLines(platform)

  const counted = (call: Call) => {
    // Specs are counted, not goods, so a goods with one spec in each state shows up in both
    // figures.
    const states = goodsOf(call).flatMap(({ specs }) => specs.map(({ state }) => state))
    const count = (state: number) => states.filter(one => one === state).length
    return [
      { name: '上架', count: count(1) },
      { name: '下架', count: count(2) },
    ]
  }
  platform.on('business/productpricecount', counted)
  const smallNames = new Map(
    bigClasses.flatMap(({ id }) => smallClasses(id)).map(({ id, text }) => [id, text]),
  )
  const classes = (call: Call, fits: (goods: Goods) => boolean = () => true) => {
    const ids = new Map<number, number>()
    // A goods adds 1 to its class as soon as one of its specs fits, however many do. Classes come
    // out in the order in which their first goods was met, since a Map keeps insertion order.
    for (const goods of goodsOf(call).filter(fits))
      if (goods.specs.some(spec => isIn(call.data.states, spec)))
        ids.set(goods.smallClass, (ids.get(goods.smallClass) ?? 0) + 1)
    return [...ids].map(([xlid, sl]) => ({
      xlid,
      name: smallNames.get(xlid) ?? '',
      sl,
    }))
  }
  platform.on('business/productpricecountxl', call => {
    const list = classes(call)
    return body({ code: 200, msg: '', data: list, data1: list, data2: [], data3: [] })
  })
  platform.on('business/productpricecountxlRiqi', call => {
    const { riqi, tjstate } = call.data
    needs(call.data, 'riqi', 'tjstate')
    return classes(call, priceTerms(platform).booked(riqi, tjstate))
  })
  platform.on('business/productpricelistnew240203', call =>
    entries(call).map(priceVoList => ({ priceVoList })),
  )
  // Flattened after paging: a page of 20 goods with 3 matching specs each gives 60 rows.
  platform.on('business/productpricelistnew', call =>
    body({ code: 200, msg: '', data1: entries(call).flat(), data2: [], data3: [] }),
  )
  platform.on('business/shnamelist', () =>
    shop.shops
      .filter(({ hyid }) => hyid === 1)
      .map(({ shid, name, phone }) => ({ shid, shname: name, dianhua: phone, jiancheng: name })),
  )
}
