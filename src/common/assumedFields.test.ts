/*
 * Runs withAppsNames on small replies while one entry of the shared assumedFields table is
 * changed. Each case names the path, the changed names, the reply and what the app should read
 * from it.
 */
import { expect, onTestFinished, test } from 'vitest'
import { assumedFields, withAppsNames } from './assumedFields'

interface Case {
  what: string
  path: string
  renamed: Record<string, string>
  data: unknown
  read: unknown
}
test.each<Case>([
  {
    what: 'sums that go by each other’s name reach their places, in lists too',
    path: 'ordercomplete/getddmxhz',
    renamed: { spje: 'yhje', yhje: 'spje' },
    data: [{ spje: 3, yhje: 40, sfje: 37 }],
    read: [{ spje: 40, yhje: 3, sfje: 37 }],
  },
  {
    what: 'goods keep a field of their own that is another one in their order',
    path: 'eating/merchant/orderDetail',
    renamed: { status: 'state' },
    data: { state: 5, status: 0, goods: [{ state: 1, status: 2 }, { state: 3 }] },
    read: {
      state: 5,
      status: 5,
      goods: [
        { state: 1, status: 2 },
        { state: 3, status: 3 },
      ],
    },
  },
])('$what', ({ path, renamed, data, read }) => {
  const usual = assumedFields[path]!
  // Registered before the table changes, so that a failed expectation can't leave the changed
  // names to later cases.
  onTestFinished(() => {
    assumedFields[path] = usual
  })
  // A new object: writing into the usual one would spoil what is put back.
  assumedFields[path] = { ...usual, ...renamed }
  expect(withAppsNames(`https://host/${path}?ddid=1`, { data }).data).toEqual(read)
})
