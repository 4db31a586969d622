/*
 * Shows and changes how one supplier spec is priced, subsidised and shelved in the self-service
 * stores. Most calls first pass through findOwn, which ties the spec to the supplier, and then
 * work on the store entries of that spec. Entries of weighed goods hold prices by the smallest
 * unit, so amounts are multiplied by the units on the way out and divided on the way in. Stores
 * without an entry are listed under a made-up id, which the subsidy update recognises and turns
 * into a real entry.
 */
import { done, needs, type Platform, paged, refuse } from '../../platform'
import { yuan } from '../../records/cart'
import { priceTerms } from '../../records/priceTerms'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { listOf, round, specsOf } from './specs'

/** One spec in every self-service store. */
export default function storePrices(platform: Platform) {
  const { find, findOwn, unitsOf } = specsOf(platform)
  const terms = priceTerms(platform)
  const stores = storeGoodsOf(platform)

  // The store must be among the offline stores, or reading its name fails.
  const nameOf = (storeId: number) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === storeId)!
  // A weighed entry at 3.5 with 10 units to the spec shows 35; one that is not weighed keeps its
  // price, as its factor is 1.
  const originalOf = (one: StoreGoods) => round(one.original * unitsOf(one))
  const storeRow = (one: StoreGoods) => {
    const { goods, spec } = find(one.cphtid)
    const perSpec = (price: number) => round(price * unitsOf(one))
    return {
      n000069id: one.n000069,
      dpcode: nameOf(one.storeId).serialNum,
      dpname: nameOf(one.storeId).offlineStoreName,
      jckcsl: one.stock,
      state: one.sjzt,
      jsj: terms.of(goods, spec).settlement,
      shbutie: perSpec(one.shButie),
      mdj: perSpec(one.member),
      nonMemberPrices: originalOf(one),
      shopvlmVip: '',
      shopvlmYuanjia: '',
      ggname: one.spec,
    }
  }
  // The price filter compares exactly. It fits because the totals call groups by the same rounded
  // value that originalOf gives here.
  platform.on('business/productpricelistnewTyd', ({ data }) =>
    paged(
      stores
        .everywhere(findOwn(data.cphtid, data.shid).spec.cphtid)
        .filter(({ sjzt }) => !data.states || sjzt === Number(data.states))
        .filter(({ storeId }) => nameOf(storeId).offlineStoreName.includes(data.keys ?? ''))
        .filter(one => !data.fhyPrice || originalOf(one) === Number(data.fhyPrice)),
      data,
    ).map(storeRow),
  )
  platform.on('business/productpricelistnewTydTotal', ({ data }) => {
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    const prices = stores.everywhere(spec.cphtid).map(originalOf)
    // Prices of 12, 12 and 13 become two groups, 12 with a total of 2 and 13 with a total of 1.
    const groups = [...new Set(prices)].map(fhyPrice => ({
      fhyPrice,
      total: prices.filter(price => price === fhyPrice).length,
    }))
    // With no store holding the spec, the lowest price falls back to the spec's own original
    // price, since the minimum of an empty list would be Infinity.
    return {
      productTydPriceFhyVoList: groups,
      b30054: round(terms.of(goods, spec).settlement / spec.units),
      fhyPriceMin: prices.length ? Math.min(...prices) : yuan(spec.prices.original * spec.units),
    }
  })
  platform.on('business/productpricelistnewTydweishezhi', ({ data }) => {
    needs(data, 'states')
    const { spec } = findOwn(data.cphtid, data.shid)
    const held = stores.everywhere(spec.cphtid).map(({ storeId }) => storeId)
    return paged(
      offlineStores
        .filter(({ offlineStoreId }) => !held.includes(offlineStoreId))
        .filter(({ offlineStoreName }) => offlineStoreName.includes(data.keys)),
      data,
    ).map(store => ({
      n000069id: `new-${spec.cphtid}-${store.offlineStoreId}`,
      dpcode: store.serialNum,
      dpname: store.offlineStoreName,
    }))
  })
  platform.on('business/shopButieUpdate', ({ data }) => {
    const subsidies = listOf(data.newButies)
    const prices = listOf(data.nonMemberPrices)
    const { goods, spec } = findOwn(data.cphtid, data.shid)
    for (const [place, id] of listOf(data.n000069ids).entries()) {
      // An id such as new-501-12 yields store 12. The id of an existing entry does not match,
      // which leaves storeId undefined and leads to the other branch. The pattern must stay in
      // step with the ids built for stores without an entry.
      const [, storeId] = /^new-\d+-(\d+)$/.exec(id) ?? []
      const sent = { shButie: Number(subsidies[place]), original: Number(prices[place]) }
      if (storeId)
        stores.add(Number(storeId), goods, spec, { ...sent, sjzt: OFF_SHELF, stock: 0, hjId: 0 })
      else {
        const one = stores.find(id)!
        // Keeps an id from changing the entry of another spec than the one checked above.
        if (one.cphtid !== spec.cphtid) refuse('该店没有这个规格')
        // Sent amounts are for the whole spec: 35 for 10 weighed units is stored as 3.5.
        one.shButie = sent.shButie / unitsOf(one)
        one.original = round(sent.original / unitsOf(one))
      }
    }
    return done('保存成功')
  })
  platform.on('business/shopButiedelete', ({ data }) => {
    const gone = stores.find(data.n000069id)
    // An unknown id gives undefined, which equals no number, so this one check also covers entries
    // that do not exist.
    if (gone?.shid !== Number(data.shid)) refuse('该店没有这个规格')
    stores.remove(one => one === gone)
    return done('删除成功')
  })
  // Any state other than the on-shelf one takes the entries off, and ids without an entry are
  // passed over.
  const shelve = (ids: string[], state: unknown) => {
    for (const one of stores.all.filter(({ n000069 }) => ids.includes(String(n000069))))
      one.sjzt = Number(state) === ON_SHELF ? ON_SHELF : OFF_SHELF
    return done(Number(state) === 30136 ? '上架成功' : '下架成功')
  }
  platform.on('business/shopshangxiajia', ({ data }) => {
    const { spec } = findOwn(data.cphtid, data.shid)
    const held = stores.everywhere(spec.cphtid).map(({ n000069 }) => String(n000069))
    const ids = listOf(data.n000069ids)
    // One id outside this spec refuses the whole call before any entry is touched.
    return ids.every(id => held.includes(id)) ? shelve(ids, data.state) : refuse('该店没有这个规格')
  })
  platform.on('experienceshopset/shangxiajia', ({ data }) =>
    shelve([String(data.tydProductId)], data.status),
  )
}
