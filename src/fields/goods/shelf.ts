import type { Amount } from '@/common/amount'
import { type Reply, reportCalls, storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Id } from './goodsRecord'
import type { ShelfClass, ShelfSource } from './useShelf'

/** 1 on the shelf, anything else off it. */
export const isOn = (state: unknown) => Number(state) === 1
/** What a tap on 上架 or 下架 makes of a row, as the services take it, and the word for it. */
export const otherState = (state: unknown) => (isOn(state) ? 2 : 1)
export const otherWord = (state: unknown) => (isOn(state) ? '下架' : '上架')
/** What is said once that is done. While staff review listings, the service tells that the goods waits for them. */
export const shelvedText = ({ msg }: Reply, text: string) => (msg?.includes('审核') ? msg : text)

/** One way to sell a goods, with all that it costs. */
export interface SpecPrices {
  cphtid: number
  /** Quantity and unit: 5斤. */
  mfname: string
  jiesuanjia: Amount
  ydyuanjia: Amount
  ydvipPrice: Amount
  state: Id
  jishu: Amount
  jdmaijia: Amount
  jdghj?: Amount
  shbutie?: Amount
  fishEgg?: Amount
}

/** A goods with the prices of its specs. */
export interface PricedGoods {
  mcid: Id
  cpmcId: Id
  name: string
  img?: string
  state: Id
  cphtid?: Id
  priceVoList: SpecPrices[]
}
/** Two goods may share a name: what they are sold in tells them apart. */
export function sizedName(name: string | undefined, sizes: readonly (string | undefined)[]) {
  const known = sizes.filter(Boolean).join('、')
  return `${name ?? ''}${known && `(${known})`}`
}
export const fullName = ({ name, priceVoList }: Pick<PricedGoods, 'name' | 'priceVoList'>) =>
  sizedName(
    name,
    priceVoList.map(({ mfname }) => mfname),
  )

export const sorts = (stockDown: number, stockUp: number) => [
  { text: '上架时间由近到远', value: 1 },
  { text: '上架时间由远到近', value: 2 },
  { text: '价格由高到低', value: 3 },
  { text: '价格由低到高', value: 4 },
  { text: '库存由高到低', value: stockDown },
  { text: '库存由低到高', value: stockUp },
]

/**
 * Puts rows in order where the service doesn't, as `sorts(5, 6)` names it: by the time on the shelf, by
 * price, by stock; odd numbers go down. What is sold without counting has an infinite stock.
 */
export const orderBy =
  <Row>(placeOf: (row: Row) => [time: string | undefined, price?: Amount, stock?: Amount]) =>
  (sort: Id) => {
    const by = Math.ceil(Number(sort) / 2) - 1
    const down = Number(sort) % 2 === 1
    return (row: Row, next: Row) => {
      const [one, other] = (down ? [next, row] : [row, next]).map(each => placeOf(each)[by])
      if (by === 0) return String(one ?? '').localeCompare(String(other ?? ''))
      return one === other ? 0 : (Number(one) || 0) - (Number(other) || 0)
    }
  }

export async function soldClasses() {
  const { data } = await storeCalls.get<ShelfClass[] | null>('eating/subCategoryList', {
    merchantId: session.shid,
  })
  return data ?? []
}

/** The goods of the current supplier. */
export const freshShelf: ShelfSource<PricedGoods> = {
  everything: '全部分类',
  sorts: sorts(6, 5),
  classes: soldClasses,
  async states() {
    const { data } = await reportCalls.post<Record<string, Amount> | null>(
      'business/productpricelistnew240604Total',
      { shid: session.shid },
    )
    return [
      { text: '全部', count: data?.total, id: '' },
      { text: '已上架', count: data?.stateNum, id: 1 },
      { text: '已下架', count: data?.xiajiaNum, id: 2 },
      { text: '已售罄', count: data?.shouqin, id: 3 },
    ]
  },
  async rows({ keyword, state, classId, sort, channel = '' }, pageNum, pageSize) {
    const { data } = await reportCalls.post<PricedGoods[] | null>(
      'business/productpricelistnew240604',
      {
        keys: keyword,
        pageNum,
        pageSize,
        shid: session.shid,
        states: state,
        xlid: classId,
        paixu: sort,
        isbp: '',
        lockShop: '',
        // No document names how the channel travels.
        zizhudian: channel,
      },
    )
    return (data ?? []).map(row => ({ ...row, priceVoList: row.priceVoList ?? [] }))
  },
}
