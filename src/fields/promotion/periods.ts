import {
  dateText,
  daysBack,
  monthOf,
  type Period,
  shiftDays,
  shiftMonths,
  shiftPeriod,
  toDate,
  today,
} from '@/common/period'

/*
 * The days that promotion screens ask for. Each service takes them written in a way of its own, some
 * of them without a leading zero, and gets them so.
 */

const written = ([start, end]: Period, pattern: string): Period => [
  dateText(start, pattern),
  dateText(end, pattern),
]

/** Of the fee records and of what members share, by code. */
export function sharePeriod(code: number): Period {
  if (code === 1) return daysBack(0)
  // The day a week ago belongs to it.
  if (code === 3) return daysBack(7)
  if (code === 4) return written(monthOf(today()), 'yyyy-M-dd')
  return ['', '']
}

/** What a screen offers to choose from, beside days of the user's own. */
export interface Span {
  text: string
  period(): Period
}
const shareCodes = { 0: '总', 1: '今日', 3: '近7天', 4: '本月' }
export const shareSpans: Span[] = Object.entries(shareCodes).map(([code, text]) => ({
  text,
  period: () => sharePeriod(Number(code)),
}))

export const dashboardSpans = (panel = false): Span[] =>
  ['全部', '今日', '昨日', '本周', '本月'].map((text, tab) => ({
    text,
    period: () => dashboardPeriod(tab, panel),
  }))
/** By the place of its tab. The page and the panel write a month each in their own way. */
export function dashboardPeriod(tab: number, panel = false): Period {
  if (tab === 1) return written(daysBack(0), 'yyyy-MM-d')
  if (tab === 2) return written(shiftPeriod(daysBack(0), -1), 'yyyy-MM-d')
  if (tab === 3) return weekOfPlatform()
  if (tab === 4) return written(monthOf(today()), panel ? 'yyyy-M-dd' : 'yyyy-MM-d')
  return ['', '']
}

/** Monday to Sunday, by the platform's own calendar at UTC+8. */
function weekOfPlatform(): Period {
  const day = new Date(Date.now() + 8 * 3_600_000).toISOString().slice(0, 10)
  const monday = shiftDays(day, -((toDate(day).getDay() + 6) % 7))
  return [monday, shiftDays(monday, 6)]
}

/** What speaks against a first and a last day that the user has chosen. */
export function spanProblem(start: string, end: string, years: number) {
  if (!start) return '选择开始时间'
  if (!end) return '选择结束时间'
  if (start > end) return '开始时间不能晚于结束时间'
  return end > shiftMonths(start, years * 12) && `查询跨度不能超过${years}年`
}

/** The days of the figures that lead here, or the last ones. */
export const daysIn = (
  { startTime, endTime }: Record<string, string | undefined>,
  back: number,
): Period => (startTime && endTime ? [startTime, endTime] : daysBack(back))
