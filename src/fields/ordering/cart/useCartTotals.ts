import { watch } from 'vue'
import { type Channel, eventBus, pageEvents } from '@/common/events'
import { DINING } from '@/common/industries'
import { noteMembership } from '@/common/member'
import { patiently } from '@/common/patiently'
import { storeService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { unasked } from '@/components/unasked'
import { answered, type Loaded, useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { type Mode, operatorOf } from '../goods'
import { PATIENCE } from './cart'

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

/** Totals without a ticked line don't tell whether the buyer pays member prices. */
export const followMembership = (totals: { value?: { vipFlag?: number } }) =>
  watch(() => totals.value?.vipFlag, noteMembership)

/** The last totals outlive the run: every page starts with them. Without any the cart isn't known to be empty. */
const keys = {
  xdje: 'hejijiage',
  yuanjiajine: 'hejijiage2',
  xdcs: 'gouwucheshuliang',
  deliveryAmount: 'deliveryAmount',
} as const
const fields = Object.entries(keys) as [keyof typeof keys, string][]

const lastTotals = () =>
  Object.fromEntries(
    fields.map(([field, key]) => [field, getStored(key) ?? '']),
  ) as unknown as CartTotals

const silent = { refused: false, offline: false, timeout: PATIENCE } as const

/** What the fresh cart comes to, kept up to date while the page is on top. */
export function useCartTotals(mode: () => Mode) {
  const totals = useLoad(async () => {
    const { data } = await patiently(() =>
      storeService.form<CartTotals | null>('web/carttotal', operatorOf(mode()), silent),
    )
    // Without figures, the last ones still hold.
    if (!data) return lastTotals()
    for (const [field, key] of fields) setStored(key, data[field])
    return data
  }, lastTotals())

  followMembership(totals)
  watch(mode, () => read(totals))
  // One change of the cart is announced on both channels; whoever signs in or out has another cart.
  useWhileShown(totals, [
    [pageEvents, 'heji-zongjine'],
    [eventBus, 'add-to-cart'],
    [pageEvents, 'shopping-cart'],
  ])
  return totals
}

/** What the cart of one shop comes to; without a shop, that of its whole industry. */
interface ShopTotals extends CartTotals {
  /** Goods that each order of the shop needs and the cart lacks. */
  cpmcIds?: string | number
}

const readShopTotals = async (shop: { shid: string; hyid: string }) =>
  (await patiently(() => storeService.post<ShopTotals | null>('web/carttotalnew', shop, silent)))
    .data

/** For those who reach the checkout of a restaurant from elsewhere than its own pages. */
export const lacksRequired = async (shid: string | number, hyid: string | number) =>
  Number(hyid) === DINING &&
  readShopTotals({ shid: String(shid), hyid: String(hyid) }).then(
    totals => Boolean(totals?.cpmcIds),
    () => false,
  )

export function useShopTotals(shid: () => string | number | undefined, hyid: string) {
  const place = () => ({ shid: String(shid() ?? ''), hyid })
  // Other shops leave theirs there, too.
  const lastTotals = () => {
    const last = getStored<ShopTotals & ReturnType<typeof place>>('qtgouwucheobj')
    const { shid: shop } = place()
    return last?.shid === shop && last.hyid === hyid
      ? last
      : { xdje: '', yuanjiajine: '', xdcs: '', deliveryAmount: '' }
  }
  const totals = useLoad<ShopTotals>(async () => {
    if (shid() === undefined) return lastTotals()
    const asked = place()
    const data = await readShopTotals(asked)
    if (!data) return lastTotals()
    setStored('qtgouwucheobj', { ...data, ...asked })
    return data
  }, lastTotals())
  followMembership(totals)
  watch(shid, () => {
    totals.value = lastTotals()
    read(totals)
  })
  useWhileShown(totals, [
    [eventBus, 'new-gwuchenum'],
    [pageEvents, 'shopping-cart'],
  ])
  return totals
}

let reading: Promise<unknown> = Promise.resolve()
/** Ends once the totals that are shown have come, and count in the last change. */
export const totalsRead = () => reading
function read(totals: Pick<Loaded<unknown>, 'reload'>) {
  reading = Promise.resolve(totals.reload())
}

/** Reads again when something has changed or the page comes back; a covered page can wait. */
function useWhileShown(totals: Loaded<CartTotals>, changes: [Channel, string][]) {
  // The first ones are on their way. Not at once: what is watched here ends with the screen.
  reading = Promise.resolve().then(() => answered(totals))
  const { onHide, onReturn, listen } = useScreen()
  let covered = false
  onHide(() => {
    covered = true
  })
  // At once: the totals would be read again by themselves, too.
  onReturn(() => {
    covered = false
    unasked(() => read(totals))
  })
  let due = false
  /** One change may be told twice. */
  function changed() {
    if (due || covered) return
    due = true
    reading = Promise.resolve().then(() => {
      due = false
      return totals.reload()
    })
  }
  for (const [channel, event] of changes) listen(channel, event, changed)
}
