/*
 * Registers the calls that list a store's goods for labels, print them, set a label size and
 * search merchants. Rows come from the store goods records, which goodsAt splits into weighed and
 * unweighed. Two pieces of state live in the closure: the marks of printed goods, which labelPrint
 * writes and the worker's counts and lists read, and the size chosen for a label type. A print
 * call has to send back the store and day that the list was asked with, or its mark will not
 * match.
 */
import { type Platform, refuse } from '../platform'
import { merchantsOf } from '../records/merchants'
import { PROVINCIAL } from '../records/stock'
import { type StoreGoods, storeGoodsOf } from '../records/storeGoods'

const WEIGHED = 100
const WAITING = 101
const PRINTED = 100

export default function labels(platform: Platform) {
  const records = storeGoodsOf(platform)
  // Kind 100 picks the weighed goods; 101, a missing kind or any other value picks the rest.
  const goodsAt = (store: unknown, kind: unknown) =>
    records.at(store).filter(({ weighed }) => weighed === (Number(kind) === WEIGHED))
  const row = ({ n000069, name, spec, member, original }: StoreGoods) => ({
    ...{ zzdcpId: n000069, cpmc: name, guige: spec, hyj: member, fhyj: original },
  })

  platform.on('offline/label/priceChange', ({ data }) =>
    Number(data.weighFlag) === WEIGHED
      ? []
      : records
          .at(data.offlineStoreId ?? 6001)
          .slice(0, 3)
          .map(row),
  )
  platform.on('signForLabelPrinting/shelfInquiry', ({ data }) =>
    records.shelves.filter(({ hjId }) =>
      goodsAt(data.zzdId, data.sfbp).some(one => one.hjId === hjId),
    ),
  )
  platform.on('signForLabelPrinting/productsSignedFor', ({ data }) =>
    goodsAt(data.zzdId, data.sfbp)
      .filter(({ hjId }) => hjId === Number(data.hjId))
      .map(row),
  )
  platform.on('signForLabelPrinting/labelPrintReturn', ({ data }) => {
    const wanted = Object.values(data).map(({ zzdcpId }) => zzdcpId)
    if (!wanted.length) refuse('请选择要打印的商品')
    // An id without goods is dropped and the others still print. Goods 12 get zhekou 0.85, since
    // 12 % 7 is 5, and a plu of 7 becomes 0007 in cpbm and 007 in pul.
    return wanted.flatMap(id => {
      const one = records.find(id)
      if (!one) return []
      return {
        ...row(one),
        stdId: one.n000069,
        ewm: `${one.n000069},${one.plu}`,
        rq: '2026-12-22',
        sh: one.supplier,
        tydName: '',
        cpbm: String(one.plu).padStart(4, '0'),
        pul: String(one.plu).padStart(3, '0'),
        zhekou: one.n000069 % 7 === 5 ? 0.85 : 0,
      }
    })
  })

  /** The goods whose labels are printed, by store and day. */
  const printed = new Set<string>()
  const mark = (store: unknown, day: unknown, id: unknown) => [store, day, id].join(' ')
  // Goods belong to a day when their id plus the day of the month divides by 5: for a date ending
  // in 22, goods 103 do (125) and goods 104 do not. A missing date gives NaN and so an empty list.
  // Any status but 100 selects the unprinted ones.
  const changed = ({ offlineStoreId, date }: Record<string, string>, status: number) =>
    records
      .at(offlineStoreId)
      .filter(({ n000069 }) => (n000069 + Number(date?.slice(-2))) % 5 === 0)
      .filter(
        ({ n000069 }) => printed.has(mark(offlineStoreId, date, n000069)) === (status === PRINTED),
      )
  platform.on('offline/worker/labelStatus', ({ data }) =>
    [
      { value: WAITING, text: '未打印' },
      { value: PRINTED, text: '已打印' },
    ].map(tab => ({ ...tab, num: changed(data, tab.value).length })),
  )
  platform.on('offline/worker/labelList', ({ data }) =>
    changed(data, Number(data.status))
      .filter(({ name }) => name.includes(data.keyword))
      .map(one => ({
        productName: `${one.name} ${one.spec}`,
        cphtId: one.cphtid,
        stock: one.stock + 2.6,
        activityPrice: one.member,
        n000069C1: `${one.n000069},${one.plu}`,
        n15069C1: String(one.cphtid),
        n15192C1: '',
        time: data.date,
        type: 1,
      })),
  )
  platform.on('offline/worker/labelPrint', ({ data }) =>
    (data.detailParamList as Record<string, string>[]).map(({ n000069C1, ...asked }) => {
      // parseInt stops at the comma, so the code 103,7 in the form that labelList hands out finds
      // goods 103.
      const one = records.find(Number.parseInt(n000069C1!, 10)) ?? refuse('没有这个商品')
      printed.add(mark(asked.offlineStoreId, asked.time, one.n000069))
      return {
        productName: one.name,
        n000069C1,
        activityPrice: asked.price,
        noVipPrice: one.original,
        date: asked.time,
        merchantCode: String(one.plu).padStart(4, '0'),
        cphtId: one.cphtid,
        merchant: one.supplier,
        norms: one.spec,
        printNum: asked.printNum,
      }
    }),
  )
  // The labels that the stores' printers hold, by what they are for.
  const sizes = [
    { labelId: 1, lenth: '60', name: '60×40mm' },
    { labelId: 2, lenth: '40', name: '40×30mm' },
  ]
  const inUse = new Map<string, number>()
  platform.on('offline/param/labelDetail', ({ data }) =>
    sizes.map(size => ({
      ...size,
      selected: size.labelId === (inUse.get(String(data.labelTypeId)) ?? 1) ? 100 : 101,
    })),
  )
  platform.on('offline/param/updateLabel', ({ data }) => {
    if (!sizes.some(({ labelId }) => labelId === Number(data.labelId))) refuse('没有这种标签')
    // The key is made text here and in labelDetail, so that 2 and '2' name the same type; a type
    // without an entry falls back to labelId 1.
    inUse.set(String(data.labelTypeId), Number(data.labelId))
  })

  platform.on('IncreaseInventory/StockChecks/SelectSh', ({ data }) => {
    const merchants = merchantsOf(platform)
      .merchants.filter(({ status }) => status === '通过')
      .map(({ merchantId, detail }) => ({
        ...{ merchantId, shi: merchantId, name: detail.gysjc },
        ckId: PROVINCIAL,
      }))
      .filter(({ name }) => name.includes(data.shName ?? ''))
    // Pages count from 1 and are cut after the name filter: page 2 of 10 takes the matches 10 to
    // 19, counted from 0.
    return merchants.slice((data.pageNum - 1) * data.pageSize, data.pageNum * data.pageSize)
  })
}
