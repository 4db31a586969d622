import { getStored, setStored } from '@/common/storage'
import { session } from '@/state/session'
import { type Mode, modeOf } from './goods'

/** At which prices a member has bought last. */
const KEY = 'purchaseMode'

export const keepMode = (mode: Mode) => setStored(KEY, { mode, ccno: session.info.ccno })

/** Purchase prices that a link asks for, and what a friend has shared, come before the last choice. */
export function modeToOpen({ name, isShare }: { name?: string; isShare?: string }): Mode {
  const asked = modeOf(name)
  if (asked === '餐馆买菜' || isShare) return asked
  const kept = getStored<{ mode: Mode; ccno?: string }>(KEY)
  return kept && kept.ccno === session.info.ccno ? kept.mode : asked
}
