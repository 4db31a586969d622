/*
 * Keeps one list of lost goods for warehouses and stores, the last added first. `makeLosses` fills
 * it with demo records through the same `add` that it returns, so later reports join the same list
 * and numbering.
 */
import { shiftDays, today } from '../../src/common/period'
import type { Platform } from '../platform'
import { timeText } from './orders'
import { PROVINCIAL, stockOf } from './stock'
import { type StoreGoods, storeGoodsOf } from './storeGoods'

export const lossKinds = ['报损', '过期', '破损', '变质', '试吃'].map((text, index) => ({
  id: 201 + index,
  text,
}))

/** Goods that were lost, in a warehouse or a self-service store. */
export interface Loss {
  id: number
  /** The warehouse's or the store's. */
  at: number
  cphtid: number
  time: string
  reporter: string
  name: string
  bigUnit: string
  smallUnit: string
  perBig: number
  /** Smallest units. */
  num: number
  kind: number
  reason: string
  img: string
}

/** The units in which a store counts its goods. */
export const storeUnits = ({ weighed, n000069, unit }: StoreGoods) =>
  weighed || n000069 % 3
    ? { bigUnit: unit, smallUnit: unit, perBig: 1 }
    : { bigUnit: '箱', smallUnit: unit, perBig: 12 }

function makeLosses(platform: Platform) {
  const stock = stockOf(platform)
  const losses: Loss[] = []
  function add(
    at: number,
    { name, ...goods }: Pick<Loss, 'name' | 'cphtid' | 'bigUnit' | 'smallUnit' | 'perBig'>,
    more: Pick<Loss, 'num' | 'kind' | 'reason' | 'reporter'> & Partial<Loss>,
  ) {
    const { cphtid, bigUnit, smallUnit, perBig } = goods
    // Numbers come from the length of the list, so they stay unique only while nothing is taken
    // out. `more` is spread last, which lets the demo records replace the current time and the
    // empty picture.
    losses.unshift({
      id: 5001 + losses.length,
      at,
      name,
      cphtid,
      bigUnit,
      smallUnit,
      perBig,
      time: timeText(Date.now()),
      img: '',
      ...more,
    })
  }
  const keeper = platform.member('warehouse').uname
  const held = stock.in(PROVINCIAL)
  const now = timeText(Date.now())
  for (let index = 0; index < 18; index++) {
    // Three records fall on each day, from five days ago up to today. Today's stand at 15:20,
    // 16:20 and 17:20, which may still lie ahead, so a later time is replaced by the present one;
    // comparing them as text needs `timeText` to write the same layout.
    const time = `${shiftDays(today(), -Math.floor((17 - index) / 3))} 1${index % 10}:20:00`
    add(PROVINCIAL, held[index * 7]!, {
      num: 2 + index * 3,
      kind: lossKinds[index % lossKinds.length]!.id,
      reason: ['外包装破损', '运输途中压坏', '临期处理'][index % 3]!,
      reporter: keeper,
      time: time > now ? now : time,
      img: '📦',
    })
  }
  for (const [index, sold] of storeGoodsOf(platform).at(6001).slice(0, 4).entries())
    add(
      sold.storeId,
      { ...sold, ...storeUnits(sold) },
      {
        num: 1 + index,
        kind: lossKinds[index]!.id,
        reason: '包装破损',
        img: '📦',
        reporter: platform.member('store').uname,
        time: `${today()} 0${8 + (index % 2)}:1${index}:00`,
      },
    )
  return { losses, add }
}

export const lossesOf = (platform: Platform) => platform.later(makeLosses)
