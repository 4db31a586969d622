import { reactive, ref } from 'vue'
import { type Amount, minus, money, sum, times } from '@/common/amount'
import { choose, confirm } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { keptRecords } from '@/common/keptRecords'
import { patiently } from '@/common/patiently'
import { isRefusal, storeService } from '@/common/requests'
import { answered } from '@/components/useLoad'
import {
  type Cart,
  type CartLine,
  followCart,
  type GoodsSpec,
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
  空桶押金: {
    free: '有同品牌空桶(无需押金)',
    missing: '请选择空桶押金',
    question: '有空桶可以换吗？',
  },
  爬楼服务: {
    free: '有电梯或1-2层(无需费用)',
    missing: '请选择爬楼服务',
    question: '需要爬楼吗？',
  },
} as const
export type Kind = keyof typeof kinds
const DEPOSIT = '空桶押金'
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
export const bucketsIn = (size: string) => Number(/^(\d+)桶$/.exec(size)?.[1] ?? 1)
export const bucketsOf = (spec: GoodsSpec) => bucketsIn(sizeText(spec))

/** Which option goes with a size, by its `cphtid`; 0 is the free choice. */
export type Choice = Partial<Record<Kind, number>>
/**
 * With which options each size in a cart was bought: the services only know how many of each there are
 * for the whole shop.
 */
const bought = keptRecords<{ choice: Choice; buckets: number }>('bucketOptions')
const changes = ref(0)
const idOf = (shid: string | number, cphtid: number) => `${shid} ${cphtid}`
function remember(shid: string, cphtid: number, choice: Choice, buckets: number) {
  bought.keep(idOf(shid, cphtid), { choice, buckets })
  changes.value++
}
function boughtWith(shid: string | number, cphtid: number) {
  // Whoever shows it follows each change.
  void changes.value
  return bought.of(idOf(shid, cphtid))
}

export type Line = Pick<CartLine, 'gwcid' | 'cphtid' | 'sl' | 'norms'>

/**
 * How many of each paid option a cart should hold for its buckets, where that is not what it holds. A
 * size that nobody knows more of may use what is there. Missing ones follow only buckets that are new:
 * whoever took an option out of the cart has a reason.
 */
export function optionsToChange(
  optionIds: Partial<Record<Kind, number[]>>,
  lines: Line[],
  choiceOf: (cphtid: number) => Choice | undefined,
  newBuckets: (line: Line) => number = () => 0,
) {
  const all = Object.values(optionIds).flat()
  const water = lines.filter(({ cphtid }) => !all.includes(Number(cphtid)))
  const buckets = (some: Line[]) => sum(some.map(({ sl, norms }) => times(sl, bucketsIn(norms))))
  return kindNames.flatMap(kind => {
    const of = (line: Line) => choiceOf(line.cphtid)?.[kind]
    let open = buckets(water.filter(line => of(line) === undefined))
    return (optionIds[kind] ?? []).flatMap(cphtid => {
      const own = water.filter(line => of(line) === cphtid)
      const held = Number(lines.find(line => Number(line.cphtid) === cphtid)?.sl ?? 0)
      const over = minus(held, buckets(own))
      const used = Math.min(Math.max(0, over), open)
      open -= used
      const missing = Math.min(Math.max(0, -over), sum(own.map(newBuckets)))
      const num = sum([held, missing, used - Math.max(0, over)])
      return num === held ? [] : [{ cphtid, num }]
    })
  })
}

/** Keeps the paid options of a water shop's cart in step with its buckets. */
export async function matchOptions(
  shid: string,
  hyid: string,
  cart: Cart,
  newBuckets?: (line: Line) => number,
) {
  const surcharge = (await readOptions(shid))?.surcharge ?? {}
  const ids = Object.fromEntries(
    kindNames.map(kind => [kind, (surcharge[kind] ?? []).map(({ cphtId }) => Number(cphtId))]),
  )
  const find = () =>
    optionsToChange(ids, cart.lines, cphtid => boughtWith(shid, cphtid)?.choice, newBuckets)
  if (!find().length) return
  // A bucket may be on its way: its deposit goes first.
  await cart.days.reload()
  const wrong = find()
  for (const { cphtid, num } of wrong)
    await setCartQuantity(
      { cphtid, sl: 0, buhuo: Number.POSITIVE_INFINITY },
      num,
      shopCart(shid, hyid),
    )
  if (wrong.length) await cart.days.reload()
}

/**
 * Water that is bought again comes in exchange for the empty buckets of the last time, if there are any: it
 * needs no new deposit then. A friend's buckets and stairs are others than the buyer's. `wanted` are the specs that
 * are bought again, or paid later, joined by ",".
 */
export async function offerExchange(
  shid: string,
  hyid: string,
  cart: Cart,
  again?: string,
  wanted?: string,
) {
  await answered(cart.days)
  if (!cart.lines.length) return
  const { surcharge, vipFlag } = (await readOptions(shid)) ?? {}
  /** Each shop has names of its own for them. */
  const linesOf = (kind: Kind) => {
    const ids = (surcharge?.[kind] ?? []).map(({ cphtId }) => Number(cphtId))
    return cart.lines.filter(({ cphtid }) => ids.includes(Number(cphtid)))
  }
  const along = kindNames.flatMap(linesOf)
  const water = cart.lines.filter(line => !along.includes(line))
  // Nothing can be unticked here: what an earlier visit has left can be taken out.
  for (const line of water)
    if (wanted && !wanted.split(',').includes(String(line.cphtid)))
      cart.setProblem(line, '购物车里原来就有，会一起付款')
  if (!again) return
  function decide(kind: Kind, option?: number) {
    for (const { cphtid, norms } of water) {
      const choice = { ...boughtWith(shid, cphtid)?.choice, [kind]: option }
      remember(shid, cphtid, choice, bucketsIn(norms))
    }
  }
  if (again === 'friend') {
    const isMember = isYes(vipFlag)
    for (const kind of kindNames) {
      const paid = water.length ? (surcharge?.[kind] ?? []) : []
      if (!paid.length) continue
      const offers = paid.map(
        ({ name, vipPrice, noVipPrice }) =>
          `${name} ￥${money(isMember ? vipPrice : noVipPrice)}/桶`,
      )
      const place = await choose([kinds[kind].free, ...offers], kinds[kind].question)
      decide(kind, place ? Number(paid[place - 1]!.cphtId) : (place ?? undefined))
    }
    return matchOptions(shid, hyid, cart, ({ sl, norms }) => times(sl, bucketsIn(norms)))
  }
  const deposits = linesOf(DEPOSIT)
  if (!deposits.length) return
  // What was exchanged the last time need not be there again.
  decide(DEPOSIT)
  const count = sum(deposits.map(({ sl }) => sl))
  const question = `购物车里有 ${count} 个空桶的押金。用同品牌空桶换新水，就不用再付。`
  const wording = { title: kinds[DEPOSIT].question, confirm: '有空桶', cancel: '没有' }
  if (!(await confirm(question, wording))) return
  decide(DEPOSIT, 0)
  await matchOptions(shid, hyid, cart)
}

/** The options of a water shop; paid ones follow the buckets that they were chosen for. */
export function waterOptions(shid: string, hyid: string) {
  const cart = shopCart(shid, hyid)
  followCart(() => cart)
  const held = (spec: { cphtid: number; sl: number; buhuo: number }) => quantityOf(spec, cart)
  const state = reactive({
    options: { 空桶押金: [], 爬楼服务: [] } as Record<Kind, Option[]>,
    /** For sizes that are not in the cart yet. */
    picked: {} as Choice,
    /** Member prices apply. */
    isMember: false,
    /** Until they are known, buckets would come without the deposit. */
    known: false,
  })
  const { options } = state
  let questions = 0

  async function load() {
    state.known = false
    const question = ++questions
    const data = await readOptions(shid)
    // Another goods has been opened meanwhile.
    if (question !== questions) return
    state.isMember = isYes(data?.vipFlag)
    for (const kind of kindNames) {
      const paid = (data?.surcharge?.[kind] ?? []).map(({ cphtId, cartNum, ...option }) => ({
        ...option,
        cphtid: Number(cphtId),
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
    }
    state.picked = {}
    state.known = true
  }

  /** Of an option so many are in the cart that no other known size was bought with. */
  function unclaimed(option: Option, kind: Kind, spec: GoodsSpec) {
    const others = bought
      .ids()
      .filter(id => id.startsWith(`${shid} `) && id !== idOf(shid, spec.cphtid))
      .filter(id => bought.of(id)!.choice[kind] === option.cphtid)
    const claims = others.map(id => {
      const cphtid = Number(id.split(' ')[1])
      return held({ cphtid, sl: 0, buhuo: 0 }) * bought.of(id)!.buckets
    })
    return held(option) - sum(claims)
  }

  /** Which option goes with a size; undefined until the buyer has chosen. */
  function chosen(spec: GoodsSpec, kind: Kind) {
    if (!held(spec)) return state.picked[kind]
    const known = boughtWith(shid, spec.cphtid)?.choice[kind]
    // It came into the cart on another phone.
    const paid = () => options[kind].find(one => one.cphtid && unclaimed(one, kind, spec) > 0)
    return known ?? paid()?.cphtid ?? 0
  }
  const choiceOf = (spec: GoodsSpec): Choice =>
    Object.fromEntries(kindNames.map(kind => [kind, chosen(spec, kind)]))

  const paidOptions = (spec: GoodsSpec) =>
    kindNames.flatMap(kind => {
      const option = options[kind].find(({ cphtid }) => cphtid && cphtid === chosen(spec, kind))
      return option ? [option] : []
    })

  type Step = { spec: { cphtid: number; sl: number; buhuo: number }; by: number }
  const move = ({ spec, by }: Step) => setCartQuantity(spec, num => Math.max(0, num + by), cart)

  /** One after the other; when one is refused, those before it are taken back. */
  async function change(steps: Step[]) {
    const done: Step[] = []
    try {
      for (const step of steps.filter(({ by }) => by)) {
        await move(step)
        done.push(step)
      }
    } catch (problem) {
      // Without an answer the buckets may be there. What is too much of their options the cart takes out.
      if (isRefusal(problem))
        for (const { spec, by } of done.reverse()) await move({ spec, by: -by }).catch(() => {})
      throw problem
    }
  }

  return Object.assign(state, {
    load,
    /** How many of a spec the cart holds. */
    held,
    chosen,
    /** The first choice that is still missing, in words. */
    problem(spec: GoodsSpec) {
      const kind = kindNames.find(one => options[one].length && chosen(spec, one) === undefined)
      return kind && kinds[kind].missing
    },
    /** Another size is looked at: what was chosen stays chosen for it. */
    carryOver(spec: GoodsSpec) {
      state.picked = choiceOf(spec)
    },
    /** Puts so many of a spec into the cart, each of its buckets with the paid options. */
    setBuckets(spec: GoodsSpec, num: number) {
      const by = num - held(spec)
      const buckets = by * bucketsOf(spec)
      const water = { spec, by }
      const along = paidOptions(spec).map(option => ({ spec: option, by: buckets }))
      remember(shid, spec.cphtid, choiceOf(spec), bucketsOf(spec))
      // No bucket is ever in the cart without its deposit.
      return change(by > 0 ? [...along, water] : [water, ...along])
    },
    async choose(kind: Kind, option: number, spec: GoodsSpec) {
      const before = chosen(spec, kind)
      if (before === option) return
      const choice = { ...choiceOf(spec), [kind]: option }
      const buckets = held(spec) * bucketsOf(spec)
      if (buckets) {
        const find = (id?: number) => options[kind].filter(({ cphtid }) => id && cphtid === id)
        await change([
          ...find(option).map(to => ({ spec: to, by: buckets })),
          ...find(before).map(from => ({ spec: from, by: -Math.min(buckets, held(from)) })),
        ])
        remember(shid, spec.cphtid, choice, bucketsOf(spec))
      }
      // Taken out and put in again, it comes as it was last chosen.
      state.picked = choice
    },
    /** One unit of a spec with the options that are chosen, for members and for others. */
    totals(spec: GoodsSpec) {
      const paid = paidOptions(spec)
      const buckets = bucketsOf(spec)
      return {
        vip: sum([spec.ydvip, ...paid.map(({ vipPrice }) => times(vipPrice, buckets))]),
        noVip: sum([spec.yuanjia, ...paid.map(({ noVipPrice }) => times(noVipPrice, buckets))]),
      }
    },
  })
}
