import { watch } from 'vue'
import { WATER } from '@/common/industries'
import { storeService } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { isAsked, silently } from '@/components/unasked'
import {
  type CheckoutSummary,
  type Coupons,
  goesAlong,
  shopCart,
  useCart,
  useCoupons,
  withMarks,
} from '@/fields/ordering'
import { bucketsIn, type Line, matchOptions } from './waterOptions'

/** The lines of one shop as their service sends them. */
interface SentGroup {
  shid?: number
  shname?: string
  fullReductions?: string[] | null
  // biome-ignore lint/suspicious/noExplicitAny: `withMarks` reads what it needs.
  data?: any[] | null
}

/** The cart that every shop but those of fresh produce keeps for itself; `specs` are all that is wanted of it. */
export function useShopCart(
  shid: string,
  hyid: string,
  couponIds: () => object = () => ({ yhjid: '', mjjid_hd: '', hbjid_hd: '', manjianzw_hd: '' }),
  specs?: string,
) {
  const isWanted = ({ cphtid }: Line) => !specs || specs.split(',').includes(String(cphtid))
  const cart = useCart({
    // Whoever sees a part knows nothing of what an order of the others has become.
    name: spaced(hyid, shid, specs),
    async read() {
      const { data } = await storeService.post<SentGroup[] | null>(
        'web/cartListNew',
        { shid, hyid },
        { unsaid: ['重复'] },
      )
      const groups = (data ?? []).map(({ shid: merchantId = Number(shid), ...group }) => ({
        ...withMarks({
          merchantId,
          merchant: group.shname ?? '',
          // Water stands before its deposit: of a long order only the first lines are shown.
          product: (group.data ?? [])
            .filter(isWanted)
            .map(line => ({ ...line, norms: line.norms ?? line.daguige }))
            .sort((one, other) => Number(goesAlong(one.cpname)) - Number(goesAlong(other.cpname))),
        }),
        offers: (group.fullReductions ?? []).filter(Boolean),
      }))
      return [{ title: '', groups: groups.filter(({ product }) => product.length) }]
    },
    async sum(gwcmxids) {
      const { data } = await storeService.post<CheckoutSummary>(
        'web/huizongjine',
        { gwcmxids, ...couponIds() },
        { refused: false, offline: false },
      )
      return data
    },
    remove: ggids => storeService.form('shopping/addCart', { ggids, sl: 0 }),
    profile: () => shopCart(shid, hyid),
    zeroRemoves: true,
  })
  // Deposits follow their buckets.
  const held = () => cart.lines.map(({ gwcid, sl }) => `${gwcid} ${sl}`).join()
  if (Number(hyid) === WATER)
    watch(held, (_, before) => {
      const former = new Map(before.split(',').map(line => line.split(' ') as [string, string]))
      const newBuckets = ({ gwcid, sl, norms }: Line) =>
        before ? Math.max(0, sl - Number(former.get(String(gwcid)) ?? 0)) * bucketsIn(norms) : 0
      const match = () => matchOptions(shid, hyid, cart, newBuckets)
      return isAsked() ? match() : silently(match)
    })
  return cart
}

/** The same cart with the coupons that lower its sum; `more` is what else the sum depends on. */
export function useCartWithCoupons(
  shid: string,
  hyid: string,
  more: () => object = () => ({}),
  specs?: string,
) {
  const coupons: Coupons = useCoupons({
    gwcids: () => cart.ids,
    amount: () => cart.summary.value?.vipPrice,
    tradeId: hyid,
    kinds: ['redPacket', 'reduction'],
  })
  const cart = useShopCart(shid, hyid, () => ({ ...coupons.couponIds(), ...more() }), specs)
  return { cart, coupons }
}
