import { expect, test } from 'vitest'
import { screensByName } from './screenNames'

test('finds the files that claim one page or one panel name', () => {
  const found = screensByName([
    'home/pages/my/my.vue',
    'ordering/pages/my/my.vue',
    'labels/panels/gcidetail.vue',
    'delivery/panels/gcidetail.vue',
    'home/components/my.vue',
  ])
  expect([...found]).toEqual([
    ['/pages/my/my', ['home/pages/my/my.vue', 'ordering/pages/my/my.vue']],
    ['panel gcidetail', ['labels/panels/gcidetail.vue', 'delivery/panels/gcidetail.vue']],
  ])
})
