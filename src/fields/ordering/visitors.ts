import { eventBus } from '@/common/events'
import { reportService, storeService } from '@/common/requests'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import { signInFromWechat } from './signInFromWechat'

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
  let counted: number | undefined
  function count() {
    if (!ccno || !vipId || counted === session.visit) return
    counted = session.visit
    const unseen = { refused: false, offline: false } as const
    storeService.form('/offline/bindSalesTeam', { cphtId: cphtid, sharerId: ccno }, unseen)
    reportService.form('/promotion/UserPromoteCountADD', { cphtid, vipid: vipId }, unseen)
  }
  // A guest may sign in only here.
  useScreen().listen(eventBus, 'zhuangtai', count)
  await signInFromWechat().catch(() => {})
  count()
}
