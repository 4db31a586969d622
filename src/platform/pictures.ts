import { confirm } from '@/common/feedback'
import { requestPermissions } from '@/state/Permissions'

/**
 * Lets the user take a picture or choose up to `max` from the album; none when they back out. The
 * chooser may offer other files than those of the `accept`ed kinds.
 */
export async function pickImages(
  max: number,
  from: 'camera' | 'album',
  accept = 'image/*',
): Promise<File[]> {
  if (from === 'camera' && (await requestPermissions('CAMERA')) !== 1) return []
  // It opens only at a tap: the last one is too long ago once somebody has read what the system asks.
  if (
    navigator.userActivation?.isActive === false &&
    !(await confirm('现在可以拍摄了', { confirm: '拍摄' }))
  )
    return []
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = max > 1
  input.hidden = true
  if (from === 'camera') input.capture = 'environment'
  document.body.append(input)
  const chosen = await new Promise<File[]>(resolve => {
    const end = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.onchange = end
    input.oncancel = end
    input.click()
  })
  // Choosers know no limit.
  const extra = chosen.length - max
  if (extra > 0)
    await confirm(`这次最多选 ${max} 张，后面 ${extra} 张没有添加`, {
      confirm: '知道了',
      cancel: '',
    })
  return chosen.slice(0, max)
}

/** Of pictures that are shown on phones. */
export const LONGEST_SIDE = 1600

/** A smaller JPEG of the picture; what the browser can't draw is passed on as it is. */
export async function compress(picture: Blob, quality = 0.8): Promise<Blob> {
  const bitmap = await createImageBitmap(picture).catch(() => null)
  if (!bitmap) return picture
  const scale = Math.min(1, LONGEST_SIDE / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = bitmap.width * scale
  canvas.height = bitmap.height * scale
  const pen = canvas.getContext('2d')!
  // A JPEG has no transparent ground: it would turn black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  const smaller = await new Promise<Blob | null>(resolve =>
    canvas.toBlob(resolve, 'image/jpeg', quality),
  )
  return smaller && smaller.size < picture.size ? smaller : picture
}
