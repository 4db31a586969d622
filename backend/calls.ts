import type { Member } from './records/accounts'

// biome-ignore lint/suspicious/noExplicitAny: what a call sends is checked by its own handler.
export type Sent = Record<string, any>

export interface Call {
  method: string
  /** Query, JSON and form fields alike. */
  data: Sent
  /** Who calls; only calls registered as open can be without. */
  member: Member
  deviceId: string
  headers: Headers
}

export type Handler = (call: Call) => unknown

export class Refusal {
  constructor(readonly reply: { code: number; msg: string; data: unknown }) {}
}

/** Ends a handler with a refusal: `refuse('库存不足')`. */
export function refuse(msg: string, code = 500, data: unknown = null): never {
  throw new Refusal({ code, msg, data })
}

/** Refuses a call without these fields: the services insist on them, whatever they are to a stand-in. */
export function needs(data: Sent, ...fields: string[]) {
  const missing = fields.filter(field => data[field] === undefined)
  if (missing.length) refuse(`缺少参数 ${missing.join(', ')}`)
}

export class Body {
  constructor(readonly json: unknown) {}
}

/** Answers these very fields, where a service puts its payload beside `data` or sends bare rows. */
export const body = (json: unknown) => new Body(json)

/** Says what was done, with further fields beside the message. */
export const done = (msg = '操作成功', more: object = {}) =>
  body({ code: 200, msg, data: null, ...more })

/** The page of the rows that a call asks for. */
export const paged = <Row>(rows: readonly Row[], { pageNum, pageSize }: Sent) =>
  rows.slice((pageNum - 1) * pageSize, pageNum * pageSize)
