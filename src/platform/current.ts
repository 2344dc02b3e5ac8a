import type { Platform } from '.'

/** The phone's services. index.ts fills the record; the stand-ins that it loads take it from here. */
export const platform = {} as Platform

/** Puts other implementations in place: a native container's before the app starts, a test's fakes. */
export function replacePlatform(modules: Partial<Platform>) {
  Object.assign(platform, modules)
}
