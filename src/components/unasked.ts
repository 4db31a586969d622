import { nextTick } from 'vue'
import { CallError } from '@/common/requests'

let under = 0
/** Whether what begins now was tapped or opened by somebody: only then does it speak, and mask the page. */
export const isAsked = () => !under

/**
 * Nobody has asked for what begins here, nor for what watchers begin because of it: Vue runs them before the next tick,
 * and no longer does it hold.
 */
export function unasked<Answer>(act: () => Answer) {
  under++
  try {
    return act()
  } finally {
    nextTick().then(() => {
      under--
    })
  }
}

/** Shows an answer: what watchers begin because of it was asked for just as it was. */
export function showAs(wasAsked: boolean, show: () => void) {
  if (wasAsked) show()
  else unasked(show)
}

/** Reads what nobody has asked for: that a service refuses, or doesn't answer, is not told. */
export const silently = (read: () => unknown) =>
  unasked(async () => read()).catch(problem => {
    if (!(problem instanceof CallError)) throw problem
  })
