import { webRoot, xitong } from '@/common/config'
import { masked, toast } from '@/common/feedback'
import { openBrowser } from '@/platform/browser'

export interface ExportWay {
  /** Said before the browser opens. */
  text?: string
  /** Said on phones that can't save the file. */
  refusal?: string
  /** The page of the web version that offers the file. */
  page?: string
}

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
