import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { Worker } from 'node:worker_threads'
import { preview } from 'vite'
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

async function serveApp() {
  const server = await preview({ preview: { port: 0, host: '127.0.0.1' }, logLevel: 'error' })
  return { url: server.resolvedUrls?.local[0] ?? '', close: () => server.close() }
}

/** In a thread of its own: compiling the sources would hold up the app's answers. */
async function serveSource() {
  const worker = new Worker(new URL('./sourceServer.js', import.meta.url))
  const [url] = (await once(worker, 'message')) as [string]
  return { url, close: () => worker.terminate() }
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
