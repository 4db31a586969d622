import { body, type Platform } from '../../platform'
import { bigClasses, EVERYTHING, smallClasses } from '../../records/goods'

interface ClassNode {
  rid: number
  TEXT: string
  pid: number
  dengji: number
}

/** Tags below the small classes of produce, level by level. */
const tags = [
  ['本地', '外地'],
  ['露天', '大棚'],
  ['头茬', '二茬'],
]
/** 叶菜类 and 根茎类 are told apart that far. */
const tagged = [11, 12]

/** The classes that merchants sort their goods into: big, small, and up to three levels of tags. */
export default function classes(platform: Platform) {
  const { shops } = platform.shop
  const isFresh = (shid: unknown) => (shops.find(one => one.shid === Number(shid))?.hyid ?? 1) === 1
  const node =
    (pid: number, dengji: number) =>
    (one: { id: number; text: string }): ClassNode => ({
      ...{ rid: one.id, TEXT: one.text, pid, dengji },
    })

  // Fresh produce has the platform's classes; every other shop has its own below one of them.
  const bigOf = (shid: unknown) =>
    isFresh(shid)
      ? bigClasses.filter(({ id }) => id !== EVERYTHING).map(node(0, 1))
      : shops
          .filter(one => one.shid === Number(shid))
          .map(({ shid: id, kind }) => node(0, 1)({ id, text: kind }))

  function below(rid: number): ClassNode[] {
    const shop = shops.find(({ shid }) => shid === rid)
    if (shop) return shop.classes.map(({ c1, B113 }) => node(rid, 2)({ id: c1, text: B113 }))
    const small = smallClasses(rid)
    if (small.length) return small.map(node(rid, 2))
    // A tag's number is that of the class above it and its own place.
    const level = String(rid).length - 3
    const names = tagged.includes(Number(String(rid).slice(0, 2))) ? tags[level] : undefined
    return (names ?? []).map((text, place) =>
      node(rid, 3 + level)({ id: rid * 10 + place + 1, text }),
    )
  }

  platform.on('goods/pinlei', ({ data }) => {
    const big = bigOf(data.shid)
    return body({ code: 200, msg: '', list: [...big, ...big.flatMap(({ rid }) => below(rid))] })
  })
  platform.on(
    'goods/ziji',
    ({ data }) =>
      body({ code: 200, msg: '', list: Number(data.fjid) ? below(Number(data.fjid)) : [] }),
    { open: true },
  )
}
