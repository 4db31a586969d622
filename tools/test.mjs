import { browserPath, installPackages, run } from './prepare.mjs'

installPackages()
browserPath()
run('biome', ['ci'])
run('node', ['tools/borders.mjs'])
run('vue-tsc', ['--noEmit'])
run('vitest', ['run'])
