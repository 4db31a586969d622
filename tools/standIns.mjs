/*
 * Finds out, without running the backend, which fields the answer to each path reads from what it
 * is sent, and which of them it can do without. It parses the backend's TypeScript, looks in
 * `backend/fields/` for calls of `platform.on` and its shorthands, and gives each answering
 * function to `findReads`. That follows the call and its `data` by name, also into functions that
 * receive them, and reports the fields through a callback, where `isSpare` judges the place of
 * each read. The loop at the end fills `standIns` while the module loads.
 */
import { readdirSync } from 'node:fs'
import ts from 'typescript'

const program = ts.createProgram(
  readdirSync('backend', { recursive: true })
    .filter(file => /(?<!\.test)\.ts$/.test(file))
    .map(file => `backend/${file}`),
  {
    lib: ['lib.es2022.d.ts'],
    types: [],
    noResolve: true,
    module: ts.ModuleKind.ESNext,
    moduleResolution: ts.ModuleResolutionKind.Bundler,
  },
)
/**
 * Making the checker also binds the files, which sets `node.parent`: `isSpare` climbs by it, and
 * `getText` needs it.
 */
const checker = program.getTypeChecker()

const isWrapped = node =>
  ts.isAsExpression(node) || ts.isNonNullExpression(node) || ts.isParenthesizedExpression(node)
const refuses = node => /^(return |\{\s+)?refuse\(/.test(node.getText())

/** Whether a stand-in goes on without this value: `data.type ?? 1`, `if (data.type)`; not where it refuses then. */
function isSpare(node) {
  // Judged by what surrounds the value, climbing where that decides nothing. In `Number(data.page)
  // || 1` the call passes the question up to `||`, whose right side doesn't refuse, so `page` is
  // spare. In `if (!data.id) refuse()` the climb ends at a branch that refuses, so `id` is needed.
  const around = node.parent
  if (ts.isBinaryExpression(around)) {
    const { kind } = around.operatorToken
    if (kind === ts.SyntaxKind.QuestionQuestionToken || kind === ts.SyntaxKind.BarBarToken)
      return !refuses(around.right)
    if (around.right.getText() === 'undefined') return true
    return kind === ts.SyntaxKind.AmpersandAmpersandToken && around.left === node
  }
  if (ts.isConditionalExpression(around)) return around.condition === node
  if (ts.isIfStatement(around)) return !refuses(around.thenStatement)
  if (ts.isBindingElement(around) || ts.isPropertyAccessExpression(around))
    return Boolean(around.initializer ?? around.questionDotToken)
  // One of several names for the same.
  if (ts.isArrayLiteralExpression(around)) return around.elements.length > 1
  if (ts.isCallExpression(around) && spareIn(around, around.arguments.indexOf(node))) return true
  const goesOn =
    isWrapped(around) || ts.isPrefixUnaryExpression(around) || ts.isCallExpression(around)
  return goesOn && isSpare(around)
}
/** The same in a function that is handed this value. */
function spareIn(call, at) {
  const { parameters = [], body } = checker.getResolvedSignature(call)?.declaration ?? {}
  const name = parameters[at]?.name.text
  // One spare use of the parameter is enough, as is a default or a `?` on it.
  const isFound = node =>
    ts.isIdentifier(node) && node.text === name
      ? isSpare(node)
      : Boolean(ts.forEachChild(node, isFound))
  return Boolean(
    body && name && (parameters[at].initializer || parameters[at].questionToken || isFound(body)),
  )
}

/**
 * What a function reads of what was sent, and what the functions read to which it hands that on. `handed` says
 * which of its parameters are the call and which its `data`; `found` hears each field, `*` for any.
 */
function findReads(one, handed, found) {
  /** By their names here: the call, its `data`, and fields of it. */
  const known = new Map()
  // Taking `{ data: { id, ...rest } }` as the call reports `id`, remembers it as `.id` and keeps
  // `rest` as `data`, so that `rest.name` is later a read of `name`.
  const take = (name, kind) => {
    if (ts.isIdentifier(name)) return known.set(name.text, kind)
    for (const part of name.elements) {
      const field = (part.propertyName ?? part.name).text
      if (part.dotDotDotToken) known.set(part.name.text, kind)
      else if (kind === 'data') {
        found(field, part.name)
        if (ts.isIdentifier(part.name)) known.set(part.name.text, `.${field}`)
      } else if (field === 'data') take(part.name, 'data')
    }
  }
  const kindOf = node => {
    if (isWrapped(node)) return kindOf(node.expression)
    if (ts.isIdentifier(node)) return known.get(node.text)
    if (!ts.isPropertyAccessExpression(node)) return undefined
    const kind = kindOf(node.expression)
    if (kind === 'call') return node.name.text === 'data' ? 'data' : 'more'
    return kind === 'data' ? `.${node.name.text}` : undefined
  }
  const visit = node => {
    const kind = ts.isExpression(node) ? kindOf(node) : undefined
    // Comes before the general case below, where the bare `data` in `const { id } = data` would
    // count as reading `*`.
    if (ts.isVariableDeclaration(node) && node.initializer) {
      const taken = kindOf(node.initializer)
      if (taken === 'call' || taken === 'data') return take(node.name, taken)
    }
    if (kind?.startsWith('.')) return found(kind.slice(1), node)
    if (kind === 'more') return undefined
    if (kind) return found('*', node)
    if (ts.isElementAccessExpression(node) && kindOf(node.expression) === 'data') {
      const type = checker.getTypeAtLocation(node.argumentExpression)
      // A key of type `'a' | 'b'` reports both, neither as needed; a plain `string` has no value
      // and gives `*`.
      for (const { value = '*' } of type.types ?? [type]) found(value, node, true)
      return visit(node.argumentExpression)
    }
    if (ts.isCallExpression(node) && node.expression.getText() === 'needs') {
      for (const { text } of node.arguments.slice(1)) found(text, node)
      return undefined
    }
    if (ts.isCallExpression(node)) {
      const kinds = node.arguments
        .map(kindOf)
        .map(kind => (/^(call|data)$/.test(kind) ? kind : undefined))
      const { declaration } = (kinds.some(Boolean) && checker.getResolvedSignature(node)) || {}
      if (declaration?.body) {
        // Reads in there count as this function's own. Where no body is known, the walk goes on
        // and finds the bare argument: `*`.
        findReads(declaration, kinds, found)
        visit(node.expression)
        for (const [at, other] of node.arguments.entries()) if (!kinds[at]) visit(other)
        return undefined
      }
    }
    // The name after the dot is skipped: with `id` known, `row.id` would otherwise count as a read
    // of it.
    if (ts.isPropertyAccessExpression(node)) return visit(node.expression)
    if (ts.isPropertyAssignment(node)) return visit(node.initializer)
    if (ts.isBindingElement(node) || ts.isParameter(node))
      return node.initializer && visit(node.initializer)
    // `take` returns a Map, and `forEachChild` stops at a truthy answer, hence `void`.
    return ts.forEachChild(node, child => void visit(child))
  }
  for (const [at, { name }] of one.parameters.entries()) if (handed[at]) take(name, handed[at])
  visit(one.body)
}

/** What each path's stand-in reads of what is sent, and whether it needs it; `*` where it may read anything. */
export const standIns = new Map()

/** Some files answer a family of paths: `const on = (path, …) => platform.on(`family/${path}`, …)`. */
const FAMILY = /const (\w+)\b.*=>\s*platform\.on\(`([^`$]*)\$\{path\}`/g
for (const file of program.getSourceFiles()) {
  if (!file.fileName.includes('backend/fields/')) continue
  const families = [...file.text.matchAll(FAMILY)].map(([, name, family]) => [name, family])
  const known = new Map([['platform.on', ''], ...families])
  const visit = node => {
    const family = ts.isCallExpression(node) ? known.get(node.expression.getText()) : undefined
    const [path, answer] = node.arguments ?? []
    if (family !== undefined && answer && ts.isStringLiteralLike(path)) {
      const read = new Map()
      // An answer given by name is looked up through its type, which leads to the function's
      // declaration.
      const declaration = ts.isFunctionLike(answer)
        ? answer
        : checker.getTypeAtLocation(answer).getCallSignatures()[0]?.declaration
      const found = (name, node, isOneOfMany) => {
        const known = read.get(name) ?? { isNeeded: true, nodes: [] }
        // Once false it stays false: one spare read makes a field optional, however many others
        // need it.
        known.isNeeded &&= !isOneOfMany && !isSpare(node)
        known.nodes.push(node)
        read.set(name, known)
      }
      if (declaration?.body) findReads(declaration, ['call'], found)
      else read.set('*', { nodes: [] })
      standIns.set(family + path.text, read)
      read.at = `${file.fileName}:${file.text.slice(0, node.getStart()).split('\n').length}`
    }
    ts.forEachChild(node, visit)
  }
  visit(file)
}
