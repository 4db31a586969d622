import { saveToAlbum } from '@/platform/album'
import { showPictures } from '@/platform/preview'
import { choose, toast } from './feedback'

/** Fills the screen with a picture that the app has drawn; a long press offers to keep it. */
export function offerPicture(picture: Blob, name?: string, action = '保存图片') {
  showPictures([URL.createObjectURL(picture)], 0, async () => {
    if ((await choose([action])) === null) return
    const saved = await saveToAlbum(picture, name).catch(() => false)
    toast(saved ? '已保存至手机相册' : '保存失败')
  })
}
