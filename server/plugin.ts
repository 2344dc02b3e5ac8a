import { loadEnv, type Plugin } from 'vite'
import { createServer } from './server'

/** Runs the development server inside Vite's own, on the same port. */
export function developmentServer(): Plugin {
  let salt = ''
  return {
    name: 'development-server',
    configResolved({ mode, envDir }) {
      salt = loadEnv(mode, envDir || '.').VITE_MESS_SALT ?? ''
    },
    configureServer(server) {
      server.middlewares.use(createServer({ salt }))
    },
    configurePreviewServer(server) {
      server.middlewares.use(createServer({ salt }))
    },
  }
}
