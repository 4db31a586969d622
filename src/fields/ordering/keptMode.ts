import { ref } from 'vue'
import { memberService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { session } from '@/state/session'
import { type Mode, modeOf } from './goods'
import { patiently } from './patiently'

/** At which prices a member has bought last. */
const KEY = 'purchaseMode'

export const keepMode = (mode: Mode) => setStored(KEY, { mode, ccno: session.info.ccno })

/** Purchase prices that a link asks for, and what a friend has shared, come before the last choice. */
function modeToOpen({ name, isShare }: { name?: string; isShare?: string }): Mode {
  const asked = modeOf(name)
  if (asked === '餐馆买菜' || isShare) return asked
  const kept = getStored<{ mode: Mode; ccno?: string }>(KEY)
  return kept && kept.ccno === session.info.ccno ? kept.mode : asked
}

/** At which prices a page sells, and whether its user may choose. */
export function useMode(query: Parameters<typeof modeToOpen>[0] = {}) {
  const asked = modeToOpen(query)
  /** Open until it is known whether whoever asks for purchase prices may see them. */
  const mode = ref<Mode | undefined>(asked === '生鲜' ? asked : undefined)
  const showPurchase = ref(false)
  async function getPurchasePermissions() {
    const silent = { refused: false, offline: false } as const
    const { data } = await patiently(() =>
      memberService.get<unknown>('role/checkpointpermissioin', {}, silent),
    ).catch(() => ({ data: false }))
    showPurchase.value = Number(data) === 1
    mode.value ??= showPurchase.value ? asked : '生鲜'
  }
  getPurchasePermissions()
  function choose(title: Mode) {
    mode.value = title
    keepMode(title)
  }
  return { mode, showPurchase, choose }
}
