import { computed, reactive, ref } from 'vue'
import { useLoad } from '@/components/useLoad'
import { type StocktakeLine, toCount } from '../storeCounts'

interface Questions<Tab, Group> {
  tabs(): Promise<Tab[] | null>
  groups(tab: Tab | undefined): Promise<Group[] | null>
  lines(tab: Tab | undefined, group: Group): Promise<StocktakeLine[] | null>
}

/**
 * The goods of a store on three levels: states, the groups within one, the goods of one group. Each
 * follows from what is chosen above it.
 */
export function useCounting<Tab, Group>(ask: Questions<Tab, Group>) {
  const tab = ref(0)
  const group = ref(0)
  const tabs = useLoad<Tab[] | null>(ask.tabs, [])
  const currentTab = () => tabs.value?.[tab.value] as Tab | undefined
  const groups = useLoad<Group[] | null>(async () => {
    return currentTab() ? ask.groups(currentTab()) : []
  }, [])
  const lines = useLoad<StocktakeLine[]>(async () => {
    const current = groups.value?.[group.value] as Group | undefined
    return current ? toCount(await ask.lines(currentTab(), current)) : []
  }, [])

  async function reloadGroups() {
    await groups.reload()
    if (!groups.value?.[group.value]) group.value = 0
    await lines.reload()
  }
  async function reload() {
    await tabs.reload()
    await reloadGroups()
  }
  /** Nothing of another question stays on the screen. */
  function clear() {
    group.value = 0
    groups.value = []
    lines.value = []
  }

  const missing = (level: { state: string; value: unknown }) =>
    level.state !== 'here' && !(level.value as unknown[] | null)?.length

  return reactive({
    tab,
    group,
    tabs,
    groups,
    lines,
    /** What stands in place of the goods: whichever level is on its way or has failed. */
    shown: computed(() => {
      if (missing(tabs)) return { ...tabs, reload }
      if (missing(groups)) return { ...groups, reload: reloadGroups }
      return lines
    }),
    /** After a change: the user stays where they were. */
    reload,
    reloadGroups,
    /** For another store or filter. */
    async restart() {
      clear()
      await tabs.restart()
      await reloadGroups()
    },
    chooseTab(position: number) {
      if (position === tab.value) return
      tab.value = position
      clear()
      return reloadGroups()
    },
    chooseGroup(position: number) {
      group.value = position
      return lines.restart()
    },
  })
}
