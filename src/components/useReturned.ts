import { onBeforeUnmount, type Ref } from 'vue'
import { today } from '@/common/period'
import { commit } from '@/state'

const left = new Map<string, { on: string; values: unknown[] }>()
let returning = ''

/** Leads back to a panel that has led here. */
export function returnTo(panel: string) {
  returning = panel
  commit('SET_SELECTED_COMPONENT', panel)
}

/**
 * A panel is created anew on the way back to it: what was chosen in it, such as a day or a tab, is chosen
 * again. To be called before anything is read with these choices. After midnight it starts anew: its list is
 * that of another day.
 */
export function useReturned(panel: string, ...choices: Ref[]) {
  const kept = left.get(panel)
  if (returning === panel && kept?.on === today())
    for (const [place, choice] of choices.entries()) choice.value = kept.values[place]
  returning = ''
  onBeforeUnmount(() => {
    left.set(panel, { on: today(), values: choices.map(({ value }) => value) })
  })
}
