import { sum } from '@/common/amount'
import { isPutAside } from './communityCart'
import { EVERYTHING } from './goods'
import type { CartLine, Goods, OrderLine, PriceKind, Shops, Spec } from './shop'

/** A cart line with the goods behind it. */
export interface FullLine<Line extends CartLine = CartLine> {
  line: Line
  goods: Goods
  spec: Spec
}

export function findSpec({ goods }: Shops, cphtid: number) {
  for (const entry of goods)
    for (const spec of entry.specs) if (spec.cphtid === cphtid) return { goods: entry, spec }
}

/** Approved and on the shelf, and sold to whoever asks. */
export const isOffered = ({ state, review, deleted, channels }: Spec, asker?: Shops['asker']) =>
  state === 1 &&
  review === 100 &&
  !deleted &&
  !(asker && channels && (channels.stores === 100 || channels[asker.kind] === 101))

/** Whether its merchant sells a goods, as far as staff let it, to whoever asks. */
export const isOpenFor = (
  { shops, asker, limits, blocks }: Shops,
  { shid, hyid, bigClass, mcid }: Goods,
) =>
  !shops.find(one => one.shid === shid)?.closed &&
  (hyid !== 1 || (limits.get(shid)?.some(id => [bigClass, EVERYTHING].includes(id)) ?? true)) &&
  !blocks.some(({ cpId, htId }) => cpId === mcid && htId === asker?.htid)

/** Whether it can be ordered by now: the goods or the whole shop may have been taken away since. */
export const isSold = (shop: Shops, { goods, spec }: Pick<FullLine, 'goods' | 'spec'>) =>
  isOffered(spec, shop.asker) && isOpenFor(shop, goods)

/** What there is of it, however many can be ordered. */
export const inStock = ({ stock, buhuo }: Spec) => stock ?? buhuo
export function setStock(spec: Spec, count: number) {
  spec[spec.stock === undefined ? 'buhuo' : 'stock'] = count
}

export const fullLines = <Line extends CartLine>(shop: Shops, lines: Line[]): FullLine<Line>[] =>
  lines.map(line => ({ line, ...findSpec(shop, line.cphtid)! }))

/** What a member's cart holds: of one shop, of one industry, or everything. */
export const cartOf = (
  shop: Shops,
  memberId: number,
  { shid, hyid }: { shid?: unknown; hyid?: unknown } = {},
) =>
  fullLines(
    shop,
    shop.cart.filter(line => line.memberId === memberId),
  ).filter(({ goods }) =>
    shid ? goods.shid === Number(shid) : !hyid || goods.hyid === Number(hyid),
  )

/** The industry whose cart each member has read last: ticks are meant for that one. */
export const lastReadCarts = () => new Map<number, unknown>()

/** Packages and communities have prices and limits of their own; gifts have none. */
export const isOfCampaign = (line: CartLine & Partial<OrderLine>) =>
  !line.activityId && !line.gift && !isPutAside(line)

/** Why a member can't have so many of a spec while it is promoted. */
export function overLimit({ orders }: Shops, member: number, { cphtid, offer }: Spec, num: number) {
  if (!offer) return undefined
  const { most = Number.POSITIVE_INFINITY, total = Number.POSITIVE_INFINITY, start = '' } = offer
  // As of the stock, only what is paid is gone.
  const sold = orders
    .filter(({ state }) => ['underWay', 'delivered', 'done'].includes(state))
    .flatMap(({ lines, placed }) => (placed < start ? [] : lines))
    .filter(line => line.cphtid === cphtid && isOfCampaign(line))
  const pieces = (lines: CartLine[]) => sum(lines.map(({ shuliang }) => shuliang))
  const own = sold.filter(({ memberId }) => memberId === member)
  if (num + pieces(own) > most) return `每人限购${most}份`
  const left = total - pieces(sold)
  if (num > left) return left > 0 ? `活动商品只剩${left}份` : '活动商品已售完'
}

/** Puts so many of a spec into a cart, 0 for none; answers what speaks against it. */
export function setLine(shop: Shops, memberId: number, cphtid: number, num: number) {
  const found = findSpec(shop, cphtid)
  if (!found || (num && !isSold(shop, found))) return '商品已下架'
  const { spec } = found
  if (!Number.isInteger(num) || num < 0) return '商品数量有误'
  if (num > spec.buhuo) return '库存不足'
  const line = shop.cart.find(one => one.memberId === memberId && one.cphtid === cphtid)
  const over = num > (line?.shuliang ?? 0) && overLimit(shop, memberId, spec, num)
  if (over) return over
  if (!num) shop.cart = shop.cart.filter(one => one !== line)
  else if (line) line.shuliang = num
  else
    shop.cart.push({
      gwcid: ++shop.lastLine,
      memberId,
      cphtid,
      shuliang: num,
      sfgx: 100,
      day: spec.hdname === '预售产品' ? 'afterTomorrow' : 'tomorrow',
    })
}

/** Adds goods to a cart, as many as there are; answers which of its lines hold them. */
export function intoCart(shop: Shops, memberId: number, lines: CartLine[]) {
  const cart = () => shop.cart.filter(line => line.memberId === memberId)
  for (const { cphtid, shuliang } of lines) {
    const held = cart().find(line => line.cphtid === cphtid)?.shuliang ?? 0
    const { buhuo } = findSpec(shop, cphtid)!.spec
    setLine(shop, memberId, cphtid, Math.min(held + shuliang, buhuo))
  }
  return cart().filter(({ cphtid }) => lines.some(line => line.cphtid === cphtid))
}

export const yuan = (thousandths: number) => thousandths / 1000

/** Thousandths of a yuan for one spec: members buy at the price of its campaign, unless theirs is lower. */
export function priceOf({ prices, units, offer }: Spec, kind: PriceKind) {
  const usual = prices[kind] * units
  return kind === 'member' && offer ? Math.min(offer.price, usual) : usual
}

/** What lines come to, in yuan and cents. */
export const total = (lines: FullLine[], kind: PriceKind) =>
  Math.round(
    lines.reduce((sum, { line, spec }) => sum + line.shuliang * priceOf(spec, kind), 0) / 10,
  ) / 100

/** Ids that travel as one text, joined by commas; "" and "-1" stand for none. */
export const idsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(id => id && id !== '-1')
    .map(Number)
