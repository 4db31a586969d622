import type { Amount } from '@/common/amount'
import { reportCalls, storeCalls } from '@/common/requests'
import { session } from '@/state/session'

export type Id = string | number

/** Why goods are ordered: for the shelves, for a day, to go back. */
export interface StockUpKind {
  pl: Id
  plName?: string
  number?: Amount
}
export interface StockUpStatus {
  status: string
  num: Amount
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
  /** The most that the store keeps, what it has and what is on its way. */
  bhsx?: Amount
  mdsy?: Amount
  sqz?: Amount
  /** What its supplier proposes. */
  bcbhsl?: Amount
}
export const OFF = 30138
export interface StockUpLine {
  zkdId: Id
  tydProductId?: Id
  cphtId?: Id
  tydProductName: string
  guige?: string
  /** Quantity and amount in the store's list; the supplier's names them otherwise. */
  number?: string | number
  jine?: Amount
  bcbhsl?: string | number
  js?: Amount
  tydStockUpPuantityVo?: { tydIds?: { tydId: Id }[] | null; tydsl?: number; beibuozol?: Amount }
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
export interface StockRecord {
  receivingId?: Id
  riqi?: string
  c8?: Id
  nums?: Amount
}
export interface StockRecordLine {
  mxId?: Id
  tydProductName?: string
  cpName?: string
  dw?: string
  shNums?: Amount
  bhNums?: Amount
  number?: Amount
  jine?: Amount
}
export type Chosen = { goods: PlanGoods; quantity: Id }[]
interface Delivery {
  smrq: string
  shfs?: Id
}
type Range = [start: string, end: string]

/** Whoever orders for a store: its own staff, or the supplier who fills its shelves. */
export interface StockUpSide {
  /** Suppliers say on which way it comes, and put goods up for several stores. */
  isSupplier: boolean
  kinds(listed: boolean): Promise<StockUpKind[]>
  statuses(pl: Id): Promise<StockUpStatus[]>
  /** Stores look through their goods class by class. */
  classes?(pl: Id, statusId: Id): Promise<{ name: string; num: Amount; lbid: Id }[]>
  goods(asked: { pl: Id; statusId: Id; keyWord: string; dlid?: Id }): Promise<PlanGoods[]>
  join(chosen: Chosen, pl: Id): Promise<unknown>
  lines(pl: Id, keyWord: string): Promise<StockUpLine[]>
  /** Answers the new amount, where the service works it out. */
  save(line: StockUpLine, quantity: Id, pl: Id): Promise<unknown>
  remove(lines: readonly StockUpLine[], pl: Id): Promise<unknown>
  submit(lines: readonly StockUpLine[], pl: Id, delivery: Delivery): Promise<unknown>
  recalls(pl: Id, keyWord: string): Promise<RecallLine[]>
  records(range: Range, keyWord: string): Promise<StockRecord[]>
  recordLines(record: StockRecord, keyWord: string): Promise<StockRecordLine[]>
  recallRecords(range: Range, keyWord: string): Promise<StockRecord[]>
  recallRecordLines(record: StockRecord): Promise<StockRecordLine[]>
  again(mxIds: Id[]): Promise<unknown>
}

const rows = <Row>({ data }: { data: Row[] | null }) => data ?? []
const WHOLE = { pageNum: 1, pageSize: 20_000 }
export const RECALL = 103
const SUPPLIER_RECALL = 104
const UNSORTED = { jrbhsort: 0, jrxlsort: 0, kcsort: 0, zrxlsort: 0, sfjkbp: 101, sfjkybt: 101 }
const number = (quantity: Id) => Number(quantity)

/** Both put goods on the same recall list. */
export const joinRecall = (tydId: Id, chosen: Chosen) =>
  reportCalls.post('/experienceshopreplenishment/diaohui', {
    list: chosen.map(({ goods, quantity }) => ({
      ...{ cphtid: goods.cphtid ?? goods.cphtId, cphtId: goods.cphtId ?? goods.cphtid },
      ...{ number: number(quantity), tydProductId: goods.tydProductId },
    })),
    ...{ tydId, pl: RECALL },
  })

export function storeSide(tydId: Id): StockUpSide {
  const family = '/experienceshopreplenishment/'
  const post = async <Row>(path: string, sent: Record<string, unknown>) =>
    rows(await reportCalls.post<Row[] | null>(family + path, sent))
  const get = async <Row>(path: string, sent: Record<string, unknown>) =>
    rows(await reportCalls.get<Row[] | null>(family + path, sent))
  const lines = async (path: string, sent: Record<string, unknown>) =>
    (await reportCalls.post<{ data2?: StockRecordLine[] | null } | null>(family + path, sent)).data
      ?.data2 ?? []
  return {
    isSupplier: false,
    kinds: listed => get(listed ? 'recordcategoryandnum' : 'getplandnum', { tydid: tydId }),
    statuses: pl => post('productstatusandnum', { xqid: tydId, pl, sfsj: 1 }),
    classes: (pl, statusId) =>
      post('selectdl1', { pl, statusId, tydid: tydId, sfsj: 1, merchantId: '' }),
    goods: ({ pl, statusId, keyWord, dlid = '' }) =>
      post('getproduct', {
        ...{ ...WHOLE, keyWord, xqId: Number(tydId), statusId, pl, dlid, merchantId: '' },
        ...{ jhsort: 0, kcsort: 0, xlsort: 0, sfsj: 1, qfbh: 101, sfKanBaopin: 101 },
      }),
    join: (chosen, pl) =>
      reportCalls.post(`${family}jiaru`, {
        list: chosen.map(({ goods, quantity }) => ({
          ...{ cphtid: goods.cphtid, number: number(quantity), tydProductId: goods.tydProductId },
        })),
        ...{ tydId, pl },
      }),
    lines: (pl, keyWord) => post('recordsousuo1', { keyWord, pl, tydId, lx: 0 }),
    async save({ zkdId }, quantity) {
      const sent = { number: quantity, zkdId }
      return (await reportCalls.get<Amount>(`${family}recordsave`, sent)).data
    },
    remove: gone =>
      reportCalls.get(`${family}recorddelete`, { zkdIds: gone.map(({ zkdId }) => zkdId).join() }),
    submit: (chosen, pl, { smrq }) =>
      storeCalls.post(`${family}submit5`, {
        ...{ tydId: Number(tydId), pl, smrq, zkdIds: chosen.map(({ zkdId }) => zkdId) },
      }),
    recalls: (pl, keyWord) => get('diaohuiqingdansousuo', { tydid: tydId, keyWord, pl }),
    records: ([startTime, endTime], keyWord) =>
      post('buhuojilibyriqi', { tydId: Number(tydId), startTime, endTime, keyWord }),
    recordLines: ({ riqi, c8 }, keyWord) =>
      lines('buhuojilidetailsbyriqi', {
        ...{ tydId: Number(tydId), riqi, c8, keyWord, sxl: 100, zkl: 100, xhl: 100 },
      }),
    recallRecords: ([startTime, endTime], keyWord) =>
      post('diaohuijilu', { tydId: Number(tydId), startTime, endTime, pl: RECALL, keyWord }),
    recallRecordLines: ({ riqi, c8 }) =>
      post('diaohuijilumx', { tydId: Number(tydId), pl: RECALL, riqi, c8 }),
    again: mxIds => reportCalls.post(`${family}zlyd`, { mxIds }),
  }
}

export function supplierSide(tydId: Id): StockUpSide {
  const family = 'supplierinventory/'
  const gysId = session.shid
  const post = async <Row>(path: string, sent: Record<string, unknown>) =>
    rows(await reportCalls.post<Row[] | null>(family + path, { gysId, ...sent }))
  const lines = async (path: string, sent: Record<string, unknown>) =>
    (
      await reportCalls.post<{ data2?: StockRecordLine[] | null } | null>(family + path, {
        ...{ gysId, ...sent },
      })
    ).data?.data2 ?? []
  const quantities = (chosen: readonly StockUpLine[]) =>
    chosen.map(({ cphtId, bcbhsl }) => ({ cphtId, bhsl: Number(bcbhsl) || 0 }))
  return {
    isSupplier: true,
    kinds: listed => post(listed ? 'recordcategoryandnum' : 'getplandnum', { pl: 100, tydId }),
    statuses: pl => post('productstatusandnum', { tydId, pl }),
    goods: ({ pl, statusId, keyWord }) =>
      post('getproduct', { ...UNSORTED, ...WHOLE, keyWord, statusId, tydId: Number(tydId), pl }),
    join: (chosen, pl) =>
      reportCalls.post(`${family}jiaru1`, {
        list: chosen.map(({ goods, quantity }) => ({
          ...{ cphtId: goods.cphtId, number: number(quantity), tydProductId: goods.tydProductId },
        })),
        ...{ tydId, pl },
      }),
    lines: (pl, keyWord) =>
      post('recordsousuo', { ...UNSORTED, ...WHOLE, keyWord, statusId: -1, tydId, pl }),
    async save({ cphtId, tydStockUpPuantityVo }, quantity, pl) {
      await reportCalls.post(`${family}alter`, {
        ...{ cphtId, cztydId: tydId, pl, sl: number(quantity) },
        tydIds: (tydStockUpPuantityVo?.tydIds ?? []).map(one => one.tydId),
      })
    },
    remove: (gone, pl) =>
      reportCalls.post('experienceshopreplenishment/moreShopRecordDelete', {
        ...{ list: quantities(gone), pl },
      }),
    submit: (chosen, pl, { smrq, shfs }) =>
      reportCalls.post(`${family}batchSubmit`, {
        ...{ tydId: Number(tydId), pl, smrq, shfs, gysId },
        list: chosen.map(({ cphtId, bcbhsl, tydStockUpPuantityVo }) => ({
          ...{ cphtId, number: bcbhsl, tyds: tydStockUpPuantityVo?.tydIds ?? [] },
        })),
      }),
    recalls: (_, keyWord) =>
      post('dhgetproduct', { ...UNSORTED, ...WHOLE, pageSize: 2000, tydId, keyWord, statusId: -1 }),
    records: ([startTime, endTime], keyWord) =>
      post('buhuojilibyriqi', { tydId: Number(tydId), startTime, endTime, keyWord }),
    recordLines: ({ riqi, c8 }, keyWord) =>
      lines('buhuojilidetailsbyriqi', {
        ...{ tydId: Number(tydId), riqi, c8, keyWord, sxl: 100, zkl: 100, xhl: 100, shxh: 100 },
      }),
    recallRecords: ([startTime, endTime], keyWord) =>
      post('diaohuijilu', {
        ...{ tydId: Number(tydId), startTime, endTime, pl: SUPPLIER_RECALL, keyWord },
      }),
    recallRecordLines: ({ riqi, c8 }) =>
      post('diaohuijilumx', { tydId: Number(tydId), pl: SUPPLIER_RECALL, riqi, c8 }),
    again: mxIds => reportCalls.post(`${family}zlyd`, { mxIds }),
  }
}

/** How much more fits into the store; without a limit there is no end. */
export const roomOf = ({ bhsx, mdsy, sqz }: PlanGoods) =>
  bhsx === undefined || bhsx === null
    ? Number.POSITIVE_INFINITY
    : Number(bhsx) - (Number(mdsy) || 0) - (Number(sqz) || 0)
