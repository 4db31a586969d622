import { computed, reactive, toRef, watch } from 'vue'
import { firstNames } from '@/common/firstNames'
import { unwrapped } from '../unwrapped'
import { type KeyOf, tickKeys } from './rowKeys'
import { useTicks } from './useTicks'

type Listed<Row> = { state: string } & ({ rows: readonly Row[] } | { value: readonly Row[] })

/** Ticks as they are counted on a screen; only lasting ones can be out of sight. */
export interface CountedTicks {
  chosen: readonly unknown[]
  elsewhere?(): string
  forgetOthers?(): void
}

interface Options<Row> {
  /** What a question calls a row that is out of sight. */
  nameOf: (row: Row) => string | undefined
  canTick?: (row: Row) => boolean
  /** Whether a further page of a list that is ticked whole comes ticked, too. */
  further?: boolean
}

/**
 * Ticks that outlive a look at another class, filter or word: an action takes all of them. What the same question
 * no longer brings is gone, and its tick doesn't count.
 */
export function useLastingTicks<Row extends object>(
  list: Listed<Row>,
  idOf: KeyOf<Row>,
  { nameOf, canTick, further }: Options<Row>,
) {
  const rows = () => ('rows' in list ? list.rows : list.value)
  const keyOf = tickKeys(idOf)
  const seen = reactive(new Map<string | number, Row>()) as Map<string | number, Row>
  watch(
    () => [...rows()],
    found => {
      for (const row of found) seen.set(keyOf(row), row)
    },
    { immediate: true, flush: 'sync' },
  )
  // Another question empties the list first: rows that go otherwise are gone.
  watch(
    () => [...rows()],
    (found, before) => {
      if (!found.length && ['loading', 'failed'].includes(list.state)) return
      const left = new Set(found.map(keyOf))
      for (const key of before.map(keyOf)) if (!left.has(key)) seen.delete(key)
    },
  )

  const ticks = useTicks(rows, keyOf, further, canTick)
  const outOfSight = (chosen: readonly Row[]) => {
    const inSight = new Set(rows().map(keyOf))
    return chosen.filter(row => !inSight.has(keyOf(row)))
  }
  const chosen = computed(() => [...seen.values()].filter(ticks.has))

  function toggle(row: Row) {
    if (!seen.has(keyOf(row))) seen.set(keyOf(row), row)
    ticks.toggle(row)
  }
  const tick = (row: Row, on: boolean) => ticks.has(row) === on || toggle(row)
  return unwrapped({
    has: ticks.has,
    toggle,
    tick,
    clear: ticks.clear,
    held: ticks.held,
    chosen,
    /** Of what is listed; the others are left alone. */
    all: toRef(ticks, 'all'),
    /** What a question says of those that are out of sight. */
    elsewhere(some: readonly Row[] = chosen.value) {
      const names = outOfSight(some).map(row => nameOf(row) ?? '')
      return names.length ? `\n包括其他列表里的 ${firstNames(names, 8)}` : ''
    },
    /**
     * A list that is read again tells nothing of those that are out of sight: those that `find` doesn't bring have
     * gone. Unticks and answers them; the others are held as they are by now.
     */
    async forgetGone(find: (others: readonly Row[]) => Promise<readonly Row[]>) {
      const others = outOfSight(chosen.value)
      const found = new Map((others.length ? await find(others) : []).map(row => [keyOf(row), row]))
      const gone = others.filter(row => !found.has(keyOf(row)))
      for (const row of gone) tick(row, false)
      for (const key of others.map(keyOf)) if (found.has(key)) seen.set(key, found.get(key)!)
      return gone
    },
    /** Leaves only those ticked that are listed. */
    forgetOthers() {
      for (const row of outOfSight(chosen.value)) ticks.toggle(row)
    },
    /** Every row by its key, also those that are out of sight. */
    seen,
    keyOf,
  })
}
