/*
 * Takes goods from one store to another in four stages: prepared, put on an order, sent and
 * received. `prepare` makes the transfer and `ship` gives it an order number, after which it can
 * no longer be changed as a wish. `confirmransfer` then lowers the stock of the giving store, and
 * `confirmReceipt` raises that of the taking store, so goods under way are in neither. What is
 * lost in between goes to the shared list of shortages. The queries read the same array, split by
 * state, store and order.
 */
import { minus, sum } from '@/common/amount'
import { dateText } from '@/common/period'
import { type Call, needs, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { timeText } from '../../records/orders'
import { priceTerms } from '../../records/priceTerms'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { labelSourcesOf } from './labelSources'
import { shortagesOf } from './shortages'
import { unique } from './storeShelves'

/**
 * Covers both a wish and an order not yet sent; `summaryId` tells them apart.
 */
const TO_SEND = 0
const TO_RECEIVE = 30332
const RECEIVED = 30333

/** Goods that one store gives to another; first only a wish, then a shipment. */
interface Transfer {
  id: number
  /**
   * The giving store's own record of the goods, as `to` is the taking store's. Stock is changed on
   * these objects directly.
   */
  from: StoreGoods
  to: StoreGoods
  /**
   * What was asked for. `sent` and `received` start out equal to it and are corrected later by
   * each side.
   */
  quantity: number
  /** The order that it is shipped with; none while it is only prepared. */
  summaryId?: number
  state: typeof TO_SEND | typeof TO_RECEIVE | typeof RECEIVED
  sent: number
  /**
   * Not more than `sent`. It is reset whenever that changes.
   */
  received: number
  /**
   * Read by position: 0 for preparing, 1 for sending, 2 for receiving. They have to be added in
   * this order.
   */
  steps: { name: string; time: string }[]
  printed: boolean
}

/** What the self-service stores give to one another. */
export default function transfers(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const all: Transfer[] = []
  // One counter for transfers and orders, so a transfer and an order never have the same number.
  let last = 880_000
  const nameOf = (id: number) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === id)?.offlineStoreName ?? ''
  const step = ({ uname }: Pick<Member, 'uname'>) => ({ name: uname, time: timeText(Date.now()) })
  // Registers the handler so that `demo` is handed to `keep` before each answer, and the handlers
  // need not do it themselves.
  const on = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`transferproduct/${path}`, call => {
      platform.keep(demo)
      return answer(call)
    })
  // Finds only what is not on an order yet, which keeps deletion and change on the first page away
  // from shipped goods.
  const prepared = (id: unknown) =>
    all.find(one => one.id === Number(id) && one.summaryId === undefined) ??
    refuse('没有这条调拨明细')

  function prepare(from: StoreGoods, to: StoreGoods, quantity: number, member: Member) {
    if (!(quantity > 0)) refuse('请输入正确的调拨数量')
    // Looks at this transfer alone. Whether several together exceed the stock is tested in
    // `confirmransfer`, and no stock is set aside here.
    if (quantity > from.stock) refuse('该门店库存不够')
    const made: Transfer = {
      id: ++last,
      from,
      to,
      quantity,
      state: TO_SEND,
      sent: quantity,
      received: quantity,
      steps: [step(member)],
      printed: false,
    }
    all.push(made)
    return made
  }
  /** What is prepared leaves together, one order for each store that gives and each that takes. */
  function ship(lines: readonly Transfer[]) {
    // Orders are grouped by pair and direction: two lines from 6001 to 6002 and one from 6002 to
    // 6001 get two order numbers.
    const orders = new Map<string, number>()
    for (const line of lines) {
      const key = `${line.from.storeId} ${line.to.storeId}`
      if (!orders.has(key)) orders.set(key, ++last)
      line.summaryId = orders.get(key)
    }
  }

  on('productselect', ({ data }) =>
    stores
      .at(data.tydId)
      .filter(({ name }) => name.includes(data.keyWord ?? ''))
      .map(one => {
        // Transfers already on an order are left out, so the lists and the expected stock show
        // only what can still be changed.
        const open = all.filter(line => line.summaryId === undefined)
        const out = open.filter(({ from }) => from === one)
        const into = open.filter(({ to }) => to === one)
        // `other` names the far side: incoming goods show the store they come from, outgoing ones
        // the store they go to.
        const line = (other: 'from' | 'to') => (transfer: Transfer) => ({
          unSubmitId: transfer.id,
          tydProductId: one.n000069,
          cphtId: one.cphtid,
          tydId: transfer[other].storeId,
          tydName: nameOf(transfer[other].storeId),
          quantity: transfer.quantity,
        })
        // `jckc` is the stock now and `kcsl` what it would be after the prepared transfers: 10 in
        // stock, 3 coming and 4 leaving give 9.
        return {
          tydProductId: one.n000069,
          cphtId: one.cphtid,
          tydProductName: one.name,
          guige: one.spec,
          isBaoPing: priceTerms(platform).ofSpec(one.cphtid).hot || 101,
          isBiaoPing: one.weighed ? 101 : 100,
          shjc: one.supplier,
          jckc: one.stock,
          kcsl: sum([
            one.stock,
            ...into.map(({ quantity }) => quantity),
            ...out.map(({ quantity }) => -quantity),
          ]),
          dw: one.unit,
          inList: into.map(line('from')),
          outList: out.map(line('to')),
        }
      }),
  )
  // Offers the other stores that carry the goods, leaving out the one that asks. The same answer
  // serves both directions.
  const partners = ({ data }: Call) =>
    stores
      .everywhere(data.cphtId)
      .filter(({ storeId }) => storeId !== Number(data.tydId))
      .map(({ storeId, stock }) => ({
        tydId: storeId,
        communityName: nameOf(storeId),
        kc: stock,
        jckc: stock,
        distance: storeId === 6002 ? 9.84 : 4.32,
      }))
      .filter(({ communityName }) => communityName.includes(data.keyWord ?? ''))
  on('inselect', partners)
  on('outselect', partners)
  // One handler for both directions, with `into` saying whether the asking store takes or gives.
  const confirmed = (into: boolean) => (call: Call) => {
    const { tydProductId, tydId, cphtId, targetTydId, quantity } = call.data
    needs(call.data, 'tydName')
    const own = stores.known(tydProductId, { storeId: tydId, cphtid: cphtId })
    const other =
      stores.all.find(one => one.cphtid === own.cphtid && one.storeId === Number(targetTydId)) ??
      refuse('对方门店没有这个商品')
    // `prepare` checks the stock of `from`, so for incoming goods it is the other store that must
    // have enough.
    const [from, to] = into ? [other, own] : [own, other]
    return prepare(from, to, Number(quantity), call.member).id
  }
  on('inselectconfirm', confirmed(true))
  on('outselectconfirm', confirmed(false))
  on('homepagedelete', ({ data }) => {
    // Looked up first, because an id that isn't found must not reach `splice`; `prepared` refuses
    // it.
    const gone = prepared(data.unSubmitId)
    all.splice(all.indexOf(gone), 1)
  })
  on('homepagemodify', ({ data }) => {
    type Change = Record<'inList' | 'outList', { unSubmitId: number; quantity: number }[]>
    const lines = (data.list as Change[])
      .flatMap(({ inList, outList }) => [...inList, ...outList])
      .map(change => ({ line: prepared(change.unSubmitId), quantity: Number(change.quantity) }))
    // All lines are checked before the second loop changes any, so one wrong quantity leaves the
    // whole list as it was.
    for (const { line, quantity } of lines) {
      if (!(quantity > 0)) refuse('请输入正确的调拨数量')
      if (quantity > line.from.stock) refuse(`${line.from.name}库存不够`)
    }
    // `sent` and `received` follow the new quantity; otherwise they would keep the old one when
    // the goods are shipped.
    for (const { line, quantity } of lines)
      Object.assign(line, { quantity, sent: quantity, received: quantity })
    // Mode 1 also ships the lines; with other modes the quantities are only saved.
    if (Number(data.mode) === 1) ship(lines.map(({ line }) => line))
  })

  // A step not taken yet gives empty texts, so rows can be built at any stage.
  const stepOf = (line: Transfer, place: number) => line.steps[place] ?? { name: '', time: '' }
  const row = (line: Transfer) => ({
    detailsId: line.id,
    cphtId: line.from.cphtid,
    cphtid: line.from.cphtid,
    tydProductName: line.from.name,
    guige: `${line.from.spec}`,
    sourceStoreName: nameOf(line.from.storeId),
    targetStoreName: nameOf(line.to.storeId),
    transferQuantity: line.quantity,
    transferName: stepOf(line, 0).name,
    transferTime: stepOf(line, 0).time,
    actualTransferQuantity: line.sent,
    actualTransferName: stepOf(line, 1).name,
    actualTransferTime: stepOf(line, 1).time,
    receiveQuantity: line.received,
    receiveName: stepOf(line, 2).name,
    receiveTime: stepOf(line, 2).time,
    sfDy: line.printed ? 100 : 101,
  })

  // The giving store.
  on('shipmentsummaryselect', ({ data }) =>
    unique(
      all
        .filter(({ state, summaryId }) => state === TO_SEND && summaryId)
        .filter(({ from }) => from.storeId === Number(data.offlineStoreId))
        .filter(line => dateText(stepOf(line, 0).time, 'yyyyMMdd') === String(data.date))
        .map(line => ({ id: line.summaryId, line })),
    ).map(({ id, line }) => ({
      summaryId: id,
      targetStoreName: nameOf(line.to.storeId),
      transferTime: stepOf(line, 0).time,
      nums: all.filter(({ summaryId }) => summaryId === id).length,
    })),
  )
  // A missing or unreadable id becomes NaN, which equals nothing, so the result is empty.
  const ofOrder = (id: unknown) => all.filter(({ summaryId }) => summaryId === Number(id))
  on('shipmentdetailsselect', ({ data }) => ofOrder(data.summaryId).map(row))
  // The counterpart of `prepared`: it finds only transfers that are on an order.
  const line = (id: unknown) =>
    all.find(one => one.id === Number(id) && one.summaryId) ?? refuse('没有这条调拨明细')
  on('updateActualTransferQuantity', ({ data }) => {
    const one = line(data.detailsId)
    const sent = Number(data.actualTransferQuantity)
    // Once sent, the giving store's stock has been lowered by `sent`, and a change here would no
    // longer match it.
    if (one.state !== TO_SEND) refuse('已经调出，不能再修改')
    // Zero is allowed, for goods on the order that are not sent after all.
    if (!(sent >= 0) || sent > one.from.stock) refuse('调出数量有误')
    Object.assign(one, { sent, received: sent })
  })
  on('confirmransfer', ({ data, member }) => {
    // Only lines still to be sent are taken, so a second confirmation finds none and is refused
    // instead of lowering the stock twice.
    const lines = ofOrder(data.summaryId).filter(({ state }) => state === TO_SEND)
    if (!lines.length) refuse('没有待调出的商品')
    // The same goods can be on several lines of an order. With 10 in stock, lines of 6 and 5 pass
    // one by one but need 11 together.
    const wanted = (goods: StoreGoods) =>
      sum(lines.filter(({ from }) => from === goods).map(({ sent }) => sent))
    const short = lines.find(({ from }) => wanted(from) > from.stock)
    if (short) refuse(`${short.from.name}库存不够`)
    // Starts only after every line has passed the stock check, so an order is sent whole or not at
    // all.
    for (const one of lines) {
      one.from.stock = minus(one.from.stock, one.sent)
      one.state = TO_RECEIVE
      one.steps.push(step(member))
    }
  })

  // The store that takes, and the one that gave.
  for (const [direction, own] of [
    ['In', 'to'],
    ['Out', 'from'],
  ] as const) {
    // `own` picks the side that the asking store is on: the taker for 'In', the giver for 'Out'.
    const linesOf = ({ data }: Call) =>
      all
        .filter(({ state }) => state === Number(data.status))
        .filter(one => one[own].storeId === Number(data.offlineStoreId))
        .filter(({ from }) => from.name.includes(data.keyWord ?? ''))
    // The day of sending, not of preparing. It is empty for a transfer that has not been sent.
    const dayOf = (one: Transfer) => stepOf(one, 1).time.slice(0, 10)
    on(`selectTransfer${direction}`, call => {
      const { startTime, endTime, type } = call.data
      // Times are compared as text, so both limits need the form that `timeText` gives.
      const lines = linesOf(call).filter(
        one => stepOf(one, 1).time >= startTime && stepOf(one, 1).time <= endTime,
      )
      const other = own === 'to' ? 'from' : 'to'
      // Type 1 gives one row for each day, anything else one for each order; `nums` counts
      // transfers in both.
      return Number(type) === 1
        ? unique(lines.map(one => ({ id: dayOf(one) }))).map(({ id }) => ({
            date: id,
            nums: lines.filter(one => dayOf(one) === id).length,
          }))
        : unique(lines.map(one => ({ id: one.summaryId, one }))).map(({ id, one }) => ({
            summaryId: id,
            storeName: nameOf(one[other].storeId),
            date: dayOf(one),
            nums: lines.filter(({ summaryId }) => summaryId === id).length,
          }))
    })
    on(`selectTransfer${direction}Details`, call =>
      linesOf(call)
        .filter(one => !call.data.date || dayOf(one) === call.data.date)
        .filter(
          one => !Number(call.data.summaryId) || one.summaryId === Number(call.data.summaryId),
        )
        .map(row),
    )
  }
  // Receiving is possible only while the goods are under way; after `confirmReceipt` the state
  // bars a second booking.
  const open = (id: unknown) => {
    const one = line(id)
    return one.state === TO_RECEIVE ? one : refuse('已经收货，不能再修改')
  }
  on('modifyReceiptQuantity', ({ data }) => {
    const one = open(data.detailsId)
    const received = Number(data.receiveQuantity)
    // Zero is allowed, when nothing arrived, but not more than was sent.
    if (!(received >= 0) || received > one.sent) refuse('收货数量不能大于调拨数量')
    one.received = received
  })
  on('confirmReceipt', ({ data, member }) => {
    // Every id is checked by `open` before the loop begins, so one that can't be received stops
    // the call before any stock is raised.
    for (const one of (data.detailsIds as number[]).map(open)) {
      one.to.stock = sum([one.to.stock, one.received])
      one.state = RECEIVED
      one.steps.push(step(member))
      // 5 sent and 4 received raise the taker's stock by 4 and record a shortage of 1. With
      // nothing missing there is no entry.
      const missing = minus(one.sent, one.received)
      if (missing)
        shortagesOf(platform).push({
          date: dateText(Date.now()),
          sender: nameOf(one.from.storeId),
          goods: one.to,
          sent: one.sent,
          storeName: nameOf(one.to.storeId),
          missing,
        })
    }
  })
  // Lets a label be printed for a transfer on an order. The label takes names and prices from the
  // taking store's goods and the number from what was received.
  labelSourcesOf(platform).add(id => {
    const one = all.find(line => line.id === id && line.summaryId)
    // Undefined says that the id is not one of these transfers.
    if (!one) return undefined
    const { to } = one
    return {
      entry: {
        mxids: one.id,
        shNums: one.received,
        cpName: to.name,
        dw: to.spec,
        sh: to.supplier,
        mdj: to.member,
        fhyj: to.original,
        ptj: to.member,
        cpHtId: to.cphtid,
        qrcode: `${to.n000069},${to.cphtid}`,
        stdId: to.n000069,
        n15069C1: String(to.plu).padStart(4, '0'),
        rq: dayText(one),
        tydName: nameOf(to.storeId),
      },
      // This mark is what `row` shows as 100 in `sfDy`.
      printed() {
        one.printed = true
      },
    }
  })
  const dayText = (one: Transfer) => stepOf(one, 1).time.slice(0, 10)

  /** One is on its way to the neighbour, one waits there to be taken in. */
  function demo() {
    const nextDoor = new Set(
      stores.all.filter(({ storeId }) => storeId === 6002).map(({ cphtid }) => cphtid),
    )
    // Only goods that both stores carry are chosen, with more than the 3 that are transferred
    // below.
    const [first, second] = stores.at(6001).filter(one => one.stock > 3 && nextDoor.has(one.cphtid))
    const staff = platform.member('store')
    // Place 0 goes from 6001 to 6002, place 1 the other way round.
    for (const [place, own] of [first, second].entries()) {
      const other = own && stores.all.find(one => one.storeId === 6002 && one.cphtid === own.cphtid)
      // Fewer than two suitable goods are no error; that example is left out.
      if (!own || !other) continue
      const [from, to] = place ? [other, own] : [own, other]
      // `prepare` refuses more than there is in stock, so the giving store gets at least 6 for the
      // 3 asked.
      from.stock = Math.max(from.stock, 6)
      const made = prepare(from, to, 3, staff)
      ship([made])
      // The first example stays an order that is still to be sent.
      if (!place) continue
      made.state = TO_RECEIVE
      // Adds the sending step at position 1, from which the lists take the day and the time.
      made.steps.push(step({ uname: '麓谷 小易' }))
    }
  }
}
