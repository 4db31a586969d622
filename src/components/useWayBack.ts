import { computed, inject, onBeforeUnmount, type Ref, watch } from 'vue'
import { beforeWayBack, countOpen } from '@/common/navigation'
import { openScreen } from './useScreen'

type Step = () => boolean

/** Asked in this order: what lies over all pages, then each page's own, the latest first. */
const overPages: Step[] = []
const onPages: Step[] = []
/** Goes one step back on the screen and answers whether there was one; without one the page closes. */
export const stepBack = () => [...overPages, ...onPages].some(step => step())
beforeWayBack(stepBack)

/** Those that close what lies over the screen. */
const sheets = new Set<Step>()
/** Closes the sheet or question on top, and nothing else. */
export const closeSheet = () => [...overPages, ...onPages].some(step => sheets.has(step) && step())

/**
 * Lets the phone's way back go one step back on the screen, while its page lies on top; `step` answers
 * whether there was one to go. What `open` tells of keeps the lowest page from leaving the app.
 */
export function useWayBack(step: Step, open?: Ref<boolean>) {
  const page = inject(openScreen, null)
  const steps = page ? onPages : overPages
  const ownStep = () => page?.visible.value !== false && step()
  steps.unshift(ownStep)
  onBeforeUnmount(() => steps.splice(steps.indexOf(ownStep), 1))
  if (!open) return
  sheets.add(ownStep)
  onBeforeUnmount(() => sheets.delete(ownStep))
  if (open.value) countOpen(1)
  watch(open, now => countOpen(now ? 1 : -1))
  onBeforeUnmount(() => open.value && countOpen(-1))
}

/**
 * The phone's way back closes what is shown: a sheet, or the record that stands in place of its list. `close` may ask
 * first; a button can call it, too.
 */
export function closeOnWayBack<Shown>(
  shown: Ref<Shown>,
  close: () => unknown = () => {
    shown.value = (shown.value === true ? false : undefined) as Shown
  },
) {
  const isOpen = computed(() => Boolean(shown.value))
  useWayBack(() => {
    const open = isOpen.value
    if (open) close()
    return open
  }, isOpen)
  return close
}
