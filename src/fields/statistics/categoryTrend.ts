import { dateText } from '@/common/period'
import { procedures, type Reply } from '@/common/requests'

/** The sales of one category on one day. */
export interface TrendPoint {
  日期: string
  金额: number | string
}
type CategoryTrend = Record<string, TrendPoint[] | null | undefined>

const shared = [
  '米面油粮',
  '休闲饮酒',
  '餐厨用品',
  '调料干货',
  '方便素食',
  '蛋品',
  '蔬菜豆品',
  '肉禽',
  '水果',
  '海产水产',
]
export const storeSeries = [...shared, '冻货调理', '加工调理', '牛奶烘焙', '日化洗护']
export const allStoresSeries = [...shared, '冻货调料', '加工调理']

/** The service answers the lists alone, numbered in the order of the series; a code only tells why there are none. */
export async function trendOfAll(path: string, series: readonly string[]) {
  const success = ({ code = 200 }: Partial<Reply>) => Number(code) === 200
  const answer = (await procedures.post(path, {}, { success })) as unknown as CategoryTrend
  return series.map((name, place) => ({ name, points: answer[`data${place + 1}`] ?? [] }))
}

/** Each point stands on its own day: a list may lack one that others have. */
export function trendOf(lists: { name: string; points: readonly TrendPoint[] }[]) {
  const days: string[] = []
  // In the service's order, which "12-31" and "01-01" don't tell: what only one list has goes before the day after it.
  for (const { points } of lists) {
    let next = days.length
    for (const { 日期 } of [...points].reverse()) {
      const place = days.indexOf(日期)
      if (place < 0) days.splice(next, 0, 日期)
      else next = place
    }
  }
  return {
    days,
    series: lists.map(({ name, points }) => ({
      name,
      data: days.map(day => {
        const point = points.find(({ 日期 }) => 日期 === day)
        return point ? Number(point.金额) : null
      }),
    })),
  }
}

/** One for each of the series. */
const color = [
  ...['#5070dd', '#b6d634', '#505372', '#ff994d', '#0ca8df', '#ffd10a', '#fb628b'],
  ...['#785db0', '#3fbe95', '#a5612a', '#c4161c', '#8d979c', '#0b5d1e', '#e29bd6'],
]

/** Names all lines, since whoever is sent the picture can't turn its pages: four fit into a row. */
export const legendHeight = (lines: number) => Math.ceil(lines / 4) * 22

export const lineChart = ({ days, series }: ReturnType<typeof trendOf>) => ({
  animation: false,
  color,
  grid: { top: 40 + legendHeight(series.length), right: 16, bottom: 28, left: 52 },
  legend: { top: 0 },
  tooltip: { trigger: 'axis' },
  xAxis: { type: 'category', data: days.map(day => dateText(day, 'MM-dd') || day) },
  yAxis: { type: 'value', name: '金额(元)', splitLine: { lineStyle: { type: 'dashed' } } },
  series: series.map(one => ({
    ...one,
    type: 'line',
    symbol: 'emptyCircle',
    connectNulls: true,
  })),
})
