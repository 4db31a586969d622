import { watch } from 'vue'
import { eventBus, pageEvents } from '@/common/events'
import { debounce } from '@/common/numberUtils'
import { storeService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { type Mode, operatorOf } from './goods'

export interface CartTotals {
  /** What the cart comes to, and at original prices. */
  xdje: number | string
  yuanjiajine: number | string
  /** How many goods it holds. */
  xdcs: number | string
  /** The least amount that is delivered. */
  deliveryAmount: number | string
  /** Orders until this time arrive tomorrow. */
  mcEndTime?: string
  /** 100 for members. */
  vipFlag?: number
}

/** The last totals outlive the run: every page starts with them. */
const keys = {
  xdje: 'hejijiage',
  yuanjiajine: 'hejijiage2',
  xdcs: 'gouwucheshuliang',
  deliveryAmount: 'deliveryAmount',
} as const
const fields = Object.entries(keys) as [keyof typeof keys, string][]

const lastTotals = () =>
  Object.fromEntries(
    fields.map(([field, key]) => [field, getStored(key) ?? 0]),
  ) as unknown as CartTotals

/** What the fresh cart comes to, kept up to date while the page is on top. */
export function useCartTotals(mode: () => Mode) {
  const { onHide, onReturn, listen } = useScreen()
  const totals = useLoad(async () => {
    const { data } = await storeService.form<CartTotals | null>(
      'web/carttotal',
      operatorOf(mode()),
      {
        refused: false,
        offline: false,
      },
    )
    // Without figures, the last ones still hold.
    if (!data) return lastTotals()
    for (const [field, key] of fields) setStored(key, data[field])
    return data
  }, lastTotals())

  watch(mode, totals.reload)

  let covered = false
  onHide(() => {
    covered = true
  })
  onReturn(() => {
    covered = false
    totals.reload()
  })
  // One change of the cart is announced on both channels.
  const changed = debounce(() => covered || totals.reload(), 0)
  listen(pageEvents, 'heji-zongjine', changed)
  listen(eventBus, 'add-to-cart', changed)
  // Whoever has signed in or out has another cart.
  listen(pageEvents, 'shopping-cart', changed)
  return totals
}
