/*
 * Builds a sheet from a bold title row, the rows numbered from 1 and a closing row of sums, then
 * saves it through the platform or as a browser download.
 */
import type { SheetData } from 'write-excel-file/browser'
import { xitong } from '@/common/config'
import { canSave, saveFile } from '@/platform/files'
import { lateCode } from '../lateCode'
import { type Column, sheetColumn } from './columns'

/** Writes a table into a spreadsheet among the user's downloads, its sums below. */
export async function saveTable<Row>(
  name: string,
  columns: readonly Column<Row>[],
  rows: readonly Row[],
) {
  if (!canSave()) return
  const writer = await lateCode('导出', () => import('write-excel-file/browser'))
  const sheet = columns.map(sheetColumn)
  const data: SheetData = [
    sheet.map(({ title }) => ({ value: title, type: String, fontWeight: 'bold' })),
    ...rows.map((row, index) => sheet.map(({ cellOf }) => cellOf(row, index + 1))),
  ]
  // One column with a sum is enough for the row; the others leave their cell empty there.
  if (columns.some(({ sum }) => sum)) data.push(sheet.map(({ sumOf }) => sumOf(rows) || null))
  const file = writer.default(data, {
    columns: sheet.map(({ width }) => ({ width })),
    stickyRowsCount: 1,
  })
  // Characters that file systems refuse become spaces: a/b is saved as a b.xlsx.
  const fileName = `${name.replace(/[\\/:*?"<>|]/g, ' ')}.xlsx`
  if (xitong) saveFile(await file.toBlob(), fileName)
  else await file.toFile(fileName)
}
