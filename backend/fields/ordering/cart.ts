/*
 * Registers the handlers with which a buyer fills, empties, totals, reads and ticks a cart, and
 * those that show or set where the goods are delivered or fetched. The lines of different members
 * lie together in shop.cart, so a handler narrows them to the calling member before it reads or
 * changes anything. Order matters between two calls: shopping/shoppingCart notes in lastReadCarts
 * which cart was read, and shopping/gxGwcByid ticks lines in the cart noted there.
 */
import { body, type Platform, refuse } from '../../platform'
import { buyerOf } from '../../records/buyers'
import { cartOf, idsOf, lastReadCarts, priceOf, setLine, total, yuan } from '../../records/cart'
import { PURCHASE_END } from '../../records/goods'
import { packages } from '../../records/packages'
import type { CartLine, PriceKind } from '../../records/shop'
import { offlineStores } from '../../records/stores'

/** The fresh cart, and where its goods go. */
export default function cart(platform: Platform) {
  const { shop } = platform
  const buyer = (memberId: number) => buyerOf(shop, memberId)
  const own = (memberId: number) => shop.cart.filter(line => line.memberId === memberId)
  /** Every other industry has a cart for each shop. */
  const fresh = (memberId: number) => cartOf(shop, memberId, { hyid: 1 })

  // Lines are compared by identity, so pass objects taken from shop.cart itself; a copy with the
  // same gwcid would remove nothing.
  const remove = (lines: CartLine[]) => {
    shop.cart = shop.cart.filter(line => !lines.includes(line))
  }

  for (const path of ['web/addcart', 'web/addcartNew', 'web/addcartgwc'])
    platform.on(path, ({ data, member }) => {
      // setLine reports a problem as text instead of throwing, so the caller gets an ordinary
      // answer whose code is 500 and whose msg is that text.
      const problem = setLine(shop, member.memberId, Number(data.cphtid), Number(data.num))
      // Some screens read the outcome of this call inside `result`.
      const outcome = { code: problem ? 500 : 200, msg: problem || '操作成功' }
      return body({ ...outcome, data: null, result: outcome })
    })

  platform.on('shopping/addCart', ({ data, member }) => {
    // A missing or non-numeric sl becomes NaN, which differs from 0 and is refused as well.
    if (Number(data.sl) !== 0) refuse('这里只能移除商品')
    const [lines, bundles] = [idsOf(data.ggids), idsOf(data.activityIds)]
    // A package lives in two places: its own record in held.cart and the goods in shop.cart that
    // carry its activityId. Both have to go in the same call, or one half would stay behind.
    const held = platform.keep(packages)
    held.cart = held.cart.filter(
      ({ memberId, activityId }) => memberId !== member.memberId || !bundles.includes(activityId),
    )
    remove(
      own(member.memberId).filter(
        ({ gwcid, activityId }) => lines.includes(gwcid) || bundles.includes(activityId!),
      ),
    )
  })

  platform.on('web/carttotal', ({ data, member: { memberId } }) => {
    const lines = fresh(memberId)
    const { vipFlag } = buyer(memberId)
    // Operators see the purchase price whatever their vipFlag is; this choice counts only for the
    // others.
    const kind: PriceKind = vipFlag === 100 ? 'member' : 'original'
    return {
      xdje: total(lines, Number(data.operator) === 1 ? 'purchase' : kind),
      yuanjiajine: total(lines, 'original'),
      xdcs: lines.length,
      deliveryAmount: 100,
      vipFlag,
      mcEndTime: Number(data.operator) === 1 ? PURCHASE_END : '21:00',
    }
  })

  platform.on('shopping/shoppingCart', ({ member }) => {
    const lines = fresh(member.memberId)
    platform.keep(lastReadCarts).set(member.memberId, 1)
    // Walks the shops, not the lines, so merchants appear in the order of shop.shops, and those
    // without a line for that day drop out at the end.
    const groups = (day: CartLine['day']) =>
      shop.shops
        .map(({ shid, name }) => ({
          merchantId: shid,
          merchant: name,
          product: lines
            .filter(({ line, goods }) => line.day === day && goods.shid === shid)
            .map(({ line, goods, spec }) => ({
              gwcid: line.gwcid,
              cphtid: line.cphtid,
              shuliang: line.shuliang,
              sfgx: line.sfgx,
              shid,
              mcid: goods.mcid,
              cpname: goods.name,
              img: goods.img,
              norms: `${spec.smsl}${spec.smdw}`,
              vipPrice: yuan(priceOf(spec, 'member')),
              noVipPrice: yuan(priceOf(spec, 'original')),
              supplierPrice: yuan(priceOf(spec, 'purchase')),
            })),
        }))
        .filter(({ product }) => product.length)
    return { tomorrow: groups('tomorrow'), afterTomorrow: groups('afterTomorrow') }
  })

  platform.on('shopping/gxGwcByid', ({ data, member }) => {
    const chosen = idsOf(data.gwcid)
    const hyid = platform.keep(lastReadCarts).get(member.memberId)
    for (const { line } of cartOf(shop, member.memberId, { hyid }))
      line.sfgx = chosen.includes(line.gwcid) ? 100 : 101
  })

  platform.on('shopping/gwcdzmsg', ({ member: { memberId } }) => {
    const { address, slot, spot, storeId, days } = buyer(memberId)
    return {
      dzms: address,
      pstime: slot.text,
      pstime_ID: slot.id,
      cfwz: spot,
      vipid: memberId,
      days,
      n000067: storeId,
    }
  })
  platform.on('web/updatevipxq', ({ data, member }) => {
    if (Number(data.vipid) !== member.memberId) refuse('请先登录')
    // Zero, a missing value and text that is no number all end as '', which checkout treats as no
    // store.
    buyer(member.memberId).storeId = Number(data.n000067) || ''
  })
  // Without a keyword the search text is empty, which each name includes, so the full list comes
  // back.
  platform.on('experienceStoreList/getExperienceStoreList', ({ data }) =>
    offlineStores
      .map(({ offlineStoreId, offlineStoreName, address }) => ({
        communityId: offlineStoreId,
        communityName: offlineStoreName,
        communityAddress: address,
      }))
      .filter(({ communityName }) => communityName.includes(data.keyword ?? '')),
  )
}
