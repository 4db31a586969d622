import { onBeforeUnmount } from 'vue'
import { pageEvents } from '@/common/events'

/** Staff who stay on a screen need its whole width: the menu beside it folds away after a while. */
export function useMenuFold() {
  const timer = setTimeout(() => pageEvents.emit('chufashousuo', {}), 5000)
  onBeforeUnmount(() => clearTimeout(timer))
}
