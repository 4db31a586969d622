import path from 'node:path'
import type { Plugin } from 'vite'

const importsVant = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g
const folder = path.resolve('node_modules/vant/es').replaceAll('\\', '/')

/** Loads the styles of each Vant component together with the screen that imports it. */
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
  }
}
