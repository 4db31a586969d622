/** "08:30" as a minute of the day. */
export const minutesOf = (time: string) => {
  const [hours, minutes] = time.split(':').map(Number)
  return hours! * 60 + minutes!
}

/** Until when a slot such as "22:00-00:00" lasts on its day. */
export function endOfSlot(slot: string) {
  const [start = '', end = ''] = slot.split('-')
  return minutesOf(end) > minutesOf(start) ? end : '24:00'
}

/**
 * Whether a shop is open at a minute of the day, by hours such as "08:00-12:00 | 14:00-20:00"; both
 * ends count, and a range may run over midnight: from 00:00 to 00:00 it is open round the clock.
 */
export const isOpen = (hours: string, minute: number) =>
  hours.split('|').some(range => {
    const [start, end] = range.split('-').map(minutesOf)
    return start! < end! ? start! <= minute && minute <= end! : minute >= start! || minute <= end!
  })
