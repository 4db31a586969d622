/** Days are texts such as "2026-01-31", as services take them, and all times are local. */

/** A date, a time in milliseconds, or a text such as "2026-01-31 08:30:00". */
export type Moment = Date | number | string

/** The first and the last day. */
export type Period = [start: string, end: string]

const DATE_TEXT = /^\d{4}-\d{1,2}(-\d{1,2})?([ T]\d{1,2}:\d{2}(:\d{2}(\.\d+)?)?)?$/

/**
 * Web views differ in what they make of a date text: some refuse it, some take it for UTC. A moment that is lacking is
 * no valid one, where `null` would be 1970.
 */
export function toDate(moment: Moment | null | undefined) {
  if (typeof moment !== 'string' || !DATE_TEXT.test(moment)) return new Date(moment ?? '')
  const [year, month, day = 1, ...time] = moment.split(/\D/).map(Number)
  const [hour = 0, minute = 0, second = 0] = time
  return new Date(year, month - 1, day, hour, minute, second)
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
const weekday = (date: Date) => '日一二三四五六'[date.getDay()]

const parts: Record<string, (date: Date) => string | number> = {
  yyyy: date => String(date.getFullYear()).padStart(4, '0'),
  M: date => date.getMonth() + 1,
  d: date => date.getDate(),
  MM: date => twoDigits(date.getMonth() + 1),
  dd: date => twoDigits(date.getDate()),
  HH: date => twoDigits(date.getHours()),
  mm: date => twoDigits(date.getMinutes()),
  ss: date => twoDigits(date.getSeconds()),
  EEE: date => `周${weekday(date)}`,
  EEEE: date => `星期${weekday(date)}`,
}

/**
 * Writes a moment by a pattern of yyyy, MM, dd, HH, mm and ss; M and d have no leading zero, EEE is
 * 周三 and EEEE 星期三. A moment that is missing or unreadable gives an empty text.
 */
export function dateText(moment: Moment | null | undefined, pattern = 'yyyy-MM-dd') {
  const date = toDate(moment || '')
  if (Number.isNaN(date.getTime())) return ''
  return pattern.replace(/yyyy|MM?|dd?|HH|mm|ss|EEEE?/g, part => String(parts[part]!(date)))
}

export const today = () => dateText(new Date())

/** When something was left undone, as a question says it: who reads 上次 thinks of today. */
export const lastTime = (moment?: Moment, recent = '上次') =>
  !moment || dateText(moment) === today() ? recent : dateText(moment, 'M月d日')

/** Goods are brought in the morning: from noon on, the next day's deliveries are at hand. */
export const deliveryDay = () => dateText(Date.now() + 12 * 3_600_000)

/** Work of the night belongs to the day on which it has begun, until the morning. */
export const nightDay = () => dateText(Date.now() - 5 * 3_600_000)

export function shiftDays(day: string, days: number) {
  const date = toDate(day)
  date.setDate(date.getDate() + days)
  return dateText(date)
}

/** The same day of another month, or its last day when that month is shorter. */
export function shiftMonths(day: string, months: number) {
  const date = toDate(day)
  const end = new Date(date.getFullYear(), date.getMonth() + months + 1, 0)
  end.setDate(Math.min(date.getDate(), end.getDate()))
  return dateText(end)
}

/** From so many days ago until today: 0 is today alone, 6 makes seven days. */
export const daysBack = (days: number): Period => [shiftDays(today(), -days), today()]

/** From the same day so many months ago until today. */
export const monthsBack = (months: number): Period => [shiftMonths(today(), -months), today()]

/** The whole month of a day. */
export function monthOf(day: string): Period {
  const first = `${day.slice(0, 7)}-01`
  return [first, shiftDays(shiftMonths(first, 1), -1)]
}

/**
 * A month of a year, as somebody has chosen it after `before`: 12月 in January is the last one, and whoever goes on to a
 * year in which the month is still to come sees all of that year.
 */
export function pastMonth<Chosen extends Record<string, number | string>>(
  chosen: Chosen,
  before: Chosen,
): Chosen {
  const { year, month } = chosen
  if (!month || dateText(`${year}-${month}`, 'yyyy-MM') <= today().slice(0, 7)) return chosen
  const isTapped = String(month) !== String(before.month)
  return { ...chosen, ...(isTapped ? { year: Number(year) - 1 } : { month: '' }) }
}

/**
 * The month. In its first week the last one of the month before belongs to it, whose goods may still be on the way:
 * all of it, as lists are read anew whenever their period changes.
 */
export function monthAtWork(): Period {
  const [first, last] = monthOf(today())
  return [today() < shiftDays(first, 7) ? shiftDays(first, -7) : first, last]
}

/** Both ends moved alike: `shiftPeriod(daysBack(0), -1)` is yesterday. */
export const shiftPeriod = ([start, end]: Period, days: number): Period => [
  shiftDays(start, days),
  shiftDays(end, days),
]

/**
 * One day or two; the year is left out while it is the present one, unless a whole year lies between them: the
 * period would seem to end in the year in which it began.
 */
export function periodText(period: Period) {
  const isLong = daysBetween(...period) >= 365
  return [...new Set(period.map(String))]
    .map(day => (!isLong && day.slice(0, 4) === today().slice(0, 4) ? day.slice(5) : day))
    .join(' 至 ')
}

/** With the first and the last second, for services that take times; an open end stays open. */
export const withTimes = ([start, end]: Period): Period => [
  start && `${start} 00:00:00`,
  end && `${end} 23:59:59`,
]

/** How many days one day lies after another. */
export const daysBetween = (from: string, to: string) =>
  Math.round((toDate(to).getTime() - toDate(from).getTime()) / 86_400_000)
