import type { Amount } from '@/common/amount'
import { minus } from '@/common/amount'
import { isYes } from '@/common/flags'
import { dearerThan } from '@/common/slips'
import { spaced } from '@/common/spaced'

/** What the list of a store's goods is asked for as long as nothing narrows it down. */
export const everyGoods = {
  dlid: '',
  xlid: '',
  keyWord: '',
  riqi: '',
  statusId: -1,
  sfXinzeng: 101,
  sfSuoding: -1,
  sfKanGuoye: -1,
  sfKanButie: 101,
  sfKanml: 101,
  sfKantj: 101,
  sfKanBaopin: 101,
  fwfSuodingState: 101,
  btSuodingState: 101,
  byfSuodingState: 101,
  butieShenheState: -1,
  byfIsKong: 101,
  fwfIsKong: 101,
}

/** The terms on which one store sells one goods, whichever service has answered. */
export interface Terms {
  /** The store's own id of the goods, and the supplier's of the spec. */
  id: string | number
  cphtid: string | number
  cpid: string | number
  merchantId?: string | number
  /** What is saved late belongs there, whichever store is shown by then. */
  storeId?: string | number
  title: string
  spec: string
  stock?: Amount
  member: Amount
  regular: Amount
  settlement: Amount
  /** What the store owes the merchant for a piece now, its subsidy taken off. */
  settledNow: Amount
  fee: Amount
  feeRatio?: Amount
  delivery: Amount
  /** What ratios and subsidies are worked out with; `delivery` is what holds today. */
  baseDelivery: Amount
  subsidy: Amount
  /** The same for customers without a membership. */
  regularFee: Amount
  regularSubsidy: Amount
  locks: Record<Lock, boolean>
  limit: Amount
  most: Amount
  least: Amount
  overnight: boolean
  /** Whether goods may stay overnight is not for this store to say. */
  overnightFixed: boolean
  settles: boolean
  weighed: boolean
  onShelf: boolean
  /** It can be ordered ahead. */
  booking?: boolean
  /** What waits for finance, or was refused. */
  waiting?: {
    refused: boolean
    subsidy: Amount
    member?: Amount
    regular?: Amount
    regularSubsidy?: Amount
    by?: string
    time?: string
  }
}

/** With its spec: a goods may stand there in several. */
export const fullName = ({ title, spec }: Terms) => spaced(title, spec)

/** Whoever takes goods out of a store reads what is still there. */
export const leftInStore = (stock: Amount) => (Number(stock) > 0 ? `门店剩余 ${stock}` : '')

/** By the number that the service knows each lock by. */
export const locks = {
  delivery: 1,
  fee: 2,
  subsidy: 3,
  regularFee: 4,
  regularSubsidy: 5,
} as const
export type Lock = keyof typeof locks

type Row = Record<string, Amount>

/** A goods of one store, as the goods settings list it. */
export const termsOfGoods = (row: Row): Terms => ({
  id: row.tydProductId!,
  cphtid: row.cphtid!,
  cpid: row.cpid!,
  merchantId: row.merchantId ?? undefined,
  title: String(row.tydProductName ?? ''),
  spec: String(row.guige ?? ''),
  stock: row.kc1,
  member: row.mdjg,
  regular: row.noVipPrice,
  settlement: row.shjsj,
  settledNow: minus(row.shishiShjs, row.shButie),
  fee: row.fwf,
  feeRatio: row.fuwufeiBili,
  delivery: row.shishiBaoyoufei ?? row.baoyoufei,
  baseDelivery: row.baoyoufei,
  subsidy: row.dianButie,
  regularFee: row.noVipServiceFee,
  regularSubsidy: row.noVipStoreSubsidy,
  locks: {
    delivery: isYes(row.baoyoufeiIsSuoding),
    fee: isYes(row.fuwufeiIsSuoding),
    subsidy: isYes(row.butieIsSuoding),
    regularFee: isYes(row.noVipServiceFeeLock),
    regularSubsidy: isYes(row.noVipStoreSubsidyLock),
  },
  limit: row.mrxg,
  most: row.bhsx,
  least: row.bhxx,
  overnight: isYes(row.isgy),
  overnightFixed: !isYes(row.iskxg),
  settles: isYes(row.isJiesuan),
  weighed: isYes(row.ischengzhong),
  onShelf: row.shangjiaState ? row.shangjiaState !== '已下架' : Number(row.sjzt) !== OFF_SHELF,
  booking: Number(row.reserveSjzt) === 1,
  waiting: [101, 102].includes(Number(row.dianButieIsShenhe))
    ? {
        refused: Number(row.dianButieIsShenhe) === 102,
        subsidy: row.ghDianButiejia,
        member: row.ghMdjg,
        regular: row.noVipGhMdjg,
        regularSubsidy: row.noVipGhDianButiejia,
        time: String(row.applyTime ?? ''),
      }
    : undefined,
})

/** One store of a goods, as the stores that have it are listed. */
export const termsOfStore = (row: Row): Terms => ({
  id: row.tydProductId!,
  cphtid: row.cphtId ?? '',
  cpid: row.cpId!,
  storeId: row.offlineStoreId!,
  title: String(row.offlineStoreName ?? ''),
  spec: '',
  member: row.vipPrice,
  regular: row.noVipPrice,
  settlement: row.settlementPrice,
  settledNow: row.settlementPrice,
  fee: row.serviceFee,
  delivery: row.deliveryPrice,
  baseDelivery: row.deliveryPrice,
  subsidy: row.storeSubsidy,
  regularFee: row.noVipServiceFee,
  regularSubsidy: row.noVipStoreSubsidy,
  locks: {
    delivery: isYes(row.deliveryPriceLock),
    fee: isYes(row.serviceFeeLock),
    subsidy: isYes(row.storeSubsidyLock),
    regularFee: isYes(row.noVipServiceFeeLock),
    regularSubsidy: isYes(row.noVipStoreSubsidyLock),
  },
  limit: row.purchaseLimit,
  most: row.bhsx,
  least: row.bhxx,
  overnight: isYes(row.overnightFlag),
  overnightFixed: !isYes(row.modifyFlag),
  settles: isYes(row.isJiesuan),
  weighed: isYes(row.weighFlag),
  onShelf: String(row.status) !== '已下架',
  // Who asked for the members' terms, or for those of everybody else.
  waiting:
    row.applicant || row.noVipApplicant
      ? {
          refused: false,
          subsidy: row.modifiedStoreSubsidy,
          member: row.modifiedVipPrice,
          regular: row.modifiedNoVipPrice,
          by: String(row.applicant || row.noVipApplicant),
          time: String(row.applyTime ?? ''),
        }
      : undefined,
})

export const ON_SHELF = 30136
export const OFF_SHELF = 30138

/** In what the screens that set terms differ. */
export interface Family {
  /** What the service fee is called. */
  fee: '返佣' | '服务费'
  /** Fees are above 0. */
  charged: boolean
  /** The settings that the store service takes; all others are the report service's. */
  atStore: readonly number[]
  /** Amounts travel as texts with two decimals. */
  texts?: boolean
}
export const families = {
  current: { fee: '返佣', charged: true, atStore: [4, 5, 6] },
  older: { fee: '服务费', charged: true, atStore: [4, 6], texts: true },
  subsidies: { fee: '服务费', charged: false, atStore: [] },
  stores: { fee: '返佣', charged: false, atStore: [4, 5] },
} satisfies Record<string, Family>

/** Single figures by the number of their setting; what is locked is called otherwise than the figure. */
export const figures = {
  limit: { type: 1, label: '每人限购', called: '限购设置' },
  most: { type: 2, label: '备货上限', called: '备货设置' },
  least: { type: 3, label: '备货下限', called: '费用设置' },
  fee: { type: 4, label: '', called: '', lock: 'fee' },
  subsidy: { type: 5, label: '店补贴', called: '店补贴', lock: 'subsidy' },
  delivery: { type: 6, label: '包邮费', called: '包邮费', lock: 'delivery' },
} as const
export type Figure = keyof typeof figures

/** Why a typed figure can't be saved. */
export function problemOf(terms: Terms, figure: Figure, typed: string, { fee, charged }: Family) {
  const settings = figures[figure]
  if ('lock' in settings && terms.locks[settings.lock])
    return `请先解锁${figure === 'fee' ? fee : settings.called}后修改`
  const called = figure === 'fee' ? `${fee}设置` : settings.called
  const value = Number(typed)
  if (Number.isNaN(value)) return `${called}请输入数字`
  const above = charged && (figure === 'fee' || figure === 'delivery')
  if (above && value <= 0) return `${called}不能小于等于0`
  return value < 0 && `${called}不能小于0`
}

/** What is added to a price, or taken off it, is less than that. */
export function dearTerm(terms: Terms, part: Lock, typed: Amount, fee: Family['fee']) {
  const names = {
    fee,
    delivery: '包邮费',
    subsidy: '店补贴',
    regularFee: `原价${fee}`,
    regularSubsidy: '原价补贴',
  }
  return part === 'regularFee' || part === 'regularSubsidy'
    ? dearerThan(names[part], typed, '原价', terms.regular)
    : dearerThan(names[part], typed, '会员价', terms.member)
}
