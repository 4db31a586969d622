import { encode } from 'uqr'

/** A drawn picture, on white ground; null when the device can't make one of it. */
export function drawPicture(
  width: number,
  height: number,
  draw: (pen: CanvasRenderingContext2D) => void,
) {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.fillStyle = '#17211c'
  pen.textAlign = 'center'
  draw(pen)
  return new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
}

/**
 * For a drawing; pictures from elsewhere can only be drawn when their server allows it. Browsers wait for a
 * silent one without end, and the page with them.
 */
export const loadPicture = (address: string) =>
  new Promise<HTMLImageElement | undefined>(resolve => {
    const picture = new Image()
    picture.crossOrigin = 'anonymous'
    picture.onload = () => resolve(picture)
    picture.onerror = () => resolve(undefined)
    picture.src = address
    setTimeout(() => resolve(undefined), 15_000)
  })

/** A QR code on white, in whole pixels: scanners read it best so. */
export function drawCode(
  pen: CanvasRenderingContext2D,
  text: string,
  [left, top, width]: [number, number, number],
) {
  const { data, size } = encode(String(text), { border: 1 })
  const dot = Math.max(1, Math.floor(width / size))
  const edge = Math.floor((width - dot * size) / 2)
  pen.save()
  for (const [y, row] of data.entries())
    for (const [x, dark] of row.entries()) {
      pen.fillStyle = dark ? '#000' : '#fff'
      pen.fillRect(left + edge + x * dot, top + edge + y * dot, dot, dot)
    }
  pen.restore()
}
