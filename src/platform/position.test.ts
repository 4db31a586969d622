import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { position } from './position'

type Locate = Geolocation['getCurrentPosition']

const device = (getCurrentPosition?: Locate) =>
  vi.stubGlobal('navigator', { geolocation: getCurrentPosition && { getCurrentPosition } })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a fix comes in the asked datum', async () => {
  device(found => found({ coords: { longitude: 112.9388, latitude: 28.2282 } } as never))
  expect(await position('wgs84')).toEqual({ lon: 112.9388, lat: 28.2282 })
  // GCJ-02 lies some hundred metres off.
  const { lon, lat } = (await position('gcj02'))!
  expect(lon - 112.9388).toBeCloseTo(0.0056, 3)
  expect(lat - 28.2282).toBeCloseTo(-0.0034, 3)
})

test.each<[string, Locate | undefined]>([
  ['refuses', (_found, refused) => refused?.({} as never)],
  ['never answers', () => {}],
  ['has no position service', undefined],
])('a device that %s gives null', async (_name, locate) => {
  device(locate)
  const answer = position('wgs84')
  await vi.advanceTimersByTimeAsync(3000)
  expect(await answer).toBeNull()
})
