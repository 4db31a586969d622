import { reactive } from 'vue'
import { type Amount, minus, sum, times } from '@/common/amount'
import { storeService } from '@/common/requests'
import {
  followCart,
  type GoodsSpec,
  patiently,
  quantityOf,
  setCartQuantity,
  shopCart,
  sizeText,
} from '@/fields/ordering'

/** What a shop sells along with its water: a deposit for the bucket, carrying it upstairs. */
interface SurchargeOption {
  name: string
  cphtId: number
  vipPrice: Amount
  noVipPrice: Amount
  cartNum: number | string
}

interface Option {
  name: string
  /** 0 for the free choice. */
  cphtid: number
  vipPrice: Amount
  noVipPrice: Amount
  sl: number
  buhuo: number
}

export const kinds = {
  空桶押金: { free: '有同品牌空桶(无需押金)', missing: '请选择空桶押金' },
  爬楼服务: { free: '有电梯或1-2层(无需费用)', missing: '请选择爬楼服务' },
} as const
export type Kind = keyof typeof kinds
const kindNames = Object.keys(kinds) as Kind[]

type Surcharges = Partial<Record<Kind, SurchargeOption[] | null>>

async function readOptions(merchantId: string) {
  const path = '/eating/bottledWater/merchantProductSurcharge'
  type Options = { surcharge?: Surcharges | null; vipFlag?: number }
  // Each change of a cart asks again.
  const reply = await patiently(() =>
    storeService.get<Options | null>(path, { merchantId }, { unsaid: ['重复'] }),
  )
  return reply.data
}

/** How many buckets are sold as one: 5 of "5桶". */
const bucketsIn = (size: string) => Number(/^(\d+)桶$/.exec(size)?.[1] ?? 1)
export const bucketsOf = (spec: GoodsSpec) => bucketsIn(sizeText(spec))

/**
 * Paid options without a bucket, left behind where lines were removed one by one: what the cart holds
 * too much of each.
 */
export async function loneOptions<Line extends { cphtid: number; sl: number; norms: string }>(
  merchantId: string,
  lines: Line[],
) {
  const kindsOfOptions = Object.values((await readOptions(merchantId))?.surcharge ?? {}).map(
    options => (options ?? []).map(({ cphtId }) => Number(cphtId)),
  )
  const isOne = ({ cphtid }: Line, ids = kindsOfOptions.flat()) => ids.includes(Number(cphtid))
  const buckets = sum(
    lines.filter(line => !isOne(line)).map(({ sl, norms }) => times(sl, bucketsIn(norms))),
  )
  return kindsOfOptions.flatMap(ids => {
    const held = lines.filter(line => isOne(line, ids))
    let over = minus(sum(held.map(({ sl }) => sl)), buckets)
    return held.flatMap(line => {
      const by = Math.min(line.sl, Math.max(0, over))
      over -= by
      return by ? [{ line, by }] : []
    })
  })
}

/** The options of a water shop; paid ones follow the number of buckets in the cart. */
export function waterOptions(shid: string, hyid: string) {
  const cart = shopCart(shid, hyid)
  followCart(() => cart)
  const held = (spec: { cphtid: number; sl: number; buhuo: number }) => quantityOf(spec, cart)
  const state = reactive({
    options: { 空桶押金: [], 爬楼服务: [] } as Record<Kind, Option[]>,
    chosen: {} as Partial<Record<Kind, number>>,
    /** Member prices apply. */
    isMember: false,
    /** Until they are known, buckets would come without the deposit. */
    known: false,
  })
  const { options, chosen } = state
  let questions = 0

  async function load(spec: GoodsSpec) {
    state.known = false
    const question = ++questions
    const data = await readOptions(shid)
    // Another goods has been opened meanwhile.
    if (question !== questions) return
    state.isMember = Number(data?.vipFlag) === 100
    for (const kind of kindNames) {
      const paid = (data?.surcharge?.[kind] ?? []).map(({ cphtId, cartNum, ...option }) => ({
        ...option,
        cphtid: cphtId,
        sl: Number(cartNum) || 0,
        buhuo: Number.POSITIVE_INFINITY,
      }))
      const free = {
        name: kinds[kind].free,
        cphtid: 0,
        vipPrice: 0,
        noVipPrice: 0,
        sl: 0,
        buhuo: 0,
      }
      options[kind] = paid.length ? [free, ...paid] : []
      const bought = Math.max(
        0,
        options[kind].findIndex(option => option.cphtid && held(option) > 0),
      )
      chosen[kind] = options[kind].length && held(spec) ? bought : undefined
    }
    state.known = true
  }

  const paidOptions = () =>
    kindNames
      .map(kind => options[kind][chosen[kind] ?? 0])
      .filter((option): option is Option => Boolean(option?.cphtid))

  /** One after the other; when one is refused, those before it are taken back. */
  async function change(
    steps: { spec: { cphtid: number; sl: number; buhuo: number }; by: number }[],
  ) {
    const done: typeof steps = []
    try {
      for (const step of steps.filter(({ by }) => by)) {
        await setCartQuantity(step.spec, num => Math.max(0, num + step.by), cart)
        done.push(step)
      }
    } catch (problem) {
      for (const { spec, by } of done.reverse())
        await setCartQuantity(spec, num => Math.max(0, num - by), cart).catch(() => {})
      throw problem
    }
  }

  return Object.assign(state, {
    load,
    /** How many of a spec the cart holds. */
    held,
    /** The first choice that is still missing, in words. */
    problem() {
      const kind = kindNames.find(one => options[one].length && chosen[one] === undefined)
      return kind && kinds[kind].missing
    },
    /** Puts so many of a spec into the cart, each of its buckets with the paid options. */
    setBuckets(spec: GoodsSpec, num: number) {
      const by = num - held(spec)
      const buckets = by * bucketsOf(spec)
      return change([{ spec, by }, ...paidOptions().map(option => ({ spec: option, by: buckets }))])
    },
    async choose(kind: Kind, place: number, spec: GoodsSpec) {
      const before = chosen[kind]
      if (before === place) return
      const [from, to] = [options[kind][before ?? 0], options[kind][place]!]
      chosen[kind] = place
      const buckets = held(spec) * bucketsOf(spec)
      if (!buckets) return
      try {
        await change([
          ...(from?.cphtid ? [{ spec: from, by: -Math.min(buckets, held(from)) }] : []),
          ...(to.cphtid ? [{ spec: to, by: buckets }] : []),
        ])
      } catch (problem) {
        chosen[kind] = before
        throw problem
      }
    },
    /** One unit of a spec with the options that are chosen, for members and for others. */
    totals(spec: GoodsSpec) {
      const paid = paidOptions()
      const buckets = bucketsOf(spec)
      return {
        vip: sum([spec.ydvip, ...paid.map(({ vipPrice }) => times(vipPrice, buckets))]),
        noVip: sum([spec.yuanjia, ...paid.map(({ noVipPrice }) => times(noVipPrice, buckets))]),
      }
    },
  })
}
