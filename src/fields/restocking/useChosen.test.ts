/*
 * Feeds changing lists to useChosen and compares the key it reports after each one.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useChosen } from './useChosen'

test('what is open stays open when others come before it', async () => {
  const rows = ref([2, 1])
  const chosen = useChosen(() => rows.value, Number)
  const seen = [chosen.key]
  for (const next of [[3, 2, 1], [3, 1], [], [4, 3]]) {
    rows.value = next
    // The watcher stores the fallback 3 only on this flush; without the wait, [4, 3] would open 4.
    await nextTick()
    seen.push(chosen.key)
  }
  expect(seen).toEqual([2, 2, 3, undefined, 3])
})

test('who may go on there later finds the same one open', async () => {
  const rows = ref([2, 1])
  const chosen = useChosen(
    () => rows.value,
    Number,
    () => true,
  )
  const seen = [chosen.key]
  for (const next of [[1], [2, 1]]) {
    rows.value = next
    await nextTick()
    seen.push(chosen.key)
  }
  // While 2 is missing, undefined isn't stored, so 2 stays picked.
  expect(seen).toEqual([2, undefined, 2])
})
