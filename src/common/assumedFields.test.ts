import { expect, onTestFinished, test } from 'vitest'
import { assumedFields, withAppsNames } from './assumedFields'

test('sums that go by each other’s name reach their places, in lists too', () => {
  const path = 'ordercomplete/getddmxhz'
  const usual = assumedFields[path]!
  onTestFinished(() => {
    assumedFields[path] = usual
  })
  assumedFields[path] = { ...usual, spje: 'yhje', yhje: 'spje' }
  const reply = { data: [{ spje: 3, yhje: 40, sfje: 37 }] }
  expect(withAppsNames(`https://host/${path}?ddid=1`, reply).data).toEqual([
    { spje: 40, yhje: 3, sfje: 37 },
  ])
})
