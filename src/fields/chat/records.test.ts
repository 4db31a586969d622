/*
 * Pins the steps of timeLabel against a fixed noon, and its renewal once time has moved on.
 */
import { expect, test, vi } from 'vitest'
import { computed } from 'vue'
import { newMoment } from '@/components/useFresh'
import { timeLabel } from './records'

const now = new Date('2026-07-31T12:00:00').getTime()

// Hours are rounded down: 10:30:00 is 1.5 hours old and counts as 1, while 09:59:59 is just past 2
// and gets its day.
test.each([
  ['2026-07-31 10:30:00', '10:30:00'],
  ['2026-07-31 09:59:59', '31日09:59:59'],
  ['2026-07-03 09:05:07', '03日09:05:07'],
  ['2026-06-30 09:05:07', '06月30日09:05:07'],
  ['2025-07-01 09:05:07', '2025-07-01 09:05:07'],
  ['刚刚', '刚刚'],
])('%s reads %s', (text, label) => expect(timeLabel(text, now)).toBe(label))

test('a chat that was left open overnight shows the day of its messages in the morning', () => {
  vi.useFakeTimers({ now })
  const label = computed(() => timeLabel('2026-07-31 11:50:00'))
  expect(label.value).toBe('11:50:00')
  vi.setSystemTime(now + 24 * 3_600_000)
  // Moving the clock invalidates no computed value, so without this the label would stay cached.
  newMoment()
  expect(label.value).toBe('31日11:50:00')
  vi.useRealTimers()
})
