import { onActivated, type ShallowRef } from 'vue'

/**
 * Browsers forget how far something was scrolled once it has left the document, as a view of a `KeepAlive` does while
 * another one is shown. It comes back as it was left.
 */
export function keepScrolled(screen: Readonly<ShallowRef<HTMLElement | null>>) {
  const places = new Map<Element, { scrollLeft: number; scrollTop: number }>()
  function remember({ target }: Event) {
    const element = target as Element
    // The last event may come only after it has left.
    if (!element.isConnected) return
    const { scrollLeft, scrollTop } = element
    places.set(element, { scrollLeft, scrollTop })
  }
  onActivated(() => {
    screen.value!.addEventListener('scroll', remember, { capture: true, passive: true })
    for (const [element, place] of places) Object.assign(element, place)
  })
}
