import { watch } from 'vue'
import { confirm } from '@/common/feedback'
import { session } from '@/state/session'
import type { MerchantDetail } from './record'

/**
 * A colleague may have decided an application since it was opened, and no service is known to refuse a second
 * verdict: asks before one follows. The record has to be read again just before.
 */
export function useOthersWord(detail: () => MerchantDetail | undefined) {
  const records = () => detail()?.modifyMerchantRecord ?? []
  let known: number | undefined
  watch(
    detail,
    found => {
      if (found) known ??= records().length
    },
    { immediate: true },
  )
  return async () => {
    const others = records()
      .slice(0, records().length - (known ?? 0))
      .filter(({ name }) => name !== session.info.uname)
    const said = others.map(({ name, notes }) => `${name ?? ''}刚${notes ?? ''}`).join('\n')
    if (said && !(await confirm(`${said}\n仍要继续吗？`))) return false
    known = records().length
    return true
  }
}
