import { toast } from '@/common/feedback'

/** The scan button of the home page. */
export async function scanOnHome() {
  toast('扫码功能即将开放')
}
