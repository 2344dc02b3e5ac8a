import { execFile } from 'node:child_process'
import { rmSync } from 'node:fs'
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { type Plugin, preview } from 'vite'
import { findChromium } from './chromium'

/** What the phones of one run share. */
export interface Site {
  /** The production build with the development server in it. Below it lie `gallery/` and `credentials/`. */
  url: string
  /** Where it was built. */
  folder: string
  /** The browser's program. */
  chromium: string
}

/** In a process of its own: Vite takes the kind of build from the environment. */
function build(part: string, outDir: string) {
  const options = ['--config', 'tests/browser/vite.config.ts', '--outDir', outDir, '--logLevel', 'error']
  // Vite allows a project one build at a time, lest they share a folder. These don't.
  options.push('--bypass-lock')
  const env = { ...process.env, PART: part, NODE_ENV: part === 'gallery' ? 'development' : 'production' }
  return promisify(execFile)(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options], {
    env,
  })
}

/** The browser keeps these for a year, as it does from a real server. */
const keepAssets: Plugin = {
  name: 'keep-assets',
  configurePreviewServer({ middlewares }) {
    middlewares.use('/assets/', (_, response, next) => {
      response.setHeader('Cache-Control', 'max-age=31536000')
      next()
    })
  },
}

/** As the README's nginx does it, with or without a certificate. */
export const serve = (outDir: string, https?: { key: string; cert: string }) =>
  preview({
    build: { outDir },
    // Vite would let its answers depend on who asks.
    preview: { port: 0, host: '127.0.0.1', cors: false, https },
    plugins: [keepAssets],
    logLevel: 'error',
  })

/** Builds into a folder of its own and serves it on a free port, so that runs don't meet. */
export async function startSite({ withGallery }: { withGallery: boolean }) {
  const folder = await mkdtemp(join(tmpdir(), 'velmora-'))
  // The browser alone takes 200 MB, which a run that is stopped mustn't leave behind.
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
  const builds = [
    build('app', folder),
    build('credentials', join(folder, 'credentials')),
    withGallery && build('gallery', join(folder, 'gallery')),
  ]
  const [chromium] = await Promise.all([findChromium(folder), ...builds])
  const server = await serve(folder)
  const site: Site = { url: server.resolvedUrls?.local[0] ?? '', folder, chromium }
  return { site, close: () => server.close() }
}
