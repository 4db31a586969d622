/*
 * Answers three price reports by combining recorded price changes with computed samples, so that
 * rows can appear even where no change is on record. recordOf condenses the records of one spec
 * and day, changeOf turns them or a sample into a row, and changesOf picks between the two for one
 * goods. Both merchant reports go through changesOf and so agree on what counts as changed. The
 * store report weighs recordOf against the stores' own settled prices and takes only its samples
 * from changeOf.
 */
import { today } from '@/common/period'
import type { Platform } from '../../platform'
import { bigClasses } from '../../records/goods'
import { goodsTermsOf } from '../../records/goodsTerms'
import { priceTerms } from '../../records/priceTerms'
import type { Goods, Spec } from '../../records/shop'
import { storeGoodsOf } from '../../records/storeGoods'
import { rowsOrNone } from './statistics'

/** About a third of the goods change their price on a day. */
const changes = ({ mcid }: Goods, day: string) => (mcid + Number(day.slice(-2))) % 3 === 0

/** How prices changed, for a store, for a merchant and for a day. */
export default function priceChanges(platform: Platform) {
  const { shops, fresh: goods } = platform.shop
  const agreed = priceTerms(platform)
  const stores = storeGoodsOf(platform)
  const settled = goodsTermsOf(platform)

  /** What members and all others paid before a merchant last changed it that day, and what they pay since. */
  function recordOf(id: number, day: string) {
    const found = agreed.records.filter(({ cphtid, shsj }) => cphtid === id && shsj.startsWith(day))
    // Taking the first match as the latest relies on agreed.records being kept newest first.
    const [last] = found
    if (!last) return undefined
    // The two prices are traced apart because a record may move only one of them. The first match
    // that moved this kind gives the old price; if none did, the latest record serves, whose
    // before and after are then equal.
    const before = (kind: 'member' | 'original') =>
      (found.find(record => record.before[kind] !== record.after[kind]) ?? last).before[kind]
    return { before: { member: before('member'), original: before('original') }, after: last.after }
  }
  function changeOf(each: Goods, spec: Spec, record?: ReturnType<typeof recordOf>) {
    const now = agreed.pricesOf(each, spec)
    // The factor runs from 0.925 to 1.075 with mcid % 7. A remainder of 5 gives 1 + 2 / 40 = 1.05,
    // so a price of 10 now shows as 10.5 before; a remainder of 3 gives 1 and no difference.
    const times = 1 + ((each.mcid % 7) - 3) / 40
    const sample = { member: now.member * times, original: now.original * times }
    const { before, after } = record ?? { before: sample, after: now }
    return {
      cphtId: spec.cphtid,
      tydProductName: each.name,
      guige: `${spec.smsl}${spec.smdw}`,
      hytq: before.member,
      hyth: after.member,
      fhytq: before.original,
      fhyth: after.original,
    }
  }
  /** Of each spec that was changed that day; otherwise some goods stand there as samples. */
  function changesOf(each: Goods, day: string) {
    const real = each.specs.flatMap(spec => {
      const record = recordOf(spec.cphtid, day)
      return record ? changeOf(each, spec, record) : []
    })
    // Real rows rule out a sample. Otherwise the goods qualify when mcid plus the last two digits
    // of the day divides by 3, as mcid 10 does on a day ending in 05, and their first spec stands
    // in. So the day must end in digits and the goods need a spec.
    return real.length || !changes(each, day) ? real : [changeOf(each, each.specs[0]!)]
  }

  /** What the merchants or the store's own people have changed today stands first. */
  platform.on('priceadjustment/report', ({ data }) => {
    const real = stores.all
      .filter(({ storeId }) => storeId === Number(data.tydId))
      .flatMap(one => {
        // Looks up the earlier price of each kind in the first settled record from today on; a
        // kind without one stays undefined and is worked out below.
        const [member, original] = [true, false].map(
          isMember =>
            settled.records.find(
              record =>
                record.n000069 === one.n000069 &&
                record.member === isMember &&
                record.time >= today(),
            )?.before,
        )
        const record = recordOf(one.cphtid, today())
        if (!(member || original || record)) return []
        // Without a record both sides are the store's own row, so the ratios below are 1. With
        // one, the store price is scaled back: 11 now, after a change from 20 to 22, gives 11 * 20
        // / 22 = 10 before.
        const { before, after } = record ?? { before: one, after: one }
        return {
          cphtId: one.cphtid,
          tydProductName: one.name,
          guige: one.spec,
          hytq: member ?? (one.member * before.member) / after.member,
          hyth: one.member,
          fhytq: original ?? (one.original * before.original) / after.original,
          fhyth: one.original,
        }
      })
    // The store number takes the place of the day here, so its last two digits choose the samples
    // and they stay the same from day to day.
    const sample = goods
      .filter(each => changes(each, String(data.tydId)))
      .flatMap(each => each.specs.map(spec => changeOf(each, spec)))
    // A sample gives way to a real row of the same spec, so no spec shows both.
    return [...real, ...sample.filter(row => real.every(({ cphtId }) => cphtId !== row.cphtId))]
  })

  platform.on('MerchantPriceAdjustment', ({ data }) =>
    rowsOrNone(
      shops.flatMap(({ shid, name }) =>
        bigClasses.flatMap(({ id, text }) => {
          const own = goods.filter(each => each.shid === shid && each.bigClass === id)
          // Counts goods and not specs, with samples included, so the two counts below add up to
          // own.length.
          const changed = own.filter(each => changesOf(each, data.time).length).length
          return own.length
            ? {
                商户: name,
                商户id: shid,
                大类: text,
                大类id: id,
                品种: own.length,
                已调价数: changed,
                未调价量: own.length - changed,
              }
            : []
        }),
      ),
    ),
  )

  // A missing or empty merchant or class lets all goods through.
  platform.on('MerchantPriceAdjustmentDetail', ({ data }) =>
    rowsOrNone(
      goods
        .filter(
          each =>
            (!data.shid || each.shid === Number(data.shid)) &&
            (!data.dlid || each.bigClass === Number(data.dlid)),
        )
        .flatMap(each =>
          changesOf(each, data.time).map(change => ({
            ...change,
            商户: shops.find(({ shid }) => shid === each.shid)?.name,
          })),
        ),
    ),
  )
}
