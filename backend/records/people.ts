/*
 * Lists drivers and staff as id, name and phone, and looks up one such entry by id among members,
 * merchants and drivers, reading the platform's records at each call.
 */
import type { Platform } from '../platform'
import { makeDeliveries } from './deliveries'

/** Whoever can bring goods to a store: the drivers, the platform's own staff, and merchants. */
export function people(platform: Platform) {
  const drivers = () =>
    platform
      .keep(makeDeliveries)
      .drivers.map(({ sjid, name, phone }) => ({ id: sjid, name, phone }))
  const staff = () =>
    platform.members
      .filter(({ account }) =>
        ['store', 'warehouse', 'sales', 'service', 'manager'].includes(account),
      )
      .map(({ memberId, uname, phone }) => ({ id: memberId, name: uname, phone }))
  const nobody = { id: 0, name: '', phone: '' }
  return {
    drivers,
    staff,
    find: (id: number) => {
      // Members of any account match here, and win over a merchant or driver with the same number.
      const member = platform.members.find(one => one.memberId === id)
      if (member) return { id, name: member.uname, phone: member.phone }
      const shop = platform.shop.shops.find(({ shid }) => shid === id)
      if (shop) return { id, name: shop.name, phone: shop.phone }
      // An unknown id gives the shared blank entry, whose id is 0, not the one asked for.
      return drivers().find(one => one.id === id) ?? nobody
    },
  }
}
