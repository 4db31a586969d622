import { expect } from 'vitest'
import { alike, toldApart } from './alike'
import { mislabelled } from './labels'
import { opensEveryScreen } from './open'

/** Names, sizes and units of goods. */
const WORDS =
  /(product|goods|cp)name$|cpmc|mcname|unit$|dw$|danwei|norms|spec$|^gg$|guige|单位|规格/i

/** Of several records only the first has its lists and words: services send `null` for what they lack. */
function sparse(value: unknown, isFirst = true): unknown {
  if (Array.isArray(value)) return value.map((one, place) => sparse(one, isFirst && place === 0))
  if (!value || typeof value !== 'object') return value
  const fields = Object.entries(value).map(([name, one]) => [
    name,
    !isFirst && (Array.isArray(one) || WORDS.test(name)) ? null : sparse(one, isFirst),
  ])
  return Object.fromEntries(fields)
}

const usual = async (response: Response) => {
  const reply = await response
    .clone()
    .json()
    .catch(() => undefined)
  if (reply === undefined) return response
  toldApart(reply)
  return Response.json(sparse(reply), response)
}

opensEveryScreen('the usual replies', usual, screen => {
  expect(alike(screen)).toEqual([])
  expect(mislabelled(screen)).toEqual([])
})
