import { inject, onBeforeUnmount } from 'vue'
import { router, topPage } from '@/common/navigation'
import { openScreen } from './useScreen'

/**
 * Hears the phone's way back (its key, the browser's arrow) before a page is closed by it; `step` may
 * go one step back on the screen instead, and answers whether it did.
 */
export function onWayBack(step: () => boolean) {
  const stop = router.beforeEach(() => {
    // The browser has moved already; a page that opens has not been written down yet.
    const { depth } = router.options.history.state as { depth?: number }
    const closes = depth !== undefined && depth < (topPage.value?.depth ?? 0)
    return !(closes && step())
  })
  onBeforeUnmount(stop)
}

/** The same for a page, while it lies on top. */
export function useWayBack(step: () => boolean) {
  const { visible } = inject(openScreen)!
  onWayBack(() => visible.value && step())
}
