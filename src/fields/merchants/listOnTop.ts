import { onTop } from '@/common/onTop'

/** `onTop` for lists of records: a colleague may have added to the same list, or taken out of it. */
export function listOnTop<Entry>(
  seen: readonly Entry[],
  chosen: readonly Entry[],
  now: readonly Entry[],
  idOf: (entry: Entry) => unknown,
  tried = seen,
) {
  const ids = (list: readonly Entry[]) => list.map(entry => String(idOf(entry)))
  const known = [...now, ...chosen]
  return onTop(ids(seen), ids(chosen), ids(now), ids(tried)).map(
    id => known.find(entry => String(idOf(entry)) === id)!,
  )
}
