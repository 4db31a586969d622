import type { Amount } from '@/common/amount'
import { divide, round, times } from '@/common/amount'

/** What all stores want of one goods on one day. */
export interface GoodsSummary {
  productId: number
  productName: string
  /** The older family's name of the goods. */
  cpmc?: string
  largeUnit: string
  largeQuantity: Amount
  smallUnit: string
  smallQuantity: Amount
  /** What is bought for the day. */
  caigousl: string | number
  riqi: string
  /** 101 while it waits to be confirmed. */
  confirm?: number | string
}
export interface StoreSummary {
  zzdId: number
  zzdmc: string
  /** How many of its lines are done, and how many it has. */
  pl: number
  zoshu: number
}
export interface Progress {
  yibuhuo: number
  zoshu: number
}

const v4 = 'experienceshopreplenishmentv4'
const ofSupplier = 'experienceshopreplenishmentforsupplier'

/** Who looks at the restocks of all stores, and by which calls. */
export const summaryKinds = {
  /** A supplier, at its own goods. */
  supplier: {
    big: `${ofSupplier}/searchcategoryforsupplier`,
    small: `${ofSupplier}/searchcategorysmallforsupplier`,
    goods: `${ofSupplier}/byCommodityforsupplier`,
    goodsProgress: `${ofSupplier}/replenishmentprogresssummaryforsupplier`,
    stores: `${v4}/searchByStore`,
    storesProgress: `${v4}/searchByStoreQuery`,
    restock: '/pages/dianbuhuo2/dianbuhuo2',
  },
  /** The platform, at those of one supplier or of all. */
  platform: {
    big: `${v4}/searchCategory`,
    small: `${v4}/searchCategorySmall`,
    goods: `${v4}/byCommodity`,
    goodsProgress: `${v4}/replenishmentProgressSummary`,
    stores: `${v4}/searchByStore`,
    storesProgress: `${v4}/searchByStoreQuery`,
    restock: '/pages/dianbuhuo2/dianbuhuo2',
  },
  /** The older family only shows. */
  older: {
    big: 'experienceshopreplenishmentv3/searchCategory',
    small: 'experienceshopreplenishmentv3/searchCategorySmall',
    goods: 'experienceshopreplenishmentv3/byCommodity',
    goodsProgress: 'experienceshopreplenishmentv2/replenishmentProgressSummary',
    stores: 'experienceshopreplenishmentv3/searchByStore',
    storesProgress: 'experienceshopreplenishmentv2/searchByStoreQuery',
    restock: '/pages/dianbuhuo/dianbuhuo',
  },
} as const
export type SummaryKind = keyof typeof summaryKinds

/** Percent of the lines that are done; 0 without any. */
export const percentDone = (done: Amount, all: Amount) => round(times(divide(done, all), 100))
