import { opensEveryScreen } from './open'

/** Of several records only the first has its lists: services send `null` where one is empty. */
function sparse(value: unknown, isFirst = true): unknown {
  if (Array.isArray(value)) return value.map((one, place) => sparse(one, isFirst && place === 0))
  if (!value || typeof value !== 'object') return value
  const fields = Object.entries(value).map(([name, one]) => [
    name,
    !isFirst && Array.isArray(one) ? null : sparse(one, isFirst),
  ])
  return Object.fromEntries(fields)
}

opensEveryScreen('the usual replies', async response => {
  const reply = await response
    .clone()
    .json()
    .catch(() => undefined)
  return reply === undefined ? response : Response.json(sparse(reply), response)
})
