/*
 * Manages which shelves a store uses, which of them serve each class of goods, and which product
 * lies on each numbered place. Shelf ownership is kept in sets of hjId, while a product's position
 * is written on the store goods record itself as hjId and place. Placing goes through put, which
 * checks first and writes after. A product's class is itself a shelf number, remembered in kind,
 * so it survives a move to another shelf.
 */
import { type Platform, refuse } from '../../platform'
import { type StoreGoods, shelfPlaces, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/** Which shelves the stores have, and what lies on their numbered places. */
export default function shelves(platform: Platform) {
  const records = storeGoodsOf(platform)
  /** By store; and by store and class of goods. */
  const makeOwn = () => {
    // Keys are '6001' for a store or '6001 12' for class 12 in it, as keyOf builds them.
    const own = new Map<string, Set<number>>()
    for (const { offlineStoreId } of offlineStores)
      own.set(String(offlineStoreId), new Set(records.at(offlineStoreId).map(({ hjId }) => hjId!)))
    // The newest store has not been set up.
    own.get('6003')!.clear()
    return own
  }
  const own = () => platform.keep(makeOwn)

  // A shelf's name is its number, a space and its class name; classes uses the second part.
  const numberOf = (hjmc: string) => hjmc.split(' ')[0]!
  // Goods can belong to a shelf without lying on it, so only those with a place count.
  const placed = (tydId: unknown, hjId: unknown) =>
    records.at(tydId).filter(one => one.hjId === Number(hjId) && one.place)
  // A class's shelf must also be one the store still has, so taking it from the store hides it
  // here without touching the class's set.
  const shelvesOf = (key: string, tydId = key) =>
    records.shelves
      .filter(({ hjId }) => own().get(key)?.has(hjId) && own().get(String(tydId))?.has(hjId))
      .map(({ hjId, hjmc }) => ({
        hjid: hjId,
        hjbh: numberOf(hjmc),
        wzsl: placed(tydId, hjId).length,
      }))

  // A wsz of '1' keeps only the stores with no shelves.
  platform.on('productSpace', ({ data }) =>
    offlineStores
      .filter(({ offlineStoreName }) => offlineStoreName.includes(data.tydmc ?? ''))
      .map(store => ({
        tydId: store.offlineStoreId,
        name: store.offlineStoreName,
        huoJia: shelvesOf(String(store.offlineStoreId)),
      }))
      .filter(({ huoJia }) => data.wsz !== '1' || !huoJia.length),
  )
  platform.on('productSpace/shelfEcho', ({ data }) =>
    records.shelves.map(({ hjId, hjmc }) => ({
      hjid: hjId,
      hjbh: numberOf(hjmc),
      wzsl: placed(data.tydId, hjId).length,
      ycj: own().get(String(data.tydId))!.has(hjId) ? 1 : 0,
    })),
  )
  const keyOf = ({ tydId, xlId }: Record<string, unknown>) =>
    [tydId, xlId].filter(Boolean).join(' ')
  platform.on('productSpace/inserts', ({ data }) => {
    // Adds to what is there; the set drops repeated ids, and a class's first shelf creates its
    // entry.
    const key = keyOf(data)
    own().set(key, new Set([...(own().get(key) ?? []), ...(data.hjIds as unknown[]).map(Number)]))
  })
  platform.on('productSpace/deletes', ({ data }) => {
    for (const hjId of data.hjIds as unknown[]) {
      own().get(keyOf(data))!.delete(Number(hjId))
      // Taking a shelf from the whole store clears the places on it, though the goods keep their
      // hjId. Taking it from one class moves nothing.
      if (!data.xlId) for (const one of placed(data.tydId, hjId)) delete one.place
    }
  })
  platform.on('productSpace/copyShelves', ({ data }) => {
    // Replaces the target's shelves with a new set, so later changes to one store do not reach the
    // other. Class assignments are not copied.
    own().set(String(data.zttydId), new Set(own().get(String(data.fztydId))))
  })
  platform.on('productSpace/classShelves', ({ data }) =>
    classes(data.tydId).map(big => ({
      ...big,
      huoJia: shelvesOf(keyOf({ tydId: data.tydId, xlId: big.lxId }), data.tydId),
    })),
  )

  platform.on('productSpace/productLocation', ({ data }) => {
    const there = placed(data.tydId, data.hjId)
    // Free places are listed too, with empty fields.
    return shelfPlaces.map(hjwzbh => {
      const one = there.find(({ place }) => place === hjwzbh)
      return {
        hjwzbh,
        name: one ? `${one.name} ${one.spec}` : '',
        hjwzdpId: one?.n000069 ?? '',
        htqkcpId: one?.n000069 ?? '',
      }
    })
  })
  platform.on('productSpace/deleteLocation', ({ data }) => {
    // Only the place is cleared; ids that match nothing are passed over.
    for (const id of data.hjwzdpId as unknown[]) delete records.find(id)?.place
  })

  const shelfId = (hjbh: string) =>
    records.shelves.find(({ hjmc }) => numberOf(hjmc) === hjbh)?.hjId ?? refuse('没有这个区域')

  const bigClassOf = (one: StoreGoods) => records.goodsOf(one).bigClass
  function put(one: StoreGoods | undefined, hjId: number, place: string | undefined) {
    if (!one) refuse('没有这个商品')
    if (!place) refuse('这个区域没有空位置了')
    if (placed(one.storeId, hjId).some(other => other.place === place)) refuse('这个位置已有商品')
    // It stays what it was kept as first, and new goods are what others of their class are.
    const alike = records.at(one.storeId).find(other => bigClassOf(other) === bigClassOf(one))
    // Has to run before hjId changes, or the new shelf would become the class. An existing kind
    // wins, then the old shelf, then the class of similar goods in that store.
    one.kind ??= one.hjId || (alike && records.kindOf(alike))
    one.hjId = hjId
    one.place = place
  }
  const findIn = (tydId: unknown, cpId: unknown) => {
    const one = records.find(cpId)
    return one?.storeId === Number(tydId) ? one : refuse('该店没有这个商品')
  }
  platform.on('productSpace/position', ({ data }) =>
    put(findIn(data.tydId, data.cpId), shelfId(data.hjbh), String(data.wzbh)),
  )
  platform.on('productSpace/positions', ({ data }) => {
    const hjId = shelfId(data.hjbh)
    // The shelf's number and its id are both sent and must name the same shelf.
    if (hjId !== Number(data.hjId)) refuse('没有这个货架')
    for (const { cpId } of data.positions as { cpId: unknown }[]) {
      // Read anew for each product, because the previous put has just filled a place. When none is
      // free, find gives undefined and put refuses.
      const taken = placed(data.tydId, hjId).map(({ place }) => place)
      put(
        findIn(data.tydId, cpId),
        hjId,
        shelfPlaces.find(place => !taken.includes(place)),
      )
    }
  })

  function classes(tydId: unknown) {
    // Only classes the store has goods of are listed, identified by their shelf's hjId.
    const held = new Set(records.at(tydId).map(records.kindOf))
    return records.shelves
      .filter(({ hjId }) => held.has(hjId))
      .map(({ hjId, hjmc }) => ({ lxId: hjId, lxmc: hjmc.split(' ')[1] }))
  }
  // A supplier's id is its position in this list plus 1, so subclass and details must both use the
  // full list, not one store's.
  const suppliers = () => [...new Set(records.all.map(({ supplier }) => supplier))]
  // Without a class, the store's goods with hjId 0 come first, followed by the rest.
  const ofClass = (tydId: unknown, dlId: unknown) =>
    dlId
      ? records.at(tydId).filter(one => records.kindOf(one) === Number(dlId))
      : [
          ...records.all.filter(one => one.storeId === Number(tydId) && one.hjId === 0),
          ...records.at(tydId),
        ]
  platform.on('productSpace/broadHeading', ({ data }) => classes(data.tydId))
  platform.on('productSpace/subclass', ({ data }) =>
    [...new Set(ofClass(data.tydId, data.dlId).map(({ supplier }) => supplier))].map(name => ({
      lxId: suppliers().indexOf(name) + 1,
      lxmc: name,
    })),
  )
  platform.on('productSpace/details', ({ data }) =>
    ofClass(data.tydId, data.dlId)
      .filter(({ supplier }) => !data.xlId || supplier === suppliers()[Number(data.xlId) - 1])
      .filter(({ name }) => name.includes(data.spmc ?? ''))
      .filter(({ place }) => !data.wsz || !place)
      .map(({ n000069, name, spec, place }) => ({
        name: `${name} ${spec}`,
        htqkcpId: n000069,
        hjwzbh: place ?? '',
        hjwzdpId: place ? n000069 : '',
      })),
  )
}
