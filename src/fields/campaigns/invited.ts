import { type CampaignRow, hasSpec, type PickedGoods } from './creation'

export interface Merchant {
  merchantId: number | string
  merchantName: string
}
/** A merchant who is invited to a package, with the goods asked of it. */
export interface InvitedMerchantEntry {
  shanghu?: Merchant
  list: CampaignRow[]
}

const isOf = (entry: InvitedMerchantEntry, shid: unknown) =>
  entry.shanghu !== undefined && String(entry.shanghu.merchantId) === String(shid)

/**
 * Takes goods that were picked for an entry into the list, each into one entry: the one it was picked
 * for if that is its merchant's, else the merchant's first or a new one. Answers whether some were
 * there already.
 */
export function inviteGoods(
  list: InvitedMerchantEntry[],
  current: InvitedMerchantEntry,
  picked: readonly PickedGoods[],
  merchants: readonly Merchant[],
) {
  // Goods whose merchant could not be told stay, with their prices.
  if (!current.shanghu && !current.list.length) list.splice(list.indexOf(current), 1)
  let repeated = false
  for (const goods of picked) {
    const { shid } = goods.item
    let entry = isOf(current, shid) ? current : list.find(one => isOf(one, shid))
    if (!entry) {
      const shanghu = merchants.find(({ merchantId }) => String(merchantId) === String(shid))
      entry = { shanghu, list: [] }
      list.push(entry)
    }
    // A merchant may have several entries.
    if (list.some(one => hasSpec(one.list, goods.item2.cphtid))) repeated = true
    else entry.list.push({ 商品: goods, 价格: '', 便宜: '' })
  }
  return repeated
}
