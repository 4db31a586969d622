import { encode } from 'uqr'

/** What came out of the printer; places and sizes in dots, 8 to the millimetre. */
export interface PrintedLabel {
  width: number
  height: number
  /** Millimetres to the next label. */
  gap: number
  turned: boolean
  marks: Mark[]
}

export interface Mark {
  x: number
  y: number
  width: number
  height: number
  text: string
  /** The rows of a QR code. */
  squares?: boolean[][]
}

const DOTS = 8
const FONT = 24

/** Fonts grow by whole numbers only. */
const factor = (text?: string) => Number.parseInt(text!, 10) || 1

const blank = (): PrintedLabel => ({ width: 0, height: 0, gap: 0, turned: false, marks: [] })

const isWide = (character: string) => character > '\xff'
export const widthOf = (character: string) => (isWide(character) ? FONT : FONT / 2)

/** Reads TSPL commands as they arrive and hands over each label that they print. */
export function tsplReader(print: (label: PrintedLabel) => void) {
  let line: number[] = []
  let label = blank()

  const commands: Record<string, (...values: string[]) => void> = {
    SIZE(width, height) {
      label = { ...label, width: parseFloat(width!) * DOTS, height: parseFloat(height!) * DOTS }
    },
    GAP(gap) {
      label.gap = parseFloat(gap!)
    },
    DIRECTION(direction) {
      label.turned = direction === '1'
    },
    CLS() {
      label.marks = []
    },
    TEXT(x, y, _font, _rotation, wide, high, text) {
      const width = Array.from(text!, widthOf).reduce((sum, each) => sum + each, 0) * factor(wide)
      label.marks.push({
        x: Number(x),
        y: Number(y),
        width,
        height: FONT * factor(high),
        text: text!,
      })
    },
    QRCODE(x, y, ecc, cell, _mode, _rotation, text) {
      const code = encode(text!, { ecc: ecc as 'L', border: 0 })
      const side = code.size * Number(cell)
      const place = { x: Number(x), y: Number(y), width: side, height: side }
      label.marks.push({ ...place, text: text!, squares: code.data })
    },
    PRINT(copies) {
      for (let copy = 0; copy < Number(copies); copy++) print({ ...label, marks: [...label.marks] })
    },
  }

  function run() {
    const command = new TextDecoder('gb18030').decode(new Uint8Array(line))
    const [, name = '', values = ''] = /^(\w+) ?(.*)/.exec(command) ?? []
    const read = Array.from(
      values.matchAll(/"([^"]*)"|[^,"]+/g),
      ([plain, quoted]) => quoted ?? plain,
    )
    commands[name]?.(...read)
  }

  return (bytes: Uint8Array) => {
    for (const byte of bytes) {
      if (byte === 0x0a) {
        run()
        line = []
      } else if (byte !== 0x0d) line.push(byte)
    }
  }
}

/** Characters don't fill their cells: so much overlap can still be read. */
const MARGIN = 6

/** What can't be read on a label: it runs over the edge or into something else. */
export const unreadable = ({ width, height, marks }: PrintedLabel) =>
  marks
    .filter(
      (mark, index) =>
        mark.x + mark.width > width ||
        mark.y + mark.height > height ||
        marks.some((other, place) => place < index && cover(mark, other)),
    )
    .map(({ text }) => text)

const cover = (one: Mark, other: Mark) =>
  one.x + MARGIN < other.x + other.width &&
  other.x + MARGIN < one.x + one.width &&
  one.y + MARGIN < other.y + other.height &&
  other.y + MARGIN < one.y + one.height
