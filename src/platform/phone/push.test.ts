/*
 * Checks a phone that gets no id from the push service at first: registering rejects, yet the
 * slower looks go on and the waiting alias is set once an id comes.
 */
import { afterEach, expect, test, vi } from 'vitest'

const { JPush } = vi.hoisted(() => ({
  JPush: {
    addListener: vi.fn(),
    startJPush: vi.fn(),
    getRegistrationID: vi.fn(async () => ({ registrationId: '' })),
    setAlias: vi.fn(),
  },
}))
vi.mock('capacitor-plugin-jpush', () => ({ JPush }))
vi.mock('./ownPlugins', () => ({ phone: { addListener: vi.fn() } }))
vi.mock('./permission', () => ({ permission: async () => 1 }))
vi.mock('@/common/config', async load => ({ ...(await load<object>()), pushAppKey: 'key' }))

afterEach(() => void vi.useRealTimers())

test('a new phone that starts without a network gets its notices once there is one', async () => {
  vi.useFakeTimers()
  const { addressNotices, registerPush } = await import('./push')
  // Caught right here, because the rejection happens while the clock is moved on.
  const registered = registerPush(() => {}).catch((problem: Error) => problem.message)
  addressNotices('VM100003')
  // Ten looks with a second between them end after nine seconds; the slower ones then begin.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await registered).toContain('推送服务没有回应')
  expect(JPush.setAlias).not.toHaveBeenCalled()

  JPush.getRegistrationID.mockResolvedValue({ registrationId: '1a0018' })
  // The slower looks are ten seconds apart, so one falls within this step.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(JPush.setAlias.mock.calls).toEqual([[{ alias: 'VM100003' }]])
})
