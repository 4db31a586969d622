/*
 * Builds a late order in steps. Staff look up a shop, open a report with a day and slot, add goods
 * to it by its rid, and finally submit it with a remark. Reports are kept in an array inside
 * missedOrders, and the goods are stored only as cphtid numbers, with names and prices looked up
 * again when shown.
 */
import { body, needs, type Platform, refuse } from '../../platform'
import { findSpec, priceOf, yuan } from '../../records/cart'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'
import { bigClasses, EVERYTHING } from '../../records/goods'
import type { Goods, Spec } from '../../records/shop'

/**
 * Ids run from 10 to 13 in the order of the texts, so inserting a slot shifts the ids after it.
 */
const slots = ['7-8点', '8-10点', '10-12点', '15-16点'].map((text, place) => ({
  id: 10 + place,
  text,
}))

interface Report {
  rid: number
  shop: CustomerShop
  /** Day and slot. */
  delivery: string
  goods: number[]
  /**
   * Stays undefined until the report is submitted, which is how a second submission is recognised.
   */
  remark?: string
}

/** Sales staff order for a customer what the customer had forgotten. */
export default function missedOrders(platform: Platform) {
  const customers = customerShopsOf(platform)
  const reports: Report[] = []
  const reportOf = (rid: unknown) =>
    reports.find(one => one.rid === Number(rid)) ?? refuse('没有这张漏补单')

  platform.on('other/08o801', ({ member }) => ({ name: member.uname }))

  platform.on('other/02A301', ({ data }) => {
    // The ssid is required but plays no part in the search below, which goes by kind and name. The
    // grade comes from the htid alone: odd 4001 is A级, even 4002 is B级.
    needs(data, 'ssid')
    return body(
      customers.shops
        .filter(({ kind, dpmc }) => kind === '企业地址' && dpmc.includes(data.name ?? ''))
        .map(({ htid, dpmc, htsj, shdz, lxr, lxdh }) => ({
          id: htid,
          cgname: dpmc,
          date: htsj,
          address: shdz,
          lxr,
          tel: lxdh,
          dengji: htid % 2 ? 'A级' : 'B级',
        })),
    )
  })
  platform.on('other/02XG74', () => body(slots))
  platform.on('other/02A302', ({ data }) => {
    const shop = customers.find(data.rid) ?? refuse('没有这家店铺')
    const slot = slots.find(({ id }) => id === Number(data.psd)) ?? refuse('没有这个时间段')
    // The first report gets 8101, the next 8102. Shop and slot are looked up first, so a refused
    // request adds no report.
    const rid = 8101 + reports.length
    reports.push({ rid, shop, delivery: `${data.riqi} ${slot.text}`, goods: [] })
    return body({ code: 200, msg: '操作成功', rid })
  })

  const row = ({ goods, spec }: { goods: Goods; spec: Spec }) => ({
    cpmc: goods.name,
    guige: `${spec.smsl}${spec.smdw}`,
    daguige: '份',
    yuanjia: yuan(priceOf(spec, 'member')),
    chanpinid: goods.mcid,
    chanpinhtid: spec.cphtid,
  })
  platform.on('other/02A502', ({ data }) => {
    const report = reportOf(data.rid)
    return {
      data3: [{ name: report.delivery }],
      data2: report.goods.map(cphtid => row(findSpec(platform.shop, cphtid)!)),
    }
  })

  platform.on('IncreaseInventory/SelectLargeCategory', () =>
    bigClasses
      .filter(({ id }) => id !== EVERYTHING)
      .map(({ id, text }) => ({ dlId: id, dlName: text })),
  )
  platform.on('other/02A402', ({ data }) => {
    needs(data, 'htrid')
    // Goods are spread into one row per spec, and specs already in the report are left out so they
    // are not offered twice.
    return body(
      platform.shop
        .offered(1)
        .filter(({ bigClass, name }) => {
          return bigClass === Number(data.dlid) && name.includes(data.name ?? '')
        })
        .flatMap(goods => goods.specs.map(spec => ({ goods, spec })))
        .filter(({ spec }) => !reportOf(data.cgdrid).goods.includes(spec.cphtid))
        .map(row),
    )
  })
  platform.on('other/02A406', ({ data }) => {
    const { goods } = reportOf(data.cgdrid)
    const cphtid = Number(data.htcprid)
    const { mcid } = findSpec(platform.shop, cphtid)?.goods ?? refuse('没有这个商品')
    // The spec must belong to the product the request names, so a mixed pair of ids is refused.
    if (mcid !== Number(data.cprid)) refuse('没有这个商品')
    // A spec may stand in a report only once; there is no quantity to raise.
    if (goods.includes(cphtid)) refuse('已添加过这个商品')
    goods.push(cphtid)
  })
  platform.on('other/02A506', ({ data }) => {
    needs(data, 'riqi', 'yuanying')
    const report = reportOf(data.rid)
    // The test is against undefined and not for emptiness, so a report sent with an empty remark
    // also counts as submitted.
    if (report.remark !== undefined) refuse('这张漏补单已提交')
    report.remark = data.beizhu
  })
}
