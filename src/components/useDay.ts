import { computed, onScopeDispose, shallowRef } from 'vue'
import type { Period } from '@/common/period'

/**
 * A day that goes on with the clock until somebody chooses another one: `useDay(today)`, or
 * `useDay(() => daysBack(0))` for a `PeriodField`. Watch it to read again what depends on it.
 */
export function useDay<Day extends string | Period>(now: () => Day) {
  const present = shallowRef(now())
  const chosen = shallowRef<Day>()
  const isPresent = (day: Day) => String(day) === String(present.value)

  function follow() {
    const day = now()
    if (!isPresent(day)) present.value = day
  }
  // No timer runs while the phone sleeps: whoever wakes it must not touch the day before.
  const over = new AbortController()
  for (const event of ['visibilitychange', 'pointerdown', 'keydown'])
    document.addEventListener(event, follow, { capture: true, signal: over.signal })
  const clock = setInterval(follow, 30_000)
  onScopeDispose(() => {
    over.abort()
    clearInterval(clock)
  })

  return computed({
    get: () => chosen.value ?? present.value,
    set(day) {
      chosen.value = isPresent(day) ? undefined : day
    },
  })
}
