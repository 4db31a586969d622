/*
 * Serves the label calls for a store's goods: by shelf, for changed prices, for workers and for
 * the list of codes. Goods are selected by weighing, shelf or price change and then shaped into
 * the fields of the call in question. Printing, through chosen or labelPrint, writes marks of
 * store, day, goods and price into one set and reports the task to the store's day. The worker's
 * counts and list read those marks, so goods whose member price changes count as unprinted again.
 */
import { today } from '@/common/period'
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { goodsTermsOf } from '../../records/goodsTerms'
import { merchantsOf } from '../../records/merchants'
import { priceTerms } from '../../records/priceTerms'
import { PROVINCIAL } from '../../records/stock'
import { storeDaysOf } from '../../records/storeDays'
import { ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'

const WEIGHED = 100
const WAITING = 101
const PRINTED = 100

export default function labels(platform: Platform) {
  const records = storeGoodsOf(platform)
  // The lookup is handed over as a bare function, so at and heldAt must work without this. Kind
  // 100 means weighed, any other value unweighed.
  const goodsAt = (store: unknown, kind: unknown, found = records.at) =>
    found(store).filter(({ weighed }) => weighed === (Number(kind) === WEIGHED))
  const terms = goodsTermsOf(platform)
  const agreed = priceTerms(platform)
  /** By the store's own people, or because its supplier asks another price. */
  const repriced = ({ n000069, cphtid }: StoreGoods, day: string) =>
    terms.records.some(record => record.n000069 === n000069 && record.time.startsWith(day)) ||
    agreed.records.some(record => record.cphtid === cphtid && record.shsj.startsWith(day))
  const row = ({ n000069, name, spec, member, original }: StoreGoods) => ({
    zzdcpId: n000069,
    cpmc: name,
    guige: spec,
    hyj: member,
    fhyj: original,
  })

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
  const labelOf = (one: StoreGoods) => ({
    stdId: one.n000069,
    rq: today(),
    tydName: '',
    pul: String(one.plu).padStart(3, '0'),
    zhekou: one.n000069 % 7 === 5 ? 0.85 : 0,
  })
  // Ids without goods are dropped, and the call is refused when none is left. printed and mark are
  // declared further down, which works because this runs when a call comes in, not while labels is
  // setting up.
  const chosen = (rows: Record<string, number>[], key: string) => {
    const found = rows.flatMap(asked => records.find(asked[key]!) ?? [])
    if (!found.length) refuse('请选择要打印的商品')
    // Whoever prints the labels of new prices finds them printed there.
    for (const one of found) printed.add(mark(one.storeId, today(), one, one.member))
    // The task is reported once, for the store of the first goods, so the rows are expected to
    // come from one store.
    storeDaysOf(platform).did(found[0]!.storeId, '标签打印')
    return found
  }
  platform.on('signForLabelPrinting/labelPrintReturn', ({ data }) =>
    chosen(Object.values(data), 'zzdcpId').map(one => ({
      ...row(one),
      ...labelOf(one),
      ewm: `${one.n000069},${one.plu}`,
      sh: one.supplier,
      cpbm: String(one.plu).padStart(4, '0'),
    })),
  )

  // The same for goods whose price has changed, or for all of them (-1).
  const inScope = ({ offlineStoreId, weighFlag, priceChange }: Call['data']) =>
    goodsAt(offlineStoreId, weighFlag).filter(
      one => Number(priceChange) === -1 || one.n000069 % 4 === 1 || repriced(one, today()),
    )
  // priceChange 100 stands after the spread and so overrides a -1 from the caller, which would let
  // in all the goods. With 100, goods 105 are in scope because 105 % 4 is 1, while goods 106 need
  // a price change today.
  platform.on('offline/label/priceChange', ({ data }) =>
    inScope({ ...data, priceChange: 100 }).map(row),
  )
  // A shelf is listed when at least one of its goods is in scope, so productList has something to
  // show for it under the same request.
  platform.on('offline/label/shelvesListNew', ({ data }) =>
    records.shelves
      .filter(({ hjId }) => inScope(data).some(one => one.hjId === hjId))
      .map(({ hjId, hjmc }) => ({ shelfId: hjId, shelfName: hjmc })),
  )
  platform.on('offline/label/productList', ({ data }) =>
    inScope(data)
      .filter(({ hjId }) => hjId === Number(data.shelfId))
      .map(one => ({
        n69: one.n000069,
        cpName: one.name,
        dw: one.spec,
        vip: one.member,
        novip: one.original,
        positionCode: one.place,
      })),
  )
  platform.on('offline/labelPrinting', ({ data }) => {
    needs(data, 'weighingId')
    return chosen(data.list, 'n69').map(one => ({
      ...labelOf(one),
      n69: one.n000069,
      cpName: one.name,
      dw: one.spec,
      vip: one.member,
      novip: one.original,
      qrcode: `${one.n000069},${one.plu}`,
      shanghu: one.supplier,
      n15069C1: String(one.plu).padStart(4, '0'),
    }))
  })

  /** The prices whose labels are printed, by store and day: a price may change once more. */
  const printed = new Set<string>()
  // Number lets a price sent as '12.80' and a stored 12.8 end in the same mark. Once the member
  // price is 11.9, the old mark no longer matches.
  const mark = (store: unknown, day: unknown, { n000069 }: { n000069: number }, price: unknown) =>
    [store, day, n000069, Number(price)].join(' ')
  // Goods count for a date when their id plus the day of the month divides by 5, such as 103 on a
  // date ending in 22, or when they were repriced on that date. Status 100 keeps the printed ones,
  // any other status the unprinted.
  const changed = ({ offlineStoreId, date }: Record<string, string>, status: number) =>
    records
      .at(offlineStoreId)
      .filter(one => (one.n000069 + Number(date?.slice(-2))) % 5 === 0 || repriced(one, date!))
      .filter(
        one => printed.has(mark(offlineStoreId, date, one, one.member)) === (status === PRINTED),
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
  platform.on('offline/worker/labelPrint', ({ data }) => {
    needs(data, 'status')
    const rows = data.detailParamList as Record<string, string>[]
    // The first row names the store, so the list must not be empty.
    storeDaysOf(platform).did(rows[0]!.offlineStoreId, '标签打印')
    return rows.map(({ n000069C1, ...asked }) => {
      const one = records.find(Number.parseInt(n000069C1!, 10)) ?? refuse('没有这个商品')
      // Store, time and price are taken from the row. They have to equal the store and date of the
      // list and the member price, or the goods stay among the unprinted ones.
      printed.add(mark(asked.offlineStoreId, asked.time, one, asked.price))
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
    })
  })
  // The labels that the stores' printers hold, by what they are for.
  const sizes = [
    { labelId: 1, lenth: '60', name: '60×40mm' },
    { labelId: 2, lenth: '40', name: '40×30mm' },
  ]
  // Leads from label type to labelId. The keys are text, so 2 and '2' are one type, and a type not
  // set yet shows labelId 1 as selected.
  const inUse = new Map<string, number>()
  platform.on('offline/param/labelDetail', ({ data }) =>
    sizes.map(size => ({
      ...size,
      selected: size.labelId === (inUse.get(String(data.labelTypeId)) ?? 1) ? 100 : 101,
    })),
  )
  platform.on('offline/param/updateLabel', ({ data }) => {
    if (!sizes.some(({ labelId }) => labelId === Number(data.labelId))) refuse('没有这种标签')
    inUse.set(String(data.labelTypeId), Number(data.labelId))
  })

  platform.on('IncreaseInventory/StockChecks/SelectSh', ({ data }) => {
    const merchants = merchantsOf(platform)
      .merchants.filter(({ status }) => status === '通过')
      .map(({ merchantId, detail }) => ({
        merchantId,
        shi: merchantId,
        name: detail.gysjc,
        ckId: PROVINCIAL,
      }))
      .filter(({ name }) => name.includes(data.shName ?? ''))
    return paged(merchants, data)
  })

  // The codes of a store's goods.
  platform.on('offline/label/goodsCode/count', ({ data }) => ({
    称重: goodsAt(data.offlineStoreId, 100).length,
    不称重: goodsAt(data.offlineStoreId, 101).length,
  }))
  // Unlike the counts, this reads heldAt and then filters by state: on 1 and off 1 show both
  // kinds, on 1 alone the goods on the shelf, and neither gives an empty list. Paging comes before
  // the shaping, and goods 103 get the shouyinCode 00000103.
  platform.on('offline/label/goodsCode/list', ({ data }) =>
    paged(
      goodsAt(data.offlineStoreId, data.weighFlag, records.heldAt).filter(
        ({ sjzt }) => (sjzt === ON_SHELF ? Number(data.on) : Number(data.off)) === 1,
      ),
      data,
    ).map(one => ({
      id: one.n000069,
      cpName2: one.name,
      pinji: one.weighed ? '精选' : '',
      price: one.member,
      feiHuiyuanjia: one.original,
      smdw: one.unit,
      smguige: one.spec,
      shangjiaState: one.sjzt === ON_SHELF ? '已上架' : '已下架',
      dianKucunNew: one.stock,
      shouyinCode: `${one.n000069}`.padStart(8, '0'),
      plucode: String(one.plu).padStart(3, '0'),
      productCode: String(one.plu).padStart(4, '0'),
    })),
  )
}
