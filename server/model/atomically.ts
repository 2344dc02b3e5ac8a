import type { Place, World } from '../world'

const running = new WeakSet<World>()

/** Notes the content of a record, list, map or set, and gives the way to put it back. */
function note(held: object): { inner: unknown[]; putBack(): void } {
  if (held instanceof Map) {
    const entries = [...held]
    const putBack = () => {
      held.clear()
      for (const [key, value] of entries) held.set(key, value)
    }
    return { inner: [...held.values()], putBack }
  }
  if (held instanceof Set) {
    const inner = [...held]
    const putBack = () => {
      held.clear()
      for (const value of inner) held.add(value)
    }
    return { inner, putBack }
  }
  const copy = { ...held }
  const putBack = () => {
    if (Array.isArray(held)) held.length = 0
    else for (const key of Object.keys(held)) Reflect.deleteProperty(held, key)
    Object.assign(held, copy)
  }
  return { inner: Object.values(copy), putBack }
}

/** Everything is put back in place, so that a record that somebody holds stays the world's own. */
function snapshot(root: object): () => void {
  const steps: (() => void)[] = []
  const found = new Set([root])
  for (const held of found) {
    const { inner, putBack } = note(held)
    steps.push(putBack)
    for (const value of inner)
      if (value && typeof value === 'object' && !Object.isFrozen(value)) found.add(value)
  }
  return () => {
    for (const step of steps) step()
  }
}

/**
 * Does something whole or not at all: when it throws, every memory of the world is as it was before. Calls
 * inside it are undone with the outermost, so don't catch their refusals in between.
 */
export function atomically<T>({ world }: Place, act: () => T): T {
  if (running.has(world)) return act()
  const undo = snapshot(world.tables)
  running.add(world)
  try {
    return act()
  } catch (error) {
    undo()
    throw error
  } finally {
    running.delete(world)
  }
}

/** An operation of the model: it happens whole or not at all, with all that its listeners do. */
export const operation =
  <A extends unknown[], T>(act: (place: Place, ...given: A) => T) =>
  (place: Place, ...given: A): T =>
    atomically(place, () => act(place, ...given))
