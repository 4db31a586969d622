import { minus, round, times } from '@/common/amount'
import { priceOf, yuan } from '../../records/cart'
import type { Goods, Shops, Spec } from '../../records/shop'

/** The part of a price that pays for free delivery. */
const DELIVERY = 0.05

/** What buyers who compare prices see of a goods beside its specs. */
export function reportable(shop: Shops, goods: Goods) {
  const [mcname, djname = '普通'] = goods.name.split(' ')
  const seller = shop.shops.find(({ shid }) => shid === goods.shid)
  const units = goods.specs.map(({ prices }) => yuan(prices.member)).sort((a, b) => a - b)
  const [lowest, highest] = [apart(units[0]!), apart(units.at(-1)!)]
  const [offer = 0] = goods.specs
    .map(spec => specPrices(spec).cxjmx)
    .filter(Boolean)
    .sort((a, b) => a - b)
  return {
    mcname,
    djname,
    ggvalue: '产地直供',
    dlid: goods.bigClass,
    shid: goods.shid,
    shjc: seller?.name,
    kljc: seller?.kind,
    zxcxjmx: offer,
    zxdjmx: lowest.price,
    zxbyfmx: lowest.fee,
    zddjmx: highest.price,
    zdbyfmx: highest.fee,
  }
}

/** The prices of a spec, as usual and in a campaign. */
export function specPrices(spec: Spec) {
  const smzj = yuan(spec.prices.member * spec.units)
  const { price: spjg } = apart(smzj)
  const whole = yuan(priceOf(spec, 'member'))
  const { price: cxj, fee: byf } = apart(whole)
  const each = (amount: number) => round(amount / spec.units, 3)
  const byfmx = each(byf)
  // Buyers see both parts together: they have to come to the price of the unit.
  const campaign = spec.offer ? { cxj, cxjmx: minus(each(whole), byfmx) } : { cxj: 0, cxjmx: 0 }
  return { smzj, spjg, byf, byfmx, ...campaign }
}

function apart(whole: number) {
  const fee = round(times(whole, DELIVERY), 3)
  return { price: minus(whole, fee), fee }
}
