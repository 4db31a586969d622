/*
 * Checks opening hours, delivery times and masked phone numbers by tables; the time is always
 * passed in, so the real clock plays no part.
 */
import { expect, test } from 'vitest'
import { isOpen } from '@/common/openingHours'
import { deliveryDays } from './deliveryDays'
import { maskedPhone } from './maskedPhone'

// The closing minute still counts as open, hours may run past midnight, and equal ends mean the
// whole day.
test.each([
  ['08:00-12:00 | 14:00-20:00', '12:00', true],
  ['08:00-12:00 | 14:00-20:00', '12:01', false],
  ['08:00-12:00 | 14:00-20:00', '20:00', true],
  ['22:00-02:00', '23:30', true],
  ['22:00-02:00', '01:59', true],
  ['22:00-02:00', '12:00', false],
  ['00:00-00:00', '12:00', true],
])('hours of %s at %s', (hours, time, open) => {
  const [hour, minute] = time.split(':').map(Number)
  expect(isOpen(hours, hour! * 60 + minute!)).toBe(open)
})

const slots = [
  { timeSlot: '8:00-9:00', timeId: 1 },
  { timeSlot: '11:00-12:00', timeId: 2 },
]
// A slot under way is offered as 马上 until its end: 11:00-12:00 still is at 11:59, but not at
// 12:00. An end of 00:00 belongs to the same evening.
test.each([
  ['11:59', ['马上', 2]],
  ['12:00', ['商家今日已打烊', '']],
  ['00:30', ['8:00-9:00', 1]],
  ['22:30', ['23:00-00:00', 3], [{ timeSlot: '23:00-00:00', timeId: 3 }]],
])('what is left of a day at %s', (time, [timestr, timeId], late = []) => {
  const now = new Date(`2026-12-22T${time}:00`)
  const [today, , third] = deliveryDays([...slots, ...late], { now, soon: '马上' })
  expect(today!.timelist[0]).toEqual({ timestr, timeId })
  expect(third).toMatchObject({ timeformatter: '2026-12-24', timezh: '12月24(周四)' })
  expect(third!.timelist).toHaveLength(2 + late.length)
})

// Four digits are hidden after the first three; nine digits are too few and stay as they are.
test.each([
  ['13812345678', '138****5678'],
  ['0731234567', '073****567'],
  ['123456789', '123456789'],
  [null, ''],
])('%s reads %s', (phone, shown) => {
  expect(maskedPhone(phone)).toBe(shown)
})
