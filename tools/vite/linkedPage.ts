import path from 'node:path'
import type { Plugin, Rolldown } from 'vite'
import { allScreens } from './screenNames.ts'

/**
 * The code of a page that a link opens is fetched beside the app's own, and not after it. Which files that
 * is tells one list for all pages whose file begins with the same letter.
 */
export function linkedPage(): Plugin {
  let base = ''
  return {
    name: 'linked-page',
    apply: 'build',
    configResolved(config) {
      base = config.base
    },
    generateBundle(_, bundle) {
      const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
      const app = chunks.find(({ isEntry }) => isEntry)!
      const here = filesOf(app, bundle)
      const lists: Record<string, Record<string, string[]>> = {}
      for (const [address, [file]] of allScreens()) {
        const chunk = chunks.find(one => one.facadeModuleId?.endsWith(`/src/fields/${file}`))
        if (!chunk || !address.startsWith('/')) continue
        const letter = path.posix.basename(address).charAt(0).toLowerCase()
        const needed = [...filesOf(chunk, bundle)].filter(name => !here.has(name))
        lists[letter] = { ...lists[letter], [address]: needed.map(name => base + name) }
      }
      for (const [letter, list] of Object.entries(lists)) {
        const fileName = `${app.fileName}.${letter}.json`
        this.emitFile({ type: 'asset', fileName, source: JSON.stringify(list) })
      }
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { chunk }) {
        const children = `(${fetchPage})(${JSON.stringify(base + chunk!.fileName)})`
        return [{ tag: 'script', children, injectTo: 'head-prepend' }]
      },
    },
  }
}

/** A chunk with all that it needs, styles included. */
function filesOf(
  { fileName, imports, viteMetadata }: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
  found = new Set<string>(),
) {
  if (found.has(fileName)) return found
  found.add(fileName)
  for (const style of viteMetadata?.importedCss ?? []) found.add(style)
  for (const name of imports) {
    const needed = bundle[name]
    if (needed?.type === 'chunk') filesOf(needed, bundle, found)
  }
  return found
}

/** Runs in the page by itself, so it can use nothing from outside. */
async function fetchPage(app: string) {
  const [, address, letter] = /^#(\/pages\/[^?]*\/(\w)[^/?]*)/.exec(location.hash) ?? []
  // The home page comes with the app.
  if (!address || !letter || address.endsWith('/index_xinban')) return
  const answer = await fetch(`${app}.${letter.toLowerCase()}.json`)
  const list = answer.ok ? await answer.json() : {}
  for (const href of list[address] ?? []) {
    const isStyle = href.endsWith('.css')
    const link = { rel: isStyle ? 'preload' : 'modulepreload', crossOrigin: '', href }
    document.head.append(
      Object.assign(document.createElement('link'), link, isStyle && { as: 'style' }),
    )
  }
}
