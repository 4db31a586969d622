/**
 * For lists that go to a service as a whole: what stands there `now`, with what the user has added to and
 * taken out of the list that was `seen`.
 */
export function onTop<Id extends string | number>(
  seen: readonly Id[],
  chosen: readonly Id[],
  now: readonly Id[],
) {
  const has = (ids: readonly Id[], id: Id) => ids.some(one => String(one) === String(id))
  return [
    ...now.filter(id => has(chosen, id) || !has(seen, id)),
    ...chosen.filter(id => !has(seen, id) && !has(now, id)),
  ]
}
