import { today } from '@/common/period'
import type { Platform } from '../platform'
import { customerShopsOf } from './customerShops'
import { makeDeliveries } from './deliveries'
import { plansOf } from './plans'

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
  customer: string
  phone: string
  truck: string
  /** The driver has them; the platform has weighed them. */
  ticked: boolean
  weighed: boolean
  /** Paid back after the labels were printed. */
  refunded: boolean
  fromStock: boolean
}

/** Today's are on the drivers' trucks; those of other days follow from what merchants were to deliver. */
export function merchantParcels(platform: Platform, day: string, shid?: unknown) {
  const all = day === today() ? onTrucks(platform) : planned(platform, day)
  return all.filter(one => !shid || one.shid === Number(shid))
}

const onTrucks = (platform: Platform): MerchantParcels[] =>
  platform
    .keep(makeDeliveries)
    .stops()
    .flatMap(stop =>
      stop.parcels.map(parcel => {
        const goods = platform.shop.goods.find(({ name }) => name === parcel.cpmc)!
        return {
          ...{ shid: parcel.shid, mcid: goods.mcid, name: goods.name, code: `SP${goods.mcid}` },
          spec: `${goods.specs[0]!.smsl}${goods.specs[0]!.smdw}`,
          num: parcel.sl,
          weight: Number(parcel.sz) || parcel.sl,
          customer: stop.name,
          phone: stop.phone,
          truck: stop.carNumber,
          ticked: parcel.ticked,
          weighed: parcel.fetched || parcel.ticked,
          refunded: parcel.missing,
          fromStock: parcel.hjbh % 3 === 0,
        }
      }),
    )

function planned(platform: Platform, day: string): MerchantParcels[] {
  const { shops } = customerShopsOf(platform)
  const gone = day < today()
  return plansOf(platform)
    .between(day, day)
    .flatMap(({ shid, lines }) =>
      lines
        .filter(({ caseId }) => !caseId)
        .map((line, place) => {
          const customer = shops[(line.mcid + place) % shops.length]!
          return {
            ...{ shid, mcid: line.mcid, name: line.name, code: `SP${line.mcid}`, spec: line.spec },
            ...{ num: line.num, weight: line.weight },
            customer: customer.dpmc,
            phone: customer.lxdh,
            truck: `${3 + (place % 4)}-${1 + (line.mcid % 9)}`,
            ...{ ticked: gone, weighed: gone },
            refunded: line.mcid % 17 === 3,
            fromStock: place % 3 === 0,
          }
        }),
    )
}

export const sumOf = <Row>(rows: Row[], figure: (row: Row) => number) =>
  Math.round(rows.reduce((total, row) => total + figure(row), 0) * 100) / 100
