/** Campaigns as goods lists name them. */
const tags: Record<string, string> = {
  新人特惠: '新人特惠',
  限时秒抢: '限时秒抢',
  直降价格: '直降价格',
  爆品出击: '爆品',
  打折商品: '打折',
  预售产品: '预售',
}
export const activityTag = (hdname?: string | null) => tags[hdname ?? '']
