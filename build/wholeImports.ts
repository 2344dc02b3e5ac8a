import type { Plugin } from 'vite'

/** Vite's module whose function the build lays around each `import()`. */
const HELPER = '\0vite/preload-helper.js'

/** Puts the app's own `importWhole` in the place of Vite's function, and tells it of every file. */
export function wholeImports(): Plugin {
  return {
    name: 'whole-imports',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          // Vite leaves out a file that imports no other.
          resolveDependencies: (file, files, { hostType }) =>
            hostType === 'js' ? [...new Set([file, ...files])] : files,
        },
      },
    }),
    load(id) {
      if (id === HELPER) return `export { importWhole as __vitePreload } from '/src/platform/importWhole.ts'`
    },
  }
}
