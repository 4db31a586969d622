// What a fresh machine lacks. Plain Node: it runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'
import { fileURLToPath } from 'node:url'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

function stop(reason) {
  console.error(reason)
  process.exit(1)
}

export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    stop(`Node 20.19 or newer is needed; this is ${process.versions.node}.`)
  if (isInstalled()) return
  // The packaging tool asks for a newer Node than it needs.
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
}

/** Whether node_modules holds the very versions of the lock file, those of other systems aside. */
function isInstalled() {
  const packages = file => JSON.parse(readFileSync(file, 'utf8')).packages
  if (!existsSync('node_modules/.package-lock.json')) return false
  const here = packages('node_modules/.package-lock.json')
  return Object.entries(packages('package-lock.json')).every(
    ([name, { version, optional }]) => !name || optional || here[name]?.version === version,
  )
}

/** Runs a command with its output shown; ends this program with it when it fails. */
export function run(command, args = []) {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: {
      ...process.env,
      PATH: `${path.resolve('node_modules/.bin')}${path.delimiter}${process.env.PATH}`,
    },
  })
  if (status !== 0) process.exit(status ?? 1)
}

const browsers = [
  process.env.CHROMIUM,
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

function find(command) {
  if (!command) return undefined
  if (path.isAbsolute(command)) return existsSync(command) ? command : undefined
  const folders = (process.env.PATH ?? '').split(path.delimiter)
  return folders.map(folder => path.join(folder, command)).find(existsSync)
}

/** The machine's Chromium; where there is none, it is installed the way the machine offers. */
export function browserPath() {
  const found = () => browsers.map(find).find(Boolean)
  if (!found() && find('apt-get') && process.getuid?.() === 0) {
    console.log('Installing Chromium and a Chinese font ...')
    spawnSync('apt-get', ['update', '-qq'])
    const packages = ['chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji']
    spawnSync('apt-get', ['install', '-y', '-qq', ...packages])
  }
  const browser = found()
  if (!browser) stop('No Chromium found. Install Chromium or Chrome, or name its path in CHROMIUM.')
  return browser
}
