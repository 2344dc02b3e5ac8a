/*
 * Runs a Vite development server in a worker thread and posts its address to the parent.
 */
import { parentPort } from 'node:worker_threads'
import { createServer } from 'vite'

const server = await createServer({
  server: { port: 0, host: '127.0.0.1', watch: null },
  cacheDir: 'node_modules/.vite-browser-tests',
  logLevel: 'error',
})
await server.listen()
parentPort?.postMessage(server.resolvedUrls?.local[0])
