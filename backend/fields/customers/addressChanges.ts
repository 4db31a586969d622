import { dateText } from '../../../src/common/period'
import { done, type Platform, refuse } from '../../platform'
import { deliverBuyerTo } from '../../records/buyers'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'

const UNCHECKED = 30292
const CHECKED = 30293

export default function addressChanges(platform: Platform) {
  const { shops, bindings, find } = customerShopsOf(platform)
  const codeOf = ({ htid }: CustomerShop) => `KH${htid}`
  const changes = Array.from({ length: 9 }, (_, index) => {
    const shop = shops[index % 4]!
    return {
      recordId: 7001 + index,
      htId: shop.htid,
      bm: codeOf(shop),
      gqdz: `${shop.shdz.replace(/\d+/, number => `${Number(number) + 6}`)}（旧店）`,
      ghdz: shop.shdz,
      jd: shop.jd,
      wd: shop.wd,
      sj: `2026-12-${String(20 - index).padStart(2, '0')} 14:2${index}:00`,
      zt: '核对',
      status: index < 6 ? UNCHECKED : CHECKED,
    }
  })

  // Staff correct a shop: its buyers' goods go there, and a new address waits to be checked.
  const kept = 'dpmc lxr lxdh xid shdz jd wd zdmj cfwz pssj mtz'.split(' ')
  platform.on('web/myhome/profile/info/update1', ({ data }) => {
    const shop = find(data.htid) ?? refuse('没有这个门店的资料')
    if (!data.dpmc) refuse('请填写店铺名称')
    const former = shop.shdz
    Object.assign(shop, Object.fromEntries(kept.map(name => [name, data[name]])))
    for (const { memberId, htid, current } of bindings)
      if (current && htid === shop.htid) deliverBuyerTo(platform.shop, memberId, shop)
    if (shop.shdz !== former)
      changes.unshift({
        recordId: 7001 + changes.length,
        htId: shop.htid,
        bm: codeOf(shop),
        gqdz: former,
        ghdz: shop.shdz,
        jd: shop.jd,
        wd: shop.wd,
        sj: dateText(new Date(), 'yyyy-MM-dd HH:mm:ss'),
        zt: '核对',
        status: UNCHECKED,
      })
    return done('修改成功')
  })

  platform.on('addressupdaterecord/selectbt', () =>
    [
      { statusId: UNCHECKED, statusName: '未核对' },
      { statusId: CHECKED, statusName: '已核对' },
    ].map(tab => ({ ...tab, num: changes.filter(({ status }) => status === tab.statusId).length })),
  )
  platform.on('addressupdaterecord/selectrecord', ({ data }) =>
    changes.filter(
      change =>
        change.status === Number(data.status) &&
        `${change.bm}${change.ghdz}`.includes(data.keyWord),
    ),
  )
  platform.on('addressupdaterecord/hedui', ({ data }) => {
    const change = changes.find(({ recordId }) => recordId === Number(data.recordId))
    if (change?.status !== UNCHECKED) refuse('该记录已核对')
    else change.status = CHECKED
  })
}
