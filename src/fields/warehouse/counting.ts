import { type Amount, sum, times } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { mayReplace } from '@/common/mayReplace'
import { patiently } from '@/common/patiently'
import { reportCalls } from '@/common/requests'
import { isNull } from '@/common/uitls'

/** A figure from 0 that somebody has typed: nothing is no 0. */
export const isQuantity = (typed: Amount) => String(typed ?? '').trim() !== '' && Number(typed) >= 0

/** What was counted in big units and in small ones, as typed. */
export interface Counted {
  big: string
  small: string
}

/** How a store's goods are counted. */
export interface Units {
  bigUnit?: string | null
  smallUnit?: string | null
  /** Small units in one big unit. */
  smallNum?: Amount
}
/** Without the size of a big one, goods are counted in small ones. */
export const hasTwoUnits = ({ bigUnit, smallUnit, smallNum }: Units) =>
  Boolean(bigUnit && smallUnit) && bigUnit !== smallUnit && Number(smallNum) > 0

/** How much a big unit holds: it tells two sizes of one goods apart. */
export const packOf = (units: Units) =>
  hasTwoUnits(units) && `1${units.bigUnit} = ${units.smallNum}${units.smallUnit}`

const inSmallUnits = ({ big, small }: Counted, size: Amount) => sum([times(big, size), small])

/** In small units; nothing while a field that counts is empty. */
export function storeTotal(units: Units, counted: Counted) {
  const typed = hasTwoUnits(units) ? [counted.big, counted.small] : [counted.small]
  if (!typed.every(isQuantity)) return undefined
  return hasTwoUnits(units) ? inSmallUnits(counted, units.smallNum) : Number(counted.small)
}

/**
 * In small units, `size` of them in a big one; nothing while the big units are empty. Goods with one
 * unit have a size of 1 and are counted as big ones.
 */
export function warehouseTotal(size: Amount, { big, small }: Counted) {
  if (!isQuantity(big) || (small !== '' && !isQuantity(small))) return undefined
  return inSmallUnits({ big, small }, size)
}

/** Whether a count may replace the stock, if a colleague has counted or moved some since it was `seen`. */
export const mayReplaceStock = (
  name: string | undefined,
  stock: Amount,
  seen: Amount,
  now: Amount,
) =>
  mayReplace({
    name: `${name ?? ''}库存`,
    typed: { stock },
    now: { stock: now },
    known: [{ stock: seen }],
  })

interface CountToCheck {
  bigNumber: Amount
  smallNumber: Amount
  cpid: string | number
  /** The store or the warehouse. */
  dmid: string | number
  /** 101 for the provincial warehouse. */
  type: 100 | 101
}

/** Whether a count can go out: one far above the usual quantity only when the user says so. */
export async function overQuantity(count: CountToCheck) {
  const settings = { offline: '未能连接到服务，请检查网络或稍后再试', mask: '保存中...' }
  // Whoever has said no asks the same by the next tap.
  const { data } = await patiently(() =>
    reportCalls.post<string | null>('PDsubmitCheck', { ...count }, settings),
  )
  return isNull(data) || confirm(`${data}超出了常规数量,是否确认提交?`)
}
