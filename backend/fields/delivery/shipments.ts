/*
 * Follows a shipment from the warehouse to a self-service store. Its state runs 30302, 30303,
 * 30304, 30261: sending, pickup and final arrival each go through move, which refuses a shipment
 * in another state. Sending also takes the goods out of stock, and pickup opens the way for
 * ticking packages. The lists of both sides read the same records, so each step shows up under the
 * next tab; drivers see only the shipments they carry.
 */
import { round, times } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { timeText } from '../../records/orders'
import { people } from '../../records/people'
import { type Shipment, type ShipmentState, shipmentsOf, storeOf } from '../../records/shipments'
import { PROVINCIAL, stockOf } from '../../records/stock'
import { storeGoodsOf } from '../../records/storeGoods'

const names: Record<ShipmentState, string> = {
  30302: '待发货',
  30303: '待取货',
  30304: '配送中',
  30261: '待收货',
  30262: '已收货',
}
const sendTabs = [30302, 30303, 30304, 30261, 30262] as const
const deliveryTabs = [30303, 30304, 30261] as const

/** Goods for the self-service stores: sent by the warehouse, brought by a driver. */
export default function shipments(platform: Platform) {
  const records = shipmentsOf(platform)
  const { find: carrier } = people(platform)
  // Expects an id that belongs to a member; head would fail on an unknown payer.
  const person = (id: number) => platform.members.find(({ memberId }) => memberId === id)!
  const tabs = (states: readonly ShipmentState[]) =>
    states.map(value => ({
      type: names[value],
      num: records.all.filter(({ state }) => state === value).length,
      value,
    }))

  function head(shipment: Shipment) {
    const { offlineStoreName, address, latitude, longitude } = storeOf(shipment)
    const driver = carrier(shipment.driver)
    const payer = person(shipment.payer)
    return {
      n000077Id: shipment.n000077Id,
      dianid: shipment.dianid,
      name: offlineStoreName,
      img: '🏪',
      address,
      phone: payer.phone,
      driver: driver.name,
      driverPhone: driver.phone,
      payer: payer.uname,
      payerPhone: payer.phone,
      arriveTime: shipment.arriveTime,
      status: names[shipment.state],
      notes: shipment.notes,
      pickupFlag: shipment.pickedUp ? 100 : 101,
      latitude: String(latitude),
      longitude: String(longitude),
    }
  }

  const inState = ({ data }: Call) =>
    records.all.filter(({ state }) => state === Number(data.status))
  platform.on('offline/send/sendType', () => tabs(sendTabs))
  platform.on('offline/send/NeworderListDian', call => {
    // Keyed by dianid, so a store with several shipments in this state appears once, with the
    // details of the last of them. The next handler lists them one by one.
    const stores = new Map(inState(call).map(shipment => [shipment.dianid, head(shipment)]))
    return paged([...stores.values()], call.data)
  })
  platform.on('offline/send/NEWorderListDian', call => {
    const ofStore = inState(call).filter(({ dianid }) => dianid === Number(call.data.dmid))
    return paged(ofStore.map(head), call.data)
  })

  const find = ({ data }: Call) =>
    records.all.find(({ n000077Id }) => n000077Id === Number(data.n000077Id)) ??
    refuse('没有这个发货单')
  // The request names just the line, so all shipments are searched; the shipment is returned too
  // because callers need its store or its pickedUp flag.
  const findLine = ({ data }: Call) => {
    for (const shipment of records.all)
      for (const line of shipment.lines)
        if (line.n000078Id === Number(data.n000078Id)) return { shipment, line }
    return refuse('没有这个商品')
  }
  platform.on('offline/send/orderDetail', call => {
    const shipment = find(call)
    return {
      sendOrderListVo: head(shipment),
      goodsDetailVos: shipment.lines
        .filter(({ productName }) => productName.includes(call.data.keyword ?? ''))
        .map(({ ticked, ...line }) => ({
          ...line,
          tick: ticked ? 100 : 101,
          status: shipment.state,
        })),
    }
  })
  platform.on('offline/send/printLabel', call => {
    needs(call.data, 'status')
    const { shipment, line } = findLine(call)
    const { productName, norms, merchant, n000069Id, onlinePrice, offlinePrice } = line
    // Printing also records the number of packages on the line, so it is not a mere read.
    line.packageNum = Number(call.data.num)
    return {
      productName,
      norms,
      merchant,
      n000069Id,
      onlinePrice,
      offlinePrice,
      date: today(),
      storeName: storeOf(shipment).offlineStoreName,
    }
  })

  /** Moves a shipment on, once. */
  const move = (from: ShipmentState, to: ShipmentState) => (call: Call) => {
    // The handler's request comes second, so each step can fix its two states first. The check
    // precedes the write: a repeated call finds the new state, is refused, and its caller's
    // further work does not run.
    const shipment = find(call)
    if (shipment.state !== from) refuse(`这个发货单${names[shipment.state]}`)
    shipment.state = to
    return shipment
  }
  const stock = stockOf(platform)
  const stores = storeGoodsOf(platform)
  platform.on('offline/send/confirmSend', call => {
    // move runs once, before the first line is handled, so a shipment sent already is refused
    // before stock is touched a second time.
    for (const { n000069Id, num } of move(30302, 30303)(call).lines) {
      const { cphtid, weighed } = stores.named(n000069Id)
      const { goods, spec } = findSpec(platform.shop, cphtid)!
      // Stock is counted in base units: 3 of a spec with 4 units take out 12, while weighed goods
      // take out num as it stands. Goods without an entry in this stock are passed over.
      const held = stock.in(PROVINCIAL).find(({ mcid }) => mcid === goods.mcid)
      if (held)
        stock.takeOut(held, weighed ? num : round(times(num, spec.units)), call.member.uname)
    }
  })
  platform.on('offline/delivery/driverPickup', call => {
    // The flag is set only if move succeeds; packageTick relies on it.
    move(30303, 30304)(call).pickedUp = true
  })
  platform.on('offline/delivery/packageTick', call => {
    const { shipment, line } = findLine(call)
    if (!shipment.pickedUp) refuse('请先取货')
    line.ticked = true
  })
  const arrive = (shipment: Shipment, { data }: Call) =>
    Object.assign(shipment, { arriveTime: timeText(Date.now()), notes: data.notes })
  platform.on('offline/delivery/driverArrived', call => {
    const shipment = find(call)
    // The state is checked but not changed, so this arrival can be reported again, each time with
    // a new time and notes. finalDriverArrived moves on to 30261 and works once.
    if (shipment.state !== 30304) refuse(`这个发货单${names[shipment.state]}`)
    arrive(shipment, call)
  })
  platform.on('offline/delivery/finalDriverArrived', call => {
    arrive(move(30304, 30261)(call), call)
  })

  const carried = ({ member }: Call) =>
    records.all.filter(({ driver }) => driver === member.memberId)
  // tabs counts the shipments of every driver, so num is replaced by the caller's own count.
  platform.on('offline/delivery/deliveryType', call =>
    tabs(deliveryTabs).map(tab => ({
      ...tab,
      num: carried(call).filter(({ state }) => state === tab.value).length,
    })),
  )
  platform.on('offline/delivery/orderList', call =>
    paged(
      carried(call)
        .filter(({ state }) => state === Number(call.data.status))
        .map(shipment => {
          // The sender is added here, on top of what the warehouse's lists get from head.
          const { uname: sender, phone: senderPhone } = person(shipment.sender)
          return { ...head(shipment), sender, senderPhone }
        }),
      call.data,
    ),
  )
}
