import { readdirSync } from 'node:fs'
import path from 'node:path'
import type { Plugin } from 'vite'

/** What each screen file answers to: pages by their address, panels by their name. */
export function screensByName(files: string[]) {
  const found = new Map<string, string[]>()
  for (const file of files) {
    const [, kind, name] = /^[^/]+\/(pages|panels)\/(.+)\.vue$/.exec(file) ?? []
    if (!name) continue
    const claim = kind === 'pages' ? `/pages/${name}` : `panel ${path.posix.basename(name)}`
    found.set(claim, [...(found.get(claim) ?? []), file])
  }
  return found
}

const lists = 'virtual:screens'
const letters = Array.from('abcdefghijklmnopqrstuvwxyz')

/** The claims of all screens that there are. */
export const allScreens = () =>
  screensByName(
    readdirSync('src/fields', { recursive: true, encoding: 'utf8' }).map(file =>
      file.replaceAll('\\', '/'),
    ),
  )

/**
 * Lists the screens by the letter that their file begins with: a page that is opened by a link waits for one
 * short list. Stops the build when two fields claim one page address or one panel name.
 */
export function screenNames(): Plugin {
  return {
    name: 'screen-names',
    buildStart() {
      const clashes = [...allScreens()]
        .filter(([, claimants]) => claimants.length > 1)
        .map(([name, claimants]) => `${name}: ${claimants.join(', ')}`)
      if (clashes.length) this.error(`Two files claim one name:\n${clashes.join('\n')}`)
    },
    resolveId: id => (id.startsWith(lists) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${lists}`)) return
      const [, letter] = id.split('/')
      if (!letter) {
        return `export default {${letters.map(one => `${one}: () => import('${lists}/${one}')`)}}`
      }
      const files = `/src/fields/*/{pages,panels}/**/[${letter}${letter.toUpperCase()}]*.vue`
      return `export default import.meta.glob('${files}')`
    },
  }
}
