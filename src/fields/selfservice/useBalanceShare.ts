import { ref } from 'vue'
import { money, round } from '@/common/amount'
import { toast } from '@/common/feedback'

/** Leaving the field is the beginning of the tap that follows it by less. */
const SAME_TAP = 1000

/** How much of a price a balance pays: all that it can, unless somebody types less. */
export function useBalanceShare(
  balance: () => number,
  price: () => number,
  words: { below: string; aboveBalance: string; abovePrice: string },
) {
  const share = ref('0')
  let proposed = share.value
  const most = () => Math.min(balance(), price())
  const reset = () => {
    share.value = proposed = money(most())
  }
  /** After another price or balance: what somebody has typed stays, as long as it can be taken. */
  function follow() {
    if (share.value === proposed || !(Number(share.value) <= most())) reset()
  }
  let toldAt = 0
  /** Puts right what can't be taken and says so. Whoever pays by the same tap has not seen it yet. */
  function check() {
    const used = Number(share.value)
    const problem =
      (!(used >= 0) && words.below) ||
      (used > balance() && words.aboveBalance) ||
      (used > price() && words.abovePrice)
    if (problem) {
      toast(problem)
      reset()
      toldAt = Date.now()
    } else if (used !== round(used)) share.value = money(used)
    return Date.now() - toldAt > SAME_TAP
  }
  return { share, reset, follow, check }
}
