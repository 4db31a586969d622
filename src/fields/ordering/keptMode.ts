import { computed, ref, watch } from 'vue'
import { memberService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import { type Mode, modeOf } from './goods'
import { patiently } from './patiently'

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

/** Those of a goods. What a campaign sells past the cart has one price for all: the members' comes closest. */
export const modeOfGoods = (query: Query) =>
  query.open_type || query.status ? modeOf(query.titleName) : modeOfLink(query)

/** At which prices a page sells, and whether its user may choose. */
export function useMode(query: Parameters<typeof modeToOpen>[0] = {}) {
  const asked = modeToOpen(query)
  const chosen = ref<Mode>()
  const permission = useLoad(async () => {
    const silent = { refused: false, offline: false } as const
    const ask = () => memberService.get<unknown>('role/checkpointpermissioin', {}, silent)
    return Number((await patiently(ask)).data) === 1
  }, undefined)
  watch(
    () => permission.value,
    allowed => allowed === false && keptMode() && keepMode('生鲜'),
  )
  // Only an answer takes purchase prices away, and only to it the switch shows.
  const showPurchase = computed(() => permission.value === true)
  const mode = computed<Mode | undefined>(() => {
    if (permission.value === false) return '生鲜'
    if (chosen.value || asked === '生鲜') return chosen.value ?? asked
    if (permission.value) return asked
    // Open until it is known whether whoever asks for purchase prices may see them.
    return permission.state === 'failed' ? (keptMode() ?? '生鲜') : undefined
  })
  function choose(title: Mode) {
    chosen.value = title
    keepMode(title)
  }
  return { mode, showPurchase, choose }
}
