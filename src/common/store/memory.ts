import type { Services } from '../services'

/** Gives what a module remembers as long as the app runs; the next user begins with a new one. */
export function rememberForUser<T>(create: () => T) {
  return ({ store: { memories } }: Pick<Services, 'store'>): T => {
    if (!memories.has(create)) memories.set(create, create())
    return memories.get(create) as T
  }
}
