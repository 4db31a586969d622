import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'

const at = (file: string) => fileURLToPath(new URL(file, import.meta.url))

/** Otherwise templates are compiled apart from their scripts, for Vue's own tools. */
const asInProduction: Plugin = {
  name: 'as-in-production',
  configResolved: config => void Object.assign(config, { isProduction: true }),
}

/**
 * The page draws what the home page begins with by itself, while the app's code is still on its way. It does so
 * by the app's own components: Vue would take as long as the app, so `drawOnce.ts` takes its place.
 */
export function firstPage(): Plugin {
  let app: ResolvedConfig
  return {
    name: 'first-page',
    apply: 'build',
    configResolved(config) {
      app = config
    },
    async transformIndexHtml() {
      const { mode, envPrefix } = app
      const built = await build({
        configFile: false,
        mode,
        envPrefix,
        logLevel: 'warn',
        plugins: [asInProduction, vue()],
        resolve: { alias: { vue: at('drawOnce.ts'), '@': at('../../src') } },
        build: {
          write: false,
          target: app.build.target,
          lib: { entry: at('../../src/fields/home/firstPage.ts'), formats: ['iife'], name: 'page' },
        },
      })
      const [{ output }] = built as [Rolldown.RolldownOutput]
      return output.map(file =>
        file.type === 'chunk'
          ? { tag: 'script', children: file.code, injectTo: 'head-prepend' }
          : { tag: 'style', children: String(file.source), injectTo: 'head-prepend' },
      )
    },
  }
}
