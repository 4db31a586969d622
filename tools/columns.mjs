// No two columns of a table, no two prices that stand side by side, and no two parts of a text show the same field.
import ts from 'typescript'
import { all, report, sources } from './sources.mjs'

const problems = []
function compare(file, fields) {
  const twice = fields.filter((field, place) => fields.indexOf(field) !== place)
  if (twice.length) problems.push(`${file}: ${twice.join(', ')} is shown twice`)
}

/** The field that a column shows, where it is named alone. */
function fieldOf(column) {
  const setting = name => column.properties?.find(one => one.name?.text === name)?.initializer
  const value = setting('title') && setting('value')
  return value && ts.isStringLiteral(value) ? value.text : []
}
function compareColumns(file, node) {
  if (ts.isArrayLiteralExpression(node)) compare(file, node.elements.flatMap(fieldOf))
  ts.forEachChild(node, child => compareColumns(file, child))
}

/** money(row.price), :amount="row.price", ￥{{ row.price }} */
const PRICE =
  /(?:money|yuanText|fully)\((\w+\.\w+)\)|:amount="(\w+\.\w+)"|[￥¥]\s*\{\{ (\w+\.\w+) \}\}/g
/** x{{ row.num }}，重{{ row.weight }}kg; only units are repeated. */
const TEXT = />([^<>]*\{\{[^<]*)/g
const PART = /\{\{ (\w+\.[\p{L}\w]+(?<!dw)) \}\}/gu
for (const [file, text] of sources) {
  const [script, template = ''] = file.endsWith('.vue') ? text.split(/^<template>$/m) : [text]
  const code = script.split(/^<script.*>$/m).at(-1)
  if (code.includes('title: '))
    compareColumns(file, ts.createSourceFile(file, code, ts.ScriptTarget.Latest))
  for (const words of all(template, TEXT)) compare(file, all(words, PART))
  for (const block of template.split(/<\/?(?:article|li|section|dl|template)\b/))
    compare(
      file,
      [...block.matchAll(PRICE)].map(([, ...found]) => found.find(Boolean)),
    )
}

report(problems)
