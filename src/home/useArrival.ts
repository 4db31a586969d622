import { watch } from 'vue'
import { pageEvents } from '@/common/events'
import { useScreen } from '@/components/useScreen'

/** Follows the shared link, if any, with which the web version was opened; again after a login. */
export function useArrival() {
  const { query, listen } = useScreen()
  async function look() {
    if (!location.search && !Object.keys(query.value).length) return
    const { arrive } = await import('./arrival')
    await arrive(query.value)
  }
  watch(query, look, { immediate: true })
  listen(pageEvents, 'arcBlazer', look)
}
