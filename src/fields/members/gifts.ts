import { type Amount, money, sum } from '@/common/amount'
import { reportCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'

type Id = string | number

/** Where a gift of goods stands. */
export const WAITING = 30346
export const PASSED = 30347
export const REJECTED = 30348
export const LEFT_OUT = 30359

export interface GiftLine {
  xqid: Id
  cpName?: string
  n15069C1?: Id
  /** Weight and worth. */
  zl?: Amount
  je?: Amount
  zt?: Id
}

/** What a store wants to give away; another call names its id in another way. */
export interface GiftRequest {
  hzId: Id
  zzdmc: string
  /** Of whoever has asked. */
  lxdh?: string
  xiangqing?: GiftLine[] | null
}

/** The body of every change of state. */
export const stateChange = (
  id: Id,
  ids: Id[],
  state: number,
  { czrId, zzdId }: { czrId: Id; zzdId: Id } = { czrId: 0, zzdId: 0 },
) => ({ czrId, id, ids, state: czrId === 0 ? state : String(state), zzdId })

export const linesOf = ({ xiangqing }: GiftRequest) => xiangqing ?? []

/** "1.2斤 ￥80.30" */
export const lineText = ({ zl, je }: GiftLine) => spaced(zl && `${zl}斤`, je && `￥${money(je)}`)

/** "3种 4.50斤 ￥21.00" */
export const sumText = (lines: readonly GiftLine[]) =>
  `${lines.length}种 ${money(sum(lines.map(({ zl }) => zl)))}斤 ￥${money(sum(lines.map(({ je }) => je)))}`

/** A member who gets a gift pack, and how it reaches them. */
export interface Recipient {
  /** Of the member. */
  hyh: string
  hym: string
  lxr?: string
  /** Their phone number. */
  lxdh?: string
  zt?: string
}
export const UNCONTACTED = '待联系'
export async function recipientsOf(zzdId: Id) {
  const path = '/giftOfGoods/searchingForMembersS'
  const { data } = await reportCalls.get<Recipient[] | null>(path, { zzdId })
  return (data ?? []).map(person => ({ ...person, zt: person.zt || UNCONTACTED }))
}

/**
 * What a scanned text says of goods: a label as a whole, or the number on the scales. Barcodes name no
 * single piece that could be given away.
 */
export function giftCode(text: string): { label: string; plu?: string } | undefined {
  if (text.includes(',')) return { label: text }
  if (/^\d{12,13}$/.test(text)) return undefined
  return { label: text, plu: text.slice(0, 4).replace(/^0+/, '') }
}
