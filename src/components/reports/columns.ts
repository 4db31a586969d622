import { type Amount, figureText, round } from '@/common/amount'

/** One column of a `DataTable`. */
export interface Column<Row> {
  title: string
  /** Stands once above the titles of neighbours that share it. */
  group?: string
  /** The key of the row's value, or how it is worked out. A column without one numbers the rows. */
  value?: (keyof Row & string) | ((row: Row) => unknown)
  width: number
  /** Figures stand at the right, everything else at the left, unless given. */
  align?: 'left' | 'right'
  /** Makes the column one of figures; a missing one counts as 0. */
  decimals?: number
  /** Leaves out the decimals that a figure doesn't have. */
  short?: boolean
  /** Follows each figure: "%". */
  unit?: string
  /** Comes to rest at the left edge, as the first column always does. */
  fixed?: boolean
  /** By its figures, or in an order of its own. */
  sortable?: boolean | ((rows: readonly Row[], down: boolean) => Row[])
  /** The first tap on the title puts the smallest on top. */
  up?: boolean
  /** The service sorts: which way it does now, and what a tap on the title asks for. */
  served?: { way?: 'up' | 'down'; next(): unknown }
  /** The sum row adds up the figures as they are shown, or holds what is worked out from other sums. */
  sum?: true | ((total: (key: keyof Row & string) => number) => unknown)
  /** Where a tap on a cell leads, and one on the sum row. */
  open?(row: Row): unknown
  openSum?(): unknown
  /** Whether this row's cell leads on; all do unless given. */
  opens?(row: Row): boolean
  /** What a cell's colour says. */
  look?(row: Row): 'failure' | 'warning' | 'success' | false | undefined
}

/** The first column of most reports. */
export const numbering = { title: '序号', width: 52 }

/** Goods are counted in pieces or weighed: 12 and 1.355. */
export const quantity = { decimals: 3, short: true } as const

const read = <Row>({ value }: Column<Row>, row: Row) =>
  typeof value === 'function' ? value(row) : value && row[value]

/** For the `sortable` of a column of texts, which some rows may lack. */
export const byText =
  <Row>(key: keyof Row) =>
  (rows: readonly Row[], down: boolean) =>
    [...rows].sort(
      (a, b) => (down ? -1 : 1) * String(a[key] ?? '').localeCompare(String(b[key] ?? ''), 'zh'),
    )

export function sorted<Row>(rows: readonly Row[], column: Column<Row>, down: boolean) {
  if (typeof column.sortable === 'function') return column.sortable(rows, down)
  const sign = down ? -1 : 1
  return rows
    .map(row => ({ row, figure: Number(read(column, row)) || 0 }))
    .sort((a, b) => sign * (a.figure - b.figure))
    .map(({ row }) => row)
}

/** Of the figures as they are shown. Whole hundredths add up exactly, and far faster than fractions. */
function total<Row>(rows: readonly Row[], figureOf: (row: Row) => unknown, decimals = 2) {
  const unit = 10 ** decimals
  let units = 0
  for (const row of rows) units += Math.round(round(figureOf(row) as Amount, decimals) * unit)
  return units / unit
}

const sumOf = <Row>(column: Column<Row>, rows: readonly Row[]) =>
  typeof column.sum === 'function'
    ? column.sum(key => total(rows, row => row[key]))
    : total(rows, row => read(column, row), column.decimals)

/** "12" or "3箱": a spreadsheet neither adds up nor sorts texts. Phone numbers are longer. */
const FIGURE = /^(-?(?:0|[1-9]\d{0,8})(?:\.\d+)?)([^\d"]{0,2})$/

/** The title and the cells of a column, for a spreadsheet: figures are rounded as they are shown. */
export function sheetColumn<Row>(column: Column<Row>, index: number) {
  const { title, group, width, align, decimals, short, unit = '' } = column
  const fixed = decimals ? `#,##0.${'0'.repeat(decimals)}` : '#,##0'
  const format = short ? 'General' : fixed
  const figureCell = (value: number, format: string, unit: string) => ({
    value,
    type: Number,
    format: unit ? `${format}"${unit}"` : format,
  })
  function cell(value: unknown) {
    if (decimals !== undefined) return figureCell(round(value as Amount, decimals), format, unit)
    const text = String(value ?? '')
    const figure = align === 'right' && FIGURE.exec(text)
    return figure
      ? figureCell(Number(figure[1]), 'General', figure[2]!)
      : { value: text, type: String }
  }
  return {
    title: group ? `${group} ${title}` : title,
    width: Math.round(width / 6),
    cellOf: (row: Row, place: number) =>
      column.value ? cell(read(column, row)) : { value: place, type: Number },
    sumOf: (rows: readonly Row[]) =>
      index ? column.sum && cell(sumOf(column, rows)) : { value: '合计', type: String },
  }
}

/** "−1,234.50" for a figure, and any other value as it is. */
function textOf<Row>({ decimals, short, unit = '' }: Column<Row>, value: unknown) {
  if (decimals === undefined) return String(value ?? '')
  return figureText(value as Amount, decimals, short) + unit
}

export const rowTexts = <Row>(columns: readonly Column<Row>[], row: Row, place: number) =>
  columns.map(column => (column.value ? textOf(column, read(column, row)) : String(place)))

/** How many characters the longest figure of a column has, which is one of the two furthest apart. */
export const figureLengths = <Row>(columns: readonly Column<Row>[], rows: readonly Row[]) =>
  columns.map(column => {
    if (column.decimals === undefined) return 0
    let [least, most] = [0, 0]
    for (const row of rows) {
      const figure = Number(read(column, row)) || 0
      least = Math.min(least, figure)
      most = Math.max(most, figure)
    }
    return Math.max(textOf(column, least).length, textOf(column, most).length)
  })

export const sumTexts = <Row>(columns: readonly Column<Row>[], rows: readonly Row[]) =>
  columns.map((column, index) => {
    if (!index) return '合计'
    return column.sum ? textOf(column, sumOf(column, rows)) : ''
  })
