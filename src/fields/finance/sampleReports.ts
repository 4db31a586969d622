/*
 * Describes reports as plain data: a title, the controls above, and either a table or a list of
 * counts. Nothing here is loaded or computed from real figures. Pieces that several reports share
 * are defined once and spread into the entries, and sampleReport hands out an entry by its key.
 * The type of the names is derived from those keys, so adding an entry is enough to make its name
 * valid.
 */
import { markets, rival } from '@/common/config'

/** A field or a button of a report that no service feeds yet; none of them does anything. */
type Control =
  | { label?: string; hint?: string; value?: string; icon?: 'arrow-down' | 'calendar-o' }
  | { buttons: string[]; chosen?: string }

/**
 * Only title and controls are required, so whatever draws a report must cope without the rest:
 * shanghuxiaoshoue has an empty list of controls and no headings at all.
 */
export interface SampleReport {
  title: string
  controls: Control[]
  headings?: string[]
  /** Signs of the bar above the table. */
  icons?: string[]
  /** Cells of the first row, which stands for the sums. */
  sums?: string[]
  /**
   * May be larger than the number of blocks: shucaifenxibaobiao has 8 rows for four blocks, two of
   * which are empty text.
   */
  rows?: number
  /** What stands in the first column, where rows belong together. */
  blocks?: string[]
  /** How many rows at the end are marked. */
  marked?: number
  /** Sample counts in place of a table. */
  counts?: string[]
}

/**
 * A fixed day keeps the samples the same whatever the clock says. It also stands in a heading of
 * shanghuyunshuliebiao.
 */
const DAY = '2026-01-01'
/**
 * The same object stands twice in many lists, as start and end, so a control can't be told from
 * its neighbour by identity, and changing one would change all.
 */
const date: Control = { hint: '请选择日期', icon: 'calendar-o' }
const fixedDate: Control = { ...date, value: DAY }
/**
 * Without a value only the label and the arrow are given: pick('大类') is an open choice, while
 * pick('地区', '示例城市') shows one already made.
 */
const pick = (label: string, value?: string): Control => ({ label, value, icon: 'arrow-down' })
/**
 * Spread into entries that name no headings of their own. Being spread last, it would replace any
 * that stood before it. One cell of sums serves four headings, so the two lists may differ in
 * length.
 */
const table = { headings: ['序号', '名称', '数量', '金额'], sums: ['合计'] }
const staff = ['全部', '示例员工甲', '示例员工乙']
/**
 * Shared by the two reports on promotion, which differ in their title and buttons only.
 */
const performance = {
  icons: ['video-o', 'printer', 'description', 'warning-o'],
  headings: ['姓名', '日期', '新开数', '复购数字', '新开金额'],
}

/**
 * The keys are the names that callers pass, so renaming one breaks them. Some differ by a single
 * letter, such as shanghuxiaoshou and shanghuxiaoshoue, and are separate reports.
 */
const sampleReports = {
  chaxunbaoguo: { title: '包裹查询', controls: [{ buttons: ['查询', '导出'] }], ...table },
  duibishuju: {
    title: '对比数据',
    controls: [
      { buttons: ['全部0', '企业0', '家庭0'], chosen: '企业0' },
      { buttons: ['等级详情', '刷新'] },
    ],
    ...table,
  },
  gongyingshangguanli: {
    title: '供应商管理',
    controls: [
      pick('大类'),
      pick('小类'),
      { label: '商户名称:', hint: '请输入商品名称' },
      { buttons: ['查询', '导出', '查看全部统计'] },
    ],
    ...table,
  },
  kesufenxi: {
    title: '客诉分析',
    controls: [
      date,
      date,
      { buttons: ['查询', '导出', '查看汇总', '产品客诉'] },
      { buttons: ['客诉汇总', '商户客诉', '客诉类型'] },
    ],
    ...table,
  },
  pingleiwuliubi: {
    title: '品类物流比',
    controls: [{ buttons: ['查看图标'] }, date, date, { buttons: ['上一天', '下一天', '查询'] }],
    ...table,
  },
  chanpingtongji: {
    title: '产品统计',
    controls: [pick('地区', '示例城市'), pick('上架状态:', '上架'), { buttons: ['查询', '导出'] }],
    headings: ['序号', '大类', '产品统计', '操作'],
    sums: ['合计'],
  },
  ranliaoxiadan: {
    title: '配送时间下单报表',
    controls: [
      fixedDate,
      fixedDate,
      { label: '商户名称:', hint: '请输入商品名称' },
      { buttons: ['查询', '导出'] },
    ],
    headings: ['序号', '配送时间', '产品', '客户', '金额'],
    sums: ['合计'],
  },
  youhuijuanlingqu: {
    title: '优惠券领取',
    controls: [date, date, { buttons: ['查询'] }],
    headings: ['序号', '客户名称', '今日是否下单', '今日是否抵达', '昨日是否下单'],
    sums: ['0'],
    rows: 4,
  },
  shanghuxiaoshou: {
    title: '商户楼层销售',
    controls: [
      fixedDate,
      fixedDate,
      { ...pick('大类:'), hint: '请选择' },
      { label: '商户:', hint: '请输入商户名称' },
      { buttons: ['全部', '一层', '二层', '三层', '四层', '五层'] },
      { buttons: ['上一天', '下一天', '销售总额', '查询', '导出'] },
    ],
    headings: ['序号', '供应商', '销售额', '重量(斤)'],
    sums: ['合计', '', '100.00', '50.00'],
    rows: 4,
  },
  shanghuxiaoshoue: { title: '商户销售额', controls: [] },
  shanghuyunshuliebiao: {
    title: '商户运输列表',
    controls: [
      fixedDate,
      { buttons: markets },
      { buttons: ['上一天', '下一天', '查询', '导出'] },
      { buttons: ['运输总汇'] },
      { label: '今日包裹个数:', value: '100个' },
    ],
    icons: ['printer', 'description'],
    headings: ['序号', '商户', `${DAY} ↕`, '当日 ↕'],
  },
  shangpingdiaojia: {
    title: '商品调价',
    controls: [pick('客户'), pick('大类'), pick('上架'), {}, date, date, { buttons: ['查询'] }],
  },
  shanghujingzhenfenlei: {
    title: '商户竞争分类',
    controls: [{ buttons: ['商户类型', '竞争分类', '查询', '导出'] }],
    headings: ['序号', '在线竞争', `参考${rival}`, '总计'],
    rows: 4,
  },
  shucaifenxibaobiao: {
    title: '蔬菜销售分析',
    controls: [{ label: '时间:' }, { label: '—' }, { buttons: ['搜索'] }],
    headings: ['摘要', '', '日期', '占比'],
    blocks: ['总体情况', '', '', '买蔬菜客单区间'],
    rows: 8,
    marked: 2,
  },
  xiaoleixiaoshoueanyue: {
    title: '按月销售额',
    controls: [{ buttons: markets }, date, date],
    headings: ['序号', '日期', '销售额', '服务费', '占比'],
    sums: ['合计'],
  },
  xuanchuanjixiao: {
    title: '宣传绩效',
    controls: [
      { label: '时间:' },
      { label: '—' },
      { buttons: ['搜索'] },
      { buttons: ['汇总', '明细', '在职', '离职'] },
      { buttons: ['按天汇总', '按月汇总'] },
      { buttons: staff },
    ],
    ...performance,
  },
  xuanchuantuiguanghuodong: {
    title: '宣传推广活动',
    controls: [
      { label: '时间:' },
      { label: '—' },
      { buttons: ['搜索'] },
      { buttons: ['复购增长', '下单金额'] },
      { buttons: staff },
    ],
    ...performance,
  },
  yimoyiyangbaobiao: {
    title: '客诉汇总',
    controls: [
      fixedDate,
      fixedDate,
      ...['问题类型:', '处理方式:', '产品大类:', '餐馆名称:'].map(label => pick(label, '客户')),
      { buttons: ['查询', '导出', '客诉汇总', '客诉率'] },
    ],
    counts: [
      '客诉总数:',
      '未有图片:',
      '退款补差:',
      '少称包裹:',
      '下错订单:',
      '品质不好:',
      '少发包裹:',
      '缺货未发:',
    ].map(label => `${label}1条`),
  },
} satisfies Record<string, SampleReport>

/**
 * A union of the exact keys. It depends on satisfies above, which checks the entries but keeps
 * their keys, where a type annotation with Record would widen every name to string.
 */
export type SampleReportName = keyof typeof sampleReports
/**
 * The wider return type lets callers read optional fields such as sums on any entry. The entry
 * itself is returned, not a copy, so it must not be changed.
 */
export const sampleReport = (name: SampleReportName): SampleReport => sampleReports[name]
