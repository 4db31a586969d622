import type { Amount } from '@/common/amount'

/** A day as the statistics send it, each with some of these. */
export interface ChartDay {
  time: string
  vip?: Amount
  shouyi?: Amount
  fishEgg?: Amount
  money?: Amount
  counts?: Amount
  number?: Amount
}
interface Line {
  name: string
  field: Exclude<keyof ChartDay, 'time'>
  /** Measured at the right, where other units stand. */
  second?: boolean
}

const frame = {
  color: ['#087a43', '#1f66c9', '#a45507'],
  legend: { top: 0, itemWidth: 16 },
  grid: { top: 36, right: 40, bottom: 24, left: 44 },
  tooltip: { trigger: 'axis' },
}

/** Figures day by day, in the order in which they come. */
export const trendChart = (days: readonly ChartDay[], lines: readonly Line[]) => ({
  ...frame,
  xAxis: { data: days.map(({ time }) => time) },
  yAxis: [{}, { splitLine: { show: false } }],
  series: lines.map(({ name, field, second }) => ({
    name,
    type: 'line',
    yAxisIndex: second ? 1 : 0,
    data: days.map(day => Number(day[field]) || 0),
  })),
})

/** The service sends the newest day first; the axis starts just below the oldest figure, or at a lower one. */
export function merchantChart(days: readonly ChartDay[]) {
  const fromOldest = [...days].reverse()
  const numbers = fromOldest.map(({ number }) => Number(number) || 0)
  const [first = 0] = numbers
  return {
    ...frame,
    xAxis: { data: fromOldest.map(({ time }) => time) },
    yAxis: { min: Math.min(first < 1 ? first : first - 1, ...numbers) },
    series: [{ name: '总数', type: 'line', data: numbers }],
  }
}
