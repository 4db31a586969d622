// Each field that a type declares is read somewhere. One that isn't has gone out of use, or another one is shown in
// its place.
import ts from 'typescript'
import { all, importsOf, report, sources } from './sources.mjs'

const imported = new Map()
const importers = new Map([...sources.keys()].map(file => [file, []]))
const fileOf = one => [one, `${one}.ts`, `${one}/index.ts`].find(file => sources.has(file)) ?? []
/** What it imports; through a field's door whatever stands behind it. */
const behind = file =>
  /^fields\/\w+\/index.ts$/.test(file) ? importsOf(file).flatMap(fileOf) : file
for (const file of sources.keys()) {
  if (file.endsWith('.test.ts')) continue
  imported.set(file, importsOf(file).flatMap(fileOf).flatMap(behind))
  for (const one of imported.get(file)) importers.get(one).push(file)
}

/** What each source declares, and whatever else it names. */
const declared = new Map()
const named = new Map()
for (const file of imported.keys()) {
  const [script, template = ''] = sources.get(file).split(/^<template>$/m)
  const [markup, style = ''] = template.split(/^<style/m)
  const fields = []
  const words = new Set([
    ...(markup.match(/[\p{L}_][\p{L}\w]*/gu) ?? []),
    ...all(style, /v-bind\((\w+)/g),
  ])
  const visit = node => {
    if (ts.isPropertySignature(node)) {
      // Taken, whatever it is.
      if (node.type?.kind !== ts.SyntaxKind.UnknownKeyword) fields.push(node.name.text)
      if (node.type) visit(node.type)
      return
    }
    if (ts.isIdentifier(node) || ts.isStringLiteralLike(node)) words.add(node.text)
    ts.forEachChild(node, visit)
  }
  const code = file.endsWith('.vue')
    ? script.replace(/^[\s\S]*?<script.*>$|^<\/script>$/gm, '')
    : script
  visit(ts.createSourceFile('', code, ts.ScriptTarget.Latest))
  declared.set(file, fields)
  named.set(file, words)
}

const problems = []
for (const [file, fields] of declared) {
  if (file.startsWith('platform/') || file.endsWith('.d.ts')) continue
  // Its records are read by whoever imports them, and by what those hand them to.
  const readers = new Set([file])
  if (file.endsWith('.ts') || /^export /m.test(sources.get(file)))
    for (const one of readers) for (const user of importers.get(one)) readers.add(user)
  for (const one of [...readers]) for (const part of imported.get(one)) readers.add(part)
  const unread = fields.filter(
    field => field && [...readers].every(one => !named.get(one).has(field)),
  )
  if (unread.length) problems.push(`${file}: nobody reads ${unread.join(', ')}`)
}

report(problems)
