import type { Plugin } from 'vite'

/**
 * Nearly all the code that the app starts with runs at once. Told so, browsers compile it while it
 * arrives, and not function by function in the way of the first page. Nor do they draw the empty page
 * before it has run, which the first page would have to wait for.
 */
export const startScript = (): Plugin => ({
  name: 'start-script',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.isEntry)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
  transformIndexHtml: {
    order: 'post',
    handler: html =>
      html
        .replace('<script type="module"', '<script type="module" blocking="render"')
        // Browsers look for it in the first kilobyte, which other scripts take.
        .replace(/(<head>)(.*)(<meta charset="utf-8">)/s, '$1$3$2'),
  },
})
