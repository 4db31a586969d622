import type { Amount } from '@/common/amount'
import { openPage } from '@/common/navigation'
import { storeService } from '@/common/requests'
import {
  amountsOf,
  type CartProfile,
  placeOrder,
  useCart,
  useCheckout,
  useDeliverySlot,
  withMarks,
} from '@/fields/ordering'

/** The community whose members buy together. */
export interface Community {
  communityId: string | number
  addr?: string
  xqmc?: string
}

/** What a member takes of a community's goods. */
export const communityCart = (hdid: string | number): CartProfile => ({
  path: '/web/addcartxiaoqu',
  send: 'query',
  fields: { hdid },
  announce() {},
})

interface SentLine {
  gwcid: number
  cphtid: number
  mcid: number
  img: string
  djname?: string
  mcname: string
  smsl: number | string
  smdw: string
  smzj: Amount
  smyzj: Amount
  sl: number
}

export const useCommunityCart = (hdid: string | number) =>
  useCart({
    name: `community ${hdid}`,
    async read() {
      const { data } = await storeService.post<SentLine[] | null>(
        '/web/xiaoqulistcart',
        { hdid },
        { send: 'query' },
      )
      const lines = (data ?? []).filter(({ sl }) => sl > 0)
      const product = lines.map(line => ({
        ...line,
        shuliang: line.sl,
        cpname: line.mcname,
        norms: `${line.smsl}${line.smdw}`,
        vipPrice: Number(line.smzj),
        noVipPrice: Number(line.smyzj),
        buhuo: Number.POSITIVE_INFINITY,
        checked: true,
      }))
      return [{ title: '', groups: [withMarks({ merchantId: 0, merchant: '', product })] }].filter(
        () => lines.length,
      )
    },
    async sum(ids) {
      const { data } = await storeService.post<{ payable: Amount }[] | null>(
        '/web/xiaoqulistJine',
        { ids, hdid },
        { send: 'query', refused: false, offline: false },
      )
      return data?.[0] && { activityPrice: data[0].payable }
    },
    async remove(_, lines) {
      for (const { cphtid } of lines)
        await storeService.post(
          '/web/addcartxiaoqu',
          { cphtid, hdid, num: 0, type: 1 },
          { send: 'query' },
        )
    },
    profile: () => communityCart(hdid),
  })

/** `paid` follows a paid order: the goods can be fetched. */
export function useCommunityCheckout(
  hdid: string | number,
  cart: ReturnType<typeof useCommunityCart>,
  paid: () => unknown,
) {
  const slot = useDeliverySlot()
  return useCheckout({
    cart,
    amounts: () => amountsOf(cart.summary.value ?? {}),
    place: ids =>
      placeOrder(`/web/doorderxiaoqu?${new URLSearchParams({ ids, hdid: String(hdid) })}`, {}),
    pay: ({ remark }) => ({
      pssjid: slot.value ?? '-1',
      remark,
      mjids: '',
      yhqPtid: '-1',
      yhqShids: '',
    }),
    paid,
  })
}

export interface CommunityGoodsLine {
  img?: string
  djname?: string
  productName: string
  num: number
  norms: string
  activityPrice: Amount
  originalPrice?: Amount
}

/** The code by which an order is handed over: "order=123&community=45", whatever the names. */
export function readPickupCode(text: string) {
  const [, orderNo, communityId] = /^[^=]*=([^&=]+)&[^=]*=([^=&]+)$/.exec(text.trim()) ?? []
  return orderNo && communityId ? { orderNo, communityId } : undefined
}
export const openCommunityOrder = (order: { orderNo: unknown; communityId: unknown }) =>
  openPage('/pages/shouhuoxinxi/shouhuoxinxi', order)
