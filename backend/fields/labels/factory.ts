/*
 * Answers the calls for three sets of labels: packages that shipments bring to stores, parcels of
 * the day's deliveries by merchant, and goods by merchant or kind of customer. The print calls add
 * text keys to one set of printed labels, and the lists look their own keys up there. These begin
 * with store, box, crate or a customer type, so that equal ids from different sources stay apart.
 * A list finds a label printed when it builds the key exactly as the print call did.
 */
import { sum } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, needs, type Platform, refuse } from '../../platform'
import { classTreeOf } from '../../records/classTree'
import { customerShopsOf } from '../../records/customerShops'
import { makeDeliveries, type Stop } from '../../records/deliveries'
import { printedLabelsOf } from '../../records/printedLabels'
import { shipmentsOf, storeOf } from '../../records/shipments'
import { storeGoodsOf } from '../../records/storeGoods'

const PRINTED = 100
const ENTERPRISES = '1909'
const STORES = '1911'

/** Labels of what the factory and the merchants pack for the day's orders. */
export default function factory(platform: Platform) {
  // In wanted, a state of 0, an empty one or one that is no number lets everything through; 100
  // asks for keys that are in this set, any other number for keys that are not.
  const printed = printedLabelsOf(platform)
  const { shops, goods } = platform.shop
  const deliveries = platform.keep(makeDeliveries)
  const shipments = shipmentsOf(platform)
  const merchantName = (shid: number) => shops.find(one => one.shid === shid)?.name ?? '平台自营'
  /** Whether a label counts under the state that is asked for. */
  const wanted = (state: unknown, key: string) =>
    !Number(state) || printed.has(key) === (Number(state) === PRINTED)

  // By store: one label for each package that goes there.
  platform.on('999241', ({ data }) => {
    needs(data, 'ccno', 'companyid', 'shi', 'suoid')
    return [
      { ID: 1, TEXT: '标品' },
      { ID: 2, TEXT: '称重' },
    ]
  })
  const shipmentsTo = ({ type, n000067 }: Call['data']) =>
    shipments.all.filter(({ dianid, n000077Id }) => {
      // The kind is derived from the id: 12 divides by 3 and is '4', 13 is '1'. The comparison is
      // strict, so type has to arrive as text.
      const kind = n000077Id % 3 ? '1' : '4'
      return dianid === Number(n000067) && (!type || type === kind)
    })
  // Shipments are filtered by state before their lines are unfolded, so the packages of one
  // shipment count as printed together. A line of 2.4 is rounded up to 3 labels. xuhao runs on
  // across shipments, while chehao goes from 3-1 to 3-5 and starts again.
  const labelsOfStore = ({ riqi, state, ...asked }: Call['data']) =>
    shipmentsTo(asked)
      .filter(({ n000077Id }) => wanted(state, `store ${riqi} ${n000077Id}`))
      .flatMap(shipment =>
        shipment.lines.flatMap(line =>
          Array.from({ length: Math.ceil(line.num) }, () => ({ shipment, line })),
        ),
      )
      .map(({ shipment, line }, place) => ({
        ggname: line.norms,
        riqi,
        xuhao: place + 1,
        mcname: line.productName,
        mcCode: String(line.n000069Id % 1000),
        chehao: `3-${(place % 5) + 1}`,
        zizhudian: storeOf(shipment).offlineStoreName,
        bgxuhao: place + 1,
        state,
      }))
  // The map is keyed by dianid, so a store with several shipments comes up once.
  const places = () => [...new Map(shipments.all.map(one => [one.dianid, storeOf(one)])).values()]
  platform.on('labeling/list', ({ data }) =>
    places()
      .map(store => ({ store, labels: labelsOfStore({ ...data, n000067: store.offlineStoreId }) }))
      .filter(({ labels }) => labels.length)
      .map(({ store, labels }) => ({
        n000067: store.offlineStoreId,
        name: store.offlineStoreName,
        sl: labels.length,
      })),
  )
  platform.on('labeling/doPrintLabel', ({ data }) => {
    // The labels are built before the shipments are marked; the other way round, a request for
    // unprinted ones would filter out what it has just marked.
    const labels = labelsOfStore(data)
    for (const { n000077Id } of shipmentsTo(data)) printed.add(`store ${data.riqi} ${n000077Id}`)
    return labels
  })
  // State 0 overrides the caller's, so this returns printed and unprinted labels alike, and it
  // marks nothing.
  platform.on('labeling/doPrintLabelList', ({ data }) => labelsOfStore({ ...data, state: 0 }))

  // By merchant: one label for each package of the restaurants' orders.
  const parcels = (day: string) =>
    day === today()
      ? deliveries.stops().flatMap(stop => stop.parcels.map(parcel => ({ stop, parcel })))
      : []
  // Labeling builds its key with today() and the lists with the day asked for; the two agree
  // because parcels is empty for other days.
  const boxKey = (day: string, id: number) => `box ${day} ${id}`
  platform.on('FactoryLabeling/SelectShLabeLing', ({ data }) =>
    [...new Set(parcels(data.rq).map(({ parcel }) => parcel.shid))]
      .map(shid => {
        // A merchant with 5 parcels, 2 of them printed, has 3 left and so appears under either
        // state.
        const own = parcels(data.rq).filter(({ parcel }) => parcel.shid === shid)
        const done = own.filter(({ parcel }) => printed.has(boxKey(data.rq, parcel.n15538id)))
        return {
          商户: merchantName(shid),
          总数: own.length,
          线路编码: shid,
          未打印: own.length - done.length,
          已打印: done.length,
        }
      })
      .filter(one => (Number(data.zt) === PRINTED ? one.已打印 : one.未打印)),
  )
  platform.on('FactoryLabeling/SelectLabeLingBySh', ({ data }) =>
    parcels(data.rq)
      .filter(({ parcel }) => parcel.shid === Number(data.shId))
      .filter(({ parcel }) => wanted(data.zt, boxKey(data.rq, parcel.n15538id)))
      .map(({ stop, parcel }) => ({
        排单明细id: parcel.n15538id,
        箱号: parcel.hjbh,
        车号: stop.carNumber,
        重量: parcel.sz || parcel.sl,
        规格: parcel.sz ? '斤' : parcel.dw,
        商品: parcel.cpmc,
      })),
  )
  platform.on('FactoryLabeling/Labeling', ({ data }) => {
    needs(data, 'sfBd')
    const found = parcels(today()).find(({ parcel }) => parcel.n15538id === Number(data.pdMxid))
    const { stop, parcel } = found ?? refuse('没有这个包裹')
    printed.add(boxKey(today(), parcel.n15538id))
    return {
      xuhao: parcel.hjbh,
      guige: `${parcel.sl}${parcel.dw}`,
      riqi: today(),
      cpmc: parcel.cpmc,
      bianma: parcel.n15538id % 1000,
      chehao: stop.carNumber,
      khname: stop.name,
      chexuhao: stop.carNumber.split('-')[1],
    }
  })

  // By goods, for the merchant who grows or packs them.
  const ordered = (shid: unknown, isMeant = (_: Stop) => true) => {
    // Amounts are added up per goods over today's parcels of one merchant: parcels of 3 and 4 make
    // 7. Goods without a parcel are left out, and the rows keep the order of the shop's goods.
    const own = parcels(today()).filter(
      ({ parcel, stop }) => parcel.shid === Number(shid) && isMeant(stop),
    )
    return goods.flatMap(one => {
      const lines = own.filter(({ parcel }) => parcel.mcid === one.mcid)
      return lines.length ? { one, sl: sum(lines.map(({ parcel }) => parcel.sl)) } : []
    })
  }
  const classes = classTreeOf(platform)
  platform.on('directPrintingMerchants/vegetableLabelsListByRy', ({ data }) => {
    const rows = ordered(data.shId)
      .filter(({ one }) => wanted(data.type, `crate ${data.rq} ${one.mcid}`))
      .filter(({ one }) => one.name.includes(data.cpName))
    const groups = [...new Set(rows.map(({ one }) => one.smallClass))]
    return {
      data1: { shName: merchantName(Number(data.shId)), sl: sum(rows.map(({ sl }) => sl)) },
      data2: groups.map(id => ({
        name: classes.nameOf(id),
        cpList: rows
          .filter(({ one }) => one.smallClass === id)
          .map(({ one, sl }) => ({
            cpId: one.mcid,
            cpName: one.name,
            ggSl: one.specs[0]!.smsl,
            sl,
            dw: one.specs[0]!.smdw,
          })),
      })),
    }
  })

  // And by the kind of customer whom they are for.
  const stored = storeGoodsOf(platform)
  // An htid without a customer shop is not private, so such stops count with the enterprises.
  const isPrivate = (htid?: number) => customerShopsOf(platform).find(htid)?.kind === '个人地址'
  // For stores each shipment line makes a row of its own, rounded up, so goods on two lines appear
  // twice; for other customers ordered has already summed them. Any type but 1909 and 1911 selects
  // private addresses. Store lines are dropped when their goods belong to another merchant or are
  // not among the shop's goods.
  function forCustomers({ type, shid, cpname = '', riqi, state }: Call['data']) {
    const toStores = shipments.all.flatMap(({ lines }) => lines)
    const rows =
      type === STORES
        ? toStores.flatMap(line => {
            const one = stored.named(line.n000069Id)
            const bought = one.shid === Number(shid) && goods.find(({ mcid }) => mcid === one.mcid)
            return bought ? { one: bought, sl: Math.ceil(line.num) } : []
          })
        : ordered(shid, ({ htid }) => isPrivate(htid) === (type !== ENTERPRISES))
    return rows
      .filter(({ one }) => one.name.includes(cpname))
      .filter(({ one }) => wanted(state, `${type} ${riqi} ${one.mcid}`))
      .map(({ one, sl }) => ({
        cphtid: one.specs[0]!.cphtid,
        sl,
        ggsl: one.specs[0]!.smsl,
        mcid: one.mcid,
        mflx: 1,
        cpname: one.name,
        guige: `${one.specs[0]!.smsl}${one.specs[0]!.smdw}`,
      }))
  }
  // The type given here replaces the caller's while merchant, name, day and state stay, so the
  // counts pass the same filters as the list.
  const count = (data: Call['data'], type: string) => forCustomers({ ...data, type }).length
  platform.on('labelprint/total', ({ data }) => ({
    qysl: count(data, ENTERPRISES),
    tydzl: count(data, STORES),
    jiatingzl: count(data, '1910'),
    list: forCustomers(data),
  }))
  const typeNames: Record<string, string> = { 1909: '企业', 1910: '家庭', 1911: '自助店' }
  platform.on('labelprint/doprint', ({ data }) => {
    const one = goods.find(({ mcid }) => mcid === Number(data.mcid)) ?? refuse('没有这个商品')
    // This has to be the key that forCustomers looks up, or the goods would stay among the
    // unprinted ones.
    printed.add(`${data.type} ${data.riqi} ${one.mcid}`)
    const spec = one.specs[0]!
    // One call gives at most 20 labels: an sl of 2.3 makes 3, one of 50 makes 20, and total
    // repeats that number.
    return Array.from({ length: Math.min(Math.ceil(data.sl), 20) }, (_, place) => ({
      danxuhao: place + 1,
      total: Math.min(Math.ceil(data.sl), 20),
      mcid: one.mcid,
      ggcode: String(one.mcid % 1000),
      cpname: one.name,
      cpcode: String(one.mcid % 10_000),
      guige: `${spec.smsl}${spec.smdw}`,
      djname: '精选',
      riqi: data.riqi,
      shName: merchantName(one.shid),
      mdprice: '12.80',
      ydprice: '11.90',
      n000069id: spec.cphtid,
      lxname: typeNames[data.type],
      dpname: '湘味小馆(麓谷店)',
      gzdname: '麓谷自助店',
    }))
  })
  platform.on('labelprint/listdaochu', ({ data }) => {
    needs(data, 'riqi')
    // Without isMeant, enterprises and private addresses are summed together; shipments to stores
    // are not part of it.
    return ordered(data.shid).map(({ one, sl }) => ({ 商品: one.name, 数量: sl }))
  })
}
