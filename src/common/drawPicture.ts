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
