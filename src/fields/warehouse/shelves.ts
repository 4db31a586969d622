import { patiently } from '@/common/patiently'
import { reportCalls } from '@/common/requests'

type Id = string | number

/** A shelf of a self-service store; it has 32 numbered places. */
export interface StoreShelf {
  hjid: Id
  hjbh: string
  /** How many of its places are taken. */
  wzsl: Id
  /** The place that goods are chosen for. */
  hjwzbh?: string
  /** 1 where the store has it already. */
  ycj?: Id
}
export const PLACES = 32
/** One call may write as a text what is a number in another. */
export const isShelf = (shelf: StoreShelf) => (other: StoreShelf) =>
  String(other.hjid) === String(shelf.hjid)

export interface ShelfSlot {
  hjwzbh: string
  /** The goods that lie there. */
  name?: string | null
  /** What links them to the place. */
  hjwzdpId?: Id | null
}

export const shelfSlots = async (tydId: Id, { hjid: hjId }: StoreShelf) =>
  (await reportCalls.get<ShelfSlot[]>('productSpace/productLocation', { tydId, hjId })).data

/** All that a store may have, and which of them it has. */
export async function everyShelf(tydId: Id) {
  const ask = () => reportCalls.get<StoreShelf[] | null>('productSpace/shelfEcho', { tydId })
  return (await patiently(ask)).data ?? []
}

export const emptySlots = (hjwzdpId: readonly unknown[]) =>
  reportCalls.post('productSpace/deleteLocation', { hjwzdpId })

/** `place` is what the user calls the store, or its class of goods (`xlId`) that the shelves are kept for. */
export const changeShelves = (
  way: 'inserts' | 'deletes',
  { tydId, place, xlId = '' }: { tydId: Id; place: string; xlId?: Id },
  shelves: readonly StoreShelf[],
) =>
  reportCalls.post(
    `productSpace/${way}`,
    { hjIds: shelves.map(({ hjid }) => hjid), tydId, xlId },
    {
      once: way === 'inserts' ? shelves.map(({ hjbh }) => `${place}新增区域${hjbh}`) : undefined,
    },
  )

/** What the page that chooses goods is opened for. */
export const purposes = {
  numbers: '设置位置号',
  several: '批量选择',
  one: '选择商品 (单选)',
} as const
