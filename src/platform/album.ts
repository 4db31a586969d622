import { asDataUrl } from './dataUrl'
import { handOnFile, saveFile } from './files'
import { showPictures } from './preview'
import { isIphone, runtime } from './runtime'

/** Keeps a picture on the device; answers what to tell the user, or nothing when the device has. */
export async function saveToAlbum(picture: Blob, name = 'Velmora.png'): Promise<string> {
  const isVideo = picture.type.startsWith('video/')
  if (runtime() !== 'browser' && !isVideo) {
    // Only WeChat's own menu keeps pictures there, which can't reach what lies in the page's memory.
    showPictures([await asDataUrl(picture)], 0, () => {})
    return '长按图片保存'
  }
  // The album of iPhones takes pictures from their share sheet alone.
  if (isIphone && (await handOnFile(picture, name).catch(() => false))) return ''
  if (!saveFile(picture, name)) return ''
  return `${isVideo ? '视频' : '图片'}已下载，可在相册或下载内容中查看`
}
