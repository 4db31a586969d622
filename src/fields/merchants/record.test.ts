/*
 * Checks how fees, discounts and regions are converted between what is typed, what is stored and
 * what is sent. The tables pin single conversions; the tests with `formOf` and `termsFields` take
 * a record through a form and back, where untouched figures must survive.
 */
import { expect, test } from 'vitest'
import {
  discountShown,
  discountToSend,
  feeToSend,
  formOf,
  newForm,
  RATIO,
  termsFields,
  VALUE,
} from './record'
import { regionOf } from './region'

// Up to 10 the figure counts as tenths, above that as percent. 85.5 is a half and goes down.
test.each([
  ['0.85', '0.85'],
  ['8.5', '0.85'],
  ['85', '0.85'],
  ['9', '0.90'],
  ['85.5', '0.85'],
  ['10', '1.00'],
  ['100', '1.00'],
])('a discount typed as %s is sent as %s', (typed, sent) =>
  expect(discountToSend(typed)).toBe(sent),
)

// A stored 1 is the full price, whereas a typed 1 would be sent as 0.10.
test.each([
  ['0.85', '85'],
  ['9', '90'],
  ['85', '85'],
  ['1', '100'],
  ['0', ''],
  [null, ''],
])('a stored discount of %s shows as %s', (stored, shown) =>
  expect(discountShown(stored)).toBe(shown),
)

test.each([
  ['5', VALUE, '0.05'],
  ['600', VALUE, '6.00'],
  ['5.5', VALUE, '5.50'],
  ['5.5', RATIO, '0.06'],
  ['0.05', RATIO, '0.05'],
] as const)('a fee of %s, kind %d, is sent as %s', (typed, kind, sent) =>
  expect(feeToSend(typed, kind)).toBe(sent),
)

test('what was not touched goes back as it came, but for discounts that once were no shares', () => {
  expect(termsFields(formOf({ discount: '9' })).discount).toBe('0.90')
  // A fee of 0.005 would become 0.01 if it were converted again.
  const form = formOf({ discount: '1', hzfsz: '0.005', hzflx: RATIO })
  expect(termsFields(form)).toMatchObject({ discount: '1', hzfsz: '0.005' })
  form.discount = '90'
  expect(termsFields(form).discount).toBe('0.90')
  // The same figure means something else as a value.
  form.hzflx = VALUE
  expect(termsFields(form).hzfsz).not.toBe('0.005')
})

test('nobody who recruited: the body does not name them', () => {
  expect(termsFields(newForm())).not.toHaveProperty('attractMerchantRys')
})

// A missing county leaves its separator standing, in the name as in the ids.
test.each([
  [['湖南省', '长沙市', '岳麓区'], '湖南省/长沙市/岳麓区'],
  [['重庆市', '重庆市', '渝中区'], '重庆市/渝中区'],
  [['湖南省', '长沙市', undefined], '湖南省/长沙市/'],
])('the region of %s', ([province_name, city_name, county_name], name) => {
  const region = regionOf({ province_name, city_name, county_name, province_id: 1, city_id: 2 })
  expect(region).toEqual({ name, id: '1|2|' })
})
