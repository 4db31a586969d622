import { round, times } from '@/common/amount'
import { namesMissing } from '@/common/labels/missingLabels'
import type { ShelfLabel } from '@/common/labels/shelfLabel'
import type { OfflineStore } from '@/common/offlineStores'
import { reportCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'

/** How long the screens of shelf labels leave a message standing: milliseconds. */
export const MESSAGE = 2500
export const labelCalls = reportCalls.with({ stays: MESSAGE })

/** 100 for weighed goods. */
export type WeighFlag = 100 | 101

export interface Shelf {
  hjId: number
  hjmc: string
}

export interface ShelfGoods {
  zzdcpId: number
  cpmc: string
  guige: string
  /** Member price. */
  hyj: number
  /** Regular price. */
  fhyj: number
  /** Its numbered place on the shelf. */
  place?: string
  /** As the service has listed it: where it wants that back. */
  record?: PricedGoods
}

/** With its size: a goods may lie there in several. */
export const goodsName = ({ cpmc, guige }: ShelfGoods) => spaced(cpmc, guige)

/** Where the shelves of a store, their goods and the labels of these come from. */
export interface ShelfSource {
  shelves(): Promise<Shelf[] | null>
  goods(shelf: Shelf): Promise<ShelfGoods[] | null>
  labels(chosen: ShelfGoods[]): Promise<ShelfLabel[]>
  /** What an empty shelf lacks. */
  nothing: string
  /** Why there are no shelves: in a message, and in their place. */
  noShelves: [told: string, shown: string]
  /** Where the names begin on standard labels, in dots. */
  nameAt?: number
}

interface SignedShelfLabelRecord extends ShelfGoods {
  ewm: string
  sh: string
  cpbm: string
  pul: string
  /** The share of the price that is paid: 0.85; 0 without a discount. */
  zhekou: number
}

const NO_SHELVES = '没有放这类商品的货架'
const tenths = (share: number) => round(times(share, 10), 1)

/** Goods that the store has signed for. */
export function signedGoods(store: OfflineStore, weighFlag: WeighFlag): ShelfSource {
  const asked = { zzdId: store.offlineStoreId, sfbp: weighFlag }
  const family = '/signForLabelPrinting/'
  return {
    nothing: '这个货架没有已签收的商品',
    noShelves: ['暂无货架数据', NO_SHELVES],
    shelves: async () => (await labelCalls.post<Shelf[]>(`${family}shelfInquiry`, asked)).data,
    async goods({ hjId }) {
      const path = `${family}productsSignedFor`
      return (await labelCalls.post<ShelfGoods[]>(path, { ...asked, hjId })).data
    },
    async labels(chosen) {
      const path = `${family}labelPrintReturn`
      const { data } = await labelCalls.post<SignedShelfLabelRecord[]>(path, chosen)
      return (data ?? []).map(record => ({
        cpName: record.cpmc,
        dw: record.guige,
        mdj: record.hyj,
        fhyj: record.fhyj,
        sh: record.sh,
        qrcode: record.ewm,
        cpHtId: record.zzdcpId,
        n15069C1: record.cpbm,
        plu: record.pul,
        zk: tenths(record.zhekou),
      }))
    },
  }
}

/** As the service lists goods by their prices; the rows go back whole. */
interface PricedGoods {
  n69: number
  cpName: string
  dw: string
  vip: number
  novip: number
  positionCode?: string
}
interface ShelfPriceLabelRecord extends PricedGoods {
  qrcode: string
  shanghu: string
  n15069C1: string
  pul: string
  zhekou: number
}

/** Goods whose price has changed, or all goods. */
export function pricedGoods(
  { offlineStoreId }: OfflineStore,
  weighFlag: WeighFlag,
  everything: boolean,
): ShelfSource {
  const asked = { offlineStoreId, weighFlag, priceChange: everything ? -1 : 100 }
  return {
    nothing: everything ? '这个货架没有商品' : '这个货架没有改价商品',
    noShelves: ['暂无数据', everything ? NO_SHELVES : '这类商品没有改价'],
    nameAt: 80,
    async shelves() {
      const { data } = await labelCalls.get<{ shelfId: number; shelfName: string }[] | null>(
        '/offline/label/shelvesListNew',
        asked,
      )
      return (data ?? []).map(({ shelfId, shelfName }) => ({ hjId: shelfId, hjmc: shelfName }))
    },
    async goods({ hjId }) {
      const { data } = await labelCalls.get<PricedGoods[] | null>('/offline/label/productList', {
        ...asked,
        shelfId: hjId,
      })
      return (data ?? []).map(record => ({
        zzdcpId: record.n69,
        cpmc: record.cpName,
        guige: record.dw,
        hyj: record.vip,
        fhyj: record.novip,
        place: record.positionCode,
        record,
      }))
    },
    async labels(chosen) {
      const names = chosen.map(goodsName)
      const { data } = await labelCalls
        .post<ShelfPriceLabelRecord[]>(
          '/offline/labelPrinting',
          { list: chosen.map(({ record }) => ({ ...record, jishu: 1 })), weighingId: weighFlag },
          { needsData: true },
        )
        .catch(namesMissing(names, '全部商品'))
      return data.map(record => ({
        cpName: record.cpName,
        dw: record.dw,
        mdj: record.vip,
        fhyj: record.novip,
        sh: record.shanghu,
        qrcode: record.qrcode,
        cpHtId: record.n69,
        n15069C1: record.n15069C1,
        plu: record.pul,
        zk: tenths(record.zhekou),
      }))
    },
  }
}
