/*
 * Builds the two forms of one `StockUpSide`, one for a store that asks for goods and one for a
 * supplier who prepares them, so that the same screen code can work with either. Their methods
 * turn the screen's terms into the field names that the service expects, and send them through a
 * `family`, which joins a path prefix, fixed fields and the fields of the call. Calls that move
 * goods also pass `once`, the names of these goods with their store. Both forms capture the store
 * when they are made and start with an empty reactive `chosen`. The supplier's form borrows a few
 * calls from the stores' family, and reads its list again before it changes a line.
 */
import { reactive } from 'vue'
import { sum } from '@/common/amount'
import { toast } from '@/common/feedback'
import { flagOf } from '@/common/flags'
import type { OfflineStore } from '@/common/offlineStores'
import { patiently } from '@/common/patiently'
import { CallError, reportCalls, storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import {
  agreesToOne,
  type Chosen,
  fullName,
  type GoodsKind,
  type Id,
  type RecallLine,
  type StockRecordLine,
  type StockUpLine,
  type StockUpSide,
} from './stockUp'

type Sent = Record<string, unknown>
export type Named = { tydProductName?: string; guige?: string }

/** What the user calls these goods, should they have been sent already. */
export const goodsNames = (storeName: string, goods: readonly Named[]) =>
  goods.map(one => `${storeName}的${fullName(one)}`)
/**
 * Drops the quantities, so the names given to `once` depend on the goods alone: the same goods
 * with another quantity have the same names.
 */
const goodsOf = (chosen: Chosen) => chosen.map(({ goods }) => goods)
/**
 * A line whose `mxId` is null or undefined adds an empty array, which `flatMap` dissolves: ids 5,
 * null and 7 give [5, 7].
 */
const idsAgain = (lines: readonly StockRecordLine[]) => lines.flatMap(({ mxId }) => mxId ?? [])

/** Calls of one family, by what they bring. */
function family(path: string, always: Sent = {}) {
  // The prefix and the name are joined as they stand, so a prefix has to end with a slash. Fields
  // of the call are spread last and win over fixed ones of the same name.
  const post = <Data>(name: string, sent: Sent) =>
    reportCalls.post<Data>(path + name, { ...always, ...sent })
  const get = <Data>(name: string, sent: Sent) =>
    reportCalls.get<Data>(path + name, { ...always, ...sent })
  return {
    post,
    get,
    /** Puts more of these goods on a store's list, or sends them off. */
    move: (name: string, storeName: string, goods: readonly Named[], sent: Sent) =>
      reportCalls.post(path + name, { ...always, ...sent }, { once: goodsNames(storeName, goods) }),
    // A reply without data counts as an empty list, so callers can map over the result at once. A
    // call that fails still rejects; it is not turned into an empty list.
    rows: async <Row>(name: string, sent: Sent) =>
      (await post<Row[] | null>(name, sent)).data ?? [],
    readRows: async <Row>(name: string, sent: Sent) =>
      (await get<Row[] | null>(name, sent)).data ?? [],
    // Unlike `rows`, this hands a missing `data` on as it is, so the caller has to reckon with
    // null.
    one: async <Data>(name: string, sent: Sent) => (await post<Data | null>(name, sent)).data,
    readOne: async <Data>(name: string, sent: Sent) => (await get<Data | null>(name, sent)).data,
  }
}

/** All that there is in one reply. */
const WHOLE = { pageNum: 1, pageSize: 20_000 }
/**
 * Without a range this gives undefined, and spreading undefined adds no keys: the request then has
 * neither `startTime` nor `endTime`.
 */
const times = (range?: [string, string]) => range && { startTime: range[0], endTime: range[1] }
const flagsOf = ({ sxl, zkl, xhl }: Record<GoodsKind, boolean>) => ({
  sxl: flagOf(sxl),
  zkl: flagOf(zkl),
  xhl: flagOf(xhl),
})

/**
 * `join` without an argument puts commas between the ids: 4 and 9 become "4,9".
 */
const idsOf = (lines: readonly RecallLine[]) => lines.map(({ dhdId }) => dhdId).join()

/**
 * This family has no fixed fields, so its calls have to name the store themselves, and the
 * supplier's calls that borrow it have to add `gysId` by hand.
 */
const store = family('/experienceshopreplenishment/')

/** Stores and suppliers put goods on the same recall list. */
export const joinRecall = (
  { storeId: tydId, storeName }: Pick<StockUpSide, 'storeId' | 'storeName'>,
  chosen: Chosen,
  pl: Id,
) =>
  store.move('diaohui', storeName, goodsOf(chosen), {
    list: chosen.map(({ goods, quantity }) => ({
      cphtid: goods.cphtid ?? goods.cphtId,
      cphtId: goods.cphtId ?? goods.cphtid,
      number: Number(quantity),
      tydProductId: goods.tydProductId,
    })),
    tydId,
    pl,
  })

/**
 * Makes the side of a store. The id of the store goes out as `tydId`, `tydid`, `xqId` or `xqid`,
 * depending on the call, sometimes as a number and sometimes as it came, so these spellings cannot
 * be evened out here without changing the requests.
 */
export function storeSide({
  offlineStoreId: storeId,
  offlineStoreName: storeName,
}: OfflineStore): StockUpSide {
  const tydId = Number(storeId)
  return {
    isSupplier: false,
    storeId,
    storeName,
    chosen: reactive({}),
    sorts: [
      { text: '销量从高到低', value: 'xlsort' },
      { text: '进货从高到低', value: 'jhsort' },
      { text: '库存从高到低', value: 'kcsort' },
    ],
    flags: [{ text: '爆品', value: 'sfKanBaopin' }],
    kinds: listed =>
      store.readRows(listed ? 'recordcategoryandnum' : 'getplandnum', { tydid: storeId }),
    statuses: pl => store.rows('productstatusandnum', { xqid: storeId, pl, sfsj: 1 }),
    classes: plan => store.rows('selectdl1', { ...plan, tydid: storeId, sfsj: 1 }),
    suppliers: pl => store.rows('selectgys', { keyword: '', pl, tydid: storeId }),
    // `sort` and `flags` are taken out of the plan so that they are not sent under these names.
    // The three sorts start at 0 and the chosen one is spread over them: 'kcsort' gives jhsort 0,
    // kcsort 1, xlsort 0. Placed before the zeros, the choice would be lost.
    goods: ({ sort, flags, ...plan }) =>
      store.rows('getproduct', {
        ...WHOLE,
        ...plan,
        xqId: tydId,
        sfsj: 1,
        qfbh: 101,
        jhsort: 0,
        kcsort: 0,
        xlsort: 0,
        ...(sort && { [sort]: 1 }),
        sfKanBaopin: flagOf(flags.includes('sfKanBaopin')),
      }),
    listed: ({ pl, statusId, keyWord }) =>
      store.one('getbuhuomessage', { ...WHOLE, keyWord, xqId: tydId, statusId, pl }),
    figures: ({ tydProductId }) => store.readOne('getproductdetails', { tydProductId }),
    // The typed quantities become numbers here, while the names for `once` come from the goods
    // without them.
    join: (chosen, pl) =>
      store.move('jiaru', storeName, goodsOf(chosen), {
        list: chosen.map(({ goods: { cphtid, tydProductId }, quantity }) => ({
          cphtid,
          number: Number(quantity),
          tydProductId,
        })),
        tydId: storeId,
        pl,
      }),

    states: pl => store.rows('selectbtmessage', { pl, tydId: storeId }),
    lines: (pl, keyWord, lx) => store.rows('recordsousuo1', { keyWord, pl, tydId: storeId, lx }),
    // A line on the list is looked up by its own `zkdId`, whereas goods still to be chosen are
    // looked up by `tydProductId`.
    lineFigures: ({ zkdId }) => store.one('selectdtjcpxq', { zkdId }),
    save: ({ zkdId }, quantity) => store.readOne('recordsave', { number: quantity, zkdId }),
    // Several lines go in one request, their ids joined by commas; `submit` sends the same ids as
    // an array.
    remove: gone => store.get('recorddelete', { zkdIds: gone.map(({ zkdId }) => zkdId).join() }),
    // This goes through `storeCalls` instead of the family, so the whole path and `once` are
    // written out here. The chosen lines carry the names themselves and need no `goodsOf`.
    submit: (chosen, pl, { smrq }) =>
      storeCalls.post(
        '/experienceshopreplenishment/submit5',
        { tydId, pl, smrq, zkdIds: chosen.map(({ zkdId }) => zkdId) },
        { once: goodsNames(storeName, chosen) },
      ),

    recallGroups: () => store.readRows('diaohuiqingdan', { tydid: storeId }),
    recalls: (pl, keyWord) =>
      store.readRows('diaohuiqingdansousuo', { tydid: storeId, keyWord, pl }),
    saveRecall: ({ dhdId }, quantity) => store.post('diaohuiSave', { number: quantity, dhdId }),
    removeRecalls: gone => store.get('diaohuiDelete', { dhdIds: idsOf(gone) }),
    recall: (line, { number, beizhu, zhaopian }) =>
      store.move('xhdiaohuisubmit', storeName, [line], {
        beizhu,
        dhdIds: line.dhdId,
        number: Number(number),
        zhaopian,
      }),
    // A plain read call without `once`, unlike `recall`, which names its single line.
    recallAll: (lines, pl) =>
      store.get('bpdiaohuisubmit', { tydId: storeId, pl, dhdIds: idsOf(lines) }),

    records: (byDay, range, keyWord) =>
      store.rows(byDay ? 'buhuojilibyriqi' : 'buhuojili', { tydId, ...times(range), keyWord }),
    // `== null` matches null and undefined but not 0. Without a `receivingId` the record is that
    // of a day, found by `riqi` and `c8` and narrowed by the kinds; with one, the id and the
    // keyword are enough and the kinds are not sent.
    record: ({ receivingId, riqi, c8 }, keyWord, kinds) =>
      receivingId == null
        ? store.one('buhuojilidetailsbyriqi', { tydId, riqi, ...flagsOf(kinds), keyWord, c8 })
        : store.one('buhuojilixq1', { receivingId, keyWord }),
    recallRecords: (range, keyWord, pl) =>
      store.rows('diaohuijilu', { tydId, ...times(range), pl, keyWord }),
    recallRecord: ({ riqi, c8 }, pl) => store.rows('diaohuijilumx', { tydId, pl, riqi, c8 }),
    // `once` names every line given, whereas `mxIds` holds just the lines that have an id.
    again: lines => store.move('zlyd', storeName, lines, { mxIds: idsAgain(lines) }),
  }
}

/** The same goods for several stores. */
export const stockUpStores = (
  goods: readonly (Named & { cphtId: Id; quantity: Id })[],
  stores: readonly Pick<OfflineStore, 'offlineStoreId' | 'offlineStoreName'>[],
  pl: Id,
) =>
  reportCalls.post(
    'supplierinventory/jiaru1',
    {
      gysId: session.shid,
      list: goods.map(({ cphtId, quantity }) => ({ cphtId, number: Number(quantity) })),
      tydIds: stores.map(store => store.offlineStoreId),
      pl,
    },
    { once: stores.flatMap(store => goodsNames(store.offlineStoreName, goods)) },
  )

/** The stores of one line of a supplier's list, each with the same quantity; `cztydId` is the store whose list it is. */
export const alterStores = (cphtId: Id, sl: number, tydIds: readonly Id[], pl: Id, cztydId: Id) =>
  reportCalls.post('supplierinventory/alter', {
    gysId: session.shid,
    cphtId,
    cztydId,
    pl,
    sl,
    tydIds,
  })

/** Where a supplier's goods go back to. */
const MERCHANT = 104

/**
 * Makes the side of a supplier. `session.shid` is read once, here, and stays in the family's fixed
 * fields, so a later change of the session does not reach this object; `alterStores` reads it anew
 * at each call.
 */
export function supplierSide({
  offlineStoreId: storeId,
  offlineStoreName: storeName,
}: OfflineStore): StockUpSide {
  const gysId = session.shid
  const supplier = family('supplierinventory/', { gysId })
  const tydId = Number(storeId)
  // The neutral values of the sorts and filters. They have to be spread before a choice, which
  // then replaces them.
  const plain = { jrbhsort: 0, jrxlsort: 0, kcsort: 0, zrxlsort: 0, sfjkbp: 101, sfjkybt: 101 }
  // Blank or unreadable quantities become 0: `Number('abc')` is NaN, and `NaN || 0` is 0.
  const quantities = (chosen: readonly StockUpLine[]) =>
    chosen.map(({ cphtId, bcbhsl }) => ({ cphtId, bhsl: Number(bcbhsl) || 0 }))
  // It stands apart from the returned object because `save` needs it, too, to read the list as it
  // is now.
  const lines = (pl: Id, keyWord: string) =>
    supplier.rows<StockUpLine>('recordsousuo', {
      ...plain,
      ...WHOLE,
      keyWord,
      statusId: -1,
      tydId: storeId,
      pl,
    })
  return {
    isSupplier: true,
    storeId,
    storeName,
    chosen: reactive({}),
    sorts: [
      { text: '昨日销量从高到低', value: 'zrxlsort' },
      { text: '今日销量从高到低', value: 'jrxlsort' },
      { text: '今日备货从高到低', value: 'jrbhsort' },
      { text: '库存从高到低', value: 'kcsort' },
    ],
    flags: [
      { text: '爆品', value: 'sfjkbp' },
      { text: '有补贴', value: 'sfjkybt' },
    ],
    kinds: listed =>
      supplier.rows(listed ? 'recordcategoryandnum' : 'getplandnum', { pl: 100, tydId: storeId }),
    statuses: pl => supplier.rows('productstatusandnum', { tydId: storeId, pl }),
    // Chosen flags are laid over the neutral values: ['sfjkbp'] turns sfjkbp from 101 into 100 and
    // leaves sfjkybt at 101.
    goods: ({ pl, statusId, keyWord, sort, flags }) =>
      supplier.rows('getproduct', {
        ...WHOLE,
        ...plain,
        keyWord,
        statusId,
        tydId,
        pl,
        ...(sort && { [sort]: 1 }),
        ...Object.fromEntries(flags.map(flag => [flag, 100])),
      }),
    figures: ({ tydProductId }) => supplier.one('getproductdetails', { tydProductId }),
    join: (chosen, pl) =>
      supplier.move('jiaru1', storeName, goodsOf(chosen), {
        list: chosen.map(({ goods: { cphtId, tydProductId }, quantity }) => ({
          cphtId,
          number: Number(quantity),
          tydProductId,
        })),
        tydId: storeId,
        pl,
      }),

    lines,
    lineFigures: ({ tydProductId }) => supplier.one('getproductdetails', { tydProductId }),
    // Reads the list again, makes sure that the goods is still on it, takes over its present
    // stores, asks the user where that is needed, and then sends the quantity for all these
    // stores. If the goods is gone or the user does not agree, it rejects and nothing is altered.
    async save(line, quantity, pl) {
      const { cphtId } = line
      // The stores go along: a colleague may have added one. The next quantity is typed within a moment.
      const found = await patiently(() => lines(pl, ''))
      const now = found.find(one => one.cphtId === cphtId)
      // The stores would get again what a colleague has taken off their lists.
      if (!now) {
        // The user learns the reason from this message; the error that follows makes the save fail
        // instead of passing for done.
        toast(`${fullName(line)}已不在清单里`)
        throw new CallError('refused', '')
      }
      // This changes the caller's own line, even if the user then declines. The stores known
      // before stay if the new reading has none.
      line.tydStockUpPuantityVo = now.tydStockUpPuantityVo ?? line.tydStockUpPuantityVo
      if (!(await agreesToOne([now], quantity))) throw new CallError('refused', '')
      // `alterStores` sends the whole set of stores, so it has to be built after the line was
      // refreshed.
      const stores = (line.tydStockUpPuantityVo?.tydIds ?? []).map(one => one.tydId)
      return alterStores(cphtId!, Number(quantity), stores, pl, storeId)
    },
    // The path belongs to the stores' family, hence the `gysId` among the fields.
    remove: (gone, pl) => store.post('moreShopRecordDelete', { list: quantities(gone), pl, gysId }),
    submit: (chosen, pl, { smrq, shfs }) =>
      supplier.move('batchSubmit', storeName, chosen, {
        tydId,
        pl,
        smrq,
        shfs,
        list: chosen.map(({ cphtId, bcbhsl, tydStockUpPuantityVo }) => ({
          cphtId,
          number: bcbhsl,
          tyds: tydStockUpPuantityVo?.tydIds ?? [],
        })),
      }),

    // The recall list is not divided by `pl`, so the first argument goes unused. `pageSize` has to
    // follow `WHOLE` to replace its 20,000.
    recalls: (_, keyWord) =>
      supplier.rows('dhgetproduct', {
        ...plain,
        ...WHOLE,
        pageSize: 2000,
        tydId: storeId,
        keyWord,
        statusId: -1,
      }),
    // The two quantities are sent apart and as a sum. What was left blank counts as 0: with 3 and
    // a blank, `sum` gets [3, 0].
    recall: (line, { number: xhdh, others: qtxh, beizhu, bzxz, zhaopian }) =>
      supplier.move('xhdiaohuisubmit', storeName, [line], {
        beizhu,
        bzxz,
        dhdIds: line.dhdId,
        number: sum([xhdh || 0, qtxh || 0]),
        tydProductId: line.tydProductId,
        xhdh: xhdh || 0,
        qtxh: qtxh || 0,
        zhaopian,
      }),
    // The service may not heed whose goods these are: the screen says so before it asks.
    recallAll: lines =>
      store.get('bpdiaohuisubmit', { tydId: storeId, pl: '', gysId, dhdIds: idsOf(lines) }),

    records: (byDay, range, keyWord) =>
      supplier.rows(byDay ? 'buhuojilibyriqi' : 'buhuojilu', { tydId, ...times(range), keyWord }),
    record: ({ receivingId, riqi, c8 }, keyWord, kinds) =>
      receivingId == null
        ? supplier.one('buhuojilidetailsbyriqi', {
            tydId,
            riqi,
            ...flagsOf(kinds),
            keyWord,
            c8,
            shxh: 100,
          })
        : supplier.one('buhuojilixq', { receivingId, keyWord }),
    // The destination is fixed to `MERCHANT`, so a `pl` given by the caller has no effect here or
    // in `recallRecord`.
    recallRecords: (range, keyWord) =>
      supplier.rows('diaohuijilu', { tydId, ...times(range), pl: MERCHANT, keyWord }),
    recallRecord: ({ riqi, c8 }) =>
      supplier.rows('diaohuijilumx', { tydId, pl: MERCHANT, riqi, c8 }),
    again: lines => supplier.move('zlyd', storeName, lines, { mxIds: idsAgain(lines) }),
  }
}
