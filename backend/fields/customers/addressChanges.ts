import { type Platform, refuse } from '../../platform'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'

const UNCHECKED = 30292
const CHECKED = 30293

export default function addressChanges(platform: Platform) {
  const { shops } = customerShopsOf(platform)
  const codeOf = ({ htid }: CustomerShop) => `KH${htid}`
  const changes = Array.from({ length: 9 }, (_, index) => {
    const shop = shops[index % 4]!
    return {
      recordId: 7001 + index,
      htId: shop.htid,
      bm: codeOf(shop),
      gqdz: `${shop.shdz}（旧店）`,
      ghdz: shop.shdz,
      jd: shop.jd,
      wd: shop.wd,
      sj: `2026-12-${String(20 - index).padStart(2, '0')} 14:2${index}:00`,
      zt: '核对',
      status: index < 6 ? UNCHECKED : CHECKED,
    }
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
