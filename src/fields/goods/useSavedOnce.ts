import { computed, reactive, ref } from 'vue'

/** Rests after a successful save until something is changed: the same again would create a second one. */
export function useSavedOnce(entries: () => unknown) {
  const text = computed(() => JSON.stringify(entries()))
  const saved = ref<string>()
  return reactive({
    rests: computed(() => saved.value === text.value),
    /** Whether anything was saved at all. */
    any: computed(() => saved.value !== undefined),
    keep() {
      saved.value = text.value
    },
  })
}
