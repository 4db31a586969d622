import { remark } from './feedback'

/** Says that the page which opens shows more than the figure that leads there: “全部商户”. */
export function tellWider(...all: unknown[]) {
  const wider = all.filter(Boolean)
  if (wider.length) remark(`这里显示${wider.join('、')}`, 4000)
}
