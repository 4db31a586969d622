/*
 * Empties the answer of one path, so that the name to filter by never comes, and expects `…` in
 * its place.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a choice whose name has not come does not pass for the whole list', async () => {
  const screen = await openScreen('/pages/tiaoshoujilu/tiaoshoujilu', {
    as: 'supplier',
    query: { mcid: 10_002, shid: 2001, cphtid: 100_021 },
    answer: (response, path) => (path.endsWith('getshtjjlname') ? new Response('') : response),
  })
  expect(screen.text).toMatch(/售卖记录 … /)
})
