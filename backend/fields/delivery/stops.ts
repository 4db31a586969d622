/*
 * Serves the calls a driver makes during a delivery run: listing stops, ticking parcels or
 * reporting them missing, departing and delivering. The handlers share one deliveries store, so a
 * tick made in one call shows in the counts of the next. A stop moves from loaded to underWay to
 * delivered, and the later steps check what the earlier ones recorded: departure looks at missing
 * parcels, delivery at parcels neither ticked nor missing. A delivered stop takes no more changes.
 */
import { type Call, done, needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { type Driver, makeDeliveries, type Parcel, type Stop } from '../../records/deliveries'

/**
 * Each state pairs the number sent to the client with its label; row sends both, parcelRow only
 * the number.
 */
const states = {
  loaded: [1611, '待发车'],
  underWay: [1612, '配送中'],
  delivered: [1613, '已送达'],
} as const

const TICKED = 101
const NOT_TICKED = 100

/**
 * The date in n15559 stays empty until the stop is settled, then holds the first ten characters of
 * deliveredAt. A stop counts as 是 for isRetrieve only while something is still to be fetched back.
 */
const row = (stop: Stop) => ({
  id: stop.id,
  carNumber: stop.carNumber,
  name: stop.name,
  code: stop.code,
  address: stop.address,
  remark: stop.remark,
  shopname: stop.store,
  latestDeliveryTime: stop.latest || ' ',
  state: states[stop.state][0],
  stateName: states[stop.state][1],
  lon: stop.lon,
  lat: String(stop.lat),
  quehuosl: stop.parcels.filter(({ missing }) => missing).length,
  isRetrieve: stop.retrieve && !stop.retrieved ? '是' : '否',
  n15559: stop.settled ? stop.deliveredAt.slice(0, 10) : '',
  shopPhone: stop.phone,
})

/**
 * The spread comes first, so the fields below it win over any of the same name in the parcel. The
 * names taken out in the signature and not used again, mcid, shid and fetched, don't reach the
 * client.
 */
export const parcelRow = (
  stop: Stop,
  { ticked, missing, fetched, mcid: _, shid, ...parcel }: Parcel,
) => ({
  ...parcel,
  n15535id: stop.id,
  state: ticked ? TICKED : NOT_TICKED,
  quehuosl: missing ? 1 : 0,
  driverState: states[stop.state][0],
})

/** The stops of a driver's run and their packages. */
export default function stops(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  const run = ({ member }: Call) =>
    deliveries.stops().filter(({ sjid }) => sjid === member.memberId)
  const stopOf = (id: unknown) =>
    deliveries.stops().find(stop => stop.id === Number(id)) ?? refuse('没有这个配送点')
  // Every handler that changes parcels or delivers goes through here, which keeps delivered stops
  // frozen.
  const openStop = (id: unknown) => {
    const stop = stopOf(id)
    return stop.state === 'delivered' ? refuse('已经送达，不能再修改') : stop
  }

  platform.on('driver/godeliverylist', call => run(call).map(row))
  platform.on('driver/detailsShop', ({ data }) => {
    const stop = stopOf(data.id)
    return { ...row(stop), tel: stop.phone, phone: platform.member('sales').phone }
  })
  platform.on('driver/codeList', ({ data }) => {
    const stop = stopOf(data.id)
    const rows = stop.parcels.map(parcel => parcelRow(stop, parcel))
    // Who packed it, and when, is told in the detailed list.
    return Number(data.type) === 1 ? rows.map(({ tkr: _, tksj: __, ...row }) => row) : rows
  })

  // Any state other than 101 unticks. Ticking also clears missing, so a parcel is never both at
  // once; unticking leaves missing as it was.
  const tick = (parcel: Parcel, state: unknown) => {
    parcel.ticked = Number(state) === TICKED
    if (parcel.ticked) parcel.missing = false
  }
  platform.on('driver/pointPackage', ({ data }) => {
    const parcel = openStop(data.n15535id).parcels.find(
      ({ n15538id, n15536id }) =>
        n15538id === Number(data.n15538id) && n15536id === Number(data.n15536id),
    )
    tick(parcel ?? refuse('没有这个包裹'), data.state)
  })
  platform.on('driver/pointPackageAll', ({ data }) => {
    // Who ticks what is there doesn't find what is not.
    for (const parcel of openStop(data.n15535id).parcels)
      if (!parcel.missing) tick(parcel, data.state)
  })

  platform.on('driver/listpackage', call =>
    run(call)
      .filter(({ state }) => state !== 'delivered')
      .map(({ id, carNumber, parcels }) => {
        const clicked = parcels.filter(({ ticked }) => ticked).length
        return {
          psid: id,
          carNumber,
          total: parcels.length,
          clicked,
          notClicked: parcels.length - clicked,
        }
      }),
  )
  // Unlike pointPackageAll, this ticks the missing parcels too, and tick then clears their missing
  // mark.
  platform.on('driver/dolistpackage', ({ data }) => {
    for (const parcel of openStop(data.id).parcels) tick(parcel, TICKED)
  })
  // Ids that belong to another stop are passed over silently. Clearing ticked here is the other
  // half of the rule that tick keeps.
  platform.on('driver/submitPackage', ({ data }) => {
    const missing = idsOf(data.n15538ids)
    if (!missing.length) refuse('请选择缺货的包裹')
    for (const parcel of openStop(data.n15535id).parcels)
      if (missing.includes(parcel.n15538id)) Object.assign(parcel, { missing: true, ticked: false })
  })

  const driver = ({ member }: Call) =>
    deliveries.drivers.find(({ sjid }) => sjid === member.memberId)
  /** Only those who are notified hear of a run that they are offered. */
  const told = (one?: Driver) => (one?.notified ? one.offered : 0)
  platform.on('driver/godeliverycount', call => ({ jiedan: told(driver(call)) }))
  // State 100 accepts the offered run; any other value declines it by setting the offer to 0,
  // which godeliverycount then reports.
  platform.on('driver/doPeisong', call => {
    needs(call.data, 'deliverDate')
    const known = driver(call) ?? refuse('请先登记为配送员')
    if (Number(call.data.state) === 100) deliveries.accept(known)
    else known.offered = 0
  })
  // With type 2 the driver is named in the request, otherwise it is the caller. Only a caller's
  // own departure is held back by missing parcels, and a single one at any loaded stop holds back
  // the whole run.
  platform.on('driver/fache', ({ data, member }) => {
    const byStaff = Number(data.type) === 2
    const driver = byStaff ? Number(data.sjid) : member.memberId
    const loaded = deliveries
      .stops()
      .filter(({ sjid, state }) => sjid === driver && state === 'loaded')
    if (!loaded.length) refuse('没有待发车的客户')
    if (!byStaff && loaded.some(({ parcels }) => parcels.some(({ missing }) => missing)))
      refuse('还有缺货，不能发车')
    loaded.forEach(deliveries.depart)
    return done('发车成功')
  })

  platform.on('driver/doDeliver', ({ data }) => {
    const stop = openStop(data.id)
    if (!Number(data.lat) || !Number(data.lon)) refuse('没有定位，不能送达')
    if (stop.state === 'loaded') refuse('还没有发车，不能送达')
    // Missing parcels don't block delivery: of 5 parcels with 3 ticked and 1 missing, 1 is still
    // open and the call is refused.
    const open = stop.parcels.filter(({ ticked, missing }) => !ticked && !missing).length
    if (open) refuse(`还有 ${open} 个包裹没有点`)
    deliveries.deliver(stop)
  })
}
