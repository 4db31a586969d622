/*
 * Gives drivers a list of goods to bring back and lets them tick an entry off as retrieved.
 * Entries come from two places, after-sales cases and stops of the run marked for retrieval, and
 * are rebuilt on each call. Each carries its source object under stop, which the lists strip off
 * before answering and the retrieval handler uses to write the flag back. The next list then shows
 * the changed state.
 */
import { type Platform, refuse } from '../../platform'
import { afterSalesOf } from '../../records/afterSales'
import { customerShopsOf } from '../../records/customerShops'
import { isForReturns, makeDeliveries } from '../../records/deliveries'
import { timeText } from '../../records/orders'

const FETCHED = 100
const TO_FETCH = 101

/** Goods that customers have returned, at the stops from which something is to be brought back. */
export default function pickBacks(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  // Fixed once per platform so that a stop's shouhousj stays the same from call to call. The
  // retrieval handler compares that text, so a time taken afresh on each call would stop matching
  // after a minute.
  const start = Date.now()

  /** What customer service has let the customers give back. */
  const ofCases = () =>
    afterSalesOf(platform)
      .cases.filter(({ back }) => back)
      .map(one => {
        // The case knows just its order line; lineOf supplies the name, price and order, and the
        // shop is looked up separately. A shop that isn't found leaves its fields undefined
        // instead of failing.
        const { name, order, paid, portions, size } = afterSalesOf(platform).lineOf(one.ddmxid)
        const shop = customerShopsOf(platform).find(one.htid)
        const { shouhouid: id } = one
        const cpmc = `${name} ${size}`
        const xiadansj = order.placed.slice(0, 16)
        const why = { chuliren: one.handler, shouhouyy: one.back }
        return {
          stop: one,
          id,
          dpmc: shop?.dpmc,
          dz: shop?.shdz,
          cpmc,
          xiadanje: paid.toFixed(2),
          xiadansj,
          shouhousj: one.submitted.slice(0, 16),
          quhuistateid: one.retrieved ? FETCHED : TO_FETCH,
          weidu: shop?.wd,
          jingdu: shop?.jd,
          dzms: shop?.zdmj,
          tel: shop?.lxdh,
          phone: platform.member('sales').phone,
          goods: [{ id, cpmc, ddsl: portions, dw: '份', xiadansj, ...why }],
        }
      })

  // Retrieved stops stay in the list, so ticking one off does not by itself shift the positions on
  // which both the id and shouhousj of the others depend.
  const ofStops = (driver: number) =>
    deliveries
      .stops()
      .filter(stop => stop.sjid === driver && stop.retrieve && !isForReturns(stop))
      .map((stop, position) => {
        const goods = stop.parcels.slice(0, 2).map((parcel, place) => ({
          id: parcel.n15538id,
          cptp: parcel.tupian,
          cpmc: parcel.cpmc,
          ddsl: parcel.sl,
          dw: parcel.dw,
          xiadansj: timeText(Date.now() - 50 * 3_600_000).slice(0, 16),
          chuliren: platform.member('service').uname,
          shouhouyy: place ? '送错规格' : '品质不好',
        }))
        // Not every entry has an id and the goods one by one.
        const named = position % 2 === 0 && { id: stop.id, goods }
        // With position 1 the entry has no id or goods of its own, and its shouhousj lies 20 + 1 =
        // 21 hours before start.
        return {
          stop,
          dpmc: stop.name,
          dz: stop.address,
          cpmc: goods.map(({ cpmc }) => cpmc).join('、'),
          xiadanje: '126.80',
          xiadansj: goods[0]?.xiadansj,
          shouhousj: timeText(start - (20 + position) * 3_600_000).slice(0, 16),
          quhuistateid: stop.retrieved ? FETCHED : TO_FETCH,
          weidu: stop.lat,
          jingdu: stop.lon,
          mentouzhao: '🏮',
          dzms: stop.remark,
          psyq: '货放后厨，冷藏的进冰柜',
          songhuosj: stop.latest,
          chehao: stop.carNumber,
          tel: stop.phone,
          phone: platform.member('sales').phone,
          ...named,
        }
      })

  /** One driver goes to the customers of the app's own people. */
  const entries = (driver: number) => [
    ...(driver === platform.member('driver').memberId ? ofCases() : []),
    ...ofStops(driver),
  ]

  for (const list of ['quhuilb', 'quhuidt'])
    platform.on(`shouhouquhui/${list}`, ({ member }) =>
      entries(member.memberId).map(({ stop: _, ...entry }) => entry),
    )
  platform.on('shouhouquhui/quhui', ({ data, member }) => {
    // An id in the request is matched against entries that have one; without it, shop name and
    // time together must match exactly as they were listed. Cases come before stops, so a case
    // wins if both would match.
    const { stop } =
      entries(member.memberId).find(entry =>
        data.id
          ? 'id' in entry && entry.id === Number(data.id)
          : entry.dpmc === data.dpmc && entry.shouhousj === data.shouhousj,
      ) ?? refuse('没有这个取回单')
    if (stop.retrieved) refuse('已经取回')
    stop.retrieved = true
  })
}
