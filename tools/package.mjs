// Builds the web part of a packaged app and hands it to the projects in android/ and ios/.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'
import { installPackages, run } from './prepare.mjs'

// Comes first because `vite` and Capacitor, called below, lie in node_modules. Importing
// prepare.mjs has already moved to the folder above `tools`, where the relative paths here begin.
installPackages()
const { VITE_HOST, VITE_PICTURE_HOST } = process.env
if (!VITE_HOST || !VITE_PICTURE_HOST) {
  console.error('VITE_HOST and VITE_PICTURE_HOST name the services: a phone has no others to call.')
  process.exit(1)
}

/** Capacitor's commands need a newer Node than the rest. */
function newerNode() {
  if (Number(process.versions.node.split('.')[0]) >= 22) return process.execPath
  const own = path.resolve('.cache/node')
  const node = path.join(own, 'node_modules/.bin/node')
  // Windows on x64 gives `win32-x64` and so the package `node-win-x64`.
  const system = `${process.platform}-${process.arch}`.replace('win32', 'win')
  const name = system === 'darwin-arm64' ? `node-bin-${system}` : `node-${system}`
  const quietly = ['--no-save', '--no-audit', '--no-fund']
  if (!existsSync(node)) run('npm', ['install', '--prefix', own, ...quietly, `${name}@24`])
  return node
}

const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
const project = 'ios/App/App.xcodeproj/project.pbxproj'
/**
 * With version 1.4.0, `MARKETING_VERSION = 1.3;` becomes `MARKETING_VERSION = 1.4.0;`, wherever
 * the project file repeats it.
 */
const versions = /(MARKETING_VERSION|CURRENT_PROJECT_VERSION) = [\d.]+;/g
writeFileSync(
  project,
  readFileSync(project, 'utf8').replace(versions, (_, name) => `${name} = ${version};`),
)

const node = newerNode()
for (const platform of process.argv[2] ? [process.argv[2]] : ['android', 'ios']) {
  // `run` passes `process.env` on, so the build sees its platform. The sync follows each build
  // because it copies the built files into that platform's project.
  process.env.VITE_PLATFORM = platform
  run('vite', ['build', '--logLevel', 'warn'])
  run(node, ['node_modules/@capacitor/cli/bin/capacitor', 'sync', platform])
}
