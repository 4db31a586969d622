import { onBeforeUnmount, onMounted, type ShallowRef, watch } from 'vue'

export const scrollerOf = (element: Element | null): Element | null =>
  !element || /auto|scroll/.test(getComputedStyle(element).overflowY)
    ? element
    : scrollerOf(element.parentElement)

/**
 * Goes on with a list before the user reaches its end. After each step `progress` is another value,
 * and the end may still be near. It may be there only while something follows.
 */
export function useNearEnd(
  end: Readonly<ShallowRef<Element | null>>,
  goOn: () => unknown,
  progress: () => unknown,
) {
  let near: IntersectionObserver | undefined
  const look = () => {
    near?.disconnect()
    if (!end.value) return
    near = new IntersectionObserver(
      seen => seen.at(-1)?.isIntersecting && goOn(),
      // The margin widens only the box of its own root.
      { root: scrollerOf(end.value), rootMargin: '400px' },
    )
    near.observe(end.value)
  }
  onMounted(() => watch(() => [progress(), end.value], look, { immediate: true, flush: 'post' }))
  onBeforeUnmount(() => near?.disconnect())
}
