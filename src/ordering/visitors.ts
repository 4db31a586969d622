import { reportService, storeService } from '@/common/requests'

interface Visit {
  cphtid?: string
  /** The member who made the link, and the share id by which the visit counts. */
  ccno?: string
  vipId?: string
}

/** Counts a visit through a shared link. */
export async function receiveVisitor({ cphtid, ccno, vipId }: Visit) {
  if (!ccno || !vipId) return
  const unseen = { refused: false, offline: false } as const
  storeService.post('/offline/bindSalesTeam', { cphtId: cphtid, sharerId: ccno }, unseen)
  reportService.post('/promotion/UserPromoteCountADD', { cphtid, vipid: vipId }, unseen)
}
