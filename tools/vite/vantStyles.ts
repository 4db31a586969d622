import type { Plugin } from 'vite'

const importsVant = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g

/** Loads the styles of each Vant component together with the screen that imports it. */
export function vantStyles(): Plugin {
  return {
    name: 'vant-styles',
    enforce: 'post',
    apply: () => !process.env.VITEST,
    transform(code, id) {
      if (id.includes('node_modules') || !code.includes('vant')) return
      const styles = [...code.matchAll(importsVant)]
        .flatMap(([, names]) => names!.split(','))
        .map(name => name.trim().split(' ')[0]!)
        .filter(name => /^[A-Z]/.test(name) && !/^[A-Z_]+$/.test(name))
        .map(name => name.replace(/\B[A-Z]/g, letter => `-${letter}`).toLowerCase())
      if (!styles.length) return
      return {
        code: `${styles.map(name => `import 'vant/es/${name}/style'`).join('\n')}\n${code}`,
        map: null,
      }
    },
  }
}
