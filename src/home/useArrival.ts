import { watch } from 'vue'
import { pageEvents } from '@/common/events'
import { useScreen } from '@/components/useScreen'

/** Follows the shared link, if any, with which the web version was opened; if need be after a login. */
export function useArrival() {
  const { query, listen } = useScreen()
  let settled = false
  async function look() {
    if (settled || (!location.search && !Object.keys(query.value).length)) return
    const { arrive } = await import('./arrival')
    settled = await arrive(query.value)
  }
  watch(
    query,
    () => {
      settled = false
      look()
    },
    { immediate: true },
  )
  listen(pageEvents, 'arcBlazer', look)
}
