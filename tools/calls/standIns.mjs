import ts from 'typescript'
import { calledBy, checker, filesIn, placeOf } from './program.mjs'

const isWrapped = node =>
  ts.isAsExpression(node) || ts.isNonNullExpression(node) || ts.isParenthesizedExpression(node)
const refuses = node => /^(return |\{\s+)?refuse\(/.test(node.getText())

/** Whether a stand-in goes on without this value: `data.type ?? 1`, `if (data.type)`; not where it refuses then. */
function isSpare(node) {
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
  if (ts.isParameter(around)) return true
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
  const { parameters = [], body } = calledBy(call) ?? {}
  const name = parameters[at]?.name.text
  const isFound = node =>
    ts.isIdentifier(node) && node.text === name
      ? isSpare(node)
      : Boolean(ts.forEachChild(node, isFound))
  return Boolean(
    body && name && (parameters[at].initializer || parameters[at].questionToken || isFound(body)),
  )
}

/** The fields that a stand-in reads, each with where it does and whether every call needs it. */
class Fields {
  read = new Map()
  count = 0
  /** Within what is done for some calls only. */
  branches = 0
  add(name, node, isOneOfMany) {
    const known = this.read.get(name) ?? { isNeeded: true, nodes: [] }
    known.isNeeded &&= !this.branches && !isOneOfMany && !isSpare(node)
    known.nodes.push(node)
    this.read.set(name, known)
    this.count++
  }
}

/**
 * What a function reads of what was sent, and what the functions read to which it hands that on. `handed` says
 * which of its parameters are the call and which its `data`; `*` is any field.
 */
function findReads(one, handed, fields) {
  /** By their names here: the call, its `data`, and fields of it. */
  const known = new Map()
  const take = (name, kind) => {
    if (ts.isIdentifier(name)) return known.set(name.text, kind)
    for (const part of name.elements) {
      const field = (part.propertyName ?? part.name).text
      if (part.dotDotDotToken) known.set(part.name.text, kind)
      else if (kind === 'data') {
        fields.add(field, part.name)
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
    if (ts.isVariableDeclaration(node) && node.initializer) {
      const taken = kindOf(node.initializer)
      if (taken === 'call' || taken === 'data') return take(node.name, taken)
    }
    if (kind?.startsWith('.')) return fields.add(kind.slice(1), node)
    if (kind === 'more') return undefined
    if (kind) return fields.add('*', node)
    if (ts.isElementAccessExpression(node) && kindOf(node.expression) === 'data') {
      const type = checker.getTypeAtLocation(node.argumentExpression)
      for (const { value = '*' } of type.types ?? [type]) fields.add(value, node, true)
      return visit(node.argumentExpression)
    }
    if (ts.isCallExpression(node) && node.expression.getText() === 'needs') {
      for (const { text } of node.arguments.slice(1)) fields.add(text, node)
      return undefined
    }
    if (ts.isCallExpression(node)) {
      const kinds = node.arguments
        .map(kindOf)
        .map(kind => (/^(call|data)$/.test(kind) ? kind : undefined))
      const declaration = kinds.some(Boolean) ? calledBy(node) : undefined
      if (declaration?.body) {
        findReads(declaration, kinds, fields)
        visit(node.expression)
        for (const [at, other] of node.arguments.entries()) if (!kinds[at]) visit(other)
        return undefined
      }
    }
    if (ts.isConditionalExpression(node) || ts.isIfStatement(node)) {
      const { condition = node.expression } = node
      const { count } = fields
      visit(condition)
      // What is read only for some calls isn't needed by all.
      const isOfCall = fields.count > count
      if (isOfCall) fields.branches++
      ts.forEachChild(node, child => void (child !== condition && visit(child)))
      if (isOfCall) fields.branches--
      return undefined
    }
    if (ts.isPropertyAccessExpression(node)) return visit(node.expression)
    if (ts.isPropertyAssignment(node)) return visit(node.initializer)
    if (ts.isBindingElement(node) || ts.isParameter(node))
      return node.initializer && visit(node.initializer)
    return ts.forEachChild(node, child => void visit(child))
  }
  for (const [at, { name, initializer }] of one.parameters.entries())
    if (handed[at]) take(name, handed[at])
    else if (initializer) visit(initializer)
  visit(one.body)
}

/** What each path's stand-in reads of what is sent, and whether it needs it; `*` where it may read anything. */
export const standIns = new Map()

/** Some files answer a family of paths: `const on = (path, …) => platform.on(`family/${path}`, …)`. */
const FAMILY = /const (\w+)\b.*=>\s*platform\.on\(`([^`$]*)\$\{path\}`/g
for (const file of filesIn('backend/fields')) {
  const families = [...file.text.matchAll(FAMILY)].map(([, name, family]) => [name, family])
  const known = new Map([['platform.on', ''], ...families])
  const visit = node => {
    const family = ts.isCallExpression(node) ? known.get(node.expression.getText()) : undefined
    const [path, answer] = node.arguments ?? []
    if (family !== undefined && answer && ts.isStringLiteralLike(path)) {
      const fields = new Fields()
      const declaration = ts.isFunctionLike(answer)
        ? answer
        : checker.getTypeAtLocation(answer).getCallSignatures()[0]?.declaration
      if (declaration?.body) findReads(declaration, ['call'], fields)
      else fields.add('*', node, true)
      standIns.set(family + path.text, { place: placeOf(node), read: fields.read })
    }
    ts.forEachChild(node, visit)
  }
  visit(file)
}
