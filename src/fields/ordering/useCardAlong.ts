import { computed, reactive, ref } from 'vue'
import type { Amount } from '@/common/amount'
import { reportService } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'

export interface MembershipCard {
  cardId: string | number
  cardName?: string
  price: Amount
}

/** The membership cards on offer, one of which can be bought along with an order. */
export function useCardAlong() {
  const offers = useLoad(async () => {
    const { data } = await reportService.post<MembershipCard[] | null>(
      'experienceshovip/membershipcard',
      undefined,
      { refused: false, offline: false },
    )
    return data
  }, [])
  const id = ref<MembershipCard['cardId']>()
  const byGuest = ref(false)
  /** At its price of now. */
  const chosen = computed({
    get: () => offers.value.find(({ cardId }) => cardId === id.value),
    set(card: Pick<MembershipCard, 'cardId'> | undefined) {
      id.value = card?.cardId
      byGuest.value = !session.info.ccno
    },
  })
  /** Whoever has signed in since may be a member: they wanted the card for its prices, not to renew theirs. */
  const isDoubtful = () => Boolean(chosen.value && byGuest.value && session.info.ccno)
  return reactive({ offers, chosen, isDoubtful })
}
export type CardAlong = ReturnType<typeof useCardAlong>
