/*
 * Works out what the app's `get`, `post` and `form` calls on a `Service` send: the path, the names
 * of the fields and the place. One walk over `src` gathers these calls and, by name, all calls
 * there; it has to be over before the tracing starts, since callers are looked up in what it
 * found. Addresses and data are then followed through constants, parameters and helpers, and where
 * nothing is written out, their types decide. What stays open is traced again from the callers of
 * the function around it, with `given` tying parameters to arguments.
 */
import ts from 'typescript'
import { calledBy, checker, filesIn, placeOf } from './program.mjs'

const ANY = '.+'
const membersOf = type => (type.isUnion() ? type.types : [type])
const functionAround = node =>
  ts.findAncestor(node.parent, one => ts.isFunctionLike(one) && one.body)
const parameterOf = node => {
  const declaration = ts.isIdentifier(node) && checker.getSymbolAtLocation(node)?.valueDeclaration
  return declaration && ts.isParameter(declaration) ? declaration : undefined
}

/**
 * The declaration of a `const` with a value, also when imported. A `let` is left out, since it may
 * hold something else by the time of the call.
 */
const constantOf = node => {
  let symbol = ts.isIdentifier(node) && checker.getSymbolAtLocation(node)
  // In `{ data }` the name stands for the new property; the variable behind it has to be asked for
  // separately.
  if (symbol && ts.isShorthandPropertyAssignment(node.parent))
    symbol = checker.getShorthandAssignmentValueSymbol(node.parent)
  if (symbol && symbol.flags & ts.SymbolFlags.Alias) symbol = checker.getAliasedSymbol(symbol)
  const one = symbol?.valueDeclaration
  const isConstant = one && ts.isVariableDeclaration(one) && one.parent.flags & ts.NodeFlags.Const
  return isConstant && ts.isIdentifier(one.name) && one.initializer ? one : undefined
}

/** Every text that a value may be; `.+` stands for what isn't known. `given` holds what parameters stand for. */
function textsOf(node, given) {
  // Joins parts, each a list of choices, in all combinations: `goods/${isNew ? 'add' : 'edit'}`
  // gives `goods/add` and `goods/edit`.
  const all = (...parts) =>
    parts.reduce((texts, part) => texts.flatMap(text => part.map(more => text + more)), [''])
  const parameter = parameterOf(node)
  if (given.has(parameter)) return textsOf(given.get(parameter), given)
  if (ts.isStringLiteralLike(node)) return [node.text]
  if (ts.isParenthesizedExpression(node)) return textsOf(node.expression, given)
  if (ts.isTemplateExpression(node))
    return all(
      [node.head.text],
      ...node.templateSpans.flatMap(one => [textsOf(one.expression, given), [one.literal.text]]),
    )
  if (ts.isBinaryExpression(node)) return all(textsOf(node.left, given), textsOf(node.right, given))
  if (ts.isConditionalExpression(node))
    return [node.whenTrue, node.whenFalse].flatMap(one => textsOf(one, given))
  // Search parameters become a query of bare names: `{ a: 1, b: 2 }` reads `a=&b=`, enough for
  // `sentBy` to take the names from.
  if (ts.isNewExpression(node) && node.arguments?.length)
    return [[...fieldsOf(node.arguments[0], given).keys()].map(name => `${name}=`).join('&')]
  const constant = constantOf(node)
  if (constant) return textsOf(constant.initializer, given)
  const named = ts.isPropertyAccessExpression(node)
    ? checker.getSymbolAtLocation(node.name)
    : undefined
  const written = named?.valueDeclaration?.initializer
  if (written) return textsOf(written, given)
  // A union of literals gives all its texts; one member that is no literal makes the whole
  // unknown.
  const types = membersOf(checker.getTypeAtLocation(node))
  return types.every(type => type.isStringLiteral()) ? types.map(({ value }) => value) : [ANY]
}

/** What a function returns, if that is all it does. */
const bodyOf = node => {
  const one = node && (constantOf(node)?.initializer ?? node)
  return one && ts.isArrowFunction(one) && !ts.isBlock(one.body) ? one.body : undefined
}
/** What stands behind a name or a call, as far as it is written out. */
function writtenOut(node, given) {
  const parameter = parameterOf(node)
  if (given.has(parameter)) return writtenOut(given.get(parameter), given)
  // Comes after `given`, so an argument that a caller hands over wins over the list's `filter`.
  if (parameter) {
    const filter = filterOf(parameter)
    return filter ? writtenOut(filter, given) : node
  }
  if (ts.isParenthesizedExpression(node)) return writtenOut(node.expression, given)
  const { initializer } = constantOf(node) ?? {}
  if (initializer) return writtenOut(initializer, given)
  // A function with a block stays a call, so `fieldsOf` goes by the type of its result.
  const { body } = (ts.isCallExpression(node) && calledBy(node)) || {}
  return body && !ts.isBlock(body) ? writtenOut(body, given) : node
}
/** The load of a paged list is handed what its `filter` returns. */
function filterOf(parameter) {
  const list = parameter.parent.parent
  if (!ts.isCallExpression(list) || list.expression.getText() !== 'usePagedList') return undefined
  const filter = list.arguments[1]?.properties?.find(({ name }) => name?.text === 'filter')
  // In the shorthand `{ filter }` there is no initializer, and the name itself leads to the
  // function.
  const made = filter?.initializer ?? filter?.name
  return parameter.parent.parameters[2] === parameter ? bodyOf(made) : undefined
}

/** Whether a type names all fields. One that is made of a `Record` and others has forgotten the first. */
function isKnown(type) {
  const isRecord = type.flags & ts.TypeFlags.Object && !checker.isArrayType(type)
  if (!isRecord || checker.getIndexInfosOfType(type).length) return false
  // The index signature may be gone from the type, so the literal's spreads are looked at one by
  // one.
  const written = type.symbol?.declarations?.find(ts.isObjectLiteralExpression)
  if (written)
    return written.properties
      .filter(ts.isSpreadAssignment)
      .every(({ expression }) => membersOf(checker.getTypeAtLocation(expression)).every(isSpread))
  // A `FormData` has methods for properties, which are no fields; a type without properties tells
  // nothing.
  return type.getProperties().length > 0 && type.symbol?.name !== 'FormData'
}
/**
 * What is no object, like the `false` of `...(isNew && { type })`, adds no fields and leaves the
 * rest known.
 */
const isSpread = type => !(type.flags & ts.TypeFlags.Object) || isKnown(type)

/** The fields of a record: true for those that the app's own code names, false for what a service has sent. */
function fieldsOf(sent, given) {
  const fields = new Map()
  // Once a field counts as the app's own, a later spread of a service's record can't undo that.
  const add = (name, isOwn) => fields.set(name, isOwn || fields.get(name) || false)
  if (!sent) return fields
  const node = writtenOut(sent, given)
  if (ts.isObjectLiteralExpression(node)) {
    for (const one of node.properties)
      if (ts.isSpreadAssignment(one))
        for (const [name, isOwn] of fieldsOf(one.expression, given)) add(name, isOwn)
      else if (ts.isComputedPropertyName(one.name))
        for (const name of textsOf(one.name.expression, given)) add(name === ANY ? '*' : name, true)
      else add(one.name.text, true)
    return fields
  }
  // The fields of all members of a union are put together, so one that a single variant has counts
  // as sent.
  for (const type of membersOf(checker.getNonNullableType(checker.getTypeAtLocation(node)))) {
    if (type.flags & (ts.TypeFlags.Never | ts.TypeFlags.Undefined)) continue
    if (!isKnown(type)) add('*', false)
    else
      for (const { name, declarations } of type.getProperties())
        add(name, Boolean(declarations?.some(one => ts.isObjectLiteralElement(one))))
  }
  return fields
}

const calls = []
/**
 * Calls by the last part of their name: `a.b.load()` is under `load`. Namesakes share an entry
 * until `callersOf` tells them apart.
 */
const byName = new Map()
for (const file of filesIn('src')) {
  const visit = node => {
    if (ts.isCallExpression(node)) {
      const { expression } = node
      const name = (expression.name ?? expression).text
      byName.set(name, [...(byName.get(name) ?? []), node])
      // The name is compared first, so that types are looked up for few calls.
      if (/^(get|post|form)$/.test(name) && expression.expression && node.arguments.length)
        if (checker.getTypeAtLocation(expression.expression).symbol?.name === 'Service')
          calls.push(node)
    }
    ts.forEachChild(node, visit)
  }
  visit(file)
}

if (!calls.length)
  throw new Error('No call of a Service was found: is the class named otherwise by now?')

/** Who calls a function by its name. */
const callersOf = one => {
  // An arrow function has its name from the variable or property that holds it. Calls from within
  // the function itself are left out, as they would lead back to it.
  const name = (one.name ?? one.parent.name)?.text
  return (byName.get(name) ?? []).filter(
    call => !ts.findAncestor(call, around => around === one) && calledBy(call) === one,
  )
}

/**
 * `call` stays the request itself, while `from` moves outwards to the caller reached so far, whose
 * place is reported.
 */
function* sentBy(call, given, from) {
  const [address, data] = call.arguments
  const texts = textsOf(address, given)
  const fields = fieldsOf(data, given)
  const isOpen = texts.some(text => text.includes(ANY)) || fields.has('*')
  const helper = isOpen && functionAround(from)
  // A helper whose parameters are already given has been passed on this way; going on to its
  // callers again could go round without end.
  const isKnown = helper?.parameters?.some(one => given.has(one))
  const callers = helper && !isKnown ? callersOf(helper) : []
  for (const caller of callers) {
    // A copy for each caller, or the arguments of one would show up in the next.
    const more = new Map(given)
    helper.parameters.forEach((parameter, at) => {
      if (caller.arguments[at]) more.set(parameter, caller.arguments[at])
    })
    yield* sentBy(call, more, caller)
  }
  // The callers' records replace the helper's own; a helper without known callers is reported as
  // it is, with `.+` or `*` left in.
  if (callers.length) return
  for (const text of texts) {
    const [path, query = ''] = text.split('?')
    const names = new Map(fields)
    for (const name of new URLSearchParams(query).keys())
      names.set(name.includes(ANY) ? '*' : name, true)
    yield {
      path: path.replace(/\/{2,}/g, '/').replace(/^\//, ''),
      fields: names,
      place: placeOf(from),
    }
  }
}

/** What each call of the app sends, and where; a helper's call stands for each of those who call the helper. */
export const sentFields = calls.flatMap(call => [...sentBy(call, new Map(), call)])
