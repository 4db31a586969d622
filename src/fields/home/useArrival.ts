import { watch } from 'vue'
import { pageEvents } from '@/common/events'
import { useScreen } from '@/components/useScreen'

/**
 * Follows the shared link, if any, with which the web version was opened: once, and if need be after a
 * login.
 */
export function useArrival() {
  const { query, listen } = useScreen()
  let settled = ''
  let running = ''
  /** Whoever would rather not sign in is asked once. */
  let asked = ''
  async function look() {
    const link = JSON.stringify(query.value)
    // The way back from where the link has led comes by here.
    if ([settled, running].includes(link) || (link === '{}' && !location.search)) return
    running = link
    try {
      const { arrive } = await import('./arrival')
      if (await arrive(query.value, asked !== link)) settled = link
      asked = link
    } finally {
      running = ''
    }
  }
  watch(query, look, { immediate: true })
  listen(pageEvents, 'arcBlazer', look)
}
