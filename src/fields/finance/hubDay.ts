/** What a merchant sold on one day and gets for it, as the list of plans tells. */
export interface PlanRow {
  planId: number
  riQi?: string
  jsname: string
  jsType: string
  sale_amount: number
  bzj: number
  sxf: number
  kkJe: number
  settled_amount: number
}

export const dateOf = ({ riQi }: PlanRow) => String(riQi ?? '').slice(0, 10)

/** One column of the merchant's hub, in the order in which it is drawn. */
export interface HubDay {
  rq: string
  khNums?: number
  bgNums?: number
  zzl?: number
  vlms?: string
  sjps?: string
  xsje: number
  shje: number
  btje?: number
  wxsx: number
  jsje: number
  jszt: string
  /** The plan that settles the day. */
  jhId: number
}

export const dayOf = (plan: PlanRow): HubDay => ({
  rq: dateOf(plan),
  xsje: plan.sale_amount,
  shje: plan.kkJe,
  wxsx: plan.sxf,
  jsje: plan.settled_amount,
  jszt: plan.jsType,
  jhId: plan.planId,
})

interface HubFigure {
  key: keyof HubDay
  title: string
  look?: 'success' | 'failure' | 'link'
  /** The summary that shows what is behind the figure, by day or by plan. */
  page?: string
}

export const hubFigures: HubFigure[] = [
  { key: 'khNums', title: '客户数' },
  { key: 'bgNums', title: '包裹数', page: 'BaoGuoShu' },
  { key: 'zzl', title: '总重量' },
  { key: 'vlms', title: '平台已收/未收', page: 'VLMShou' },
  { key: 'sjps', title: '司机已点/未点', page: 'SiJiPeiSong' },
  { key: 'xsje', title: '销售额' },
  { key: 'shje', title: '售后', look: 'link' },
  { key: 'btje', title: '补贴', look: 'success' },
  { key: 'wxsx', title: '微信手续费' },
  { key: 'jsje', title: '结算金额', page: 'JieSuanxx' },
  { key: 'jszt', title: '结算状态', look: 'failure' },
]
