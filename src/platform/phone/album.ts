import { Media } from '@capacitor-community/media'
import { xitong } from '@/common/config'
import { asDataUrl } from './dataUrl'

const ALBUM = 'Velmora'

/** Android keeps the pictures of each app in a folder of its own, which the album shows. */
async function ownAlbum() {
  if (xitong === 'IOS') return undefined
  const { path } = await Media.getAlbumsPath()
  // It rejects when the folder is there already.
  await Media.createAlbum({ name: ALBUM }).catch(() => {})
  return `${path}/${ALBUM}`
}

export async function saveToAlbum(picture: Blob, name = 'Velmora.png') {
  const kept = {
    path: await asDataUrl(picture),
    albumIdentifier: await ownAlbum(),
    fileName: name.replace(/\.\w+$/, ''),
  }
  await (picture.type.startsWith('video/') ? Media.saveVideo(kept) : Media.savePhoto(kept))
  return '已保存至手机相册'
}
