/*
 * Keeps the list of goods that stores want but have not sent off yet, and answers lookups of past
 * deliveries. A quantity put down along a shelf becomes a wish in one list for all stores, where
 * it can be changed or deleted until it is submitted; submitting hands the chosen wishes to the
 * receivings as one delivery and takes them off the list. The shelf and list views join wishes
 * with the daily figures, while the history calls rest on stockRecords.
 */
import { sum } from '@/common/amount'
import { body, done, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { goodsTermsOf } from '../../records/goodsTerms'
import { receivingsOf } from '../../records/receivings'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { stockFigures } from './stockFigures'
import { stockRecords } from './stockRecords'
import { storeShelves } from './storeShelves'

/**
 * A wish names no store, since its goods entry belongs to one already. The handlers keep at most
 * one wish for each goods entry.
 */
interface Wish {
  zkdUnSubmitId: number
  goods: StoreGoods
  num: number
}

/** What a store orders along its shelves: each goods is put down with its quantity, then all is sent off. */
export default function shelfRestock(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const { placeOf, levelOf } = storeShelves(platform)
  const { figures } = stockFigures(platform)
  const { byDay, byDelivery, arrived, dayOf, opened } = stockRecords(platform)
  const on = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`experienceshopreplenishment/${path}`, answer)

  let last = 9300
  // Each store starts with up to three goods that are out of stock, wanting 5, 6 and 7. The array
  // sits inside an object because deleting and submitting replace it with a filtered one.
  const list = platform.later(() => ({
    wishes: offlineStores.flatMap(({ offlineStoreId }) =>
      stores
        .at(offlineStoreId)
        .filter(({ stock }) => !stock)
        .slice(0, 3)
        .map((goods, place): Wish => ({ zkdUnSubmitId: ++last, goods, num: 5 + place })),
    ),
  }))
  const terms = goodsTermsOf(platform)
  const overnightFlag = (goods: StoreGoods) => terms.of(goods).isgy
  const isAll = (value: unknown) => ['', '-1', 'undefined'].includes(String(value))

  on('getProductsByShelfId', ({ data }) =>
    figures(
      stores
        .at(data.tydId)
        .filter(({ hjId }) => hjId === Number(data.shelfId))
        .filter(one => isAll(data.pjId) || levelOf(one) === Number(data.pjId))
        .filter(
          one => isAll(data.overnightFlag) || overnightFlag(one) === Number(data.overnightFlag),
        ),
    ).map(({ goods, zr, jr }) => {
      // Wishes are matched by object identity, so the same cphtid in another store doesn't count.
      const wish = list.wishes.find(one => one.goods === goods)
      return {
        cphtId: goods.cphtid,
        tydProductId: goods.n000069,
        positionCode: placeOf(goods).place,
        tydProductName: goods.name,
        guige: goods.spec,
        overnightFlag: overnightFlag(goods),
        yesterdaySales: zr.xs,
        todayArrival: jr.sh,
        kc: goods.stock,
        todayComplete: jr.bh,
        replenishmentQuantity: wish?.num ?? '',
        dw: goods.unit,
        isGreen: wish ? 100 : 101,
      }
    }),
  )
  on('shelvesAdd', ({ data }) => {
    const goods = stores.known(data.tydProductId, { storeId: data.tydId, cphtid: data.cphtId })
    const num = Number(data.replenishmentQuantity)
    // NaN and 0 are both refused, so a wish can't be removed by setting it to 0; deleteUnSubmit
    // does that.
    if (!(num > 0)) refuse('请输入正确补货数量')
    // Putting the same goods down again replaces the quantity: 5 and then 8 gives 8, not 13.
    const wish = list.wishes.find(one => one.goods === goods)
    if (wish) wish.num = num
    else list.wishes.push({ zkdUnSubmitId: ++last, goods, num })
    return done('加入成功')
  })
  on('unSubmitSelect', ({ data }) =>
    figures(
      list.wishes
        .filter(({ goods }) => goods.storeId === Number(data.tydId))
        .map(({ goods }) => goods),
    ).map(({ goods, jr }) => {
      // The wish is sure to be found, as the goods passed to figures were taken from this very
      // list.
      const { zkdUnSubmitId, num } = list.wishes.find(one => one.goods === goods)!
      const { code } = placeOf(goods)
      return {
        zkdUnSubmitId,
        cphtId: goods.cphtid,
        fullPositionCode: code,
        tydProductName: goods.name,
        overnightFlag: overnightFlag(goods),
        todayComplete: jr.bh,
        replenishmentQuantity: num,
        dw: goods.unit,
      }
    }),
  )
  on('deleteUnSubmit', ({ data }) => {
    const gone = idsOf(data.zkdUnSubmitIds)
    list.wishes = list.wishes.filter(({ zkdUnSubmitId }) => !gone.includes(zkdUnSubmitId))
  })
  on('submit6', ({ data, member }) => {
    const ids = (data.zkdIds as unknown[]).map(Number)
    const chosen = list.wishes.filter(({ zkdUnSubmitId }) => ids.includes(zkdUnSubmitId))
    // One id that is no longer listed stops the whole submission, as does an empty choice. An id
    // given twice does so too: two ids then match only one wish.
    if (chosen.length < ids.length || !chosen.length) refuse('清单已变化，请刷新后再提交')
    receivingsOf(platform).deliver(Number(data.tydId), '补货', chosen, member)
    // Taken off only after the delivery is made, so an error thrown there leaves the wishes in
    // place.
    list.wishes = list.wishes.filter(one => !chosen.includes(one))
    // Wishes of 5 and 6 are reported as 2 kinds and 11 pieces.
    const count = `${chosen.length}种商品，共${sum(chosen.map(({ num }) => num))}件`
    return body({ code: 200, msg: `已提交${count}`, data: null })
  })

  on('historyRecordQueryByDate', byDay)
  on('historyRecordQueryByDetail', byDelivery)
  // c8 is the day without dashes, as byDay hands it out.
  on('historyRecordQueryByDateDetail', call =>
    opened(arrived(call).filter(one => dayOf(one).replaceAll('-', '') === String(call.data.c8))),
  )
  // receivingId is the shipment's n000077Id, as given by byDelivery.
  on('historyRecordQueryByDetailDetail', call =>
    opened(
      arrived(call).filter(({ shipment }) => shipment.n000077Id === Number(call.data.receivingId)),
    ),
  )
}
