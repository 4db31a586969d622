// Tells which pages read or send something else than before: `npm run changes` compares with the last
// commit, `npm run changes -- main` with another one.
import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, renameSync, rmSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'
import { installPackages, run } from './prepare.mjs'

/** They tap whatever can be tapped, and choose whatever can be chosen. */
const SWEEPS = ['tests/everyScreen/actions', 'tests/everyScreen/choices']
const LINES = 12

installPackages()
/** However much it is. */
const text = { encoding: 'utf8', maxBuffer: 2 ** 30 }
const git = (...args) => spawnSync('git', args, text).stdout
const [since = 'HEAD'] = process.argv.slice(2)
const commit = git('rev-parse', '--short', '--verify', `${since}^{commit}`).trim()
if (!commit) {
  console.error(`There is no commit ${since}.`)
  process.exit(2)
}
const at = name => path.resolve('.cache/changes', name)

/** Lets the sweeps run over this code and leave what each page reads and sends. */
function record(code, folder) {
  const unfinished = at('unfinished')
  for (const old of [folder, unfinished]) rmSync(old, { recursive: true, force: true })
  const { stdout } = spawnSync(
    path.resolve('node_modules/.bin/vitest'),
    ['run', '--project', 'screens', '--reporter', 'dot', ...SWEEPS],
    { cwd: code, ...text, env: { ...process.env, TRACE: unfinished } },
  )
  // What fails is of no matter here, but each sweep has to have run.
  const files = git('ls-files', ...SWEEPS.map(sweep => `${sweep}*.test.ts`))
    .trim()
    .split('\n')
  if (!existsSync(unfinished) || readdirSync(unfinished).length < files.length) {
    console.error(stdout)
    process.exit(1)
  }
  renameSync(unfinished, folder)
}

const before = at(commit)
const now = at('now')
if (!existsSync(before)) {
  console.log(`Recording what the pages did at ${commit} ...`)
  // Within this folder it finds the installed packages.
  const code = at('code')
  // An earlier run may have been stopped.
  rmSync(code, { recursive: true, force: true })
  run('git', ['worktree', 'add', '--quiet', '--force', '--detach', code, commit])
  record(code, before)
  run('git', ['worktree', 'remove', '--force', code])
}
console.log('Recording what they do now ...')
record('.', now)

/** Where each page begins to differ, since much follows from that; alike for many, it is told once. */
const changes = new Map()
const differences = git('diff', '--no-index', '--no-color', '--patience', '-U1', before, now)
for (const page of differences.split(/^diff .*\/(?=\S+$)/m).slice(1)) {
  const [name] = page.split('\n', 1)
  const [, first] = page.split(/^@@ .*\n/m)
  const lines = first.trimEnd().split('\n')
  const beginning = [...lines.slice(0, LINES), ...(lines.length > LINES ? ['  …'] : [])].join('\n')
  changes.set(beginning, (changes.get(beginning) ?? new Set()).add(decodeURIComponent(name)))
}
for (const [beginning, [first, ...others]] of changes)
  console.log(`\n${first}${others.length ? ` and ${others.length} more` : ''}\n${beginning}`)
console.log(
  `\nAll of it: git diff --no-index ${[before, now].map(at => path.relative('.', at)).join(' ')}`,
)
