import { computed, ref, watch } from 'vue'
import { afterQuestion, feedback } from '@/common/feedback'
import { unwrapped } from '../unwrapped'
import { isCovered } from '../useHeldFocus'
import { type KeyOf, tickKeys } from './rowKeys'

/**
 * Ticked rows of a list, kept by their key. Further rows join a list that 全选 has ticked whole; those that
 * answer another question don't.
 */
export function useTicks<Row>(
  rows: () => readonly Row[],
  idOf: KeyOf<Row>,
  /** Whether a further page of a list that is ticked whole comes ticked, too. */
  further = true,
  /** Whether 全选 takes it. */
  canTick: (row: Row) => boolean = () => true,
) {
  const keyOf = tickKeys(idOf)
  const keys = ref(new Set<string | number>())
  /** Whoever has ticked row by row up to the last one means those. */
  const whole = ref(false)
  const has = (row: Row) => keys.value.has(keyOf(row))
  const isAll = (some: readonly Row[]) => some.some(canTick) && some.filter(canTick).every(has)
  // One that has moved on to the next page, as an order, comes again with it.
  const chosen = computed(() => [
    ...new Map(
      rows()
        .filter(has)
        .map(row => [keyOf(row), row]),
    ).values(),
  ])
  const set = (next: readonly (string | number)[]) => {
    keys.value = new Set(next)
    if (!next.length) whole.value = false
  }

  watch(
    () => [...rows()],
    (all, before) => {
      // A list that is read again consists of new rows: what a colleague has added was not ticked.
      const isLonger =
        all.length > before.length && before.every((row, place) => row === all[place])
      const isWhole = whole.value && isAll(before)
      // Whoever is being asked agrees to as many as the question has named.
      if (further && isLonger && !feedback.question && isWhole)
        set([...keys.value, ...all.filter(canTick).map(keyOf)])
      if (!all.length) whole.value = false
    },
  )

  return unwrapped({
    has,
    whole,
    toggle(row: Row) {
      const key = keyOf(row)
      // In place: callers toggle thousands in a row.
      if (!keys.value.delete(key)) keys.value.add(key)
      if (!keys.value.size) whole.value = false
    },
    /** The ticked rows, in the order of the list. */
    chosen,
    /** How many are ticked that the list doesn't show: under another word, or gone. */
    hidden: computed(() => keys.value.size - chosen.value.length),
    /** Of what is listed; what is ticked under another word stays so. */
    all: computed({
      get: () => isAll(rows()),
      set(on) {
        const listed = new Set(rows().map(keyOf))
        const others = [...keys.value].filter(key => !listed.has(key))
        set(on ? [...others, ...rows().filter(canTick).map(keyOf)] : others)
        whole.value = on
      },
    }),
    clear: () => set([]),
    /** For what takes a while: returns how to let go of the present ticks alone, whatever is ticked until then. */
    held() {
      const held = new Set(keys.value)
      const letGo = () => set([...keys.value].filter(key => !held.has(key)))
      return () => afterQuestion(letGo, isCovered)
    },
  })
}
