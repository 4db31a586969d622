import { beginAnew } from '@/common/feedback'

/**
 * Swipes between tabs: a touch that travels more than 50 px across, and more across than down, steps
 * to the neighbour. Put the answer on the area with `v-on`.
 */
export function useSwipe(step: (by: 1 | -1) => void) {
  let start: Touch | undefined
  return {
    touchstart(event: TouchEvent) {
      start = event.changedTouches[0]
    },
    touchend(event: TouchEvent) {
      const end = event.changedTouches[0]
      if (!start || !end) return
      const across = end.clientX - start.clientX
      const down = end.clientY - start.clientY
      if (Math.abs(across) <= 50 || Math.abs(across) <= Math.abs(down)) return
      beginAnew()
      step(across > 0 ? -1 : 1)
    },
  }
}
