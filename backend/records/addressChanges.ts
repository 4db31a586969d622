/*
 * Keeps the list of changed customer addresses, newest first, with the old and new address and a
 * status for checking. `correct` changes the shared shop record, redirects its current buyers and
 * adds an entry if the address differs.
 */
import { dateText, shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { deliverBuyerTo } from './buyers'
import { type CustomerShop, customerShopsOf } from './customerShops'

export const UNCHECKED = 30292
export const CHECKED = 30293

function makeAddressChanges(platform: Platform) {
  const { shops, bindings, find } = customerShopsOf(platform)
  // Reads the new address and coordinates from the shop, so it has to run after these are changed;
  // the former address must be handed in.
  const changeOf = ({ htid, shdz, jd, wd }: CustomerShop, former: string, place: number) => ({
    recordId: 7001 + place,
    htId: htid,
    bm: `KH${htid}`,
    gqdz: former,
    ghdz: shdz,
    jd,
    wd,
    sj: dateText(new Date(), 'yyyy-MM-dd HH:mm:ss'),
    zt: '核对',
    status: UNCHECKED,
  })
  // Nine entries over the first four shops, the last three already checked. The old address is the
  // present one with 6 added to its first number: 12 becomes 18.
  const changes = Array.from({ length: 9 }, (_, index) => {
    const shop = shops[index % 4]!
    const former = `${shop.shdz.replace(/\d+/, number => `${Number(number) + 6}`)}（旧店）`
    return {
      ...changeOf(shop, former, index),
      sj: `${shiftDays(today(), -2 - index)} 14:2${index}:00`,
      status: index < 6 ? UNCHECKED : CHECKED,
    }
  })

  return {
    changes,
    /** Corrects a place: its buyers' goods go there, and a new address waits to be checked. */
    correct(id: unknown, fields: Partial<CustomerShop>) {
      const place = find(id) ?? refuse('没有这个门店的资料')
      // Taken before `Object.assign`, which overwrites the record in place; afterwards the old
      // address would be gone.
      const former = place.shdz
      Object.assign(place, fields)
      // Buyers who are bound to this shop but have another one as current keep their delivery
      // address.
      for (const { memberId, htid, current } of bindings)
        if (current && htid === place.htid) deliverBuyerTo(platform.shop, memberId, place)
      if (place.shdz !== former) changes.unshift(changeOf(place, former, changes.length))
      return place
    },
  }
}

/** Where goods go now that went elsewhere before, and what staff have checked of it. */
export const addressChangesOf = (platform: Platform) => platform.keep(makeAddressChanges)
