import { computed, ref, watch } from 'vue'
import { silent } from '@/app/member'
import { eventBus } from '@/common/events'
import { patiently } from '@/common/patiently'
import { memberService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import { type Mode, modeOf } from './goods'

type Query = Partial<Record<string, string>>

/** At which prices a member has bought last. */
const KEY = 'purchaseMode'

export const keepMode = (mode: Mode) => setStored(KEY, { mode, ccno: session.info.ccno })

export function keptMode() {
  const kept = getStored<{ mode: Mode; ccno?: string }>(KEY)
  return kept?.ccno === session.info.ccno ? kept?.mode : undefined
}

/** Purchase prices that a link asks for, and what a friend has shared, come before the last choice. */
function modeToOpen({ name, isShare }: { name?: string; isShare?: string }): Mode {
  const asked = modeOf(name)
  if (asked === '餐馆买菜' || isShare) return asked
  return keptMode() ?? asked
}

/** At which prices a shop and the way to the cart open: those chosen last, as searches and favourites name none. */
export const modeOfLink = ({ titleName }: Query): Mode => modeOf(titleName ?? keptMode())

/** The visit in which the service has allowed purchase prices. */
let allowedIn: number | undefined
async function mayPurchase() {
  const { visit } = session
  const ask = () => memberService.get<unknown>('role/checkpointpermissioin', {}, silent)
  const may = Number((await patiently(ask)).data) === 1
  if (may) allowedIn = visit
  return may
}
const isAllowed = (mode: Mode) =>
  mode === '生鲜' || allowedIn === session.visit || keptMode() === mode

/** What a restaurant has shared costs others what they pay themselves. */
export const allowedMode = async (asked: Mode): Promise<Mode> =>
  isAllowed(asked) || (await mayPurchase().catch(() => false)) ? asked : '生鲜'

/** The same for a page: until it is known whether its user may see purchase prices, there are the members'. */
export function useAllowedMode(asked: Mode) {
  const mode = ref<Mode>(isAllowed(asked) ? asked : '生鲜')
  const check = async () => {
    mode.value = await allowedMode(asked)
  }
  if (mode.value !== asked) {
    check()
    // A guest may sign in only here.
    useScreen().listen(eventBus, 'zhuangtai', check)
  }
  return mode
}

/** Only an answer takes purchase prices away from a cart: a restaurant with a weak signal would pay more. */
export const isForbidden = async (asked: Mode) =>
  !isAllowed(asked) && !(await mayPurchase().catch(() => true))

/** At which prices a page sells, and whether its user may choose. */
export function useMode(query: Parameters<typeof modeToOpen>[0] = {}) {
  const asked = modeToOpen(query)
  const chosen = ref<Mode>()
  const permission = useLoad(mayPurchase, undefined)
  watch(
    () => permission.value,
    allowed => allowed === false && keptMode() && keepMode('生鲜'),
  )
  // Only an answer takes purchase prices away. Whoever buys at them has the switch from the start: nothing moves then.
  const hadSwitch = keptMode() === '餐馆买菜'
  const showPurchase = computed(() => permission.value ?? hadSwitch)
  const mode = computed<Mode | undefined>(() => {
    if (permission.value === false) return '生鲜'
    if (chosen.value) return chosen.value
    if (permission.value || isAllowed(asked)) return asked
    // Open until it is known whether whoever follows a link to purchase prices may see them.
    return permission.state === 'failed' ? '生鲜' : undefined
  })
  function choose(title: Mode) {
    chosen.value = title
    keepMode(title)
  }
  return { mode, showPurchase, choose }
}
