import { createServer } from 'vite'

/** Prepares the libraries once, before several servers of one checkout would do so side by side. */
export async function setup() {
  const server = await createServer({
    server: { port: 0, watch: null, hmr: false },
    logLevel: 'error',
  })
  await server.listen()
  await server.close()
}
