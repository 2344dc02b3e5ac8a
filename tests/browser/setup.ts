import { readFileSync } from 'node:fs'
import type { TestProject } from 'vitest/node'
import { type Site, startSite } from './site'

declare module 'vitest' {
  interface ProvidedContext {
    site: Site
  }
}

/** Starts what the browser tests share. The gallery is built only if a file of this run opens it. */
export default async function setup(project: TestProject) {
  const files = project.vitest.state.getPaths()
  const withGallery = files.some((file) => readFileSync(file, 'utf8').includes('openGallery'))
  const { site, close } = await startSite({ withGallery })
  project.provide('site', site)
  return close
}
