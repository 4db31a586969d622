/*
 * Keeps the sales record of the customers' restaurants and tells what each has bought. Records are
 * created when the pool is first read and then reused, so notes, contacts and status last between
 * calls. Both lookups go through the full list, which is how a newly registered shop gets its
 * record. Purchases come from real orders once a member is bound to the shop, and from an invented
 * history otherwise.
 */
import { round, sum } from '@/common/amount'
import { today } from '@/common/period'
import type { Platform } from '../platform'
import type { Member } from './accounts'
import { fullLines } from './cart'
import { type CustomerShop, customerShopsOf } from './customerShops'
import { paidFor, timeText } from './orders'

/** What sales staff know of a customer's shop. */
export interface PoolEntry {
  /**
   * The contract number plus 50_000, so shop 4021 has entry 54_021; the two numbers are not
   * interchangeable in lookups.
   */
  id: number
  shop: CustomerShop
  /** One of `customerStatuses`. */
  status: number
  /** The newest first. */
  notes: { date: string; time: string; ryName: string; remarkMessage: string }[]
  contacts: { time: string; type: string; name: string; content: string }[]
  /** The day on which somebody has last called it. */
  called?: string
  /** The member number of whom a colleague has taken it from. */
  lostBy: string
}

export interface Purchase {
  time: string
  amount: number
  lines: { mcid: number; name: string; spec: string; num: number; amount: number }[]
}

/**
 * Ids follow the order, starting at 1. `OPEN` and `REGULAR` below rely on it: 2 is 待联系 and 5 is
 * 老客户, so a name inserted before them would shift their meaning.
 */
export const customerStatuses = ['已关店', '待联系', '有意向', '已拒绝', '老客户'].map(
  (name, place) => ({ id: place + 1, name }),
)
const OPEN = 2
const REGULAR = 5

const DAY = 86_400_000
/** How often the shops order whose accounts are not played here, in days. */
const paces = [9, 1, 3, 2, 21]

function makeCustomerPool(platform: Platform) {
  const { shop } = platform
  const customers = customerShopsOf(platform)
  const entries = new Map<number, PoolEntry>()
  const histories = new Map<number, Purchase[]>()

  function newEntry(customer: CustomerShop): PoolEntry {
    // A shop whose `ryId` matches no member starts as open, without contacts.
    const colleague = platform.members.find(({ ccno }) => ccno === customer.ryId)
    // A shop that the manager account looks after counts as taken from the sales account, whose
    // member number then goes into `lostBy`.
    const isLost = colleague?.account === 'manager'
    return {
      id: customer.htid + 50_000,
      shop: customer,
      status: colleague ? REGULAR : OPEN,
      notes: [],
      contacts: colleague
        ? [
            {
              time: timeText(Date.now() - 20 * DAY),
              type: '抢',
              name: colleague.uname,
              content: customer.dpmc,
            },
          ]
        : [],
      lostBy: isLost ? platform.member('sales').ccno : '',
    }
  }

  /** Every restaurant, those that have registered meanwhile, too. */
  const all = () =>
    customers.shops
      .filter(({ kind }) => kind === '企业地址')
      .map(customer => {
        // Hands out the same object each time; a new one would lose what was noted in the
        // meantime.
        const entry = entries.get(customer.htid) ?? newEntry(customer)
        entries.set(customer.htid, entry)
        return entry
      })

  function demoHistory({ htid }: CustomerShop): Purchase[] {
    // Shop 4014 gets 4014 % 5 = 4, a pace of 21 days, and so ceil(90 / 21) = 5 purchases; shop
    // 4021 orders daily and gets 90.
    const pace = paces[htid % paces.length]!
    const { fresh } = shop
    return Array.from({ length: Math.ceil(90 / pace) }, (_, place) => {
      const lines = Array.from({ length: 2 + ((htid + place) % 3) }, (_, line) => {
        // Needs at least 60 fresh goods. Steps of 11 keep the two to four lines of one purchase on
        // different goods.
        const { mcid, name, specs } = fresh[(htid * 7 + place * 5 + line * 11) % 60]!
        const [{ smsl, smdw, units, prices }] = specs as [(typeof specs)[number]]
        const num = 1 + ((place + line) % 4)
        const amount = round((prices.member * units * num) / 1000)
        return { mcid, name, spec: `${smsl}${smdw}`, num, amount }
      })
      // Place 0 is the newest, so the history needs no sorting: shop 4014 bought 0, 21, 42, 63 and
      // 84 days ago.
      return {
        time: timeText(Date.now() - (place * pace + (htid % 3)) * DAY),
        amount: round(sum(lines.map(({ amount }) => amount))),
        lines,
      }
    })
  }

  return {
    all,
    find: (id: unknown) => all().find(entry => entry.id === Number(id)),
    ofShop: (htid: unknown) => all().find(entry => entry.shop.htid === Number(htid)),

    /** What a shop has bought of fresh goods, the latest first. */
    purchasesOf(customer: CustomerShop): Purchase[] {
      const bound = customers.bindings.filter(({ htid }) => htid === customer.htid)
      const buyers = bound.filter(({ current }) => current).map(({ memberId }) => memberId)
      const orders = shop.orders.filter(
        ({ memberId, hyid, state }) =>
          buyers.includes(memberId) && hyid === 1 && !['unpaid', 'cancelled'].includes(state),
      )
      // Looks at former bindings too: a shop that has a member but is nobody's current one gets an
      // empty list, not an invented history.
      if (!bound.length) {
        // Kept after the first call, since times are counted back from now and would otherwise
        // move with each reading.
        const history = histories.get(customer.htid) ?? demoHistory(customer)
        histories.set(customer.htid, history)
        return history
      }
      return orders
        .map(({ placed, amount, lines }) => ({
          time: placed,
          amount,
          lines: fullLines(shop, lines).map(one => ({
            mcid: one.goods.mcid,
            name: one.goods.name,
            spec: `${one.spec.smsl}${one.spec.smdw}`,
            num: one.line.shuliang,
            amount: paidFor(one.line),
          })),
        }))
        .sort((a, b) => b.time.localeCompare(a.time))
    },

    /** Every move and every contact stands in the shop's record. */
    note(entry: PoolEntry, member: Member, type: string, content = entry.shop.dpmc) {
      // Goes to the front, which keeps the newest contact first.
      entry.contacts.unshift({ time: timeText(Date.now()), type, name: member.uname, content })
    },
    // Compares only how the texts begin, so full times and plain days both fit; a shop never
    // called gives "", which doesn't match.
    contactedToday: (entry: PoolEntry) =>
      [
        entry.called ?? '',
        ...entry.contacts.map(({ time }) => time),
        ...entry.notes.map(({ date }) => date),
      ].some(time => time.startsWith(today())),
  }
}

/** What sales staff know of the customers' shops, and whose each of them is. */
export const customerPoolOf = (platform: Platform) => platform.keep(makeCustomerPool)
