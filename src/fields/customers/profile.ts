import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'

/** How a shop orders. No document names these fields. */
export interface OrderingSituation {
  dpmc?: string
  lxr?: string
  lxdh?: string
  dz?: string
  /** Orders and yuan: ever, and in the last thirty days. */
  zxdcs?: Amount
  zje?: Amount
  yxdcs?: Amount
  yje?: Amount
  /** The last order, and the days since. */
  zjxdsj?: string
  wxdts?: Amount
}

/** One of a shop's orders, in fields that no document names either. */
export interface RecentOrder {
  xdsj: string
  je: Amount
  lxdh?: string
  spmx?: { mc: string; guige?: string; sl?: Amount; je?: Amount }[] | null
}

export interface BoughtClass {
  mc: string
  je: Amount
  /** Of everything that the shop buys; 1 is all of it. */
  zb: Amount
}

export interface ContactRecord {
  time: string
  type: string
  name?: string | null
  content?: string | null
}

export const shopSection =
  <Answer>(path: string, htid: string | number, more = {}) =>
  async () =>
    (await storeCalls.post<Answer>(`store/${path}`, { htid, ...more })).data

/** What happened, in words; a mark that the customer was given stands out. */
export function contactText({ type, ...record }: ContactRecord) {
  const [name, content] = [record.name ?? '', record.content ?? '']
  if (type === '回收') return { text: '', mark: '' }
  if (type === '丢') return { text: `${name}【从我的客户】${content}【回客户池】`, mark: '' }
  if (type === '抢') return { text: `${name}【从客户池】${content}【到我的客户】`, mark: '' }
  return { text: `${name} 联系发券 标记对方为`, mark: content }
}
