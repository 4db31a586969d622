import { round, times } from '@/common/amount'
import type { ShelfLabel } from '@/common/labels/shelfLabel'
import { reportCalls } from '@/common/requests'

/** How long the screens of shelf labels leave a message standing: milliseconds. */
export const MESSAGE = 2500
export const labelCalls = reportCalls.with({ stays: MESSAGE })

export interface Shelf {
  hjId: number
  hjmc: string
}

/** Goods that the store has signed for. */
export interface ShelfGoods {
  zzdcpId: number
  cpmc: string
  guige: string
  /** Member price. */
  hyj: number
  /** Regular price. */
  fhyj: number
}

export interface SignedShelfLabelRecord extends ShelfGoods {
  ewm: string
  sh: string
  cpbm: string
  pul: string
  /** The share of the price that is paid: 0.85; 0 without a discount. */
  zhekou: number
}

export const shelfLabelOf = (record: SignedShelfLabelRecord): ShelfLabel => ({
  cpName: record.cpmc,
  dw: record.guige,
  mdj: record.hyj,
  fhyj: record.fhyj,
  sh: record.sh,
  qrcode: record.ewm,
  cpHtId: record.zzdcpId,
  n15069C1: record.cpbm,
  plu: record.pul,
  zk: round(times(record.zhekou, 10), 1),
})
