/*
 * Reports on shops whose contract is at most NEW days old: how many each district has, who last
 * looked after them and what they bought in a period. The fresh helper picks these shops from the
 * customer pool for three routes, while the nearby search goes over the shop records whatever
 * their age.
 */
import { sum } from '../../../src/common/amount'
import { shiftDays, today } from '../../../src/common/period'
import type { Platform } from '../../platform'
import { customerPoolOf, type PoolEntry } from '../../records/customerPool'
import { customerShopsOf } from '../../records/customerShops'
import { partsOfRegion } from '../../records/regions'

/** How many days a customer counts as new. */
const NEW = 30
/** What lies within an hour's walk is near, in degrees. */
const NEAR = 0.05

/** Who has looked after a customer, the latest first; what was noted on it counts as well. */
const visitsOf = ({ contacts, notes }: PoolEntry) =>
  [...contacts, ...notes.map(({ ryName: name, date, time }) => ({ name, time: `${date} ${time}` }))]
    .map(({ name, time }) => ({ name, time }))
    .sort((one, other) => other.time.localeCompare(one.time))

/** Shops with a young contract: what was done for them, and what they order. */
export default function newCustomers(platform: Platform) {
  const { shops } = customerShopsOf(platform)
  const pool = customerPoolOf(platform)
  // Worked out on each call, so the window moves with the day. Dates compare as text, year first,
  // and the limit is included: a contract 30 days old is new, one of 31 days is not.
  const fresh = () =>
    pool.all().filter(({ shop }) => shop.htsj.slice(0, 10) >= shiftDays(today(), -NEW))

  // Districts without new customers are dropped from the answer.
  platform.on('newcustomer/num', () =>
    partsOfRegion(430100)
      .map(({ id, name }) => ({
        regionId: id,
        regionName: name,
        customersNum: fresh().filter(({ shop }) => shop.xid === id).length,
      }))
      .filter(({ customersNum }) => customersNum),
  )
  // A regionid of -1 stands for the whole city and skips the district filter. Visits come sorted
  // with the latest first, so the first one supplies the name and time; a shop without visits gets
  // empty texts and a count of 0.
  platform.on('newcustomer/info', ({ data }) =>
    fresh()
      .filter(({ shop }) => String(data.regionid) === '-1' || shop.xid === Number(data.regionid))
      .filter(({ shop }) => shop.dpmc.includes(data.htmc))
      .map(entry => ({ shop: entry.shop, visits: visitsOf(entry) }))
      .map(({ shop, visits }) => ({
        htid: shop.htid,
        cgname: shop.dpmc,
        address: shop.shdz,
        lxr: shop.lxr,
        tel: shop.lxdh,
        baifangren: visits[0]?.name ?? '',
        baifangshijian: visits[0]?.time ?? '',
        baifangcount: visits.length,
        lastXiadanshijian: pool.purchasesOf(shop)[0]?.time ?? '',
      })),
  )
  // Shops with a zero or missing coordinate are skipped. Distance is in plain degrees: 0.03 off
  // both ways gives about 0.042 and is near, 0.04 both ways gives about 0.057 and is not.
  platform.on('newcustomer/nearby', ({ data: { htmc, weidu, jingdu } }) =>
    shops
      .filter(({ kind, dpmc }) => kind === '企业地址' && dpmc.includes(htmc))
      .filter(({ jd, wd }) => jd && wd && Math.hypot(jd - jingdu, wd - weidu) < NEAR)
      .map(({ dpmc, shdz }) => ({ htname: dpmc, address: shdz })),
  )
  // Times are cut to their date, so purchases on both the first and the last day count in full.
  // Shops that bought nothing in the period get no row.
  platform.on('statement/getxkkhbb', ({ data: { kssj, jssj } }) =>
    fresh()
      .map(({ shop }) => ({
        shop,
        bought: pool
          .purchasesOf(shop)
          .filter(({ time }) => time.slice(0, 10) >= kssj && time.slice(0, 10) <= jssj),
      }))
      .filter(({ bought }) => bought.length)
      .map(({ shop, bought }) => ({
        dpname: shop.dpmc,
        zje: sum(bought.map(({ amount }) => amount)),
        xdcs: bought.length,
        kds: 1,
      })),
  )
}
