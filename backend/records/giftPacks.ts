/*
 * Builds the two demo gift packs and hands them out under `packs`, in new objects on each call.
 */
import { shiftDays, today } from '@/common/period'

/** Packs that members buy at a price of their own. */
export interface GiftPack {
  packId: number
  packName: string
  /** Pictures joined by ",". */
  activityPhoto: string
  vipPrice: number
  noPrice: number
  day: number | ''
  shid: number
  startTime: string
  endTime: string
}

/**
 * The period counts from the day of the call, 21 days back to 99 days ahead, so both packs are
 * running at that moment, whatever the date.
 */
const demo = (): GiftPack[] => [
  {
    packId: 8801,
    packName: '一周蔬菜礼包',
    activityPhoto: '🥕,🥬',
    vipPrice: 39.9,
    noPrice: 59,
    day: 30,
    shid: 2001,
    startTime: `${shiftDays(today(), -21)} 00:00:00`,
    endTime: `${shiftDays(today(), 99)} 23:59:59`,
  },
  {
    packId: 8802,
    packName: '早餐礼包 5 份',
    activityPhoto: '🥚',
    vipPrice: 25,
    noPrice: 32.5,
    day: 15,
    shid: 2004,
    startTime: `${shiftDays(today(), -21)} 00:00:00`,
    endTime: `${shiftDays(today(), 99)} 23:59:59`,
  },
]

/** Kept by `platform.keep(giftPacks)`. */
export const giftPacks = () => ({ packs: demo() })
