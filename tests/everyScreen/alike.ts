import type { OpenedScreen } from '../screen'
import { shown } from './open'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  Boolean(value) && typeof value === 'object'
/** Figures, but neither ids nor states. */
const isFigure = (value: unknown) => /^\d{1,2}$|^\d+\.\d+$/.test(String(value))

/** Changes figures that agree in every record of a reply: what still reads the same shows one and the same. */
export function toldApart(reply: unknown) {
  if (!isRecord(reply)) return
  Object.values(reply).forEach(toldApart)
  const records = Object.values(reply).filter(isRecord)
  const known = new Set<string>()
  for (const name of Object.keys(records[0] ?? {})) {
    // As many as a screen shows.
    const column = () => String(records.slice(0, 9).map(record => record[name]))
    while (known.has(column()) && records.some(record => isFigure(record[name])))
      for (const record of records)
        if (isFigure(record[name]))
          record[name] = Math.round(Number(record[name]) * 100 + 100) / 100
    known.add(column())
  }
}

/** What a row says in figures, by where they stand in it: its cells, or its prices and whatever stands alone. */
function figuresOf(row: Element) {
  if (row.matches('tr'))
    return new Map(
      [...row.children].map(({ textContent }, place) => [
        `column ${place + 1}`,
        textContent.trim(),
      ]),
    )
  const isLeaf = (one: Element) => !one.querySelector(':not(small, b)')
  const figures = new Map<string, string>()
  for (const leaf of row.querySelectorAll('*')) {
    const prices = leaf.textContent.match(/[￥¥] *[\d.]+/g)
    const [alone, ...others] = leaf.textContent.match(/\d[\d.]*/g) ?? []
    if (!isLeaf(leaf) || isLeaf(leaf.parentElement!) || (!prices && (others.length || !alone)))
      continue
    const kind = `${leaf.tagName} ${leaf.className} in ${leaf.parentElement!.className}`
    for (const figure of prices ?? [alone!]) {
      const before = [...figures.keys()].filter(key => key.startsWith(kind)).length
      figures.set(`${kind} ${before}`, figure.replace(/[￥¥ ]/g, ''))
    }
  }
  return figures
}

/** Columns, or figures in the rows of a list, that read the same in every row: both show one value. */
export function alike(screen: OpenedScreen) {
  const lists = new Map<Element, Map<string, string>[]>()
  for (const row of shown(screen, 'article, li, tbody tr')) {
    // The sum of a single entry is that entry.
    if (row.querySelector('article, li, tr')) continue
    const list = row.parentElement!
    lists.set(list, [...(lists.get(list) ?? []), figuresOf(row)])
  }
  return [...lists.values()].flatMap(rows => {
    const places = [...new Set(rows.flatMap(row => [...row.keys()]))]
    return places.flatMap((one, index) =>
      places
        .slice(index + 1)
        .filter(other => {
          const both = rows.filter(row => row.get(one) && row.get(other))
          const differ = new Set(both.map(row => row.get(one))).size > 1
          return differ && both.every(row => row.get(one) === row.get(other))
        })
        .map(other => `${one} = ${other}: ${rows.map(row => row.get(one)).join()}`),
    )
  })
}
