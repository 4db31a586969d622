import { expect, test } from 'vitest'
import { ref } from 'vue'
import { usePosition } from './usePosition'

test('the chosen row stays chosen while others come and go, and the first one follows it', () => {
  const rows = ref(['叶菜', '根茎'])
  const place = usePosition(
    () => rows.value,
    row => row,
  )
  const chosen = () => rows.value[place.value]
  // Nobody has chosen yet: what is in sight stays so, too.
  rows.value = ['菌菇', '叶菜', '根茎']
  expect(chosen()).toBe('叶菜')
  place.value = 2
  rows.value = []
  rows.value = ['根茎', '叶菜']
  expect(chosen()).toBe('根茎')
  rows.value = ['菌菇', '叶菜']
  expect(chosen()).toBe('菌菇')
  // As on the way back to the page.
  rows.value = []
  place.value = 1
  expect(place.value).toBe(1)
  rows.value = ['菌菇', '叶菜', '根茎']
  expect(chosen()).toBe('叶菜')
})
