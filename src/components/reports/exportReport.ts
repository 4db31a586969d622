import { webRoot, xitong } from '@/common/config'
import { masked, toast } from '@/common/feedback'
import { openBrowser } from '@/platform/browser'
import { useAction } from '../useAction'
import { hasArrived } from '../useLoad'
import type { Column } from './columns'
import { saveTable } from './saveTable'

export interface ExportWay {
  /** Said before the browser opens. */
  text?: string
  /** Said on phones that can't save the file. */
  refusal?: string
  /** The page of the web version that offers the file. */
  page?: string
}

/** The ways of wording it that reports have besides the usual one. */
export const exportWordings = {
  E2: { text: '即将前往浏览器,在浏览器登陆后下载...', refusal: '苹果手机暂不支持下载' },
  E3: { text: '即将前往浏览器,在浏览器登陆后下载...', refusal: '苹果手机不支持下载' },
  E4: { refusal: '苹果手机暂不支持下载导出' },
  E5: { text: '即将前往浏览器,在浏览器登陆后下载...', refusal: '苹果手机暂不支持下载导出' },
  E6: { text: '即将前往浏览器,在浏览器登陆后再下载导出...' },
  E7: { text: '即将前往浏览器,在浏览器登陆后下载...', refusal: '苹果手机暂不支持导出' },
} satisfies Record<string, ExportWay>

/** Files are made by the web version, where the user signs in first. */
export async function exportReport({
  text = '即将前往浏览器,在浏览器登陆后下载导出...',
  refusal = '苹果手机不支持下载导出',
  page = '/pages/my/my',
}: ExportWay = {}) {
  if (xitong === 'IOS') return toast(refusal)
  await masked(text, () => new Promise(resolve => setTimeout(resolve, 3000)))
  if (!(await openBrowser(`${webRoot}#${page}`))) toast('未能打开浏览器，请允许弹出窗口', 3000)
}

/** Exports a list that is no report: the web version writes its rows into a file. */
export const exportList = async <Row>(
  name: string,
  columns: readonly Omit<Column<Row>, 'width'>[],
  rows: readonly Row[],
  way: ExportWay,
) => {
  if (!rows.length) return toast('无导出内容')
  if (xitong) return exportReport(way)
  return saveTable(
    name,
    columns.map(column => ({ width: 120, align: 'right', ...column })),
    rows,
  )
}

/** What 导出 does above a list whose figures are typed: the last one may still be on its way, and so may the rows. */
export const useListExport = (
  list: () => Parameters<typeof hasArrived>[0],
  saves: { settled(): Promise<boolean> },
  write: () => Promise<unknown>,
) =>
  useAction({
    question: async () => (await saves.settled()) && hasArrived(list()),
    mask: '',
    call: write,
    message: false,
  })
