import path from 'node:path'
import type { Plugin } from 'vite'

const importsVant = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g
const folder = path.resolve('node_modules/vant/es').replaceAll('\\', '/')

const iconFont = /src:url\(data:font\/woff2;[^,]*,([^)]+)\)[^;}]*/

/**
 * Loads the styles of each Vant component together with the screen that imports it. The icon font becomes
 * a file of its own, which the first page need not wait for.
 */
export function vantStyles(): Plugin {
  return {
    name: 'vant-styles',
    enforce: 'post',
    apply: (_, { mode }) => mode !== 'test',
    transform(code, id) {
      if (id.includes('node_modules') || !code.includes('vant')) return
      const styles = [...code.matchAll(importsVant)]
        .flatMap(([, names]) => names!.split(','))
        .map(name => name.trim().split(' ')[0]!)
        // Components only: neither functions nor constants.
        .filter(name => /^[A-Z][a-z]/.test(name))
        .map(name => name.replace(/\B[A-Z]/g, letter => `-${letter}`).toLowerCase())
      const imports = styles.map(name => `import '${folder}/${name}/style/index.mjs'`)
      return imports.length ? { code: `${imports.join('\n')}\n${code}`, map: null } : undefined
    },
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
        file.source = String(file.source).replace(iconFont, (_, font: string) => {
          const source = Buffer.from(font, 'base64')
          const name = this.getFileName(
            this.emitFile({ type: 'asset', name: 'icons.woff2', source }),
          )
          return `src:url(${path.posix.relative(path.posix.dirname(file.fileName), name)})`
        })
      }
    },
  }
}
