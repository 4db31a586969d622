/*
 * Checks judeBrand by example; HONOR MI 10 fits the patterns of huawei and xiaomi, and the earlier
 * in the list wins.
 */
import { expect, test } from 'vitest'
import { judeBrand } from './phoneBrand'

test.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_0)', 'iphone'],
  ['Android 12; HONOR MI 10', 'huawei'],
  ['Android 10; PACM00', 'oppo'],
  ['Android 13; MI 9', 'xiaomi'],
  ['Android 13; Pixel 7', 'other'],
])('%s', (userAgent, brand) => expect(judeBrand(userAgent)).toBe(brand))
