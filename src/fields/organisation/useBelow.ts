import { useTemplateRef, watch } from 'vue'

/**
 * What belongs to the entry that is chosen stands below the list, at the template's `below`: it is loaded,
 * and comes into sight.
 */
export function useBelow(chosen: () => string | number | undefined, load: () => unknown) {
  const below = useTemplateRef<HTMLElement>('below')
  watch(chosen, async id => {
    await load()
    if (id) below.value?.scrollIntoView?.({ behavior: 'smooth' })
  })
}
