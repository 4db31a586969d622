import { watch } from 'vue'
import { pageEvents } from '@/common/events'
import { topPage } from '@/common/navigation'
import { visitStorage } from '@/common/storage'
import { useScreen } from '@/components/useScreen'

const FOLLOWED = 'arrival-followed'

/**
 * Follows the shared link, if any, with which the web version was opened: once, and if need be after a
 * login.
 */
export function useArrival() {
  const { query, listen, onHide } = useScreen()
  const page = topPage.value?.id
  // The phone may have dropped this page: then the way back from where the link has led loads it anew.
  let settled = visitStorage.getItem(FOLLOWED)
  onHide(() => settled && visitStorage.setItem(FOLLOWED, settled))
  let running = ''
  /** Whoever would rather not sign in is asked once. */
  let asked = ''
  async function look() {
    const link = `${page} ${JSON.stringify(query.value)}`
    // The way back from where the link has led comes by here.
    if ([settled, running].includes(link)) return
    if (!Object.keys(query.value).length && !location.search) return
    running = link
    try {
      const { arrive } = await import('./arrival')
      if (await arrive(query.value, asked !== link)) settled = link
      asked = link
    } finally {
      running = ''
    }
  }
  // Opened where the app is open already, a link has a page of its own: the tab beneath hears of it, too.
  watch(query, () => topPage.value?.id === page && look(), { immediate: true })
  listen(pageEvents, 'arcBlazer', look)
}
