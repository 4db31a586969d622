import { onBeforeUnmount } from 'vue'
import { toast } from '@/common/feedback'
import { storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import type { Id } from './goodsRecord'
import { discountFactor, memberPrice } from './memberPrice'

interface Prices {
  original: string
  member: string
}
const TOO_HIGH = '会员价必须小于原价,已为您按设置折扣计算'
const WORKED_OUT = '会员价已按折扣算出，请核对后再保存'
const UNKNOWN = '会员折扣还没有加载出来，请稍后再试'
const PAUSE = 2000

/**
 * Members pay less, by the merchant's discount: their price is worked out when the typing has paused.
 * `finish` does it at once, and tells what is wrong; `save` goes on only if nothing is.
 */
export function useMemberPrice(read: () => Prices, write: (prices: Prices) => void) {
  const discount = useLoad(async () => {
    const { data } = await storeCalls.get<Id>('/eating/vipPriceParamNew', {
      merchantId: session.shid,
    })
    return data
  }, '' as Id)

  let timer: ReturnType<typeof setTimeout> | undefined
  let typed: keyof Prices | undefined
  /** A price as it was typed before a pause, and what it was written as then. */
  let paused: { price: keyof Prices; typed: string; written: string } | undefined
  /** Whoever pauses within 128 goes on behind "12.00". */
  function goOn(price: keyof Prices) {
    const [prices, before] = [read(), paused]
    paused = undefined
    if (before?.price !== price || !prices[price].startsWith(before.written)) return
    write({ ...prices, [price]: before.typed + prices[price].slice(before.written.length) })
  }
  function workOut() {
    clearTimeout(timer)
    const changed = typed
    // Members would go on paying what follows from the former price. Who is refused it has none.
    if (changed && !discount.known && !discount.problem) {
      if (discount.state === 'failed') discount.reload()
      return UNKNOWN
    }
    typed = undefined
    const factor = discountFactor(discount.value)
    if (!changed || !factor) return
    const { original, member } = read()
    const isTooHigh = changed === 'member' && factor < 1 && !(Number(member) < Number(original))
    const written = {
      // What nobody has typed stays as it came: a colleague may have changed it since.
      original: changed === 'original' ? Number(original).toFixed(2) : original,
      // An emptied price is worked out, as its field says.
      member:
        changed === 'original' || isTooHigh || !member
          ? memberPrice(original, factor)
          : Number(member).toFixed(2),
    }
    write(written)
    paused = isTooHigh
      ? undefined
      : { price: changed, typed: { original, member }[changed], written: written[changed] }
    // In a field that is entered anew digits are typed for themselves.
    document.activeElement?.addEventListener('blur', () => (paused = undefined), { once: true })
    return isTooHigh && TOO_HIGH
  }
  function finish() {
    const seen = Number(read().member)
    const problem = workOut()
    if (problem) return problem
    const { original, member } = read()
    // An empty field has said that it is worked out.
    if (seen && Number(member) !== seen) return WORKED_OUT
    return Number(member) > Number(original) && '会员价不能高于原价'
  }
  function save(act: () => unknown) {
    const problem = finish()
    return problem ? toast(problem) : act()
  }
  function yuanJiajisuan(price: keyof Prices) {
    clearTimeout(timer)
    goOn(price)
    typed = price
    timer = setTimeout(() => {
      const problem = workOut()
      if (problem) toast(problem)
    }, PAUSE)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  /** Otherwise nothing is worked out. */
  const hasDiscount = () => Boolean(discountFactor(discount.value))
  return { finish, save, yuanJiajisuan, hasDiscount }
}
