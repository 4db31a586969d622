import { shopOfOrder } from '@/common/buyersShop'
import { confirm, masked } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { boundStores } from '@/fields/home'
import { isFresh } from '../openCart'
import type { OrderKeys } from '../orderEntries'
import { orderUnderWay } from '../ordersUnderWay'
import { receipts } from '../payment/receipts'

/** The shop that fresh goods were to go to. Not every list names it; where this phone has ordered, the cart tells. */
async function shopOf({ htid, hyid, ddid }: OrderKeys) {
  if (htid || !isFresh(hyid) || receipts.of(ddid)) return htid
  const [found] = await orderUnderWay(String(ddid)).catch(() => [])
  // What has been received is under way no more.
  return found ? found.htid : shopOfOrder(ddid)
}

async function wasForAnother(order: OrderKeys) {
  const shops = await patiently(() => boundStores()).catch(() => [])
  const own = shops.find(({ a2 }) => a2)
  if (!own || shops.length < 2) return false
  const htid = await shopOf(order).catch(() => undefined)
  return Boolean(htid) && String(own.htid) !== String(htid)
}

/** Carts, and payments without one, go by the shop that the buyer orders for: they may look at orders of another. */
export async function agreesToOwnShop(order: OrderKeys, what = '商品会送到您现在订货的门店') {
  if (!(await masked('加载中', () => wasForAnother(order), true))) return true
  const wording = { title: '这是另一家门店的订单', confirm: '继续' }
  return confirm(`${what}。要按这家的送，请先切换门店。`, wording)
}
