// Fields of work meet only at their doors: what src/<field>/index.ts offers. Shared code knows no field.
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'

const shared = ['app', 'common', 'store', 'platform', 'components']
const files = readdirSync('src', { recursive: true })
  .map(file => file.replaceAll('\\', '/'))
  .filter(file => /\.(ts|vue)$/.test(file))
const folderOf = file => file.split('/')[0]
const isField = name => files.some(file => file.startsWith(`${name}/`)) && !shared.includes(name)

const problems = files.flatMap(file => {
  const imports = readFileSync(`src/${file}`, 'utf8').matchAll(/(?:from|import)\s*\(?\s*'([^']+)'/g)
  return [...imports].flatMap(([, target]) => {
    const reached = target.startsWith('@/')
      ? target.slice(2)
      : target.startsWith('.') && path.posix.join(path.posix.dirname(file), target)
    if (!reached || !isField(folderOf(reached)) || folderOf(reached) === folderOf(file)) return []
    if (shared.includes(folderOf(file))) return [`${file}: shared code must not know ${reached}`]
    const door = folderOf(reached)
    return reached === door
      ? []
      : [`${file}: import ${reached} from '@/${door}', its field's index.ts`]
  })
})

for (const problem of problems) console.error(problem)
process.exit(problems.length ? 1 : 0)
