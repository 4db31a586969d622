import { inject, onBeforeUnmount } from 'vue'
import { beforeWayBack } from '@/common/navigation'
import { openScreen } from './useScreen'

/** `beforeWayBack` for what stands on a page, while that page lies on top, or over all pages. */
export function useWayBack(step: () => boolean) {
  const page = inject(openScreen, null)
  onBeforeUnmount(beforeWayBack(() => page?.visible.value !== false && step()))
}
