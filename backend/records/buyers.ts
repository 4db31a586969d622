/*
 * Builds the demonstration buyers from the member accounts and the guest, then changes them in
 * place. Lookups go by member number, and both the delivery and the balance functions mutate the
 * buyer object they reach. A buyer's balance and its newest movement must agree, so payments
 * belong in the function that writes both.
 */
import { round } from '@/common/amount'
import { dateText, shiftDays, today } from '@/common/period'
import { demoMembers, guest } from './accounts'
import type { CustomerShop } from './customerShops'
import type { Buyer, Shops } from './shop'

const known: Record<string, Partial<Buyer>> = {
  restaurant: {
    vipFlag: 100,
    days: 120,
    balance: 168.5,
    htid: 4001,
    address: '岳麓区麓谷大道 27 号 湘味小馆(麓谷店)',
    slot: { id: 109, text: '明天9-12点' },
    spot: '后门冷柜',
    storeId: 6002,
  },
  member: {
    vipFlag: 100,
    days: 120,
    balance: 86.4,
    htid: 4012,
    address: '开福区林语路 88 号 河畔花园 3 栋 1204',
    slot: { id: 8, text: '明天15-16点' },
    spot: '门口鞋柜',
    storeId: 6001,
  },
}

/** Where the balance of the demonstration comes from. */
function firstTopUp(balance: number): Buyer['movements'] {
  const time = dateText(shiftDays(today(), -12), 'yyyy-MM-dd 10:24:00')
  return balance ? [{ time, text: '充值', amount: balance, balance }] : []
}

/**
 * The spread of known values comes last so that it overrides the defaults; movements are built
 * from the same balance.
 */
export const demoBuyers = (): Buyer[] =>
  [...demoMembers(), guest].map(({ account, memberId }) => ({
    memberId,
    vipFlag: 101,
    balance: 0,
    movements: firstTopUp((memberId && known[account]?.balance) || 0),
    days: 0,
    address: '',
    slot: { id: 10, text: '明天7-8点' },
    spot: '',
    storeId: '',
    ...(memberId ? known[account] : {}),
  }))

export const buyerOf = ({ buyers }: Pick<Shops, 'buyers'>, id: number) =>
  buyers.find(({ memberId }) => memberId === id)!

/** Where the cart of a buyer goes, and when: a place names its hours as "PM:13:00-18:00". */
export function deliverBuyerTo(
  shops: Pick<Shops, 'buyers'>,
  id: number,
  place?: Pick<CustomerShop, 'htid' | 'shdz' | 'cfwz' | 'pssj'>,
) {
  const buyer = buyerOf(shops, id)
  // "PM:13:00-18:00" yields 13 and 18, hence slot id 113; without a place nothing matches and the
  // old slot stays.
  const [from, to] = (String(place?.pssj).match(/\d+(?=:\d\d(-|$))/g) ?? []).map(Number)
  Object.assign(buyer, { htid: place?.htid, address: place?.shdz ?? '', spot: place?.cfwz ?? '' })
  if (to) buyer.slot = { id: 100 + from!, text: `明天${from}-${to}点` }
}

/** Pays into a balance, or out of it, and keeps the movement. */
export function moveBalance(buyer: Buyer, amount: number, text: string) {
  if (!amount) return
  buyer.balance = round(buyer.balance + amount)
  const time = dateText(new Date(), 'yyyy-MM-dd HH:mm:ss')
  // Newest first, with the balance as it stands after this payment; money going out has a negative
  // amount.
  buyer.movements.unshift({ time, text, amount: round(amount), balance: buyer.balance })
}
