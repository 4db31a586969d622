/*
 * Puts a backend made from `/backend/index.ts` behind the server that carries the app, for HTTP
 * and web sockets alike. Both hooks hand `serve` a function that yields the backend, and it is
 * asked anew for each service request and socket. Paths that `isService` does not match go on to
 * the next middleware.
 */
import type { IncomingMessage, Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { type Connect, createServer, type Plugin } from 'vite'
import { WebSocketServer } from 'ws'
import type { Backend } from '../../backend'

const isService = /^\/+(vlm-ecology-|upload\/|Corvid\/|development\/|amap\/|wlgj1\/|websocket)/

/**
 * Answers the addresses of the platform's services with the stand-ins of backend/,
 * under the address of the app itself. Neither is part of a build.
 */
export function standIns(): Plugin {
  return {
    name: 'stand-ins',
    async configureServer(server) {
      let loaded: unknown
      let backend: Promise<Backend>
      // Editing a stand-in starts its data afresh.
      serve(server.middlewares, server.httpServer as Server, async () => {
        const module = await server.ssrLoadModule('/backend/index.ts')
        // Vite returns the same module object until its code changes, so requests between two
        // edits share one backend and its data.
        if (module !== loaded) backend = module.createBackend()
        loaded = module
        return backend
      })
    },
    async configurePreviewServer(server) {
      // A preview server cannot load source modules, so a second server, without port or watcher,
      // does it once.
      const source = await createServer({
        server: { middlewareMode: true, watch: null, hmr: false },
        appType: 'custom',
        logLevel: 'error',
      })
      const { createBackend } = await source.ssrLoadModule('/backend/index.ts')
      const backend = createBackend()
      serve(server.middlewares, server.httpServer as Server, async () => backend)
    },
  }
}

export function serve(
  middlewares: Connect.Server,
  http: Server | null,
  current: () => Promise<Backend>,
) {
  const answer = getRequestListener(async request => (await current()).fetch(request))
  middlewares.use((request, response, next) => {
    if (isService.test(request.url!)) answer(request, response)
    else next()
  })

  const sockets = new WebSocketServer({ noServer: true })
  http?.on('upgrade', async (request: IncomingMessage, socket, head) => {
    // Vite's hot reload opens its sockets on this same server, and its own listener takes them.
    if (request.headers['sec-websocket-protocol']?.startsWith('vite')) return
    const backend = await current()
    sockets.handleUpgrade(request, socket, head, client => {
      const connection = backend.sockets.connect(request.url!, text => client.send(text))
      client.on('message', data => connection.receive(String(data)))
      client.on('close', connection.close)
    })
  })
}
