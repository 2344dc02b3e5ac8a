import { fileURLToPath } from 'node:url'
import { type Connect, type Plugin, runnerImport } from 'vite'
import type * as Server from './server.ts'

const folder = fileURLToPath(new URL('.', import.meta.url))
const entry = fileURLToPath(new URL('./server.ts', import.meta.url))

/** Runs the development server inside Vite's own, on the same port. */
export function developmentServer(): Plugin {
  let salt = ''

  /** Loads the server with its first request, so that Vite starts without it. */
  function answer(load: () => Promise<typeof Server>): Connect.NextHandleFunction {
    let loaded: typeof Server | undefined
    let serve: Server.Serve
    return async (request, response, next) => {
      if (!/^\/(api|dev|map|media)\//.test(request.url ?? '')) return next()
      try {
        const now = await load()
        if (now !== loaded) serve = now.createServer({ salt })
        loaded = now
        await serve(request, response)
      } catch (error) {
        next(error)
      }
    }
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
      vite.middlewares.use(answer(() => vite.ssrLoadModule(entry) as Promise<typeof Server>))
    },
    configurePreviewServer(vite) {
      const once = runnerImport<typeof Server>(entry, { configFile: false, logLevel: 'error' })
      vite.middlewares.use(answer(async () => (await once).module))
    },
  }
}
