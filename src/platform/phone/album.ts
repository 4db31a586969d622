import { Media } from '@capacitor-community/media'
import { xitong } from '@/common/config'
import { asDataUrl } from '../dataUrl'

const ALBUM = 'Velmora'

/** Android keeps the pictures of each app in a folder of its own, which the album shows. */
async function ownAlbum() {
  if (xitong === 'IOS') return undefined
  const { path } = await Media.getAlbumsPath()
  // It rejects when the folder is there already.
  await Media.createAlbum({ name: ALBUM }).catch(() => {})
  return `${path}/${ALBUM}`
}

/** Each picture gets a name of its own: one of the same name would take the place of the earlier one. */
export async function saveToAlbum(picture: Blob) {
  try {
    const kept = { path: await asDataUrl(picture), albumIdentifier: await ownAlbum() }
    await (picture.type.startsWith('video/') ? Media.saveVideo(kept) : Media.savePhoto(kept))
    return '已保存至手机相册'
  } catch (problem) {
    // iPhones ask only once.
    if ((problem as { code?: string }).code !== 'accessDenied') throw problem
    return '没有保存，请在手机设置里允许 Velmora 使用照片'
  }
}
