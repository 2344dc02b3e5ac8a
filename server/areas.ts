import type { Area } from './endpoint'

type Files = Record<string, { endpoints?: Area }>

/** The endpoints of several files as one table. A call that two of them answer is refused. */
export function joinAreas(files: Files): Area {
  const owners = new Map<string, string>()
  for (const [file, { endpoints = {} }] of Object.entries(files)) {
    for (const name of Object.keys(endpoints)) {
      if (owners.has(name))
        throw new Error(`${name} is declared twice: in ${owners.get(name)} and in ${file}`)
      owners.set(name, file)
    }
  }
  return Object.assign({}, ...Object.values(files).map(({ endpoints }) => endpoints))
}

export const areas = joinAreas(
  import.meta.glob(['./areas/**/*.ts', '!**/*.test.ts'], { eager: true }) as Files,
)
