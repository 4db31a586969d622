import { lastTime } from './period'
import { getStored, setStored } from './storage'

const DAY = 86_400_000

/** What this device knows, by id, and no service tells: it outlives the run, but not a week or so many `days`. */
export function keptRecords<Known extends object>(key: string, days = 7) {
  type Kept = Record<string, Known & { at: number }>
  const all = (last = days): Kept => {
    const kept = Object.entries(getStored<Kept>(key) ?? {})
    return Object.fromEntries(kept.filter(([, known]) => Date.now() - known?.at < last * DAY))
  }
  return {
    /** Of all, or of the `last` days. */
    ids: (last?: number) => Object.keys(all(last)),
    of: (id: string | number): Known | undefined => all()[id],
    /** When it was kept, as a question says it. */
    when: (id: string | number, recent?: string) => lastTime(all()[id]?.at, recent),
    /** Adds to what is known already. A record that is put back stays as old as it was. */
    keep(id: string | number, known: Partial<Known>) {
      const records = all()
      setStored(key, { ...records, [id]: { ...records[id], at: Date.now(), ...known } })
    },
    forget(id: string | number) {
      const { [id]: _, ...others } = all()
      setStored(key, others)
    },
  }
}
