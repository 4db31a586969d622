// Fields of work meet only at their doors: what src/fields/<field>/index.ts offers. Shared code knows no
// field, and fields build on one another without going round in a circle.
import { importsOf, report, sources } from './sources.mjs'

const fieldOf = file => /^fields\/([^/]+)/.exec(file)?.[1]
/** What stands outside the fields and still starts with them. */
const hosts = ['main.ts', 'development.ts']

const problems = []
/** Which fields each field builds on, with one of the files that say so. */
const builtOn = new Map()
for (const file of sources.keys()) {
  const field = fieldOf(file)
  for (const reached of importsOf(file)) {
    const other = fieldOf(reached)
    if (!other || other === field || hosts.includes(file)) continue
    if (!field) problems.push(`${file}: shared code must not know ${reached}`)
    else if (reached !== `fields/${other}`)
      problems.push(`${file}: import ${reached} from '@/fields/${other}', its field's index.ts`)
    else if (!file.endsWith('.test.ts'))
      builtOn.set(field, (builtOn.get(field) ?? new Map()).set(other, file))
  }
}

/** Follows what a field builds on until a field comes again. */
function follow(road) {
  for (const [next, file] of builtOn.get(road.at(-1)) ?? []) {
    if (next === road[0])
      problems.push(`${file}: fields in a circle: ${[...road, next].join(' → ')}`)
    // Each circle is told once, from its first name on.
    else if (next > road[0] && !road.includes(next)) follow([...road, next])
  }
}
for (const field of builtOn.keys()) follow([field])

report(problems)
