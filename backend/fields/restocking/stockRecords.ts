/*
 * Looks up what was sent to stores and shapes it into totals, record rows and label data. Lookups
 * start from arrived, which narrows the receiving lines by what the call names and puts the newest
 * first; byDay and byDelivery group that result, and opened turns a set of lines into its details.
 * Nothing here changes the records, and the helpers are returned so that other handlers can
 * combine them.
 */
import { round, sum, times } from '@/common/amount'
import type { Call, Platform } from '../../platform'
import { people } from '../../records/people'
import { RECEIVED, type ReceivingLine, receivingsOf } from '../../records/receivings'
import type { StoreGoods } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { storeShelves } from './storeShelves'

/** What was sent to a store, by day and by delivery, as stores and suppliers look it up. */
export function stockRecords(platform: Platform) {
  const receivings = receivingsOf(platform)
  const { costOf } = storeShelves(platform)
  const { find: person } = people(platform)

  // With no store given this is NaN, which arrived treats as no filter, so lines of all stores
  // come through.
  const storeOf = ({ data }: Call) => Number(data.tydId ?? data.tydid ?? data.xqId ?? data.xqid)
  const sellerOf = ({ data }: Call) => (data.gysId ? Number(data.gysId) : undefined)
  const isNamed = ({ data }: Call, { name }: StoreGoods) => name.includes(data.keyWord ?? '')
  // Compared as text, with both ends included. An endTime that is a bare day sorts before the
  // times of that day.
  const within = ({ data }: Call, time: string) =>
    (!data.startTime || time >= data.startTime) && (!data.endTime || time <= data.endTime)
  const dayOf = ({ shipment }: ReceivingLine) => shipment.arriveTime.slice(0, 10)
  const arrived = (call: Call) =>
    receivings
      .lines()
      .filter(({ shipment }) => !storeOf(call) || shipment.dianid === storeOf(call))
      .filter(({ goods }) => !sellerOf(call) || goods.shid === sellerOf(call))
      .filter(({ goods }) => isNamed(call, goods))
      .filter(({ shipment }) => within(call, shipment.arriveTime))
      .sort((a, b) => b.shipment.arriveTime.localeCompare(a.shipment.arriveTime))
  // Counts what was sent, not what was received. Rounding each line first makes a total agree with
  // the rows under it.
  const costOfLine = ({ goods, line }: ReceivingLine) => round(times(costOf(goods), line.num))
  // nums counts lines, not pieces: lines of 5 and 6 give 2.
  const totals = (own: readonly ReceivingLine[]) => ({
    nums: own.length,
    jine: sum(own.map(costOfLine)),
  })
  const byDay = (call: Call) => {
    const all = arrived(call)
    // A Set keeps the order of first sight, so the days stay newest first.
    return [...new Set(all.map(dayOf))].map(riqi => ({
      riqi,
      c8: riqi.replaceAll('-', ''),
      ...totals(all.filter(one => dayOf(one) === riqi)),
    }))
  }
  const byDelivery = (call: Call) => {
    const all = arrived(call)
    // Lines are grouped by the shipment object itself, so those of one delivery must share it.
    return [...new Set(all.map(({ shipment }) => shipment))].map(shipment => {
      const { name, phone } = person(shipment.driver)
      return {
        receivingId: shipment.n000077Id,
        rq: shipment.arriveTime,
        type: shipment.kind ?? '备货',
        ...totals(all.filter(one => one.shipment === shipment)),
        sjname: name,
        sjtel: phone,
      }
    })
  }
  const kindOf = ({ goods, shipment }: ReceivingLine) => {
    // Tested first, so fresh goods moved between stores count as a transfer.
    if (shipment.kind === '调拨') return 'zkl'
    return platform.shop.fresh.some(({ mcid }) => mcid === goods.mcid) ? 'sxl' : 'xhl'
  }
  // Until the line is RECEIVED, shNums is 0. A plu of 42 is printed as 0042.
  const recordRow = (one: ReceivingLine) => {
    const { goods, line, received, state, mxId } = one
    const place = offlineStores.find(({ offlineStoreId }) => offlineStoreId === goods.storeId)
    return {
      mxId,
      tydProductName: goods.name,
      guige: goods.spec,
      dw: goods.unit,
      bhNums: line.num,
      shNums: state === RECEIVED ? received : 0,
      jine: costOfLine(one),
      fhyj: goods.original,
      qrcode: `${goods.n000069},${goods.cphtid}`,
      printCpName: goods.name,
      printDate: dayOf(one),
      printPj: '一级',
      printOfflineStoreName: place?.offlineStoreName,
      printSerialNum: Number(place?.serialNum),
      printPlu: String(goods.plu).padStart(4, '0'),
    }
  }
  // The notes are those of the first line's shipment, even if the lines come from several; no
  // lines give empty notes.
  const opened = (own: readonly ReceivingLine[]) => ({
    data1: { ...totals(own), notes: own[0]?.shipment.notes ?? '' },
    data2: own.map(recordRow),
  })
  // The call carries a flag for each kind, and a missing one counts as 100, which keeps it. An sxl
  // of 101 drops the fresh goods.
  const ofKinds = (call: Call) =>
    arrived(call).filter(one => Number(call.data[kindOf(one)] ?? 100) === 100)

  return { storeOf, sellerOf, isNamed, within, arrived, dayOf, byDay, byDelivery, opened, ofKinds }
}
