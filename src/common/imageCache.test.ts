/*
 * Runs `getImageCache` against a fake `fetch` and a fake cache, to show when it downloads and when
 * it falls back to the picture's own address. `files` holds the saved responses and `download`
 * counts the requests; both are new for each test, and the stored addresses are cleared after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getImageCache } from './imageCache'
import { getStored } from './storage'

const PICTURE = 'https://pictures.velmora.example/advert.png'
const PLACE = 'IMAGE_CACHE_INFO_advert'

let files: Map<string, Response>
let download: ReturnType<typeof vi.fn>

beforeEach(() => {
  files = new Map()
  download = vi.fn(async () => new Response('picture'))
  vi.stubGlobal('fetch', download)
  vi.stubGlobal('caches', {
    open: async () => ({
      // A response's body can be read only once, so each match hands out a clone.
      match: async (address: string) => files.get(address)?.clone(),
      put: async (address: string, response: Response) => void files.set(address, response),
    }),
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  localStorage.clear()
})

test('a picture is downloaded once, and again when its copy is gone', async () => {
  const copy = await getImageCache(PICTURE, 'advert')
  expect(copy).toMatch(/^blob:/)
  expect(await getImageCache(PICTURE, 'advert')).toBe(copy)
  expect(download).toHaveBeenCalledTimes(1)

  // The stored address stays, but no file answers to it any more, so the picture is fetched again.
  files.clear()
  expect(await getImageCache(PICTURE, 'advert')).toMatch(/^blob:/)
  expect(download).toHaveBeenCalledTimes(2)
  expect(getStored(PLACE)).toBe(PICTURE)
})

test.each([
  ['the server refuses', () => download.mockResolvedValue(new Response('', { status: 404 }))],
  ['the network is down', () => download.mockRejectedValue(new TypeError('Failed to fetch'))],
  ['nothing can be saved', () => vi.stubGlobal('caches', undefined)],
])('while %s, the picture shows from its own address', async (_name, fault) => {
  // Replaces what `beforeEach` has set up, so it has to come before the call.
  fault()
  expect(await getImageCache(PICTURE, 'advert')).toBe(PICTURE)
  expect(getStored(PLACE)).toBeUndefined()
})
