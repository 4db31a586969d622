import { type Platform, refuse } from '../../platform'
import { makeDeliveries } from '../../records/deliveries'
import { timeText } from '../../records/orders'

const FETCHED = 100
const TO_FETCH = 101

/** Goods that customers have returned, at the stops from which something is to be brought back. */
export default function pickBacks(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  const fetched = new Set<number>()

  const entries = (driver: number) =>
    deliveries
      .stops()
      .filter(({ sjid, retrieve }) => sjid === driver && retrieve)
      .map(stop => {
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
        return {
          id: stop.id,
          dpmc: stop.name,
          dz: stop.address,
          cpmc: goods.map(({ cpmc }) => cpmc).join('、'),
          xiadanje: '126.80',
          xiadansj: goods[0]?.xiadansj,
          shouhousj: timeText(Date.now() - 20 * 3_600_000).slice(0, 16),
          quhuistateid: fetched.has(stop.id) ? FETCHED : TO_FETCH,
          weidu: stop.lat,
          jingdu: stop.lon,
          mentouzhao: '🏮',
          dzms: stop.remark,
          psyq: '货放后厨，冷藏的进冰柜',
          songhuosj: stop.latest,
          chehao: stop.carNumber,
          tel: stop.phone,
          phone: platform.member('sales').phone,
          goods,
        }
      })

  for (const list of ['quhuilb', 'quhuidt'])
    platform.on(`shouhouquhui/${list}`, ({ member }) => entries(member.memberId))
  platform.on('shouhouquhui/quhui', ({ data, member }) => {
    const id = Number(data.id)
    if (!entries(member.memberId).some(entry => entry.id === id)) refuse('没有这个取回单')
    if (fetched.has(id)) refuse('已经取回')
    fetched.add(id)
  })
}
