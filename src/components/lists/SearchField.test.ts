/*
 * Empties a search field by its clear sign or by keys and notes each event together with the word
 * at that moment. This shows how often an event comes, and also that the model was already empty
 * by then.
 */
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import SearchField from './SearchField.vue'

test.each([
  [
    'its sign',
    (root: Element) =>
      root.querySelector('.van-field__clear')!.dispatchEvent(new Event('touchstart')),
  ],
  [
    'keys',
    (root: Element) => {
      const input = root.querySelector('input')!
      // A value set by a script fires no event, so `input` is sent by hand.
      input.value = ''
      input.dispatchEvent(new Event('input', { bubbles: true }))
    },
  ],
])('a word that is deleted by %s is cleared once, and is empty by then', async (_, empty) => {
  const word = ref('菜')
  const [cleared, searched]: [string[], string[]] = [[], []]
  // Decides whether the field gets an `onClear` at all: without one, emptying it has to end in
  // `onSearch`.
  const hasClear = ref(true)
  const root = document.createElement('div')
  const app = createApp(() =>
    h(SearchField, {
      modelValue: word.value,
      'onUpdate:modelValue': (typed: string) => (word.value = typed),
      onClear: hasClear.value ? () => cleared.push(word.value) : undefined,
      onSearch: () => searched.push(word.value),
    }),
  )
  app.mount(root)
  // Vant by default shows its clear sign only in a field that has the focus.
  root.querySelector('input')!.dispatchEvent(new Event('focus'))
  await nextTick()
  empty(root)
  await nextTick()
  expect([cleared, searched]).toEqual([[''], []])
  // Where nothing else follows, the list is asked for anew.
  hasClear.value = false
  word.value = '菜'
  await nextTick()
  empty(root)
  await nextTick()
  // The second round adds nothing to `cleared` and one empty word to `searched`.
  expect([cleared, searched]).toEqual([[''], ['']])
  app.unmount()
})
