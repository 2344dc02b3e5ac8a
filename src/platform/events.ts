type Handler = (payload: never) => void

/** The app-wide event bus, through which pages hand results to one another. */
export interface EventBus {
  /** Returns the function that ends the subscription. */
  on<T>(name: string, handler: (payload: T) => void): () => void
  off<T>(name: string, handler: (payload: T) => void): void
  emit(name: string, payload?: unknown): void
}

export function createEvents(): EventBus {
  const handlers = new Map<string, Set<Handler>>()
  const events: EventBus = {
    on(name, handler) {
      const known = handlers.get(name) ?? new Set()
      handlers.set(name, known.add(handler as Handler))
      return () => events.off(name, handler)
    },
    off(name, handler) {
      handlers.get(name)?.delete(handler as Handler)
    },
    emit(name, payload) {
      for (const handler of [...(handlers.get(name) ?? [])]) handler(payload as never)
    },
  }
  return events
}
