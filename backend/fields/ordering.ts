import { bigClasses, EVERYTHING, smallClasses } from '../goods'
import { body, type Platform, refuse } from '../platform'
import type { CartLine, Goods, PriceKind, Spec } from '../shop'

/** Fresh goods by class, and the cart that restaurants and members fill with them. */
export default function ordering(platform: Platform) {
  const { shop } = platform

  platform.on('role/checkpointpermissioin', ({ member }) => member.account === 'restaurant')

  platform.on('web/daleinew', ({ data }) =>
    body({ code: 200, msg: '', list: isFresh(data.hyid) ? bigClasses : [] }),
  )
  platform.on('web/xiaolei', ({ data }) =>
    body({ code: 200, msg: '', list: smallClasses(Number(data.dlid)) }),
  )

  for (const path of ['search/product/xlnew', 'search/product/list'])
    platform.on(path, ({ data, member }) => {
      const found = shop.goods.filter(
        ({ hyid, bigClass, smallClass }) =>
          hyid === 1 &&
          (!data.dlid || [bigClass, EVERYTHING].includes(Number(data.dlid))) &&
          (!data.xlid || smallClass === Number(data.xlid)),
      )
      const start = (data.pageNum - 1) * data.pageSize
      return {
        total_num: found.length,
        list: found.slice(start, start + data.pageSize).map(goods => entry(goods, member.memberId)),
      }
    })

  for (const path of ['web/addcart', 'web/addcartNew'])
    platform.on(path, ({ data, member }) => {
      const problem = setLine(member.memberId, Number(data.cphtid), Number(data.num))
      // Some screens read the outcome of this call inside `result`.
      const outcome = { code: problem ? 500 : 200, msg: problem || '操作成功' }
      return body({ ...outcome, data: null, result: outcome })
    })

  platform.on('web/carttotal', ({ data, member }) => {
    const lines = linesOf(member.memberId)
    return {
      xdje: total(lines, Number(data.operator) === 1 ? 'purchase' : 'member'),
      yuanjiajine: total(lines, 'original'),
      xdcs: lines.length,
      deliveryAmount: 100,
      vipFlag: member.memberFlag,
      mcEndTime: '21:00',
    }
  })

  platform.on('shopping/shoppingCart', ({ member }) => {
    const lines = linesOf(member.memberId)
    const groups = (day: CartLine['day']) =>
      shop.shops
        .map(({ shid, name }) => ({
          merchantId: shid,
          merchant: name,
          product: lines
            .filter(({ line, goods }) => line.day === day && goods.shid === shid)
            .map(cartEntry),
        }))
        .filter(({ product }) => product.length)
    return { tomorrow: groups('tomorrow'), afterTomorrow: groups('afterTomorrow') }
  })

  const specs = new Map(
    shop.goods.flatMap(goods => goods.specs.map(spec => [spec.cphtid, { goods, spec }])),
  )

  const linesOf = (memberId: number) =>
    shop.cart
      .filter(line => line.memberId === memberId)
      .map(line => ({ line, ...specs.get(line.cphtid)! }))

  /** Puts so many of a spec into a cart, 0 for none; answers what speaks against it. */
  function setLine(memberId: number, cphtid: number, num: number) {
    const spec = specs.get(cphtid)?.spec ?? refuse('商品已下架')
    if (!Number.isInteger(num) || num < 0) return '商品数量有误'
    if (num > spec.buhuo) return '库存不足'
    const place = shop.cart.findIndex(line => line.memberId === memberId && line.cphtid === cphtid)
    if (!num) shop.cart.splice(place, place < 0 ? 0 : 1)
    else if (place >= 0) shop.cart[place]!.shuliang = num
    else
      shop.cart.push({
        gwcid: nextLine++,
        memberId,
        cphtid,
        shuliang: num,
        sfgx: 100,
        day: spec.hdname === '预售产品' ? 'afterTomorrow' : 'tomorrow',
      })
  }
  let nextLine = 1

  function entry(goods: Goods, memberId: number) {
    const inCart = (spec: Spec) =>
      shop.cart.find(line => line.memberId === memberId && line.cphtid === spec.cphtid)?.shuliang
    const list = goods.specs.map(spec => ({
      ...specFields(goods, spec),
      sl: inCart(spec) ?? 0,
    }))
    return { ...list[0], list }
  }
}

const isFresh = (hyid: string) => ['', '1'].includes(String(hyid ?? ''))

const yuan = (thousandths: number) => thousandths / 1000

const total = (lines: { line: { shuliang: number }; spec: Spec }[], kind: PriceKind) =>
  Math.round(
    lines.reduce((sum, { line, spec }) => sum + line.shuliang * spec.prices[kind] * spec.units, 0) /
      10,
  ) / 100

const cartEntry = ({ line, goods, spec }: { line: CartLine; goods: Goods; spec: Spec }) => ({
  ...specFields(goods, spec),
  gwcid: line.gwcid,
  shuliang: line.shuliang,
  sfgx: line.sfgx,
})

function specFields({ mcid, shid, name, img }: Goods, { prices, units, ...spec }: Spec) {
  const { member, original, purchase } = prices
  return {
    ...spec,
    mcid,
    shid,
    mcname: name,
    img,
    zxdj: yuan(member),
    ydvip: yuan(member * units),
    ydvipmx: yuan(member),
    yuanjia: yuan(original * units),
    yuanjiamx: yuan(original),
    supplierPrice: yuan(purchase * units),
    supplierPriceDetail: yuan(purchase),
    zdcxjmx: spec.hdname ? yuan(member) : 0,
    zxcxjmx: 0,
  }
}
