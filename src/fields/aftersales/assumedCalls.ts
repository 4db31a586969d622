import type { Amount } from '@/common/amount'
import { storeService } from '@/common/assumedServices'
import { type Period, withTimes } from '@/common/period'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

type Id = string | number

/** A complaint: the fields that the columns name, and what its ratios are made of. */
interface ComplaintRow extends Record<string, Amount> {
  peichangzongjine?: Amount
  xiadanzongjine?: Amount
  zhifujine?: Amount
}

/** The complaints of a restaurant one by one, with the columns that describe them. */
export async function complaintDetails(
  htid: Id,
  period: Period,
  chosen: { dlid: Id; wtlx: Id; gangweiid: Id },
) {
  const [kaishishijian, jieshushijian] = withTimes(period)
  const { data } = await storeService.post<{
    dict_list: { title: string; value: string }[] | null
    data_list: ComplaintRow[] | null
  } | null>('/kefushouhou/kesumingxi', { htid, kaishishijian, jieshushijian, ...chosen })
  return { columns: data?.dict_list ?? [], rows: data?.data_list ?? [] }
}

/** What customer service still has to do: settle a case, or pay the refund of a settled one. */
export interface OpenCase {
  shouhouid: Id
  ddid: Id
  ddmxid: Id
  htid: Id
  dpmc: string
  cpmc: string
  wtlx: string
  sqsj: string
  tkje: Amount
  /** Under which the refund is paid. */
  lsh?: Id
}

/** Cases that wait (101), or those that have passed (100) and whose refund has not gone out. */
export const openCases = async (type: 100 | 101, settings = {}) =>
  (await storeService.post<OpenCase[] | null>('/kefushouhou/daibanshouhou', { type }, settings))
    .data ?? []
