/*
 * Lets a store pick goods from the suppliers and sets how far a receipt may differ from its order.
 * Goods are first marked in chosen, a set that lives only in memory, and qieding then turns the
 * marks into goods of the store. candidates decides what each tab shows, and both the class counts
 * and the list build on it, so they agree. The tolerances belong to receivingsOf and are shared
 * with whatever else uses it.
 */
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { inStock } from '../../records/cart'
import { bigClasses, classCounts } from '../../records/goods'
import { priceTerms } from '../../records/priceTerms'
import { receivingsOf } from '../../records/receivings'
import type { Goods, Spec } from '../../records/shop'
import { storeGoodsOf } from '../../records/storeGoods'

/** What is set for a spec has a number of its own. */
const SETTINGS = 5_000_000

/** Which of the suppliers' goods a self-service store carries. */
export default function selection(platform: Platform) {
  const { shop } = platform
  const stores = storeGoodsOf(platform)
  const receivings = receivingsOf(platform)
  /** Chosen for a store and not confirmed yet: "store cphtid". */
  const chosen = new Set<string>()
  const removed = new Set<string>()
  // Both parts become text, so a cphtid sent as "41" and the number 41 give the same entry. A Set
  // would otherwise keep them apart.
  const key = (store: unknown, cphtid: unknown) => `${store} ${cphtid}`

  const carried = (store: unknown, cphtid: number) =>
    stores.everywhere(cphtid).some(({ storeId }) => storeId === Number(store))
  /** 1 what the store has, 2 what it could have, 3 what was chosen and waits. */
  function candidates({ data }: Call) {
    const { merchantId, tydId, lx } = data
    return shop
      .offered(1)
      .filter(({ shid }) => shid === Number(merchantId))
      .flatMap(goods => goods.specs.map(spec => ({ goods, spec })))
      .filter(({ spec }) => {
        // For lx 3 the mark alone decides, whether the store has the goods or not. The line below
        // compares two booleans: lx 1 keeps what is carried, and another value keeps what isn't.
        if (Number(lx) === 3) return chosen.has(key(tydId, spec.cphtid))
        return carried(tydId, spec.cphtid) === (Number(lx) === 1)
      })
  }
  platform.on('experiencestoreaddproduct/addproductselectdl', call =>
    classCounts(
      bigClasses,
      candidates(call).map(({ goods }) => goods),
    ),
  )
  const answers = new Map<number, number>()
  // Answers are kept for each cphtid, while the default goes by mcid. For mcid 7, 7 % 3 = 1 gives
  // 101 for all its sizes, until tongyitiaojia stores a value for one of them.
  const agreed = ({ mcid }: Goods, { cphtid }: Spec) =>
    answers.get(cphtid) ?? [100, 101, 102][mcid % 3]!
  platform.on('experiencestoreaddproduct/tongyitiaojia', ({ data }) => {
    answers.set(Number(data.cphtId), Number(data.tytj))
  })
  platform.on('experiencestoreaddproduct/getproduct1', call => {
    const { lbid, keyword = '', jkbp, jkty, jkbty, ycyx, tydId } = call.data
    const isOn = (flag: unknown) => Number(flag) === 100
    // A filter that is off lets everything through. jkty and jkbty ask for different answers, so
    // with both on nothing is left, and ycyx hides what is chosen already. In the rows, a member
    // price of 2500 with 4 units makes a price of 2500 * 4 / 1000 = 10.
    return paged(
      candidates(call)
        .filter(({ goods }) => goods.bigClass === Number(lbid) && goods.name.includes(keyword))
        .filter(({ goods, spec }) => !isOn(jkbp) || isOn(priceTerms(platform).of(goods, spec).hot))
        .filter(({ goods, spec }) => !isOn(jkty) || agreed(goods, spec) === 100)
        .filter(({ goods, spec }) => !isOn(jkbty) || agreed(goods, spec) === 101)
        .filter(({ spec }) => !isOn(ycyx) || !chosen.has(key(tydId, spec.cphtid))),
      call.data,
    ).map(({ goods, spec }) => ({
      cphtId: spec.cphtid,
      n000095Id: spec.cphtid + SETTINGS,
      name: goods.name,
      img: goods.img,
      guige: `${spec.smsl}${spec.smdw}`,
      price: (spec.prices.member * spec.units) / 1000,
      kc: inStock(spec),
      xiaoliang: (spec.cphtid * 7) % 60,
      chaomaiNum: receivings.tolerances.get(spec.cphtid)?.duo ?? '',
      tytj: agreed(goods, spec),
      yxz: chosen.has(key(tydId, spec.cphtid)) ? 100 : 101,
      qxzg: removed.has(key(tydId, spec.cphtid)) ? 100 : 101,
    }))
  })
  platform.on('experiencestoreaddproduct/selectgys', ({ data }) => {
    needs(data, 'tydId')
    return shop.shops
      .filter(({ hyid, name }) => hyid === 1 && name.includes(data.keyWord ?? ''))
      .map(({ shid, name }) => ({ merchantId: shid, supplierName: name }))
  })
  const flip = (set: Set<string>, entry: string) => {
    // delete says whether the entry was there, so one call takes it out and the next puts it back.
    if (!set.delete(entry)) set.add(entry)
  }
  platform.on('experiencestoreaddproduct/xuanze', ({ data }) =>
    flip(chosen, key(data.tydId, data.cphtId)),
  )
  platform.on('experiencestoreaddproduct/yichu', ({ data }) => {
    flip(removed, key(data.tydId, data.cphtId))
    // Store and spec both have to match, so other stores keep the same spec.
    stores.remove(one => one.storeId === Number(data.tydId) && one.cphtid === Number(data.cphtId))
  })
  platform.on('experienceshopset/qieding', ({ data }) => {
    // Splitting an empty text gives one empty entry. Without the filter that would count as a
    // choice and get past the check below.
    const ids = String(data.products).split(',').filter(Boolean)
    if (!ids.length) refuse('请选择商品')
    for (const id of ids) {
      // The mark goes even when the store already has the goods, or they would stay in the list of
      // those that wait.
      chosen.delete(key(data.xqId, id))
      if (carried(data.xqId, Number(id))) continue
      // The id has to belong to a spec in shop.goods, because the result is used without a check.
      const goods = shop.goods.find(({ specs }) =>
        specs.some(({ cphtid }) => cphtid === Number(id)),
      )!
      const spec = goods.specs.find(({ cphtid }) => cphtid === Number(id)) as Spec
      stores.add(Number(data.xqId), goods, spec, { stock: 0, hjId: 0 })
    }
  })

  // By how much a receipt may differ from what was ordered.
  platform.on('experienceshopreceivingset/getsetdata2', ({ data }) => {
    needs(data, 'lx')
    return stores.all
      .filter(
        ({ storeId, name }) => storeId === Number(data.tydId) && name.includes(data.keys ?? ''),
      )
      .flatMap(one => {
        const { cphtid, name, spec } = one
        const tolerance = receivings.toleranceOf(one)
        return tolerance ? [{ cphtId: cphtid, name, guige: spec, ...tolerance }] : []
      })
      .slice(0, 60)
  })
  // 1 holds until setszlx stores a value for this lx. Both turn lx into a number, so "2" and 2
  // mean the same entry.
  platform.on(
    'experienceshopreceivingset/getszlx',
    ({ data }) => receivings.kinds.get(Number(data.lx)) ?? 1,
  )
  platform.on('experienceshopreceivingset/setszlx', ({ data }) => {
    receivings.kinds.set(Number(data.lx), Number(data.szlx))
  })
  platform.on('experienceshopreceivingset/save1', ({ data }) => {
    const { tolerances } = receivings
    for (const sent of Object.values(data) as Record<string, string>[]) {
      const { cphtId, duo, shao } = sent
      // getproduct1 hands out this number as cphtid + SETTINGS, so 5000041 fits cphtid 41 and no
      // other. Rows without the number skip the check.
      if (sent.n000095Id && Number(sent.n000095Id) !== Number(cphtId) + SETTINGS)
        refuse('没有这个商品')
      // A row may bring just one of the two values, and the other is kept: with duo "3" and shao
      // "1" held, a row with only duo "5" leaves "5" and "1". With nothing held, the missing one
      // becomes "0".
      const held = tolerances.get(Number(cphtId)) ?? { duo: '0', shao: '0' }
      tolerances.set(Number(cphtId), { duo: duo ?? held.duo, shao: shao ?? held.shao })
    }
  })
  platform.on('experienceshopreceivingset/deletesp1', ({ data }) => {
    // The key stays in the map with undefined as its value. Reading it here gives the same as no
    // entry, so save1 starts again from "0".
    receivings.tolerances.set(Number(data.cphtId), undefined)
  })
}
