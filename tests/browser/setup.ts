import { existsSync } from 'node:fs'
import { build, preview } from 'vite'
import type { TestProject } from 'vitest/node'
import { findChromium } from './chromium'

declare module 'vitest' {
  interface ProvidedContext {
    /** The production build with the development server in it. */
    appUrl: string
    /** The gallery, and the app's credential storage as a module. */
    galleryUrl: string
    /** The browser's program. */
    chromium: string
  }
}

const GALLERY = 'node_modules/.gallery'

async function serve(outDir: string) {
  const server = await preview({
    build: { outDir },
    preview: { port: 0, host: '127.0.0.1' },
    logLevel: 'error',
  })
  return { url: server.resolvedUrls?.local[0] ?? '', close: () => server.close() }
}

/** What only development has is built apart from the app. */
async function buildGallery(outDir: string) {
  await build({
    build: {
      outDir,
      emptyOutDir: true,
      rolldownOptions: {
        input: { gallery: 'gallery.html', credentials: 'src/platform/credentials.ts' },
        output: { entryFileNames: '[name].js' },
        preserveEntrySignatures: 'allow-extension',
      },
    },
    logLevel: 'error',
  })
}

/** Starts what the browser tests share. */
export default async function setup(project: TestProject) {
  if (!existsSync('dist/index.html')) throw new Error('The browser tests need the build: npm run build')
  await buildGallery(GALLERY)
  const [app, gallery, chromium] = await Promise.all([serve('dist'), serve(GALLERY), findChromium()])
  project.provide('appUrl', app.url)
  project.provide('galleryUrl', gallery.url)
  project.provide('chromium', chromium)
  return () => Promise.all([app.close(), gallery.close()])
}
