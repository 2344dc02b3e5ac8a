/**
 * The app-wide events, each with the list of its values. An area adds its own where it raises them:
 * `declare module '@/platform/events' { interface AppEvents { chooseCoupon: [coupon: Coupon] } }`
 */
// biome-ignore lint/suspicious/noEmptyInterface: the areas add to it
export interface AppEvents {}

type Values<Declared> = Declared extends unknown[] ? Declared : never
export type EventHandler<Events, Name extends keyof Events> = (...values: Values<Events[Name]>) => void

/** Through it pages hand results to one another. Components listen with `useEvents`. */
export interface EventBus<Events = AppEvents> {
  /** Both return the function that ends the subscription. */
  on<Name extends keyof Events>(name: Name, handler: EventHandler<Events, Name>): () => void
  once<Name extends keyof Events>(name: Name, handler: EventHandler<Events, Name>): () => void
  /** Without a handler: all listeners of the name. */
  off<Name extends keyof Events>(name: Name, handler?: EventHandler<Events, Name>): void
  emit<Name extends keyof Events>(name: Name, ...values: Values<Events[Name]>): void
}

export function createEvents<Events = AppEvents>(): EventBus<Events> {
  type Handler = (...values: never) => void
  const listeners = new Set<{ name: keyof Events; handler: Handler; once: boolean }>()
  const listenersOf = (name: keyof Events) => [...listeners].filter((listener) => listener.name === name)

  function listen(name: keyof Events, handler: Handler, once: boolean) {
    const listener = { name, handler, once }
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }

  return {
    on: (name, handler) => listen(name, handler, false),
    once: (name, handler) => listen(name, handler, true),
    off(name, handler) {
      for (const listener of listenersOf(name)) {
        if (!handler || listener.handler === handler) listeners.delete(listener)
      }
    },
    emit(name, ...values) {
      for (const listener of listenersOf(name)) {
        if (!listeners.has(listener)) continue
        if (listener.once) listeners.delete(listener)
        try {
          listener.handler(...(values as never))
        } catch (error) {
          // A fault in one page must not stop the page that tells of a payment.
          console.error(error)
        }
      }
    },
  }
}
