import { isYes } from '@/common/flags'
import { storeService } from '@/common/requests'
import { type Mode, operatorOf } from '../goods'
import type { CheckoutSummary } from '../payment/summary'
import { type CartProfile, tellLines } from './cart'
import { type CartGroup, type CartLine, useCart } from './useCart'

/** By the days on which the goods arrive. */
type SentCart = Record<string, CartGroup[] | undefined>
const dayTitles = { tomorrow: '明天送达', afterTomorrow: '后天送达' }

/** A cart in one list, shop by shop: of fresh produce, or of an industry of general merchandise. */
async function readShops(hyid?: string, shid?: string) {
  type Group = { shid: number; shname?: string; data?: CartLine[] | null }
  const settings = { unsaid: ['重复'] }
  const { data } = await (hyid
    ? storeService.post<Group[] | null>('shopping/getUserGoodsNew', { hyid }, settings)
    : storeService.get<Group[] | null>('shopping/getUserGoods', {}, settings))
  const wanted = (data ?? []).filter(group => !shid || String(group.shid) === shid)
  const groups = wanted.map(group =>
    withMarks({
      merchantId: group.shid,
      merchant: group.shname ?? '',
      product: group.data ?? [],
    }),
  )
  return [{ title: '', groups }]
}

/**
 * The cart of fresh goods, or of an industry of general merchandise. `couponIds` are the coupons that the
 * totals count in; of general merchandise one shop may be wanted alone.
 */
export const usePurchaseCart = (
  mode: Mode,
  couponIds: () => object,
  merchandise?: string,
  byShop = false,
  shid?: string,
) =>
  useCart({
    name: merchandise ?? mode,
    goodsPage: merchandise && '/pages/baihuo/shangpinxiangqing',
    async read() {
      if (merchandise || byShop) return readShops(merchandise, shid)
      const { data } = await storeService.get<SentCart | null>(
        '/shopping/shoppingCart',
        operatorOf(mode),
        { unsaid: ['重复'] },
      )
      return Object.entries(dayTitles).map(([day, title]) => ({
        title,
        groups: (data?.[day] ?? []).map(withMarks),
      }))
    },
    async sum(gwcmxids) {
      const chosen = { ...operatorOf(mode), gwcmxids, ...couponIds() }
      const settings = { refused: false, offline: false } as const
      return (await storeService.post<CheckoutSummary>('web/huizongjine', chosen, settings)).data
    },
    tick: gwcid => storeService.get('shopping/gxGwcByid', { gwcid }, { unsaid: ['重复操作'] }),
    remove: ggids => storeService.form('shopping/addCart', { ggids, sl: 0 }),
    profile: lineCart,
    zeroRemoves: Boolean(merchandise) || byShop,
  })

export interface SentLine extends CartLine {
  shuliang: number | string
  sfgx?: number | string
}

/** How much there is of a goods is for the service to say. */
export const withMarks = ({ product, ...group }: CartGroup): CartGroup => ({
  ...group,
  product: ((product ?? []) as SentLine[]).map(line => ({
    ...line,
    sl: Number(line.shuliang),
    buhuo: Number.POSITIVE_INFINITY,
    checked: isYes(line.sfgx),
  })),
})

const lineCart = ({ gwcid }: CartLine): CartProfile => ({
  name: `line ${gwcid}`,
  path: 'web/addcartgwc',
  send: 'form',
  fields: { gwcid },
  announce: tellLines,
})
