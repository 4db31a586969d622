import { baseUrl_2 } from '@/common/config'
import { masked, toast } from '@/common/feedback'
import { download, saveFile } from '@/platform/files'

/** Saves the spreadsheet in which a merchant lists many services at once. */
export async function offerTemplate() {
  const address = `${baseUrl_2}/common/downproducttemplate?industryId=4`
  const file = await masked('下载中...', () => download(address)).catch(() => undefined)
  if (!file) return toast('下载失败，请稍后重试')
  if (saveFile(file, '货架建品表.xlsx')) toast('已保存货架建品表')
}
