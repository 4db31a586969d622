// Each call sends what the stand-in that answers it can't do without. What a stand-in reads with something in
// its place (`data.type ?? 1`, `if (data.type)`) may be left out.
import { readdirSync, readFileSync } from 'node:fs'
import process from 'node:process'
import ts from 'typescript'
import { addressOf, all, callsIn, namesOf, sources } from './sources.mjs'

/** By path, the names that its stand-in needs. */
const needed = new Map()
function look(node) {
  if (ts.isCallExpression(node) && node.expression.name?.text === 'on') {
    const [path, answer] = node.arguments.map(one => one.getText().replace(/^'|'$/g, ''))
    needed.set(path, neededIn(answer))
  }
  ts.forEachChild(node, look)
}
function neededIn(answer = '') {
  const taken = all(answer, /\{([^{}]*)\} = (?:call\.)?data\b/g).flatMap(names => names.split(', '))
  const names = [...all(answer, /\bdata\.(\w+)/g), ...taken.map(name => name.trim())]
  return new Set(names.filter(name => /^\w+$/.test(name) && !isSpare(answer, name)))
}
const isSpare = (answer, name) =>
  [
    `\\b${name}\\)*\\s+(\\?|\\|\\||&&)`,
    `(!|(\\?\\?|\\|\\|) (\\w+\\()*)(data\\.)?${name}\\b`,
    `if \\([^{}]*\\b${name}\\b`,
    // One of several names for the same.
    `\\[[^\\]]*data\\.${name}\\b`,
  ].some(pattern => new RegExp(pattern).test(answer))

for (const file of readdirSync('backend/fields', { recursive: true }))
  if (/(?<!\.test)\.ts$/.test(file)) {
    const text = readFileSync(`backend/fields/${file}`, 'utf8')
    look(ts.createSourceFile(file, text, ts.ScriptTarget.Latest, true))
  }

const problems = []
for (const file of sources.keys()) {
  if (file.endsWith('.test.ts')) continue
  for (const { place, handed, from } of callsIn(file, /\b\w+\.(?:get|post|form)(?=[<(])/g)) {
    const [address, query = ''] = addressOf(handed[0], from).split('?')
    const path = address.replace(/\/{2,}/g, '/').replace(/^\//, '')
    const sent = [...namesOf(handed[1], from), ...new URLSearchParams(query).keys()]
    if (sent.includes('*') || query.includes('.+')) continue
    const missing = [...(needed.get(path) ?? [])].filter(name => !sent.includes(name))
    if (missing.length) problems.push(`${place}: ${path} needs ${missing.join(', ')}`)
  }
}

for (const problem of problems) console.error(problem)
process.exit(problems.length ? 1 : 0)
