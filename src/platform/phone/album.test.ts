/*
 * Checks how saving a picture ends when it fails: a refusal becomes a sentence for the user, and
 * other failures reach the caller.
 */
import { expect, test, vi } from 'vitest'
import { saveToAlbum } from './album'

const savePhoto = vi.hoisted(() => vi.fn())
vi.mock('@capacitor-community/media', () => ({
  Media: { savePhoto, getAlbumsPath: async () => ({ path: '' }), createAlbum: async () => {} },
}))

test('whoever has refused the album learns where to allow it', async () => {
  savePhoto.mockRejectedValueOnce(Object.assign(new Error('denied'), { code: 'accessDenied' }))
  expect(await saveToAlbum(new Blob(['p']))).toContain('手机设置')
  // Without the code accessDenied, the error has to come through unchanged.
  savePhoto.mockRejectedValueOnce(new Error('full'))
  await expect(saveToAlbum(new Blob(['p']))).rejects.toThrow('full')
})
