/*
 * Shows the recorded price changes, the specs of a goods to choose from, and a short list of daily
 * sales.
 */
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, paged } from '../../platform'
import { priceTerms } from '../../records/priceTerms'

/** What was changed, by day and by goods. */
export default function priceRecords(platform: Platform) {
  const { shop } = platform
  const terms = priceTerms(platform)

  platform.on('business/getshtjjl', ({ data }) => {
    const { pageNum = 1, pageSize = 20 } = data
    const records = terms.records.map(({ before, after, ...record }) => record)
    // Without a day the records of one spec, or else of one goods, come in pages. With a day the
    // supplier's records come unpaged, and the day is matched as the beginning of shsj.
    if (!data.sj)
      return paged(
        records.filter(({ cphtid, mcid }) =>
          data.cphtid ? cphtid === Number(data.cphtid) : mcid === Number(data.mcid ?? 0),
        ),
        { pageNum, pageSize },
      )
    return records.filter(
      ({ shid, shsj, cpmc }) =>
        shid === Number(data.shid) && shsj.startsWith(data.sj) && cpmc.includes(data.ssval ?? ''),
    )
  })
  platform.on('business/getshtjjlname', ({ data }) => {
    needs(data, 'cphtid', 'shid', 'pageNum', 'pageSize')
    return (shop.fresh.find(({ mcid }) => mcid === Number(data.mcid))?.specs ?? []).map(spec => ({
      mcid: data.mcid,
      cphtid: spec.cphtid,
      gg: `${spec.smsl}${spec.smdw}`,
    }))
  })
  // The rows go back from yesterday: 11 for 128.50, 10 for 64.25 and 9 for 42.83. Later pages are
  // empty.
  platform.on('business/cphtshoumailist', ({ data }) =>
    data.pageNum > 1
      ? []
      : [1, 2, 3].map(day => ({
          riqi: shiftDays(today(), -day),
          shuliang: 12 - day,
          jine: (128.5 / day).toFixed(2),
        })),
  )
}
