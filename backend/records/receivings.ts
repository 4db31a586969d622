import { divide, sum, times } from '@/common/amount'
import { type Platform, refuse } from '../platform'
import type { Member } from './accounts'
import { timeText } from './orders'
import { type Shipment, type ShipmentLine, shipmentLine, shipmentsOf } from './shipments'
import { type StoreGoods, storeGoodsOf } from './storeGoods'

export const TO_RECEIVE = 30261
export const RECEIVED = 30262
export const MISSING = 30335
export const REFUSED = 30336

/** The class of receipts at the stores. */
const RECEIPTS = 30011

/** A line of a shipment that has arrived, as the store keeps it. */
export interface ReceivingLine {
  /** The same as the line's `n000078Id`. */
  mxId: number
  shipment: Shipment
  line: ShipmentLine
  goods: StoreGoods
  state: number
  /** What has really come; all that was ordered until somebody counts. */
  received: number
  pictures: string[]
  /** Who took it in, and when. */
  by: string
  time: string
  printed: boolean
  /** It lies on its shelf. */
  displayed: boolean
}

function makeReceivings(platform: Platform) {
  const shipments = shipmentsOf(platform)
  const { named } = storeGoodsOf(platform)
  const kept = new Map<number, ReceivingLine>()
  /** By how much what comes may differ from the order, as set for a spec; deleted, it has to be exact. */
  const tolerances = new Map<number, { duo: string; shao: string } | undefined>()
  /** By class of receipts: 1 while these are quantities, 2 for percents of the order. */
  const kinds = new Map<number, number>()

  function lineOf(shipment: Shipment, line: ShipmentLine) {
    const known = kept.get(line.n000078Id)
    if (known) return known
    const taken = shipment.state === RECEIVED
    const goods = named(line.n000069Id)
    const made: ReceivingLine = {
      mxId: line.n000078Id,
      shipment,
      line,
      goods,
      state: shipment.state,
      received: line.num,
      pictures: [],
      printed: false,
      by: taken ? platform.member('store').uname : '',
      time: taken ? shipment.arriveTime : '',
      displayed: taken,
    }
    kept.set(made.mxId, made)
    return made
  }
  const lines = () =>
    shipments.all
      .filter(({ state }) => [TO_RECEIVE, RECEIVED].includes(state))
      .flatMap(shipment => shipment.lines.map(line => lineOf(shipment, line)))
  const line = (id: unknown) =>
    lines().find(({ mxId }) => mxId === Number(id)) ?? refuse('没有这条收货明细')

  /** Once nothing waits any more, the whole shipment is received. */
  const settle = (changed: readonly ReceivingLine[]) => {
    for (const { shipment } of changed)
      if (shipment.lines.every(one => lineOf(shipment, one).state !== TO_RECEIVE))
        shipment.state = RECEIVED
  }
  function waiting(wanted: readonly ReceivingLine[]) {
    const over = wanted.find(({ state }) => state !== TO_RECEIVE)
    if (over) refuse(`${over.goods.name}已处理，请刷新后再试`)
  }

  /** Goods that are weighed are never exact. */
  const toleranceOf = ({ cphtid, weighed }: StoreGoods) =>
    tolerances.has(cphtid) ? tolerances.get(cphtid) : { duo: weighed ? '2' : '0', shao: '0' }

  return {
    tolerances,
    kinds,
    toleranceOf,
    /** How many more than ordered may come. */
    spare({ goods, line }: ReceivingLine) {
      const more = toleranceOf(goods)?.duo
      return kinds.get(RECEIPTS) === 2 ? divide(times(line.num, more), 100) : Number(more ?? 0)
    },
    /** All that has arrived at the stores. */
    lines,
    line,
    /** Goods that a store has ordered and that arrive there: the road is a matter of other calls. */
    deliver(
      dianid: number,
      kind: string,
      goods: readonly { goods: StoreGoods; num: number }[],
      sender: Member,
    ) {
      const n000077Id = Math.max(...shipments.all.map(one => one.n000077Id)) + 1
      const shipment: Shipment = {
        n000077Id,
        dianid,
        kind,
        state: TO_RECEIVE,
        sender: sender.memberId,
        payer: platform.member('store').memberId,
        driver: shipments.driverFor(dianid),
        pickedUp: true,
        arriveTime: timeText(Date.now()),
        notes: '',
        lines: goods.map(({ goods, num }, place) =>
          shipmentLine(n000077Id * 1000 + place, goods, num, { sent: true, arrived: true }),
        ),
      }
      shipments.all.push(shipment)
      return shipment
    },
    /** The store takes lines in: its stock rises by what has come. */
    receive(wanted: readonly ReceivingLine[], { uname }: Member) {
      waiting(wanted)
      for (const one of wanted) {
        one.goods.stock = sum([one.goods.stock, one.received])
        Object.assign(one, { state: RECEIVED, by: uname, time: timeText(Date.now()) })
      }
      settle(wanted)
    },
    /** A line that did not come or was sent back. */
    mark(one: ReceivingLine, state: number, { uname }: Member) {
      waiting([one])
      Object.assign(one, { state, received: 0, by: uname, time: timeText(Date.now()) })
      settle([one])
    },
  }
}

/** What arrives at the self-service stores, and what they make of it. */
export const receivingsOf = (platform: Platform) => platform.later(makeReceivings)
