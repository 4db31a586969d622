import type { Platform } from '../../platform'
import { bigClasses } from '../../records/goods'
import type { Goods, PriceKind, Spec } from '../../records/shop'
import { rowsOrNone } from './statistics'

/** About a third of the goods change their price on a day. */
const changes = ({ mcid }: Goods, day: string) => (mcid + Number(day.slice(-2))) % 3 === 0

function changeOf({ mcid, name }: Goods, spec: Spec) {
  const price = (kind: PriceKind) => (spec.prices[kind] * spec.units) / 1000
  const before = 1 + ((mcid % 7) - 3) / 40
  return {
    cphtId: spec.cphtid,
    tydProductName: name,
    guige: `${spec.smsl}${spec.smdw}`,
    hytq: price('member') * before,
    hyth: price('member'),
    fhytq: price('original') * before,
    fhyth: price('original'),
  }
}

/** How prices changed, for a store, for a merchant and for a day. */
export default function priceChanges(platform: Platform) {
  const { shops, fresh: goods } = platform.shop

  platform.on('priceadjustment/report', ({ data }) =>
    goods
      .filter(each => changes(each, String(data.tydId)))
      .flatMap(each => each.specs.map(spec => changeOf(each, spec))),
  )

  platform.on('MerchantPriceAdjustment', ({ data }) =>
    rowsOrNone(
      shops.flatMap(({ shid, name }) =>
        bigClasses.flatMap(({ id, text }) => {
          const own = goods.filter(each => each.shid === shid && each.bigClass === id)
          const changed = own.filter(each => changes(each, data.time)).length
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

  platform.on('MerchantPriceAdjustmentDetail', ({ data }) =>
    rowsOrNone(
      goods
        .filter(
          each =>
            changes(each, data.time) &&
            (!data.shid || each.shid === Number(data.shid)) &&
            (!data.dlid || each.bigClass === Number(data.dlid)),
        )
        .map(each => ({
          ...changeOf(each, each.specs[0]!),
          商户: shops.find(({ shid }) => shid === each.shid)?.name,
        })),
    ),
  )
}
