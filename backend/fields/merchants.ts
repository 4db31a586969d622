/*
 * Keeps a generated set of merchant applications in memory and answers requests to list, count,
 * confirm and delete them. The lists and the counts go through the same industry filter, and both
 * use the groups in states, so a tab's number fits its rows. Deleting replaces the array, while
 * confirming changes rows in place.
 */
import type { Platform } from '../platform'
import { refuse } from '../platform'

/**
 * Stands outside the function, so industries added by savaHanye are kept for later calls of it as
 * well.
 */
const industries = [
  { name: '生鲜', tradeId: 1 },
  { name: '餐饮', tradeId: 2 },
  { name: '酒店', tradeId: 3 },
  { name: '家政', tradeId: 4 },
  { name: '打车', tradeId: 67 },
  { name: '桶装水', tradeId: 70 },
]

/**
 * Name, industry, status and address. The industry must be spelled as in industries, because rows
 * are filtered by that name.
 */
const applicants: [string, string, string, string][] = [
  ['老周鲜肉铺', '生鲜', '待处理', '雨花区洞井市场 A12'],
  ['青禾蔬菜', '生鲜', '待确认', '芙蓉区马王堆 3 栋'],
  ['湘江水站', '桶装水', '通过', '天心区书院路 88 号'],
  ['刘姐早餐店', '餐饮', '拒绝', '岳麓区麓谷街道 16 号'],
  ['罗师傅', '打车', '待处理', ''],
  ['春晖酒店', '酒店', '草稿箱', '开福区湘雅路 21 号'],
  ['洁万家家政', '家政', '待确认', '雨花区曙光中路 9 号'],
]

/**
 * The order matters: a group's position plus one is its statusId, and merchantList finds the group
 * by it.
 */
const states: Record<string, string[]> = {
  审核中: ['待处理', '待确认'],
  已审核: ['通过', '拒绝', '未通过'],
  待完善: ['草稿箱'],
}

export default function merchants(platform: Platform) {
  // Repeats the seven applicants up to 26 rows, numbering the repeats: index 7 becomes "老周鲜肉铺 8
  // 店".
  let applications = Array.from({ length: 26 }, (_, index) => {
    const [merchantName, tradeName, status, address] = applicants[index % applicants.length]!
    // Runs from 21 down to 02 and starts over at index 20. The padding keeps the text order equal
    // to the order in time.
    const day = String(21 - (index % 20)).padStart(2, '0')
    return {
      merchantId: 3001 + index,
      merchantName: index < applicants.length ? merchantName : `${merchantName} ${index + 1} 店`,
      tradeName,
      status,
      address,
      cityName: tradeName === '打车' ? '长沙市' : undefined,
      types: '招商',
      submitter: '彭宇',
      submitTime: `2026-12-${day} 09:${10 + index}:00`,
    }
  })
  // No tradeId lets every row through; an unknown one matches none.
  const ofIndustry = ({ tradeId }: Record<string, string>) => {
    const name = industries.find(industry => String(industry.tradeId) === tradeId)?.name
    return applications.filter(({ tradeName }) => !tradeId || tradeName === name)
  }
  const chosen = (ids: string) => {
    const list = String(ids).split(',').map(Number)
    return applications.filter(({ merchantId }) => list.includes(merchantId))
  }

  platform.on('allOrder/allTradeList', () => industries)
  platform.on('merchant/merchantStatusList', ({ data }) => [
    { status: '全部', statusId: '', num: ofIndustry(data).length },
    ...Object.entries(states).map(([status, covers], index) => ({
      status,
      statusId: index + 1,
      num: ofIndustry(data).filter(row => covers.includes(row.status)).length,
    })),
  ])
  platform.on('merchant/merchantList', ({ data }) => {
    // The tab for everything sends an empty statusId, which gives position -1 and so no group to
    // filter by.
    const covers = Object.values(states)[Number(data.statusId) - 1]
    const rows = ofIndustry(data)
      .filter(row => !covers || covers.includes(row.status))
      .filter(row => `${row.merchantName}${row.submitter}`.includes(data.keyword))
      .sort((one, other) => one.submitTime.localeCompare(other.submitTime))
    if (Number(data.submitTimeSort) === 2) rows.reverse()
    // Pages count from 1: page 2 of 10 takes rows 10 to 19.
    return rows.slice((data.pageNum - 1) * data.pageSize, data.pageNum * data.pageSize)
  })
  platform.on('merchant/ratioConfirm', ({ data }) => {
    const waiting = chosen(data.merchantIds).filter(({ status }) => status === '待确认')
    if (!waiting.length) refuse('所选商户无需确认')
    for (const row of waiting) row.status = '待处理'
  })
  platform.on('merchant/deleteReject', ({ data }) => {
    const gone = chosen(data.merchantIds)
    applications = applications.filter(row => !gone.includes(row))
  })

  platform.on('offline/GetAllIndustryCategory', () => [
    { lbId: 1, lbName: '食品生鲜' },
    { lbId: 2, lbName: '生活服务' },
    { lbId: 3, lbName: '出行住宿' },
  ])
  platform.on('offline/savaHanye', ({ data }) => {
    if (industries.some(({ name }) => name === data.hyName)) refuse('该行业已存在')
    // With six industries the next id is 106; it stays unique because none are removed.
    industries.push({ name: data.hyName, tradeId: 100 + industries.length })
  })
}
