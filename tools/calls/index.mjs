// Each call sends what the stand-in that answers it can't do without, and nothing that it doesn't read. What a
// stand-in reads with something in its place (`data.type ?? 1`, `if (data.type)`) may be left out, but not by
// all calls.

import { all, report, sources } from '../sources.mjs'
import { placeOf } from './program.mjs'
import { sentFields } from './sentFields.mjs'
import { standIns } from './standIns.mjs'

/**
 * Fields, and paths, from which nothing follows here: what is sent to a whole family of calls, where only some
 * need it, and records that are sent as a whole.
 */
const UNREAD = new Set(
  `system latitude longitude operator ccno companyid suoid city_id province_id hyid big_type_id
  web/myhome/put_new_product_by_img goods/addhomemaking hotelmanagement/addhotel
  hotelmanagement/modifyhotel experienceshopreplenishmentv2/getSourceOfGoods repertoryProperties
  addShop offlineStoreShelves reserveShelves quantity largeQuantity smallQuantity`.split(/\s+/),
)

const problems = new Set()
/** How often the app names each path: others may hand it to a call of their own. */
const named = new Map()
const isNoCaller = file => file.endsWith('.test.ts') || file === 'common/assumedFields.ts'
for (const [file, text] of sources)
  for (const path of isNoCaller(file) ? [] : all(text, /'\/?(\w+\/[\w/]+)'/g))
    named.set(path, (named.get(path) ?? 0) + 1)
/** What is read of calls by one expression, which may be in a helper of several stand-ins. */
const reads = new Map()
for (const [path, { place: standIn, read }] of standIns) {
  const calls = sentFields.filter(call => call.path === path)
  for (const { fields, place } of calls) {
    if (fields.has('*')) continue
    const missing = [...read].filter(
      ([name, { isNeeded }]) => isNeeded && name !== '*' && !fields.has(name),
    )
    const isUnread = ([name, isOwn]) => isOwn && !read.has(name) && !UNREAD.has(name)
    const unread = read.has('*') || UNREAD.has(path) ? [] : [...fields].filter(isUnread)
    if (missing.length) problems.add(`${place}: ${path} needs ${missing.map(([name]) => name)}`)
    if (unread.length)
      problems.add(`${place}: ${standIn} doesn't read ${unread.map(([name]) => name)} of ${path}`)
  }
  const isUnclear = !calls.length || calls.length < named.get(path)
  const isSent = name =>
    isUnclear || calls.some(({ fields }) => fields.has(name) || fields.has('*'))
  for (const [name, { nodes }] of read)
    for (const node of name === '*' ? [] : nodes)
      reads.set(node, { name, path, isSent: isSent(name) || reads.get(node)?.isSent })
}
for (const [node, { name, path, isSent }] of reads)
  if (!isSent) problems.add(`${placeOf(node)}: by its type, no call of ${path} sends ${name}`)

report(problems)
