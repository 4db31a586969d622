/*
 * Handles purchases that skip the ordinary cart: group buys, flash sales, presales and packages.
 * Each kind works out its own specs, prices and total, and all end in place, which checks stock
 * and limits and stores the order. Group buys and presales need a first call that remembers the
 * choice in a map here, and the ordering call looks it up. Groups are opened and joined
 * afterwards, with orders that are no longer unpaid. Packages use a separate cart kept by the
 * platform.
 */
import { times } from '@/common/amount'
import { body, type Call, needs, type Platform, refuse } from '../../platform'
import { findSpec, yuan } from '../../records/cart'
import { checkLimits, newOrder } from '../../records/orders'
import { packages } from '../../records/packages'
import { accountOf } from '../../records/recruiting'
import type { Order, OrderLine } from '../../records/shop'

/** Goods that are ordered past the cart: group buys, flash sales, presales and packages. */
export default function activities(platform: Platform) {
  const { shop } = platform
  const balanceOf = (memberId: number) => accountOf(platform, memberId).balance

  /** Of each spec so many, at so many yuan. */
  type Wanted = [cphtid: number, num: number, price: number, activityId?: number]
  function place({ member }: Call, wanted: Wanted[], amount: number): Order {
    // Stock is checked for each entry before lines are made, so a shortage leaves no trace.
    // Callers must pass specs that exist, since the lookup result is used unchecked.
    const short = wanted.find(([cphtid, num]) => num > findSpec(shop, cphtid)!.spec.buhuo)
    if (short) refuse(`${findSpec(shop, short[0])!.goods.name}库存不足`)
    // Wanted prices are in yuan, lines hold thousandths: 12.5 becomes 12500. Line ids come from
    // the shop's shared counter.
    const lines = wanted.map(
      ([cphtid, shuliang, price, activityId]): OrderLine => ({
        gwcid: ++shop.lastLine,
        memberId: member.memberId,
        cphtid,
        shuliang,
        price: times(price, 1000),
        special: true,
        activityId,
        sfgx: 100,
        day: 'tomorrow',
      }),
    )
    // Must precede the push, or an order beyond the limits would already be stored when it is
    // refused.
    checkLimits(shop, lines)
    const order = newOrder(shop, member.memberId, lines, amount)
    shop.orders.push(order)
    return order
  }

  /** The campaign's, else a tenth below the members' price. */
  const priceOf = (cphtid: number) => {
    // A campaign price is taken as it stands. Otherwise nine tenths of the price for all units is
    // rounded to whole tens: 12340 for 1 unit gives 11106, then 11110, before yuan converts it.
    const { spec } = findSpec(shop, cphtid) ?? refuse('活动已结束')
    return yuan(spec.offer?.price ?? Math.round((spec.prices.member * spec.units * 0.9) / 10) * 10)
  }
  const quoted = new Map<string, number>()
  platform.on('GroupActivity/getHt', ({ data, member }) => {
    const cphtid = Number(data.cphtid)
    // Built from member and spec, so asking again for the same goods overwrites one entry instead
    // of piling up quotes.
    const gwcmxids = `group-${member.memberId}-${cphtid}`
    quoted.set(gwcmxids, cphtid)
    const price = priceOf(cphtid)
    const jeobj = {
      balance: balanceOf(member.memberId),
      byf: 4,
      freight: 1,
      goods_amount: price,
      car_amount: price,
    }
    return body({ code: 200, msg: '', gwcmxids, jeobj })
  })
  platform.on('GroupActivity/doOrder', call => {
    const cphtid = quoted.get(call.data.gwcId) ?? refuse('拼单已失效，请重新发起')
    // The 5 added is the quoted `byf` of 4 plus `freight` of 1; the numbers have to change
    // together. The price is worked out again here, not taken from the quote.
    return place(call, [[cphtid, 1, priceOf(cphtid)]], priceOf(cphtid) + 5).ddid
  })
  platform.on('activity/addFlashSaleCart', call => {
    const [cphtid, num] = [Number(call.data.cphtid), Number(call.data.num)]
    // Delivery costs 4 for one piece and 1 less for each further one: 3 pieces pay 2, and from 5
    // on it is free. Without Math.max larger amounts would earn a discount.
    const amount = priceOf(cphtid) * num + Math.max(0, 4 - (num - 1))
    return body({
      code: 200,
      msg: '',
      orderid: place(call, [[cphtid, num, priceOf(cphtid)]], amount).ddid,
    })
  })

  const presales = new Map<string, { cphtid: number; num: number }>()
  platform.on(
    'activity/presaleSerProducts/activityPresaleSerProductsAddCart',
    ({ data, member }) => {
      needs(data, 'type')
      // The key holds the member alone, so a new presale replaces the earlier one. A quantity of 0
      // withdraws it and returns no id.
      const id = `presale-${member.memberId}`
      const num = Number(data.num)
      if (!num) return void presales.delete(id)
      presales.set(id, { cphtid: Number(data.cphtId), num })
      return id
    },
  )
  const presale = (id: unknown) => presales.get(String(id)) ?? refuse('预订已失效')
  const amountOf = (id: unknown) => {
    const { cphtid, num } = presale(id)
    return priceOf(cphtid) * num
  }
  platform.on('shopping/activityPresaleSerProductsGetHt', ({ data, member }) => {
    needs(data, 'psrq')
    return {
      byf: 5,
      car_amount: amountOf(data.gwcmxids),
      balance: balanceOf(member.memberId),
    }
  })
  platform.on('activityPresaleSerProductsDoOrder', call => {
    needs(call.data, 'psrq')
    const { cphtid, num } = presale(call.data.ids)
    // The 5 is the `byf` shown by the call above, which `amountOf` leaves out.
    const order = place(call, [[cphtid, num, priceOf(cphtid)]], amountOf(call.data.ids) + 5)
    // `place` returns the object it stored, so the date reaches the saved order. The presale is
    // removed only now, so a refusal in `place` leaves it available for another try.
    order.visit = call.data.psrq
    presales.delete(call.data.ids)
    return body({ code: 200, msg: '', orderid: order.ddid })
  })

  const groups: { tuanhao: number; cphtid: number; ddids: number[] }[] = []
  // Hands back the order's id as a number, or refuses when the order is unknown or unpaid.
  const paid = (ddid: unknown) => {
    const order = shop.orders.find(one => one.ddid === Number(ddid))
    return order && order.state !== 'unpaid' ? order.ddid : refuse('订单还没有付款')
  }
  // However often it is asked, an order is in one group.
  const groupOf = (ddid: unknown) => groups.find(({ ddids }) => ddids.includes(Number(ddid)))
  platform.on('GroupActivity/openGroup', ({ data }) => {
    const ddid = paid(data.ddid)
    // Also catches a spec that does not exist, because undefined then differs from the merchant
    // id.
    if (findSpec(shop, Number(data.cphtid))?.goods.shid !== Number(data.gysid))
      refuse('没有这个商品')
    // Opening again with the same order returns its group. New numbers follow the length of the
    // list, which never shrinks, so they do not repeat.
    const known = groupOf(ddid)
    const group = known ?? {
      tuanhao: 88_001 + groups.length,
      cphtid: Number(data.cphtid),
      ddids: [ddid],
    }
    if (!known) groups.push(group)
    return { ...group, groupId: group.tuanhao, groupName: '拼单群', number: 1 }
  })
  platform.on('GroupActivity/joinGroup', ({ data }) => {
    // The group an order is already in wins over the one asked for. The second check below keeps a
    // repeated call from adding the order twice, and `paid` runs before the push.
    const group =
      groupOf(data.ddid) ??
      groups.find(
        ({ tuanhao, cphtid }) => tuanhao === Number(data.tuanhao) && cphtid === Number(data.cphtid),
      ) ??
      refuse('拼单已结束')
    if (!groupOf(data.ddid)) group.ddids.push(paid(data.ddid))
    return group
  })

  // Packages have a cart of their own.
  const held = platform.keep(packages)
  // The array is new but its lines are the cart's own objects, so addCart can change a quantity
  // through it and the order call can remove lines by identity.
  const own = (memberId: number) => held.cart.filter(line => line.memberId === memberId)
  // Each of the `gwcids` is the activity id followed by a spec id: activity 12 with specs 3401 and
  // 3402 gives '123401,123402'. The order call relies on the activity id standing in front.
  platform.on('activity/packageSection/cartList', ({ member }) =>
    own(member.memberId).map(({ activityId, num }) => {
      const offer = held.find(activityId)
      const goods = offer.goods.map(cphtid => findSpec(shop, cphtid)!.goods)
      return {
        activityId,
        gwcids: offer.goods.map(cphtid => `${activityId}${cphtid}`).join(','),
        name: offer.name,
        packageNum: goods.length,
        img: goods.map(({ img }) => img).join(','),
        productName: goods.map(({ name }) => name).join(','),
        activityPrice: offer.price,
        originalPrice: offer.original,
        cartNum: num,
        endTime: offer.endTime,
      }
    }),
  )
  platform.on('activity/packageSection/cartDetail', ({ data }) => {
    const { goods, parts } = held.find(data.activityId)
    const full = goods.map(cphtid => findSpec(shop, cphtid)!)
    // One block per merchant, in the order in which their goods first appear in the package.
    return [...new Set(full.map(one => one.goods.shid))].map(shid => ({
      merchantId: shid,
      merchant: shop.shops.find(one => one.shid === shid)!.name,
      product: full
        .filter(one => one.goods.shid === shid)
        .map(({ goods: { name, img }, spec }) => ({
          img,
          djname: '精选',
          productName: name,
          norms: `${spec.smsl}${spec.smdw}`,
          activityPrice: parts.find(({ cphtid }) => cphtid === spec.cphtid)!.price,
          originalPrice: yuan(spec.prices.original * spec.units),
        })),
    }))
  })
  platform.on('activity/packageSection/addCart', ({ data, member: { memberId } }) => {
    const offer = held.find(data.activityId)
    const num = Number(data.num)
    // The sent number replaces the one in the cart, so it is compared with the limit by itself: 3
    // and then 2 leaves 2. A 0 is stored briefly and removed by the filter at the end.
    if (num > offer.most) refuse(`超过限购数量，每人限购${offer.most}份`)
    const line = own(memberId).find(({ activityId }) => activityId === offer.activityId)
    if (line) line.num = num
    else held.cart.push({ memberId, activityId: offer.activityId, num })
    held.cart = held.cart.filter(one => one.num > 0)
  })
  platform.on('web/doorder_taocan', call => {
    needs(call.data, 'n000067', 'b000367', 'istaocan')
    const ids = String(call.data.ids).split(',')
    // Looks only at the member's own cart. Since ordered lines are removed, sending the same order
    // again finds nothing and is refused.
    const chosen = own(call.member.memberId).filter(({ activityId }) =>
      ids.some(id => id.startsWith(String(activityId))),
    )
    if (!chosen.length) refuse('套餐已经下单', 10106)
    if (chosen.some(({ activityId }) => held.isOver(held.find(activityId))))
      refuse('套餐活动已结束')
    if (!chosen.every(({ activityId }) => held.isOffered(held.find(activityId))))
      refuse('套餐中有商品已下架')
    // Each part of a package becomes its own entry, with the number of packages as its quantity: 2
    // packages of 3 goods make three entries of 2. The activity id goes along onto the order line.
    const wanted = chosen.flatMap(({ activityId, num }) =>
      held
        .find(activityId)
        .parts.filter(({ cphtid }) => held.find(activityId).goods.includes(cphtid))
        .map(({ cphtid, price }): Wanted => [cphtid, num, price, activityId]),
    )
    const order = place(call, wanted, held.priceOf(chosen))
    // Comes after `place`, so a refused order leaves the packages in the cart. Lines that were not
    // chosen stay, as do those of other members.
    held.cart = held.cart.filter(line => !chosen.includes(line))
    return body({ code: 200, msg: '下单成功', data: null, orderid: order.ddid })
  })
}
