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
export function receiptCommands(parts: Receipt): Uint8Array<ArrayBuffer> {
  const commands = parts.flatMap(part => {
    if (part === 'rule') return `${'-'.repeat(WIDTH)}\n`
    if (typeof part === 'string') return `${clean(part)}\n`
    if ('title' in part) return `${GS}!\x11${clean(part.title)}${GS}!\x00\n`
    if ('left' in part) {
      const [left, right] = [clean(part.left), clean(part.right)]
      const gap = Math.max(1, WIDTH - widthOf(left) - widthOf(right))
      return `${left}${' '.repeat(gap)}${right}\n`
    }
    return [`${ESC}a\x01`, ...qr(clean(part.code)), `${clean(part.caption)}\n${ESC}a\x00`]
  })
  const bytes = [`${ESC}@`, ...commands, '\n\n\n'].flatMap(part => [
    ...(typeof part === 'string' ? gb18030(part) : part),
  ])
  return new Uint8Array(bytes)
}

/** Control characters in a text would be commands. */
const clean = (text: string) => text.replace(/\p{Cc}+/gu, ' ')

/** Its text is no print: it goes in the encoding that phones read, led by its length in bytes. */
function qr(text: string) {
  const bytes = new TextEncoder().encode(text)
  const length = bytes.length + 3
  return [
    `${GS}(k\x03\x001C\x06${GS}(k\x03\x001E1${GS}(k`,
    Uint8Array.of(length % 256, Math.floor(length / 256)),
    '1P0',
    bytes,
    `${GS}(k\x03\x001Q0`,
  ]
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
