import type { Services } from '../services'

export function createMethod(_services: Services) {
  return {}
}

export type Method = ReturnType<typeof createMethod>
