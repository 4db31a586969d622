import { computed, reactive, ref } from 'vue'
import type { Amount } from '@/common/amount'
import { reportService } from '@/common/requests'
import { useLoad } from '@/components/useLoad'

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
  /** At its price of now. */
  const chosen = computed({
    get: () => offers.value.find(({ cardId }) => cardId === id.value),
    set(card: Pick<MembershipCard, 'cardId'> | undefined) {
      id.value = card?.cardId
    },
  })
  return reactive({ offers, chosen })
}
export type CardAlong = ReturnType<typeof useCardAlong>
