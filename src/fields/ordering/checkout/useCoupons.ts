import { computed, reactive, ref, watch } from 'vue'
import { xitong } from '@/common/config'
import { toast } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { patiently } from '@/common/patiently'
import { type CallSettings, storeService, tellBelow } from '@/common/requests'
import { useAction } from '@/components/useAction'
import type { Cart } from '../cart/useCart'
import type { Ordered } from '../payment/placeOrder'

/** In the order in which the services want to hear of them. */
const kinds = {
  platform: { reply: 'vlm_juan_obj', field: 'yhjid' },
  redPacket: { reply: 'honbaoobj', field: 'hbjid_hd' },
  reduction: { reply: 'manjianobj', field: 'mjjid_hd' },
  gift: { reply: 'manjianzwobj', field: 'manjianzw_hd' },
} as const
type Kind = keyof typeof kinds

/** A coupon that may be applied to cart lines. */
export interface Coupon {
  kind: Kind
  id: number
  type: number
  merchantId: number
  /** The industry it is for; empty for all. */
  tradeId: number | string
  name: string
  amount: number | string
  notes: string
  end_time: string
  /** 100: for the app alone. */
  download?: number
  /** A platform coupon: which of how many copies, and from how many goods on it counts. */
  code?: number
  totalYinliu?: number
  gz?: number
  /** A full reduction: from which amount on, and how much. */
  total_amount?: number | string
  surplus?: number | string
  /** The picture of a gift. */
  zppic?: string
  是否选中?: number
  checked: boolean
}

/** The web version can't use it, though it may have been chosen in the app. */
export const isForApp = ({ download }: Coupon) => !xitong && isYes(download)

const idsOf = (coupons: Coupon[]) => coupons.map(({ id }) => id).join(',')

interface Options {
  /** The lines, joined by ",", and what they come to. */
  gwcids: () => string
  amount: () => unknown
  /** The industry. */
  tradeId: string
  /** Which kinds can be used here, and then only those of the industry. */
  kinds?: readonly Kind[]
  /** What the service is told where none of a kind is chosen. */
  none?: string
}

/** The buyer's coupons for chosen cart lines. Which of them go together is the service's decision. */
export function useCoupons(options: Options) {
  const { gwcids, amount, tradeId: hyid, kinds: offered, none = '' } = options
  const list = ref<Coupon[]>([])
  const state = ref<'loading' | 'here' | 'failed'>('here')
  /** A choice from before, as long as the list has not been read. */
  let kept: Record<string, string> = {}
  const chosen = computed(() => list.value.filter(({ checked }) => checked))

  /** What totals and confirmation are told, kind by kind. */
  const couponIds = (): Record<string, string> =>
    Object.fromEntries(
      Object.entries(kinds).map(([kind, { field }]) => [
        field,
        (list.value.length
          ? idsOf(chosen.value.filter(coupon => coupon.kind === kind))
          : kept[field]) || none,
      ]),
    )

  const isHere = ({ kind, tradeId }: Coupon) =>
    (!offered || offered.includes(kind)) &&
    ((!offered && (kind === 'platform' || kind === 'gift')) ||
      ['', hyid].includes(String(tradeId ?? '')))

  /** What the service keeps for the next visit. */
  let told = ''
  const choice = () => JSON.stringify(couponIds())
  function tellChoice(settings?: CallSettings) {
    told = choice()
    const ids = { gwcmxids: gwcids(), ...couponIds() }
    return storeService.get('/shopping/couponSelectedCheck', ids, settings)
  }

  let questions = 0
  /** Until a new list is here, the choice from the last one holds. */
  async function load(settings: CallSettings = { mask: '请稍后...' }) {
    const question = ++questions
    state.value = 'loading'
    try {
      const asked = { amount: amount(), gwcids: gwcids() }
      const { data } = await patiently(() =>
        storeService.get<Record<string, Coupon[] | null>>('/shopping/getMyCouponList', asked, {
          ...settings,
          needsData: true,
        }),
      )
      // An older answer would choose again what was taken back meanwhile.
      if (question !== questions) return
      // Of another kind the same number may be another coupon.
      const wanted = couponIds()
      list.value = Object.entries(kinds)
        .flatMap(([kind, { reply, field }]) =>
          (data[reply] ?? []).map(coupon => ({
            ...coupon,
            kind: kind as Kind,
            checked:
              !isForApp(coupon) &&
              (isYes(coupon.是否选中) || wanted[field]!.split(',').includes(String(coupon.id))),
          })),
        )
        .filter(isHere)
      kept = {}
      told = choice()
      state.value = 'here'
    } catch (problem) {
      tellBelow(problem)
      if (question === questions) state.value = 'failed'
    }
  }

  const choose = useAction({
    mask: '请稍后...',
    // Whoever has just taken it back may tick it again.
    call: (coupon: Coupon) =>
      patiently(() =>
        storeService.get('/shopping/couponSelectedd', {
          yhqid: idsOf([...chosen.value, coupon]),
          gwcid: gwcids(),
          hdlx: coupon.type,
          merchantId: coupon.merchantId,
          curr_yhqid: coupon.id,
        }),
      ),
    message: false,
    done(_, coupon) {
      coupon.checked = true
    },
  })

  /** They lie open to be chosen from. */
  const choosing = ref(false)
  watch(choosing, open => {
    if (open) return load()
    // Whoever closes them without the button has chosen, too: what was taken back would return.
    if (state.value === 'here' && gwcids() && choice() !== told) tellChoice().catch(() => {})
  })

  return reactive({
    choosing,
    list,
    state,
    chosen,
    couponIds,
    load,
    toggle(coupon: Coupon) {
      if (!coupon.checked) return choose(coupon)
      coupon.checked = false
    },
    /** Has the service keep the choice; a refusal is told, and the totals answer for it. */
    async confirm() {
      if (!gwcids()) return toast('请选择商品再用券', 5000)
      await patiently(() => tellChoice({ mask: '请稍后..' }))
    },
    /** Goes on with a choice that was made for an earlier order. */
    keep(ids: Record<string, string>) {
      list.value = []
      kept = ids
    },
    clear() {
      list.value = []
      kept = {}
    },
  })
}
export type Coupons = ReturnType<typeof useCoupons>

/** Has a cart's amounts follow the coupons that are chosen for it. */
export function followCoupons(cart: Cart, coupons: Coupons) {
  // What was chosen lowers the sum.
  watch(
    () => coupons.choosing,
    open => open || cart.summary.reload(),
  )
  /** What was chosen at an earlier visit still does: the service marks it in the list. */
  async function recall(settings?: CallSettings) {
    const before = JSON.stringify(coupons.couponIds())
    await coupons.load(settings)
    if (JSON.stringify(coupons.couponIds()) === before) return false
    cart.summary.reload()
    return true
  }
  let recalling: Promise<unknown> | undefined
  const stop = watch(
    () => Boolean(cart.ids && cart.summary.state === 'here'),
    isHere => {
      if (!isHere) return
      stop()
      recalling = recall({ refused: false, offline: false })
    },
  )
  return {
    /** They are asked for once the first sum is here. */
    recalled: () => recalling,
    problem: async () =>
      coupons.state === 'failed' && (await recall()) && '优惠券刚加载出来，请核对金额后再支付',
  }
}

/** Tells the service which coupons an order has used up. */
export const noteCoupons = ({ orderid, summary: { yhje, yhjid } }: Ordered) =>
  storeService
    .post('/orderdetail/ddquan', { ddid: orderid, dikoujine: yhje, shids: -1, yhqids: yhjid })
    .catch(() => {})
