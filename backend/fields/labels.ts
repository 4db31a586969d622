import { type Platform, refuse } from '../platform'
import { storeShelves as shelves } from '../records/storeGoods'

const WEIGHED = 100
const WAITING = 101
const PRINTED = 100

const MERCHANTS =
  '青禾蔬菜 老周鲜肉铺 农家禽蛋 王记豆制品 湘江水产 金健粮油 长康食品 湘山干货'.split(' ')

export default function labels(platform: Platform) {
  /** The union merchant's store weighs nothing. */
  const shelvesAt = (store: unknown, kind: unknown) =>
    Number(kind) === WEIGHED ? (Number(store) === 6003 ? [] : shelves[100]) : shelves[101]
  const goods = [...shelves[101], ...shelves[100]].flatMap(shelf => shelf.goods)

  platform.on('offline/label/priceChange', ({ data }) =>
    Number(data.weighFlag) === WEIGHED ? [] : shelves[101][0]!.goods.slice(0, 3),
  )
  platform.on('signForLabelPrinting/shelfInquiry', ({ data }) =>
    shelvesAt(data.zzdId, data.sfbp).map(({ hjId, hjmc }) => ({ hjId, hjmc })),
  )
  platform.on(
    'signForLabelPrinting/productsSignedFor',
    ({ data }) =>
      shelvesAt(data.zzdId, data.sfbp)
        .find(({ hjId }) => hjId === data.hjId)
        ?.goods.map(({ merchant, ...row }) => row) ?? [],
  )
  platform.on('signForLabelPrinting/labelPrintReturn', ({ data }) => {
    const wanted = Object.values(data).map(({ zzdcpId }) => zzdcpId)
    if (!wanted.length) refuse('请选择要打印的商品')
    return goods
      .filter(({ zzdcpId }) => wanted.includes(zzdcpId))
      .map(({ merchant, ...row }) => ({
        ...row,
        stdId: row.zzdcpId,
        ewm: `${row.zzdcpId},${row.zzdcpId % 1000}`,
        rq: '2026-12-22',
        sh: merchant,
        tydName: '',
        cpbm: String(row.zzdcpId % 1000).padStart(4, '0'),
        pul: String(row.zzdcpId % 1000).padStart(3, '0'),
        zhekou: row.zzdcpId % 7 === 5 ? 0.85 : 0,
      }))
  })

  /** The goods whose labels are printed, by store and day. */
  const printed = new Set<string>()
  const mark = (store: unknown, day: unknown, id: unknown) => [store, day, id].join(' ')
  const changed = ({ offlineStoreId, date }: Record<string, string>, status: number) =>
    goods
      .filter(({ zzdcpId }) => (zzdcpId + Number(date?.slice(-2))) % 5 === 0)
      .filter(
        ({ zzdcpId }) => printed.has(mark(offlineStoreId, date, zzdcpId)) === (status === PRINTED),
      )
  platform.on('offline/worker/labelStatus', ({ data }) =>
    [
      { value: WAITING, text: '未打印' },
      { value: PRINTED, text: '已打印' },
    ].map(tab => ({ ...tab, num: changed(data, tab.value).length })),
  )
  platform.on('offline/worker/labelList', ({ data }) =>
    changed(data, Number(data.status))
      .filter(({ cpmc }) => cpmc.includes(data.keyword))
      .map(({ zzdcpId, cpmc, guige, hyj }) => ({
        productName: `${cpmc} ${guige}`,
        cphtId: zzdcpId + 40_000,
        stock: (zzdcpId % 9) + 2.6,
        activityPrice: hyj,
        n000069C1: `${zzdcpId},${zzdcpId % 1000}`,
        n15069C1: String(zzdcpId + 40_000),
        n15192C1: '',
        time: data.date,
        type: 1,
      })),
  )
  platform.on('offline/worker/labelPrint', ({ data }) =>
    (data.detailParamList as Record<string, string>[]).map(({ n000069C1, ...asked }) => {
      const { zzdcpId, cpmc, guige, fhyj, merchant } = goods.find(
        each => each.zzdcpId === Number.parseInt(n000069C1!, 10),
      )!
      printed.add(mark(asked.offlineStoreId, asked.time, zzdcpId))
      return {
        productName: cpmc,
        n000069C1,
        activityPrice: asked.price,
        noVipPrice: fhyj,
        date: asked.time,
        merchantCode: String(zzdcpId % 1000).padStart(4, '0'),
        cphtId: zzdcpId + 40_000,
        merchant,
        norms: guige,
        printNum: asked.printNum,
      }
    }),
  )
  platform.on('offline/param/labelDetail', () => [
    { labelId: 1, lenth: '60', selected: 100 },
    { labelId: 2, lenth: '40', selected: 101 },
  ])

  platform.on('IncreaseInventory/StockChecks/SelectSh', ({ data }) => {
    const merchants = Array.from({ length: 34 }, (_, index) => {
      const name = MERCHANTS[index % MERCHANTS.length]!
      const branch = Math.floor(index / MERCHANTS.length)
      return { merchantId: 2001 + index, name: branch ? `${name} ${branch + 1} 店` : name }
    }).filter(({ name }) => name.includes(data.shName))
    return merchants.slice((data.pageNum - 1) * data.pageSize, data.pageNum * data.pageSize)
  })
}
