import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import project from './package.json' with { type: 'json' }
import { firstPage } from './tools/vite/firstPage.ts'
import { firstVisit } from './tools/vite/firstVisit.ts'
import { linkedPage } from './tools/vite/linkedPage.ts'
import { named } from './tools/vite/named.ts'
import { phoneSides } from './tools/vite/phoneSides.ts'
import { reachable } from './tools/vite/reachable.ts'
import { screenNames } from './tools/vite/screenNames.ts'
import { standIns } from './tools/vite/standIns.ts'
import { startScript } from './tools/vite/startScript.ts'
import { vantStyles } from './tools/vite/vantStyles.ts'

const at = (folder: string) => fileURLToPath(new URL(folder, import.meta.url))

/** Where a library is not imported by its bare name. */
const parts: Record<string, string[]> = {
  echarts: ['core', 'charts', 'components', 'renderers'],
  'write-excel-file': ['browser'],
}
const libraries = Object.keys(project.dependencies).flatMap(
  name => parts[name]?.map(part => `${name}/${part}`) ?? name,
)

export default defineConfig({
  // MY_TEST switches every service address to the test deployment.
  envPrefix: ['VITE_', 'MY_TEST'],
  plugins: [
    vue({ template: { compilerOptions: { nodeTransforms: [reachable, named] } } }),
    phoneSides(),
    firstPage(),
    firstVisit(),
    linkedPage(),
    screenNames(),
    vantStyles(),
    startScript(),
    standIns(),
  ],
  // Nothing here is written in the older manner of components; without it the start is shorter.
  define: { __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@backend': at('backend'), '@tests': at('tests'), '@': at('src') } },
  // Tests, builds and the app prepare the libraries differently; side by side, each keeps its own.
  cacheDir: `node_modules/.vite/${process.env.NODE_ENV ?? 'development'}`,
  // All libraries are prepared at once, so that no screen reloads the page for a new one.
  optimizeDeps: { noDiscovery: true, include: libraries },
  build: {
    // The web views of phones from 2021 on. Library functions are not added for older ones.
    target: ['chrome92', 'safari15.4'],
    chunkSizeWarningLimit: 1000,
    // The home page comes with the start's own code, on purpose.
    rolldownOptions: {
      checks: { ineffectiveDynamicImport: false },
      output: {
        // Screens share hundreds of small pieces. One by one they keep a slow network waiting: what most
        // screens use is one file, and so is what many screens of a field do.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            // What follows the first drawing, with all that it needs; and what `ordering` would load all of `goods` for.
            { name: 'next', test: /app.(AfterStart|keysAnd)|home.around|SheetAnswer/, priority: 2 },
            { name: 'shared', minShareCount: 60, maxModuleSize: 8000, priority: 1 },
            { name: id => /src.fields.(\w+)/.exec(id)?.[1], debugName: 'field', minShareCount: 8 },
          ],
        },
      },
    },
  },
  test: {
    // Where nobody catches a call that has failed, the app tells its user why: callers may leave that to it.
    onUnhandledError: error => error.name !== 'CallError',
    // Sockets and scanners log what they do.
    silent: 'passed-only',
    testTimeout: 30_000,
    hookTimeout: 60_000,
    // A crowded machine may miss a moment; what is really broken fails twice.
    retry: process.env.CI ? 1 : 0,
    // Keeps compiled modules between runs; files that say `import.meta.glob(` are left out.
    experimental: { fsModuleCache: true },
    projects: [
      {
        extends: true,
        test: {
          name: 'screens',
          include: ['{src,backend,tools}/**/*.test.ts', 'tests/everyScreen/*.test.ts'],
          environment: 'happy-dom',
          // Scripts of others, such as WeChat's, count as come and bring nothing; links lead nowhere.
          environmentOptions: {
            happyDOM: {
              settings: {
                handleDisabledFileLoadingAsSuccess: true,
                navigation: { disableMainFrameNavigation: true },
              },
            },
          },
          setupFiles: ['tests/setup.ts'],
          css: false,
          // One module graph per worker keeps 800 screens testable in minutes; tests/screen.ts
          // puts the state back.
          isolate: false,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          testTimeout: 180_000,
          expect: { poll: { timeout: 40_000 } },
          environment: 'node',
          globalSetup: ['tests/browser/prepare.ts'],
          // Each file needs a browser: beside the others they would wait for one another.
          sequence: { groupOrder: 1 },
          maxWorkers: Math.min(availableParallelism(), 5),
        },
      },
    ],
  },
})
