import { build } from 'vite'

/** The app as the browser tests open it: built once, so that no page waits for the compiler. */
export const builtApp = 'node_modules/.vite/browserTests'

export async function setup() {
  await build({
    logLevel: 'error',
    mode: 'development',
    build: { outDir: builtApp, minify: false, reportCompressedSize: false },
  })
}
