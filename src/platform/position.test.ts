/*
 * Runs `position` against a faked `navigator` and a fake clock. An exact fix is tried first, then
 * a coarse one, each with 3000 ms that start only when no permission question is open. The tests
 * therefore move the clock by hand instead of waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { position } from './position'

type Locate = Geolocation['getCurrentPosition']

/**
 * Without a function `geolocation` is undefined, and `position` returns null at once. There is no
 * `permissions` either, so the time limit starts without waiting for an answer.
 */
const device = (getCurrentPosition?: Locate) =>
  vi.stubGlobal('navigator', { geolocation: getCurrentPosition && { getCurrentPosition } })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a fix comes in the asked datum', async () => {
  // The fix has no `accuracy`: undefined is not greater than the default limit of infinity, so it
  // is accepted.
  device(found => found({ coords: { longitude: 112.9388, latitude: 28.2282 } } as never))
  expect(await position('wgs84')).toEqual({ lon: 112.9388, lat: 28.2282 })
  // GCJ-02 lies some hundred metres off.
  const { lon, lat } = (await position('gcj02'))!
  expect(lon - 112.9388).toBeCloseTo(0.0056, 3)
  expect(lat - 28.2282).toBeCloseTo(-0.0034, 3)
})

test('the clock waits for the user, and a coarse fix is better than none', async () => {
  let allow = () => {}
  const tried: unknown[] = []
  vi.stubGlobal('navigator', {
    permissions: {
      query: async () => ({
        state: 'prompt',
        addEventListener: (_: string, heard: () => void) => {
          allow = heard
        },
      }),
    },
    geolocation: {
      getCurrentPosition: (found: (fix: unknown) => void, _: unknown, how: PositionOptions) => {
        tried.push(how.enableHighAccuracy)
        if (!how.enableHighAccuracy) found({ coords: { longitude: 1, latitude: 2 } })
      },
    },
  })
  const answer = position('wgs84')
  // 20 s is far beyond the 3 s limit but within the 60 s allowed for the question, so the exact
  // attempt is still waiting and no coarse one has begun.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(tried).toEqual([true])
  allow()
  // The exact attempt's 3 s count from the user's answer; the coarse one then succeeds
  // immediately.
  await vi.advanceTimersByTimeAsync(3000)
  expect(await answer).toEqual({ lon: 1, lat: 2 })
})

test.each<[string, Locate | undefined]>([
  ['refuses', (_found, refused) => refused?.({} as never)],
  ['never answers', () => {}],
  ['has no position service', undefined],
])('a device that %s gives null', async (_name, locate) => {
  device(locate)
  const answer = position('wgs84')
  // Two attempts of 3000 ms each: a device that never answers needs all 6000.
  await vi.advanceTimersByTimeAsync(6000)
  expect(await answer).toBeNull()
})

test('without the code that converts a fix there is none', async () => {
  // `position` imports gcoord only when it converts a fix, so a mock set this late still takes
  // effect.
  vi.doMock('gcoord', () => Promise.reject(new TypeError('Failed to fetch')))
  device(found => found({ coords: { longitude: 112.9388, latitude: 28.2282 } } as never))
  expect(await position('gcj02')).toBeNull()
  vi.doUnmock('gcoord')
})
