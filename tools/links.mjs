// Links and the pages behind them agree on the names of what is handed over: nothing that a page can't do
// without is left out, and nothing goes by a name that the page doesn't know.
import { addressOf, all, callsIn, importsOf, namesOf, report, sources } from './sources.mjs'

/** What pages take from links that others put together: shared ones, codes, messages. */
const FROM_OUTSIDE = {
  '/pages/addbank/addbank': ['num'],
  '/pages/index/index_xinban': ['nameid'],
  '/pages/jinhuodan/dianpuIndex': ['titleName'],
  '/pages/myOrders/myOrders': ['tradeId'],
  '/pages/webViewFives/dache': ['jinweidu', 'cityname'],
}

// Tests open pages as they like.
for (const file of sources.keys()) if (file.endsWith('.test.ts')) sources.delete(file)

const ofEach = read => new Map([...sources].map(([file, text]) => [file, read(text, file)]))
const imports = ofEach((_, file) =>
  importsOf(file).flatMap(one => [one, `${one}.ts`].filter(other => sources.has(other))),
)

/** Which names a source reads from the query of its page; `*` where it hands the query on as a whole. */
const read = ofEach(text => {
  if (!text.includes("useScreen'")) return []
  // const { id, name = '' } = query.value
  const taken = all(text, /\{([^{}]*)\}\s*=\s*[\w.()]*(?:query|handedOver)(?:\.value)?$/gm)
  // query.value[name], open(query.value), const { id, ...others } = query
  const HANDED_ON = /\bquery(\.value)?\[|\bquery\.value *[,)}]|\.{3}\w+ \} = query/
  return [
    // needed('id'), record<Order>('order')
    ...all(text, /\b(?:needed|neededRecord|record)(?:<[\s\S]{1,200}?>)?\(\s*'([^']+)'/g),
    // query.value.id
    ...all(text, /\bquery(?:\.value)?\??\.(?!value\b)([\p{L}\w]+)/gu),
    ...taken.flatMap(names => all(names, /(?:^|,)\s*([\p{L}\w]+)/gu)),
    ...(HANDED_ON.test(text) ? ['*'] : []),
  ]
})
/** needed('id'): a screen can't do without it, unless it stands behind `?`, `:` or `||`. */
const NEEDED =
  /(?<!(?: [?:]|\|\|) (?:screen\.)?)\bneeded(?:Record)?(?:<[\s\S]{1,200}?>)?\(\s*'([^']+)'/g
const needed = ofEach((text, file) => (file.endsWith('.vue') ? all(text, NEEDED) : []))

const pages = new Map()
for (const file of sources.keys()) {
  const [, address] = /^fields\/[^/]+(\/pages\/.+)\.vue$/.exec(file) ?? []
  if (!address) continue
  const parts = new Set([file])
  for (const part of parts) for (const next of imports.get(part)) parts.add(next)
  const ofAll = names => new Set([...parts].flatMap(part => names.get(part)))
  const given = new Set(FROM_OUTSIDE[address])
  pages.set(address, { parts, read: ofAll(read), needed: ofAll(needed), given })
}

const problems = []
for (const file of sources.keys()) {
  for (const { place, handed, from } of callsIn(
    file,
    /\b(?:openPage|openOwn|leadOn|replacePage|relaunch|switchTab)\(/g,
  )) {
    const link = addressOf(handed[0], from)
    const names = namesOf(handed[1], from)
    const opened = [...pages.keys()].filter(page => new RegExp(`^${link}$`).test(page))
    if (!opened.length) problems.push(`${place}: ${link} is no page`)
    const exact = !link.includes('.+')
    for (const page of opened.map(one => pages.get(one))) {
      page.isLinked ||= exact
      for (const name of names) if (name !== '*' || exact) page.given.add(name)
    }

    if (!exact || !opened.length || names.includes('*')) continue
    // Of several pages what all of them need, and whatever one of them reads.
    const [page, ...others] = opened.map(one => pages.get(one))
    const isShared = name => others.every(other => other.needed.has(name))
    const read = new Set([page, ...others].flatMap(one => [...one.read]))
    const missing = name => !names.includes(name)
    const unread = names.filter(name => !read.has(name))
    const waiting = [...read].filter(missing)
    for (const name of [...page.needed].filter(isShared).filter(missing))
      problems.push(`${place}: ${link} needs ${name}`)
    if (unread.length && waiting.length && !read.has('*'))
      problems.push(`${place}: ${link} reads ${waiting.join(', ')}, not ${unread.join(', ')}`)
  }
}
// What several pages are made of is told apart by nobody: one of them has to be given it.
for (const [file, names] of read) {
  const hosts = [...pages.values()].filter(({ parts, isLinked }) => isLinked && parts.has(file))
  const isUnknown = name => hosts.every(({ given }) => !given.has(name) && !given.has('*'))
  const unknown = hosts.length ? names.filter(name => name !== '*' && isUnknown(name)) : []
  if (unknown.length) problems.push(`${file}: no link gives ${unknown.join(', ')}`)
}

report(problems)
