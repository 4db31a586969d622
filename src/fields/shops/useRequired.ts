import { computed } from 'vue'
import { useShopTotals } from '@/fields/ordering'

/** What a shop's cart comes to, and the goods that it lacks: restaurants want some in every order. */
export function useRequired(shid: string, hyid: string) {
  const totals = useShopTotals(() => shid, hyid)
  const required = computed(() =>
    String(totals.value.cpmcIds ?? '')
      .split(',')
      .filter(Boolean),
  )
  const lacking = computed(() => Number(totals.value.xdcs) > 0 && required.value.length > 0)
  return {
    totals,
    required,
    lacking,
    /** On the way to the checkout: what was added since may have brought no new totals. */
    async lacks() {
      if (totals.state === 'failed') await totals.reload()
      return hyid === '2' && lacking.value
    },
  }
}
