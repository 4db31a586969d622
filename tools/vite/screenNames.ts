import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import type { Plugin } from 'vite'

/** What a screen says of itself in its first line, `<menu …>`. */
export const menuLine = (file: string) =>
  /^<menu\b.*/.exec(readFileSync(`src/fields/${file}`, 'utf8'))?.[0]

/**
 * What each screen file answers to: pages by their address, panels by their name, and pages that begin with
 * `<menu …>` by both.
 */
export function screensByName(
  files: string[],
  isPanel = (page: string) => menuLine(page) !== undefined,
) {
  const found = new Map<string, string[]>()
  for (const file of files) {
    const [, kind, name] = /^[^/]+\/(pages|panels)\/(.+)\.vue$/.exec(file) ?? []
    if (!name) continue
    const claims = kind === 'pages' ? [`/pages/${name}`] : []
    if (kind === 'panels' || isPanel(file)) claims.push(`panel ${path.posix.basename(name)}`)
    for (const claim of claims) found.set(claim, [...(found.get(claim) ?? []), file])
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
      // Pages that are panels, too, stand there a second time, as if they lay in a folder of panels.
      const panels = [...allScreens()].flatMap(([claim, [file]]) => {
        const [, name] = /^panel (.+)/.exec(claim) ?? []
        const isHere = name?.charAt(0).toLowerCase() === letter && file!.includes('/pages/')
        return isHere ? `'${name}.vue': files['/src/fields/${file}']` : []
      })
      return `const files = import.meta.glob('${files}')
        export default { ...files, ${panels} }`
    },
  }
}
