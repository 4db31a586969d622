/** A paid order that waits at a store, as lists and the store's socket name it. */
export interface PickupOrder {
  orderId: number | string
  orderNo: string
  orderType?: string
  payTime?: string
  pickupCode?: string | number
  productNum?: number | string
  status: string
  tel?: string
  address?: string
  visitTime?: string
  visitType?: string
  beginDelivery?: number | string
  offlineStoreId?: number | string
}
export const WAITING = '待取货'

export const TAKEN = '已取货'

/** Everybody here knows the own province and city. */
export function shortAddress(text?: string | null) {
  const address = String(text ?? '')
  const [province] = address.split('省')
  const city = address.indexOf('市')
  return address.includes('省') && province === '湖南' && city >= 0
    ? address.slice(city + 1)
    : address
}

/** What a customer's pick-up code names: the order and, if it says so, its store. */
export function pickupCode(text: string): { orderId: string; storeId?: string } {
  const [, second] = text.split(',')
  if (second) return { orderId: second }
  const [, orderId, storeId] = /=([^&]*)(?:&[^=]*=([^&]*))?/.exec(text) ?? []
  return orderId === undefined ? { orderId: text } : { orderId, storeId }
}
