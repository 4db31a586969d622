import { computed, reactive, shallowRef } from 'vue'

/** A sheet as a question: an action awaits its answer, which is undefined once it is closed, however that happens. */
export function useSheetAnswer<Answer>() {
  const asked = shallowRef<(chosen?: Answer) => void>()
  function answer(chosen?: Answer) {
    const settle = asked.value
    asked.value = undefined
    settle?.(chosen)
  }
  const show = computed({
    get: () => Boolean(asked.value),
    set: open => open || answer(),
  })
  const ask = () =>
    new Promise<Answer | undefined>(resolve => {
      asked.value = resolve
    })
  return reactive({ show, ask, answer })
}
