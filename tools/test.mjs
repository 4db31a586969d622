import process from 'node:process'
import { browserPath, installPackages, run } from './prepare.mjs'

/** `npm test src/fields/goods` looks at one folder, without types and browser. */
const folders = process.argv.slice(2)

installPackages()
if (!folders.length) browserPath()
run('biome', ['ci', ...folders])
if (folders.length) run('vitest', ['run', '--project', 'screens', ...folders])
else {
  for (const check of ['borders', 'links', 'calls/index', 'columns', 'labels', 'unread'])
    run('node', [`tools/${check}.mjs`])
  run('vue-tsc', ['--noEmit'])
  run('vitest', ['run'])
}
