/*
 * Keeps the position of each customer shop and the stopping point assigned to it. The list reads
 * the shared customer shop records, and locking and binding write to those same records, so a
 * change moves a shop between the lists at once. Stopping points come from the delivery areas and
 * are tied to a shop by tkdid.
 */
import { type Platform, refuse } from '../../platform'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'
import { deliveryAreasOf } from '../../records/deliveryAreas'
import { timeText } from '../../records/orders'

const TO_LOCK = 101

/** Where the restaurants are, and where vehicles stop for them. */
export default function restaurants(platform: Platform) {
  const { shops, find } = customerShopsOf(platform)
  const areas = deliveryAreasOf(platform)
  const shopOf = (htid: unknown) => find(htid) ?? refuse('没有这家店铺')
  // A shop without a known stopping point yields an empty name, not a refusal, so the list can
  // still show it.
  const stopOf = ({ tkdid }: CustomerShop) =>
    areas.stops().find(({ stop }) => stop.dqid === tkdid)?.stop.dqmc ?? ''

  // An sdzt of 101 asks for shops without lockedAt, any other value for those that have it. The
  // code search ignores case, as kh12 becomes KH12, and the end date counts only when a start date
  // is given.
  platform.on('address_lock/restaurant_location/list', ({ data }) =>
    shops
      .filter(
        ({ kind, lockedAt }) =>
          kind === '企业地址' && !lockedAt === (Number(data.sdzt) === TO_LOCK),
      )
      .filter(({ htid }) => `KH${htid}`.includes(String(data.khbm ?? '').toUpperCase()))
      .filter(({ htsj }) => !data.kssj || (htsj >= data.kssj && htsj <= data.jssj))
      .map(shop => ({
        htid: shop.htid,
        dpmc: shop.dpmc,
        lxdh: shop.lxdh,
        dz: shop.shdz,
        jd: shop.jd,
        wd: shop.wd,
        dwx: shop.jd && `x:${shop.jd}`,
        dwy: shop.wd && `y:${shop.wd}`,
        bm: `KH${shop.htid}`,
        ywy: platform.members.find(({ ccno }) => ccno === shop.ryId)?.uname ?? '',
        htsj: shop.htsj,
        khlx: shop.khlx,
        xq: '未分配',
        tkdid: shop.tkdid || '',
        tkd: stopOf(shop),
        tkdname: stopOf(shop),
        mtz: shop.mtz,
        zdmj: shop.zdmj,
        zcsd: '07:30',
        sdr: shop.lockedBy,
        sdsj: shop.lockedAt,
      })),
  )
  platform.on('address_lock/restaurant_location/lock', ({ data, member }) => {
    // Zero, empty and non-numeric coordinates are all refused before anything is written.
    if (!Number(data.jd) || !Number(data.wd)) refuse('请先定位')
    Object.assign(shopOf(data.htid), {
      jd: Number(data.jd),
      wd: Number(data.wd),
      lockedAt: timeText(Date.now()),
      lockedBy: member.uname,
    })
  })
  platform.on('address_lock/restaurant_location/tkd/list', () =>
    areas.stops().map(({ stop, area }) => ({
      tkdid: stop.dqid,
      tkdname: stop.dqmc,
      dqname: area.dqmc,
      dpjd: stop.jd,
      dpwd: stop.wd,
    })),
  )
  platform.on('address_lock/restaurant_location/tkd/bind', ({ data }) => {
    // The new tkdid is assigned only once both shop and stopping point are found; a failed lookup
    // leaves the old binding.
    const found = areas.stops().find(({ stop }) => stop.dqid === Number(data.tkdid))
    shopOf(data.htid).tkdid = (found ?? refuse('没有这个停靠点')).stop.dqid
  })
}
