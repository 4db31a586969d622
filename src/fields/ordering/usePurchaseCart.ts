import { computed, reactive, ref, watch } from 'vue'
import { toast } from '@/common/feedback'
import { CallError, storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { type CartProfile, type CartSpec, cartChanges, setCartQuantity } from './cart'
import { type Mode, operatorOf } from './goods'
import type { CheckoutSummary } from './summary'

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
  supplierPrice: number
  checked: boolean
}

interface CartShopGroup {
  merchantId: number
  merchant: string
  product: CartLine[]
}

/** By the days on which the goods arrive. */
type SentCart = Record<string, CartShopGroup[] | undefined>
const dayTitles = { tomorrow: '明天送达', afterTomorrow: '后天送达' }

/** A group, a day and the whole cart are ticked exactly while all their lines are. */
export const isChosen = (lines: CartLine[]) =>
  lines.length > 0 && lines.every(({ checked }) => checked)

export const linesOf = (groups: CartShopGroup[]) => groups.flatMap(({ product }) => product)
const idsOf = (lines: CartLine[]) => lines.map(({ gwcid }) => gwcid).join(',')

/**
 * The purchase cart as the service holds it, and what its chosen lines come to. `couponIds` are
 * the coupons that the totals count in.
 */
export function usePurchaseCart(mode: Mode, couponIds: () => object) {
  /** The newest choice on its way to the service. */
  let selection: Promise<unknown> = Promise.resolve()

  async function read(): Promise<SentCart | null> {
    const changes = [cartChanges(), selection]
    await Promise.all(changes)
    const { data } = await patiently(() =>
      storeService.get<SentCart | null>('/shopping/shoppingCart', operatorOf(mode), {
        unsaid: ['重复'],
      }),
    )
    // A reply does not know what was changed while it was on its way.
    return changes[0] === cartChanges() && changes[1] === selection ? data : read()
  }

  const days = useLoad(async () => {
    const data = await read()
    return Object.entries(dayTitles)
      .map(([day, title]) => ({ title, groups: (data?.[day] ?? []).map(withMarks) }))
      .filter(({ groups }) => groups.length)
  }, [])
  const lines = computed(() => days.value.flatMap(({ groups }) => linesOf(groups)))
  const chosen = computed(() => lines.value.filter(({ checked }) => checked))
  const ids = computed(() => idsOf(chosen.value))

  let questions = 0
  const summary = useLoad(async () => {
    const question = ++questions
    await cartChanges()
    // Nothing to ask, or a newer question is about to.
    if (!ids.value || question !== questions) return undefined
    const { data } = await patiently(() =>
      storeService.post<CheckoutSummary>(
        'web/huizongjine',
        { ...operatorOf(mode), gwcmxids: ids.value, ...couponIds() },
        { refused: false, offline: false },
      ),
    )
    return data
  }, undefined)
  watch([() => days.value, ids], () => summary.reload())

  function toggle(some: CartLine[]) {
    const on = !isChosen(some)
    for (const line of some) line.checked = on
    const gwcid = ids.value
    // One after the other: the newest choice has the last word.
    selection = selection
      .then(() =>
        patiently(() =>
          storeService.get('shopping/gxGwcByid', { gwcid }, { unsaid: ['重复操作'] }),
        ),
      )
      // The cart shows what the service holds; the reload itself waits for this choice to end.
      .catch(() => void days.reload())
  }

  function setQuantity(line: CartLine, num: number, type?: 2) {
    setCartQuantity(line, { num, type }, lineCart(line)).catch(() => days.reload())
    summary.reload()
  }

  function typeQuantity(line: CartLine, text: string) {
    const num = Number(text)
    if (!(num > 0)) return toast('商品数量不能小于1')
    if (text.includes('.')) return toast('数量不能输入小数')
    if (num !== line.sl) setQuantity(line, num, 2)
  }

  const managing = ref(false)
  const remove = useAction({
    checks: [(gone: CartLine[]) => !gone.length && '请先选择商品'],
    question: gone =>
      gone.length > 1 ? `确定删除这 ${gone.length} 种商品吗？` : '确定删除该商品吗？',
    mask: '正在删除',
    async call(gone) {
      // A quantity that arrives later would bring the goods back.
      await cartChanges()
      return storeService
        .form('shopping/addCart', { ggids: idsOf(gone), sl: 0 })
        .finally(() => days.reload())
    },
    message: '删除成功',
    done() {
      managing.value = false
    },
  })

  return reactive({
    days,
    lines,
    chosen,
    /** Of the chosen lines. */
    ids,
    summary,
    toggle,
    setQuantity,
    typeQuantity,
    /** The buyer is tidying up: the foot deletes instead of paying. */
    managing,
    remove,
  })
}

export type PurchaseCart = ReturnType<typeof usePurchaseCart>

interface SentLine extends CartLine {
  shuliang: number
  sfgx: number
}

/** How much there is of a goods is for the service to say. */
const withMarks = ({ product, ...group }: CartShopGroup): CartShopGroup => ({
  ...group,
  product: (product as SentLine[]).map(line => ({
    ...line,
    sl: Number(line.shuliang),
    buhuo: Number.POSITIVE_INFINITY,
    checked: Number(line.sfgx) === 100,
  })),
})

const lineCart = ({ gwcid }: CartLine): CartProfile => ({
  path: 'web/addcartgwc',
  send: 'form',
  fields: { gwcid },
  announce() {},
})

/** Services refuse a question that they have only just answered; a moment later they take it. */
export async function patiently<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask()
  } catch (problem) {
    if (!(problem instanceof CallError && problem.message.includes('重复'))) throw problem
    await new Promise(resolve => setTimeout(resolve, 1000))
    return ask()
  }
}
