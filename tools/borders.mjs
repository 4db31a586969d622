// Fields of work meet only at their doors: what src/fields/<field>/index.ts offers. Shared code knows no
// field. Fields build on one another without going round in a circle, and so do the folders and files of each.
import { importsOf, report, sources } from './sources.mjs'

const fieldOf = file => /^fields\/([^/]+)/.exec(file)?.[1]
/** What stands outside the fields and still starts with them. */
const hosts = ['main.ts', 'development.ts']

/** For paths that no document names. In an outage, all others would pass for refused. */
const assumed = 'common/assumedServices'

const problems = []
/** Which others each field, folder and file builds on, with one of the files that say so. */
const builtOn = new Map()
/** Two files tell of the folders in which their paths part: of two fields, or of themselves in the same folder. */
function note(file, reached) {
  const [names, others] = [file.replace(/\.ts$/, ''), reached].map(one => one.split('/'))
  const parting = names.findIndex((name, level) => name !== others[level]) + 1
  const [one, other] = [names, others].map(path => path.slice(0, parting).join('/'))
  if (parting) builtOn.set(one, (builtOn.get(one) ?? new Map()).set(other, file))
}
const plain = /import \{[^}]*\b\w*(Calls|Service|procedures)\b[^}]*\} from '@\/common\/requests'/
for (const [file, text] of sources) {
  if (file.endsWith('/assumedCalls.ts') && plain.test(text))
    problems.push(`${file}: take its services from ${assumed}`)
  const field = fieldOf(file)
  for (const reached of importsOf(file)) {
    if (reached === assumed && !/\/assumedCalls\.ts$|\.test\.ts$/.test(file))
      problems.push(`${file}: only assumedCalls.ts files may import ${assumed}`)
    const other = fieldOf(reached)
    if (!other || hosts.includes(file)) continue
    if (!field) problems.push(`${file}: shared code must not know ${reached}`)
    else if (other !== field && reached !== `fields/${other}`)
      problems.push(`${file}: import ${reached} from '@/fields/${other}', its field's index.ts`)
    else if (!file.endsWith('.test.ts')) note(file, reached)
  }
}

/** Follows what one builds on until it comes again; `files` say so, one for each step. */
function follow(first, one = first, files = [], seen = new Set()) {
  for (const [next, file] of builtOn.get(one) ?? []) {
    const told = [...files, file]
    if (next === first) problems.push(`In a circle, each with the next: ${told.join(', ')}`)
    // A circle is told from its first name on.
    else if (next > first && !seen.has(next)) follow(first, next, told, seen.add(next))
  }
}
for (const one of builtOn.keys()) follow(one)

report(problems)
