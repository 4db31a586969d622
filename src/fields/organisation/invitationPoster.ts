/*
 * Paints a poster of 600 by 860: the name in one or two lines, a slogan that moves down with them,
 * and a fixed lower panel with the code for the link.
 */
import { drawCode, drawPicture } from '@/common/drawPicture'

/** An invitation to keep or to print: the company's name above the code that leads to it. */
export const drawInvitation = (companyName: string, link: string) =>
  drawPicture(600, 860, pen => {
    const name = Array.from(companyName)
    // Cut by code points, so no surrogate pair is split: 20 characters give lines of 13 and 7.
    const lines = [name.slice(0, 13).join(''), name.slice(13, 100).join('')].filter(Boolean)
    pen.font = '500 40px sans-serif'
    lines.forEach((line, place) => {
      pen.fillText(line, 300, 110 + place * 48, 560)
    })
    const under = 110 + lines.length * 48
    pen.fillStyle = '#a45507'
    pen.fillRect(270, under - 10, 60, 4)
    pen.fillStyle = '#56635d'
    pen.font = '32px sans-serif'
    pen.fillText('加入企业工作更高效', 300, under + 56)
    pen.fillStyle = '#087a43'
    pen.fillRect(0, 310, 600, 550)
    pen.fillStyle = '#fff'
    pen.font = '26px sans-serif'
    pen.fillText('长按识别二维码', 300, 370)
    pen.fillRect(110, 400, 380, 380)
    drawCode(pen, link, [130, 420, 340])
  })
