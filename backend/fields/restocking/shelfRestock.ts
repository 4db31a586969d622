import type { Platform } from '../../platform'
import { idsOf } from '../../records/cart'
import { storeGoodsOf } from '../../records/storeGoods'

/** What a store wants to order again, before it is sent off. */
export default function replenishment(platform: Platform) {
  let lines = storeGoodsOf(platform)
    .all.filter(({ stock, hjId }) => hjId && !stock)
    .map((one, place) => ({
      ...{
        zkdUnSubmitId: 9301 + place,
        tydId: one.storeId,
        cpName: one.name,
        num: 5 + (place % 4),
      },
      dw: one.unit,
    }))
  platform.on('experienceshopreplenishment/unSubmitSelect', ({ data }) =>
    lines.filter(({ tydId }) => tydId === Number(data.tydId)).slice(0, 8),
  )
  platform.on('experienceshopreplenishment/deleteUnSubmit', ({ data }) => {
    const gone = idsOf(data.zkdUnSubmitIds)
    lines = lines.filter(({ zkdUnSubmitId }) => !gone.includes(zkdUnSubmitId))
  })
}
