import { computed, onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import { round, sum } from '@/common/amount'
import { confirm, either, masked, toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { paysAsMember } from '@/common/member'
import { patiently } from '@/common/patiently'
import { CallError, isRefusal, storeService, tell } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import type { Ordered } from '../payment/placeOrder'
import type { CheckoutSummary } from '../payment/summary'
import { waitingOrder } from '../payment/waitingOrders'
import {
  type CartProfile,
  type CartSpec,
  cartChanges,
  followLine,
  holdLine,
  nameOf,
  RECENT,
  setCartQuantity,
  tellLines,
  type Wanted,
} from './cart'
import { followMembership } from './useCartTotals'

export interface CartLine extends CartSpec {
  gwcid: number
  mcid: number
  cpname: string
  img: string
  /** The spec, as 5斤. */
  norms: string
  activityPrice?: number
  vipPrice: number
  noVipPrice: number
  supplierPrice?: number
  checked: boolean
  /** Weighed goods: how many decimals their quantity has. */
  decimals?: number
  /** The quantity stays as it is: the line can only be removed. */
  fixed?: boolean
  /** No longer sold: it can only be removed. */
  isOver?: boolean
  /** The campaign that it is bought in: its type's number and name. */
  activity_id?: string | number | null
  activity_type?: string | null
  /** What a package holds. */
  shopList?: { img: string; name: string }[]
  /** What the buyer has to know of the line, such as why it stopped an order: "库存不足". */
  problem?: string
}

export interface CartGroup {
  merchantId: number
  merchant: string
  product: CartLine[]
  /** The shop's full reductions, in words. */
  offers?: string[]
}

/** Groups that share a title: the day on which they arrive, or none. */
interface CartSection {
  title: string
  groups: CartGroup[]
}

/** Where a cart comes from and how it is changed. */
interface CartSource {
  /** Tells this cart from others on the device. */
  name: string
  /** What its lines are called; goods unless given. */
  unit?: string
  /** The page of its goods, where their industry has another one. */
  goodsPage?: string
  /** By this the service refuses more than a buyer may have; the typed quantity becomes 1 then. */
  limit?: string
  read(): Promise<CartSection[]>
  /** What lines come to; `ids` are theirs, joined by ",". */
  sum(ids: string): Promise<CheckoutSummary | undefined>
  /** Has the service keep which lines are ticked; without it ticks live on the screen. */
  tick?(ids: string): Promise<unknown>
  /** What joins others that lie there already is ticked by hand. */
  joinsUnticked?: boolean
  remove(ids: string, lines: CartLine[]): Promise<unknown>
  /** How many of a line's spec there are, where its shop's stock doesn't tell. */
  stock?(line: CartLine): Promise<number | undefined>
  /** Lines say what they come to, which only the service works out: it is read again after each change. */
  totals?: boolean
  /** A typed 0 takes the line out. */
  zeroRemoves?: boolean
  /** As what a typed quantity is sent: 2, as more, unless given. */
  typedAs?: 1
  profile(line: CartLine): CartProfile
  /** By what lines are ticked and ordered; several lines may share it, as those of a package do. */
  key?(line: CartLine): number
}

/** A group, a section and the whole cart are ticked exactly while all their lines are. */
export const isChosen = (lines: CartLine[]) =>
  lines.length > 0 && lines.every(({ checked }) => checked)

export const linesOf = (groups: CartGroup[]) => groups.flatMap(({ product }) => product)

/** A cart as its service holds it, and what its chosen lines come to. */
export function useCart(source: CartSource) {
  const { unit = '商品' } = source
  const keyOf = source.key ?? (({ gwcid }: CartLine) => gwcid)
  const idsOf = (lines: CartLine[]) => [...new Set(lines.map(keyOf))].join(',')

  /** The newest choice on its way to the service. */
  let selection: Promise<unknown> = Promise.resolve()
  /** Ticks that no service keeps outlive a reload; new lines come ticked. */
  const unticked = new Set<number>()
  /** By line: why it has stopped an order. */
  const problems = new Map<number, string>()

  async function read(): Promise<CartSection[]> {
    const changes = [cartChanges(), selection]
    await Promise.all(changes)
    const sections = await patiently(() => source.read())
    // A reply does not know what was changed while it was on its way.
    return changes[0] === cartChanges() && changes[1] === selection ? sections : read()
  }

  /** When the service has last told the lines. */
  let told = 0
  /** Another phone may have changed them since. */
  async function catchUp() {
    if (Date.now() - told <= RECENT) return undefined
    const now = (await source.read()).flatMap(({ groups }) => linesOf(groups))
    told = Date.now()
    for (const line of lines.value) {
      const { sl = 0 } = now.find(({ gwcid }) => gwcid === line.gwcid) ?? {}
      holdLine({ ...line, sl }, source.profile(line))
    }
  }

  /** What lies here is ordered already, and the time of that order not agreed to: no service tells it any more. */
  const unconfirmed = shallowRef<Ordered>()
  const days = useLoad(async (): Promise<CartSection[]> => {
    // From the list of orders its goods may have been taken back into the cart.
    if (unconfirmed.value && !waitingOrder(unconfirmed.value.orderid)) unconfirmed.value = undefined
    if (unconfirmed.value) return days.value
    const sections = (await read()).filter(({ groups }) => groups.length)
    told = Date.now()
    const before = lines.value.map(keyOf)
    for (const line of sections.flatMap(({ groups }) => linesOf(groups))) {
      const joins = before.length > 0 && !before.includes(keyOf(line))
      if (source.joinsUnticked && joins) unticked.add(keyOf(line))
      followLine(line, source.profile(line))
      line.problem = problems.get(keyOf(line))
      if (!source.tick) line.checked = !line.isOver && !unticked.has(keyOf(line))
    }
    return sections
  }, [])
  const lines = computed(() => days.value.flatMap(({ groups }) => linesOf(groups)))
  const ticked = computed(() => lines.value.filter(({ checked }) => checked))
  const chosen = computed(() => ticked.value.filter(({ isOver }) => !isOver))
  const ids = computed(() => idsOf(chosen.value))

  let questions = 0
  const summary = useLoad(async (): Promise<CheckoutSummary | undefined> => {
    if (unconfirmed.value) return summary.value
    const question = ++questions
    await cartChanges()
    // Nothing to ask, or a newer question is about to.
    if (!ids.value || question !== questions) return undefined
    const amounts = await patiently(() => source.sum(ids.value))
    // Without them everything would cost nothing, and the balance pay what it really does.
    if (!amounts) throw new CallError('offline', `${source.name}: no amounts`)
    return amounts
  }, undefined)
  watch([() => days.value, ids], () => summary.reload())
  followMembership(summary)

  const isComing = computed(() => [days.state, summary.state].includes('loading'))
  /** Waits for the newest lines and amounts, and answers whether both are here: others must not be paid. */
  async function settled() {
    while (isComing.value) await new Promise(resolve => watch(isComing, resolve, { once: true }))
    return days.state === 'here' && summary.state === 'here'
  }

  /** What broke off with the connection comes back with it. */
  const goOn = () => [days.state, summary.state].includes('failed') && days.follow()
  addEventListener('online', goOn)
  onBeforeUnmount(() => removeEventListener('online', goOn))

  function setProblem(line: CartLine, problem?: string) {
    if (problem) problems.set(keyOf(line), problem)
    else problems.delete(keyOf(line))
    line.problem = problem
  }
  /** Of two sizes nobody knows which one has stopped the order: what is changed in one answers for both. */
  function clearProblem({ cpname }: CartLine) {
    for (const line of lines.value) if (line.cpname === cpname) setProblem(line)
  }

  function toggle(some: CartLine[]) {
    const on = !isChosen(some)
    const keys = some.map(keyOf)
    for (const line of lines.value) if (keys.includes(keyOf(line))) line.checked = on
    for (const key of keys) on ? unticked.delete(key) : unticked.add(key)
    const { tick } = source
    if (!tick) return
    const now = ids.value
    // One after the other: the newest choice has the last word.
    selection = selection
      .then(() => patiently(() => tick(now)))
      // The cart shows what the service holds; the reload itself waits for this choice to end.
      .catch(problem => {
        tell(problem)
        days.reload()
      })
  }

  /** How many quantities could not be changed: whoever pays must not get the ones before unasked. */
  let failures = 0
  function setQuantity(line: CartLine, to: Wanted, type?: 1 | 2, seen?: number) {
    const num = typeof to === 'number' ? to : to(line.sl)
    const less = num < line.sl
    clearProblem(line)
    const cart = { ...source.profile(line), read: catchUp }
    const changed = setCartQuantity(line, to, cart, { type, seen })
    changed
      .then(() => (line.sl && !source.totals ? undefined : days.reload()))
      .catch(problem => {
        tell(problem)
        failures++
        const refused = isRefusal(problem)
        if (refused && type && num > 1 && source.limit && problem.message.includes(source.limit))
          return setQuantity(line, 1, type)
        days.reload()
        // More than there is lies in the cart: one less is still too much.
        if (less && refused) takeWhatIsLeft(line)
      })
    summary.reload()
  }

  const leftOf = (line: CartLine) => (source.stock ?? stockOf)(line).catch(() => undefined)
  async function takeWhatIsLeft(line: CartLine) {
    const left = await leftOf(line)
    if (left === undefined || !(left < line.sl)) return
    const question =
      left > 0
        ? `${nameOf(line)}只剩 ${left} 份，改为 ${left} 份吗？`
        : `${nameOf(line)}已经卖完了，从购物车移除吗？`
    if (!(await confirm(question))) return
    if (left > 0) setQuantity(line, left, 2)
    else await removeLines([line])
  }

  const removeLines = (gone: CartLine[]) =>
    source
      .remove(idsOf(gone), gone)
      .then(() => gone.forEach(clearProblem))
      .finally(() => {
        tellLines()
        days.reload()
      })

  /** One more, or one less; the last one asks whether the line may go. */
  function step(line: CartLine, by: 1 | -1) {
    if (line.fixed && by > 0) return toast('该产品不能添加数量')
    // What is less than one becomes one.
    const next = (held: number) => (by > 0 && held < 1 ? 1 : sum([held, by]))
    if (line.fixed || next(line.sl) <= 0) return remove([line])
    // What another phone has taken out, or down to the last one, stays so.
    return setQuantity(line, held => (held && next(held) > 0 ? next(held) : held))
  }

  function typeQuantity(line: CartLine, text: string, seen: number) {
    const num = line.decimals ? round(text, line.decimals) : Number(text)
    if (line.decimals) {
      // Whoever empties the field, or mistypes, doesn't want the least there is.
      if (!text.trim() || Number.isNaN(Number(text))) return toast('请输入正确数量')
      if (num < 0.1) toast('商品数量不能小于0.10')
      return setQuantity(line, Math.max(num, 0.1), source.typedAs ?? 2, seen)
    }
    // An emptied field is no 0.
    if (source.zeroRemoves && text.trim() && num === 0) return setQuantity(line, 0, 1, seen)
    if (source.zeroRemoves && num < 0) return toast('请输入正确数量')
    if (!(num > 0)) return toast(`${unit}数量不能小于1`)
    if (text.includes('.')) return toast(source.unit ? `${unit}数量不能为小数` : '数量不能输入小数')
    if (num !== line.sl) setQuantity(line, num, source.typedAs ?? 2, seen)
  }

  const managing = ref(false)
  const remove = useAction({
    /** A button that a swipe has uncovered may delete `atOnce`. */
    checks: [(gone: CartLine[], _atOnce?: boolean) => !gone.length && `请勾选要删除的${unit}`],
    question: (gone, atOnce) =>
      atOnce
        ? ''
        : gone.length > 1
          ? // Lines come ticked for their order: whoever taps one to delete it has unticked it.
            `确定删除这 ${gone.length} 种${unit}吗？\n${firstNames(gone.map(nameOf), 8)}`
          : `确定要删除该${unit}吗?\n${nameOf(gone[0]!)}`,
    mask: '正在删除',
    async call(gone) {
      // A quantity that arrives later would bring the goods back.
      await cartChanges()
      return removeLines(gone)
    },
    message: '删除成功',
    done() {
      managing.value = false
    },
  })

  /** What has stopped an order, where no stepper lowers it: it may be that only fewer are left. */
  const makeWay = useAction({
    mask: '',
    message: false,
    async call(line: CartLine) {
      const left = (await masked('加载中', () => leftOf(line))) ?? 0
      if (!(left > 0 && left < line.sl)) return remove([line])
      const wording = { confirm: `改为 ${left} 份`, cancel: '删除' }
      const takes = await either(`${nameOf(line)}只剩 ${left} 份`, wording)
      if (takes) return setQuantity(line, left, 2)
      if (takes === false) return removeLines([line])
    },
  })

  return reactive({
    name: source.name,
    unit,
    goodsPage: source.goodsPage,
    keyOf,
    days,
    unconfirmed,
    lines,
    ticked,
    /** What is ordered: the ticked lines that are still sold. */
    chosen,
    /** Of the chosen lines. */
    ids,
    summary,
    settled,
    /** The buyer pays member prices. */
    member: paysAsMember,
    toggle,
    setProblem,
    setQuantity,
    failures: () => failures,
    step,
    typeQuantity,
    /** The buyer is tidying up: the foot deletes instead of paying. */
    managing,
    remove,
    makeWay,
  })
}

export type Cart = ReturnType<typeof useCart>

export const goodsOfLines = (lines: CartLine[]) => lines.map(line => `${nameOf(line)} ×${line.sl}`)

/** How many of a line's spec there are. */
async function stockOf({ mcid, cphtid }: CartLine) {
  const silent = { refused: false, offline: false } as const
  const { result } = await patiently(() => storeService.form('web/item', { mcid }, silent))
  const specs: CartSpec[] = result?.goodsList ?? []
  const left = specs.find(one => Number(one.cphtid) === Number(cphtid))?.buhuo ?? undefined
  return left === undefined ? undefined : Number(left)
}
