/*
 * Keeps which staff member counts which classes of goods and the daily time window for counting
 * each class. Both start with preset values and are changed in memory by the requests, so later
 * answers show the changes.
 */
import type { Platform } from '../../platform'
import { bigClasses } from '../../records/goods'

/** Who counts which classes of goods, and at what time of the day. */
export default function staff(platform: Platform) {
  // The last big class takes no part in counting.
  const classes = bigClasses.slice(0, -1)
  const people = platform.members.filter(({ account }) =>
    ['store', 'warehouse', 'sales', 'service', 'manager'].includes(account),
  )
  // Entries read 'memberId classId'. Each person starts with two classes three apart: the second
  // gets positions 1 and 4. Five people therefore need at least eight classes.
  const assigned = new Set(
    people.flatMap(({ memberId }, place) => [
      `${memberId} ${classes[place]!.id}`,
      `${memberId} ${classes[place + 3]!.id}`,
    ]),
  )
  platform.on('riqingricun/getServicePeople', () =>
    people.map(({ memberId, uname }) => ({ peopleid: memberId, name: uname })),
  )
  // State 0 means assigned, 1 not assigned.
  platform.on('riqingricun/getAllDl', ({ data }) =>
    classes.map(({ id, text }) => ({
      dlid: id,
      dlname: text,
      state: assigned.has(`${data.nameid} ${id}`) ? 0 : 1,
    })),
  )
  platform.on('riqingricun/getAddition', ({ data }) => {
    assigned.add(`${data.nameid} ${data.dlid}`)
  })
  platform.on('riqingricun/getAdditionS', ({ data }) => {
    assigned.delete(`${data.nameid} ${data.dlid}`)
  })

  // The first three classes have times, but only the first two are switched on with 100.
  const windows = classes.map(({ id, text }, place) => ({
    bigCateId: id,
    bigCategory: text,
    beginTime: place < 3 ? '06:00:00' : '',
    endTime: place < 3 ? '09:30:00' : '',
    flag: place < 2 ? 100 : 101,
  }))
  platform.on('offline/param/inventoryTime', () => windows)
  platform.on('offline/param/updateInventoryTime', ({ data }) => {
    const { beginTime, endTime, flag } = data
    const window = windows.find(({ bigCateId }) => bigCateId === Number(data.bigCateId))!
    // An empty flag leaves the switch as it was, while the times are replaced regardless.
    Object.assign(window, { beginTime, endTime }, flag !== '' && { flag })
    return { data: Number(flag) === 100 ? '已开启' : '已关闭' }
  })
}
