import { nextTick } from 'vue'
import { CallError } from '@/common/requests'

let under = 0
/** Whether what begins now was tapped or opened by somebody: only then does it speak, and mask the page. */
export const isAsked = () => !under

/** Nobody has asked for what begins in here. */
export function unasked<Answer>(act: () => Answer) {
  under++
  try {
    return act()
  } finally {
    under--
  }
}

/**
 * Shows what came. Where nobody has asked for it, they haven't for what watchers begin because of it either: Vue runs
 * them before the next tick, and no longer does it hold.
 */
export function showAs<Answer>(wasAsked: boolean, show: () => Answer) {
  if (wasAsked) return show()
  under++
  try {
    return show()
  } finally {
    // However that tick ends: nothing would be told any more.
    nextTick().finally(() => {
      under--
    })
  }
}

/** Reads what nobody has asked for: that a service refuses, or doesn't answer, is not told. */
export const silently = (read: () => unknown) =>
  showAs(false, async () => read()).catch(problem => {
    if (!(problem instanceof CallError)) throw problem
  })
