import { spawnSync } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Tells whether it went well; the maker prints why not. */
const make = () => spawnSync(process.execPath, [at('make.js')], { stdio: 'inherit' }).status === 0

/** Keeps the icon font in step with its list. */
export function iconFont(): Plugin {
  return {
    name: 'icon-font',
    config() {
      if (!make()) throw new Error('The icon font could not be made')
    },
    configureServer({ watcher }) {
      watcher.on('change', (file) => file === at('icons.txt') && make())
    },
  }
}
