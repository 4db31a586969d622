import { round, sum, times } from '@/common/amount'
import type { Platform } from '../platform'
import { timeText } from './orders'
import type { StoreLine } from './till'

/** A time of delivery in minutes and what it costs. */
interface ErrandTier {
  startTime: string
  endTime: string
  jcfy: string
}

const usual: ErrandTier[] = [
  { startTime: '0', endTime: '30', jcfy: '6' },
  { startTime: '30', endTime: '60', jcfy: '4' },
  { startTime: '60', endTime: '120', jcfy: '2' },
]

/** What the stores take for bringing an order: by the time it takes, and for each goods. */
function makeErrands() {
  const now = () => timeText(Date.now())
  /** The newest that holds by now; others wait for their day. */
  const held = <Value>(changes: { from: string; value: Value }[] = []) =>
    changes.filter(({ from }) => from <= now()).at(-1)?.value
  const keep = <Value>() => {
    const kept = new Map<number, { from: string; value: Value }[]>()
    return {
      get: (id: number) => held(kept.get(id)),
      set(id: number, value: Value, from = now()) {
        const former = (kept.get(id) ?? []).filter(one => one.from < from)
        kept.set(id, [...former, { from, value }])
      },
    }
  }
  const tiers = keep<ErrandTier[]>()
  const fees = keep<number>()
  const feeOf = (n000069: number) => fees.get(n000069) ?? round((n000069 % 5) / 10)
  return {
    tiersOf: (storeId: unknown) => tiers.get(Number(storeId)) ?? usual,
    setTiers: tiers.set,
    feeOf,
    setFee: fees.set,
    feeFor: (lines: Pick<StoreLine, 'n000069' | 'sl'>[]) =>
      round(sum(lines.map(({ n000069, sl }) => times(feeOf(n000069), sl)))),
    /** The choices of a customer. */
    optionsAt: (storeId: unknown) =>
      (tiers.get(Number(storeId)) ?? usual).map(({ startTime, endTime, jcfy }, place) => ({
        id: place + 1,
        name: `${startTime}~${endTime}分钟送达`,
        money: Number(jcfy) || 0,
      })),
  }
}
export const errandsOf = (platform: Platform) => platform.keep(makeErrands)
