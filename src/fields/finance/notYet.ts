import { confirm, toast } from '@/common/feedback'

/** Asks what a screen without a service asks, and says that nothing is sent. */
export async function askInVain(question: string) {
  if (await confirm(question, { cancel: '关闭' })) toast('暂未开通')
}
