import { inject, onBeforeUnmount } from 'vue'
import { router, topPage } from '@/common/navigation'
import { openScreen } from './useScreen'

/**
 * The phone's way back (its key, the browser's arrow) first asks the page: `step` may go one step
 * back within it, and answers whether it did.
 */
export function useWayBack(step: () => boolean) {
  const { visible } = inject(openScreen)!
  const stop = router.beforeEach(() => {
    // The browser has moved already; a page that opens has not been written down yet.
    const { depth } = router.options.history.state as { depth?: number }
    const leaving = visible.value && depth !== undefined && depth < topPage.value!.depth
    return !(leaving && step())
  })
  onBeforeUnmount(stop)
}
