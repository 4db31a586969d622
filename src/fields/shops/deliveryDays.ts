import { minutesOf } from '@/common/openingHours'
import { dateText, shiftDays } from '@/common/period'

/** A time of day in which a shop delivers or serves, as its service names it. */
export interface ExpectedTimeSlot {
  /** Such as 11:00-12:00. */
  timeSlot: string | null
  timeId: string | number
}

export interface TimeEntry {
  timestr: string
  /** Empty when nothing is left of the day. */
  timeId: string | number
}

export interface DeliveryDay {
  id: number
  timeformatter: string
  timezh: string
  timelist: TimeEntry[]
}

/** The end of the last one may be midnight. */
const startOf = ({ timestr }: TimeEntry) => minutesOf(timestr.split('-')[0]!)

/** A slot can be taken until one hour after it has begun. */
const LATE = 60

/** Today and the next three days with the slots that can still be taken; `soon` names the running one. */
export function deliveryDays(
  slots: ExpectedTimeSlot[],
  { now = new Date(), soon = '' }: { now?: Date; soon?: string } = {},
): DeliveryDay[] {
  const today = dateText(now)
  const from = minutesOf(dateText(now, 'HH:mm')) - LATE
  const all = slots.map(({ timeSlot, timeId }) => ({ timestr: String(timeSlot ?? ''), timeId }))
  const open = all.filter(slot => startOf(slot) > from)
  const [first, ...others] = open
  const left: TimeEntry[] = first
    ? [soon && startOf(first) <= from + LATE ? { ...first, timestr: soon } : first, ...others]
    : [{ timestr: '商家今日已打烊', timeId: '' }]
  return [0, 1, 2, 3].map(offset => {
    const day = shiftDays(today, offset)
    return {
      id: 108 + offset,
      timeformatter: day,
      timezh: dateText(day, `${['今天', '明天'][offset] ?? 'MM月dd'}(EEE)`),
      timelist: offset ? all : left,
    }
  })
}
