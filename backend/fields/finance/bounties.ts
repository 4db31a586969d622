/*
 * Lists the bounties on goods and counts them by state, for one merchant or for all. Both calls
 * start from the same selection by shid; the list then joins each bounty with the reporter's shop,
 * orders and the product, while the summary only counts and adds up.
 */
import { needs, type Platform } from '../../platform'
import { type Bounty, bountiesOf } from '../../records/bounties'
import { customerShopsOf } from '../../records/customerShops'
import { sumOf } from '../../records/merchantParcels'

const stateNames = { 1467: '待复审', 1470: '审核中', 1471: '已通过', 1472: '无效' }
/**
 * A filter value of the list, not a state: stateNames has no entry for it.
 */
const ALL = 1469

/** The bounties on a merchant's goods. */
export default function bounties(platform: Platform) {
  const { shop } = platform
  // A shid that is missing, 0 or not a number selects the bounties of every merchant.
  const of = (shid: unknown) =>
    bountiesOf(platform).filter(one => !Number(shid) || one.shid === Number(shid))

  platform.on('business/xslist', ({ data }) =>
    of(data.shid)
      .filter(({ state }) => Number(data.lx) === ALL || state === Number(data.lx))
      .map((one: Bounty) => {
        const reporter = customerShopsOf(platform).currentOf(one.memberId)
        // These are all orders of the reporter, not just those with the reported product.
        const orders = shop.orders.filter(({ memberId }) => memberId === one.memberId)
        return {
          sqid: one.sqid,
          htid: one.cphtid,
          cpname: shop.goods.find(({ mcid }) => mcid === one.mcid)?.name,
          shztm: one.state,
          shztname: stateNames[one.state],
          dpname: reporter?.dpmc,
          qy: reporter?.shdz.slice(0, 3),
          xdcs: orders.length,
          xdje: sumOf(orders, ({ amount }) => amount),
          tj_time: one.submitted,
          shbz: one.remark,
          sh: shop.shops.find(({ shid }) => shid === one.shid)?.name,
        }
      }),
  )
  platform.on('business/xslisthz', ({ data }) => {
    needs(data, 'lx')
    const own = of(data.shid)
    // State 1467 has no count of its own, so qbsl can be larger than the three counts together.
    const count = (state: Bounty['state']) => own.filter(one => one.state === state).length
    return {
      qbsl: own.length,
      dshsl: count(1470),
      tgsl: count(1471),
      wxsl: count(1472),
      yffje: sumOf(own, ({ reward }) => reward),
    }
  })
}
