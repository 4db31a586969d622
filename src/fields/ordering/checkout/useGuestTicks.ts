import { nextTick } from 'vue'
import { toast } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { topPage } from '@/common/navigation'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import type { Cart, CartLine } from '../cart/useCart'
import { alongText } from './reopened'
import type { CardAlong } from './useCardAlong'

const goodsOf = ({ cphtid }: CartLine) => String(cphtid)

/**
 * What a guest had unticked stays so when a tap has led to the sign-in; the member may have left something in the same
 * cart long ago. The page has to read its cart again later in the same step.
 */
export function useGuestTicks(cart: Cart, card?: CardAlong) {
  let asGuest: { seen: string[]; ticked: string[] } | undefined
  const { onHide, onReturn } = useScreen()
  onHide(() => {
    const signsIn = !session.info.ccno && topPage.value?.address === '/pages/login/login'
    asGuest = signsIn
      ? { seen: cart.lines.map(goodsOf), ticked: cart.ticked.map(goodsOf) }
      : undefined
  })
  onReturn(async () => {
    if (!asGuest?.seen.length || !session.info.ccno) return
    const { seen, ticked } = asGuest
    asGuest = undefined
    await nextTick()
    await cart.settled()
    const isSeen = (line: CartLine) => seen.includes(goodsOf(line))
    const left = cart.chosen.filter(line => isSeen(line) && !ticked.includes(goodsOf(line)))
    if (left.length) cart.toggle(left)
    const texts = [alongText(cart.chosen.filter(line => !isSeen(line)))]
    // They wanted the card for the members' prices, not to renew theirs.
    if (card?.chosen && isYes(cart.summary.value?.vipFlag)) {
      card.chosen = undefined
      texts.unshift('您已享会员价，会员卡已取消。')
    }
    if (texts.some(Boolean)) toast(texts.filter(Boolean).join('\n'), 4000)
  })
}
