import { computed, reactive, ref, watch } from 'vue'
import { usePosition } from '@/components/lists/usePosition'
import { isAsked, unasked } from '@/components/unasked'
import { answered, useLoad } from '@/components/useLoad'

interface Questions<Tab, Group, Line> {
  tabs(): Promise<Tab[] | null>
  /** Asked without a tab, too: the service may know groups all the same. */
  groups(tab: Tab | undefined): Promise<Group[] | null>
  lines(tab: Tab | undefined, group: Group, word: string): Promise<Line[] | null>
  keyOf(row: Tab | Group): unknown
  /** What is typed to search among the lines. */
  word?(): string
}

/**
 * Rows on three levels: tabs, the groups within one, the lines of one group. Each follows from what is
 * chosen above it; `restart` asks for the first time.
 */
export function useLevels<Tab extends object, Group extends object, Line extends object>(
  ask: Questions<Tab, Group, Line>,
) {
  const started = ref(false)
  const tabs = useLoad<Tab[]>(async () => (started.value && (await ask.tabs())) || [], [])
  const tab = usePosition<Tab>(() => tabs.value, ask.keyOf)
  const currentTab = () => tabs.value[tab.value] as Tab | undefined
  // For another merchant all levels are read anew at once: each waits for the one above.
  const groups = useLoad<Group[]>(async () => {
    if (!started.value) return []
    await answered(tabs)
    return ask.groups(currentTab())
  }, [])
  const group = usePosition<Group>(() => groups.value, ask.keyOf)
  const lines = useLoad(
    async word => {
      if (started.value) await answered(groups)
      const current = groups.value[group.value] as Group | undefined
      return (current && (await ask.lines(currentTab(), current, word))) || []
    },
    [] as Line[],
    () => ask.word?.() ?? '',
  )

  /** What follows is asked for only if `read` is. */
  async function readBefore(read: () => unknown, next: () => unknown) {
    const hears = isAsked()
    await read()
    await (hears ? next() : unasked(next))
  }
  const readGroups = (readLines: () => unknown) => readBefore(groups.reload, readLines)
  const reloadGroups = () => readGroups(lines.reload)
  const reload = () => readBefore(tabs.reload, reloadGroups)
  /** Nothing of another question stays on the screen. */
  function clear() {
    // Nor does it stand for an empty answer to this one.
    for (const level of [groups, lines]) Object.assign(level, { value: [], known: false })
    group.value = 0
  }
  // Whatever has changed the choice, a tap or a class that a colleague has emptied: what lies below follows it.
  const keyOf = (row: Tab | Group | undefined) => row && ask.keyOf(row)
  const isOther = (key: unknown, before: unknown) => key !== undefined && before !== undefined
  watch(
    () => keyOf(currentTab()),
    (key, before) => {
      if (!isOther(key, before)) return
      clear()
      readGroups(lines.restart)
    },
  )
  watch(
    () => keyOf(groups.value[group.value]),
    (key, before) => isOther(key, before) && lines.restart(),
  )
  const missing = ({ state, value }: { state: string; value: unknown[] }) =>
    state !== 'here' && !value.length

  return reactive({
    tab,
    group,
    tabs,
    groups,
    lines,
    /** What stands in place of the lines: whichever level is on its way or has failed. */
    shown: computed(() => {
      if (missing(tabs)) return { ...tabs, reload }
      if (missing(groups)) return { ...groups, reload: reloadGroups }
      return lines
    }),
    /**
     * Looks among the lines of the group that is open now, under every tab: what a colleague has changed may leave
     * the tab in sight, and the last of its lines takes the group with it.
     */
    finder() {
      const opened = groups.value[group.value] as Group
      return (word: string) => ask.lines(undefined, opened, word)
    },
    /** After a change: the user stays where they were. */
    reload,
    /**
     * For another question on top, such as another store; the tab stays while there is one. Without a store
     * there is nothing to ask.
     */
    restart(hasQuestion = true) {
      // A group that was chosen before the first question, as on the way back, waits for its answer.
      if (started.value) clear()
      started.value = hasQuestion
      return readBefore(tabs.restart, () => readGroups(lines.restart))
    },
  })
}
