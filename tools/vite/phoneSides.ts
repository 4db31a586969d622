import { existsSync } from 'node:fs'
import path from 'node:path'
import type { Plugin } from 'vite'

const folder = path.resolve('src/platform').replaceAll('\\', '/')

/**
 * In the packaged apps `src/platform/phone/x.ts` takes the place of `src/platform/x.ts`, for everybody but
 * the phone sides themselves. Browsers load none of them.
 */
export function phoneSides(): Plugin {
  let packaged = false
  return {
    name: 'phone-sides',
    enforce: 'pre',
    configResolved({ env }) {
      packaged = Boolean(env.VITE_PLATFORM)
    },
    async resolveId(source, importer, options) {
      if (!packaged || !importer || importer.startsWith(`${folder}/phone/`)) return
      const found = await this.resolve(source, importer, { ...options, skipSelf: true })
      const file = found?.id.replace(`${folder}/`, `${folder}/phone/`)
      return file && file !== found?.id && existsSync(file) ? file : found
    },
  }
}
