import { confirm, toast } from '@/common/feedback'
import { CallError } from '@/common/requests'
import { isReplaced } from './soon'

/**
 * Code that comes with the first tap that needs it. Its file may be gone with the version that this page is
 * of: then the new version is offered, for this `purpose`.
 */
export async function lateCode<Code>(purpose: string, load: () => Promise<Code>): Promise<Code> {
  try {
    return await load()
  } catch (problem) {
    const wording = { title: '当前有新版本可以更新', confirm: '重新加载' }
    if (!(await isReplaced())) toast('加载失败，请检查网络或者稍后再试')
    else if (await confirm(`重新加载后才能${purpose}`, wording)) location.reload()
    // The user knows: whoever waits for it need not say anything.
    throw new CallError('refused', String(problem))
  }
}
