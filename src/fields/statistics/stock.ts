import { baseImgUrl } from '@/common/config'
import { toast } from '@/common/feedback'
import type { Column } from '@/components/reports/columns'
import { showPictures } from '@/platform/preview'

/** What a store had of one goods, got, sold and counted, with the photos taken of it. */
export interface StockRow {
  spmc: string
  dmm: string
  cyz: number
  zrkc: number
  sjlh: number
  xssl: number
  xse: number
  jrkc: number
  yssl: number
  bssl: number
  pds: number
  bszp: string
  shzp: string
  pdzp: string
  /** The goods and the store. */
  n146: number
  n67: number
}

const photos = (field: 'bszp' | 'shzp' | 'pdzp') => (row: StockRow) => {
  const names = String(row[field] ?? '')
    .split(',')
    .filter(Boolean)
  if (!names.length) return toast('暂无图片')
  showPictures(names.map(name => baseImgUrl + name))
}
/** These figures were photographed: a tap shows it. */
const photographed: Partial<Record<keyof StockRow, (row: StockRow) => unknown>> = {
  bssl: photos('bszp'),
  sjlh: photos('shzp'),
  pds: photos('pdzp'),
}

export const stockColumn = (
  title: string,
  value: keyof StockRow,
  more: Partial<Column<StockRow>> = {},
): Column<StockRow> => ({
  title,
  value,
  width: 80,
  align: 'right',
  open: photographed[value],
  ...more,
})
