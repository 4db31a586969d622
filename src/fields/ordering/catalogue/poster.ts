import { drawCode, drawPicture, loadPicture } from '@/common/drawPicture'
import type { ShareCard } from '@/platform/share'

const WIDTH = 560
const HEIGHT = 880

/** Text in at most two lines of a width; what is left out shows as an ellipsis. */
function linesOf(pen: Pick<CanvasRenderingContext2D, 'measureText'>, text: string, width: number) {
  const lines = ['']
  for (const sign of text) {
    const line = lines.at(-1)! + sign
    if (pen.measureText(line).width <= width) lines[lines.length - 1] = line
    else lines.push(sign)
  }
  return lines.length > 2 ? [lines[0]!, `${lines[1]!.slice(0, -1)}…`] : lines
}

/** A picture that fills its place; what sticks out is left out. */
function drawFilling(
  pen: CanvasRenderingContext2D,
  picture: HTMLImageElement,
  [left, top, width, height]: [number, number, number, number],
) {
  const scale = Math.max(width / picture.width, height / picture.height)
  const [w, h] = [width / scale, height / scale]
  const [x, y] = [(picture.width - w) / 2, (picture.height - h) / 2]
  pen.drawImage(picture, x, y, w, h, left, top, width, height)
}

/** The price that is paid stands out from those below it. */
function drawPrices(pen: CanvasRenderingContext2D, text: string, top: number, width: number) {
  pen.textAlign = 'left'
  pen.font = '24px sans-serif'
  for (const [place, line] of text.split('\n').entries()) {
    pen.fillStyle = place ? '#56635d' : '#c9340b'
    pen.fillText(line, 40, top + place * 36, width)
  }
}

/** What a chat shows of a goods: it and its prices. There is none without either. */
export async function drawGoodsCard({ text, picture }: ShareCard) {
  const goods = text && (await loadPicture(picture))
  if (!goods) return null
  return drawPicture(580, 420, pen => {
    pen.fillStyle = '#f3f6f4'
    pen.fillRect(0, 0, 580, 300)
    drawFilling(pen, goods, [140, 0, 300, 300])
    drawPrices(pen, text, 350, 360)
    pen.fillStyle = '#087a43'
    pen.fillRect(420, 328, 120, 56)
    pen.fillStyle = '#fff'
    pen.textAlign = 'center'
    pen.font = '600 28px sans-serif'
    pen.fillText('购买', 480, 366)
  })
}

/** A goods as a picture to pass on: what it is, what it costs, and a code that opens it. */
export async function drawPoster({ title, text, link, picture }: ShareCard) {
  const goods = await loadPicture(picture)
  return drawPicture(WIDTH, HEIGHT, pen => {
    pen.fillStyle = '#087a43'
    pen.fillRect(0, 0, WIDTH, 88)
    pen.fillStyle = '#fff'
    pen.font = '600 30px sans-serif'
    pen.fillText('Velmora承诺:不加价，不抽佣', WIDTH / 2, 55)

    pen.fillStyle = '#f3f6f4'
    pen.fillRect(40, 112, 480, 440)
    if (goods) drawFilling(pen, goods, [40, 112, 480, 440])

    pen.textAlign = 'left'
    pen.fillStyle = '#17211c'
    pen.font = '600 30px sans-serif'
    for (const [place, line] of linesOf(pen, title, 480).entries())
      pen.fillText(line, 40, 600 + place * 40)
    drawPrices(pen, text, 690, 300)
    pen.fillStyle = '#17211c'
    pen.fillText('扫一扫，立刻购买', 40, 800)
    // The page reads name and picture by itself: they would make the code too fine for cameras.
    drawCode(pen, link.replace(/&(img|mcname)=[^&]*/g, ''), [350, 660, 180])
  })
}
