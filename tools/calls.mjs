// Each call sends what the stand-in that answers it can't do without. What a stand-in reads with something in
// its place (`data.type ?? 1`, `if (data.type)`) may be left out, but not by all calls.
import process from 'node:process'
import { addressOf, all, callsIn, namesOf, report, sources } from './sources.mjs'
import { standIns } from './standIns.mjs'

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
    const read = standIns.get(path)
    if (!read) continue
    const waiting = [...read.keys()].filter(name => name !== '*' && !sent.includes(name))
    const missing = waiting.filter(name => read.get(name).isNeeded)
    const unread = sent.filter(name => !read.has(name))
    if (missing.length) problems.push(`${place}: ${path} needs ${missing.join(', ')}`)
    else if (process.env.ALL && unread.length && !read.has('*'))
      problems.push(`${read.at}: ${path} doesn't read ${unread.join(', ')} from ${place}`)
  }
}

/** What is read of calls by one expression, which may be in a helper of several stand-ins. */
const reads = new Map()
for (const [path, read] of standIns) {
  const calls = sentTo.get(path) ?? []
  // Others may hand this path to a call of their own.
  const isUnclear = calls.length < (named.get(path) ?? 1) || calls.flat().includes('*')
  for (const [name, { nodes }] of read)
    for (const node of nodes) {
      const isSent = isUnclear || name === '*' || calls.flat().includes(name)
      reads.set(node, { name, path, isSent: isSent || reads.get(node)?.isSent })
    }
}
for (const { name, path, isSent } of reads.values())
  if (!isSent) problems.push(`${path}: no call sends ${name}`)

report(problems)
