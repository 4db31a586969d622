import type { Amount } from '@/common/amount'
import { laidOver } from '@/common/laidOver'
import { storeService } from '@/common/requests'

type Id = string | number

/** A new case of an order's line, one that waits, or the question who bears a settled one. */
export type Mode = 'new' | 'pending' | 'liability'

/** What a screen is opened with: an order's line, or a case of it. */
export interface Opened {
  ddid?: Id
  ddmxid?: Id
  shouhouid?: Id
  htid?: Id
  /** The case of a line that was rejected before. */
  mxid?: Id
  zbid?: Id
  chulizt?: Id
  cpmc?: string
  mfsl?: Amount
  dw?: string
}

/** The line and its case, as the service sends them. */
export interface CaseDetail {
  ddid?: Id
  ddmxid: Id
  htid: Id
  shouhouid?: Id
  shouhoumxid?: Id
  tomorrow?: string | null
  isShuangbu?: Id
  wentitypeid?: Id
  xdl: Amount
  ddw?: string
  dw?: string
  zhifuje: Amount
  youhuijine?: Amount
  yhje?: Amount
  xlid?: Id
  pinji?: Id
  /** As the buyer applied. */
  bili?: Id
  yuanyin?: string
  img?: string
  sqsj?: string
  /** What was refunded. */
  tuikuanje?: Amount
  dpmc?: string
  lxr?: string
  lxdh?: string
  xcy?: string
  dz?: string
  psr?: string
  psrdh?: string
  cpmc?: string
  shanghu?: string
}

const details: Record<Mode, (opened: Opened) => [path: string, data: Record<string, unknown>]> = {
  new: ({ ddmxid, ddid }) => ['shouhoucp', { ddmxid, ddid }],
  pending: ({ shouhouid, ddid }) => ['daichulixq', { shouhouid, ddid }],
  liability: ({ shouhouid }) => ['yichulixiangqing', { shouhouid }],
}
/** A customer's shop, and who looks after it. */
type Customer = Pick<CaseDetail, 'dpmc' | 'lxr' | 'lxdh' | 'xcy' | 'dz'>
export const findCustomer = async (htid: Id) =>
  (await storeService.post<Customer | null>('/kefushouhou/shouhoukehu', { htid })).data

export async function findCase(mode: Mode, opened: Opened) {
  const [path, data] = details[mode](opened)
  const detail = (await storeService.post<CaseDetail | null>(`/kefushouhou/${path}`, data)).data
  if (mode !== 'new' || !detail) return detail
  // An order's line doesn't say whose it is, and customer service works for many at once.
  const customer = await findCustomer(detail.htid).catch(() => null)
  return laidOver(customer, detail)
}

/** A buyer of whom the platform wants no more. */
const FOR_EVER = 99999
export const blockCustomer = (htId?: Id) =>
  storeService.post('/kefushouhou/BlockCustomer', { days: FOR_EVER, htId })

export const markMalicious = ({ ddmxid, htid, shouhouid, shouhoumxid }: CaseDetail) =>
  storeService.post('/kefushouhou/markMaliciousAftersale', {
    ddmxId: ddmxid,
    htId: htid,
    shouhouhuizongId: shouhouid,
    shouhoumingxiId: shouhoumxid,
  })
