import type { Platform } from '../platform'
import { makeDeliveries } from './deliveries'

/** Whoever can bring goods to a store: the drivers, and the platform's own staff. */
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
      const member = platform.members.find(one => one.memberId === id)
      if (member) return { id, name: member.uname, phone: member.phone }
      return drivers().find(one => one.id === id) ?? nobody
    },
  }
}
