import type { Amount } from '@/common/amount'
import { type Period, withTimes } from '@/common/period'
import { storeService } from '@/common/requests'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

type Id = string | number

/** A complaint: the fields that the columns name, and what its ratios are made of. */
export interface ComplaintRow extends Record<string, Amount> {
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
