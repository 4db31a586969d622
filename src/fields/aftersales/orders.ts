import type { Amount } from '@/common/amount'
import { patiently } from '@/common/patiently'
import { storeService } from '@/common/requests'
import { REJECTED } from './cases'

type Id = string | number

/** An order as after-sales read it. */
export interface OrderHead {
  xdsj: string
  /** How many kinds of goods. */
  spsl: Amount
  xdje: Amount
  /** 0: delivered free of charge. */
  baoyoufei: Amount
  xuanchuan?: string
  psr?: string
  psrdh?: string
  psrq?: string
  remark?: string
}

export interface OrderLine {
  ddid: Id
  ddmxid: Id
  cpmc: string
  mfsl: Amount
  dw: string
  fenshu: Amount
  danjia: Amount
  jine: Amount
  zhehoujine?: Amount
  /** The state of its case, if there is one; `zbid` and `mxid` name it. */
  chulizt?: Id
  zbid?: Id
  mxid?: Id
  /** Under which its refund is paid. */
  lsh?: Id
  /** Cases of these goods today and this month. */
  dtcs?: Amount
  bycs?: Amount
  shName?: string
  shDianhua?: string
}

/** An order's line, with the case of it that somebody has opened. */
export interface OpenedLine {
  ddid?: Id
  ddmxid?: Id
  shouhouid?: Id
}

/**
 * What the service holds of a line now; after a lost reply it tells whether a case was stored. Its state is that
 * of the opened case: a line takes a newer one only after a rejection.
 */
export async function findLine({ ddid, ddmxid, shouhouid }: OpenedLine) {
  const { list } = await patiently(() => storeService.post('/shouhoumk/shouhouddmx', { ddid }))
  const found = ((list ?? []) as OrderLine[]).find(one => String(one.ddmxid) === String(ddmxid))
  const isNewer = shouhouid && found?.zbid && String(found.zbid) !== String(shouhouid)
  return isNewer && Number(found.chulizt) ? { ...found, chulizt: REJECTED } : found
}
