/**
 * For lists that go to a service as a whole: what stands there `now`, with what the user has added to and
 * taken out of the list that was `seen`. What was chosen when it was last `tried` may be stored, though no answer came:
 * what is taken back since then is a change, too.
 */
export function onTop<Id extends string | number>(
  seen: readonly Id[],
  chosen: readonly Id[],
  now: readonly Id[],
  tried: readonly Id[] = seen,
) {
  const has = (ids: readonly Id[], id: Id) => ids.some(one => String(one) === String(id))
  return [
    ...now.filter(id => has(chosen, id) || !(has(seen, id) || has(tried, id))),
    ...chosen.filter(id => !(has(seen, id) && has(tried, id)) && !has(now, id)),
  ]
}

/** The same for several lists of a record, such as its pictures. */
export function listsOnTop<Place extends string | number>(
  seen: Record<Place, string[]>,
  chosen: Record<Place, string[]>,
  now: Record<Place, string[]>,
  places: readonly Place[],
) {
  const joined = places.map(place => [place, onTop(seen[place], chosen[place], now[place])])
  return Object.fromEntries(joined) as Record<Place, string[]>
}

/** For comparisons: a field of a form makes a text of the figure that it is given. */
export const textOf = (value: unknown) =>
  JSON.stringify(value ?? null, (_, part) => (typeof part === 'number' ? String(part) : part))

/** The same for the fields of a record: those that the user has not changed are as they stand there `now`. */
export function fieldsOnTop<Fields extends object>(
  seen: Fields,
  typed: Fields,
  now: Fields,
  tried = seen,
) {
  const isSame = (field: keyof Fields) =>
    [seen, tried].every(known => textOf(typed[field]) === textOf(known[field]))
  const entries = Object.keys(typed).map(name => {
    const field = name as keyof Fields
    return [field, isSame(field) ? now[field] : typed[field]]
  })
  return Object.fromEntries(entries) as Fields
}
