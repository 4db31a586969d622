/*
 * Moves a faked clock past midnight to see that the day waits while figures are typed and catches
 * up once their count is 0.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { daysBack } from '@/common/period'
import { useFiguresDay } from './useFiguresDay'

test('figures stay with their day past midnight; once they are saved it goes on with the clock', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-22T23:50:00') })
  const scope = effectScope()
  const typed = ref(0)
  const clear = () => {
    typed.value = 0
  }
  const day = scope.run(() =>
    useFiguresDay(() => daysBack(0), { count: () => typed.value, clear }),
  )!
  typed.value = 2
  // 23:50 and 20 minutes make 00:10 on the 23rd, but two figures hold the 22nd.
  vi.advanceTimersByTime(20 * 60_000)
  await nextTick()
  expect([day.value[0], typed.value]).toEqual(['2026-12-22', 2])
  typed.value = 0
  await nextTick()
  expect(day.value[0]).toBe('2026-12-23')
  scope.stop()
  vi.useRealTimers()
})
