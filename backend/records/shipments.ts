import type { Platform } from '../platform'
import { timeText } from './orders'
import { type StoreGoods, storeGoodsOf } from './storeGoods'
import { offlineStores } from './stores'

/** Goods on their way from the warehouse to a self-service store. */
export interface Shipment {
  n000077Id: number
  /** The store. */
  dianid: number
  state: ShipmentState
  /** Who ordered, who sends and who drives, by `memberId`. */
  payer: number
  sender: number
  driver: number
  pickedUp: boolean
  arriveTime: string
  notes: string
  /** What it was ordered by: 补货, 备货, 调拨. */
  kind?: string
  /** The day that it was ordered for, where somebody chose one. */
  due?: string
  lines: ShipmentLine[]
}

export interface ShipmentLine {
  n000078Id: number
  /** The store's own id of the goods. */
  n000069Id: number
  productName: string
  norms: string
  img: string
  unit: string
  merchant: string
  num: number
  /** Packages with a label. */
  packageNum: number
  ticked: boolean
  onlinePrice: number
  offlinePrice: number
}

/** 待发货, 待取货, 配送中, 待收货, 已收货. The store takes over from 30261 on. */
export type ShipmentState = 30302 | 30303 | 30304 | 30261 | 30262

const demo: [state: ShipmentState, store: number, hoursAgo: number][] = [
  [30302, 6001, 0],
  [30302, 6001, 0],
  [30302, 6002, 0],
  [30302, 6003, 0],
  [30303, 6002, 0],
  [30303, 6001, 0],
  [30304, 6003, 0],
  [30261, 6001, 2],
  [30261, 6002, 3],
  [30262, 6001, 26],
  [30262, 6003, 27],
]

function makeShipments(platform: Platform) {
  const stored = storeGoodsOf(platform).all
  const all = demo.map(([state, dianid, hoursAgo], place): Shipment => {
    const n000077Id = 770_001 + place
    const sent = state !== 30302
    const arrived = [30261, 30262].includes(state)
    // What is not on the shelves there is delivered for those who have ordered it.
    const sold = stored.filter(one => one.storeId === dianid)
    const ordered = sold.filter(({ hjId }) => !hjId)
    const goods = ordered.length ? ordered : sold
    return {
      n000077Id,
      dianid,
      state,
      payer: platform.member('store').memberId,
      sender: platform.member('warehouse').memberId,
      driver: platform.member('driver').memberId,
      pickedUp: sent && state !== 30303,
      arriveTime: arrived ? timeText(Date.now() - hoursAgo * 3_600_000) : '',
      notes: arrived ? '放在后门货架旁，冷藏的已进冰柜' : '',
      lines: Array.from({ length: 3 + (place % 4) }, (_, line) => {
        const one = goods[(place * 23 + line * 7) % goods.length]!
        const num = line === 1 ? 2.5 : 3 + ((place + line) % 4)
        return shipmentLine(n000077Id * 10 + line, one, num, { sent, arrived })
      }),
    }
  })
  /** Who was told to serve a store. */
  const served = new Map<number, number>()
  return {
    all,
    served,
    /** Until somebody is told to, it is who brings its next goods. */
    driverFor: (storeId: number) =>
      served.get(storeId) ?? all.find(({ dianid }) => dianid === storeId)!.driver,
  }
}

/** What is on its way to the self-service stores, or has arrived there. */
export const shipmentsOf = (platform: Platform) => platform.later(makeShipments)

export const shipmentLine = (
  n000078Id: number,
  one: StoreGoods,
  num: number,
  { sent, arrived }: { sent: boolean; arrived: boolean },
): ShipmentLine => ({
  n000078Id,
  n000069Id: one.n000069,
  productName: one.name,
  norms: one.spec,
  img: one.img,
  unit: '份',
  merchant: one.supplier,
  num,
  packageNum: sent ? num : 0,
  ticked: arrived,
  onlinePrice: one.member,
  offlinePrice: one.original,
})

export const storeOf = ({ dianid }: Pick<Shipment, 'dianid'>) =>
  offlineStores.find(({ offlineStoreId }) => offlineStoreId === dianid)!
