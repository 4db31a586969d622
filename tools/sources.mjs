import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'
import ts from 'typescript'

/** Every source below `src` with its text. */
export const sources = new Map(
  readdirSync('src', { recursive: true })
    .map(file => file.replaceAll('\\', '/'))
    .filter(file => /\.(ts|vue)$/.test(file))
    .map(file => [file, readFileSync(`src/${file}`, 'utf8')]),
)

export const all = (text, pattern) => [...text.matchAll(pattern)].map(([, found]) => found)

/** Which of our own sources a source imports, as written there: without `.ts` or `/index.ts`. */
export const importsOf = file =>
  all(sources.get(file), /(?:from|import)\s*\(?\s*'([^']+)'/g).flatMap(target => {
    if (target.startsWith('@/')) return target.slice(2)
    return target.startsWith('.') ? path.posix.join(path.posix.dirname(file), target) : []
  })

const parse = text => ts.createSourceFile('', text, ts.ScriptTarget.Latest)

/** The calls in a source that begin with this pattern: where they stand, and what they hand over. */
export function* callsIn(file, pattern) {
  const text = sources.get(file)
  for (const { index } of text.matchAll(pattern)) {
    let call = parse(text.slice(index, index + 2000))
    while (call && !ts.isCallExpression(call)) call = ts.forEachChild(call, child => child)
    const before = text.slice(0, index)
    const place = `${file}:${before.split('\n').length}`
    if (call?.arguments.length) yield { place, handed: call.arguments, from: { file, before } }
  }
}

/** What a constant was set to: one of the same block, of those around it, or of an imported source. */
function constant(name, { file, before }) {
  const pattern = new RegExp(`^( *)(?:export )?const ${name}(?:: [^=]+)? = `, 'gm')
  const near = importsOf(file).flatMap(one => sources.get(`${one}.ts`) ?? [])
  for (const text of [before, ...near]) {
    const isOpen = ({ index, 1: indent }) =>
      text
        .slice(index)
        .split('\n')
        .every(line => !line || line.startsWith(indent))
    const found = [...text.matchAll(pattern)].findLast(isOpen)
    const value = found && `value = ${text.slice(found.index + found[0].length)}`
    if (value) return parse(value).statements[0].expression.right
  }
  return undefined
}

/** What an address may be, as a pattern: `.+` where it isn't written out. */
export function addressOf(node, from) {
  if (!node) return '.+'
  if (ts.isStringLiteralLike(node)) return node.text
  if (ts.isIdentifier(node)) return addressOf(constant(node.text, from), from)
  if (ts.isConditionalExpression(node))
    return `(${addressOf(node.whenTrue, from)}|${addressOf(node.whenFalse, from)})`
  if (!ts.isTemplateExpression(node)) return '.+'
  const spans = node.templateSpans.map(one => addressOf(one.expression, from) + one.literal.text)
  return node.head.text + spans.join('')
}

/** The names of a record that is written out; `*` for what isn't. */
export function namesOf(record, from) {
  if (!record) return []
  const written = ts.isIdentifier(record) ? constant(record.text, from) : record
  if (!written || !ts.isObjectLiteralExpression(written)) return ['*']
  return written.properties.map(({ name }) => name?.text ?? '*')
}

/** Ends a check: `npm test` goes on only without problems. The check's first lines tell what it looks for. */
export function report(problems) {
  const found = [...problems]
  for (const problem of found) console.error(problem)
  if (found.length) console.error(`Found by ${path.relative('', process.argv[1])}.`)
  process.exit(found.length ? 1 : 0)
}
