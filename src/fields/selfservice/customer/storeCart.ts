import { type Amount, minus, round, sum } from '@/common/amount'
import { eventBus, pageEvents } from '@/common/events'
import { isYes } from '@/common/flags'
import { type CallSettings, storeCalls } from '@/common/requests'
import { type CartLine, type CartProfile, useCart } from '@/fields/ordering'
import type { StoreChoice } from '@/state/session'

/** A line of the cart that a customer keeps at a self-service store. */
interface StoreCartLine {
  gwcid: number
  n000069: number
  sl: Amount
  /** 100: weighed. */
  sfcz: number | string
  /** 101: the quantity is fixed. */
  isupdate?: number | string
  mcname: string
  cpbm?: string
  djname?: string
  smsl?: Amount
  smdw: string
  img?: string
  hyzj: Amount
  smzj: Amount
  fhyzj: Amount
  nonMemberPrices: Amount
}
/** What chosen lines come to. */
export interface StoreCartTotals {
  money: Amount
  fhyMoney: Amount
  yue: Amount
  payable: Amount
  fhyPayable: Amount
  /** 100 a member. */
  isvip: number | string
  paotuifei: Amount
  ptyhqMoney: Amount
  ptyhqid: number | string
}
export interface ErrandOption {
  id: number | string
  name?: string
  money: Amount
}

/** What an errand to the door costs for these goods. */
export const errandFee = (totals: Partial<StoreCartTotals>, errand?: ErrandOption) =>
  errand ? sum([errand.money, totals.paotuifei]) : 0

/** What is to pay: with a membership card that is bought along, and an errand to the door. */
export function storeDue(
  totals: Partial<StoreCartTotals>,
  { card, errand }: { card?: { price: Amount }; errand?: ErrandOption },
) {
  const fee = errandFee(totals, errand)
  const due = card
    ? minus(sum([totals.money, card.price, fee]), totals.ptyhqMoney, totals.yue)
    : minus(sum([isYes(totals.isvip) ? totals.payable : totals.fhyPayable, fee]), totals.ptyhqMoney)
  return Math.max(0, round(due, 3))
}

/** What is scanned, and what the union merchants' stores sell, has calls of its own. */
const isApart = ({ isdazhe }: StoreChoice, scanned?: boolean) => scanned || isYes(isdazhe)

/** It may come from a link. */
const at = ({ communityId }: StoreChoice) => `hdid=${encodeURIComponent(communityId ?? '')}`

/** What a customer keeps in the cart of a store; nobody has one without a store. */
export async function readStoreCart(
  store: StoreChoice,
  settings: CallSettings = {},
  scanned?: boolean,
) {
  if (!store.communityId) return []
  const path = isApart(store, scanned) ? 'shopcartlistnew' : 'shopcartlist'
  const { data } = await storeCalls.post<StoreCartLine[] | null>(
    `shop/${path}?${at(store)}`,
    {},
    { unsaid: ['重复'], ...settings },
  )
  return data ?? []
}

const announce = () => {
  eventBus.emit('new-gwuchenum')
  pageEvents.emit('add-to-edit', {})
}

/** The same cart, as the store's goods change it. */
export const storeGoodsCart = (store: StoreChoice): CartProfile => ({
  name: `store ${store.communityId}`,
  async read(settings) {
    return (await readStoreCart(store, settings)).map(({ n000069, sl }) => [n000069, sl])
  },
  path: '/shop/addcartShop1',
  send: 'query',
  id: 'n000069',
  fields: { hdid: store.communityId },
  announce,
})

/** The cart that a customer keeps at a store; whoever scans there sees the same one. */
export function useStoreCart(store: () => StoreChoice, { scanned }: { scanned?: boolean } = {}) {
  const hdid = () => store().communityId
  return useCart({
    name: `store ${hdid()}`,
    async read() {
      const product = (await readStoreCart(store(), {}, scanned)).map(line => ({
        ...line,
        // Goods of the stores have pages of their own.
        mcid: 0,
        cphtid: line.n000069,
        cpname: line.mcname,
        img: line.img ?? '',
        norms: [`规格:${line.smsl ?? ''}${line.smdw ?? ''}`, line.cpbm, line.djname]
          .filter(Boolean)
          .join(' · '),
        vipPrice: Number(line.hyzj),
        noVipPrice: Number(line.fhyzj),
        sl: Number(line.sl),
        // Only the service knows the stock.
        buhuo: Number.POSITIVE_INFINITY,
        decimals: isYes(line.sfcz) ? 3 : undefined,
        fixed: Number(line.isupdate) === 101,
        checked: true,
      }))
      return product.length
        ? [{ title: '', groups: [{ merchantId: 0, merchant: '', product }] }]
        : []
    },
    async sum(ids) {
      const path = isApart(store(), scanned) ? 'shoplistJinevipNew' : 'shoplistJinevip'
      const { data } = await storeCalls.post<StoreCartTotals[] | null>(
        `shop/${path}?ids=${ids}&${at(store())}`,
        { ids, hdid: hdid() },
        { refused: false, offline: false },
      )
      const found = data?.[0]
      if (!found) return undefined
      return {
        ...found,
        vipPrice: found.money,
        noVipPrice: found?.fhyMoney,
        vipFlag: Number(found?.isvip),
        balance: found?.yue,
        ptj_je: found?.ptyhqMoney,
        ptyhqid: found?.ptyhqid ?? -1,
      }
    },
    totals: true,
    typedAs: 1,
    async remove(ids) {
      for (const id of ids.split(',')) await storeCalls.post(`web/deleten15150?n15150id=${id}`)
    },
    profile: line => ({
      name: `store line ${line.gwcid}`,
      path: 'shop/addcartShop2ByN15150',
      id: 'n000069',
      fields: { hdid: hdid(), n15150: line.gwcid },
      announce,
    }),
  })
}

/**
 * After a payment without an answer: whether these lines, joined by ",", have left the cart. They were
 * paid, unless the customer has taken them out on another phone.
 */
export async function hasLeftCart(cart: ReturnType<typeof useStoreCart>, ids: string) {
  await cart.days.reload()
  const isPaid = ({ gwcid }: CartLine) => ids.split(',').includes(String(gwcid))
  return cart.days.state === 'here' && !cart.lines.some(isPaid)
}
export const LEFT_CART = '商品已不在购物车里，请核对已支付的订单'

/** What the store's cart says of a line beyond what every cart does. */
export const storeLine = (line: CartLine) => line as CartLine & StoreCartLine
