type Values = Record<string, unknown>

function* recordsIn(value: unknown): Generator<Values> {
  if (!value || typeof value !== 'object') return
  if (!Array.isArray(value)) yield value as Values
  for (const one of Object.values(value)) yield* recordsIn(one)
}

const isId = (value: unknown) => /^\d{3,}$/.test(String(value))

/**
 * Ids that are handed over under the name of another one, as by `{ mcid: row.id }`: no record of the replies has this
 * `mcid`, and the one that has it as its `id` has another `mcid`.
 */
export function misnamed(handed: Values, replies: string[]) {
  return Object.entries(handed).flatMap(([name, value]) => {
    if (!/\wid$/i.test(name) || !isId(value)) return []
    const keys = [`"${name}":${value}`, `"${name}":"${value}"`]
    if (replies.some(reply => keys.some(key => reply.includes(key)))) return []
    return replies
      .filter(reply => reply.includes(`"${name}":`) && reply.includes(String(value)))
      .flatMap(reply => [...recordsIn(JSON.parse(reply))])
      .filter(record => isId(record[name]))
      .flatMap(record => {
        const other = Object.keys(record).find(one => String(record[one]) === String(value))
        return other ? `${name} ${record[name]} is given its ${other} ${value}` : []
      })
      .slice(0, 1)
  })
}
