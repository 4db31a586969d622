import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'

/** Every source below `src` with its text. */
export const sources = new Map(
  readdirSync('src', { recursive: true })
    .map(file => file.replaceAll('\\', '/'))
    .filter(file => /\.(ts|vue)$/.test(file))
    .map(file => [file, readFileSync(`src/${file}`, 'utf8')]),
)

export const all = (text, pattern) => [...text.matchAll(pattern)].map(([, found]) => found)

/** Which of our own sources a source imports, as written there: without `.ts` or `/index.ts`. */
export const importsOf = file =>
  all(sources.get(file), /(?:from|import)\s*\(?\s*'([^']+)'/g).flatMap(target => {
    if (target.startsWith('@/')) return target.slice(2)
    return target.startsWith('.') ? path.posix.join(path.posix.dirname(file), target) : []
  })
