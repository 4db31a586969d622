import type { Plugin } from 'vite'

/**
 * Nearly all the code that the app starts with runs at once. Told so, browsers compile it while it
 * arrives, and not function by function in the way of the first page.
 */
export const compiledAtOnce = (): Plugin => ({
  name: 'compiled-at-once',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.isEntry)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})
