import { ref } from 'vue'
import { isOwnPlace, locate } from './location'

/** After that long whoever opens the app again may be elsewhere. */
const MOVED = 10 * 60_000

/** Where the user is, for lists of what is near: who could be found is looked for again later. */
export function useWhereabouts(look = locate) {
  /** Longitude "|" latitude; empty until it is known. */
  const place = ref('')
  let askedAt = 0
  let located: Promise<void>
  async function find(isAsked: boolean) {
    const found = await look(isAsked).catch(() => '')
    if (isOwnPlace(found) || !isOwnPlace(place.value)) place.value = found
  }
  /** As services ask for it; `anew` once the phone may know more. */
  async function near(isAsked = true, anew = false) {
    if (anew || !askedAt || (isOwnPlace(place.value) && Date.now() - askedAt > MOVED)) {
      askedAt = Date.now()
      located = find(isAsked)
    }
    await located
    const [longitude = '', latitude = ''] = place.value.split('|')
    return { latitude, longitude }
  }
  return { place, near }
}
