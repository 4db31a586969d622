import { confirm } from '@/common/feedback'
import { isUnanswered, refusal, reportService, storeService } from '@/common/requests'

/**
 * Corrects, decides on or pays plans. Without an answer it may have been done all the same: only a
 * fresh list can tell, so the action's `reread` takes the old one away before anything can be sent again.
 */
export async function changePlans(path: string, data: object, done: string) {
  try {
    return await reportService.post(path, { ...data }, { offline: false })
  } catch (problem) {
    if (isUnanswered(problem))
      confirm(`没有收到结果，可能已经${done}。请以刷新后的列表为准。`, { cancel: '' })
    throw problem
  }
}

/** The number under which plans are paid. None is paid without one, whatever the reply is called. */
export async function drawNumber() {
  const { sqid } = await storeService.post('/other/990701', { leixing: 11 }, { send: 'query' })
  if (sqid) return sqid
  throw refusal('没有取得付款编号，尚未付款，请稍后再试')
}
