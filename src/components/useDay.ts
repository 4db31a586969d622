import { computed, onScopeDispose, shallowRef } from 'vue'
import { feedback } from '@/common/feedback'
import type { Period } from '@/common/period'
import { session } from '@/state/session'
import { showAs } from './unasked'

/** All of them go on in the same moment. */
const followers = new Set<() => void>()
let over: AbortController | undefined

/** Hears the clock until the scope ends. */
function onTick(follow: () => void) {
  const tick = () => {
    // The day that a question is about stays until it is answered.
    if (feedback.question) return
    for (const follow of followers) follow()
  }
  followers.add(follow)
  if (!over) {
    over = new AbortController()
    const { signal } = over
    // No timer runs while the phone sleeps: whoever wakes it must not touch the day before.
    for (const event of ['visibilitychange', 'pointerdown', 'keydown'])
      document.addEventListener(event, tick, { capture: true, signal })
    const clock = setInterval(tick, 30_000)
    signal.addEventListener('abort', () => clearInterval(clock))
  }
  onScopeDispose(() => {
    followers.delete(follow)
    if (followers.size) return
    over?.abort()
    over = undefined
  })
}

/**
 * A day that goes on with the clock until somebody chooses another one: `useDay(today)`, or
 * `useDay(() => daysBack(0))` for a `PeriodField`. Watch it to read again what depends on it. It stays while
 * somebody is `busy` with what it shows, such as rows that are ticked.
 */
export function useDay<Day extends string | Period | undefined>(
  now: () => Day,
  busy: () => boolean = () => false,
) {
  const present = shallowRef(now())
  const chosen = shallowRef<{ day: Day }>()
  const isPresent = (day: Day) => String(day) === String(present.value)

  function follow() {
    const day = now()
    if (isPresent(day) || busy()) return
    // Nobody has asked for what is read because of it.
    showAs(false, () => {
      present.value = day
    })
  }
  onTick(follow)

  return computed({
    get: () => (chosen.value ? chosen.value.day : present.value),
    set(day) {
      const goesOn = isPresent(day) || String(day) === String(now())
      chosen.value = goesOn ? undefined : { day }
      // A period is another array then: whoever watches it asks once more.
      if (goesOn) present.value = day
    },
  })
}

const REST = 30 * 60_000

/**
 * Who works through the list of a day row by row goes on with it after midnight, when the next one may hold the same
 * goods: `busy` for `useDay` until half an hour after the last row. The next person on this device begins anew.
 */
export function rowWork() {
  let last = { visit: -1, moment: 0 }
  return {
    goesOn() {
      last = { visit: session.visit, moment: Date.now() }
    },
    // A clock that was put right may tell an earlier time.
    busy: () => last.visit === session.visit && Math.abs(Date.now() - last.moment) < REST,
  }
}
