/*
 * Serves two kinds of fetching: stock transfers at the stores, and parcels that suppliers have
 * ready for today's run. Transfers are made up once per platform and change when a driver confirms
 * them. Parcels belong to the kept deliveries: loads gathers the caller's, the supplier list and
 * detail group them, ticking sets their fetched flag, and finishing checks that none is left open.
 * Ticks therefore show up in the next summary.
 */
import { sum } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, done, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { makeDeliveries, type Parcel, type Stop } from '../../records/deliveries'
import { timeText } from '../../records/orders'
import { offlineStores } from '../../records/stores'

const WAITING = 30303
const PICKED_UP = 30261
const YES = 100
const NO = 101

/** What drivers fetch: transfers at the stores, and the day's goods at the suppliers'. */
export default function pickups(platform: Platform) {
  const { goods, shops } = platform.shop
  const driver = platform.member('driver').memberId
  const warehouse = platform.member('warehouse')
  // Transfers from today wait, older ones are already picked up. At place 3, daysAgo is 2, so id
  // 78004 is PICKED_UP and has 2 + 3 = 5 goods lines.
  const transfers = [0, 0, 0, 2, 5].map((daysAgo, place) => ({
    pickUpId: 78_001 + place,
    rq: timeText(Date.now() - daysAgo * 86_400_000 - place * 1_500_000),
    state: daysAgo ? PICKED_UP : WAITING,
    store: offlineStores[place % offlineStores.length]!,
    goods: Array.from({ length: 2 + place }, (_, line) => ({
      cpName: goods[(place * 31 + line * 13) % goods.length]!.name,
      dw: '份',
      qhNums: 2 + ((line + place) % 5),
    })),
  }))
  const transferOf = (id: unknown) =>
    transfers.find(({ pickUpId }) => pickUpId === Number(id)) ?? refuse('没有这个转库单')

  platform.on('driver_Pickup/selectType', () => [
    { test: '待取货', id: WAITING },
    { test: '待收货', id: PICKED_UP },
  ])
  platform.on('driver_Pickup/selectDriverPickupSummary', ({ data, member }) =>
    transfers
      .filter(({ state, rq }) => {
        // The date part alone is compared, as text, so both the first and the last day of the
        // range are included.
        const day = rq.slice(0, 10)
        return state === Number(data.state) && day >= data.stime && day <= data.etime
      })
      .filter(() => member.memberId === driver)
      .map(({ pickUpId, rq, store, goods }) => ({
        pickUpId,
        rq,
        nums: goods.length,
        tydName: store.offlineStoreName,
        wd: store.latitude,
        jd: store.longitude,
        assigned: warehouse.uname,
        telephone: warehouse.phone,
      })),
  )
  platform.on('driver_Pickup/selectDriverPickupDetail', ({ data }) =>
    transferOf(data.receivingId).goods.filter(({ cpName }) => cpName.includes(data.cpName ?? '')),
  )
  platform.on('driver_Pickup/confirmDriverPickup', ({ data }) => {
    const transfer = transferOf(data.receivingId)
    // Refusing before the writes keeps a second confirmation from replacing the goods recorded by
    // the first.
    if (transfer.state !== WAITING) refuse('已经取货')
    transfer.state = PICKED_UP
    transfer.goods = data.goods
  })

  const deliveries = platform.keep(makeDeliveries)
  /** What is to be fetched for the caller's next departure. */
  const loads = ({ member }: Call, day: string) =>
    deliveries
      .stops()
      .filter(({ sjid, state }) => sjid === member.memberId && state === 'loaded')
      .filter(() => day === today())
      .flatMap(stop => stop.parcels.map(parcel => ({ stop, parcel })))
  // A parcel travels with its stop because the detail view needs the car number, which the parcel
  // itself is not asked for.
  type Load = { stop: Stop; parcel: Parcel }
  // Kinds are counted by distinct cpmc, so the same product for three stops is one kind but adds
  // three weights. Expects rows already narrowed to the one supplier.
  const summary = (shid: number, rows: Load[]) => ({
    供应商名称: shops.find(shop => shop.shid === shid)?.name ?? '',
    商户id: shid,
    商品种数: new Set(rows.map(({ parcel }) => parcel.cpmc)).size,
    重量: sum(rows.map(({ parcel }) => parcel.sz)),
    已点数量: rows.filter(({ parcel }) => parcel.fetched).length,
    缺货数量: rows.filter(({ parcel }) => parcel.missing).length,
  })

  platform.on('pc/ev_997401', call => {
    const rows = loads(call, call.data.psrq)
    // Suppliers appear in the order their first parcel turns up. One missing parcel is enough to
    // move a supplier from the YES list to the NO list.
    return [...new Set(rows.map(({ parcel }) => parcel.shid))]
      .map(shid =>
        summary(
          shid,
          rows.filter(({ parcel }) => parcel.shid === shid),
        ),
      )
      .filter(row => (row.缺货数量 ? NO : YES) === Number(call.data.state))
  })
  platform.on('driver/supplierPickupDetail', call => {
    const shid = Number(call.data.gysid)
    const rows = loads(call, call.data.riqi).filter(({ parcel }) => parcel.shid === shid)
    const names = [...new Set(rows.map(({ parcel }) => parcel.cpmc))]
    // With nothing to fetch from this supplier, both summary and lines are empty arrays, not a row
    // of zeros.
    return {
      summary: rows.length ? [summary(shid, rows)] : [],
      lines: names.map(name => {
        // One line per product, with a child for each stop's parcel. The line reads YES once its
        // last parcel is fetched; with two of three fetched it is still NO.
        const packages = rows.filter(({ parcel }) => parcel.cpmc === name)
        return {
          产品名称: name,
          产品种类: '生鲜',
          总量: `${sum(packages.map(({ parcel }) => parcel.sl))}份`,
          状态: packages.every(({ parcel }) => parcel.fetched) ? YES : NO,
          children: packages.map(({ stop, parcel }) => ({
            id: parcel.n15538id,
            车号: stop.carNumber,
            标重: `${parcel.sl}${parcel.dw}`,
            实重: parcel.sz,
            取货状态: parcel.fetched ? YES : NO,
          })),
        }
      }),
    }
  })
  platform.on('driver/supplierPickupTick', call => {
    const ids = idsOf(call.data.ids)
    // Going through loads limits ticking to the caller's own parcels at stops still in state
    // loaded; other ids are passed over silently. Any state but 100 takes the tick away again.
    for (const { parcel } of loads(call, today()))
      if (ids.includes(parcel.n15538id)) parcel.fetched = Number(call.data.state) === YES
  })
  platform.on('driver/supplierPickupFinish', call => {
    const shid = Number(call.data.gysid)
    const rows = loads(call, call.data.riqi).filter(({ parcel }) => parcel.shid === shid)
    // A missing parcel does not hold up the finish: of five parcels with three fetched and one
    // missing, one is open and is named in the refusal.
    const open = rows.filter(({ parcel }) => !parcel.fetched && !parcel.missing).length
    if (open) refuse(`还有 ${open} 个包裹没有点`)
    return done('取货完成')
  })
}
