import { type Amount, minus } from '@/common/amount'
import { openPage } from '@/common/navigation'
import { type CallSettings, storeService } from '@/common/requests'
import {
  amountsOf,
  type CartProfile,
  type CheckoutSummary,
  type Coupons,
  noteCoupons,
  placeOrder,
  sizeText,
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

/** Goods that no community has ordered are handed over nowhere; the phone may not tell where it is. */
export const NOWHERE = '没有找到附近参加活动的小区'

interface CommunityGoods {
  mcid: number
  cphtid: number
  img: string
  djname?: string
  mcname: string
  smsl: number | string
  smdw: string
  smzj: Amount
  smyzj: Amount
  sl: number
}

interface CommunityActivityGoods extends CommunityGoods {
  /** What is left of it for the activity. */
  buhuo: number
}

/** What a community can buy together. */
export async function communityGoods(hdid: string | number, pageNum: number, pageSize: number) {
  const question = { cityId: 430100, pageNum, pageSize, hdid }
  return (await storeService.post<CommunityActivityGoods[] | null>('/web/xiaoqulist', question))
    .data
}

/** What a member takes of a community's goods. */
export const communityCart = (hdid: string | number): CartProfile => ({
  name: `community ${hdid}`,
  async read(settings) {
    const lines = await readCommunityCart(hdid, settings)
    return lines.map(({ cphtid, sl }) => [cphtid, sl])
  },
  path: '/web/addcartxiaoqu',
  send: 'query',
  fields: { hdid },
  announce() {},
})

interface SentLine extends CommunityGoods {
  gwcid: number
}

async function readCommunityCart(hdid: string | number, settings: CallSettings = {}) {
  const { data } = await storeService.post<SentLine[] | null>(
    '/web/xiaoqulistcart',
    { hdid },
    { send: 'query', ...settings },
  )
  return data ?? []
}

/** `couponIds` are the coupons that the buyer has chosen, by kind. */
export const useCommunityCart = (hdid: string | number, couponIds: () => Record<string, string>) =>
  useCart({
    name: `community ${hdid}`,
    async read() {
      const lines = (await readCommunityCart(hdid)).filter(({ sl }) => sl > 0)
      const product = lines.map(line => ({
        ...line,
        shuliang: line.sl,
        cpname: line.mcname,
        norms: [sizeText(line), line.djname].filter(Boolean).join(' · '),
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
      const silent = { refused: false, offline: false } as const
      const question = { gwcmxids: ids, ...couponIds() }
      const [amounts, summary] = await Promise.all([
        storeService.post<{ money: Amount; payable: Amount }[] | null>(
          '/web/xiaoqulistJine',
          { ids, hdid },
          { send: 'query', ...silent },
        ),
        storeService.get<CheckoutSummary>('shopping/getHt', question, {
          ...silent,
          needsData: true,
        }),
      ])
      const [amount] = amounts.data ?? []
      return amount && { ...summary.data, activityPrice: amount.money, payable: amount.payable }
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
    zeroRemoves: true,
    async stock({ cphtid }) {
      const goods = await communityGoods(hdid, 1, 1000)
      // Without any goods in the answer nobody knows what is left.
      if (!goods?.length) return undefined
      const own = goods.find(one => Number(one.cphtid) === Number(cphtid))
      return own ? Number(own.buhuo ?? Number.POSITIVE_INFINITY) : 0
    },
  })

/** `paid` follows a paid order: the goods can be fetched. */
export function useCommunityCheckout(
  hdid: string | number,
  cart: ReturnType<typeof useCommunityCart>,
  coupons: Coupons,
  paid: () => unknown,
) {
  const slot = useDeliverySlot()
  return useCheckout({
    asItStands: true,
    hdid,
    reports: true,
    cart,
    coupons,
    nothing: '请先勾选商品',
    amounts() {
      const summary = cart.summary.value ?? {}
      const due = Number(summary.payable) || 0
      const amounts = amountsOf(summary)
      return { ...amounts, due, fromBalance: Math.max(0, minus(amounts.forFriend, due)) }
    },
    checks: [() => !hdid && `${NOWHERE}，暂时不能下单`],
    place: ids =>
      placeOrder(`/web/doorderxiaoqu?${new URLSearchParams({ ids, hdid: String(hdid) })}`, {}),
    placed: order => void noteCoupons(order),
    payTerms: ({ remark, summary: { mjjid, yhjid, shjid } }) => ({
      pssjid: slot.value ?? '-1',
      remark,
      mjids: mjjid,
      yhqPtid: yhjid || '-1',
      yhqShids: shjid,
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
  status?: string
}

/** The code by which an order is handed over: "order=123&community=45", whatever the names. */
export function readPickupCode(text: string) {
  const [, orderNo, communityId] = /^[^=]*=([^&=]+)&[^=]*=([^=&]+)$/.exec(text.trim()) ?? []
  return orderNo && communityId ? { orderNo, communityId } : undefined
}
export const openCommunityOrder = (order: { orderNo: unknown; communityId: unknown }) =>
  openPage('/pages/shouhuoxinxi/shouhuoxinxi', order)
