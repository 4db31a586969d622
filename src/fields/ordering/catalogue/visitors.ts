import { eventBus } from '@/common/events'
import { isUnanswered, reportService, storeService, tell } from '@/common/requests'
import { useScreen } from '@/components/useScreen'
import { signInFromWechat } from '@/fields/account'
import { session } from '@/state/session'

interface Visit {
  cphtid?: string
  /** The member who made the link, and the share id by which the visit counts. */
  ccno?: string
  vipId?: string
}

/**
 * Ends once the page may load for whoever has opened it: without a login if they decline one. Visits
 * through a shared link are counted.
 */
export async function receiveVisitor({ cphtid, ccno, vipId }: Visit) {
  const unseen = { refused: false, offline: false } as const
  let isKnown = false
  let counted: number | undefined
  function count() {
    if (!isKnown || !ccno || !vipId || counted === session.visit) return
    counted = session.visit
    bind(counted)
    reportService.form('/promotion/UserPromoteCountADD', { cphtid, vipid: vipId }, unseen)
  }
  /** The sharer is paid by it: after a lost answer it is sent again, a few times, each after a longer `pause`. */
  function bind(visit: number, pause = 10_000) {
    if (visit !== session.visit) return
    storeService
      .form('/offline/bindSalesTeam', { cphtId: cphtid, sharerId: ccno })
      .catch(problem => {
        if (isUnanswered(problem) && pause < 300_000) setTimeout(bind, pause, visit, 2 * pause)
      })
  }
  // A guest may sign in only here.
  useScreen().listen(eventBus, 'zhuangtai', count)
  await signInFromWechat().catch(tell)
  // Before that the device's own login would be bound in place of WeChat's user.
  isKnown = true
  count()
}
