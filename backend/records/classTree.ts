import type { Platform } from '../platform'
import { bigClasses, EVERYTHING, smallClasses } from './goods'

interface ClassNode {
  rid: number
  TEXT: string
  pid: number
  /** 1 for a big class, 2 for a small one, then the tags. */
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

function makeClassTree({ shop: { shops } }: Platform) {
  const added: ClassNode[] = []
  const renamed = new Map<number, string>()
  const isFresh = (shid: unknown) => (shops.find(one => one.shid === Number(shid))?.hyid ?? 1) === 1
  const node =
    (pid: number, dengji: number) =>
    (one: { id: number; text: string }): ClassNode => ({ rid: one.id, TEXT: one.text, pid, dengji })

  // Fresh produce has the platform's classes; every other shop has its own below one of them.
  const bigOf = (shid: unknown) =>
    isFresh(shid)
      ? bigClasses.filter(({ id }) => id !== EVERYTHING).map(node(0, 1))
      : shops
          .filter(one => one.shid === Number(shid))
          .map(({ shid: id, kind }) => node(0, 1)({ id, text: kind }))

  function fixedBelow(rid: number): ClassNode[] {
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
  const below = (rid: number) =>
    [...(rid < FIRST_ADDED ? fixedBelow(rid) : []), ...added.filter(({ pid }) => pid === rid)].map(
      one => ({ ...one, TEXT: renamed.get(one.rid) ?? one.TEXT }),
    )

  return {
    bigOf,
    below,
    nameOf(rid: number): string {
      const big = bigClasses.find(({ id }) => id === rid)
      if (big) return big.text
      const shop = shops.find(({ shid }) => shid === rid)
      if (shop) return shop.kind
      const pid = added.find(one => one.rid === rid)?.pid ?? Math.floor(rid / 10)
      return below(pid).find(one => one.rid === rid)?.TEXT ?? ''
    },
    add(pid: number, text: string) {
      added.push({ rid: FIRST_ADDED + added.length, TEXT: text, pid, dengji: 3 })
    },
    rename: (rid: number, text: string) => renamed.set(rid, text),
  }
}
const FIRST_ADDED = 900_000

/** The classes that merchants sort their goods into: big, small, and up to three levels of tags. */
export const classTreeOf = (platform: Platform) => platform.keep(makeClassTree)
