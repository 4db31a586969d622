import { saveToAlbum } from '@/platform/album'
import { showPictures } from '@/platform/preview'
import { runtime } from '@/platform/runtime'
import { choose, toast } from './feedback'

/** Keeps a picture that the app has drawn, and says where it is. */
export async function keepPicture(picture: Blob | undefined | null, name?: string) {
  const told = picture && (await saveToAlbum(picture, name).catch(() => null))
  if (told !== '') toast(told ?? '保存失败', 3000)
}

/** Fills the screen with a picture that the app has drawn; a long press offers to keep it. */
export function offerPicture(picture: Blob, name?: string, action = '保存图片') {
  // WeChat has a menu of its own for that.
  if (runtime() !== 'browser') return keepPicture(picture, name)
  const offer = async () => (await choose([action])) === null || keepPicture(picture, name)
  return showPictures([URL.createObjectURL(picture)], 0, offer)
}
