/*
 * Seeds fourteen wage records from two members and a fixed team, keeps them on the platform, and
 * works out what one record pays. All values follow from a record's place in the list, so only the
 * dates move with the clock.
 */
import { sum } from '@/common/amount'
import { dateText } from '@/common/period'
import type { Platform } from '../platform'

/** A day's or several days' work that staff hand in to be paid. */
export interface WageRecord {
  id: number
  /** 1628 sorting, 1629 deliveries. */
  type: number
  /** 1622 waiting, 1623 passed, 1624 refused. */
  state: number
  /** Who handed it in, and when. */
  person: string
  time: string
  /** What was done on a day: customers or departures. */
  days: { day: string; count: number }[]
  people: { name: string; phone: string; wage: number; deducted: number; hours: number }[]
}

const team = ['小邓', '阿珍', '老谭', '周海', '邓强']

function makeWages(platform: Platform) {
  const [warehouse, driver] = [platform.member('warehouse'), platform.member('driver')]
  const dayBefore = (days: number) => new Date(Date.now() - days * 86_400_000)
  // Even places are sorting by the first three of the team, odd ones deliveries by the last two.
  // Places 0 to 4 wait, 5 and 10 are refused, the others passed.
  const records = Array.from({ length: 14 }, (_, place): WageRecord => {
    const sorting = place % 2 === 0
    const day = dayBefore(place * 3 + 1)
    return {
      id: 4051 + place,
      type: sorting ? 1628 : 1629,
      state: place < 5 ? 1622 : place % 5 === 0 ? 1624 : 1623,
      person: (sorting ? warehouse : driver).uname,
      time: dateText(day, 'yyyy-MM-dd 18:20:00'),
      days: [{ day: dateText(day), count: 9 + ((place * 4) % 11) }],
      people: team.slice(sorting ? 0 : 3, sorting ? 3 : 5).map((name, line) => ({
        name,
        phone: `1370000${2030 + line}`,
        wage: (sorting ? 160 : 240) + 5 * line + place,
        deducted: (place + line) % 4 ? 0 : 10,
        hours: sorting ? 8 : 6.5,
      })),
    }
  })
  return { records }
}

/**
 * Deductions enter the sum as negative amounts. The first record gives 160 - 10 + 165 + 170 = 485.
 */
export const paid = ({ people }: WageRecord) =>
  sum(people.flatMap(({ wage, deducted }) => [wage, -deducted]))

export const wagesOf = (platform: Platform) => platform.keep(makeWages)
