import { computed, reactive, ref } from 'vue'

/** Rests after a successful save until something is changed: the same again would create a second one. */
export function useSavedOnce(entries: () => unknown) {
  const text = computed(() => JSON.stringify(entries()))
  const saved = ref<string>()
  const tried = ref(false)
  return reactive({
    rests: computed(() => saved.value === text.value),
    /** Something was sent: without an answer it may be stored all the same. */
    tried,
    send<Answer>(call: Promise<Answer>) {
      tried.value = true
      return call
    },
    keep() {
      saved.value = text.value
    },
  })
}
