/*
 * Checks how a fare in fen is split into parts in yuan that add up to the whole.
 */
import { expect, test } from 'vitest'
import { fareOf } from './records'

const item = (chargeCode: string, amount: number) => ({ chargeCode, amount })

test.each([
  [[item('start_fee', 900), item('travel_minute_fee', 350), item('bridge_fee', 500)], '9.00 3.50'],
  [[], '0.00 0.00'],
])('what is neither start nor time is the distance', (detailFeeVos, parts) => {
  // 3000 less 900 and 350 leaves 1750 for the distance, with the bridge fee of 500 inside it.
  const fare = fareOf({ calcTotalFee: 3000, calcVipTotalFee: 2700, detailFeeVos })
  expect(`${fare.start} ${fare.time}`).toBe(parts)
  expect(Number(fare.start) + Number(fare.time) + Number(fare.distance)).toBe(30)
  expect(fare).toMatchObject({ full: '30.00', saved: '3.00', member: '27.00' })
  // Without a member's total nothing counts as saved.
  expect(fareOf({ calcTotalFee: 3000 }).saved).toBe('0.00')
})
