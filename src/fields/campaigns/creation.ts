import { type Amount, divide, minus, money, round, sum, times } from '@/common/amount'
import { dateText, toDate } from '@/common/period'

/** A goods of a merchant with its specs, as the picker lists it. */
export interface OfferedGoods {
  shid: number | string
  mcname: string
  img?: string
  list: OfferedSpec[] | null
}
export interface OfferedSpec {
  cphtid: number
  guige?: string
  /** The regular price and the members'. */
  spjg: Amount
  smzj: Amount
  kucun?: number
}
export interface PickedGoods {
  item: OfferedGoods
  item2: OfferedSpec
}

type Typed = string | number

/** A promoted spec, or a rule; which fields it has follows from the campaign's type. */
export interface CampaignRow {
  商品?: PickedGoods
  价格?: Typed
  活动总价?: string
  便宜?: Typed
  满?: Typed
  减?: Typed
  /** A big class. */
  使用范围?: Typed
  开启限购?: boolean
  每人限购?: number
  每人限赠?: number
  赠品总量?: number
  过期时间?: string
  发货时间?: string
  拼团人数?: number
  商品总量?: number
}

interface CampaignKind {
  /** Above the rows, and on the button that adds one. */
  title: string
  add_text: string
  row?: () => CampaignRow
  /** Its rows are rules, not goods. */
  rules?: true
  /** Only goods that expire within so many days are offered. */
  linqi_day?: number
}

const goods = { title: '商品', add_text: '选择商品' }
const rules = { title: '规则', add_text: '添加规则', rules: true } as const
const priced = () => ({ 价格: '', 便宜: '', 开启限购: false, 每人限购: 1 })

/** What differs from type to type. */
const kinds: Record<string, CampaignKind> = {
  新人特惠: { ...goods, row: priced },
  限时秒抢: { ...goods, row: priced },
  满减优惠: { ...rules, row: () => ({ 满: '', 减: '', 使用范围: '' }) },
  直降价格: { ...goods, row: priced },
  爆品出击: { ...goods, row: priced },
  下满赠物: {
    title: '赠品',
    add_text: '选择赠品',
    row: () => ({
      满: '',
      开启限购: false,
      每人限赠: 1,
      赠品总量: 100,
      过期时间: dateText(new Date(), 'yyyy-MM-dd HH:mm:ss'),
    }),
  },
  打折商品: { ...goods, row: () => ({}) },
  领券红包: { ...rules, row: () => ({ 满: '', 减: '' }) },
  预售产品: { ...goods, row: () => ({ ...priced(), 发货时间: '' }) },
  拼团产品: { ...goods, row: () => ({ ...priced(), 拼团人数: 2 }) },
  几元专区: {
    ...goods,
    row: () => ({ 活动总价: '', 便宜: '', 开启限购: false, 每人限购: 1 }),
  },
  临期活动: { ...goods, row: () => ({ ...priced(), 商品总量: 999 }), linqi_day: 45 },
  套餐专区: { ...goods, row: () => ({ 价格: '', 便宜: '' }) },
}
export const kindOf = (name = ''): CampaignKind => kinds[name] ?? goods
/** Packs for members have a form of their own. */
export const isGiftPack = (name?: string | null) => Boolean(name?.includes('礼包'))

export interface CampaignForm {
  活动时间: [start: string, end: string]
  秒抢时间段: Typed
  打折: string
  券红包个数: string
  满: string
  减: string
  /** 30040 between two amounts, any other one fixed amount. */
  红包类型: number
  最低金额: string
  最高金额: string
  单个金额: string
  券有效时间: string
  套餐名称: string
  使用范围: Typed
  商品品类: Typed
}
export const RANGE = 30040
export const newForm = (): CampaignForm => ({
  活动时间: ['', ''],
  秒抢时间段: '',
  打折: '',
  券红包个数: '',
  满: '',
  减: '',
  红包类型: 30039,
  最低金额: '',
  最高金额: '',
  单个金额: '',
  券有效时间: '',
  套餐名称: '',
  使用范围: '',
  商品品类: '',
})

/** What is asked of a type beside its time. */
const ownFields: Record<string, (form: CampaignForm) => (keyof CampaignForm)[]> = {
  限时秒抢: () => ['秒抢时间段'],
  打折商品: () => ['打折'],
  套餐专区: () => ['套餐名称'],
  领券红包: ({ 红包类型 }) => [
    ...(['券红包个数', '满', '减', '红包类型', '券有效时间', '使用范围', '商品品类'] as const),
    ...(红包类型 === RANGE ? (['最低金额', '最高金额'] as const) : (['单个金额'] as const)),
  ],
}
/** The form as the chosen type has it: what was typed for another one must not be published unseen. */
export function formOf(type: string, form: CampaignForm): CampaignForm {
  const own = (ownFields[type]?.(form) ?? []).map(field => [field, form[field]])
  return { ...newForm(), 活动时间: form.活动时间, ...Object.fromEntries(own) }
}

/** Whole days, at least one; an empty text while no time is chosen. */
export function duration([start, end]: CampaignForm['活动时间']) {
  if (!start || !end) return ''
  const days = (toDate(end).getTime() - toDate(start).getTime()) / 86_400_000
  return Math.max(1, Math.floor(days))
}

/**
 * The rows that go along to another type: goods that it takes, or rules, with what its rows also have. `lost`
 * names what was typed or picked and doesn't.
 */
export function rowsFor(name: string | undefined, from: string | undefined, rows: CampaignRow[]) {
  const kind = kindOf(name)
  const start: CampaignRow = kindOf(from).row?.() ?? {}
  const fits = ({ 商品 }: CampaignRow) =>
    kind.row &&
    !kind.linqi_day &&
    Boolean(商品) !== Boolean(kind.rules) &&
    !(商品 && '价格' in kind.row() && isTooCheap(商品))
  const kept = rows.filter(fits)
  const fields: CampaignRow = { 商品: undefined, ...kind.row?.() }
  /** 便宜 follows from the price. */
  const entries = (row: CampaignRow) => Object.entries(row).filter(([key]) => key !== '便宜')
  // A gift's end starts as the moment when it was picked, which is over by now.
  const isTyped = ([key, value]: [string, unknown]) =>
    key === '过期时间'
      ? String(value) > String(start[key])
      : value !== start[key as keyof CampaignRow]
  const typed = kept.flatMap(entries).filter(entry => !(entry[0] in fields) && isTyped(entry))
  const dropped = rows.length - kept.length
  return {
    rows: kept.map((row): CampaignRow => {
      const own = entries(row).filter(([key]) => key in fields)
      return { ...kind.row!(), ...Object.fromEntries(own) }
    }),
    lost: [
      ...(dropped ? [`${dropped}个${kindOf(from).title}`] : []),
      ...new Set(typed.map(([key]) => key)),
    ],
  }
}

export const hasSpec = (rows: readonly CampaignRow[], cphtid: number) =>
  rows.some(row => row.商品?.item2.cphtid === cphtid)

/** A campaign is at least so much cheaper than the members' price. */
const LEAST_OFF = '0.2'
/** Some records lack the members' price: it limits nothing then. */
const mostOf = (smzj: Amount) => Number(smzj) || Number.POSITIVE_INFINITY
/** No price is left for goods that cost members no more than that. */
export const isTooCheap = ({ item2 }: PickedGoods) => mostOf(item2.smzj) <= Number(LEAST_OFF)
export const isTooDear = (total: Typed, smzj: Amount) => Number(total) > mostOf(smzj)

/** What a typed price counts as: never more than the members' price allows. */
export function activityPrice(typed: Typed, smzj: Amount) {
  if (typed === '') return ''
  if (!Number(smzj)) return String(typed)
  const price = Number(typed) >= 0 && Number(typed) <= Number(smzj) ? Number(typed) : Number(smzj)
  const most = minus(smzj, LEAST_OFF)
  return price > most ? money(most, 3) : String(price)
}

/** Corrects the price of a row, and answers whether it is another one now. */
export function settlePrice(row: CampaignRow) {
  if (!row.商品) return false
  const { smzj, spjg } = row.商品.item2
  if (row.活动总价) {
    // A total that members no longer pay is chosen anew.
    if (isTooDear(row.活动总价, smzj)) row.活动总价 = ''
    row.便宜 = row.活动总价 && money(minus(spjg, row.活动总价))
  }
  if (row.价格 === undefined) return false
  const typed = row.价格
  const counted = activityPrice(typed, smzj)
  // "12." is on its way to 12.5.
  if (counted === '' || Number(counted) !== Number(typed)) row.价格 = counted
  row.便宜 = row.价格 === '' ? '' : money(minus(spjg, row.价格))
  return Number(row.价格) !== Number(typed)
}
/** Whoever publishes right after typing publishes that price, and none that they have not seen. */
export const settlePrices = (rows: readonly CampaignRow[]) =>
  rows.filter(settlePrice).length > 0 && '活动价至少比会员价低0.2元，已更正，请核对'

/** The price that a card shows in red; gifts have none. */
export function shownPrice(row: CampaignRow, type?: string, discount?: Typed) {
  if (type === '打折商品') {
    const smzj = row.商品?.item2.smzj
    if (!Number(discount)) return '请设置'
    return Number(smzj) ? money(divide(times(smzj, discount), 10)) : '—'
  }
  if (row.价格) return money(row.价格)
  if (row.价格 === undefined && row.活动总价 === undefined) return ''
  return row.活动总价 ? money(row.活动总价) : '请设置'
}

/** What the goods of a package come to: at regular prices and in the package. */
export function packageTotals(rows: readonly CampaignRow[]) {
  const sold = rows.filter(row => row.商品)
  return {
    yuanjia: round(sum(sold.map(row => row.商品!.item2.spjg)), 3),
    huodongjia: round(sum(sold.map(row => row.价格)), 3),
  }
}
