import { type Amount, money } from '../amount'
import { gb18030 } from './gb18030'

/** A label as its layout draws it. Places are dots from the top left corner, 8 to the millimetre. */
export interface Label {
  /** Millimetres. */
  size: [width: number, height: number]
  /** The roll's other end is the top. */
  turned?: boolean
  texts: LabelText[]
  /** Each of the code's squares is `cell` dots wide. */
  qr?: [x: number, y: number, cell: number, content: string | number]
  /** The day on which it was drawn, once it waits to be printed. */
  day?: string
}

/** How many times as wide and as high as 24 dots, in whole numbers; a letter or digit is half as wide. */
export type LabelText = [x: number, y: number, wide: number, high: number, text: string | number]

/** The TSPL commands that print one label. */
export function labelCommands({ size: [width, height], turned, texts, qr }: Label) {
  const written = texts.filter(([, , , , text]) => (text ?? '') !== '')
  const starts = startsOf(written)
  const commands = [
    // Ends a command that an interrupted label may have left unfinished.
    '',
    `SIZE ${width} mm,${height} mm`,
    'GAP 2 mm,0 mm',
    ...(turned ? ['DIRECTION 1'] : []),
    'CLS',
    ...written.map(
      text =>
        `TEXT ${starts.get(text)},${text[1]},"TSS24.BF2",0,${text[2]},${text[3]},${quoted(text[4])}`,
    ),
    ...(qr ? [`QRCODE ${qr[0]},${qr[1]},L,${qr[2]},A,0,${quoted(qr[3])}`] : []),
    'PRINT 1',
    '',
  ]
  return gb18030(commands.join('\r\n'))
}

/** Characters don't fill their cells: an overlap of so many dots can still be read. */
const MARGIN = 6

/** A long text moves on what stands behind it on its line: over one another neither could be read. */
function startsOf(texts: readonly LabelText[]) {
  const starts = new Map<LabelText, number>()
  const ends = new Map<number, number>()
  for (const one of [...texts].sort(([first], [second]) => first - second)) {
    const [x, y, wide, , text] = one
    const end = ends.get(y) ?? 0
    const start = end > x + MARGIN ? end + MARGIN : x
    starts.set(one, start)
    ends.set(y, start + 12 * wide * gb18030(String(text)).length)
  }
  return starts
}

/** A quotation mark or a line break would end the command, and the rest of the text begin another. */
const quoted = (text: string | number) =>
  `"${String(text)
    .replaceAll('"', "''")
    .replace(/\p{Cc}+/gu, ' ')}"`

/** "(精选)" before a name; many goods have no grade. */
export const gradeMark = (grade: string) => (grade ? `(${grade})` : '')

/** A name on two lines: so many characters on the first, up to the 50th on the second. */
export function twoLines(name: string | null | undefined, first: number): [string, string] {
  const characters = Array.from(name ?? '')
  return [characters.slice(0, first).join(''), characters.slice(first, 50).join('')]
}

/** An unknown price is not 0.00. */
export const priceFigure = (price: Amount) => ((price ?? '') === '' ? '' : money(price))

/** What goods cost when they are ordered ahead, if they can be and it is cheaper. */
export const aheadText = (price: Amount, ahead: Amount) =>
  Number(ahead) > 0 && Number(price) > Number(ahead) ? `预订价:${money(ahead)}元` : ''

/** A price, twice as high. A long one starts further left, and so ends before the unit at `end`. */
export function priceText(x: number, y: number, end: number, price: Amount): LabelText {
  const text = priceFigure(price)
  return [Math.min(x, end - 12 * text.length), y, 1, 2, text]
}
