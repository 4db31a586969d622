import { confirm } from '@/common/feedback'
import { type CallSettings, isUnanswered } from '@/common/requests'

/**
 * Sends what would count twice if it were sent again. Without an answer it may have been done all the
 * same: the user reads where to look before another try.
 */
export async function bookOnce<Answer>(
  send: (settings: CallSettings) => Promise<Answer>,
  where: string,
) {
  try {
    return await send({ moves: true, offline: false })
  } catch (problem) {
    if (isUnanswered(problem))
      confirm(`没有收到结果，可能已经提交。请先查看${where}，不要重复提交。`, { cancel: '' })
    throw problem
  }
}
