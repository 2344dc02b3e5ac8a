import type { Plugin } from 'vite'

const beginnings: string[] = []

/** Has source files come in one file of the build, named by how their paths below `src` begin; and `others`, by pattern. */
export function fileGroup(name: string, folders: Record<string, string>, others: string[] = []) {
  const paths = Object.entries(folders).flatMap(([folder, files]) =>
    files.split(' ').map((file) => `/src/${folder}/${file}`),
  )
  beginnings.push(...paths)
  return {
    name,
    test: new RegExp([...paths.map((path) => path.replaceAll('.', '\\.')), ...others].join('|')),
  }
}

/** A name that fits no file any more would split the build in silence. Another entry than the app's lacks some. */
export function checkFileGroups(): Plugin {
  return {
    name: 'check-file-groups',
    apply: ({ build }, { command }) => command === 'build' && !build?.lib && !build?.rolldownOptions?.input,
    buildEnd(error) {
      const ids = error ? [] : [...this.getModuleIds()]
      const lost = error ? [] : beginnings.filter((path) => !ids.some((id) => id.includes(path)))
      if (lost.length) this.error(`vite.config.ts names files that don't exist: ${lost.join(', ')}`)
    },
  }
}
