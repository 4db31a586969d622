import { today } from './period'
import { setStored, storedList } from './storage'

/** What the user has looked at on this device; the newest first. */
export interface Viewed {
  kind: 'shop' | 'goods' | 'job'
  /** Where it opens again. */
  address: string
  query: Record<string, string | number>
  /** The group buy to which a friend's link has invited. */
  invited?: { cphtid?: string; tuanhao?: string }
  name: string
  img?: string
  day: string
}

const KEY = 'liulan'
const LIMIT = 200

export const viewed = () => storedList<Viewed>(KEY)

const isSameView = (one: Viewed, other: Viewed) =>
  one.kind === other.kind && JSON.stringify(one.query) === JSON.stringify(other.query)

export function rememberView(view: Omit<Viewed, 'day'>) {
  const entry = { ...view, day: today() }
  const others = viewed().filter(other => !isSameView(entry, other))
  setStored(KEY, [entry, ...others].slice(0, LIMIT))
}

export const forgetViews = (gone: Viewed[]) =>
  setStored(
    KEY,
    viewed().filter(view => !gone.some(entry => isSameView(entry, view))),
  )
