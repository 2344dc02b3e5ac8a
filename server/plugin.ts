import { fileURLToPath } from 'node:url'
import { type Plugin, type PreviewServer, runnerImport, type ViteDevServer } from 'vite'
import type * as Server from './server.ts'

const folder = fileURLToPath(new URL('.', import.meta.url))
const entry = fileURLToPath(new URL('./server.ts', import.meta.url))

/** Runs the development server inside Vite's own, on the same port. */
export function developmentServer(): Plugin {
  let salt = ''

  /** Loads the server once Vite has started, which needn't wait for it. */
  function attach(vite: ViteDevServer | PreviewServer, load: () => Promise<typeof Server>) {
    let loaded: typeof Server | undefined
    let serve: ReturnType<typeof Server.createServer>
    async function current() {
      const now = await load()
      if (now !== loaded) serve = now.createServer({ salt })
      loaded = now
      return serve
    }

    vite.middlewares.use((request, response, next) => {
      if (!/^\/(api|dev|map|media)\//.test(request.url ?? '')) return next()
      current()
        .then((answer) => answer(request, response))
        .catch(next)
    })
    vite.httpServer?.on('upgrade', (request, connection, head) => {
      if (!request.url?.startsWith('/ws?')) return
      const hangUp = () => connection.destroy()
      connection.on('error', hangUp)
      current()
        .then(({ upgrade }) => upgrade(request, connection, head))
        .catch(hangUp)
    })
    // A fault in it is told by the first request.
    vite.httpServer?.once('listening', () => void current().catch(() => {}))
  }

  return {
    name: 'development-server',
    configResolved({ env }) {
      salt = env.VITE_MESS_SALT ?? ''
    },
    configureServer(vite) {
      // Loaded anew after a change of its files, and as a whole: no listener of the model may stay behind.
      vite.watcher.on('all', (_event, file) => {
        if (file.startsWith(folder)) vite.environments.ssr.moduleGraph.invalidateAll()
      })
      attach(vite, () => vite.ssrLoadModule(entry) as Promise<typeof Server>)
    },
    configurePreviewServer(vite) {
      const once = runnerImport<typeof Server>(entry, { configFile: false, logLevel: 'error' })
      attach(vite, async () => (await once).module)
    },
  }
}
