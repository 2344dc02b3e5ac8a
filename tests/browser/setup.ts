import { existsSync } from 'node:fs'
import { createServer, preview } from 'vite'
import type { TestProject } from 'vitest/node'
import { findChromium } from './chromium'

declare module 'vitest' {
  interface ProvidedContext {
    /** The production build with the development server in it. */
    appUrl: string
    /** The sources as Vite serves them, for the gallery. */
    sourceUrl: string
    /** The browser's program. */
    chromium: string
  }
}

const host = '127.0.0.1'

async function serveApp() {
  const server = await preview({ preview: { port: 0, host }, logLevel: 'error' })
  return { url: server.resolvedUrls?.local[0] ?? '', close: () => server.close() }
}

async function serveSource() {
  const server = await createServer({
    server: { port: 0, host, watch: null },
    cacheDir: 'node_modules/.vite-browser-tests',
    logLevel: 'error',
  })
  await server.listen()
  return { url: server.resolvedUrls?.local[0] ?? '', close: () => server.close() }
}

/** Starts what the browser tests share. */
export default async function setup(project: TestProject) {
  if (!existsSync('dist/index.html')) throw new Error('The browser tests need the build: npm run build')
  const [app, source, chromium] = await Promise.all([serveApp(), serveSource(), findChromium()])
  project.provide('appUrl', app.url)
  project.provide('sourceUrl', source.url)
  project.provide('chromium', chromium)
  return () => Promise.all([app.close(), source.close()])
}
