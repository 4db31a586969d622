import { inject, onBeforeUnmount } from 'vue'
import { beforeWayBack } from '@/common/navigation'
import { openScreen } from './useScreen'

type Step = () => boolean

/** Asked in this order: what lies over all pages, then each page's own, the latest first. */
const overPages: Step[] = []
const onPages: Step[] = []
/** Goes one step back on the screen and answers whether there was one; without one the page closes. */
export const stepBack = () => [...overPages, ...onPages].some(step => step())
beforeWayBack(stepBack)

/**
 * Lets the phone's way back go one step back on the screen, while its page lies on top; `step` answers
 * whether there was one to go.
 */
export function useWayBack(step: Step) {
  const page = inject(openScreen, null)
  const steps = page ? onPages : overPages
  const ownStep = () => page?.visible.value !== false && step()
  steps.unshift(ownStep)
  onBeforeUnmount(() => steps.splice(steps.indexOf(ownStep), 1))
}
