import { gb18030 } from '@/common/labels/gb18030'
import { receiptPlugin } from './receiptPlugin'

/** A line of text, a separator, a title in large letters, a label with its value, or a code. */
type ReceiptPart =
  string | { title: string } | { left: string; right: string } | { code: string; caption: string }
export type Receipt = ReceiptPart[]

/** How many letters and digits fit beside one another; other characters take two places. */
const WIDTH = 32
const widthOf = (text: string) =>
  Array.from(text).reduce((width, sign) => width + (sign.codePointAt(0)! < 0x100 ? 1 : 2), 0)

const ESC = '\x1b'
const GS = '\x1d'

/** As ESC/POS printers take it. */
function receiptCommands(parts: Receipt): Uint8Array<ArrayBuffer> {
  const text = parts.map(part => {
    if (part === 'rule') return `${'-'.repeat(WIDTH)}\n`
    if (typeof part === 'string') return `${clean(part)}\n`
    if ('title' in part) return `${GS}!\x11${clean(part.title)}${GS}!\x00\n`
    if ('left' in part) {
      const [left, right] = [clean(part.left), clean(part.right)]
      const gap = Math.max(1, WIDTH - widthOf(left) - widthOf(right))
      return `${left}${' '.repeat(gap)}${right}\n`
    }
    return `${ESC}a\x01${qr(clean(part.code))}${clean(part.caption)}\n${ESC}a\x00`
  })
  return gb18030(`${ESC}@${text.join('')}\n\n\n`)
}

/** Control characters in a text would be commands. */
const clean = (text: string) => text.replace(/\p{Cc}+/gu, ' ')

function qr(text: string) {
  const length = text.length + 3
  const size = String.fromCharCode(length % 256, Math.floor(length / 256))
  return [
    `${GS}(k\x03\x001C\x06`,
    `${GS}(k\x03\x001E1`,
    `${GS}(k${size}1P0${text}`,
    `${GS}(k\x03\x001Q0`,
  ].join('')
}

/** Whether there is a receipt printer that answers. */
export async function connectReceiptPrinter() {
  const silence = new Promise<boolean>(resolve => setTimeout(resolve, 5000, false))
  return Promise.race([receiptPlugin?.connectPrinter() ?? false, silence]).catch(() => false)
}

/** Whether the printer has taken the receipt. */
export async function printReceipt(parts: Receipt) {
  if (!receiptPlugin) return false
  return receiptPlugin.sendPrintCommand(receiptCommands(parts)).then(
    () => true,
    () => false,
  )
}
