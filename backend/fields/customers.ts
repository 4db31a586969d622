/*
 * Serves a fixed set of customer shops and a list of address changes that staff check off. The
 * changes are built from the shops once per call of customers and live in its closure, so a status
 * set by the hedui route shows in the later counts and lists.
 */
import { type Platform, refuse } from '../platform'

const UNCHECKED = 30292
const CHECKED = 30293

const shops = [
  {
    htid: 4001,
    dpmc: '湘味小馆',
    lxdh: '13900001001',
    dz: '岳麓区麓谷大道 27 号',
    jd: 112.881,
    wd: 28.212,
  },
  {
    htid: 4002,
    dpmc: '辣妹子家常菜',
    lxdh: '13900001002',
    dz: '雨花区曙光中路 118 号',
    jd: 113.006,
    wd: 28.178,
  },
  {
    htid: 4003,
    dpmc: '老长沙米粉',
    lxdh: '13900001003',
    dz: '天心区坡子街 5 号',
    jd: 112.97,
    wd: 28.19,
  },
  {
    htid: 4004,
    dpmc: '江边鱼庄',
    lxdh: '13900001004',
    dz: '开福区湘江中路 310 号',
    jd: 112.965,
    wd: 28.235,
  },
].map(shop => ({
  ...shop,
  bm: `KH${shop.htid}`,
  ywy: '彭宇',
  htsj: '2026-03-18',
  khlx: '餐馆',
  xq: '未分配',
  dwx: `x:${shop.jd}`,
  dwy: `y:${shop.wd}`,
  tkdid: 9001,
  tkd: '马王堆停靠点',
  tkdname: '马王堆停靠点',
  zdmj: '从小区东门进，右转第二家',
  zcsd: '07:30',
}))

export default function customers(platform: Platform) {
  // Nine records cycle through the four shops. Index 5 takes the second shop, 4002, with recordId
  // 7006 and day 15; the first six start unchecked and the last three checked.
  const changes = Array.from({ length: 9 }, (_, index) => {
    const shop = shops[index % shops.length]!
    return {
      recordId: 7001 + index,
      htId: shop.htid,
      bm: shop.bm,
      gqdz: `${shop.dz}（旧店）`,
      ghdz: shop.dz,
      jd: shop.jd,
      wd: shop.wd,
      sj: `2026-12-${String(20 - index).padStart(2, '0')} 14:2${index}:00`,
      zt: '核对',
      status: index < 6 ? UNCHECKED : CHECKED,
    }
  })

  // Counts are taken on each request, so they follow the latest checks.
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
    // An unknown recordId leaves change undefined and is refused with the same message as a record
    // already checked.
    if (change?.status !== UNCHECKED) refuse('该记录已核对')
    else change.status = CHECKED
  })

  // Only sdzt 101 lists the shops; other values get an empty list.
  platform.on('address_lock/restaurant_location/list', ({ data }) =>
    Number(data.sdzt) === 101 ? shops : [],
  )
}
