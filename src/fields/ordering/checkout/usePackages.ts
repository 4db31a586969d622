import type { Amount } from '@/common/amount'
import { toDate } from '@/common/period'
import { storeService } from '@/common/requests'
import { type CartLine, useCart } from '../cart/useCart'
import type { Delivery } from '../cart/useDelivery'
import { placeOrder } from '../payment/placeOrder'
import { amountsOf, type CheckoutSummary } from '../payment/summary'
import { useCheckout } from './useCheckout'

/** Goods that are sold together at one price for a limited time. */
interface PackageCartEntry {
  activityId: number
  /** The cart lines of its goods, joined by ",". */
  gwcids: string
  name: string
  packageNum: number
  /** Pictures and names of the goods, joined by "," in the same order. */
  img: string
  productName: string
  activityPrice: Amount
  originalPrice: Amount
  cartNum: number
  endTime: string
}

export interface PackageLine extends CartLine {
  activityId: number
  entry: PackageCartEntry
  shopList: { img: string; name: string }[]
}

/** The packages in a buyer's cart. Each is one line, known by its activity. */
export const usePackageCart = () =>
  useCart({
    name: '套餐',
    unit: '套餐',
    limit: '限购数量',
    joinsUnticked: true,
    key: ({ gwcid }) => gwcid,
    async read() {
      const { data } = await storeService.get<PackageCartEntry[] | null>(
        '/activity/packageSection/cartList',
        {},
        { unsaid: ['重复'] },
      )
      if (!data?.length) return []
      return [{ title: '', groups: [{ merchantId: 0, merchant: '', product: data.map(line) }] }]
    },
    async sum(ids) {
      const none = { gwcmxids: '', yhjid: '', mjjid_hd: '', hbjid_hd: '', manjianzw_hd: '' }
      const { data } = await storeService.post<CheckoutSummary>(
        'web/huizongjine',
        { activityId: ids, ...none },
        { refused: false, offline: false },
      )
      return data
    },
    remove: activityIds => storeService.get('/shopping/addCart', { ggids: '', sl: 0, activityIds }),
    profile: ({ gwcid }) => ({
      name: `package ${gwcid}`,
      path: '/activity/packageSection/addCart',
      id: 'activityId',
      fields: {},
      announce() {},
    }),
  })

function line(entry: PackageCartEntry): PackageLine {
  const names = (entry.productName ?? '').split(',')
  return {
    entry,
    shopList: (entry.img ?? '').split(',').map((img, place) => ({ img, name: names[place] ?? '' })),
    isOver: toDate(entry.endTime).getTime() < Date.now(),
    activityId: entry.activityId,
    gwcid: entry.activityId,
    cphtid: entry.activityId,
    mcid: 0,
    cpname: entry.name,
    img: '',
    norms: '',
    vipPrice: Number(entry.activityPrice),
    noVipPrice: Number(entry.originalPrice),
    sl: Number(entry.cartNum),
    buhuo: Number.POSITIVE_INFINITY,
    checked: true,
  }
}

/** From packages to a paid order; they take no coupons. */
export function usePackageCheckout(cart: ReturnType<typeof usePackageCart>, delivery: Delivery) {
  const entries = () => (cart.chosen as PackageLine[]).map(({ entry }) => entry)
  return useCheckout({
    cart,
    asItStands: true,
    // The price of a package is the goods' price, not a reduction of it.
    amounts: () => amountsOf({ ...cart.summary.value, activityPrice: undefined }),
    checks: [seen => delivery.problem(true, seen)],
    place: () =>
      placeOrder('web/doorder_taocan', {
        ids: entries()
          .map(({ gwcids }) => gwcids)
          .join(','),
        n000067: String(delivery.facts.value?.store?.communityId ?? ''),
        b000367: '',
        istaocan: 100,
      }),
    arrival: () => delivery.arrival(),
    payTerms: ({ remark }) => ({
      pssjid: delivery.facts.value?.pstime_ID ?? '',
      remark,
      mjids: -1,
      yhqPtid: -1,
      yhqShids: -1,
    }),
  })
}
