import { dial } from '@/common/dial'
import type { Period } from '@/common/period'
import type { Reply } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import type { Column } from '@/components/reports/columns'
import { choice, type Entry } from '@/components/reports/reportFilters'
import { type Group, groupsOf, salesBy } from './assumedCalls'
import { names, type Shown, salesGroupColumns } from './groupedSales'

/*
 * Reports that lead down from level to level, each of which adds up the same records by something else:
 * by store, then by merchant, by member…
 */

/** By what a level adds up: its title, the field that narrows down the next level, and the one shown. */
export const levels = {
  day: names.day,
  store: names.store,
  merchant: names.merchant,
  goods: names.goods,
  order: names.order,
  member: names.member,
  clerk: { ...names.clerk, title: '店员' },
  coupon: { title: '券名称', value: 'couponName', width: 100, id: 'couponId' },
  issuer: { title: '发券人', value: 'issuerName', width: 100, id: 'issuerId' },
  issue: { title: '发券时间', value: 'time', width: 100, id: 'issueId' },
} as const satisfies Record<
  string,
  { value: keyof Group; id: keyof Group; [more: string]: unknown }
>
export type Level = keyof typeof levels

/** What the rows of a level answer. */
export interface Asked {
  period: Period
  /** What was chosen of each filter. */
  entries: Record<string, Entry | undefined>
}

interface Subject {
  load(by: Level, period: Period, narrowed: object): Promise<Reply<Group[] | null>>
  /** What follows the name of each row. */
  columns(by: Level): Column<Group>[]
}

const count = { width: 76, decimals: 0, sortable: true, sum: true } as const
const price = { width: 90, decimals: 2, sortable: true, sum: true } as const

const purchaseFigures: Partial<Record<Level, Shown[]>> = {
  // Members may share a name.
  member: ['memberNumber', 'orders', 'amount'],
  order: ['time', 'store', 'quantity', 'amount'],
  goods: ['spec', 'quantity', 'amount'],
}
/** What members have bought in the self-service stores. */
const purchases: Subject = {
  load: (by, period, narrowed) =>
    salesBy(by === 'order' ? ['order', 'store'] : [by as keyof typeof names], period, {
      inStores: true,
      ofMembers: true,
      ...narrowed,
    }),
  columns: by =>
    salesGroupColumns([
      by as Shown,
      ...(purchaseFigures[by] ?? (['members', 'orders', 'amount'] as const)),
    ]).slice(2) as Column<Group>[],
}

const phone: Column<Group> = {
  title: '联系方式',
  value: 'telephone',
  width: 104,
  open: ({ telephone }) => dial(telephone, '没有联系电话'),
}
const fee: Column<Group> = { title: '会员费', value: 'fee', ...price }
/** The members that stores and merchants have won. */
const recruits: Subject = {
  load: groupsOf('recruits'),
  columns: by =>
    by === 'member'
      ? [
          { title: '会员号', value: 'memberId', width: 72, align: 'right' },
          { title: '开通情况', value: 'kind', width: 76 },
          { title: '会员时间', value: 'joined', width: 100 },
          { title: '自助店', value: 'storeName', width: 100 },
          { title: '店员', value: 'clerk', width: 60 },
          fee,
          phone,
        ]
      : [
          { title: '会员数', value: 'members', ...count },
          {
            title: '新开',
            value: ({ members = 0, renewed = 0 }) => members - renewed,
            ...count,
            width: 64,
          },
          { title: '续费', value: 'renewed', ...count, width: 64 },
          fee,
        ],
}

/** The coupons that sales staff have handed out. */
const coupons: Subject = {
  load: groupsOf('coupons'),
  columns: by =>
    by === 'issue'
      ? [
          { title: '发券人', value: 'issuerName', width: 72 },
          { title: '客户', value: 'memberName', width: 80 },
          { title: '券名称', value: 'couponName', width: 100 },
          { title: '金额', value: 'amount', ...price, width: 76 },
          { title: '状态', value: 'kind', width: 64 },
        ]
      : [
          { title: '发券张数', value: 'coupons', ...count, width: 88 },
          { title: '发券金额', value: 'amount', ...price },
          { title: '用券张数', value: 'used', ...count, width: 88 },
          { title: '用券金额', value: 'saved', ...price },
        ],
}

/** What promoters earn by the orders at the merchants that they recommend. */
const rewards: Subject = {
  load: groupsOf('rewards'),
  columns: () => [
    { title: '订单数', value: 'orders', ...count },
    { title: '交易额', value: 'amount', ...price },
    { title: '推荐奖励', value: 'reward', ...price },
  ],
}

/** The merchants that promoters have brought to the platform. */
const merchants: Subject = {
  load: groupsOf('merchants'),
  columns: () => [
    { title: '行业', value: 'industryName', width: 72 },
    { title: '状态', value: 'kind', width: 68 },
    { title: '申请日期', value: 'day', width: 92 },
    phone,
  ],
}

export const subjects = { purchases, recruits, coupons, rewards, merchants }

/** One of the groups that there are, or all. */
export const groupChoice = (
  of: keyof typeof subjects,
  by: Level,
  title: string,
  chosen?: { id: string; text: string },
) =>
  choice('id', {
    title,
    chosen,
    text: 'text',
    async find() {
      const { data } = await subjects[of].load(by, ['', ''], {})
      const { id, value } = levels[by]
      const entries = toldApart(data ?? [], value, id).map(group => ({
        id: group[id],
        text: group[value],
      }))
      // Who joined without a clerk belongs to none.
      return [{ id: '', text: '全部' }, ...entries.filter(one => one.id)]
    },
  })
