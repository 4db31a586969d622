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

/** Stops the build when two fields claim one page address or one panel name. */
export function screenNames(): Plugin {
  return {
    name: 'screen-names',
    buildStart() {
      const files = readdirSync('src/fields', { recursive: true, encoding: 'utf8' })
      const clashes = [...screensByName(files.map(file => file.replaceAll('\\', '/')))]
        .filter(([, claimants]) => claimants.length > 1)
        .map(([name, claimants]) => `${name}: ${claimants.join(', ')}`)
      if (clashes.length) this.error(`Two files claim one name:\n${clashes.join('\n')}`)
    },
  }
}
