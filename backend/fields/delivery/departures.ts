/*
 * Shows the dispatch desk where each driver stands, what their stops hold and which parcels are
 * missing. Every request works this out afresh from the drivers and stops, and groupOf puts a
 * driver into exactly one group. The missing flag on a parcel feeds both the grouping and the
 * resend list, so clearing it on resending changes both.
 */
import { sum } from '@/common/amount'
import { body, needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { type Driver, makeDeliveries, type Stop } from '../../records/deliveries'

/**
 * The order matters: a group's position gives its state number, from 1601 for the first to 1607
 * for the last.
 */
const groups = ['已报名', '未报名', '未接单', '未发车', '配送中', '已送达', '少货'] as const

const isShort = ({ parcels }: Stop) => parcels.some(({ missing }) => missing)

/**
 * The first match decides. A driver with one loaded stop and two under way is 未发车, or 少货 if the
 * loaded stop lacks a parcel; shortages at stops that have already left don't count here. Whatever
 * run remains after the first two checks is 已送达. Only a driver without stops is judged by offered
 * and signedUp.
 */
function groupOf({ signedUp, offered }: Driver, run: Stop[]): (typeof groups)[number] {
  const loaded = run.filter(({ state }) => state === 'loaded')
  if (loaded.length) return loaded.some(isShort) ? '少货' : '未发车'
  if (run.some(({ state }) => state === 'underWay')) return '配送中'
  if (run.length) return '已送达'
  if (offered) return '未接单'
  return signedUp ? '已报名' : '未报名'
}

/** The dispatch desk: where the drivers stand, what leaves and what has to be sent again. */
export default function departures(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  const runOf = (driver: number) => deliveries.stops().filter(({ sjid }) => sjid === driver)
  const weightOf = (run: Stop[]) => sum(run.flatMap(({ parcels }) => parcels.map(({ sz }) => sz)))

  platform.on('driver/facheindex', ({ data }) => {
    needs(data, 'riqi')
    // Every group gets a row, even when no driver is in it.
    return groups.map((type, place) => {
      // A driver without stops shows the number offered as sjkefushu instead of 0. psz counts all
      // stops not yet delivered, whether loaded or under way.
      const list = deliveries.drivers
        .map(driver => ({ driver, run: runOf(driver.sjid) }))
        .filter(({ driver, run }) => groupOf(driver, run) === type)
        .map(({ driver, run }) => ({
          sjid: driver.sjid,
          sjname: driver.name,
          chehao: driver.car || null,
          sjkefushu: run.length || driver.offered,
          zhongliang: weightOf(run),
          psz: run.filter(({ state }) => state !== 'delivered').length,
          ysd: run.filter(({ state }) => state === 'delivered').length,
          riqi: '',
        }))
      return {
        type,
        state: 1601 + place,
        sjkefushu: sum(list.map(({ sjkefushu }) => sjkefushu)),
        sjshuLiang: list.length,
        list,
      }
    })
  })

  platform.on('driver/facheindexdetails', ({ data }) => {
    needs(data, 'riqi', 'state', 'psState')
    return runOf(Number(data.sjid)).map(stop => ({
      n15535id: stop.id,
      chehao: stop.carNumber,
      dpname: stop.name,
      phone: stop.phone,
      quyu: stop.address.slice(0, 3),
      shiduan: stop.latest,
      sdtime: stop.deliveredAt,
    }))
  })
  platform.on('driver/facheindexdetailsshangpin', ({ data }) => {
    needs(data, 'state')
    const stop = deliveries.stops().find(({ id }) => id === Number(data.n15535id))
    // The && passes a weight of 0 on as it is, without the unit.
    return (stop ?? refuse('没有这个配送点')).parcels.map(({ cpmc, sl, dw, sz }) => ({
      cpmc,
      biaozhong: `${sl}${dw}`,
      B113: sz && `${sz}斤`,
    }))
  })

  // Whom a missing package can be handed to.
  const operators = [
    { id: 31, text: '仓库 老谭' },
    { id: 32, text: '分拣 小邓' },
    { id: 33, text: '分拣 阿珍' },
  ]
  platform.on('driver/02XG30', () => body(operators))
  platform.on('driver/08oq02', ({ data }) => {
    needs(data, 'riqi')
    // Covers short stops in any state, unlike groupOf, which looks for shortages only among loaded
    // ones. Within a stop, only the missing parcels are listed.
    const data1 = deliveries
      .stops()
      .filter(isShort)
      .map(stop => ({
        id: stop.id,
        dp: stop.name,
        phone: stop.phone,
        车次: stop.carNumber,
        配送司机: deliveries.drivers.find(({ sjid }) => sjid === stop.sjid)?.name,
        list: stop.parcels
          .filter(({ missing }) => missing)
          .map(({ n15538id, cpmc, sl }) => ({ id: n15538id, mc: cpmc, 生产方式: '分拣', num: sl })),
      }))
    return { data1 }
  })
  platform.on('driver/08oq03', ({ data }) => {
    const ids = idsOf(data.n15538ids)
    if (!operators.some(({ id }) => id === Number(data.czyid))) refuse('请选择操作员')
    const parcels = deliveries.stops().flatMap(stop => stop.parcels)
    // Ids of parcels that aren't missing are skipped silently. Of three ids with one missing, that
    // one is sent; only when none is left does the request fail.
    const sent = parcels.filter(({ n15538id, missing }) => missing && ids.includes(n15538id))
    if (!sent.length) refuse('没有要补发的包裹')
    // Once cleared, the parcel drops off the resend list, and asking for it again is refused.
    for (const parcel of sent) parcel.missing = false
  })
}
