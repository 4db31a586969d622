import type { Period } from '@/common/period'
import { dateText } from '@/common/period'
import { toldApart } from '@/common/toldApart'
import { type Column, numbering, quantity } from '@/components/reports/columns'
import { type Grouping, type Narrowed, type SalesGroup, salesBy } from './assumedCalls'

/* Many reports differ only in what the sales are added up by. */

/** What sales are added up by: `id` tells the groups apart, since names may occur twice. */
export const names = {
  day: { title: '日期', value: 'day', id: 'day', width: 96 },
  store: { title: '自助店', value: 'storeName', id: 'storeId', width: 100 },
  kind: { title: '类型', value: 'kind', id: 'kindId', width: 60 },
  merchant: { title: '商户', value: 'merchantName', id: 'merchantId', width: 110 },
  industry: { title: '行业', value: 'industryName', id: 'industryId', width: 80 },
  category: { title: '大类', value: 'categoryName', id: 'categoryId', width: 76 },
  goods: { title: '产品名称', value: 'goodsName', id: 'goodsId', width: 110 },
  order: { title: '订单号', value: 'order', id: 'order', width: 104 },
  clerk: { title: '收银员', value: 'clerk', id: 'clerk', width: 68 },
  member: { title: '会员', value: 'memberName', id: 'memberId', width: 80 },
  payment: { title: '支付方式', value: 'payment', id: 'paymentId', width: 80 },
  campaign: { title: '活动', value: 'campaign', id: 'campaign', width: 76 },
} as const satisfies Record<Grouping, Column<SalesGroup> & { id: keyof SalesGroup }>

/** More about the goods, the order or the member that a row is of. */
const notes = {
  memberNumber: { title: '会员号', value: 'memberId', width: 72, align: 'right' },
  spec: { title: '规格', value: 'spec', width: 68 },
  time: { title: '时间', value: ({ time }) => dateText(time, 'MM-dd HH:mm'), width: 96 },
} satisfies Record<string, Column<SalesGroup>>

const figure = { decimals: 2, sum: true, sortable: true } as const
const figures = {
  members: { ...figure, title: '会员数', value: 'members', width: 76, decimals: 0, sum: undefined },
  orders: { ...figure, title: '笔数', value: 'orders', width: 72, decimals: 0 },
  quantity: { ...figure, ...quantity, title: '数量', value: 'quantity', width: 84 },
  weight: { ...figure, ...quantity, title: '重量/斤', value: 'weight', width: 96 },
  amount: { ...figure, title: '销售额', value: 'amount', width: 104 },
  rebate: { ...figure, title: '返佣', value: 'rebate', width: 84 },
  cost: { ...figure, title: '成本', value: 'cost', width: 100 },
  profit: { ...figure, title: '盈亏', value: 'profit', width: 96 },
} satisfies Record<string, Column<SalesGroup>>

const all: Record<Shown, object> = { ...names, ...notes, ...figures }

export type Shown = Grouping | keyof typeof notes | keyof typeof figures

/** One row for each merchant. */
export async function salesByMerchant(period: Period, narrowed?: Narrowed) {
  const { data } = await salesBy(['merchant'], period, narrowed)
  return toldApart(data ?? [], 'merchantName', 'merchantId')
}

/** One payment may be for goods of several merchants or industries: their counts don't add up. */
const shared: Shown[] = ['merchant', 'industry', 'category', 'goods']

export const salesGroupColumn = <Row extends SalesGroup = SalesGroup>(name: Shown) =>
  all[name] as Column<Row>

/** `open` names the columns whose cells lead on. */
export const salesGroupColumns = (
  shown: Shown[],
  open: Partial<Record<Shown, (row: SalesGroup) => unknown>> = {},
): Column<SalesGroup>[] => [
  numbering,
  ...shown.map((name, place) => ({
    ...salesGroupColumn(name),
    fixed: !place,
    open: open[name],
    ...(name === 'orders' && shown.some(one => shared.includes(one)) && { sum: undefined }),
  })),
]
