import { type Amount, minus, times } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { spaced } from '@/common/spaced'

export type Id = string | number

/** Why goods are ordered: for the shelves, for a day, to go back. */
interface StockUpKind {
  pl: Id
  plName?: string
  number?: Id
}
interface StockUpStatus {
  status: string
  num: Id
  statusId: Id
}
/** A goods of the store that can be ordered, or sent back. */
export interface PlanGoods {
  tydProductId: Id
  cphtId?: Id
  cphtid?: Id
  tydProductName: string
  guige?: string
  /** 30138: off the shelf. */
  sjzt?: Id
  /** 100: filled in with all the others at one tap. */
  sfzh?: Id
  isBaoPing?: Id
  /** The most that the store keeps, what it has and what is on its way. */
  bhsx?: Amount
  mdsy?: Amount
  sqz?: Amount
  /** What its supplier proposes to bring, and to take back. */
  bcbhsl?: Amount
  num?: Amount
}
export const OFF = 30138

/** What a goods is called: its size tells it apart from others of its name. */
export const fullName = ({ tydProductName, guige }: { tydProductName?: string; guige?: string }) =>
  spaced(tydProductName, guige)

/** What a goods did on the day before yesterday, yesterday and today. */
export interface DayFigures {
  qr?: OneDay
  zr?: OneDay
  jr?: OneDay
}
type OneDay = Partial<Record<'sh' | 'xs' | 'dh' | 'bh', Amount>>

export interface StockUpLine {
  zkdId: Id
  tydProductId?: Id
  cphtId?: Id
  tydProductName: string
  guige?: string
  /** Quantity and amount in the store's list; the supplier's has prices for one portion. */
  number?: string | number
  jine?: Amount
  bcbhsl?: string | number
  danjia?: Amount
  shbt?: Amount
  js?: Amount
  /** 100: marked with a dot. */
  hongdian?: Id
  kc1?: Amount
  /** The stores that get it. */
  tydStockUpPuantityVo?: { tydIds?: { tydId: Id }[] | null; tydsl?: number; beibuozol?: Amount }
}

/**
 * Goods that were put up store by store may come in other quantities there, but what is saved or submitted here goes
 * to all of them alike: whether somebody wants that.
 */
export function agreesToOne(lines: readonly StockUpLine[], quantity?: string | number) {
  const texts = lines.flatMap(line => {
    const { tydsl, beibuozol } = line.tydStockUpPuantityVo ?? {}
    const isKnown = [line.bcbhsl, beibuozol].every(figure => (figure ?? '') !== '')
    return isKnown && Number(tydsl) > 1 && Number(beibuozol) !== times(line.bcbhsl!, tydsl!)
      ? `\n${fullName(line)} 现在共 ${Number(beibuozol)}，改为每家 ${Number(quantity ?? line.bcbhsl)}`
      : []
  })
  return !texts.length || confirm(`各店的数量不一样，会改成同一个数量：${texts.join('')}`)
}
export interface RecallLine {
  dhdId: Id
  tydProductId?: Id
  tydProductName: string
  gysjc?: string
  guige?: string
  danjia?: Amount
  jine?: Amount
  number: string | number
}
/** Tells what a list holds already of goods that are to join it. */
export function alreadyListed(
  names: readonly string[],
  listed: readonly Partial<StockUpLine>[] = [],
) {
  const known = listed.flatMap(line => {
    const quantity = Number(line.number ?? line.bcbhsl)
    return names.includes(fullName(line)) && quantity > 0 ? `${fullName(line)} ${quantity}` : []
  })
  return known.length ? `\n清单里已有，会再加上：${known.join('、')}` : ''
}
/** All of a day, or one delivery. */
export interface StockRecord {
  receivingId?: Id
  riqi?: string
  c8?: Id
  rq?: string
  type?: string
  nums?: Amount
  jine?: Amount
  sjname?: string
  /** The driver's, else the contact's. */
  sjtel?: string | null
  tel?: string | null
}
export interface StockRecordLine {
  mxId?: Id
  tydProductName?: string
  cpName?: string
  guige?: string
  dw?: string
  shNums?: Amount
  bhNums?: Amount
  number?: Amount
  jine?: Amount
  printCpName?: string
  printDate?: string
  printOfflineStoreName?: string
  printPj?: string
  printPlu?: Id
  printSerialNum?: Id
}
export interface OpenedRecord {
  data1?: { notes?: string } | null
  data2?: StockRecordLine[] | null
}
export type Chosen = { goods: PlanGoods; quantity: Id }[]
type Range = [start: string, end: string] | undefined

/** What narrows down the goods of a store, and what they are sorted by. */
interface Plan {
  pl: Id
  statusId: Id
  keyWord: string
  dlid: Id
  merchantId: Id
  /** Which flags are on. */
  flags: readonly string[]
  /** None for "". */
  sort: string
}
interface Option {
  text: string
  value: string
}
/** Where goods go back to. */
export const destinations = [
  { text: '仓库', pl: 103 },
  { text: '按来源', pl: '' },
  { text: '商户', pl: 104 },
]
/** Kinds of goods that a day's record can leave out. */
export const goodsKinds = [
  { text: '生鲜', flag: 'sxl' },
  { text: '转库', flag: 'zkl' },
  { text: '现货', flag: 'xhl' },
] as const
export type GoodsKind = (typeof goodsKinds)[number]['flag']

/** Whoever orders for a store: its own staff, or the supplier who fills its shelves. */
export interface StockUpSide {
  /** Suppliers say on which way it comes, and put goods up for several stores. */
  isSupplier: boolean
  storeId: Id
  storeName: string
  /** The kind that goods are chosen of: the list opens with it. */
  chosen: { pl?: Id }
  sorts: Option[]
  flags: Option[]
  kinds(listed: boolean): Promise<StockUpKind[]>
  statuses(pl: Id): Promise<StockUpStatus[]>
  /** Stores look through their goods class by class, and choose among suppliers. */
  classes?(plan: Pick<Plan, 'pl' | 'statusId' | 'merchantId'>): Promise<GoodsClass[]>
  suppliers?(pl: Id): Promise<{ supplierName: string; merchantId: Id }[]>
  goods(plan: Plan): Promise<PlanGoods[]>
  /** What the store's list holds by now. */
  listed?(plan: Plan): Promise<{ productNum?: Amount; num?: Amount; jine?: Amount } | null>
  figures(goods: Pick<PlanGoods, 'tydProductId'>): Promise<DayFigures | null>
  join(chosen: Chosen, pl: Id): Promise<unknown>

  /** What the lines of a list can be narrowed down to. */
  states?(pl: Id): Promise<{ lx: Id; name?: string; num?: Amount }[]>
  lines(pl: Id, keyWord: string, lx: Id): Promise<StockUpLine[]>
  lineFigures(line: StockUpLine): Promise<DayFigures | null>
  /** Answers the new amount, where the service works it out. */
  save(line: StockUpLine, quantity: Id, pl: Id): Promise<unknown>
  remove(lines: readonly StockUpLine[], pl: Id): Promise<unknown>
  submit(
    lines: readonly StockUpLine[],
    pl: Id,
    delivery: { smrq: string; shfs: Id },
  ): Promise<unknown>

  /** Stores see what goes back by where it goes. */
  recallGroups?(): Promise<StockUpKind[]>
  recalls(pl: Id, keyWord: string): Promise<RecallLine[]>
  /** Stores can correct their list. */
  saveRecall?(line: RecallLine, quantity: Id): Promise<unknown>
  removeRecalls?(lines: readonly RecallLine[]): Promise<unknown>
  recall(line: RecallLine, said: RecallForm): Promise<unknown>
  recallAll(lines: readonly RecallLine[], pl: Id): Promise<unknown>

  /** By day, or delivery by delivery. */
  records(byDay: boolean, range: Range, keyWord: string): Promise<StockRecord[]>
  record(
    record: StockRecord,
    keyWord: string,
    kinds: Record<GoodsKind, boolean>,
  ): Promise<OpenedRecord | null>
  recallRecords(range: Range, keyWord: string, pl: Id): Promise<StockRecord[]>
  recallRecord(record: StockRecord, pl: Id): Promise<StockRecordLine[]>
  again(lines: readonly StockRecordLine[]): Promise<unknown>
}
interface GoodsClass {
  name: string
  num: Amount
  lbid: Id
}
export interface RecallForm {
  number: string | number
  /** The part of it that suppliers count apart. */
  others: string | number
  beizhu: string
  bzxz: Id
  zhaopian: string
}

/** How much more fits into the store; without a limit there is no end. */
export const roomOf = ({ bhsx, mdsy, sqz }: PlanGoods) =>
  bhsx === undefined || bhsx === null ? Number.POSITIVE_INFINITY : minus(bhsx, mdsy || 0, sqz || 0)
