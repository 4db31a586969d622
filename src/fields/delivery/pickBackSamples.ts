/*
 * Builds seven entries, alike but for `id` and the alternating flag, and six returned goods,
 * without asking a service.
 */
import { flagOf } from '@/common/flags'
import type { PickBackEntry, ReturnedGoods } from './pickBacks'

/** What the pages show that only tell how fetching back looks. */
export const sampleEntries: PickBackEntry[] = Array.from({ length: 7 }, (_, place) => ({
  id: place,
  dpmc: '湘味小馆',
  dz: '岳麓区麓谷大道 27 号',
  cpmc: '上海青',
  xiadanje: '26.80',
  xiadansj: '2023-05-01 20:14',
  shouhousj: '2023-05-02 09:30',
  quhuistateid: flagOf(place % 2),
  weidu: 28.212,
  jingdu: 112.881,
}))

/**
 * `ddsl` runs from 1 to 6. The entries above carry no `goods`, so `returnedGoods` makes one line
 * of each.
 */
export const sampleGoods: ReturnedGoods[] = Array.from({ length: 6 }, (_, id) => ({
  id,
  cptp: '🥬',
  cpmc: '上海青',
  ddsl: id + 1,
  dw: '份',
  xiadansj: '2023-05-01 20:14',
  chuliren: '客服 唐敏',
  shouhouyy: '叶子发黄',
}))
