/*
 * Answers shelf-life requests: which goods have a batch expiring before a chosen day, which
 * batches a product has, and a correction to one batch. The expiry list starts from the provincial
 * warehouse's goods, but totals and batches are gathered from the warehouses holding the same
 * cphtid. Expiry is worked out anew from production date and shelfDays, so a correction shows in
 * the next answer.
 */
import { sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { body, type Platform, refuse } from '../../platform'
import { type Batch, PROVINCIAL, type StockedGoods, stockOf, warehouses } from '../../records/stock'

/** Goods whose batches will soon be out of date. */
export default function expiry(platform: Platform) {
  const stock = stockOf(platform)
  const list = (rows: object[], code = 200, msg = '操作成功') => body({ code, msg, list: rows })

  // A batch without a production date passes that empty value through instead of a day.
  const expires = ({ shelfDays }: StockedGoods, { produced }: Batch) =>
    produced && shiftDays(produced, shelfDays)
  const everywhere = (cphtid: unknown) =>
    warehouses.flatMap(({ ckId }) => stock.in(ckId).filter(one => one.cphtid === Number(cphtid)))
  const head = (one: StockedGoods) => ({
    cpid: one.cphtid,
    cpmc: one.name,
    kcsl: sum(everywhere(one.cphtid).map(stock.total)),
    bzq: one.shelfDays,
  })

  platform.on('goods/advent', ({ data }) => {
    const limit = shiftDays(today(), Math.min(Number(data.tianshu) || 0, 99_999))
    const rows = stock
      .in(PROVINCIAL)
      .filter(({ shid }) => shid === Number(data.shid))
      .filter(({ name }) => name.includes(data.cpmc ?? ''))
      .filter(({ bigClass }) => !data.dlid || bigClass === Number(data.dlid))
      .filter(({ smallClass }) => !data.xlid || smallClass === Number(data.xlid))
      .map(one => {
        // Used-up batches are skipped, so they cannot raise a warning.
        const days = everywhere(one.cphtid).flatMap(held =>
          held.batches.filter(({ left }) => left).map(batch => expires(held, batch)),
        )
        // Days are text and sort earliest first. With none known, zuizao is undefined and the row
        // drops out below. That test is strict: with tianshu 3, a batch expiring in 2 days is
        // listed, one expiring in 3 is not.
        const known = days.filter(day => day !== null).sort()
        return { ...head(one), yujingsl: one.alarm, zuizao: known[0], zuiwan: known.at(-1) }
      })
      .filter(({ zuizao }) => zuizao && zuizao < limit)
    return rows.length ? list(rows) : list([], 101, '暂无数据')
  })
  platform.on('goods/toubu', ({ data }) => list(everywhere(data.cpid).slice(0, 1).map(head)))
  platform.on('goods/pici', ({ data }) =>
    list(
      everywhere(data.cpid).flatMap(one =>
        one.batches.map(batch => ({
          cpid: one.cphtid,
          bzq: one.shelfDays,
          rukumxid: batch.rukumxid,
          cangku: warehouses.find(({ ckId }) => ckId === one.ckId)!.ckName,
          shengyukuc: `${batch.left}${one.smallUnit}`,
          shengchanriqi: batch.produced,
          guoqishijian: expires(one, batch),
        })),
      ),
    ),
  )
  platform.on('goods/xiugairiqi', ({ data }) => {
    const isIt = ({ rukumxid }: Batch) => rukumxid === Number(data.rukumxid)
    const one = everywhere(data.cpid).find(({ batches }) => batches.some(isIt))
    if (!one || !data.riqi) return refuse('没有这个批次')
    // shelfDays belongs to this warehouse's goods entry, so it moves the expiry of all batches
    // there.
    one.shelfDays = Number(data.baozhiqi)
    one.batches.find(isIt)!.produced = data.riqi
  })
}
