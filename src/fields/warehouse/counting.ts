import type { Amount } from '@/common/amount'

/** A figure from 0 that somebody has typed: nothing is no 0. */
export const isQuantity = (typed: Amount) => String(typed ?? '').trim() !== '' && Number(typed) >= 0
