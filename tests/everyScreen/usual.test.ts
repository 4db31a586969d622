import { expect } from 'vitest'
import type { OpenedScreen } from '../screen'
import { texts } from '../texts'
import { alike, toldApart } from './alike'
import { mislabelled } from './labels'
import { opensEveryScreen, shown } from './open'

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

/** What can be typed into without saying what it is for: a label, an `aria-label` or a placeholder tells. */
const unnamed = (screen: OpenedScreen) =>
  shown<HTMLInputElement>(screen, 'input:not([type=file]), textarea')
    .filter(
      one =>
        !one.placeholder &&
        !one.getAttribute('aria-label') &&
        !texts(one.closest('.van-cell, label') ?? one)[0],
    )
    .map(one => one.outerHTML)

opensEveryScreen('the usual replies', usual, screen => {
  expect(alike(screen)).toEqual([])
  expect(mislabelled(screen)).toEqual([])
  expect(unnamed(screen)).toEqual([])
})
