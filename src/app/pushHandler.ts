import { pageEvents } from '@/common/events'
import { beginAnew, feedback } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import type { PushNotice } from '@/platform/push'

const MERCHANT_ORDER = 1

/** A broken message must not break the app. */
export function handlePushMessage(notice: PushNotice) {
  try {
    const payload = notice.data?.payload
    console.log(payload)
    if (notice.type === 'click') follow(payload)
    else if (notice.type !== 'receive') console.warn('未知的消息类型', notice.type)
    // The phone itself shows what arrives; lists that lie open hold it, too.
    else if (Number(payload?.type) === MERCHANT_ORDER) pageEvents.emit('getquhuoList')
  } catch (problem) {
    console.warn('handlePushMessage', problem)
  }
}

function follow(payload: NonNullable<PushNotice['data']>['payload']) {
  if (Number(payload?.type) !== MERCHANT_ORDER) return
  const { orderId = '', preview = '' } = payload?.data ?? {}
  // What the page below has asked would seem to be about this order.
  feedback.question?.answer()
  beginAnew()
  openPage('/pages/verificationDetail/verificationDetail', { orderId, preview })
}
