/*
 * Answers which packages merchants send to customers on a day. Lines with an order go through
 * `ordered`, which looks for their parcel on a driver's stop. The rest comes from `onTrucks` for
 * today and from `planned` for other days, where customer and truck are worked out from the line.
 * Each source leaves out what `ordered` covers, so nothing is listed twice.
 */
import { today } from '@/common/period'
import type { Platform } from '../platform'
import { priceOf } from './cart'
import { customerShopsOf } from './customerShops'
import { makeDeliveries, type Parcel } from './deliveries'
import { type PlanLine, plansOf } from './plans'
import type { Spec } from './shop'

/** Packages of one goods that a merchant sends to one customer on one day. */
export interface MerchantParcels {
  shid: number
  mcid: number
  name: string
  code: string
  spec: string
  num: number
  /** Jin. */
  weight: number
  /** Yuan at the merchant's price. */
  money: number
  customer: string
  phone: string
  truck: string
  /** Who brings them, where that is known. */
  driver?: number
  /** The driver has them; the platform has weighed them. */
  ticked: boolean
  weighed: boolean
  /** Paid back after the labels were printed. */
  refunded: boolean
  fromStock: boolean
}

/**
 * What has been ordered here, and what the rest of the city gets: today it is on the drivers' trucks, on
 * other days it follows from what merchants were to deliver.
 */
export function merchantParcels(platform: Platform, day: string, shid?: unknown) {
  const lines = plansOf(platform)
    .between(day, day, { shid, services: false })
    .flatMap(({ shid, lines }) => lines.map(line => ({ shid, line })))
    .filter(({ line }) => !line.caseId)
  // `onTrucks` covers all merchants and has to be narrowed here, while the plan lines were already
  // asked for by `shid`. An empty `shid` means every merchant.
  const others =
    day === today()
      ? onTrucks(platform).filter(one => !shid || one.shid === Number(shid))
      : planned(
          platform,
          lines.filter(({ line }) => !line.order),
          day < today(),
        )
  return [...ordered(platform, lines), ...others]
}

interface Planned {
  shid: number
  line: PlanLine
}

const goodsOf = ({ shid, line }: Planned) => ({
  shid,
  mcid: line.mcid,
  name: line.name,
  code: `SP${line.mcid}`,
  spec: line.spec,
  num: line.num,
  weight: line.weight,
  money: line.money,
})

function ordered(platform: Platform, lines: Planned[]): MerchantParcels[] {
  const deliveries = platform.keep(makeDeliveries)
  return lines.flatMap(one => {
    const { line } = one
    const { order, gwcid } = line
    if (!order) return []
    const customer = customerShopsOf(platform).placedFor(order)
    const isIt = ({ n15536id }: Parcel) => n15536id === gwcid
    const stop = deliveries.stops().find(({ ddid, parcels }) => ddid && parcels.some(isIt))
    const parcel = stop?.parcels.find(isIt)
    // Without a parcel on a stop, the order's state decides: once it is no longer under way, its
    // packages count as ticked and weighed. With one, the parcel's own marks count.
    const gone = order.state !== 'underWay'
    return {
      ...goodsOf(one),
      weight: Number(parcel?.sz) || line.weight,
      customer: customer?.dpmc ?? '',
      phone: customer?.lxdh ?? '',
      truck: stop?.carNumber ?? '',
      driver: stop?.sjid,
      ticked: parcel?.ticked ?? gone,
      weighed: parcel ? parcel.fetched || parcel.ticked : gone,
      refunded: parcel?.missing ?? false,
      fromStock: false,
    }
  })
}

const onTrucks = (platform: Platform): MerchantParcels[] =>
  platform
    .keep(makeDeliveries)
    .stops()
    .filter(({ ddid }) => !ddid)
    .flatMap(stop =>
      stop.parcels.map(parcel => {
        // Relies on the shop still having each parcel's goods, with at least one spec, as the
        // first spec gives unit and price.
        const goods = platform.shop.goods.find(({ mcid }) => mcid === parcel.mcid)!
        const [spec] = goods.specs as [Spec]
        // `money` is rounded to whole fen before it becomes yuan: 5991 thousandths give 599.1,
        // then 599, then 5.99. A parcel without a usable `sz` weighs as much as its count.
        return {
          shid: parcel.shid,
          mcid: goods.mcid,
          name: goods.name,
          code: `SP${goods.mcid}`,
          spec: `${spec.smsl}${spec.smdw}`,
          num: parcel.sl,
          weight: Number(parcel.sz) || parcel.sl,
          money: Math.round((parcel.sl * priceOf(spec, 'purchase')) / 10) / 100,
          customer: stop.name,
          phone: stop.phone,
          truck: stop.carNumber,
          driver: stop.sjid,
          ticked: parcel.ticked,
          weighed: parcel.fetched || parcel.ticked,
          refunded: parcel.missing,
          fromStock: parcel.hjbh % 3 === 0,
        }
      }),
    )

function planned(platform: Platform, lines: Planned[], gone: boolean): MerchantParcels[] {
  const { shops } = customerShopsOf(platform)
  return lines.map((one, place) => {
    const { line } = one
    // Picked by number and place, so the same lines in the same order get the same customers
    // again; there has to be at least one shop. At place 5, goods 10001 ride on truck 4-3.
    const customer = shops[(line.mcid + place) % shops.length]!
    return {
      ...goodsOf(one),
      customer: customer.dpmc,
      phone: customer.lxdh,
      truck: `${3 + (place % 4)}-${1 + (line.mcid % 9)}`,
      ticked: gone,
      weighed: gone,
      refunded: line.mcid % 17 === 3,
      fromStock: place % 3 === 0,
    }
  })
}

/**
 * Rounds once, after adding, so that errors of single figures don't pile up; no rows give 0.
 */
export const sumOf = <Row>(rows: Row[], figure: (row: Row) => number) =>
  Math.round(rows.reduce((total, row) => total + figure(row), 0) * 100) / 100
