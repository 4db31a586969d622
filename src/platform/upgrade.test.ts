/*
 * Feeds `downloadApp` a stubbed response and checks the progress it reports, or that it refuses
 * the address before any request.
 */
import { expect, test, vi } from 'vitest'
import { downloadApp } from './upgrade'

test.each([
  [`https://${location.host}/app.apk`, [50, 100]],
  [`http://${location.host}/app.apk`, undefined],
  ['https://other.example/app.apk', undefined],
])('a package from %s', async (address, heard) => {
  const fetch = vi.fn(async () => {
    const body = new ReadableStream({
      start(stream) {
        // Two chunks of 5 bytes against a content-length of 10 give floor(100 * 5 / 10) = 50, then
        // 100.
        for (const _ of [1, 2]) stream.enqueue(new Uint8Array(5))
        stream.close()
      },
    })
    return new Response(body, { headers: { 'content-length': '10' } })
  })
  vi.stubGlobal('fetch', fetch)
  const progress = vi.fn()
  const download = downloadApp(address, progress)
  if (heard) {
    await expect(download).resolves.toBeTruthy()
    expect(progress.mock.calls.flat()).toEqual(heard)
  } else {
    await expect(download).rejects.toThrow('fail')
    expect(fetch).not.toHaveBeenCalled()
  }
})
