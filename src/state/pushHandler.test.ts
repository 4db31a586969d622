/*
 * Sends simulated push notices and checks which page ends up on top: a clicked notice of type 1
 * opens the verification detail, and the others leave the screen where it was.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'
import { simulated } from '@/platform/simulated'

/**
 * The ampersand would split the query if the id went into the address unencoded.
 */
const order = { type: 1, data: { orderId: '7&preview=9', preview: 100 } }

test.each([
  ['click', order, { orderId: '7&preview=9', preview: '100' }],
  ['click', { type: '1' }, { orderId: '', preview: '' }],
  ['click', { ...order, type: 2 }, null],
  ['click', undefined, null],
  ['receive', order, null],
  ['constructor', order, null],
])('the push notice "%s" with %j', async (type, payload, opened) => {
  const screen = await openScreen('/pages/nowhere')
  simulated.push({ type, data: payload && { payload } })
  await screen.settle()
  if (!opened) return expect(topPage.value!.address).toBe('/pages/nowhere')
  expect(topPage.value!.address).toBe('/pages/verificationDetail/verificationDetail')
  expect(topPage.value!.query).toEqual(opened)
})
