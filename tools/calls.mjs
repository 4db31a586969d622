// Each call sends what the stand-in that answers it can't do without. What a stand-in reads with something in
// its place (`data.type ?? 1`, `if (data.type)`) may be left out, but not by all calls.
import { readdirSync, readFileSync } from 'node:fs'
import ts from 'typescript'
import { addressOf, all, callsIn, namesOf, report, sources } from './sources.mjs'

/** if (!find(data.id)) refuse(…), find(data.id) ?? refuse(…): where it refuses what lacks a name, it needs that. */
const REFUSALS =
  /if \((?:[^()]|\((?:[^()]|\([^()]*\))*\))*\)\s+(?:return )?refuse\(|(?:\?\?|\|\|)\s+refuse\(/g
/** row.id === Number(data.id): an `&&` or `?` behind it is about the row. */
const COMPARED = /[=!]==\s+(?:\w+\()?(?:data\.)?\w+\)*/g
/** const { id } = data, and ({ data: { id } }) => … */
const TAKEN = /\{([^{}]*)\} = (?:call\.)?data\b|(?<=^[^=]*\bdata: )\{([^{}]*)\}/g
/** add(data), add(shop, call), () => data: a helper may read anything of it. */
const HANDED_ON = /[(,.] ?(?:data|call)\b(?!\.|: )|=> data\b(?!\.)/

/** What a stand-in reads of what is sent, and what of it has to be there; `*` where it may read anything. */
function readIn(answer) {
  const taken = [...answer.matchAll(TAKEN)].flatMap(([, one, other]) => (one ?? other).split(','))
  const named = [...new Set([...all(answer, /\bdata\.(\w+)/g), ...taken.map(name => name.trim())])]
  const guarded = answer.replace(REFUSALS, '').replace(COMPARED, '')
  const needed = named.filter(name => /^\w+$/.test(name) && !isSpare(guarded, name))
  // Its parameters hand nothing on, nor does paged(rows, data).
  const rest = answer.replace(/^[^=]*=>/, '').replace(/,\s+data,?\s*\)/g, '')
  const pages = answer.includes('paged(') ? ['pageNum', 'pageSize'] : []
  const read = [...named.map(name => name.split(/[ :]/)[0]), ...pages]
  return { needed, read: HANDED_ON.test(rest) ? [...read, '*'] : read }
}
const isSpare = (answer, name) =>
  [
    // data.type ? …, Number(data.type) || …, data.type && …
    `\\b${name}\\)*\\s+(\\?|\\|\\||&&)`,
    // !data.type, … ?? data.type
    `(!|(\\?\\?|\\|\\|) (\\w+\\()*)(data\\.)?${name}\\b`,
    // if (… data.type …)
    `if \\([^{}]*\\b${name}\\b`,
    // [data.id, data.code]: one of several names for the same.
    `\\[[^\\]]*data\\.${name}\\b`,
  ].some(pattern => new RegExp(pattern).test(answer))

const standIns = new Map()
/** Some files answer a family of paths: `const on = (path, …) => platform.on(`family/${path}`, …)`. */
const FAMILY = /const (\w+)\b.*=>\s*platform\.on\(`([^`$]*)\$\{path\}`/g
for (const file of readdirSync('backend/fields', { recursive: true })) {
  if (!file.endsWith('.ts') || file.endsWith('.test.ts')) continue
  const text = readFileSync(`backend/fields/${file}`, 'utf8')
  const families = [...text.matchAll(FAMILY)].map(([, name, family]) => [name, family])
  const known = new Map([['platform.on', ''], ...families])
  const visit = node => {
    const family = ts.isCallExpression(node) ? known.get(node.expression.getText()) : undefined
    const [path, answer] = node.arguments ?? []
    if (family !== undefined && answer && ts.isStringLiteralLike(path))
      standIns.set(family + path.text, readIn(answer.getText()))
    ts.forEachChild(node, visit)
  }
  visit(ts.createSourceFile(file, text, ts.ScriptTarget.Latest, true))
}

const problems = []
/** How often each path is named, and what its calls send. */
const named = new Map()
const sentTo = new Map()
for (const [file, text] of sources) {
  if (file.endsWith('.test.ts')) continue
  for (const path of all(text, /'\/?(\w+\/[\w/]+)'/g)) named.set(path, (named.get(path) ?? 0) + 1)
  for (const { place, handed, from } of callsIn(file, /\b\w+\.(?:get|post|form)(?=[<(])/g)) {
    const [address, query = ''] = addressOf(handed[0], from).split('?')
    const path = address.replace(/\/{2,}/g, '/').replace(/^\//, '')
    const sent = [...namesOf(handed[1], from), ...new URLSearchParams(query).keys()]
    if (query.includes('.+')) sent.push('*')
    sentTo.set(path, [...(sentTo.get(path) ?? []), sent])
    if (sent.includes('*')) continue
    const { read, needed } = standIns.get(path) ?? {}
    if (!read) continue
    const isMissing = name => !sent.includes(name)
    const missing = needed.filter(isMissing)
    const unread = sent.filter(name => !read.includes(name))
    const waiting = read.filter(isMissing)
    if (missing.length) problems.push(`${place}: ${path} needs ${missing.join(', ')}`)
    else if (unread.length && waiting.length && !read.includes('*'))
      problems.push(`${place}: ${path} reads ${waiting.join(', ')}, not ${unread.join(', ')}`)
  }
}

for (const [path, { read }] of standIns) {
  const calls = sentTo.get(path) ?? []
  // Others may hand this path to a call of their own.
  if (calls.length < (named.get(path) ?? 1) || calls.flat().includes('*')) continue
  const unsent = read.filter(name => /^\w+$/.test(name) && !calls.flat().includes(name))
  if (unsent.length) problems.push(`${path}: no call sends ${unsent.join(', ')}`)
}

report(problems)
