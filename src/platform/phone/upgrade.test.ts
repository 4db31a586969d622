/*
 * Calls `updateApp` twice while the download hangs and checks that one download and one
 * installation come of it, with the file system, the trust check and the installer mocked.
 */
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'

/**
 * `vi.mock` is lifted above the imports, so its factories can use only variables that are lifted
 * too.
 */
const { download, install } = vi.hoisted(() => ({ download: vi.fn(), install: vi.fn() }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: { addListener: async () => ({ remove() {} }), downloadFile: download },
}))
vi.mock('../upgrade', () => ({ isTrusted: () => true }))
vi.mock('./ownPlugins', () => ({ phone: { install } }))

test('the user works on while a new version comes, which is fetched and installed once', async () => {
  let come = (_: object) => {}
  download.mockReturnValue(
    new Promise(resolve => {
      come = resolve
    }),
  )
  install.mockResolvedValue(undefined)
  const { updateApp } = await import('./upgrade')
  const updates = [updateApp(), updateApp()]
  await vi.waitFor(() => expect(download).toHaveBeenCalled())
  // The download is still pending here, so a mask that blocked the user would be in this list.
  expect(feedback.masks).toEqual([])
  come({ path: 'velmora.apk' })
  await Promise.all(updates)
  expect(download).toHaveBeenCalledTimes(1)
  expect(install.mock.calls).toEqual([[{ path: 'velmora.apk' }]])
})
