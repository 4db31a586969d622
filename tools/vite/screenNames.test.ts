/*
 * Gives `screensByName` bare paths and a panel check of its own, so no screen file is read.
 */
import { expect, test } from 'vitest'
import { screensByName } from './screenNames'

test('finds the files that claim one page or one panel name', () => {
  const files = [
    'home/pages/my/my.vue',
    'ordering/pages/my/my.vue',
    'labels/panels/gcidetail.vue',
    'delivery/pages/detail/gcidetail.vue',
    'home/components/my.vue',
  ]
  const found = screensByName(files, page => page.startsWith('delivery'))
  // The `delivery` page claims twice, and its panel name joins that of `labels`; the file under
  // `components` claims nothing.
  expect([...found]).toEqual([
    ['/pages/my/my', ['home/pages/my/my.vue', 'ordering/pages/my/my.vue']],
    ['panel gcidetail', ['labels/panels/gcidetail.vue', 'delivery/pages/detail/gcidetail.vue']],
    ['/pages/detail/gcidetail', ['delivery/pages/detail/gcidetail.vue']],
  ])
})
