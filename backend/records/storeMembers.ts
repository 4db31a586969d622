import { type Platform, refuse } from '../platform'
import { timeText } from './orders'
import { offlineStores } from './stores'

/** Somebody who became a member in a self-service store, and what they have bought since. */
export interface StoreMember {
  n15052: number
  name: string
  phone: string
  storeId: number
  /** Who won them. */
  clerk: string
  joined: string
  fee: number
  renewed: boolean
  purchases: Purchase[]
}

export interface Purchase {
  orderId: number
  time: string
  storeId: number
  amount: number
  lines: { name: string; unit: string; num: number; amount: number }[]
}

export const clerks = ['小吴', '阿珍', '小邓']
const surnames = [...'陈李王张刘周黄吴徐孙']
const given = ['静', '建国', '晓梅', '志强', '丽', '海燕', '俊']
const MEMBERS = 66
const DAY = 86_400_000

function makeStoreMembers({ shop }: Platform) {
  const goods = shop.fresh
  const purchase = (member: number, place: number): Purchase => {
    const lines = Array.from({ length: 1 + ((member + place) % 3) }, (_, line) => {
      const { name, specs } = goods[(member * 17 + place * 5 + line * 31) % goods.length]!
      const price = Math.round((specs[0]!.prices.member * specs[0]!.units) / 10) / 100
      return { name, unit: '件', num: 1 + (line % 2), amount: price * (1 + (line % 2)) }
    })
    return {
      orderId: 7_000_000 + member * 100 + place,
      time: timeText(Date.now() - (place * 4 + (member % 3)) * DAY),
      storeId: offlineStores[member % 3]!.offlineStoreId,
      amount: Math.round(lines.reduce((sum, { amount }) => sum + amount, 0) * 100) / 100,
      lines,
    }
  }
  const all = Array.from(
    { length: MEMBERS },
    (_, place): StoreMember => ({
      n15052: 52_001 + place,
      name: surnames[place % surnames.length]! + given[place % given.length]!,
      phone: place % 9 === 4 ? '' : `1360000${String(1000 + place)}`,
      storeId: offlineStores[place % 3]!.offlineStoreId,
      clerk: clerks[(place >> 1) % clerks.length]!,
      joined: timeText(Date.now() - Math.floor(place * 0.6) * DAY),
      fee: place % 4 ? 99 : 199,
      renewed: place % 5 === 2,
      purchases: Array.from({ length: place % 5 }, (_, time) => purchase(place, time)),
    }),
  )
  return {
    all,
    /** Who joined in a period, in one of these stores or in any. */
    joined: (start: string, end: string, stores: number[] = []) =>
      all.filter(({ joined, storeId }) => {
        const day = joined.slice(0, 10)
        return day >= start && day <= end && (!stores.length || stores.includes(storeId))
      }),
    find: (id: unknown) =>
      all.find(({ n15052 }) => n15052 === Number(id)) ?? refuse('没有这个会员'),
  }
}

export const storeMembersOf = (platform: Platform) => platform.keep(makeStoreMembers)
