import { onBeforeUnmount, type Ref } from 'vue'
import { dateText, today } from '@/common/period'
import { commit } from '@/state'

const left = new Map<string, { at: number; values: unknown[] }>()
/** Who works through the list of a day over midnight is back within this time. */
const SPELL = 2 * 60 * 60_000
let returning = ''

/** Leads back to a panel that has led here. */
export function returnTo(panel: string) {
  returning = panel
  commit('SET_SELECTED_COMPONENT', panel)
}

/**
 * A panel is created anew on the way back to it: what was chosen in it, such as a day or a tab, is chosen
 * again. To be called before anything is read with these choices. On the next day it starts anew, but for those
 * who work over midnight: the new list may hold the same names.
 */
export function useReturned(panel: string, ...choices: Ref[]) {
  const kept = left.get(panel)
  const isRecent = kept && (dateText(kept.at) === today() || Date.now() - kept.at < SPELL)
  if (returning === panel && isRecent)
    for (const [place, choice] of choices.entries()) choice.value = kept.values[place]
  returning = ''
  onBeforeUnmount(() => {
    left.set(panel, { at: Date.now(), values: choices.map(({ value }) => value) })
  })
}
